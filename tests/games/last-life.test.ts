import { beforeAll, expect, it } from 'vitest'
import { makePage, type Page } from './page'

let page: Page
beforeAll(async () => {
  page = await makePage()
})

function pass(seconds: number) {
  for (let i = 0; i < 60 * seconds; i++) page.frame(1000 / 60)
}

function hold(x: number, y: number, seconds: number) {
  page.pointer('down', x, y)
  pass(seconds)
  page.pointer('up', x, y)
}

/** Draws before the signal, three times. */
function drawEarly() {
  for (let i = 0; i < 3; i++) {
    pass(4.2)
    hold(400, 300, 0)
  }
}

/** Strikes twice before the fish bites, on each of ten casts. */
function strikeEarly() {
  for (let i = 0; i < 10; i++) {
    pass(1.8)
    hold(400, 300, 0.1)
    pass(0.9)
    hold(400, 300, 0.1)
    hold(400, 300, 0)
  }
}

it.each([
  ['quick-draw', drawEarly, 'Out of lives'],
  ['lucky-fishing', strikeEarly, 'Caught 0 fish'],
])('%s ends a lost round for a player who leaves during its last pictures', async (id, lose, text) => {
  await page.load(id)
  const ends: string[] = []
  const runner = page.open(id, { onOver: result => void (result && ends.push(result.text)) })
  runner.begin()
  lose()
  expect(ends).toEqual([])
  runner.stop()
  expect(ends).toEqual([expect.stringContaining(text)])
})
