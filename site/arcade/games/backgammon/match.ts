/**
 * A match against the computer: games, turns, the cube and the points, driven by `advance` and by what the human does.
 * What should be heard or seen beyond the state is left in `events`.
 */
import type { Helpers } from '../../contract'
import { aiChoose, aiTakes, aiWantsDouble } from './computer'
import {
  applyStep,
  BAR,
  CHECKERS,
  fromView,
  initial,
  legalSteps,
  maxPlayable,
  OFF,
  other,
  type Player,
  type Position,
  realIdx,
  type Step,
  toView,
  type View,
  winProb,
  without,
} from './rules'

/** `len` is the match length in points, `cube` 1 when doubling is on. */
export type Settings = { diff: number; len: number; cube: number }
type Chance = Pick<Helpers, 'rand' | 'randInt'>

type Phase =
  /** Both throw one die, then see who starts. */
  | 'opening'
  | 'thrown'
  /** Double or roll; the computer's double waits for an answer; the dice tumble. */
  | 'preroll'
  | 'offer'
  | 'rolling'
  /** The human moves. */
  | 'move'
  | 'nomove'
  /** The computer moves, then lets the human look. */
  | 'aimove'
  | 'aidone'
  /** The game is decided. */
  | 'over'

/** A step that was played, by its places on the table. */
export type Move = { p: Player; from: number; to: number; hit: boolean }

/** A checker in the air, for `time` seconds. It lands with its step; a checker that was hit has none. */
export type Flight = { p: Player; from: number; to: number; t: number; time: number; step?: Step }

/** The end of a game; `t` counts the seconds since. */
export type Result = { w: Player; points: number; label: string; t: number }

export type Event =
  | { kind: 'tumble' | 'dice' | 'lift' | 'offer' | 'cube' | 'taken' | 'undone' }
  | { kind: 'landed'; move: Move }
  | { kind: 'won'; result: Result }

/** What undo brings back. */
type Turn = {
  S: Position
  /** The dice still to play, and how many of them must be played. */
  rem: readonly number[]
  owed: number
  /** The last steps of both players, for the marks on the board. */
  moves: readonly Move[]
  /** All that the human has earned in this match. */
  earned: number
}

export type Match = Turn & {
  rules: Readonly<Settings>
  /** Points of the human and of the computer. */
  scores: [number, number]
  turn: Player
  phase: Phase
  /** Seconds until the phase ends by itself. */
  t: number
  dice: readonly number[]
  forceDie: number
  /** The single steps that the human may take now. */
  legal: readonly Step[]
  undo: Turn[]
  /** Steps that follow the checker in the air. */
  queue: readonly Step[]
  flights: Flight[]
  /** `owner` −1: in the middle, for both. */
  cube: { v: number; owner: Player | -1 }
  /** The computer has doubled and doesn't think about it again before it rolls. */
  offerDone: boolean
  result?: Result
  status: string
  toast?: { text: string; t: number }
  events: Event[]
}

const HIT_POINTS = 5
const FLIGHT = 0.32
const HIT_FLIGHT = 0.3
const TUMBLE = 0.6
/** Seconds that the result of a game stays up before a tap may clear it. */
const READ_TIME = 0.6

const freshGame = () => ({
  S: initial(),
  cube: { v: 1, owner: -1 as const },
  phase: 'opening' as const,
  t: 0.7,
  dice: [],
  rem: [],
  owed: 0,
  forceDie: 0,
  legal: [],
  moves: [],
  undo: [],
  queue: [],
  flights: [],
  result: undefined,
  status: 'Opening roll…',
})

export const newMatch = (rules: Settings): Match => ({
  ...freshGame(),
  rules: { ...rules },
  scores: [0, 0],
  turn: 0,
  earned: 0,
  offerDone: false,
  events: [{ kind: 'tumble' }],
})

/** The next game of the match, once the result of the last one could be read. */
export function nextGame(m: Match) {
  if (!m.result || m.result.t <= READ_TIME || isDecided(m)) return
  Object.assign(m, freshGame())
  m.events.push({ kind: 'tumble' })
}

export const isDecided = ({ scores, rules }: Match) => Math.max(...scores) >= rules.len
export const usesCube = ({ rules }: Match) => rules.cube === 1 && rules.len > 1
/** Is it on the human to move a checker, with none in the air? */
export const mayMove = (m: Match) => m.phase === 'move' && !m.flights.length
export const mayRoll = (m: Match) => m.phase === 'preroll' && m.turn === 0
export const mayFinish = (m: Match) => mayMove(m) && !m.legal.length
export const mayUndo = (m: Match) => mayMove(m) && m.undo.length > 0

