import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { aiPick, giveaway } from './computer'
import { lineAt } from './draw'
import { allMoves, BLUE, newSheet, ORANGE, other, play, type Sheet, type Side, tally } from './rules'

const chance = dice(3)

/** A sheet on which everything is drawn except these lines; closed boxes are Blue's. */
function open(n: number, lines: number[]): Sheet {
  const sheet = newSheet(n)
  for (const line of allMoves(sheet)) if (!lines.includes(line)) play(sheet, line, BLUE)
  return sheet
}

/** The first strength's lead in boxes. */
function match(strong: number, weak: number, n: number, opener: Side): number {
  const sheet = newSheet(n)
  let side = opener
  while (allMoves(sheet).length) {
    if (!play(sheet, aiPick(sheet, side === BLUE ? strong : weak, chance), side).length) side = other(side)
  }
  return tally(sheet, BLUE) - tally(sheet, ORANGE)
}

describe('dots and boxes', () => {
  it('takes both boxes beside a line', () => {
    // On 4 × 4, line 21 stands between the first two boxes.
    const sheet = open(4, [21])
    expect(tally(sheet, BLUE)).toBe(14)
    expect(play(sheet, 21, ORANGE)).toEqual([0, 1])
    expect(tally(sheet, ORANGE)).toBe(2)
  })

  it('draws the line that is pressed', () => {
    const sheet = newSheet(4)
    // The upper left dot lies at 228, 133; boxes are 86 wide.
    expect([lineAt(sheet, 271, 140), lineAt(sheet, 235, 176), lineAt(sheet, 314, 176)]).toEqual([0, 20, 21])
    expect([lineAt(sheet, 271, 176), lineAt(sheet, 271, 90)]).toEqual([undefined, undefined])
    play(sheet, 0, BLUE)
    expect(lineAt(sheet, 271, 140)).toBeUndefined()
  })

  // On 4 × 4: the upright lines of the first and of the third row of boxes. With only these open, each row is a chain.
  const first = [20, 21, 22, 23, 24]
  const third = [30, 31, 32, 33, 34]

  it('counts what a line gives away', () => {
    const ring = [31, 36, 12, 13]
    const corner = [39, 19]
    const sheet = open(4, [...first, ...ring, ...corner])
    expect([22, 31, 39].map(line => giveaway(sheet, line))).toEqual([4, 4, 1])
    expect(aiPick(sheet, 1, chance)).toBeOneOf(corner)
  })

  it.each([
    ['Hard leaves the last two boxes of a chain, for the next chain', 2, [23, 24, ...third], 24],
    ['Medium takes them', 1, [23, 24, ...third], 23],
    ['Hard takes them when there is no long chain to win', 2, [23, 24, 32, 33, 34], 23],
    ['Hard takes all but the last two of a chain', 2, [22, 23, 24, ...third], 22],
  ])('%s', (_, diff, lines, expected) => {
    expect(aiPick(open(4, lines), diff, chance)).toBe(expected)
  })

  it('Hard first takes what is to be had elsewhere', () => {
    for (let i = 0; i < 10; i++) expect(aiPick(open(4, [23, 24, ...third, 35]), 2, chance)).toBe(35)
  })

  it('makes every strength better than the one below', () => {
    const wins = (strong: number, weak: number) =>
      Array.from({ length: 200 }, (_, i) => match(strong, weak, 5, i % 2 ? BLUE : ORANGE)).filter(lead => lead > 0)
        .length
    expect(wins(1, 0)).toBeGreaterThan(180)
    expect(wins(2, 1)).toBeGreaterThan(130)
  })
})
