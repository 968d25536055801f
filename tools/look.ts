/*
 * Plays one game in a headless browser by the steps on the command line and saves screenshots. It
 * builds a small site, opens it from disk with a stopped clock and seeded chance, then takes the
 * steps in turn. Time in the page moves on only through pass, which the steps call, so the setup
 * order matters: clock, saves and seed must be in place before the page loads. Errors are gathered
 * along the way and decide the exit code at the end.
 */
import { mkdirSync, rmSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { GameDefinition } from '../site/arcade/contract'
import { launch } from './browser'
import { mouse, type Place, touches } from './hands'
import { buildSite } from './site'
import { type LooseText, watchTexts } from './texts'

const USAGE = `npm run look -- <game id> [phone] [dense] [unlock] [seed:7] [save:key=json] [step …]

Plays a game in headless Chromium and writes pictures to pictures/. Only steps let time pass, so the same command gives
the same pictures. Steps, in order:
  2.5                 let 2.5 seconds of play pass          Space  KeyA*3    press a key (three times)
  hold:ArrowRight:1   hold a key for a second               tap:400,300      press and release on the canvas
  down:X,Y move:X,Y up   the single parts of a drag         drag:X,Y:X,Y     press, move in ten steps, release
  pic  pic:name       write a picture of the stage          page:name        write a picture of the whole page
  texts               list the texts that left the canvas or their box since the start or the last "texts"
Without steps: the title card, then pictures after 0.5 and 3 seconds. Positions are the game's own pixels.

phone   an upright phone, 390 by 844: touches in place of the mouse, pictures of the whole page. A second finger has a 2
        in its steps: down:100,500 tap2:300,500 up
dense   a screen with two pixels for one; pictures of the canvas alone, each of its pixels on the screen`

const PICTURES = 'pictures'
const FRAME = 1000 / 60
/** Milliseconds of the page's clock at which the game opens. */
const OPENING = 5000

const [id, ...words] = process.argv.slice(2)
if (!id) {
  console.log(USAGE)
  process.exit(0)
}

const options = new Set(words.filter(word => ['phone', 'dense', 'unlock'].includes(word)))
const given = (name: string) => words.filter(word => word.startsWith(name)).map(word => word.slice(name.length))
/**
 * Splits at the first equals sign only, so the value may hold more of them: best={"a":"b=c"} gives
 * "best" and {"a":"b=c"}.
 */
const saved = given('save:').map(text => text.split(/=(.*)/s) as [string, string])
const seed = Number(given('seed:')[0] ?? 1)
/**
 * Whatever is neither an option, a save nor a seed is a step, in the order given.
 */
const steps = words.filter(word => !options.has(word) && !/^(save|seed):/.test(word))

const site = join('node_modules/.tools', `look-${process.pid}`)
// Only this game, and no account: what others are working on can't get in the way.
await buildSite(
  site,
  {},
  {
    // The chosen game's folder is renamed to ID before the test, so the pattern can shut out every
    // other game without the id being built into it. For gem-miner,
    // arcade/games/gem-miner/index.ts is kept and arcade/games/rock-blaster/index.ts is not.
    keep: file =>
      !/site\/(acct|appkit|lockwatch|arcade\/app\/(account|shop)|arcade\/games\/(?!ID\/))/.test(
        file.replace(`/games/${id}/`, '/games/ID/'),
      ),
    minify: false,
  },
)
mkdirSync(PICTURES, { recursive: true })

const browser = await launch()
const phone = { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, hasTouch: true, isMobile: true }
const desk = { viewport: { width: 1280, height: 860 }, deviceScaleFactor: options.has('dense') ? 2 : 1 }
const page = await browser.newPage(options.has('phone') ? phone : desk)
const hand = await (options.has('phone') ? touches(page) : mouse(page))
let failed = false
let pictures = 0
// An error does not stop the run: the pictures are still taken, and the exit code becomes 1.
page.on('pageerror', error => report(error.stack ?? String(error)))
page.on('console', message => {
  // Files that are not found are no failure here, as the build above leaves parts of the site out.
  if (message.type() === 'error' && !/ERR_FILE_NOT_FOUND/.test(message.text())) report(message.text())
})
function report(text: string) {
  failed = true
  console.error(text)
}

await page.clock.install({ time: new Date('2026-01-01T12:00:00') })
// From here on the page's time stands still until runFor moves it.
await page.clock.pauseAt(new Date('2026-01-01T12:01:00'))
await page.addInitScript(
  ([id, saved, seed]) => {
    // The page's clock stands still within a frame. It moves a little at every look, so that a search by deadline ends.
    const now = performance.now.bind(performance)
    // The untouched count is kept under another name, since the replacement below adds a
    // millisecond for each look.
    Object.assign(window, { sinceStart: now })
    let looks = 0
    performance.now = () => now() + ++looks
    // Written before the page's own scripts run, so that they find the save at their first read.
    for (const [key, json] of saved) localStorage.setItem(`arcade.save.${id}.${key}`, json)
    let state = seed
    // Replaces chance with a row of numbers that depends on the seed alone. The state stays within
    // 32 bits, and dividing the unsigned result by 2 to the power of 32 gives a number from 0 up
    // to but not including 1.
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
// The page began to count a few milliseconds sooner or later, and frames come by its count: all games open at the same.
const sinceStart = await page.evaluate(() => (window as unknown as { sinceStart(): number }).sinceStart())
// If the page has counted 137 milliseconds, 4863 more are run. A page already past the opening
// time gets none.
await page.clock.runFor(Math.max(0, OPENING - Math.round(sinceStart)))
// Set before the address changes, so that the game opens with it.
await page.evaluate(unlock => {
  Arcade.perks.unlockAll = unlock
}, options.has('unlock'))
await page.evaluate(id => {
  location.hash = `#/play/${id}`
}, id)
await page.waitForSelector('#player:not([hidden])')
await pass(0.1)

/** The canvas may hold more pixels than the game counts. */
const size = await page.evaluate(id => {
  const { width = 800, height = 600 } = Arcade.byId[id] as GameDefinition
  return { width, height }
}, id)

const titleShows = () => page.locator('#startOverlay').isVisible()
if (!steps.length) {
  if (await titleShows()) await picture('title')
  // The pauses add up: the pictures come after 0.5 and 3 seconds of play.
  steps.push('0.5', 'pic', '2.5', 'pic')
}
if (await titleShows()) await page.evaluate(() => Arcade._runner?.begin())
for (const step of steps) await take(step)
await browser.close()
rmSync(site, { recursive: true, force: true })
process.exit(failed ? 1 : 0)

async function pass(seconds: number) {
  // The clock takes whole milliseconds, so one frame of 16.67 becomes 17.
  await page.clock.runFor(Math.round(seconds * 1000))
}

async function take(step: string) {
  const [word, ...args] = step.split(':')
  // "drag:10,20:30,40" gives the points [10, 20] and [30, 40]. For steps without positions the
  // result goes unused.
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
  // "tap2" gives the action "tap" and finger 2; without the digit it is finger 1. A word that
  // doesn't match leaves the action undefined and is taken for a key below.
  const [, action, finger] = /^(tap|drag|down|move|up)(2?)$/.exec(word) ?? []
  if (action) return hold(action, Number(finger || 1), points)
  const [key, times] = word.split('*')
  for (let i = 0; i < Number(times ?? 1); i++) {
    await page.keyboard.press(key)
    // A frame passes after each press, so that "KeyA*3" doesn't arrive all within one frame.
    await pass(FRAME / 1000)
  }
}

async function texts() {
  const list = await page.evaluate(() => (window as unknown as { looseTexts(): LooseText[] }).looseTexts())
  for (const { leaves, text, by, x, y, places, font } of list) {
    // The place shown is one of those counted, hence one less for "more".
    const where = `at ${x},${y}${places > 1 ? ` and ${places - 1} more` : ''}`
    console.log(`${id}  ${leaves}  "${text}"  ${by}  ${where}  ${font}`)
  }
}

/**
 * Handles the single parts as well as whole taps and drags. A tap has no second point, skips the
 * loop and lasts 40 milliseconds; a drag lasts 240.
 */
async function hold(action: string, finger: number, [from, to]: number[][]) {
  if (action === 'up') return hand.up(finger)
  if (action === 'move') return hand.move(finger, await onScreen(from))
  await hand.down(finger, await onScreen(from))
  if (action === 'down') return
  await pass(0.02)
  for (let i = 1; to && i <= 10; i++) {
    // Each step is reckoned from the start, not from the last place: from 0,0 to 100,50 the third
    // is 30,15.
    await hand.move(finger, await onScreen(from.map((start, axis) => start + ((to[axis] - start) * i) / 10)))
    await pass(0.02)
  }
  await hand.up(finger)
  await pass(0.02)
}

async function onScreen([x, y]: number[]): Promise<Place> {
  // Measured anew for every point, so a canvas that has moved or changed size is still hit. With a
  // game 800 wide on a canvas 400 wide, x = 200 lands 100 from its left edge.
  const box = (await page.locator('#canvas').boundingBox())!
  return { x: box.x + (x * box.width) / size.width, y: box.y + (y * box.height) / size.height }
}

async function picture(name?: string, whole = options.has('phone')) {
  // The number rises only for pictures without a name, so named ones leave no gaps in the count.
  const path = join(PICTURES, `${id}-${options.has('phone') ? 'phone-' : ''}${name ?? ++pictures}.png`)
  const part = whole ? page : page.locator(options.has('dense') ? '#canvas' : '#stage')
  await part.screenshot({ path, animations: 'disabled' })
  console.log(path)
}
