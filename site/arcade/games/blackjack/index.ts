/*
 * Connects the blackjack state to the arcade: clicks and keys become actions, and the events those
 * leave behind become sounds, effects, saved statistics and the end of the session. `update` lets
 * the queue run, moves cards and chips, and then `show` passes on status, score and events, so
 * what happens in a step is heard in the same frame. Clicks and keys look for their action among
 * `offers`, so a button that is not on offer does nothing.
 */
import type { Env, GameInstance } from '../../contract'
import { inside } from '../../kit/basics/geometry'
import { record } from '../../kit/basics/saved'
import { makeRecord } from '../../kit/levels/records'
import { GOLD, GREEN, GREY, RED } from '../../kit/table/colors'
import { makeUI } from '../../kit/table/panel'
import { BUTTONS, type FlyingChip, makePainter } from './draw'
import { act, advance, bankroll, CHIPS, type Event, newGame, offers, START_CHIPS, stakeChip } from './game'
import { CHIP_R, CHIP_Y, CIRCLE, chipX, HAND_Y, handX, moveCards } from './places'

/**
 * For events that need only a sound: the last branch of `tell` looks them up here, so a new kind
 * without a branch of its own needs an entry.
 */
const SOUNDS = { card: 'blip', insured: 'blip', stood: 'blip', cleared: 'hit', split: 'score' } as const
/** Seconds that a chip flies. */
const FLIGHT = 0.25

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const ui = makeUI(env)
  const paint = makePainter(env, ui)
  const game = newGame(env.shuffle)
  const none = { hands: 0, wins: 0, bj: 0, peak: 0, sessions: 0 }
  const { value: stats, change } = makeRecord(env, 'bjstats', stored => record(stored, none))
  let flying: FlyingChip[] = []
  /** The status line as the arcade shows it. */
  let shown = ''
  let clock = 0

  change(() => stats.sessions++)
  show()

  /** Passes on what has changed on the table. */
  function show() {
    if (game.status !== shown) env.setStatus((shown = game.status))
    // The bankroll includes what is staked, so laying down a bet does not move the score.
    if (bankroll(game) !== env.getScore()) env.setScore(bankroll(game))
    // `splice(0)` empties the list as it hands the events over, so none is told twice.
    for (const event of game.events.splice(0)) tell(event)
  }

  function tell(event: Event) {
    const spot = (hand: number) => [handX(hand, game.hands.length), HAND_Y - 20] as const
    if (event.kind === 'chip') {
      sfx('blip')
      flying.push({ value: event.value, t: 0 })
    } else if (event.kind === 'bust') {
      sfx('hit')
      fx.text(...spot(event.hand), 'Bust!', RED, 26)
      if (event.shake) fx.shake(4, 0.2)
    } else if (event.kind === 'insurance') {
      if (event.won) fx.text(400, 210, `Insurance pays +${event.won}`, GREEN, 22)
      else fx.text(400, 210, 'Insurance lost', RED, 20)
    } else if (event.kind === 'paid') {
      const { pay, result } = event
      // Counts hands, not rounds: a split round adds two or more, and a push adds a hand but no
      // win.
      change(() => {
        stats.hands++
        if (pay > 0) stats.wins++
        if (result === 'Blackjack!') stats.bj++
      })
      fx.text(...spot(event.hand), pay > 0 ? `+${pay}` : pay || '±0', pay > 0 ? GREEN : pay < 0 ? RED : GREY, 26)
      if (result === 'Blackjack!') {
        fx.burst(...spot(event.hand), [GOLD, '#fff', GREEN], 30)
      }
      if (pay <= 0) return
      fx.burst(CIRCLE.x, CIRCLE.y, [GOLD, '#c0392b', '#1e8449'], 14, 220, { shape: 'square' })
    } else if (event.kind === 'settled') {
      // `won` means that some hand won, even if the round lost: +25 and −50 still sound like a
      // score.
      sfx(event.won ? 'score' : event.net < 0 ? 'hit' : 'blip')
      savePeak()
    } else if (event.kind === 'broke') env.gameOver('Out of chips!')
    else if (event.kind === 'cashed') cashOut()
    else sfx(SOUNDS[event.kind])
  }

  function savePeak() {
    change(() => {
      // No stake is left on the table when this runs, so `chips` alone is the whole bankroll.
      stats.peak = Math.max(stats.peak, game.chips)
    })
  }

  function cashOut() {
    savePeak()
    const text = `Cashed out with ${game.chips} chips`
    // Only more than the starting 500 counts as a win: 620 chips give (+120), while exactly 500
    // ends as game over.
    if (game.chips > START_CHIPS) env.win(`${text} (+${game.chips - START_CHIPS})`)
    else env.gameOver(text)
  }

  return {
    update(dt) {
      clock += dt
      advance(game, dt)
      moveCards(game, dt)
      for (const chip of flying) chip.t += dt / FLIGHT
      flying = flying.filter(chip => chip.t < 1)
      show()
    },

    draw: () => paint(game, stats, flying, clock),

    pointer(type, x, y, e) {
      ui.follow(type, x, y, e)
      if (type !== 'down') return
      const action = offers(game).find(offered => inside(BUTTONS[offered].at, x, y))
      if (action) return act(game, action)
      // `stakeChip` itself refuses a chip outside the betting phase or above what is in hand.
      const chip = CHIPS.find((_, i) => env.dist(x, y, chipX(i), CHIP_Y) <= CHIP_R)
      if (chip) stakeChip(game, chip)
    },

    key(code, down, { repeat }) {
      // Without the check for `repeat`, a key held down would act again as soon as the queue is
      // empty.
      if (!down || repeat) return
      const action = offers(game).find(offered => BUTTONS[offered].keys?.includes(code))
      if (action) act(game, action)
    },

    // What waits in the queue needs no player: the dealer plays, hands are paid, a cashed-out round ends.
    decided: () => game.queue.length + game.events.length > 0,
  }
}

Arcade.register({
  id: 'blackjack',
  title: 'Blackjack',
  category: 'Board & Card',
  icon: '🃏',
  color: '#8e44ad',
  description:
    'Beat the dealer to 21 with splits, doubles and insurance. Your chip stack is your score — cash out or go broke.',
  controls:
    'Tap chips to bet, then Deal. Hit / Stand / Double / Split buttons (or H / S / D / X keys, Space = deal / next hand).',
  startScreen: false,
  create,
})
