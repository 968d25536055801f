import type { Env, GameInstance } from '../../contract'
import { inside } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { FINGERTIP } from '../../kit/play/touches'
import { GOLD, RED } from '../../kit/table/colors'
import { makeSetupGame, type SetupTable } from '../../kit/table/setup-game'
import { NORMAL_NAMES } from '../../kit/table/strengths'
import { aiPick } from './computer'
import {
  ARM_COL,
  ARM_NAME,
  DONE,
  drawBoard,
  drawRace,
  drawSetup,
  drawSide,
  type Flight,
  HOP_TIME,
  holeAt,
  holeUnder,
  NEW,
  NOTE_TIME,
  type Target,
  TRAIL_TIME,
  UNDO,
  type View,
} from './draw'
import {
  ARM_CELLS,
  apply,
  CELLS,
  closest,
  filled,
  genMoves,
  hopsFrom,
  hopsOf,
  isHop,
  newRace,
  type Path,
  type Race,
  type Result,
  SEATS,
  stepsFrom,
  stopOK,
  TURN_LIMIT,
  target,
} from './rules'

/** Seconds that a rival thinks, and from the last move to the end of the round. */
const PAUSE = 0.35
const END = 2.3
const UNDOS = 30
const GREETING = 'Choose rivals and difficulty, then Start'

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const table: SetupTable<{ opp: number; diff: number }> = makeSetupGame(env, {
    defaults: { opp: 1, diff: 1 },
    choices: [
      { key: 'opp', at: { x: 320, y: 214, w: 300, h: 40 }, names: ['1', '2', '3', '4', '5'], values: [1, 2, 3, 4, 5] },
      { key: 'diff', at: { x: 320, y: 268, w: 300, h: 40 }, names: NORMAL_NAMES },
    ],
    start: { x: 310, y: 410, w: 180, h: 54 },
    startLabel: () => '▶ Start',
    setupKey: ({ opp, diff }) => `n${opp + 1}d${diff}`,
    record: ({ opp }, { w, l }) =>
      `${opp + 1}-player game · record ${plural(w, 'win')} · ${plural(l, 'loss', 'losses')}`,
    recordAt: { x: 400, y: 344, size: 15, col: GOLD },

    playing: () => phase !== 'menu',
    begin() {
      race = newRace(cfg.opp + 1)
      phase = 'play'
      history = []
      anim = trail = note = undefined
      passRun = 0
      beginTurn(0)
    },
    newAt: NEW,
    leave() {
      phase = 'menu'
      deselect()
      env.setStatus(GREETING)
    },
    tap(x, y, { pointerType }) {
      if (inside(UNDO, x, y)) undo()
      else if (inside(DONE, x, y)) endMove()
      else if (myTurn()) {
        tapHole(pointerType === 'touch' ? holeUnder(x, y, answering(), FINGERTIP) : holeUnder(x, y))
      }
    },
    key(code, e) {
      if (code === 'KeyU' || code === 'Backspace') undo()
      else if (e.repeat) return
      else if (code === 'Enter' || code === 'Space') endMove()
      else if (code === 'Escape' && sel >= 0) {
        // Else the page would leave the game.
        e.preventDefault?.()
        if (!chain) deselect()
      }
    },
  })
  const { ui, cfg, ending } = table

  let phase: 'menu' | 'play' | 'end' = 'menu'
  let race: Race = newRace(2)
  let turn = 0
  let passRun = 0
  /** Before each of the human's moves. */
  let history: { race: Race; score: number }[] = []
  let sel = -1
  let targets: Target[] = []
  /** The human's move so far. */
  let chain: Path | undefined
  let anim: (Flight & { done(): void }) | undefined
  let trail: View['trail']
  let note: { text: string; t: number } | undefined
  let aiT = 0
  let clock = 0

  const myTurn = () => phase === 'play' && !anim && turn === 0
  const canUndo = () => myTurn() && history.length > 0
  const canEnd = () => myTurn() && !!chain && stopOK(race, 0, chain[0], chain.at(-1)!)
  const nameOf = (p: number) => ARM_NAME[race.seats[p]]

  function status() {
    if (phase !== 'play') return
    if (turn) env.setStatus(`${nameOf(turn)} is thinking…`)
    else env.setStatus(chain ? 'Keep hopping, or End Turn' : 'Your turn — move a red marble')
  }

  function say(text: string) {
    note = { text, t: 0 }
  }

  function deselect() {
    sel = -1
    targets = []
    chain = undefined
  }

  // Turns

  function beginTurn(p: number) {
    turn = p
    deselect()
    if (genMoves(race, p).length) {
      passRun = 0
      aiT = PAUSE
      status()
    } else if (++passRun > race.seats.length) finish({ how: 'stuck' })
    else {
      say(`${p ? nameOf(p) : 'You'} cannot move — pass`)
      endTurn()
    }
  }

  function endTurn() {
    if (filled(race, turn)) return finish({ how: 'filled', winner: turn })
    race = { ...race, moveCount: race.moveCount + 1 }
    if (race.moveCount >= TURN_LIMIT * race.seats.length) finish(closest(race))
    else beginTurn((turn + 1) % race.seats.length)
  }

  /** Positions are never changed in place: undo keeps them. */
  function put(hole: number, owner: number) {
    race = { ...race, board: race.board.map((now, i) => (i === hole ? owner : now)) }
  }

  /** Lifts the marble off the board and plays it along the path; `done` puts it down. */
  function animate(p: number, path: Path, done: () => void) {
    put(path[0], -1)
    anim = { p, path, k: 1, t: 0, done }
  }

  function commit(p: number, path: Path) {
    const from = path[0]
    const to = path.at(-1)!
    const { x, y } = holeAt(to)
    const hops = hopsOf(path)
    const goal = target(race, p)
    race = apply(race, p, { from, to })
    deselect()
    trail = { p, path, t: 0 }
    if (hops >= 3) {
      fx.burst(x, y, [ARM_COL[race.seats[p]][0], '#fff', GOLD], 10 + 4 * hops)
      fx.text(x, y - 22, `${hops}-hop chain!`, GOLD)
      sfx('score')
      if (p === 0) env.addScore(5 * hops)
    }
    if (p === 0 && CELLS[to].arm === goal && CELLS[from].arm !== goal) {
      env.addScore(10)
      fx.burst(x, y, ['#ff9ecb', '#ffd3e6'], 8, 120)
    }
    endTurn()
  }

  function rivalMoves() {
    const rival = turn
    const move = aiPick(race, rival, cfg.diff, env)
    if (move) animate(rival, move.path, () => commit(rival, move.path))
  }

  function finish(result: Result) {
    const { how, winner } = result
    const { opp, diff } = cfg
    const rounds = Math.floor(race.moveCount / race.seats.length)
    phase = 'end'
    if (winner === 0) {
      const home = how === 'filled'
      for (const i of ARM_CELLS[target(race, 0)]) fx.burst(holeAt(i).x, holeAt(i).y, [GOLD, '#fff', '#ff8a80'], 6)
      const sub = home ? `All marbles home in ${rounds + 1} turns` : 'Closest to home at the turn limit'
      const points = (200 + 2 * Math.max(0, TURN_LIMIT - rounds)) * opp * (diff + 1)
      table.finish('win', { sub, text: home ? 'Your star point is filled!' : 'Closest to home!', points }, END)
    } else table.finish('loss', lossWords(result), END)
  }

  function lossWords({ how, winner, rival }: Result) {
    if (how === 'stuck')
      return { title: 'No way out', sub: 'Nobody can move any more', col: RED, text: 'Nobody can move' }
    if (winner === undefined) {
      const sub = `Turn limit — ${nameOf(rival!)} was as close as you`
      return { title: 'Not close enough', sub, col: RED, text: `${nameOf(rival!)} was as close as you` }
    }
    const name = nameOf(winner)
    const sub = how === 'filled' ? `${name} filled its point first` : `Turn limit — ${name} was closest`
    return { title: `${name} wins`, sub, col: ARM_COL[race.seats[winner]][1], text: `${name} got home first` }
  }

  // The human's move

  const offer = (from: number, cells: readonly number[], hop: boolean): Target[] =>
    cells.map(cell => ({ cell, hop, rests: stopOK(race, 0, from, cell) }))

  function select(hole: number) {
    const { board } = race
    targets = [...offer(hole, stepsFrom(race, 0, hole), false), ...offer(hole, hopsFrom(board, hole, [hole]), true)]
    sel = targets.length ? hole : -1
    sfx(targets.length ? 'blip' : 'hit')
  }

  /** One step or hop. The marble stands on the board between two hops. */
  function moveTo(cell: number) {
    if (!chain) {
      history = [...history, { race, score: env.getScore() }].slice(-UNDOS)
      chain = [sel]
    }
    const leg = [chain.at(-1)!, cell]
    chain = [...chain, cell]
    sel = -1
    targets = []
    animate(0, leg, () => land(leg))
  }

  function land(leg: Path) {
    const path = chain!
    const at = leg[1]
    if (!isHop(leg)) return commit(0, path)
    put(at, 0)
    sel = at
    sfx('jump')
    targets = offer(path[0], hopsFrom(race.board, at, path), true)
    status()
    if (targets.length) return
    if (canEnd()) endMove()
    else say("Can't stop there — Undo")
  }

  function endMove() {
    if (canEnd()) commit(0, chain!)
  }

  /** Takes back the move begun, or else the last one with the rivals' turns after it, and what they earned. */
  function undo() {
    if (!canUndo()) return
    const back = history.pop()!
    race = back.race
    env.setScore(back.score)
    trail = note = undefined
    deselect()
    sfx('blip')
    status()
  }

  function update(dt: number) {
    clock += dt
    if (note && (note.t += dt) >= NOTE_TIME) note = undefined
    if (trail && (trail.t += dt) >= TRAIL_TIME) trail = undefined
    if (ending.step(dt) || phase !== 'play') return
    if (anim) fly(anim, dt)
    else if (turn && (aiT -= dt) <= 0) rivalMoves()
  }

  function fly(flight: NonNullable<typeof anim>, dt: number) {
    flight.t += dt
    if (flight.t < HOP_TIME) return
    flight.t -= HOP_TIME
    flight.k++
    sfx('blip')
    if (flight.k < flight.path.length) return
    anim = undefined
    flight.done()
  }

  // Input

  /** The holes that mean something now: a finger gets the nearest of them. */
  function answering(): number[] {
    const goals = targets.map(({ cell }) => cell)
    if (chain) return canEnd() ? [...goals, sel] : goals
    const { board } = race
    const moves = (i: number) => stepsFrom(race, 0, i).length + hopsFrom(board, i, [i]).length > 0
    return [...goals, ...board.flatMap((p, i) => (p === 0 && moves(i) ? [i] : []))]
  }

  function tapHole(hole: number) {
    if (targets.some(({ cell }) => cell === hole)) moveTo(hole)
    else if (chain) {
      if (hole === sel) endMove()
    } else if (race.board[hole] === 0 && hole !== sel) select(hole)
    else deselect()
  }

  function draw() {
    const seats = phase === 'menu' ? SEATS[cfg.opp + 1] : race.seats
    drawBoard(env, ui, seats)
    if (phase === 'menu') {
      drawSetup(env, ui)
      table.drawSetup()
      return
    }
    const view: View = {
      race,
      turn: phase === 'play' ? turn : undefined,
      sel,
      targets,
      chain,
      free: myTurn() && sel < 0,
      anim,
      trail,
      clock,
    }
    drawRace(env, view)
    drawSide(env, ui, view, { diff: cfg.diff, mayEnd: canEnd(), canUndo: canUndo(), note })
    ending.draw()
  }

  env.setStatus(GREETING)
  return {
    ...table.instance,
    update,
    draw,
    // The move under way may be the last one, and so may the rivals' answers.
    decided: () => phase !== 'menu' && !myTurn(),
  }
}

Arcade.register({
  id: 'star-checkers',
  title: 'Star Checkers',
  category: 'Board & Card',
  icon: '✡️',
  color: '#8e44ad',
  description:
    'Chinese-checkers style race across a six-pointed star. Step or chain-hop your ten marbles into the opposite point before 1–5 computer rivals.',
  controls:
    'Tap a marble, then a glowing hole. After a hop you may keep hopping; tap the marble again or End Turn to stop. Undo takes back your last turn.',
  startScreen: false,
  create,
})
