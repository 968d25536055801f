import { beforeAll, expect, it, onTestFinished } from 'vitest'
import { makePage, type Page } from './page'

let page: Page
let status = ''

beforeAll(async () => {
  page = await makePage()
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
