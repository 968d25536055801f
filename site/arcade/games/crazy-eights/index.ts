/*
 * Runs a match of crazy eights: the functions of ./rules change the round, and the code here moves
 * the sprites, shows the state and turns taps and keys into moves. takeTurn starts a rival's move
 * by way of computerTurn, or tells the human what to do and leaves the rest to tap. Both ways lead
 * to playCard, drawCard or doPass, which change the round first and move the cards afterwards. A
 * play or a pass ends in nextTurn or, when the round is over, in endRound; a draw leaves the turn
 * where it is. `round`, `result`, `pending` and the match's phase and turn are shared by these
 * steps.
 */
import type { Env, GameInstance } from '../../contract'
import { boxPath, disc, fillBox, stroke } from '../../kit/basics/draw'
import { inside } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { inHandOrder, isRed, newDeck, RANKS, SUITS } from '../../kit/cards/deck'
import { AS_TEXT } from '../../kit/cards/glyph'
import { type Look, type MatchCfg, type MatchTable, makeMatch, NAMES, type Summary } from '../../kit/cards/match'
import type { Sprite } from '../../kit/cards/table'
import { GOLD, GREEN } from '../../kit/table/colors'
import { aiChoose } from './computer'
import {
  blocked,
  canDraw,
  draw,
  isEight,
  legal,
  newRound,
  play,
  type Result,
  type Round,
  refill,
  score,
  top,
} from './rules'

/**
 * `opp` counts the rivals without the human; the points that end the match follow from it.
 */
type Cfg = MatchCfg & { opp: number }

const STOCK = { x: 330, y: 285 }
const DISCARD = { x: 450, y: 285 }
const BADGE = { x: 540, y: 285 }
/** One card is drawn for this many of the stock, 1.5 pixels above the last: the edges of all would add up to a black rim. */
const LAYER = 6
const PASS_BUTTON = { x: 340, y: 380, w: 120, h: 38 }
/**
 * The place in this list is the suit's number, so the order must stay that of SUITS. The left
 * edges are 248, 328, 408 and 488, which leaves 14 pixels between the squares.
 */
const SUIT_CHOICES = [0, 1, 2, 3].map(s => ({ x: 248 + 80 * s, y: 330, w: 66, h: 66 }))
const RED_INK = '#c8102e'
const BLACK_INK = '#16181d'
const RED_SPARKS = ['#ff5a6e', '#ff8a80', '#ffd0d0']
const BLACK_SPARKS = ['#20242c', '#5a6272', '#cfd8ea']

const suitSign = (s: number) => SUITS[s] + AS_TEXT
/** Points that end a match. */
const targetOf = (opponents: number) => 50 + 50 * opponents

