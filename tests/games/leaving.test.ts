import { beforeAll, expect, it } from 'vitest'
import type { GameDefinition, RoundResult, SoundName } from '../../site/arcade/contract'
import { rng } from '../../site/arcade/kit/basics/random'
import { makePage, type Page } from './page'

/** Games without a clock: a round that ends some time after the last press was decided by it. */
const IDS =
  process.env.IDS?.split(',') ??
  'mine-sweep tic-tac-toe four-in-a-row gomoku mancala dots-boxes word-guess echo-colors bowling'.split(' ')
/** PRESSES=5000 ROUNDS=20 IDS=ludo,hearts searches further. */
const PRESSES = Number(process.env.PRESSES ?? 300)
const ROUNDS = Number(process.env.ROUNDS ?? 3)
const KEYS = ['Enter', 'Space', 'ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'KeyH', 'Digit1', 'Digit3', 'Digit6']
/** The toolbar would begin a new game again and again. */
const TOOLBAR = 60
/** Milliseconds: the longest step, as when a player leaves. */
const FRAME = 50

let page: Page
beforeAll(async () => {
  page = await makePage()
})

type Press = string | readonly [x: number, y: number]

/**
 * Presses at random, and again what was answered with a sound, until a round ends between two presses. Gives how many it
 * took; with `most` the player leaves right after that many.
 */
function play(id: string, seed: number, most = Infinity) {
  const def = Arcade.byId[id] as GameDefinition
  const random = rng(seed)
  const pick = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)]
  const good: Press[] = []
  let heard: SoundName | undefined
  let result: RoundResult | undefined
  let paints = true
  const create: GameDefinition['create'] = env => {
    const instance = def.create(env)
    // Only what a press may hit has to be drawn.
    return { ...instance, draw: ctx => paints && instance.draw?.(ctx) }
  }
  page.stored.clear()
  page.seed(seed)
  Arcade.sfx = name => {
    heard = name
  }
  const runner = Arcade.run({ ...def, create }, page.canvas, {
    onOver(ending) {
      result = ending
    },
  })
  runner.begin()

  const wait = (frames: number) => {
    for (let left = frames; left > 0 && !result; left--) {
      paints = left === 1
      page.frame(FRAME)
    }
  }
  const press = (what: Press) => {
    if (typeof what === 'string') {
      page.key(what, true)
      page.key(what, false)
    } else {
      page.pointer('down', ...what)
      page.pointer('up', ...what)
    }
  }
  const anywhere = () => [random() * def.width!, TOOLBAR + random() * (def.height! - TOOLBAR)] as const

  let presses = 0
  let isLate = false
  wait(2)
  while (!result && presses < Math.min(PRESSES, most)) {
    const next = good.length && random() < 0.5 ? pick(good) : random() < 0.2 ? pick(KEYS) : anywhere()
    heard = undefined
    press(next)
    presses++
    if (heard && !good.includes(next)) good.push(next)
    if (result || presses === most) break
    wait(random() < 0.1 ? 100 : 2 + Math.floor(random() * 10))
    isLate = !!result
  }
  const waited = [...page.stored]
  runner.stop()
  return { presses, isLate, text: result?.text, stored: Object.fromEntries(isLate ? waited : page.stored) }
}

it.each(IDS)('%s stores the same for a player who leaves right after the deciding press', async id => {
  await page.load(id)
  Arcade.perks.unlockAll = true
  let ends = 0
  for (let seed = 1; seed <= ROUNDS; seed++) {
    const { isLate, presses, text, stored } = play(id, seed)
    if (!isLate) continue
    ends++
    expect(play(id, seed, presses).stored, `round ${seed}: ${text}, after ${presses} presses`).toEqual(stored)
  }
  expect(ends, 'rounds that ended').toBeGreaterThan(0)
  expect(page.errors).toEqual([])
})
