import { beforeAll, expect, it, onTestFinished, vi } from 'vitest'
import { makePage, type Page } from './page'

/** Where the menu leads into a game, and where a press there is a move. */
const MENUS = [
  { id: 'color-flood', frame: 'screens', x: 125, y: 193 },
  { id: 'darts', frame: 'a picker', x: 400, y: 180 },
  { id: 'star-checkers', frame: 'a setup screen', x: 325, y: 450 },
  { id: 'obby-run', frame: 'a menu of its own', x: 125, y: 150 },
]

let page: Page
let status = ''

beforeAll(async () => {
  page = await makePage()
  for (const { id } of MENUS) await page.load(id)
  await page.load('mine-sweep')
  await page.load('slide-15')
  await page.load('tower-hanoi')
})

function open(id: string, key: string, saved: unknown) {
  page.stored.set(`arcade.save.${id}.${key}`, JSON.stringify(saved))
  const runner = page.open(id, {
    onStatus(text) {
      status = text
    },
  })
  onTestFinished(runner.stop)
  runner.begin()
  page.frame(16)
}

it('lets a sliding finger correct its square in Mine Sweep, but takes two that wander for none', () => {
  open('mine-sweep', 'level', 0)
  // Flags can be counted.
  page.key('Space', true)
  const press = (from: number, to: number, finger = 1) => {
    page.pointer('down', from, 136, finger)
    page.pointer('move', to, 136, finger)
  }
  press(208, 256)
  expect(status).toContain('Mines left: 10')
  page.pointer('up', 256, 136, 1)
  expect(status).toContain('Mines left: 9')
  press(256, 258)
  page.pointer('up', 258, 136, 1)
  expect(status).toContain('Mines left: 10')

  page.pointer('down', 304, 136, 1)
  press(400, 448, 2)
  page.pointer('move', 256, 136, 1)
  page.pointer('up', 256, 136, 1)
  page.pointer('up', 448, 136, 2)
  expect(status).toContain('Mines left: 10')
})

it('takes a tap whose finger rolls for a tap in Tower of Hanoi', () => {
  open('tower-hanoi', 'best', null)
  page.key('Space', true)
  const tap = (x: number) => {
    page.pointer('down', x, 400, 1)
    page.pointer('move', x + 16, 400, 1)
    page.pointer('up', x + 16, 400, 1)
  }
  tap(140)
  for (let i = 0; i < 60; i++) page.frame(16)
  tap(400)
  for (let i = 0; i < 60; i++) page.frame(16)
  expect(status).toContain('Moves: 1 ')
})

it.each([
  ['two taps', 456],
  ['a swipe and a tap', 400],
])('counts both of two quick thumbs in Slide 15: %s', (_, x) => {
  const board = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 0, 14, 15]
  open('slide-15', 'game4', { board, moves: 0, time: 0, seed: 1 })
  // The tile right of the gap, then the one above it.
  page.pointer('down', 458, 510, 1)
  page.pointer('move', x, 510, 1)
  page.pointer('down', 458, 395, 2)
  page.pointer('up', x, 510, 1)
  page.pointer('up', 458, 395, 2)
  expect(status).toContain('Moves: 2')
})

it.each(MENUS)('takes a double tap in the menu for one, and hears who taps on: $id, $frame', ({ id, x, y }) => {
  const play = (taps: number) => {
    const heard: unknown[] = []
    const sound = vi.spyOn(Arcade, 'sfx').mockImplementation(name => void heard.push(name))
    page.stored.clear()
    page.seed(1)
    const runner = page.open(id, { onStatus: text => heard.push(text) })
    runner.begin()
    page.frame(16)
    for (let i = 0; i < 60; i++) {
      if (i % 6 === 0 && i < 6 * taps) page.pointer('down', x, y, i + 1)
      if (i % 6 === 3 && i < 6 * taps) page.pointer('up', x, y, i - 2)
      page.frame(16)
    }
    runner.stop()
    sound.mockRestore()
    return heard
  }
  const [none, once, twice, thrice] = [0, 1, 2, 3].map(play)
  expect(once, 'opens the game').not.toEqual(none)
  expect(twice).toEqual(once)
  expect(thrice).not.toEqual(once)
})
