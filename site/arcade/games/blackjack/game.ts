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
  /** Insurance is on offer. */
  | 'insurance'
  /** The dealer looks at the hole card. */
  | 'peek'
  | 'play'
  | 'dealer'
  | 'result'
  /** Out of chips: the last hand still shows. */
  | 'over'
  /** The round has ended. */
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
  /** In hand, without what is staked. */
  chips: number
  /** Laid down for the next deal; then the hands have their own. */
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
export function offers(game: Game): Action[] {
  if (game.queue.length) return []
  if (game.phase === 'bet') return ['deal', 'clear', 'cash']
  if (game.phase === 'insurance') return ['insure', 'decline']
  if (game.phase === 'result') return ['next']
  if (game.phase !== 'play') return []
  const hand = game.hands[game.active]
  const actions: Action[] = ['hit', 'stand']
  if (canDouble(hand, game.chips)) actions.push('double')
  if (canSplit(hand, game.hands.length, game.chips)) actions.push('split')
  return actions
}

export function act(game: Game, action: Action) {
  if (offers(game).includes(action)) ACTIONS[action](game)
}

export function stakeChip(game: Game, value: number) {
  if (game.phase !== 'bet' || game.queue.length || value > game.chips) return
  game.chips -= value
  game.bet += value
  game.events.push({ kind: 'chip', value })
}

export function advance(game: Game, dt: number) {
  game.shuffledT -= dt
  runQueue(game.queue, dt)
}

/** Runs `fn` when `t` seconds have passed since the step before it. */
function later(game: Game, t: number, fn: () => void) {
  game.queue.push({ t, fn })
}

function draw(game: Game, cards: TableCard[], up = true) {
  if (game.shoe.length < RESERVE) {
    game.shoe = game.shuffle(newDeck(DECKS))
    game.shuffledT = 1.6
  }
  cards.push({ ...game.shoe.pop()!, ...SHOE, up, flipT: up ? 0 : 1 })
  game.events.push({ kind: 'card' })
}

const ACTIONS: Record<Action, (game: Game) => void> = {
  clear(game) {
    game.chips += game.bet
    game.bet = 0
    game.events.push({ kind: 'cleared' })
  },

  cash(game) {
    game.chips += game.bet
    game.bet = 0
    game.phase = 'done'
    game.events.push({ kind: 'cashed' })
  },

  deal(game) {
    const stake = nextStake(game)
    game.chips -= stake - game.bet
    game.bet = 0
    game.lastBet = stake
    const hand = newHand<TableCard>(stake)
    game.hands = [hand]
    game.dealer = []
    game.phase = 'dealing'
    game.status = 'Dealing…'
    for (const cards of [hand.cards, game.dealer, hand.cards]) later(game, 0.25, () => draw(game, cards))
    later(game, 0.25, () => draw(game, game.dealer, false))
    later(game, 0.35, () => offerInsurance(game))
  },

  insure(game) {
    game.insurance = insuranceStake(game)
    game.chips -= game.insurance
    game.events.push({ kind: 'insured' })
    ACTIONS.decline(game)
  },

  decline(game) {
    game.phase = 'peek'
    later(game, 0.4, () => peek(game))
  },

  hit(game) {
    const hand = game.hands[game.active]
    draw(game, hand.cards)
    later(game, 0.3, () => {
      const { n } = total(hand.cards)
      if (n > 21) bust(game, hand, true)
      if (n >= 21) finishHand(game, hand)
    })
  },

  stand(game) {
    game.events.push({ kind: 'stood' })
    finishHand(game, game.hands[game.active])
  },

  double(game) {
    const hand = game.hands[game.active]
    game.chips -= hand.bet
    hand.bet *= 2
    hand.doubled = true
    draw(game, hand.cards)
    later(game, 0.35, () => {
      if (total(hand.cards).n > 21) bust(game, hand, false)
      finishHand(game, hand)
    })
  },

  split(game) {
    const hand = game.hands[game.active]
    const twin = newHand(hand.bet, [hand.cards.pop()!])
    game.chips -= hand.bet
    game.hands.splice(game.active + 1, 0, twin)
    hand.split = twin.split = true
    hand.splitAces = twin.splitAces = hand.cards[0].r === 1
    game.events.push({ kind: 'split' })
    completeHand(game, hand)
  },

  next(game) {
    game.hands = []
    game.dealer = []
    game.message = undefined
    game.phase = 'bet'
    game.status = 'Place your bet'
  },
}

