/*
 * Runs a match of hearts between the human, who is player 0, and three computer players, on top of
 * the shared card table from `makeMatch`. That table calls back into the functions here, while the
 * rules change a `Round` and the computer module picks cards. A hand goes from `startHand` through
 * `ready`, an optional pass and `startPlay`, then alternates between `playCard` and `takeTrick`
 * until `endHand` adds up the scores. `round`, `chosen`, `last` and `handNo` are shared by all
 * these steps, so each must be reset at the right point.
 */
import type { Env, GameInstance } from '../../contract'
import { inside } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { highDeck, inHandOrder } from '../../kit/cards/deck'
import { AS_TEXT } from '../../kit/cards/glyph'
import { type Look, type MatchCfg, type MatchTable, makeMatch, NAMES, type Summary } from '../../kit/cards/match'
import type { Sprite } from '../../kit/cards/table'
import { GOLD, GREEN } from '../../kit/table/colors'
import { aiPass, aiPlay } from './computer'
import {
  CLUBS,
  charges,
  collect,
  HEARTS,
  isQS,
  legal,
  newRound,
  PASSES,
  pass,
  play,
  QUEEN,
  type Round,
  SPADES,
  toPlay,
} from './rules'

/**
 * Indexed by `handNo % 4` in step with `PASSES`. `ARROWS` has no fourth entry, because nothing is
 * passed in that hand.
 */
const DIRECTIONS = ['left', 'right', 'across', 'hold']
const ARROWS = ['←', '→', '↑']
const PASS_BUTTON = { x: 335, y: 392, w: 130, h: 40 }
/** Where each player's card lies in a trick. */
const TRICK = [
  { x: 400, y: 345 },
  { x: 325, y: 290 },
  { x: 400, y: 235 },
  { x: 475, y: 290 },
]
const PINK = '#ff8aa8'
/** A match ends after the hand in which a player reaches this. */
const LIMIT = 100

