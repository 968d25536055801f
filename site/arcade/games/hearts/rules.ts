/** One hand of hearts: what may be played, who takes a trick and what it costs. Players sit 0 to 3 in turn. */
import type { Card } from '../../kit/cards/deck'

type Play<C extends Card = Card> = { player: number; card: C }

export type Round<C extends Card = Card> = {
  hands: C[][]
  /** The cards on the table, in the order of play; the first was `leader`'s. */
  trick: Play<C>[]
  leader: number
  /** Tricks taken. */
  trickNo: number
  heartsBroken: boolean
  /** Points each player has taken. */
  points: number[]
  /** Has player p shown to be out of suit s? */
  voids: boolean[][]
  /** By `cid`. */
  played: Set<number>
}

export const SPADES = 0
export const HEARTS = 1
export const CLUBS = 3
export const QUEEN = 12
const ALL_POINTS = 26
/** How far the three passed cards travel, hand by hand; the fourth hand keeps its cards. */
export const PASSES = [1, 3, 2, 0]

/** A number for each card. */
export const cid = ({ r, s }: Card) => 15 * s + r
export const isQS = ({ r, s }: Card) => s === SPADES && r === QUEEN
const cost = (card: Card) => (isQS(card) ? 13 : card.s === HEARTS ? 1 : 0)
export const trickCost = ({ trick }: Round) => trick.reduce((sum, { card }) => sum + cost(card), 0)

const isOpener = ({ r, s }: Card) => s === CLUBS && r === 2

/** The hands are dealt and passed: the two of clubs leads. */
export function newRound<C extends Card>(hands: C[][]): Round<C> {
  return {
    hands,
    trick: [],
    leader: hands.findIndex(hand => hand.some(isOpener)),
    trickNo: 0,
    heartsBroken: false,
    points: [0, 0, 0, 0],
    voids: hands.map(() => [false, false, false, false]),
    played: new Set(),
  }
}

/** Each player's chosen cards go to the player `offset` seats on. */
export function pass<C extends Card>(hands: C[][], chosen: readonly (readonly C[])[], offset: number) {
  for (const [p, cards] of chosen.entries()) {
    hands[p] = hands[p].filter(card => !cards.includes(card))
  }
  for (const [p, cards] of chosen.entries()) hands[(p + offset) % 4].push(...cards)
}

export const toPlay = ({ leader, trick }: Round) => (leader + trick.length) % 4

/** The cards that the player may play now. */
export function legal<C extends Card>({ hands, trick, trickNo, heartsBroken }: Round<C>, p: number): C[] {
  const hand = hands[p]
  const orHand = (cards: C[]) => (cards.length ? cards : hand)
  if (trick.length) {
    const follow = hand.filter(card => card.s === trick[0].card.s)
    if (follow.length) return follow
    return trickNo ? hand : orHand(hand.filter(card => !cost(card)))
  }
  if (!trickNo) return hand.filter(isOpener)
  return heartsBroken ? hand : orHand(hand.filter(card => card.s !== HEARTS))
}

/** The card that takes the trick as it lies. */
export function winning<C extends Card>({ trick }: Round<C>): Play<C> {
  return trick.reduce((best, play) => (play.card.s === best.card.s && play.card.r > best.card.r ? play : best))
}

/** Puts a card of the player to play on the trick. True when it is the first heart of the hand. */
export function play<C extends Card>(round: Round<C>, card: C): boolean {
  const { hands, trick, voids, played } = round
  const p = toPlay(round)
  const breaks = card.s === HEARTS && !round.heartsBroken
  if (trick.length && card.s !== trick[0].card.s) voids[p][trick[0].card.s] = true
  hands[p].splice(hands[p].indexOf(card), 1)
  trick.push({ player: p, card })
  played.add(cid(card))
  round.heartsBroken ||= breaks
  return breaks
}

/** The trick goes to its winner, who leads next. */
export function collect(round: Round): { winner: number; points: number } {
  const winner = winning(round).player
  const points = trickCost(round)
  round.points[winner] += points
  round.trick = []
  round.leader = winner
  round.trickNo++
  return { winner, points }
}

/** What each player is charged for a finished hand, and who shot the moon (−1 for nobody). */
export function charges({ points }: Round): { charged: number[]; moonBy: number } {
  const moonBy = points.indexOf(ALL_POINTS)
  return { charged: moonBy < 0 ? [...points] : points.map((_, p) => (p === moonBy ? 0 : ALL_POINTS)), moonBy }
}
