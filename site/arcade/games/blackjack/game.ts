/**
 * The table: chips, hands and the dealer. Every step that takes time waits in `queue`; while something waits there, the
 * player can do nothing. What should be heard or seen beyond the state is left in `events`.
 */
import type { Helpers } from '../../contract'
import { type Queue, runQueue } from '../../kit/basics/time'
import { type Card, newDeck } from '../../kit/cards/deck'
import { GREEN, GREY, RED } from '../../kit/table/colors'
import { canDouble, canSplit, type Hand, isBlackjack, newHand, type Result, settle, total } from './rules'

/** A card on the table, drawn at its top left corner; `flipT` goes from 0 to 1 while it turns face up. */
export type TableCard = Card & { up: boolean; x: number; y: number; flipT: number }

type Phase =
  | 'bet'
  | 'dealing'
  /** Insurance is on offer; then the dealer looks at the hole card. */
  | 'insurance'
  | 'peek'
  | 'play'
  | 'dealer'
  | 'result'
  /** Out of chips; and the round has ended. */
  | 'over'
  | 'done'

export type Action = 'deal' | 'clear' | 'cash' | 'insure' | 'decline' | 'hit' | 'stand' | 'double' | 'split' | 'next'

export type Event =
  | { kind: 'card' | 'cleared' | 'insured' | 'stood' | 'split' | 'broke' | 'cashed' }
  | { kind: 'chip'; value: number }
  | { kind: 'bust'; hand: number; shake: boolean }
  /** 0 when the insurance is lost. */
  | { kind: 'insurance'; won: number }
  | { kind: 'paid'; hand: number; result: Result; pay: number }
  | { kind: 'settled'; net: number; won: boolean }

export type Game = {
  shuffle: Helpers['shuffle']
  shoe: Card[]
  /** Seconds for which the new shoe is still announced. */
  shuffledT: number
  /** In hand; what is staked is not in it. */
  chips: number
  bet: number
  lastBet: number
  insurance: number
  phase: Phase
  hands: Hand<TableCard>[]
  /** The hand being played; −1 when none is. */
  active: number
  dealer: TableCard[]
  queue: Queue
  message?: { text: string; col: string }
  status: string
  events: Event[]
}

export const START_CHIPS = 500
export const CHIPS = [5, 25, 100, 500]
/** Where cards come from. */
export const SHOE = { x: 700, y: 64 }
const DECKS = 6
/** Cards that must be left before one is drawn. */
const RESERVE = 60

export const newGame = (shuffle: Helpers['shuffle']): Game => ({
  shuffle,
  shoe: shuffle(newDeck(DECKS)),
  shuffledT: 0,
  chips: START_CHIPS,
  bet: 0,
  lastBet: 25,
  insurance: 0,
  phase: 'bet',
  hands: [],
  active: -1,
  dealer: [],
  queue: [],
  status: 'Place your bet',
  events: [],
})

/** The chips in hand and on the table: the score. */
export const bankroll = ({ chips, bet, insurance, hands }: Game) =>
  hands.reduce((sum, hand) => sum + hand.bet, chips + bet + insurance)

/** What Deal stakes: the chips laid down, else the last stake as far as it is covered. */
export const nextStake = ({ bet, lastBet, chips }: Game) => bet || Math.min(lastBet, chips - (chips % 5))
export const insuranceStake = ({ hands }: Game) => Math.floor(hands[0].bet / 2)

/** What the player may do now. */
export function offers(g: Game): Action[] {
  if (g.queue.length) return []
  if (g.phase === 'bet') return ['deal', 'clear', 'cash']
  if (g.phase === 'insurance') return ['insure', 'decline']
  if (g.phase === 'result') return ['next']
  if (g.phase !== 'play') return []
  const hand = g.hands[g.active]
  const actions: Action[] = ['hit', 'stand']
  if (canDouble(hand, g.chips)) actions.push('double')
  if (canSplit(hand, g.hands.length, g.chips)) actions.push('split')
  return actions
}

