/*
 * Runs a game of Ludo: it turns time, taps and keys into steps of a turn and hands the result to
 * the drawing. A turn goes roll, rolling, pick, moving, or from rolling to wait when no move is
 * possible; `go` sets the step and its countdown, and `moveOn` does what follows when that runs
 * out. Computer seats are driven by the countdown alone, while the player's open choices have an
 * infinite one and end by input. The rules change the Game object in place, and the variables
 * inside `create` hold the rest of the state.
 */
import type { Env, GameInstance } from '../../contract'
import { apart, inside, nearest } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { FINGERTIP } from '../../kit/play/touches'
import { GOLD, GREEN, RED } from '../../kit/table/colors'
import { makeSetupGame, type SetupTable } from '../../kit/table/setup-game'
import { NORMAL_NAMES } from '../../kit/table/strengths'
import { SEAT_COL } from './board'
import { aiChoose } from './computer'
import {
  drawBoard,
  drawGame,
  drawSetup,
  drawSide,
  FLY_TIME,
  type Flyer,
  HOP_TIME,
  type Hop,
  NEW,
  ROLL,
  SEAT_NAME,
  type Step,
  TRAY,
  type View,
} from './draw'
import { MIDDLE, tokenAt } from './places'
import { type Game, HOME, HUMAN, land, type Move, newGame, passDie, rolled, YARD } from './rules'

/** Seconds that a rival thinks before it rolls and before it moves, and that the die tumbles. */
const THINK = 0.6
const CHOOSE = 0.45
const TUMBLE = 0.55
/** Until the player's only choice is played without a tap. */
const OBVIOUS = 0.55
/** After a roll that can't be moved, and after a third six. */
const STUCK = 0.8
const FORFEIT = 0.9
const NOTE_TIME = 1.6
const END = 2.2

/** How near the press must be to a token, to the selected token's target and to any other target. */
const REACH = 20
const CHOSEN_REACH = 20
const TARGET_REACH = 18

