/*
 * Runs a dominoes match from the setup screen to the final banner. Taps, keys and the computer
 * players' timer all end in `act`, which has the rules make the move, launches the flight that
 * shows it, and sets how long the table rests. `update` lets time pass: first the flights and
 * `busy`, then either the wait on a round's result or the next player's thinking time. `game` is
 * shared by all of it, and while it is undefined the setup screen is up.
 */
import type { Env, GameInstance } from '../../contract'
import { inside, nearest, rectDistance } from '../../kit/basics/geometry'
import { FINGERTIP } from '../../kit/play/touches'
import { GOLD, GREEN } from '../../kit/table/colors'
import { makeSetupGame, type SetupTable } from '../../kit/table/setup-game'
import { NORMAL_NAMES } from '../../kit/table/strengths'
import { aiChoose } from './computer'
import { drawBackground, drawSetup, drawTable, type Game, isHumanTurn, NAMES, scoreLine } from './draw'
import { BONE, ghost, handPos, handRect, STOCK, TB_NEW, TB_PASS, tileAt } from './places'
import {
  deal,
  isDecided,
  type Match,
  type Move,
  make,
  newMatch,
  type Play,
  playsNow,
  type Settings,
  stuckMove,
} from './rules'

/**
 * Serves as both the labels and the values of the choice, so the two can't drift apart.
 */