export function act(g: Game, action: Action) {
  if (offers(g).includes(action)) ACTIONS[action](g)
}

export function stakeChip(g: Game, value: number) {
  if (g.phase !== 'bet' || g.queue.length || value > g.chips) return
  g.chips -= value
  g.bet += value
  g.events.push({ kind: 'chip', value })
}

export function advance(g: Game, dt: number) {
  g.shuffledT -= dt
  runQueue(g.queue, dt)
}

/** Runs `fn` when `t` seconds have passed since the step before it. */
function later(g: Game, t: number, fn: () => void) {
  g.queue.push({ t, fn })
}

function draw(g: Game, cards: TableCard[], up = true) {
  if (g.shoe.length < RESERVE) {
    g.shoe = g.shuffle(newDeck(DECKS))
    g.shuffledT = 1.6
  }
  cards.push({ ...g.shoe.pop()!, ...SHOE, up, flipT: up ? 0 : 1 })
  g.events.push({ kind: 'card' })
}

const ACTIONS: Record<Action, (g: Game) => void> = {
  clear(g) {
    g.chips += g.bet
    g.bet = 0
    g.events.push({ kind: 'cleared' })
  },

  cash(g) {
    g.chips += g.bet
    g.bet = 0
    g.phase = 'done'
    g.events.push({ kind: 'cashed' })
  },

  deal(g) {
    const stake = nextStake(g)
    g.chips -= stake - g.bet
    g.bet = 0
    g.lastBet = stake
    const hand = newHand<TableCard>(stake)
    g.hands = [hand]
    g.dealer = []
    g.phase = 'dealing'
    g.status = 'Dealing…'
    for (const cards of [hand.cards, g.dealer, hand.cards]) later(g, 0.25, () => draw(g, cards))
    later(g, 0.25, () => draw(g, g.dealer, false))
    later(g, 0.35, () => offerInsurance(g))
  },

  insure(g) {
    g.insurance = insuranceStake(g)
    g.chips -= g.insurance
    g.events.push({ kind: 'insured' })
    ACTIONS.decline(g)
  },

  decline(g) {
    g.phase = 'peek'
    later(g, 0.4, () => peek(g))
  },

  hit(g) {
    const hand = g.hands[g.active]
    draw(g, hand.cards)
    later(g, 0.3, () => {
      const { n } = total(hand.cards)
      if (n > 21) bust(g, hand, true)
      if (n >= 21) finishHand(g, hand)
    })
  },

  stand(g) {
    g.events.push({ kind: 'stood' })
    finishHand(g, g.hands[g.active])
  },

  double(g) {
    const hand = g.hands[g.active]
    g.chips -= hand.bet
    hand.bet *= 2
    hand.doubled = true
    draw(g, hand.cards)
    later(g, 0.35, () => {
      if (total(hand.cards).n > 21) bust(g, hand, false)
      finishHand(g, hand)
    })
  },

  split(g) {
    const hand = g.hands[g.active]
    const twin = newHand(hand.bet, [hand.cards.pop()!])
    g.chips -= hand.bet
    g.hands.splice(g.active + 1, 0, twin)
    hand.split = twin.split = true
    hand.splitAces = twin.splitAces = hand.cards[0].r === 1
    g.events.push({ kind: 'split' })
    completeHand(g, hand)
  },

  next(g) {
    g.hands = []
    g.dealer = []
    g.message = undefined
    g.phase = 'bet'
    g.status = 'Place your bet'
  },
}

function offerInsurance(g: Game) {
  const [hand] = g.hands
  if (g.dealer[0].r !== 1 || g.chips < insuranceStake(g) || isBlackjack(hand)) return peek(g)
  g.phase = 'insurance'
  g.status = 'Dealer shows an Ace — insurance?'
  g.message = { text: 'Insurance?', col: '#ffe066' }
}

