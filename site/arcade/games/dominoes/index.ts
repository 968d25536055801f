import type { Env, GameInstance } from '../../contract'
import { inside, nearest, rectDistance } from '../../kit/basics/geometry'
import { FINGERTIP } from '../../kit/play/touches'
import { GOLD, GREEN } from '../../kit/table/colors'
import { makeSetupGame, type SetupTable } from '../../kit/table/setup-game'
import { NORMAL_NAMES } from '../../kit/table/strengths'
import { aiChoose } from './computer'
import { drawBackground, drawSetup, drawTable, isHumanTurn, NAMES, scoreLine, type Table } from './draw'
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

const TARGETS = [50, 100, 150]
/** Seconds that the result of a round stays up before a tap may clear it. */
const READ_TIME = 0.6
/** Seconds that a pass shows. */
const PASS_TIME = 1.2
/** From the last tile to the end of the round and to the banner. */
const END = 3.2
const BANNER_WAIT = 1
/** How far beside a place in the chain a tap still means it. */
const REACH = 6

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const game: SetupTable<Settings> = makeSetupGame<Settings>(env, {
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
    setupKey: ({ diff, ais }) => `n${ais + 1}d${diff}`,
    record: ({ diff, ais }, { w, l }) =>
      `Matches vs ${ais} ${NORMAL_NAMES[diff]} ${ais > 1 ? 'CPUs' : 'CPU'}:  ${w} W · ${l} L`,
    recordAt: { x: 400, y: 428, size: 13 },

    playing: () => !!table,
    begin() {
      env.setScore(0)
      table = { match: newMatch(game.cfg, env.shuffle), flights: [], sel: -1, busy: 0, shown: 0, clock: 0 }
      showDeal(table)
    },
    newAt: TB_NEW,
    leave,
    tap(x, y, { pointerType }) {
      if (!table) return
      if (table.match.result) nextRound(table)
      else if (isHumanTurn(table)) tapTable(table, x, y, pointerType === 'touch')
    },
    key(code, { repeat }) {
      if (!table || repeat) return
      const { match } = table
      if (match.result) {
        if (code === 'Space' || code === 'Enter') nextRound(table)
      } else if ((code === 'Space' || code === 'KeyD') && isHumanTurn(table) && !playsNow(match).length) {
        act(table, stuckMove(match))
      }
    },
  })
  const { ui, ending } = game

  /** None while the setup screen is up. */
  let table: Table | undefined
  /** Seconds until the computer player to move acts. */
  let thinkT = 0

  function leave() {
    table = undefined
    env.setStatus('Set up a match')
  }

  function nextRound(table: Table) {
    if (table.shown <= READ_TIME || isDecided(table.match)) return
    deal(table.match, env.shuffle)
    showDeal(table)
  }

  function showDeal(table: Table) {
    const { hands } = table.match
    const dealt = hands.flatMap((hand, seat) => hand.map(tile => ({ tile, seat })))
    table.flights = dealt.map((one, n) => ({ ...one, from: STOCK, delay: 0.04 * n, time: 0.22, t: 0, top: one.tile.a }))
    table.busy = 0.04 * dealt.length + 0.25
    table.sel = -1
    table.passed = undefined
    thinkT = 0.5
    sfx('blip')
    status(table.match)
  }

  function status(match: Match) {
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
  function act(table: Table, move: Move) {
    const { match } = table
    const seat = match.turn
    const hand = match.hands[seat]
    table.sel = -1
    if (typeof move === 'object') {
      const from = handPos(match, seat, move.i)
      const top = hand[move.i].a
      make(match, move)
      table.flights.push({ tile: match.last!, from, delay: 0, time: 0.38, t: 0, top })
      table.busy = match.result ? 0.5 : 0.4
      thinkT = 0.75
      sfx('hit')
    } else if (move === 'draw') {
      const tile = match.bone.at(-1)!
      make(match, move)
      table.flights.push({ tile, seat, from: STOCK, delay: 0, time: 0.25, t: 0, top: tile.a })
      table.busy = 0.27
      thinkT = 0.15
      sfx('blip')
    } else {
      make(match, move)
      table.passed = { seat, t: 0 }
      if (match.result) table.busy = 0.5
      thinkT = 0.8
      sfx('hit')
    }
    if (match.result) tellRound(table)
    else status(match)
  }

  function tellRound(table: Table) {
    const { match } = table
    const { winner, points } = match.result!
    table.shown = 0
    if (winner === 0 && points) {
      env.setScore(match.scores[0])
      fx.text(400, 240, `+${points}`, GOLD, 34)
      fx.burst(400, 300, [GOLD, '#fff', GREEN], 30, 260)
      sfx('score')
    } else if (winner && !isDecided(match)) sfx('die')

    if (isDecided(match)) tellMatch(match, winner!)
    else if (winner === undefined) env.setStatus('Blocked — tie, no points. Tap to deal the next round')
    else env.setStatus(`${winner ? `${NAMES[winner]} won the round.` : 'You won the round!'} Tap to deal`)
  }

  function tellMatch(match: Match, winner: number) {
    const points = match.scores[winner]
    const sub = scoreLine(match, ' · ')
    if (winner) {
      const words = { title: `${NAMES[winner]} wins the match`, sub, text: `${NAMES[winner]} reached ${points} points` }
      game.finish('loss', words, END, BANNER_WAIT)
    } else {
      const words = { title: 'You win the match!', sub, text: `You reached ${points} points!` }
      game.finish('win', words, END, BANNER_WAIT)
    }
  }

  function update(dt: number) {
    if (!table) return
    table.clock += dt
    if (table.passed && (table.passed.t += dt) > PASS_TIME) table.passed = undefined
    for (const flight of table.flights) flight.t += dt
    table.flights = table.flights.filter(({ t, delay, time }) => t < delay + time)

    const paused = table.busy > 0
    if (paused) table.busy -= dt
    if (ending.step(dt, paused) || paused) return
    if (table.match.result) table.shown += dt
    else if (table.match.turn > 0 && (thinkT -= dt) <= 0) {
      act(table, playsNow(table.match).length ? aiChoose(table.match, env) : stuckMove(table.match))
    }
  }

  // Input

  function tapTable(table: Table, x: number, y: number, finger: boolean) {
    const { match, sel } = table
    const hand = match.hands[0]
    const plays = playsNow(match)
    const far = (play: Play) => rectDistance(x, y, handRect(play.i, hand.length))
    /** The tiles that a fingertip on the hand may mean. */
    const near = finger ? plays.filter(play => far(play) <= FINGERTIP) : []
    const under = tileAt(x, y, hand.length)
    const i = nearest(near, far, FINGERTIP)?.i ?? under
    if (!plays.length) {
      const move = stuckMove(match)
      if (move === 'draw' ? i >= 0 || inside(BONE, x, y) : inside(TB_PASS, x, y)) act(table, move)
      return
    }
    const place = (play: Play) => rectDistance(x, y, ghost(match.chain, hand[play.i], play.side))
    const selected = plays.filter(play => play.i === sel)
    const aimed = nearest(selected, place, finger ? FINGERTIP : REACH)
    if (aimed) return act(table, aimed)

    const options = plays.filter(play => play.i === i)
    // Beside the tile or near others that fit, a finger raises it first.
    const sure = i === sel || (i === under && near.every(play => play.i === i))
    if (options.length === 1 && sure) return act(table, options[0])
    table.sel = options.length && i !== sel ? i : -1
    if (i >= 0) sfx(options.length ? 'blip' : 'hit')
  }

  leave()
  return {
    ...game.instance,
    update,
    // What the others do before the human is asked again may end the match.
    decided: () => ending.decided || (!!table && !table.match.result && !isHumanTurn(table)),
    draw() {
      if (table) {
        drawTable(env, ui, table)
        ending.draw()
      } else {
        drawBackground(ui, env.W, env.H)
        drawSetup(env, ui)
        game.drawSetup()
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
