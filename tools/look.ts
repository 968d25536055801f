import { mkdirSync, rmSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Page } from 'playwright-core'
import { launch } from './browser'
import { buildSite } from './site'
import { type LooseText, watchTexts } from './texts'

const USAGE = `npm run look -- <game id> [phone] [unlock] [seed:7] [save:key=json] [step …]

Plays a game in headless Chromium and writes pictures to pictures/. Steps, in order:
  2.5                 let 2.5 seconds of play pass          Space  KeyA*3    press a key (three times)
  hold:ArrowRight:1   hold a key for a second               tap:400,300      press and release on the canvas
  down:X,Y move:X,Y up   the single parts of a drag         drag:X,Y:X,Y     press, move in ten steps, release
  pic  pic:name       write a picture of the stage          page:name        write a picture of the whole page
  texts               list the texts that left the canvas or their box since the start or the last "texts"
Without steps: the title card, then pictures after 0.5 and 3 seconds. Positions are the game's own pixels.`

const PICTURES = 'pictures'
const FRAME = 1000 / 60

const [id, ...words] = process.argv.slice(2)
if (!id) {
  console.log(USAGE)
  process.exit(0)
}

const options = new Set(words.filter(word => ['phone', 'unlock'].includes(word)))
const given = (name: string) => words.filter(word => word.startsWith(name)).map(word => word.slice(name.length))
const saved = given('save:').map(text => text.split(/=(.*)/s) as [string, string])
const seed = Number(given('seed:')[0] ?? 1)
const steps = words.filter(word => !options.has(word) && !/^(save|seed):/.test(word))

const site = join('node_modules/.tools', `look-${process.pid}`)
// Only this game, and no account: what others are working on can't get in the way.
await buildSite(
  site,
  {},
  file =>
    !/site\/(acct|appkit|lockwatch|arcade\/app\/(account|shop)|arcade\/games\/(?!ID\/))/.test(
      file.replace(`/games/${id}/`, '/games/ID/'),
    ),
)
mkdirSync(PICTURES, { recursive: true })

const browser = await launch()
const phone = { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, hasTouch: true, isMobile: true }
const page = await browser.newPage(options.has('phone') ? phone : { viewport: { width: 1280, height: 860 } })
let failed = false
let pictures = 0
page.on('pageerror', error => report(error.stack ?? String(error)))
page.on('console', message => {
  if (message.type() === 'error' && !/ERR_FILE_NOT_FOUND/.test(message.text())) report(message.text())
})
function report(text: string) {
  failed = true
  console.error(text)
}

await page.clock.install({ time: new Date('2026-01-01T12:00:00') })
await page.addInitScript(
  ([id, saved, seed]) => {
    // The page's clock stands still within a frame. It moves a little at every look, so that a search by deadline ends.
    const now = performance.now.bind(performance)
    let looks = 0
    performance.now = () => now() + ++looks
    for (const [key, json] of saved) localStorage.setItem(`arcade.save.${id}.${key}`, json)
    let state = seed
    Math.random = () => {
      state = (state + 0x6d2b79f5) | 0
      let t = Math.imul(state ^ (state >>> 15), state | 1)
      t ^= t + Math.imul(t ^ (t >>> 7), t | 61)
      return ((t ^ (t >>> 14)) >>> 0) / 4294967296
    }
  },
  [id, saved, seed] as const,
)
if (steps.includes('texts')) await page.addInitScript(watchTexts)
await page.goto(`${pathToFileURL(resolve(site, 'arcade/index.html'))}`)
await page
  .waitForFunction(id => globalThis.Arcade?.byId[id], id, { timeout: 5000 })
  .catch(() => {
    report(`${id} did not register`)
  })
await page.evaluate(unlock => {
  Arcade.perks.unlockAll = unlock
}, options.has('unlock'))
await page.evaluate(id => {
  location.hash = `#/play/${id}`
}, id)
await page.waitForSelector('#player:not([hidden])')
await pass(0.1)

const titleShows = () => page.locator('#startOverlay').isVisible()
if (!steps.length) {
  if (await titleShows()) await picture('title')
  steps.push('0.5', 'pic', '2.5', 'pic')
}
if (await titleShows()) await page.evaluate(() => Arcade._runner?.begin())
for (const step of steps) await take(step)
await browser.close()
rmSync(site, { recursive: true, force: true })
process.exit(failed ? 1 : 0)

async function pass(seconds: number) {
  await page.clock.runFor(Math.round(seconds * 1000))
}

async function take(step: string) {
  const [word, ...args] = step.split(':')
  const points = args.map(arg => arg.split(',').map(Number))
  if (/^[\d.]+$/.test(word)) return pass(Number(word))
  if (word === 'pic') return picture(args[0])
  if (word === 'page') return picture(args[0] ?? 'page', true)
  if (word === 'texts') return texts()
  if (word === 'hold') {
    await page.keyboard.down(args[0])
    await pass(Number(args[1] ?? 0.5))
    return page.keyboard.up(args[0])
  }
  if (word === 'tap') return drag(page, points[0], points[0])
  if (word === 'drag') return drag(page, points[0], points[1])
  if (word === 'move' || word === 'down') await moveTo(page, points[0])
  if (word === 'move') return
  if (word === 'down' || word === 'up') return page.mouse[word]()
  const [key, times] = word.split('*')
  for (let i = 0; i < Number(times ?? 1); i++) {
    await page.keyboard.press(key)
    await pass(FRAME / 1000)
  }
}

async function texts() {
  const list = await page.evaluate(() => (window as unknown as { looseTexts(): LooseText[] }).looseTexts())
  for (const { leaves, text, by, x, y, places, font } of list) {
    const where = `at ${x},${y}${places > 1 ? ` and ${places - 1} more` : ''}`
    console.log(`${id}  ${leaves}  "${text}"  ${by}  ${where}  ${font}`)
  }
}

async function moveTo(page: Page, [x, y]: number[]) {
  const box = (await page.locator('#canvas').boundingBox())!
  const size = await page.evaluate(() => {
    const { width, height } = document.querySelector('canvas')!
    return { width, height }
  })
  await page.mouse.move(box.x + (x * box.width) / size.width, box.y + (y * box.height) / size.height)
}

async function drag(page: Page, from: number[], to: number[]) {
  await moveTo(page, from)
  await page.mouse.down()
  await pass(0.02)
  if (from !== to) {
    for (let i = 1; i <= 10; i++) {
      await moveTo(
        page,
        from.map((start, axis) => start + ((to[axis] - start) * i) / 10),
      )
      await pass(0.02)
    }
  }
  await page.mouse.up()
  await pass(0.02)
}

async function picture(name?: string, whole = options.has('phone')) {
  const path = join(PICTURES, `${id}-${options.has('phone') ? 'phone-' : ''}${name ?? ++pictures}.png`)
  await (whole
    ? page.screenshot({ path, animations: 'disabled' })
    : page.locator('#stage').screenshot({ path, animations: 'disabled' }))
  console.log(path)
}