const GREETING = 'Choose a difficulty, then Start'

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const table: SetupTable<{ diff: number; three: number }> = makeSetupGame(env, {
    defaults: { diff: 1, three: 0 },
    choices: [
      { key: 'diff', at: { x: 320, y: 220, w: 270, h: 40 }, names: NORMAL_NAMES },
      { key: 'three', at: { x: 320, y: 274, w: 270, h: 40 }, names: ['3 sixes = lose turn', 'No limit'], size: 12 },
    ],
    start: { x: 310, y: 400, w: 180, h: 54 },
    startLabel: () => '▶ Start',
    startSize: 22,
    startCol: GREEN,
    // The limit on sixes is left out, so games with and without it share a key.
    setupKey: ({ diff }) => `d${diff}`,
    record: ({ diff }, { w, l }) =>
      `Record vs ${NORMAL_NAMES[diff]}: ${plural(w, 'win')} · ${plural(l, 'loss', 'losses')}`,
    recordAt: { x: 400, y: 352, col: '#ffe9b0' },

    playing: () => !!game,
    // Drops what an earlier game left in the air. The step, moves and selection are reset by
    // beginTurn.
    begin() {
      game = newGame(cfg.three === 0)
      flyers = []
      hop = note = undefined
      beginTurn(game)
    },
    newAt: NEW,
    leave,
    tap(x, y, { pointerType }) {
      // Also returns on the setup screen, where there is no game.
      if (game?.turn !== HUMAN) return
      if (step === 'pick') {
        if (pointerType === 'touch') tapByFinger(game, x, y)
        else tapByMouse(game, x, y)
      } else if (step === 'roll' && (inside(ROLL, x, y) || inside(TRAY, x, y))) roll()
    },
    key(code, { repeat }) {
      // Repeats are ignored, or a key held down to roll would go on to play the move as well.
      if (game && !repeat && (code === 'Space' || code === 'Enter')) proceed(game)
    },
  })
  // The callbacks above use these names and the variables below, so none of them may run before
  // `create` has got past the declarations.
  const { ui, cfg, ending } = table

  /** None while the setup screen is up. */
  let game: Game | undefined
  let step: Step = 'roll'
  /** Seconds until the step ends by itself. */
  let t = Infinity
  /** After the wait, the same seat rolls. */
  let again = false
  let moves: readonly Move[] = []
  let sel = -1
  let hop: Hop | undefined
  let flyers: Flyer[] = []
  let note: View['note']
  let clock = 0

  // Without a time the step lasts until input ends it: taking dt from Infinity leaves Infinity.
  function go(next: Step, seconds = Infinity) {
    step = next
    t = seconds
  }

  function say(text: string) {
    note = { text, t: NOTE_TIME }
  }

  // Reads `step`, so it must be called after `go`. At the roll, `sixes` is above 0 only if the
  // last roll was a six that earned this one.
  function status({ turn, sixes, die }: Game) {
    if (turn !== HUMAN) env.setStatus(`${SEAT_NAME[turn]} is thinking…`)
    else if (step === 'roll') env.setStatus(sixes ? 'Rolled a 6 — roll again!' : 'Your turn — roll the die')
    else env.setStatus(step === 'pick' ? `Rolled ${die} — choose a token` : 'Moving…')
  }

  function leave() {
    game = undefined
    env.setStatus(GREETING)
  }

  // A turn: roll, pick, move

  function beginTurn(game: Game) {
    moves = []
    sel = -1
    go('roll', game.turn === HUMAN ? Infinity : THINK)
    status(game)
  }

  // Only starts the tumble; the number is drawn in dieStops.
  function roll() {
    go('rolling', TUMBLE)
    sfx('blip')
  }

  function dieStops(game: Game) {
    sfx('hit')
    // Undefined means a third six, which loses the turn; an empty list means that no token can use
    // the roll.
    const found = rolled(game, env.randInt(1, 6))
    const human = game.turn === HUMAN
    const name = SEAT_NAME[game.turn]
    if (!found?.length) {
      // A six that moves nothing still earns another roll, but a forfeited one doesn't.
      again = !!found && game.die === 6
      say(!found ? `${name}: three sixes — turn lost` : human ? `No move with a ${game.die}` : `${name} cannot move`)
      return go('wait', found ? STUCK : FORFEIT)
    }
    moves = found
    // Tokens leaving the yard all go to the same start square, so with four in the yard and a six
    // there is nothing to decide.
    const obvious = moves.length === 1 || moves.every(({ from }) => from === YARD)
    // The selection makes moveOn play this move when the time is up, where it would otherwise ask
    // aiChoose.
    if (human && obvious) sel = moves[0].i
    go('pick', human ? (obvious ? OBVIOUS : Infinity) : CHOOSE)
    status(game)
  }

  const selected = () => moves.find(({ i }) => i === sel)

  function play(game: Game, move: Move) {
    const { i, from, to } = move
    // Leaving the yard is a single hop to place 0. Otherwise every place on the way gets one: from
    // 50 to 53 it is 51, 52, 53.
    const places = from === YARD ? [0] : Array.from({ length: to - from }, (_, n) => from + n + 1)
    // The path begins with where the token stands, so hop 1 leads from entry 0 to entry 1.
    hop = { move, path: [from, ...places].map(place => tokenAt(game.turn, place, i)), k: 1 }
    sel = -1
    go('moving', HOP_TIME)
    status(game)
  }

  function hopEnds(game: Game, hopping: Hop) {
    sfx('blip')
    hopping.k++
    // Adding rather than setting carries the overshoot along: if `t` is at -0.01, the next hop has
    // 0.13 s left, and a long move keeps its pace.
    if (hopping.k < hopping.path.length) t += HOP_TIME
    else {
      // Must be cleared before the turn can pass on, since the drawing hides token `hop.move.i` of
      // whichever seat has the turn.
      hop = undefined
      arrive(game, hopping.move)
    }
  }

  function arrive(game: Game, move: Move) {
    // Kept from before passDie, which may change `game.turn`.
    const seat = game.turn
    const human = seat === HUMAN
    const [main, light] = SEAT_COL[seat]
    const { x, y } = tokenAt(seat, move.to, move.i)
    const { captured, won, again: extra } = land(game, move)
    for (const victim of captured) {
      // `land` has already put the victim back in its yard, so the flight starts from the place
      // recorded in `captured`.
      const from = tokenAt(victim.seat, victim.from, victim.i)
      flyers.push({ seat: victim.seat, i: victim.i, from, t: 0 })
    }
    if (captured.length) {
      fx.burst(x, y, [main, light, '#fff'], 26, 260)
      fx.shake(5, 0.25)
      fx.text(x, y - 24, human ? '+25 Capture!' : 'Captured!', human ? GOLD : RED, 20)
      sfx('boom')
      if (human) env.addScore(25)
    } else sfx('hit')
    if (human && move.from === YARD) env.addScore(5)
    if (move.to === HOME) {
      fx.burst(x, y, ['#fff', light, GOLD], 20, 200)
      sfx('score')
      if (human) {
        fx.text(x, y - 20, '+50 Home!', GOLD, 20)
        env.addScore(50)
      }
    }
    // Leaves the turn with the winner, which `finish` and the side panel rely on.
    if (won) return finish(game)
    // The die must be passed first, because beginTurn looks at whose turn it is to set the
    // countdown.
    passDie(game, extra)
    beginTurn(game)
  }

  function finish({ turn, tokens }: Game) {
    const name = SEAT_NAME[turn]
    if (turn === HUMAN) {
      // 500, 1000 or 1500 by difficulty.
      const points = 500 * (cfg.diff + 1)
      const sub = `All four tokens home vs ${NORMAL_NAMES[cfg.diff]} CPUs`
      fx.burst(MIDDLE, MIDDLE, ['#ff5252', GOLD, '#fff', '#69f0ae', '#40c4ff'], 60, 360)
      fx.text(MIDDLE, MIDDLE - 40, `+${points}`, GOLD, 32)
      table.finish('win', { sub, text: 'All four tokens home!', points }, END)
    } else {
      const home = tokens[HUMAN].filter(place => place === HOME).length
      const words = { title: `${name} wins`, sub: `You got ${home} of 4 tokens home`, col: SEAT_COL[turn][1] }
      table.finish('loss', { ...words, text: `${name} got all four home first` }, END)
    }
  }

  // Notes and flights run on even when the game stands still, so a capture just before the end
  // still finishes its flight. The countdown of the step goes on only while there is a game and
  // `ending.step` doesn't answer true.
  function update(dt: number) {
    clock += dt
    if (note && (note.t -= dt) <= 0) note = undefined
    for (const flyer of flyers) flyer.t += dt
    flyers = flyers.filter(flyer => flyer.t < FLY_TIME)
    if (ending.step(dt) || !game) return
    t -= dt
    if (t <= 0) moveOn(game)
  }

  function moveOn(game: Game) {
    if (step === 'roll') roll()
    else if (step === 'rolling') dieStops(game)
    else if (step === 'moving') hopEnds(game, hop!)
    else if (step === 'pick') play(game, selected() ?? aiChoose(game.tokens, game.turn, moves, cfg.diff, env))
    else {
      passDie(game, again)
      beginTurn(game)
    }
  }

  // Input

  /** A tap selects a token; a second one, or a tap on a target, moves. */
  function tapByMouse(game: Game, x: number, y: number) {
    // Measured to a point 4 pixels below the token's place. `moves` is never empty here, as
    // dieStops enters the pick step only with at least one.
    const away = moves.map(({ i, from }) => {
      const at = tokenAt(HUMAN, from, i)
      return Math.hypot(at.x - x, at.y + 4 - y)
    })
    const least = Math.min(...away)
    // Tokens come before targets: with tokens on 3 and 8 and a roll of 5, a press on 8 selects the
    // token there and doesn't move the other onto it.
    if (least < REACH) {
      // Tokens on one square are equally far away, and indexOf takes the first each time, so a
      // second tap finds the one already selected.
      const move = moves[away.indexOf(least)]
      if (move.i === sel) return play(game, move)
      sel = move.i
      return sfx('blip')
    }
    const leadsHere = (reach: number) => (move: Move) => {
      const at = tokenAt(HUMAN, move.to, move.i)
      return Math.abs(at.x - x) < reach && Math.abs(at.y - y) < reach
    }
    const chosen = selected()
    // The selected token's target wins where several overlap, as the places at home do, which are
    // 12 pixels apart. A reach of 18 is half a cell of 36, so other targets end at their cell's
    // edge.
    const move = chosen && leadsHere(CHOSEN_REACH)(chosen) ? chosen : moves.find(leadsHere(TARGET_REACH))
    if (move) play(game, move)
  }

  /** A finger means the nearest of the tokens that can move and the selected one's target. */
  function tapByFinger(game: Game, x: number, y: number) {
    const chosen = selected()
    const spots = moves.map(move => ({ move, at: tokenAt(HUMAN, move.from, move.i) }))
    if (chosen) spots.push({ move: chosen, at: tokenAt(HUMAN, chosen.to, chosen.i) })
    const spot = nearest(spots, ({ at }) => apart(at, { x, y }), FINGERTIP)
    if (!spot) return
    // Holds for both of its spots, the token itself and its target, since they share the same move
    // object.
    if (spot.move === chosen) return play(game, chosen)
    sel = spot.move.i
    sfx('blip')
  }

  function proceed(game: Game) {
    const move = selected()
    // After a win by the player the turn is still the player's, so the ending has to be checked
    // too.
    if (game.turn !== HUMAN || ending.decided) return
    if (step === 'roll') roll()
    else if (step === 'pick' && move) play(game, move)
  }

  leave()
  return {
    ...table.instance,
    update,
    // Whatever is thrown before the human is asked may be the last roll.
    decided: () => ending.decided || (!!game && !(game.turn === HUMAN && t === Infinity)),

    draw() {
      drawBoard(env, ui)
      if (game) {
        const view = { game, step, t, moves, sel, hop, flyers, note, over: ending.decided, clock }
        drawGame(env, view)
        drawSide(env, ui, view, cfg.diff)
        ending.draw()
      } else {
        drawSetup(env, ui)
        table.drawSetup()
      }
    },
  }
}

Arcade.register({
  id: 'ludo',
  title: 'Ludo',
  category: 'Board & Card',
  icon: '🎲',
  color: '#d93030',
  description:
    'The classic race: roll a 6 to leave your yard, capture rivals, shelter on stars and bring all four tokens home. You (red) vs three computer players.',
  controls: 'Tap Roll (or Space). Tap a glowing token to select it, then tap it again or its target square to move.',
  startScreen: false,
  create,
})