function offerInsurance(game: Game) {
  const [hand] = game.hands
  if (game.dealer[0].r !== 1 || game.chips < insuranceStake(game) || isBlackjack(hand)) return peek(game)
  game.phase = 'insurance'
  game.status = 'Dealer shows an Ace — insurance?'
  game.message = { text: 'Insurance?', col: '#ffe066' }
}

/** The dealer looks for a blackjack; without one on either side, the player begins. */
function peek(game: Game) {
  const { insurance } = game
  const dealerHas = total(game.dealer).n === 21
  game.phase = 'peek'
  game.message = undefined
  if (dealerHas) {
    reveal(game)
    later(game, 0.5, () => {
      if (insurance) game.events.push({ kind: 'insurance', won: 2 * insurance })
      game.chips += 3 * insurance
      game.insurance = 0
      settleAll(game)
    })
    return
  }
  if (insurance) game.events.push({ kind: 'insurance', won: 0 })
  game.insurance = 0
  if (isBlackjack(game.hands[0])) {
    reveal(game)
    later(game, 0.5, () => settleAll(game))
    return
  }
  game.active = 0
  game.phase = 'play'
  const more = offers(game)
  game.status = `Hit, stand${more.includes('double') ? ', double' : ''}${more.includes('split') ? ' or split' : ''}?`
}

function reveal({ dealer, events }: Game) {
  const hole = dealer[1]
  if (hole.up) return
  hole.up = true
  hole.flipT = 0
  events.push({ kind: 'card' })
}

function bust(game: Game, hand: Hand<TableCard>, shake: boolean) {
  hand.bust = true
  game.events.push({ kind: 'bust', hand: game.hands.indexOf(hand), shake })
}

/** Gives a split hand its second card; two aces get no more. */
function completeHand(game: Game, hand: Hand<TableCard>) {
  later(game, 0.3, () => draw(game, hand.cards))
  later(game, 0.3, () => {
    if (hand.splitAces || total(hand.cards).n === 21) finishHand(game, hand)
  })
}

/** Goes on with the next hand, then with the dealer. */
function finishHand(game: Game, hand: Hand<TableCard>) {
  hand.done = true
  game.active = game.hands.findIndex(next => !next.done)
  const next = game.hands[game.active]
  if (next) {
    game.status = `Hand ${game.active + 1} of ${game.hands.length}`
    if (next.cards.length === 1) completeHand(game, next)
    return
  }
  game.phase = 'dealer'
  game.status = 'Dealer plays…'
  later(game, 0.4, () => {
    reveal(game)
    if (game.hands.every(played => played.bust)) later(game, 0.5, () => settleAll(game))
    else later(game, 0.3, () => dealerPlays(game))
  })
}

/** The dealer draws below 17 and stands on every 17. */
function dealerPlays(game: Game) {
  if (total(game.dealer).n >= 17) return later(game, 0.5, () => settleAll(game))
  later(game, 0.55, () => {
    draw(game, game.dealer)
    dealerPlays(game)
  })
}

function settleAll(game: Game) {
  let net = 0
  for (const [i, hand] of game.hands.entries()) {
    const { result, back } = settle(hand, game.dealer)
    hand.result = result
    hand.pay = back - hand.bet
    hand.bet = 0
    game.chips += back
    net += hand.pay
    game.events.push({ kind: 'paid', hand: i, result, pay: hand.pay })
  }
  const text = verdict(game, net)
  game.active = -1
  game.message = { text, col: net > 0 ? GREEN : net < 0 ? RED : GREY }
  game.events.push({ kind: 'settled', net, won: game.hands.some(hand => hand.pay > 0) })
  if (game.chips >= CHIPS[0]) {
    game.phase = 'result'
    game.status = `${text} — tap Next hand`
    return
  }
  game.phase = 'over'
  game.status = 'Out of chips'
  later(game, 1.6, () => {
    game.phase = 'done'
    game.events.push({ kind: 'broke' })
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
