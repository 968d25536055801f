import { afterEach, expect, it, vi } from 'vitest'
import { dice } from '../../kit/basics/random'
import { aiChoose } from './computer'
import { san } from './notation'
import { BLACK, inCheck, legalMoves, make, posKey, read, WHITE } from './rules'

afterEach(() => void vi.restoreAllMocks())

function choose(fen: string, diff: number, seen: string[] = [], seed = 1) {
  const p = read(fen)
  const legal = legalMoves(p)
  return san(aiChoose(p, diff, seen, dice(seed)), p, legal)
}

it('finds a mate in one at every strength, and on Hard a mate in two', () => {
  vi.spyOn(performance, 'now').mockReturnValue(0)
  for (const diff of [0, 1, 2]) {
    for (let seed = 0; seed < 10; seed++) {
      expect(choose('6k1/5ppp/8/8/8/8/5PPP/3R2K1 w - -', diff, [], seed)).toBe('Rd8')
    }
  }
  expect(choose('kbK5/pp6/1P6/8/8/8/8/R7 w - -', 2)).toBe('Ra6')
})

it('steers into a third repetition when it is behind, and away from it when ahead', () => {
  const repeat = (fen: string) => {
    const p = read(fen)
    const legal = legalMoves(p)
    make(p, legal.find(m => san(m, p, legal) === 'Kh1')!)
    return choose(fen, 1, [posKey(p), posKey(p)])
  }
  expect(repeat('q5k1/5ppp/8/8/8/8/5PPP/6K1 w - -')).toBe('Kh1')
  expect(repeat('6k1/8/8/8/8/8/8/Q5K1 w - -')).not.toBe('Kh1')
})

it('gives no reply the chance to complete a third repetition when it is ahead', () => {
  const fen = '6k1/8/8/8/8/8/8/Q5K1 w - -'
  const best = choose(fen, 1)
  const p = read(fen)
  const legal = legalMoves(p)
  make(p, legal.find(m => san(m, p, legal) === best)!)
  make(p, legalMoves(p)[0])
  expect(choose(fen, 1, [posKey(p), posKey(p)])).not.toBe(best)
})

it('plays Medium well enough to beat Easy', () => {
  vi.spyOn(performance, 'now').mockReturnValue(0)
  const p = read()
  const chance = dice(7)
  while (legalMoves(p).length && p.half < 100) make(p, aiChoose(p, p.turn === WHITE ? 1 : 0, [], chance))
  expect(p.turn === BLACK && inCheck(p)).toBe(true)
})