function create(env: Env): GameInstance {
  /** The hand under way, from 0. */
  let handNo = 0
  // Without hands nobody holds the two of clubs, so `leader` is −1. `active` relies on this to
  // tell that play has not begun.
  let round: Round<Sprite> = newRound([])
  /** The cards that the human wants to pass, in the order chosen. */
  let chosen: Sprite[] = []
  /** What the last hand cost each player, and who shot the moon. */
  let last = { charged: [0, 0, 0, 0], moonBy: -1 }

  const match: MatchTable<'pass' | 'play', MatchCfg> = makeMatch(env, {
    felt: '#1c6a43',
    back: '#8e1b2c',
    spread: { bottom: 596, top: Infinity, side: Infinity },
    cfg: { diff: 1 },
    setupText: 'Hearts — choose a difficulty and deal',
    title: `♥${AS_TEXT}  Hearts  ♠${AS_TEXT}`,
    rules: () => 'Avoid hearts (1) and the Q♠ (13). First to 100 ends it.',
    fan: [
      { r: 14, s: HEARTS },
      { r: 13, s: HEARTS },
      { r: QUEEN, s: SPADES },
      { r: 2, s: CLUBS },
      { r: 10, s: HEARTS },
    ],
    order: inHandOrder,
    talk: { time: 1.8, at: () => ({ x: 400, y: 158 }) },

    start() {
      handNo = 0
      startHand()
    },
    ready,
    play: think,
    tap(x, y) {
      if (match.phase === 'play') tryPlay(x, y)
      else if (inside(PASS_BUTTON, x, y)) doPass()
      else {
        const card = match.table.hit(match.hands[0], match.art, x, y)
        if (card) choose(card)
      }
    },
    key(code) {
      if (match.phase === 'pass' && code === 'Enter') doPass()
    },

    look,
    raise: card => (chosen.includes(card) ? 26 : 0),
    plateLine(p) {
      const taken = round.points[p]
      return `${plural(match.scores[p], 'pt')}${taken ? `  (+${taken})` : ''}`
    },
    // After the fourth card `toPlay` comes round to the leader again, so a full trick must not
    // show anyone as active.
    active: () => round.leader >= 0 && round.trick.length < 4,
    info: () => `Hand ${handNo + 1} · pass ${direction()}`,
    drawUnder(menu) {
      if (!menu) env.text(`♥${AS_TEXT}`, 400, 300, 190, 'rgba(255,255,255,0.05)')
    },
    drawOver,
    summary,
    // `endHand` has already added the hand to the scores, so `isLast` judges the new totals.
    // `handNo` must move on before the deal, as it sets the direction of the pass.
    next() {
      if (isLast()) return finishMatch()
      handNo++
      startHand()
    },
    // Wrapped in a function because the `isLast` constant is only set further down; naming it
    // directly here would throw while the match is being made.
    isLast: () => isLast(),
    settled: () => !match.hands[0].length,
  })

  const direction = () => DIRECTIONS[handNo % 4]
  const isLast = () => Math.max(...match.scores) >= LIMIT

  function startHand() {
    round = newRound([])
    chosen = []
    match.deal(highDeck(), 13, { x: 400, y: 290, scale: 0.6 }, 0.15, 0.025)
  }

  function ready() {
    if (PASSES[handNo % 4]) {
      match.phase = 'pass'
      match.table.status(`Choose 3 cards to pass ${direction()}`)
    } else {
      match.say(-1, 'No passing this hand')
      match.wait(0.8, startPlay)
    }
  }

  function choose(card: Sprite) {
    // A second tap takes a card back. A fourth choice pushes out the oldest: with A, B and C
    // chosen, D leaves B, C and D.
    chosen = chosen.includes(card) ? chosen.filter(other => other !== card) : [...chosen, card].slice(-3)
    match.layout(0)
    env.sfx('blip')
    const more = 3 - chosen.length
    match.table.status(more ? `Choose ${plural(more, 'more card')}` : `Press Pass to send them ${direction()}`)
  }

  function doPass() {
    // The Enter key gets here without regard to the button's disabled state, so the count is
    // checked again.
    if (chosen.length < 3) return
    const offset = PASSES[handNo % 4]
    // The computer players choose from their hands as dealt, before any card moves, so nobody can
    // pass on a card just received.
    const passed = match.hands.map((hand, p) => (p ? aiPass(hand, match.cfg.diff, env) : chosen))
    pass(match.hands, passed, offset)
    // A new array rather than an emptied one: `passed[0]` still refers to the old one.
    chosen = []
    // These are the cards the human receives. With offset 1 they come from player (4 − 1) % 4 = 3,
    // with offset 3 from player 1.
    match.glow(passed[(4 - offset) % 4], 2.6)
    for (const p of match.hands.keys()) match.layout(p, true)
    env.sfx('jump')
    match.wait(0.5, startPlay)
  }

  function startPlay() {
    // The round can only be made now, after the pass, since the two of clubs may have changed
    // hands. It keeps the arrays it is given, so `play` removes cards from those very arrays.
    round = newRound(match.hands)
    match.turn = toPlay(round)
    match.phase = 'play'
    match.say(-1, `${NAMES[match.turn]} ${match.turn ? 'leads' : 'lead'} the 2♣`)
  }

  function think() {
    if (match.phase === 'pass') return
    // The choice is made inside the callback, so it goes by the round as it stands when that runs.
    if (match.turn === 0) match.table.status('Your turn')
    else match.think(0.55, () => playCard(aiPlay(round, match.turn, match.cfg.diff, env)))
  }

  /** What the human may play now; nothing while it isn't the human's turn. */
  const humanLegal = () => (match.phase === 'play' && match.turn === 0 && match.idle() ? legal(round, 0) : [])

  function tryPlay(x: number, y: number) {
    const cards = humanLegal()
    const { card, sure } = match.aim(cards, x, y)
    if (!card || !cards.length) return
    // A legal card that isn't `sure` yet is left alone without a message; only an illegal one gets
    // the sound and the reason.
    if (cards.includes(card)) return sure && playCard(card)
    env.sfx('hit')
    match.say(
      -1,
      round.trick.length ? 'Follow suit if you can' : round.trickNo ? 'Hearts are not broken yet' : 'Lead the 2♣',
    )
  }

  // Human and computer cards both come through here. The caller must have checked that the card is
  // legal, as `play` does not.
  function playCard(card: Sprite) {
    // Read before `play`, because the turn is moved on further down while the layout still needs
    // the player who laid the card.
    const p = match.turn
    const { x, y } = TRICK[p]
    const breaks = play(round, card)
    match.table.move(card, x, y, { scale: 1, rot: env.rand(-0.08, 0.08), face: true, z: 900 + round.trick.length })
    match.layout(p)
    env.sfx('blip')
    if (breaks) {
      match.say(-1, 'Hearts are broken!')
      env.fx.burst(x, y, [PINK, '#ff5a7d', '#ffd0dc'], 16, 160)
    }
    if (isQS(card)) {
      env.fx.flash('#000', 0.12)
      env.sfx('boom')
      env.fx.burst(x, y, ['#555', '#888', '#222'], 20, 200)
    }
    match.turn = toPlay(round)
    if (round.trick.length === 4) match.wait(0.75, takeTrick)
  }

  function takeTrick() {
    // `collect` replaces the trick with an empty one, so the cards to be moved are gathered first.
    const cards = round.trick.map(({ card }) => card)
    const { winner, points } = collect(round)
    const { x, y } = match.plateAt(winner)
    for (const card of cards) match.table.move(card, x, y, { scale: 0.35, face: false, alpha: 0, z: 950 })
    if (points) {
      // Four hearts cost only 4, so 13 or more means that the queen of spades is in the trick.
      env.fx.text(x, y - 30, `+${points} ${points >= 13 ? '♠Q' : '♥'}`, PINK, 22)
      env.fx.burst(x, y, [PINK, '#ff5a7d', '#fff'], 10 + points, 180)
    }
    env.sfx(points && winner === 0 ? 'hit' : 'blip')
    match.turn = winner
    // `collect` has already counted this trick, so 13 means the hands are empty.
    if (round.trickNo === 13) match.wait(0.7, endHand)
    else {
      match.wait(0.35, () => {
        match.phase = 'play'
      })
    }
  }

  function endHand() {
    // The charges must be read before the round is replaced. The empty round then keeps
    // `plateLine` from showing the hand's points beside a total that already includes them.
    last = charges(round)
    round = newRound([])
    match.scores = match.scores.map((score, p) => score + last.charged[p])
    match.phase = 'summary'
    const { charged, moonBy } = last
    // Taking 6 points earns 20. When another player shoots the moon the human is charged 26 and
    // earns nothing.
    env.addScore(moonBy === 0 ? 76 : 26 - charged[0])
    if (moonBy === 0) {
      env.fx.flash('#fff6c0', 0.3)
      env.sfx('win')
      env.fx.burst(400, 300, ['#fff6c0', GOLD, '#fff'], 60, 340)
    } else if (moonBy > 0) {
      env.fx.shake(8, 0.4)
      env.sfx('die')
    } else env.sfx('score')
    match.table.status(
      moonBy < 0 ? `Hand ${handNo + 1} complete` : `${NAMES[moonBy]} shot the moon${moonBy ? '' : '!'}`,
    )
  }

  function finishMatch() {
    const { scores, cfg } = match
    const lowest = Math.min(...scores)
    const winner = scores.indexOf(lowest)
    // `indexOf` finds the first lowest score, so any other index than 0 means the human was
    // beaten. If it is 0, a later `lastIndexOf` shows a tie: 40, 40, 100, 80 is a draw.
    if (winner) {
      match.finish('loss', {
        title: `${NAMES[winner]} wins`,
        sub: `You finished with ${scores[0]} (best ${lowest})`,
        text: `${NAMES[winner]} wins with ${lowest}`,
      })
    } else if (scores.lastIndexOf(lowest)) {
      match.finish('draw', { title: 'Shared victory', sub: `Tied for lowest with ${lowest}`, text: 'Draw' })
    } else {
      // Winning on normal with a score of 60 gives 100 × 2 + 40 = 240 points.
      match.finish('win', {
        title: 'You win the match!',
        sub: `Lowest score: ${lowest}`,
        text: `You win with ${plural(lowest, 'point')}!`,
        points: 100 * (cfg.diff + 1) + Math.max(0, 100 - lowest),
      })
    }
  }

  // Drawing

  function look(card: Sprite): Look | undefined {
    if (match.phase === 'pass') return { sel: chosen.includes(card) }
    const cards = humanLegal()
    // Off turn nothing is legal, and the cards are then drawn neither lit nor dimmed.
    if (!cards.length) return undefined
    return cards.includes(card) ? { lit: true } : { dim: true }
  }

  function drawOver() {
    if (round.heartsBroken) env.text(`♥${AS_TEXT} broken`, 700, 440, 15, PINK)
    if (match.phase !== 'pass') return
    // Read after the phase check, since a hand without a pass has no arrow.
    const arrow = ARROWS[handNo % 4]
    env.text(`Pass 3 cards ${direction()} ${arrow}`, 400, 300, 24, '#ffe3b0')
    const ready = chosen.length === 3
    match.ui.button(PASS_BUTTON, `Pass ${arrow}`, { on: ready, disabled: !ready })
  }

  // Uses `last` for the hand's figures because `round` is already empty by now, while the totals
  // come from the updated scores.
  function summary(): Summary {
    return {
      panel: { x: 230, y: 150, w: 340, h: 340 },
      title: `Hand ${handNo + 1} results`,
      note: last.moonBy < 0 ? undefined : `🌙 ${NAMES[last.moonBy]} shot the moon!`,
      columns: [
        { x: 430, head: 'this hand' },
        { x: 520, head: 'total' },
      ],
      headY: 236,
      rows: last.charged.map((charge, p) => ({
        name: NAMES[p],
        figures: [{ text: `+${charge}`, col: charge ? PINK : GREEN }, { text: String(match.scores[p]) }],
      })),
      rowY: 268,
      buttonY: 432,
      button: isLast() ? 'Final result' : 'Next hand ▶',
    }
  }

  return match.instance
}

Arcade.register({
  id: 'hearts',
  title: 'Hearts',
  category: 'Board & Card',
  icon: '♥️',
  color: '#c0392b',
  description:
    'Classic Hearts against three computer players. Pass three cards, dodge the hearts and the Queen of Spades, or shoot the moon. When someone reaches 100, the lowest score wins.',
  controls: 'Tap three cards and press Pass. On your turn, tap a highlighted card to play it. ☰ returns to the menu.',
  startScreen: false,
  create,
})