function create(env: Env): GameInstance {
  const { ctx, fx } = env
  /** Rounds finished. */
  let roundNo = 0
  // Holds the place until startRound deals. Its `disc` is empty, so top() has no card to give
  // before then.
  let round: Round<Sprite> = { hands: [], stock: [], disc: [], suit: 0, passes: 0, eights: 0, voids: [] }
  // Written by endRound and read by summary, which therefore must not be shown before a round has
  // ended.
  let result: Result = { winner: -1, gain: 0, left: [], blocked: false }
  /** The eight whose suit the human is choosing. */
  let pending: Sprite | undefined

  // Two phases belong to this game: 'turn' while somebody is to move, and 'pick' while the human
  // chooses a suit for an eight that is still in the hand.
  const match: MatchTable<'turn' | 'pick', Cfg> = makeMatch(env, {
    felt: '#1f5f7a',
    back: '#5b2c83',
    spread: { bottom: 640, top: 250, side: 200 },
    cfg: { diff: 1, opp: 1 },
    setupText: 'Crazy Eights — pick opponents and deal',
    title: 'Crazy Eights',
    rules: ({ opp }) => `Match suit or rank · 8s are wild · first to ${targetOf(opp)} points`,
    fan: [1, 0, 2, 3].map(s => ({ r: 8, s })),
    order: inHandOrder,
    talk: { time: 1.6 },

    start() {
      roundNo = 0
      startRound()
    },
    // The phase becomes 'turn' only here, so yourTurn() is false and no card can be chosen until
    // the starter has been announced.
    ready() {
      const { r, s } = top(round)
      match.say(-1, `Starter: ${RANKS[r]}${suitSign(s)}`)
      match.phase = 'turn'
    },
    play: takeTurn,
    tap,
    key(code) {
      // Digits 1 to 4 give suits 0 to 3, in the order of the squares on the panel. Other keys give
      // −1 and are ignored below.
      const suit = ['Digit1', 'Digit2', 'Digit3', 'Digit4'].indexOf(code)
      if (match.phase === 'pick' && suit >= 0) call(suit)
    },

    look,
    plateLine(p) {
      const cards = match.hands[p].length
      return `${plural(match.scores[p], 'pt')} · ${plural(cards, 'card')}`
    },
    info: () => `Round ${roundNo + 1} · to ${target()}`,
    drawUnder(menu) {
      if (menu) return
      const { w, h } = match.art
      match.art.slot(STOCK.x - w / 2, STOCK.y - h / 2, round.stock.length ? '' : '↻')
      match.art.slot(DISCARD.x - w / 2, DISCARD.y - h / 2)
    },
    drawOver,
    drawPanels,
    summary,
    next() {
      if (isLast()) finishMatch()
      else startRound()
    },
    // The arrow is needed: the const `isLast` is set further down, and reading it while this
    // object is being built would throw.
    isLast: () => isLast(),
    // The rivals play on by themselves, and one of them may win the match.
    settled: () => match.turn > 0 || match.phase === 'wait',
  })

  // `match.n` counts the human too, hence the minus one: two players play to 100, three to 150,
  // four to 200.
  const target = () => targetOf(match.n - 1)
  const isLast = () => Math.max(...match.scores) >= target()

  function startRound() {
    pending = undefined
    // Two players get 7 cards each, more players 5.
    const each = match.n === 2 ? 7 : 5
    const rest = match.deal(newDeck(), each, { ...STOCK, scale: 1 }, 0.15, 0.06)
    // newRound keeps the arrays it is given, so play and draw change the same hands that are laid
    // out and counted through `match.hands`.
    round = newRound(match.hands, rest)
    // Must follow newRound, which takes the starter off the stock and may push eights into its
    // middle: only then is the order of the pile settled.
    layStock()
    // The starter's delay grows with the number of cards dealt: 14 cards for two players make 0.3
    // + 0.84 = 1.14, and 20 cards for four make 1.5.
    match.table.move(round.disc[0], DISCARD.x, DISCARD.y, {
      face: true,
      rot: 0.04,
      z: 400,
      delay: 0.3 + 0.06 * each * match.n,
    })
    // The first move goes round the table: with three players, rounds 0, 1, 2 and 3 are opened by
    // players 0, 1, 2 and 0.
    match.turn = roundNo % match.n
  }

  function layStock() {
    for (const [i, card] of round.stock.entries()) {
      // Cards 0 to 5 lie level, 6 to 11 are 1.5 pixels up and to the left, and so on. The 37 cards
      // left after a deal for two reach 9 pixels.
      const up = 1.5 * Math.floor(i / LAYER)
      match.table.move(card, STOCK.x - up, STOCK.y - up, { face: false, rot: 0, z: 10 + i })
    }
    shadePiles()
  }

  /** Deep in a pile shadows would add up to a black rim. */
  function shadePiles() {
    // Only the top three cards of the stock and the top two discards keep a shadow. The flags stay
    // on the sprites, so this has to run again whenever a pile changes.
    for (const [pile, shaded] of [[round.stock, 3] as const, [round.disc, 2] as const]) {
      for (const [i, card] of pile.entries()) card.shadow = i >= pile.length - shaded
    }
    for (const [i, card] of round.stock.entries()) {
      // The top card always shows, and below it the last card of each full layer. Of 14 cards,
      // those at 5, 11 and 13 are drawn.
      card.hide = i < round.stock.length - 1 && i % LAYER < LAYER - 1
    }
  }

  function takeTurn() {
    // While a suit is being chosen the turn is still running; going on would replace the request
    // for a suit with the usual status.
    if (match.phase === 'pick') return
    const playable = legal(round, match.turn).length > 0
    // Player 0 is the human, so any other number is a rival. With nothing to play the pause is
    // halved, which keeps a run of draws short.
    if (match.turn) return match.think(playable ? 0.7 : 0.35, computerTurn)
    const next = playable
      ? 'play a highlighted card'
      : canDraw(round)
        ? 'no match, draw from the stock'
        : 'nothing to draw, pass'
    match.table.status(`Your turn — ${next}`)
  }

  // Takes one step: a card, a draw or a pass. A draw does not move the turn on, so a pass comes
  // only when nothing fits and both piles have nothing more to give.
  function computerTurn() {
    const p = match.turn
    if (legal(round, p).length) {
      const { c, suit } = aiChoose(round, p, match.cfg.diff, env)
      playCard(c, suit)
    } else if (canDraw(round)) {
      match.say(p, `${NAMES[p]} draws`)
      drawCard()
    } else doPass()
  }

  // Serves the human and the rivals alike. `suit` matters for an eight only; if it is left out,
  // play() uses the card's own suit.
  function playCard(card: Sprite, suit?: number) {
    const p = match.turn
    // The round changes first, because the height in the pile, the shadows and the hand's layout
    // below are worked out from it. The first card laid on the starter makes two discards and gets
    // z 402, above the starter's 400.
    play(round, p, card, suit)
    match.table.move(card, DISCARD.x + env.rand(-4, 4), DISCARD.y + env.rand(-4, 4), {
      scale: 1,
      rot: env.rand(-0.15, 0.15),
      face: true,
      z: 400 + round.disc.length,
    })
    shadePiles()
    match.layout(p)
    if (isEight(card)) {
      match.say(p, `${p ? `${NAMES[p]} calls` : 'You call'} ${suitSign(round.suit)}!`)
      env.sfx('score')
      fx.burst(DISCARD.x, DISCARD.y, isRed(round.suit) ? RED_SPARKS : BLACK_SPARKS, 22, 220)
    } else env.sfx('hit')
    const { length } = match.hands[p]
    // The end is tested before the turn moves on: an empty hand wins, and the twelfth eight in a
    // row blocks the round.
    if (!length || blocked(round)) return match.wait(0.5, endRound)
    if (length === 1) match.say(p, p ? `${NAMES[p]}: last card!` : 'Last card!')
    nextTurn()
  }

  function nextTurn() {
    match.turn = (match.turn + 1) % match.n
    match.phase = 'turn'
  }

  function drawCard() {
    const p = match.turn
    // The stock is refilled before the draw, since draw() takes nothing from an empty one even if
    // discards could still be turned over. The new stock must then be laid face down.
    if (refill(round, env.shuffle)) {
      layStock()
      env.sfx('jump')
      match.say(-1, 'Reshuffling the discards')
    }
    const card = draw(round, p)
    if (!card) return
    // shadePiles goes through the two piles only, so a card that has left them keeps the shadow
    // set here.
    card.shadow = true
    shadePiles()
    match.layout(p, p === 0)
    env.sfx('blip')
  }

  function doPass() {
    const p = match.turn
    match.say(p, p ? `${NAMES[p]} passes` : 'You pass')
    // Has to be counted before blocked() looks: with three players the third pass in a row ends
    // the round. Any card played sets the count back to 0.
    round.passes++
    if (blocked(round)) match.wait(0.6, endRound)
    else nextTurn()
  }

  function endRound() {
    result = score(round)
    const { winner, gain } = result
    // Counted up before the next deal, so that startRound gives the first move to the next player.
    roundNo++
    for (const card of match.hands.flat()) match.table.move(card, card.tx, card.ty, { face: true, z: card.z })
    match.phase = 'summary'
    // A tie has the winner −1, which must not reach the scores or the plates below.
    if (winner < 0) return match.table.status('Blocked round — no winner')
    match.scores[winner] += gain
    if (winner === 0) {
      env.addScore(gain)
      env.sfx('win')
      fx.burst(400, 470, [GOLD, GREEN, '#fff'], 40, 300)
      fx.text(400, 420, `+${gain}`, GREEN, 30)
    } else {
      const { x, y } = match.plateAt(winner)
      env.sfx('die')
      fx.text(x, y + 34, `+${gain}`, '#ff8a80', 24)
    }
    match.table.status(`${NAMES[winner]} won the round${winner ? '' : `! +${gain}`}`)
  }

  function finishMatch() {
    const { scores, cfg, n } = match
    const points = Math.max(...scores)
    // The match ends after the first round that takes somebody to the target, and a round pays one
    // player only, so no two can share the highest score here.
    const winner = scores.indexOf(points)
    if (winner) {
      match.finish('loss', {
        title: `${NAMES[winner]} wins the match`,
        sub: `You scored ${scores[0]}`,
        text: `${NAMES[winner]} reached ${points}`,
      })
    } else {
      match.finish('win', {
        title: 'You win the match!',
        sub: `${points} points`,
        text: `Match won with ${points} points!`,
        points: 100 * (cfg.diff + 1) + 25 * (n - 2),
      })
    }
  }

  // Input

  /** May the human play now? */
  const yourTurn = () => match.phase === 'turn' && match.turn === 0 && match.idle()

  function tap(x: number, y: number) {
    if (match.phase === 'pick') {
      const suit = SUIT_CHOICES.findIndex(square => inside(square, x, y))
      if (suit >= 0) return call(suit)
      // Some cards need a second tap of a finger: one on the eight changes nothing.
      const { card } = match.aim(legal(round, 0), x, y)
      // A tap beside the cards, or on the eight itself, leaves the choice open. Another playable
      // card calls it off; nothing has to be undone, because the eight never left the hand.
      if (!card || card === pending) return
      pending = undefined
      match.phase = 'turn'
      return
    }
    if (!yourTurn()) return
    const cards = legal(round, 0)
    const { card, sure } = match.aim(cards, x, y)
    // The order of these cases holds a rule: whoever has a playable card gets no further than the
    // third one, so drawing and passing are open only to a hand without a match.
    if (card && !cards.includes(card)) refuse(cards.length > 0)
    else if (card && sure) choose(card)
    else if (cards.length) return
    else if (!canDraw(round)) {
      if (inside(PASS_BUTTON, x, y)) doPass()
    } else if (Math.abs(x - STOCK.x) <= 38 && Math.abs(y - STOCK.y) <= 51) drawCard()
  }

  // Another card is played at once. An eight only becomes `pending`, and the round stays untouched
  // until call() brings the suit.
  function choose(card: Sprite) {
    if (!isEight(card)) return playCard(card)
    pending = card
    match.phase = 'pick'
    env.sfx('blip')
    match.table.status('Choose a suit')
  }

  // `playable` tells whether some other card in the hand would do; if none would, the advice is to
  // draw or to pass.
  function refuse(playable: boolean) {
    env.sfx('hit')
    const ask = `Match ${suitSign(round.suit)} or ${RANKS[top(round).r]}, or play an 8`
    match.say(0, playable ? ask : canDraw(round) ? 'No match — draw from the stock' : 'No match — pass')
  }

  /** The suit for the pending eight is chosen. */
  function call(suit: number) {
    // The eight is taken out of `pending` and the phase set back before playCard, because that may
    // end the round and leave the match in another phase.
    const card = pending
    pending = undefined
    match.phase = 'turn'
    if (card) playCard(card, suit)
  }

  // Drawing

  function look(card: Sprite): Look | undefined {
    if (match.phase === 'pick') return { sel: card === pending }
    const cards = yourTurn() ? legal(round, 0) : []
    if (!cards.length) return undefined
    return cards.includes(card) ? { lit: true } : { dim: true }
  }

  function drawOver() {
    // The round already knows its starter during the deal, while that card is still on its way;
    // the badge would tell its suit too early.
    if (match.phase === 'deal') return
    const { stock, suit } = round
    env.text(`${stock.length} in stock`, STOCK.x, STOCK.y - 69, 13, 'rgba(255,255,255,0.65)')

    disc(ctx, BADGE.x, BADGE.y, 24, 'rgba(250,248,240,0.95)')
    // On an eight the suit in force may differ from the one printed on the card, so the badge gets
    // a thick gold rim.
    const called = isEight(top(round))
    stroke(ctx, called ? GOLD : 'rgba(0,0,0,0.35)', called ? 4 : 1.5)
    env.text(suitSign(suit), BADGE.x, BADGE.y + 1, 32, isRed(suit) ? RED_INK : BLACK_INK)
    env.text('suit', BADGE.x, BADGE.y + 38, 12, 'rgba(255,255,255,0.65)')

    if (!yourTurn() || legal(round, 0).length) return
    if (!canDraw(round)) return match.ui.button(PASS_BUTTON, 'Pass', { on: true })
    // The strength swings between 0.2 and 1 with the match's clock.
    ctx.strokeStyle = `rgba(255,224,102,${(0.6 + 0.4 * Math.sin(6 * match.clock)).toFixed(2)})`
    ctx.lineWidth = 4
    // A layer of 6 cards rises 1.5 pixels, which is 0.25 for each card. The frame grows by that
    // much up and to the left, while its right and lower edges stay put.
    const lean = 0.25 * stock.length
    boxPath(ctx, STOCK.x - 37 - lean, STOCK.y - 50 - lean, 74 + lean, 100 + lean, 9)
    ctx.stroke()
    env.text('Draw', STOCK.x, STOCK.y + 66, 16, '#ffe066')
  }

  function drawPanels() {
    if (match.phase !== 'pick') return
    match.ui.panel(230, 284, 342, 130, 0.92)
    env.text('Eight! Choose the new suit', 401, 308, 17, '#ffe3b0')
    for (const [s, { x, y, w, h }] of SUIT_CHOICES.entries()) {
      const hot = inside(SUIT_CHOICES[s], match.ui.pointerX, match.ui.pointerY)
      fillBox(ctx, x, y, w, h, 10, hot ? '#fff6c9' : '#efebe0')
      stroke(ctx, hot ? GOLD : 'rgba(0,0,0,0.4)', hot ? 4 : 1.5)
      env.text(suitSign(s), x + w / 2, y + h / 2 + 2, 44, isRed(s) ? RED_INK : BLACK_INK)
    }
  }

  function summary(): Summary {
    const { winner, gain, left, blocked } = result
    // Each player's row adds 34 pixels. The button hangs on the same height and so stays 50 pixels
    // above the panel's lower edge.
    const h = 150 + 34 * match.n
    const wentOut = winner ? `${NAMES[winner]} went out` : 'You went out!'
    return {
      panel: { x: 240, y: 170, w: 320, h: h + 40 },
      title: !blocked ? wentOut : winner < 0 ? 'Blocked — tie, no score' : 'Blocked! Lowest hand wins',
      columns: [
        { x: 430, head: 'cards left' },
        { x: 510, head: 'total' },
      ],
      headY: 228,
      rows: left.map((sum, p) => ({
        name: p === winner ? `${NAMES[p]}  +${gain}` : NAMES[p],
        col: p === winner ? GREEN : undefined,
        figures: [{ text: String(sum) }, { text: String(match.scores[p]) }],
      })),
      rowY: 256,
      buttonY: 160 + h,
      button: isLast() ? 'Final result' : 'Next round ▶',
    }
  }

  return match.instance
}

Arcade.register({
  id: 'crazy-eights',
  title: 'Crazy Eights',
  category: 'Board & Card',
  icon: '🎴',
  color: '#8e44ad',
  description:
    "Match the suit or rank of the top card and be first to empty your hand. Eights are wild and name a new suit. Win rounds to score your opponents' cards; first to 100 (150 / 200 with more players) takes the match. 1–3 computer opponents.",
  controls:
    'Tap a highlighted card to play it. Playing an 8 lets you pick the suit. With no playable card, tap the stock to draw (keep drawing until you can play). ☰ returns to the menu.',
  startScreen: false,
  create,
})
