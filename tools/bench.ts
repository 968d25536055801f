/*
 * Builds the site into a temporary folder, serves it on a local port and prints what it costs:
 * time to the grid of cards, script sizes, frame times, engine figures and visits. The steps run
 * one after another at the top level and share the folder, the browser and the origin. Game ids on
 * the command line narrow sizes, frames and engines to those games and skip the two reports on the
 * whole site.
 */
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { gzipSync } from 'node:zlib'
import { build } from 'esbuild'
import { makeServer } from '../server/http'
import { openSite } from '../server/site'
import { launch } from './browser'
import { reportFrames } from './frames'
import { buildSite } from './site'
import { reportVisits } from './visits'

const GAMES = 'site/arcade/games'

const wanted = process.argv.slice(2)
const ids = readdirSync(GAMES).filter(
  id => existsSync(join(GAMES, id, 'index.ts')) && (!wanted.length || wanted.includes(id)),
)

const folder = mkdtempSync(join(tmpdir(), 'arcade-bench-'))
const site = openSite()
const server = makeServer({ folder, site })
// Port 0 lets the system pick a free one. The build needs the resulting origin, so the server must
// listen before there is anything to serve.
await new Promise<void>(listening => server.listen(0, '127.0.0.1', listening))
const origin = `http://localhost:${(server.address() as AddressInfo).port}`
await buildSite(folder, { SITE_ORIGIN: origin })
const browser = await launch()

if (!wanted.length) await reportPage()
reportSizes()
await reportFrames(browser, origin, ids)
await reportEngines()
if (!wanted.length) await reportVisits(browser, origin)

await browser.close()
// Connections that are kept alive would otherwise hold the server open.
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
    // Waits for no more than the start of the answer; the selector below marks the moment that
    // counts.
    await page.goto(`${origin}/arcade/?test=1`, { waitUntil: 'commit' })
    await page.waitForSelector('#grid a')
    // The page's own clock starts with its navigation, so the time taken to open an empty tab is
    // left out.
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
  // The slash makes the whole file name count: "chess" does not also pick "speed-chess.js".
  const shown = wanted.length ? rows.filter(row => wanted.some(id => row.file.endsWith(`/${id}.js`))) : rows
  console.log('Script                                    bytes   gzipped')
  for (const { file, plain, packed } of shown.sort((a, b) => b.plain - a.plain)) {
    console.log(file.padEnd(36), String(plain).padStart(10), String(packed).padStart(9))
  }
  const sum = (part: 'plain' | 'packed') => shown.reduce((total, row) => total + row[part], 0)
  console.log('all'.padEnd(36), String(sum('plain')).padStart(10), String(sum('packed')).padStart(9), '\n')
}

/** A game with an engine worth measuring has a bench.ts: what is measured, and a function that gives its figure. */
async function reportEngines() {
  for (const id of ids.filter(id => existsSync(join(GAMES, id, 'bench.ts')))) {
    // The process number keeps two benches running at once from overwriting each other's bundle.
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

/**
 * Sorts the caller's list in place. Five times give the one at index 2; an even count gives the
 * upper of the two in the middle.
 */
function middle(numbers: number[]) {
  return numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)]
}
