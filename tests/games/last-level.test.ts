import { beforeAll, expect, it } from 'vitest'
import { makeLevel, solveMin } from '../../site/arcade/games/lights-out/rules'
import { makePage, type Page } from './page'

let page: Page
beforeAll(async () => {
  page = await makePage()
})

function press(...codes: string[]) {
  for (const code of codes) {
    page.key(code, true)
    page.key(code, false)
  }
}

function tap(x: number, y: number) {
  page.pointer('down', x, y)
  page.pointer('up', x, y)
}

/** Switches the last board of the first pack off. */
function lightsOut() {
  tap(400, 313)
  const { n, lights } = makeLevel(0, 7)
  solveMin(n, lights, false)!.presses.forEach((pressed, cell) => {
    if (pressed) tap(251 + 149 * (cell % 3), 158 + 149 * Math.floor(cell / 3))
  })
}

/** Picks the last level of a pack on the menu and asks for hints until it is solved. */
function hints(x: number, y: number) {
  tap(x, y)
  for (let i = 0; i < 40; i++) press('KeyH')
}

it.each([
  ['lights-out', lightsOut],
  ['picture-cross', () => hints(400, 460)],
  ['sum-grid', () => hints(702, 480)],
])('%s counts a solved last level for a player who leaves at once', async (id, solve) => {
  await page.load(id)
  Arcade.perks.unlockAll = true
  const runner = page.open(id)
  runner.begin()
  page.frame(16)
  solve()
  expect(page.stored.get(`arcade.best.${id}`)).toBeUndefined()
  runner.stop()
  expect(Number(page.stored.get(`arcade.best.${id}`))).toBeGreaterThan(0)
  expect(page.errors).toEqual([])
})
