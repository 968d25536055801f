/*
 * Tests which of two thumbs has a game's controls. A game is played twice from the same seed,
 * alike but for the place of the second thumb, and what one later frame draws is compared as text.
 * Different texts show that this thumb steers, equal ones that it does not. The last test counts
 * frames in the air instead.
 */
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest'
import type { Runner } from '../../site/arcade/contract'
import { makePage, type Page } from './page'

let page: Page
beforeAll(async () => {
  page = await makePage()
})

function pass(frames: number) {
  for (let i = 0; i < frames; i++) page.frame(16)
}

type Hands = (x: number, y: number, runner: Runner) => void

/** Where all things are after a second thumb has come down beside the first, at the lower left or the upper right. */
function play(id: string, hands: Hands) {
  return [
    [100, 560],
    [500, 200],
  ].map(([x, y]) => {
    // Without the same seed, chance alone could set the two runs apart.
    page.seed(3)
    // The stop function is handed over bare and called again at the end of the run, so it must
    // work without its object and bear a second call.
    const runner = page.open(id)
    // One that failed would play on beside the next.
    onTestFinished(runner.stop)
    runner.begin()
    // Where there are levels, the first one.
    page.key('Space', true)
    page.key('Space', false)
    pass(90)
    page.pointer('down', 300, 400, 1)
    pass(30)
    page.pointer('down', x, y, 2)
    hands(x, y, runner)
    const context = page.canvas.getContext('2d')!
    // Set up just before the last frame, so that the record holds the calls of that frame alone.
    const spies = (['translate', 'drawImage', 'roundRect'] as const).map(name => vi.spyOn(context, name))
    pass(1)
    // Keeps the finite numbers of each call and drops pictures and lists: drawImage(picture, 10,
    // 20) leaves [10,20].
    const places = JSON.stringify(spies.map(({ mock }) => mock.calls.map(args => args.filter(Number.isFinite))))
    for (const spy of spies) spy.mockRestore()
    runner.stop()
    return places
  })
}

it.each([
  ['alien-wave', true],
  ['bug-blaster', true],
  ['brick-breaker', false],
  ['paddle-duel', false],
  ['rock-blaster', true],
  ['star-shooter', false],
  ['planet-guard', true],
  ['gem-miner', false],
])('a second thumb takes over in %s when the first lifts, and not before', async (id, fires) => {
  await page.load(id)
  const sound = vi.spyOn(Arcade, 'sfx')
  const [left, right] = play(id, (x, y) => {
    pass(20)
    page.pointer('up', 300, 400, 1)
    // A quarter further from the first thumb's 300: 100 becomes 50, and 500 becomes 550.
    page.pointer('move', x + (x - 300) / 4, y, 2)
    pass(20)
    // Shots from before the takeover must not count.
    sound.mockClear()
    pass(60)
    if (fires) expect(sound).toHaveBeenCalledWith('shoot')
  })
  expect(left).not.toBe(right)

  // The second thumb leaves while the first still lies, so its place must leave no trace.
  const [besideLeft, besideRight] = play(id, (x, y) => {
    pass(5)
    page.pointer('up', x, y, 2)
    pass(20)
  })
  expect(besideLeft).toBe(besideRight)

  const [pausedLeft, pausedRight] = play(id, (_x, _y, runner) => {
    runner.togglePause()
    runner.togglePause()
    pass(20)
  })
  expect(pausedLeft).toBe(pausedRight)
})

it('leaves the ship of star-shooter where it is until the thumb that takes over moves', async () => {
  await page.load('star-shooter')
  const [left, right] = play('star-shooter', () => {
    page.pointer('up', 300, 400, 1)
    pass(20)
  })
  expect(left).toBe(right)
})

it('jumps in rooftop-run as high as the thumb that pressed lies long, whatever the other does', async () => {
  await page.load('rooftop-run')
  const sound = vi.spyOn(Arcade, 'sfx')
  const runner = page.open('rooftop-run')
  onTestFinished(runner.stop)
  runner.begin()
  pass(5)
  const tap = () => {
    page.pointer('down', 500, 100, 2)
    page.pointer('up', 500, 100, 2)
  }
  /** Frames of 16 milliseconds until the runner lands. */
  const flight = () => {
    sound.mockClear()
    let frames = 0
    // The limit ends the loop when no landing is heard; the 99 then fails the test.
    while (frames < 99 && !sound.mock.calls.some(([name]) => name === 'blip')) {
      pass(1)
      frames++
    }
    return frames
  }
  page.pointer('down', 300, 100, 1)
  pass(5)
  tap()
  // A full jump takes 0.92 seconds, one let go at once 0.67.
  expect(5 + flight()).toBe(58)
  // The first thumb still lies, yet this jump must be the short one: 42 frames are 672
  // milliseconds, against 928 for 58.
  tap()
  expect(flight()).toBe(42)
})