function go(m: Match, phase: Phase, t = Infinity) {
  m.phase = phase
  m.t = t
}

function say(m: Match, text: string, t: number) {
  m.toast = { text, t }
}

// The course of a match

export function advance(m: Match, dt: number, chance: Chance) {
  if (m.toast && (m.toast.t -= dt) <= 0) m.toast = undefined
  if (m.result) m.result.t += dt
  for (const flight of [...m.flights]) {
    flight.t += dt
    if (flight.t < flight.time) continue
    m.flights.splice(m.flights.indexOf(flight), 1)
    if (flight.step) land(m, flight.step)
  }
  if (m.flights.length) return
  m.t -= dt
  if (m.t <= 0) moveOn(m, chance)
}

function moveOn(m: Match, chance: Chance) {
  if (m.phase === 'opening') throwForStart(m, chance)
  else if (m.phase === 'thrown') {
    m.turn = m.dice[0] > m.dice[1] ? 0 : 1
    m.rem = m.dice
    play(m, chance)
  } else if (m.phase === 'preroll') {
    if (m.offerDone || !canDouble(m, 1) || !aiWantsDouble(winProb(toView(m.S, 1)), m.rules.diff)) {
      m.offerDone = false
      return roll(m, chance)
    }
    m.offerDone = true
    go(m, 'offer')
    m.status = 'The CPU doubles — accept or decline?'
    m.events.push({ kind: 'offer' })
  } else if (m.phase === 'rolling') {
    m.events.push({ kind: 'dice' })
    play(m, chance)
  } else if (m.phase === 'aimove') launch(m)
  else endTurn(m)
}

function throwForStart(m: Match, { randInt }: Chance) {
  const a = randInt(1, 6)
  let b = a
  while (a === b) b = randInt(1, 6)
  m.dice = [a, b]
  go(m, 'thrown', 1.1)
  say(m, a > b ? `You go first (${a} vs ${b})` : `CPU goes first (${b} vs ${a})`, 1.1)
  m.events.push({ kind: 'dice' })
}

export function roll(m: Match, { randInt }: Chance) {
  const [a, b] = [randInt(1, 6), randInt(1, 6)]
  m.dice = [a, b]
  m.rem = a === b ? [a, a, a, a] : [a, b]
  go(m, 'rolling', TUMBLE)
  m.events.push({ kind: 'tumble' })
}

const moveText = ({ dice }: Match, times = '') => `Your turn — move ${times}(${dice.join(' · ')})`

/** The dice lie: the human may move, the computer decides. */
function play(m: Match, chance: Chance) {
  const view = toView(m.S, m.turn)
  if (m.turn === 1) {
    m.queue = aiChoose(view, m.rem, m.rules.diff, chance)
    m.moves = []
    if (m.queue.length) return go(m, 'aimove', m.phase === 'thrown' ? 0.6 : 0.35)
    say(m, 'CPU cannot move', 1.3)
    return go(m, 'nomove', 1.3)
  }
  const { maxLen, forceDie } = maxPlayable(view, m.rem)
  m.owed = maxLen
  m.forceDie = forceDie
  findLegal(m)
  if (maxLen) {
    m.status = moveText(m, m.rem.length === 4 ? 'four times ' : '')
    return go(m, 'move')
  }
  m.status = 'No legal moves — turn passes'
  say(m, 'No legal moves', 1.4)
  go(m, 'nomove', 1.4)
}

function findLegal(m: Match) {
  m.legal = legalSteps(toView(m.S, 0), m.rem, m.owed, m.forceDie)
}

/** Lifts the checker of the next step in the queue. */
function launch(m: Match) {
  const [step, ...queue] = m.queue
  const p = m.turn
  if (p === 0) {
    const { S, rem, owed, moves, earned } = m
    m.undo.push({ S, rem, owed, moves, earned })
  }
  m.queue = queue
  m.flights.push({ p, from: realIdx(p, step.from), to: realIdx(p, step.to), t: 0, time: FLIGHT, step })
  m.events.push({ kind: 'lift' })
}

