/*
 * Checks the rules of War without any drawing. Small hand-made decks pin down single verdicts, the
 * prize and wars with too few cards, and 60 whole games then show that play ends with all 52 cards
 * still there.
 */
import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Card, highDeck } from '../../kit/cards/deck'
import { collect, flip, goToWar, newWar, prize, takeBack, verdict, type War } from './rules'

/** A war between these ranks, the top cards first. */
function between(you: number[], cpu: number[]): War {
  const war = newWar<Card>([])
  war.decks = [you, cpu].map(ranks => ranks.map(r => ({ r, s: 0 })))
  // The first rank of each side is already on the table afterwards, so [9] leaves an empty deck.
  flip(war)
  return war
}

describe('a battle', () => {
  it.each([
    ['the ace beats the king', [14, 2], [13, 2], 0],
    ['equal cards start a war', [9, 2], [9, 2], 'war'],
    ['who has nothing left loses a tie', [9, 2], [9], 0],
    ['or the other side does', [9], [9, 2], 1],
    ['nobody can fight on', [9], [9], 'end'],
  ])('%s', (_, you, cpu, expected) => {
    expect(verdict(between(you, cpu))).toBe(expected)
  })

  it('pays a card taken in peace once, in war twice', () => {
    const spoils = (size: number) => {
      const war = between([9, 2, 2, 2, 10, 3], [9, 2, 2, 2, 4, 3])
      if (size) goToWar(war, size)
      return prize(war)
    }
    // The computer has laid 1, 3 or 5 cards by then; those laid in a war count double.
    expect([0, 1, 3].map(spoils)).toEqual([1, 6, 10])
  })

  it('is fought with the last card where too few are left', () => {
    const war = between([9, 5], [9, 6, 7])
    const [you, cpu] = goToWar(war, 3)
    expect([you.down.length, you.up.r]).toEqual([0, 5])
    expect([cpu.down.length, cpu.up.r]).toEqual([1, 7])
  })
})

it('wars end, and no card is lost on the way', () => {
  const { shuffle } = dice(3)
  for (let n = 0; n < 60; n++) {
    const war = newWar(shuffle(highDeck()))
    let winner: ReturnType<typeof verdict> = 0
    while (winner !== 'end' && war.decks.every(deck => deck.length)) {
      if (war.battles > 20000) throw new Error('a war without end')
      flip(war)
      // Odd games put three cards down, even ones a single card.
      for (winner = verdict(war); winner === 'war'; winner = verdict(war)) goToWar(war, n % 2 ? 3 : 1)
      if (winner === 'end') takeBack(war)
      else collect(war, winner, shuffle)
      // The set drops repeats, so a card replaced by a second copy of another shows up too.
      expect(new Set(war.decks.flat()).size).toBe(52)
    }
  }
})
