import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type FaceCard, newDeck, RANKS, SUITS } from '../../kit/cards/deck'
import {
  allOpen,
  bestDest,
  canDeal,
  canMove,
  clearRun,
  dealRow,
  findJoin,
  findMoves,
  type Game,
  moveRun,
  newGame,
  points,
  runAt,
  wholeRun,
} from './rules'

/** "5♥" lies face up, "-5♥" face down. */
const cards = (names = ''): FaceCard[] =>
  names
    .split(' ')
    .filter(name => name)
    .map(name => {
      const [, down, rank, suit] = /^(-?)(.+)(.)$/.exec(name)!
      return { r: RANKS.indexOf(rank), s: SUITS.indexOf(suit), up: !down }
    })

const table = (cols: string[], stock = ''): Game => ({
  cols: Array.from({ length: 10 }, (_, i) => cards(cols[i])),
  stock: cards(stock),
  found: [],
  moves: 0,
})

const KINGS = Array(7).fill('K♣')
const best = (g: Game) => {
  const [move] = findMoves(g)
  return move && [move.i, move.idx, move.to, move.value]
}

describe('spider', () => {
  it('moves runs of one suit onto any card one higher', () => {
    const game = table(['-2♠ 6♠ 5♠', '7♥', '7♠ 6♥ 5♠', '-7♠'])
    expect(runAt(game, { i: 0, idx: 0 })).toEqual([])
    expect(runAt(game, { i: 2, idx: 1 })).toEqual([])
    expect([1, 2, 3, 4].map(to => canMove(game, { i: 0, idx: 1 }, to))).toEqual([true, false, false, true])
    moveRun(game, { i: 0, idx: 1 }, 1)
    expect(game.cols[0]).toEqual(cards('2♠'))
  })

  it.each([
    ['joins suits first', ['7♠', '7♥', '-2♣ 6♠ 5♠', ...KINGS], '', [2, 1, 0, 52]],
    ['bares a hidden card', ['7♥', '-2♣ 6♠', '9♠', ...KINGS], '', [1, 1, 0, 28]],
    ['leaves a run on its own suit', ['7♠ 6♠', '7♠', '9♠', ...KINGS], '', undefined],
    ['lifts a run off its parent only while cards are to come', ['7♥ 6♠', '', '9♠', ...KINGS], '2♥', [0, 1, 1, -5]],
    ['and not afterwards', ['7♥ 6♠', '', '9♠', ...KINGS], '', undefined],
  ])('%s', (_, cols, stock, move) => expect(best(table(cols, stock))).toEqual(move))

  it('sends a whole column into a gap when asked twice', () => {
    expect(bestDest(table(['6♠', '', '9♠', ...KINGS]), { i: 0, idx: 0 })).toBe(1)
  })

  it('deals no row over a gap that could be filled', () => {
    const row = Array(10).fill('2♥').join(' ')
    expect(canDeal(table(Array(10).fill('K♠'), row))).toBe(true)
    expect(canDeal(table(['2♠ K♠', ...Array(8).fill('K♠')], row))).toBe(false)
    expect(canDeal(table(['K♠ Q♠ J♠'], row))).toBe(true)
  })

  it.each([
    ['-3♥ K♠ Q♠ J♠ 10♠ 9♠ 8♠ 7♠ 6♠ 5♠ 4♠ 3♠ 2♠ A♠', true],
    ['K♠ Q♠ J♠ 10♠ 9♠ 8♠ 7♥ 6♠ 5♠ 4♠ 3♠ 2♠ A♠', false],
    ['Q♠ J♠ 10♠ 9♠ 8♠ 7♠ 6♠ 5♠ 4♠ 3♠ 2♠ A♠', false],
  ])('clears %s: %s', (col, whole) => expect(!!wholeRun(table([col]), 0)).toBe(whole))

  it('plays deals of one suit to their end', () => {
    let won = 0
    for (let seed = 1; seed <= 30; seed++) {
      const game = newGame(dice(seed).shuffle(newDeck(2, [0]).map(card => ({ ...card, up: false }))))
      expect(game.cols.map(col => col.length)).toEqual([6, 6, 6, 6, 5, 5, 5, 5, 5, 5])
      while (game.moves < 400) {
        const move = allOpen(game) ? findJoin(game) : findMoves(game)[0]
        if (move && (move.value > 0 || !canDeal(game))) moveRun(game, move, move.to)
        else if (canDeal(game)) dealRow(game)
        else break
        for (const i of game.cols.keys()) if (wholeRun(game, i)) clearRun(game, i)
      }
      const all = [game.stock, ...game.cols, ...game.found].flat()
      expect(all.filter(card => card.r === 7)).toHaveLength(8)
      if (game.found.length < 8) continue
      expect(points(game)).toBe(1300 - game.moves)
      won++
    }
    expect(won).toBeGreaterThan(0)
  })
})
