import { describe, expect, it } from 'vitest'
import { rng } from '../../kit/basics/random'
import { type Card, cardName, RANKS, SUITS } from '../../kit/cards/deck'
import {
  allMoves,
  bestFor,
  cardsAt,
  dealNumbered,
  findHome,
  inOrder,
  legal,
  maxMove,
  moveCards,
  type Piles,
  type Place,
  randomDeal,
  solved,
} from './rules'

const SOLUTION =
  '35>6 33>a 16>b 15>c 14>d 12>3 11>0 45>2 05>4 04>1 03>1 01>h 00>h c>1 55>c 54>0 44>0 74>h 73>h 42>h 26>5 25>h 24>0 65>b 64>1 62>h 61>h 23>d 12>h 32>h 72>h 51>h a>h 71>a'

const cards = (names: string): Card[] =>
  names
    .split(' ')
    .flatMap(name => (name ? { r: RANKS.indexOf(name.slice(0, -1)), s: SUITS.indexOf(name.slice(-1)) } : []))

/** Eight columns, the cells, and how many cards each foundation holds. */
function piles(cols: string[], cells: (string | undefined)[] = [], found = [0, 0, 0, 0]): Piles {
  return {
    cols: Array.from({ length: 8 }, (_, i) => cards(cols[i] ?? '')),
    cells: Array.from({ length: 4 }, (_, i) => cards(cells[i] ?? '')[0]),
    found: found.map((n, s) => Array.from({ length: n }, (_, i) => ({ r: i + 1, s }))),
  }
}

describe('freecell', () => {
  it.each([
    [1, 0, 'J♦ 2♦ 9♥ J♣ 5♦ 7♥ 7♣ 5♥'],
    [1, 1, 'K♦ K♣ 9♠ 5♠ A♦ Q♣ K♥ 3♥'],
    [1, 6, '6♠ 9♣ 2♥ 6♥'],
    [617, 0, '7♦ A♦ 5♣ 3♠ 5♠ 8♣ 2♦ A♥'],
    [1000000, 0, '2♦ 6♥ 6♠ 10♥ J♣ 3♣ 4♦ 10♦'],
  ])('deals number %i, row %i', (n, row, names) => {
    const dealt = dealNumbered(n).flatMap(col => col.slice(row, row + 1))
    expect(dealt.map(cardName).join(' ')).toBe(names)
  })

  it('draws no deal that cannot be solved', () => {
    const draws = [11982, 781948, 5]
    expect(randomDeal(() => draws.shift()!, 1_000_000)).toBe(5)
  })

  it.each([
    [4, 0, 5, 5],
    [2, 1, 6, 3],
    [0, 2, 4, 2],
  ])('with %i free cells and %i empty columns moves %i cards, %i into an empty column', (free, empty, onto, into) => {
    const table = piles(Array(8 - empty).fill('K♠'), Array(4 - free).fill('Q♠'))
    expect([maxMove(table), maxMove(table, true)]).toEqual([onto, into])
  })

  it('moves only what the rules allow', () => {
    const table = piles(['9♠ 8♥ 7♠', '9♣', '8♦ 6♠', '2♥ A♥'], ['8♦'], [0, 0, 0, 2])
    const col = (i: number, idx?: number) => ({ t: 'col', i, idx }) as const
    const cell = (i: number) => ({ t: 'cell', i }) as const
    const home = (i: number) => ({ t: 'found', i }) as const
    expect(legal(table, col(0, 1), col(1))).toBe(true)
    expect(legal(table, col(2, 0), col(1))).toBe(false)
    expect(legal(table, cell(0), col(1))).toBe(true)
    expect(legal(table, cell(0), cell(1))).toBe(false)
    expect(legal(table, col(0, 1), cell(1))).toBe(false)
    expect(legal(table, col(3, 1), home(1))).toBe(true)
    expect(legal(table, col(3, 1), home(2))).toBe(false)
    expect(cardsAt(table, home(3))).toEqual([])
    expect(bestFor(table, col(3, 1))).toEqual(home(1))
    expect(bestFor(table, col(0, 1))).toEqual(col(1))
    expect(bestFor(table, col(2, 1))).toEqual(col(4))
  })

  it.each([
    [[1, 2, 0, 2], false],
    [[2, 2, 0, 2], true],
  ])('sends a red three home by itself with foundations at %j: %s', (found, goes) => {
    expect(!!findHome(piles(['K♣ 3♥'], [], found as number[]), false)).toBe(goes)
  })

  it('plays a deal to its end', () => {
    const table: Piles = { cols: dealNumbered(199), cells: Array(4).fill(undefined), found: [[], [], [], []] }
    const sendHome = (any: boolean) => {
      for (let home = findHome(table, any); home; home = findHome(table, any)) moveCards(table, home.from, home.to)
    }
    /** "35": from column 3, card 5; "a": a cell; "h": home. */
    const place = (name: string): Place => {
      const cell = 'abcd'.indexOf(name)
      if (cell >= 0) return { t: 'cell', i: cell }
      return { t: 'col', i: Number(name[0]), idx: name[1] ? Number(name[1]) : undefined }
    }
    sendHome(false)
    for (const move of SOLUTION.split(' ')) {
      expect(inOrder(table)).toBe(false)
      const [from, to] = move.split('>')
      const source = place(from)
      const target: Place = to === 'h' ? { t: 'found', i: cardsAt(table, source)[0].s } : place(to)
      expect(legal(table, source, target), move).toBe(true)
      moveCards(table, source, target)
      sendHome(false)
    }
    expect(inOrder(table)).toBe(true)
    sendHome(true)
    expect(solved(table)).toBe(true)
  })

  it('names only legal moves, and none of them loses a card', () => {
    const random = rng(4)
    for (let n = 1; n <= 20; n++) {
      const table: Piles = { cols: dealNumbered(n), cells: Array(4).fill(undefined), found: [[], [], [], []] }
      for (let k = 0; k < 60; k++) {
        const moves = allMoves(table)
        if (!moves.length) break
        const { from, to } = moves[Math.floor(random() * moves.length)]
        expect(legal(table, from, to)).toBe(true)
        moveCards(table, from, to)
      }
      const all = [...table.cols, ...table.found, table.cells].flat().filter(card => !!card)
      expect(new Set(all.map(cardName))).toHaveLength(52)
    }
  })
})