/** The dealer looks for a blackjack; without one on either side, the player begins. */
function peek(g: Game) {
  const { insurance } = g
  const dealerHas = total(g.dealer).n === 21
  g.phase = 'peek'
  g.message = undefined
  if (dealerHas) {
    reveal(g)
    later(g, 0.5, () => {
      if (insurance) g.events.push({ kind: 'insurance', won: 2 * insurance })
      g.chips += 3 * insurance
      g.insurance = 0
      settleAll(g)
    })
    return
  }
  if (insurance) g.events.push({ kind: 'insurance', won: 0 })
  g.insurance = 0
  if (isBlackjack(g.hands[0])) {
    reveal(g)
    later(g, 0.5, () => settleAll(g))
    return
  }
  g.active = 0
  g.phase = 'play'
  const more = offers(g)
  g.status = `Hit, stand${more.includes('double') ? ', double' : ''}${more.includes('split') ? ' or split' : ''}?`
}

function reveal({ dealer, events }: Game) {
  const hole = dealer[1]
  if (hole.up) return
  hole.up = true
  hole.flipT = 0
  events.push({ kind: 'card' })
}

function bust(g: Game, hand: Hand<TableCard>, shake: boolean) {
  hand.bust = true
  g.events.push({ kind: 'bust', hand: g.hands.indexOf(hand), shake })
}

/** Gives a split hand its second card; two aces get no more. */
function completeHand(g: Game, hand: Hand<TableCard>) {
  later(g, 0.3, () => draw(g, hand.cards))
  later(g, 0.3, () => {
    if (hand.splitAces || total(hand.cards).n === 21) finishHand(g, hand)
  })
}

/** Goes on with the next hand, then with the dealer. */
function finishHand(g: Game, hand: Hand<TableCard>) {
  hand.done = true
  g.active = g.hands.findIndex(next => !next.done)
  const next = g.hands[g.active]
  if (next) {
    g.status = `Hand ${g.active + 1} of ${g.hands.length}`
    if (next.cards.length === 1) completeHand(g, next)
    return
  }
  g.phase = 'dealer'
  g.status = 'Dealer plays…'
  later(g, 0.4, () => {
    reveal(g)
    if (g.hands.every(played => played.bust)) later(g, 0.5, () => settleAll(g))
    else later(g, 0.3, () => dealerPlays(g))
  })
}

/** The dealer draws below 17 and stands on every 17. */
function dealerPlays(g: Game) {
  if (total(g.dealer).n >= 17) return later(g, 0.5, () => settleAll(g))
  later(g, 0.55, () => {
    draw(g, g.dealer)
    dealerPlays(g)
  })
}

function settleAll(g: Game) {
  let net = 0
  for (const [i, hand] of g.hands.entries()) {
    const { result, back } = settle(hand, g.dealer)
    hand.result = result
    hand.pay = back - hand.bet
    hand.bet = 0
    g.chips += back
    net += hand.pay
    g.events.push({ kind: 'paid', hand: i, result, pay: hand.pay })
  }
  const text = verdict(g, net)
  g.active = -1
  g.message = { text, col: net > 0 ? GREEN : net < 0 ? RED : GREY }
  g.events.push({ kind: 'settled', net, won: g.hands.some(hand => hand.pay > 0) })
  if (g.chips >= CHIPS[0]) {
    g.phase = 'result'
    g.status = `${text} — tap Next hand`
    return
  }
  g.phase = 'over'
  g.status = 'Out of chips'
  later(g, 1.6, () => {
    g.phase = 'done'
    g.events.push({ kind: 'broke' })
  })
}

function verdict({ hands, dealer }: Game, net: number): string {
  const dealerBust = total(dealer).n > 21
  const every = (result: Result) => hands.every(hand => hand.result === result)
  if (net === 0) return 'Push'
  if (net > 0)
    return `${dealerBust ? 'Dealer busts — you win' : every('Blackjack!') ? 'Blackjack!' : 'You win'} +${net}`
  return every('Bust') ? `Bust! −${-net}` : dealerBust ? 'Dealer busts' : `Dealer wins ${-net}`
}