const TARGETS = [50, 100, 150]
/** Seconds that the result of a round stays up before a tap may clear it. */
const READ_TIME = 0.6
/** Seconds that a pass shows. */
const PASS_TIME = 1.2
/** Seconds from the last tile to the end of the round, and to the banner. */
const END = 3.2
const BANNER_WAIT = 1
/** How far beside a place in the chain a tap still means it. */
const REACH = 6

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  // `playing`, `begin`, `tap` and `key` read `game`, which is declared further down, so they
  // mustn't be called before `create` has got past that declaration.
  const table: SetupTable<Settings> = makeSetupGame<Settings>(env, {
    defaults: { diff: 1, ais: 1, target: 100 },
    choices: [
      { key: 'diff', label: 'Difficulty', at: { x: 235, y: 214, w: 330, h: 42 }, names: NORMAL_NAMES },
      {
        key: 'ais',
        label: 'Opponents',
        at: { x: 235, y: 290, w: 330, h: 42 },
        names: ['1 CPU', '2 CPUs', '3 CPUs'],
        values: [1, 2, 3],
      },
      {
        key: 'target',
        label: 'Play to',
        at: { x: 235, y: 366, w: 330, h: 42 },
        names: TARGETS.map(points => `${points} pts`),
        values: TARGETS,
      },
    ],
    start: { x: 310, y: 446, w: 180, h: 54 },
    startLabel: () => '▶  Deal',
    // One opponent on Normal gives 'n2d1'. The target is left out, so matches to 50 and to 150
    // share a key.
    setupKey: ({ diff, ais }) => `n${ais + 1}d${diff}`,
    record: ({ diff, ais }, { w, l }) =>
      `Matches vs ${ais} ${NORMAL_NAMES[diff]} ${ais > 1 ? 'CPUs' : 'CPU'}:  ${w} W · ${l} L`,
    recordAt: { x: 400, y: 428, size: 13 },

    playing: () => !!game,
    begin() {
      env.setScore(0)
      game = { match: newMatch(table.cfg, env.shuffle), flights: [], sel: -1, busy: 0, shown: 0, clock: 0 }
      showDeal(game)
    },
    newAt: TB_NEW,
    leave,
    tap(x, y, { pointerType }) {
      if (!game) return
      // Has to come before the turn test, because isHumanTurn is false as soon as there is a
      // result.
      if (game.match.result) nextRound(game)
      else if (isHumanTurn(game)) tapTable(game, x, y, pointerType === 'touch')
    },
    key(code, { repeat }) {
      // Without the test for repeats, a held key would draw one tile after another.
      if (!game || repeat) return
      const { match } = game
      if (match.result) {
        if (code === 'Space' || code === 'Enter') nextRound(game)
      } else if ((code === 'Space' || code === 'KeyD') && isHumanTurn(game) && !playsNow(match).length) {
        act(game, stuckMove(match))
      }
    },
  })
  const { ui, ending } = table

  /** None while the setup screen is up. */
  let game: Game | undefined
  /** Seconds until the computer player to move acts. */
  let thinkT = 0

  function leave() {
    game = undefined
    env.setStatus('Set up a match')
  }

  function nextRound(game: Game) {
    // A tap meant for the last move must not clear a result that nobody has read, and a decided
    // match gets no further round.
    if (game.shown <= READ_TIME || isDecided(game.match)) return
    deal(game.match, env.shuffle)
    showDeal(game)
  }

  function showDeal(game: Game) {
    const { hands } = game.match
    const dealt = hands.flatMap((hand, seat) => hand.map(tile => ({ tile, seat })))
    // Tiles leave the stock 0.04 seconds apart, one hand after the other. With 14 tiles the last
    // sets off at 0.52 and lands at 0.74, just before `busy` runs out at 0.81.
    game.flights = dealt.map((one, n) => ({ ...one, from: STOCK, delay: 0.04 * n, time: 0.22, t: 0, top: one.tile.a }))
    game.busy = 0.04 * dealt.length + 0.25
    game.sel = -1
    game.passed = undefined
    // Starts to count down only after `busy` has run out, so this comes on top of the deal.
    thinkT = 0.5
    sfx('blip')
    status(game.match)
  }

  function status(match: Match) {
    // A function, so that the rules are asked for plays only while the round is still on.
    const line = () => {
      if (match.turn > 0) return `${NAMES[match.turn]} is thinking…`
      if (!playsNow(match).length)
        return stuckMove(match) === 'draw'
          ? 'Your turn — no match, draw from the boneyard'
          : 'Your turn — no match, you must pass'
      return match.forced === undefined ? 'Your turn' : 'Your turn — lead with the highlighted tile'
    }
    if (!match.result) env.setStatus(line())
  }

  /** Every move of the game, the human's and the computer players'. */
  function act(game: Game, move: Move) {
    const { match } = game
    // Seat, hand and starting place are read before `make`, which changes the match and may pass
    // the turn on.
    const seat = match.turn
    const hand = match.hands[seat]
    game.sel = -1
    if (typeof move === 'object') {
      const from = handPos(match, seat, move.i)
      const top = hand[move.i].a
      make(match, move)
      // No `seat`, which marks the flight as bound for the chain.
      game.flights.push({ tile: match.last!, from, delay: 0, time: 0.38, t: 0, top })
      // Slightly longer than the flight's 0.38 seconds, so the tile has landed before anyone else
      // moves.
      game.busy = match.result ? 0.5 : 0.4
      thinkT = 0.75
      sfx('hit')
    } else if (move === 'draw') {
      // Peeked at before the draw removes it. This counts on `make` taking the last tile of the
      // boneyard too.
      const tile = match.bone.at(-1)!
      make(match, move)
      game.flights.push({ tile, seat, from: STOCK, delay: 0, time: 0.25, t: 0, top: tile.a })
      game.busy = 0.27
      // Short, so that a computer player who draws several times needs only about 0.42 seconds for
      // each.
      thinkT = 0.15
      sfx('blip')
    } else {
      make(match, move)
      game.passed = { seat, t: 0 }
      // A pass has no flight to wait for, so the table rests only if it ends the round.
      if (match.result) game.busy = 0.5
      thinkT = 0.8
      sfx('hit')
    }
    if (match.result) tellRound(game)
    else status(match)
  }

  function tellRound(game: Game) {
    const { match } = game
    const { winner, points } = match.result!
    game.shown = 0
    // The winner may be 0, the human, or undefined for a tie. A plain truth test on it, as below,
    // therefore means a computer player.
    if (winner === 0 && points) {
      env.setScore(match.scores[0])
      fx.text(400, 240, `+${points}`, GOLD, 34)
      fx.burst(400, 300, [GOLD, '#fff', GREEN], 30, 260)
      sfx('score')
    } else if (winner && !isDecided(match)) sfx('die')

    // The `!` counts on a decided match having a round winner, never a tie.
    if (isDecided(match)) tellMatch(match, winner!)
    else if (winner === undefined) env.setStatus('Blocked — tie, no points. Tap to deal the next round')
    else env.setStatus(`${winner ? `${NAMES[winner]} won the round.` : 'You won the round!'} Tap to deal`)
  }

  function tellMatch(match: Match, winner: number) {
    const points = match.scores[winner]
    const sub = scoreLine(match, ' · ')
    if (winner) {
      const words = { title: `${NAMES[winner]} wins the match`, sub, text: `${NAMES[winner]} reached ${points} points` }
      table.finish('loss', words, END, BANNER_WAIT)
    } else {
      const words = { title: 'You win the match!', sub, text: `You reached ${points} points!` }
      table.finish('win', words, END, BANNER_WAIT)
    }
  }

  function update(dt: number) {
    if (!game) return
    game.clock += dt
    if (game.passed && (game.passed.t += dt) > PASS_TIME) game.passed = undefined
    // Flights go on while the table is paused; `busy` is there to cover them.
    for (const flight of game.flights) flight.t += dt
    game.flights = game.flights.filter(({ t, delay, time }) => t < delay + time)

    // Noted before the subtraction, so the frame that uses up `busy` still counts as paused and
    // play resumes on the next one.
    const paused = game.busy > 0
    if (paused) game.busy -= dt
    // The ending is stepped first, since the `||` would skip it during a pause if the order were
    // turned round.
    if (ending.step(dt, paused) || paused) return
    if (game.match.result) game.shown += dt
    else if (game.match.turn > 0 && (thinkT -= dt) <= 0) {
      // aiChoose needs at least one play to choose from, so a stuck hand goes to stuckMove. Either
      // way `act` sets a new `thinkT`, or this would fire again on the next frame.
      act(game, playsNow(game.match).length ? aiChoose(game.match, env) : stuckMove(game.match))
    }
  }

  // Input

  function tapTable(game: Game, x: number, y: number, finger: boolean) {
    const { match, sel } = game
    const hand = match.hands[0]
    const plays = playsNow(match)
    const far = (play: Play) => rectDistance(x, y, handRect(play.i, hand.length))
    /** The tiles that a fingertip on the hand may mean. */
    const near = finger ? plays.filter(play => far(play) <= FINGERTIP) : []
    const under = tileAt(x, y, hand.length)
    // A finger goes to the nearest tile that fits, even if it landed on a neighbour that doesn't.
    // With none in reach, or with a mouse, it is the tile under the pointer.
    const i = nearest(near, far, FINGERTIP)?.i ?? under
    if (!plays.length) {
      const move = stuckMove(match)
      // A draw also answers to a tap on the human's own hand, but a pass needs its button.
      if (move === 'draw' ? i >= 0 || inside(BONE, x, y) : inside(TB_PASS, x, y)) act(game, move)
      return
    }
    const place = (play: Play) => rectDistance(x, y, ghost(match.chain, hand[play.i], play.side))
    const selected = plays.filter(play => play.i === sel)
    // The ghosts of the selected tile come before the hand: this is how the player picks an end
    // when the tile fits both.
    const aimed = nearest(selected, place, finger ? FINGERTIP : REACH)
    if (aimed) return act(game, aimed)

    const options = plays.filter(play => play.i === i)
    // A tap of a finger beside the tile, or near others that fit, only selects it.
    const sure = i === sel || (i === under && near.every(play => play.i === i))
    // A tile that fits both ends has two options, so it never plays from here and waits for a tap
    // on a ghost.
    if (options.length === 1 && sure) return act(game, options[0])
    // A second tap on a selected tile that fits both ends lets go of it, as does a tap on bare
    // felt, where `i` is negative.
    game.sel = options.length && i !== sel ? i : -1
    if (i >= 0) sfx(options.length ? 'blip' : 'hit')
  }

  // Opens on the setup screen. It assigns `game`, so it can't be called above that declaration.
  leave()
  // The table's own members are spread first, so that the ones listed after them win.
  return {
    ...table.instance,
    update,
    // What the others do before the human is asked again may end the match.
    decided: () => ending.decided || (!!game && !game.match.result && !isHumanTurn(game)),
    draw() {
      // The ending is drawn after the table so that it lies on top.
      if (game) {
        drawTable(env, ui, game)
        ending.draw()
      } else {
        drawBackground(ui, env.W, env.H)
        drawSetup(env, ui)
        table.drawSetup()
      }
    },
  }
}

Arcade.register({
  id: 'dominoes',
  title: 'Dominoes',
  category: 'Board & Card',
  icon: '🁫',
  color: '#c9a66b',
  description:
    'Classic double-six draw dominoes against one to three computer players. Match the ends, draw from the boneyard when stuck, first to 100 wins.',
  controls:
    'Tap a highlighted tile to play it (tap a glowing end if it fits both). Tap the boneyard to draw when you cannot play.',
  startScreen: false,
  create,
})