function land(m: Match, step: Step) {
  const p = m.turn
  const view = toView(m.S, p)
  const hit = applyStep(view, step.from, step.to)
  const move = { p, from: realIdx(p, step.from), to: realIdx(p, step.to), hit }
  m.S = fromView(view, p)
  m.rem = without(m.rem, step.d)
  m.owed--
  m.moves = [...m.moves, move]
  if (hit) {
    m.flights.push({ p: other(p), from: move.to, to: BAR, t: 0, time: HIT_FLIGHT })
    if (p === 0) m.earned += HIT_POINTS
  }
  m.events.push({ kind: 'landed', move })

  if (view.off === CHECKERS) return win(m, p, ...gameValue(m.S, p))
  if (p === 1) return m.queue.length ? go(m, 'aimove', 0.12) : go(m, 'aidone', 0.35)
  findLegal(m)
  if (m.queue.length) launch(m)
  else if (!m.legal.length) m.status = 'Tap Done to end your turn (or Undo)'
}

function endTurn(m: Match) {
  // What the computer played stays marked while the human is to move.
  if (m.turn === 0) m.moves = []
  m.turn = other(m.turn)
  m.dice = m.rem = m.legal = []
  m.undo = []
  m.status = m.turn ? 'Thinking…' : 'Your turn — roll the dice'
  go(m, 'preroll', m.turn ? 0.55 : Infinity)
}

/** What a game won by bearing off is worth, the cube aside. */
export function gameValue({ pts, bar, off }: Position, w: Player): [number, string] {
  const l = other(w)
  if (off[l] > 0) return [1, 'Single game']
  const behind = toView({ pts, bar, off }, w)
    .v.slice(0, 6)
    .some(n => n < 0)
  return bar[l] > 0 || behind ? [3, 'Backgammon!'] : [2, 'Gammon!']
}

function win(m: Match, w: Player, value: number, label: string) {
  const points = value * m.cube.v
  const result = { w, points, label, t: 0 }
  m.scores[w] += points
  if (w === 0) m.earned += 50 * (m.rules.diff + 1) * points
  m.legal = m.queue = []
  m.result = result
  m.status = `${w ? 'CPU wins' : 'You win'} the game (${points}) — tap to continue`
  go(m, 'over')
  m.events.push({ kind: 'won', result })
}

// What the human does

/** Every place that the checker at `src` can reach, with the shortest way there. */
export function targetsFrom(m: Match, src: number): Map<number, readonly Step[]> {
  const targets = new Map<number, readonly Step[]>()
  const walk = (V: View, rem: readonly number[], path: readonly Step[], at: number) => {
    for (const step of legalSteps(V, rem, m.owed - path.length, m.forceDie)) {
      if (step.from !== at) continue
      const way = [...path, step]
      if (way.length < (targets.get(step.to)?.length ?? Infinity)) targets.set(step.to, way)
      if (step.to === OFF) continue
      const next = { ...V, v: [...V.v] }
      applyStep(next, step.from, step.to)
      walk(next, without(rem, step.d), way, step.to)
    }
  }
  walk(toView(m.S, 0), m.rem, [], src)
  return targets
}

/** Plays the steps one after the other; each can be undone alone. */
export function movePath(m: Match, path: readonly Step[]) {
  if (!mayMove(m) || !path.length) return
  m.queue = path
  launch(m)
}

/** Takes back one step of this turn, with the points it brought. */
export function undo(m: Match) {
  if (!mayUndo(m)) return
  Object.assign(m, m.undo.pop())
  findLegal(m)
  m.status = moveText(m)
  m.events.push({ kind: 'undone' })
}

/** Ends the human's turn, unless a step is still owed. */
export function done(m: Match) {
  if (mayFinish(m)) endTurn(m)
}

// The cube

export function canDouble(m: Match, p: Player): boolean {
  const { v, owner } = m.cube
  return usesCube(m) && !isDecided(m) && owner !== other(p) && v < 64
}

export function humanDoubles(m: Match, chance: Chance) {
  if (!mayRoll(m) || !canDouble(m, 0)) return
  m.events.push({ kind: 'cube' })
  if (!aiTakes(winProb(toView(m.S, 1)), m.rules.diff, chance)) {
    say(m, 'CPU declines!', 1.4)
    return win(m, 0, 1, 'Double declined')
  }
  m.cube = { v: 2 * m.cube.v, owner: 1 }
  say(m, `CPU accepts — cube ${m.cube.v}`, 1.4)
  m.events.push({ kind: 'taken' })
}

export function answerOffer(m: Match, accept: boolean) {
  if (m.phase !== 'offer') return
  if (!accept) return win(m, 1, 1, 'Double declined')
  m.cube = { v: 2 * m.cube.v, owner: 0 }
  say(m, `You accept — cube ${m.cube.v}`, 1.2)
  m.status = 'Thinking…'
  go(m, 'preroll', 0.5)
  m.events.push({ kind: 'cube' })
}
