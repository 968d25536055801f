import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { cardName, type FaceCard, newDeck, RANKS, SUITS } from '../../kit/cards/deck'
import {
  allOpen,
  cardsAt,
  drawStock,
  FOUND,
  findMove,
  type Game,
  homeMove,
  legalDest,
  moveCards,
  newGame,
  STOCK,
  smartDest,
  solved,
  TAB,
  undo,
  WASTE,
} from './rules'

const deal = (seed: number, draws: number) =>
  newGame(dice(seed).shuffle(newDeck().map(card => ({ ...card, up: false }))), draws)

/** "5♥" lies face up, "-5♥" face down. */
const cards = (names = ''): FaceCard[] =>
  names
    .split(' ')
    .filter(name => name)
    .map(name => {
      const [, down, rank, suit] = /^(-?)(.+)(.)$/.exec(name)!
      return { r: RANKS.indexOf(rank), s: SUITS.indexOf(suit), up: !down }
    })

/** Piles by their names; `found` says how far each suit has been built. */
function table(tab: string[], { stock = '', waste = '', found = [0, 0, 0, 0], draws = 1 } = {}): Game {
  return {
    draws,
    stock: cards(stock),
    waste: cards(waste),
    found: found.map((n, s) => Array.from({ length: n }, (_, i) => ({ r: i + 1, s, up: true }))),
    tab: TAB.map(({ i }) => cards(tab[i])),
    score: 0,
    moves: 0,
    history: [],
  }
}

const names = (list: readonly FaceCard[]) => list.map(cardName).join(' ')
/** "tab2@1>tab0" */
const told = (game: Game) => {
  const move = findMove(game)
  const name = ({ type, i, idx }: { type: string; i: number; idx?: number }) => `${type}${i}${idx ? `@${idx}` : ''}`
  return move && `${name(move.from)}>${name(move.to)}`
}
const picture = (game: Game) => JSON.stringify({ ...game, history: 0 })

describe('klondike', () => {
  it.each([
    ['a black card on a red one', ['8♣', '9♥'], 0, TAB[1], true],
    ['not on its own colour', ['8♣', '9♠'], 0, TAB[1], false],
    ['a run with its cards', ['9♦ 8♣ 7♥', '10♠'], 0, TAB[1], true],
    ['only a king into the gap', ['Q♣'], 0, TAB[1], false],
    ['a king into the gap', ['-2♣ K♣'], 1, TAB[1], true],
    ['nothing hidden', ['-8♣ 2♥', '9♥'], 0, TAB[1], false],
    ['any ace on any empty foundation', ['A♣'], 0, FOUND[0], true],
    ['no run home', ['2♥ A♣'], 0, FOUND[0], false],
  ])('moves %s', (_, tab, idx, to, allowed) => {
    expect(legalDest(table(tab), { ...TAB[0], idx }, to)).toBe(allowed)
  })

  it('counts points and never falls below none', () => {
    const game = table(['-3♠ A♥', '3♣', '-4♥ 2♠'], { waste: '2♥' })
    moveCards(game, { ...TAB[0], idx: 1 }, FOUND[1])
    expect(game.score).toBe(15)
    moveCards(game, WASTE, TAB[1])
    expect(game.score).toBe(20)
    moveCards(game, { ...TAB[1], idx: 1 }, FOUND[1])
    moveCards(game, FOUND[1], TAB[1])
    expect(game.score).toBe(15)
    game.waste = cards('9♠ 9♣')
    expect(drawStock(game)).toEqual([])
    expect([game.score, names(game.stock)]).toEqual([0, '9♣ 9♠'])
  })

  it('draws three at a time, and the same cards again in the next pass', () => {
    const game = deal(1, 3)
    const pass = () => Array.from({ length: 8 }, () => names(drawStock(game)!))
    const first = pass()
    expect(drawStock(game)).toEqual([])
    expect([pass(), game.score]).toEqual([first, 0])
  })

  it.each([
    ['a card home before anything else', table(['9♥', '8♣ A♠'], { waste: '8♠' }), 'tab1@1>found0'],
    ['a run off hidden cards', table(['9♥', '-2♣ 8♣ 7♥']), 'tab1@1>tab0'],
    ['no king from gap to gap', table(['K♥ Q♠']), undefined],
    ['a run that bares a card for home', table(['9♥', '9♦ 8♣'], { found: [0, 0, 8, 0] }), 'tab1@1>tab0'],
    ['no run to and fro', table(['K♥', 'K♦ Q♣']), undefined],
    ['a draw, for a card under the waste', table(['9♥'], { waste: '8♣ 3♠' }), 'stock0>waste0'],
    ['no draw for a card that three at a time jump over', table(['9♥'], { stock: '2♣ 8♣ 3♠', draws: 3 }), undefined],
    [
      'a draw for the next pass, which counts from the first card',
      table(['9♥'], { waste: '2♣ 2♠', stock: '4♣ 4♠ 3♣ 8♣', draws: 3 }),
      'stock0>waste0',
    ],
  ])('finds %s', (_, game, move) => expect(told(game)).toBe(move))

  it('sends a tapped king to a gap only when that leaves something behind', () => {
    expect(smartDest(table(['K♥ Q♠']), { ...TAB[0], idx: 0 })).toBeUndefined()
    expect(smartDest(table(['-3♠ K♥']), { ...TAB[0], idx: 1 })).toEqual(TAB[1])
  })

  it.each([1, 3])('plays deals to their end and takes them back, drawing %i', draws => {
    let won = 0
    for (let seed = 1; seed <= 60; seed++) {
      const game = deal(seed, draws)
      const start = picture(game)
      while (game.moves < 290 && !allOpen(game)) {
        const move = findMove(game)
        if (!move) break
        if (move.from === STOCK) drawStock(game)
        else moveCards(game, move.from, move.to)
      }
      if (allOpen(game)) {
        for (let move = homeMove(game); move; move = homeMove(game)) moveCards(game, move.from, move.to)
        expect(solved(game)).toBe(true)
        won++
      }
      const all = [game.stock, game.waste, ...game.found, ...game.tab].flat()
      expect(new Set(all.map(cardName)).size).toBe(52)
      expect(
        game.tab.every((column, i) => !column.length || cardsAt(game, { ...TAB[i], idx: column.length - 1 }).length),
      ).toBe(true)
      if (game.history.length === 300) continue
      while (undo(game));
      expect(picture(game)).toBe(start)
    }
    expect(won).toBeGreaterThan(0)
  })
})
