import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { gzipSync } from 'node:zlib'
import { build } from 'esbuild'
import type { Page } from 'playwright-core'
import { makeServer } from '../server/http'
import { openSite } from '../server/site'
import { launch } from './browser'
import { buildSite } from './site'
import { reportVisits } from './visits'

const GAMES = 'site/arcade/games'
/** Frames that warm a game up, and frames that count. */
const WARM_UP = 180
const FRAMES = 420

const wanted = process.argv.slice(2)
const ids = readdirSync(GAMES).filter(
  id => existsSync(join(GAMES, id, 'index.ts')) && (!wanted.length || wanted.includes(id)),
)

const folder = mkdtempSync(join(tmpdir(), 'arcade-bench-'))
const site = openSite()
const server = makeServer({ folder, site })
await new Promise<void>(listening => server.listen(0, '127.0.0.1', listening))
const origin = `http://localhost:${(server.address() as AddressInfo).port}`
await buildSite(folder, { SITE_ORIGIN: origin })
const browser = await launch()

if (!wanted.length) await reportPage()
reportSizes()
await reportFrames()
await reportEngines()
if (!wanted.length) await reportVisits(browser, origin)

await browser.close()
server.closeAllConnections()
server.close()
site.close()
rmSync(folder, { recursive: true, force: true })
process.exit(0)

async function reportPage() {
  const times: number[] = []
  let cards = 0
  for (let i = 0; i < 5; i++) {
    const page = await browser.newPage()
    await page.goto(`${origin}/arcade/?test=1`, { waitUntil: 'commit' })
    await page.waitForSelector('#grid a')
    times.push(await page.evaluate(() => performance.now()))
    cards = await page.locator('#grid a').count()
    await page.close()
  }
  console.log(`From opening the page to a grid of ${cards} cards: ${Math.round(middle(times))} ms\n`)
}

function reportSizes() {
  const scripts = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter(file => file.endsWith('.js'))
  const rows = scripts.map(file => {
    const bytes = readFileSync(join(folder, file))
    return { file, plain: bytes.length, packed: gzipSync(new Uint8Array(bytes)).length }
  })
  const shown = wanted.length ? rows.filter(row => wanted.some(id => row.file.endsWith(`/${id}.js`))) : rows
  console.log('Script                                    bytes   gzipped')
  for (const { file, plain, packed } of shown.sort((a, b) => b.plain - a.plain)) {
    console.log(file.padEnd(36), String(plain).padStart(10), String(packed).padStart(9))
  }
  const sum = (part: 'plain' | 'packed') => shown.reduce((total, row) => total + row[part], 0)
  console.log('all'.padEnd(36), String(sum('plain')).padStart(10), String(sum('packed')).padStart(9), '\n')
}

async function reportFrames() {
  console.log('Script time of a frame, ms        middle     95 %')
  for (const id of ids) {
    const page = await browser.newPage()
    const result = await frameTimes(page, id)
    await page.close()
    if (!result) continue // a card that leads elsewhere
    const note = result.moved ? '' : '   the picture stood still'
    console.log(id.padEnd(30), result.middle.toFixed(2).padStart(9), result.most.toFixed(2).padStart(8), note)
  }
}

/** Drives the frames by hand, with keys and taps that lead from a menu into play. */
async function frameTimes(page: Page, id: string) {
  await page.addInitScript(() => {
    const due: FrameRequestCallback[] = []
    const shown = window.requestAnimationFrame.bind(window)
    window.requestAnimationFrame = callback => due.push(callback)
    Object.assign(window, {
      shown,
      nextFrame(time: number) {
        for (const callback of due.splice(0)) callback(time)
      },
    })
  })
  await page.goto(`${origin}/arcade/?test=1#/play/${id}`)
  await page.waitForFunction(() => document.querySelector('#grid a') || !document.getElementById('player')?.hidden)
  return page.evaluate(
    async ([warmUp, frames]) => {
      const runner = globalThis.Arcade?._runner
      if (!runner) return undefined
      const { nextFrame, shown } = window as unknown as {
        nextFrame(time: number): void
        shown(callback: FrameRequestCallback): void
      }
      const canvas = document.querySelector('canvas')!
      const tap = (x: number, y: number) => {
        const box = canvas.getBoundingClientRect()
        const at = { clientX: box.left + x * box.width, clientY: box.top + y * box.height, pointerId: 1, bubbles: true }
        for (const type of ['pointerdown', 'pointerup']) canvas.dispatchEvent(new PointerEvent(type, at))
      }
      const picture = () => {
        const small = document.createElement('canvas')
        small.width = small.height = 64
        const ctx = small.getContext('2d')!
        ctx.drawImage(canvas, 0, 0, 64, 64)
        return ctx.getImageData(0, 0, 64, 64).data.join()
      }
      const pictures = new Set<string>()
      const times: number[] = []
      let time = 1000
      runner.begin()
      for (let n = 0; n < warmUp + frames; n++) {
        if (n === 20) tap(0.5, 0.5)
        if (n === 40) runner.press('Enter', true)
        if (n === 42) runner.press('Enter', false)
        if (n % 90 === 60) runner.press('Space', true)
        if (n % 90 === 70) runner.press('Space', false)
        if (!document.getElementById('overlay')!.hidden) runner.restart()
        const start = performance.now()
        nextFrame((time += 1000 / 60))
        if (n >= warmUp) times.push(performance.now() - start)
        if (n % 60 === 0) pictures.add(picture())
        // Drawing only piles up until the page shows a frame; a pile too high is worked off in the game's time.
        if (n % 4 === 0) await new Promise(shown)
      }
      times.sort((a, b) => a - b)
      const at = (share: number) => times[Math.floor(times.length * share)]
      return { middle: at(0.5), most: at(0.95), moved: pictures.size > 2 }
    },
    [WARM_UP, FRAMES],
  )
}

/** A game with an engine worth measuring has a bench.ts: what is measured, and a function that gives its figure. */
async function reportEngines() {
  for (const id of ids.filter(id => existsSync(join(GAMES, id, 'bench.ts')))) {
    const outfile = resolve('node_modules/.tools', `bench-${id}-${process.pid}.mjs`)
    await build({
      entryPoints: [join(GAMES, id, 'bench.ts')],
      outfile,
      bundle: true,
      minify: true,
      format: 'esm',
      platform: 'node',
    })
    const { benches } = (await import(pathToFileURL(outfile).href)) as { benches: Record<string, () => string> }
    for (const [name, measure] of Object.entries(benches)) console.log(`\n${id}, ${name}: ${measure()}`)
    rmSync(outfile)
  }
}

function middle(numbers: number[]) {
  return numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)]
}
