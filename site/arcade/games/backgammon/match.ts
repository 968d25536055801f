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
  position: Position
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
  history: Turn[]
  /** Steps that follow the checker in the air. */
  queue: readonly Step[]
  flights: Flight[]
  /** `owner` −1: in the middle, for both. */
  cube: { value: number; owner: Player | -1 }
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
  position: initial(),
  cube: { value: 1, owner: -1 as const },
  phase: 'opening' as const,
  t: 0.7,
  dice: [],
  rem: [],
  owed: 0,
  forceDie: 0,
  legal: [],
  moves: [],
  history: [],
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
export function nextGame(match: Match) {
  if (!match.result || match.result.t <= READ_TIME || isDecided(match)) return
  Object.assign(match, freshGame())
  match.events.push({ kind: 'tumble' })
}

export const isDecided = ({ scores, rules }: Match) => Math.max(...scores) >= rules.len
/** Does the match go on by itself, until the human is asked or a game is won? */
export const isRunning = ({ t, flights }: Match) => t < Infinity || flights.length > 0
export const usesCube = ({ rules }: Match) => rules.cube === 1 && rules.len > 1
/** Is it on the human to move a checker, with none in the air? */
export const mayMove = (match: Match) => match.phase === 'move' && !match.flights.length
export const mayRoll = (match: Match) => match.phase === 'preroll' && match.turn === 0
export const mayFinish = (match: Match) => mayMove(match) && !match.legal.length
export const mayUndo = (match: Match) => mayMove(match) && match.history.length > 0

function go(match: Match, phase: Phase, t = Infinity) {
  match.phase = phase
  match.t = t
}

function say(match: Match, text: string, t: number) {
  match.toast = { text, t }
}

// The course of a match

export function advance(match: Match, dt: number, chance: Chance) {
  if (match.toast && (match.toast.t -= dt) <= 0) match.toast = undefined
  if (match.result) match.result.t += dt
  for (const flight of [...match.flights]) {
    flight.t += dt
    if (flight.t < flight.time) continue
    match.flights.splice(match.flights.indexOf(flight), 1)
    if (flight.step) land(match, flight.step)
  }
  if (match.flights.length) return
  match.t -= dt
  if (match.t <= 0) moveOn(match, chance)
}

function moveOn(match: Match, chance: Chance) {
  if (match.phase === 'opening') throwForStart(match, chance)
  else if (match.phase === 'thrown') {
    match.turn = match.dice[0] > match.dice[1] ? 0 : 1
    match.rem = match.dice
    play(match, chance)
  } else if (match.phase === 'preroll') {
    if (
      match.offerDone ||
      !canDouble(match, 1) ||
      !aiWantsDouble(winProb(toView(match.position, 1)), match.rules.diff)
    ) {
      match.offerDone = false
      return roll(match, chance)
    }
    match.offerDone = true
    go(match, 'offer')
    match.status = 'The CPU doubles — accept or decline?'
    match.events.push({ kind: 'offer' })
  } else if (match.phase === 'rolling') {
    match.events.push({ kind: 'dice' })
    play(match, chance)
  } else if (match.phase === 'aimove') launch(match)
  else endTurn(match)
}

function throwForStart(match: Match, { randInt }: Chance) {
  const a = randInt(1, 6)
  let b = a
  while (a === b) b = randInt(1, 6)
  match.dice = [a, b]
  go(match, 'thrown', 1.1)
  say(match, a > b ? `You go first (${a} vs ${b})` : `CPU goes first (${b} vs ${a})`, 1.1)
  match.events.push({ kind: 'dice' })
}

export function roll(match: Match, { randInt }: Chance) {
  const [a, b] = [randInt(1, 6), randInt(1, 6)]
  match.dice = [a, b]
  match.rem = a === b ? [a, a, a, a] : [a, b]
  go(match, 'rolling', TUMBLE)
  match.events.push({ kind: 'tumble' })
}

const moveText = ({ dice }: Match, times = '') => `Your turn — move ${times}(${dice.join(' · ')})`

/** The dice lie: the human may move, the computer decides. */
function play(match: Match, chance: Chance) {
  const view = toView(match.position, match.turn)
  if (match.turn === 1) {
    match.queue = aiChoose(view, match.rem, match.rules.diff, chance)
    match.moves = []
    if (match.queue.length) return go(match, 'aimove', match.phase === 'thrown' ? 0.6 : 0.35)
    say(match, 'CPU cannot move', 1.3)
    return go(match, 'nomove', 1.3)
  }
  const { maxLen, forceDie } = maxPlayable(view, match.rem)
  match.owed = maxLen
  match.forceDie = forceDie
  findLegal(match)
  if (maxLen) {
    match.status = moveText(match, match.rem.length === 4 ? 'four times ' : '')
    return go(match, 'move')
  }
  match.status = 'No legal moves — turn passes'
  say(match, 'No legal moves', 1.4)
  go(match, 'nomove', 1.4)
}

function findLegal(match: Match) {
  match.legal = legalSteps(toView(match.position, 0), match.rem, match.owed, match.forceDie)
}

/** Lifts the checker of the next step in the queue. */
function launch(match: Match) {
  const [step, ...queue] = match.queue
  const p = match.turn
  if (p === 0) {
    const { position, rem, owed, moves, earned } = match
    match.history.push({ position, rem, owed, moves, earned })
  }
  match.queue = queue
  match.flights.push({ p, from: realIdx(p, step.from), to: realIdx(p, step.to), t: 0, time: FLIGHT, step })
  match.events.push({ kind: 'lift' })
}

function land(match: Match, step: Step) {
  const p = match.turn
  const view = toView(match.position, p)
  const hit = applyStep(view, step.from, step.to)
  const move = { p, from: realIdx(p, step.from), to: realIdx(p, step.to), hit }
  match.position = fromView(view, p)
  match.rem = without(match.rem, step.die)
  match.owed--
  match.moves = [...match.moves, move]
  if (hit) {
    match.flights.push({ p: other(p), from: move.to, to: BAR, t: 0, time: HIT_FLIGHT })
    if (p === 0) match.earned += HIT_POINTS
  }
  match.events.push({ kind: 'landed', move })

  if (view.off === CHECKERS) return win(match, p, ...gameValue(match.position, p))
  if (p === 1) return match.queue.length ? go(match, 'aimove', 0.12) : go(match, 'aidone', 0.35)
  findLegal(match)
  if (match.queue.length) launch(match)
  else if (!match.legal.length) match.status = 'Tap Done to end your turn (or Undo)'
}

function endTurn(match: Match) {
  // What the computer played stays marked while the human is to move.
  if (match.turn === 0) match.moves = []
  match.turn = other(match.turn)
  match.dice = match.rem = match.legal = []
  match.history = []
  match.status = match.turn ? 'Thinking…' : 'Your turn — roll the dice'
  go(match, 'preroll', match.turn ? 0.55 : Infinity)
}

/** What a game won by bearing off is worth, the cube aside. */
export function gameValue({ pts, bar, off }: Position, w: Player): [number, string] {
  const l = other(w)
  if (off[l] > 0) return [1, 'Single game']
  const behind = toView({ pts, bar, off }, w)
    .pts.slice(0, 6)
    .some(n => n < 0)
  return bar[l] > 0 || behind ? [3, 'Backgammon!'] : [2, 'Gammon!']
}

function win(match: Match, w: Player, value: number, label: string) {
  const points = value * match.cube.value
  const result = { w, points, label, t: 0 }
  match.scores[w] += points
  if (w === 0) match.earned += 50 * (match.rules.diff + 1) * points
  match.legal = match.queue = []
  match.result = result
  match.status = `${w ? 'CPU wins' : 'You win'} the game (${points}) — tap to continue`
  go(match, 'over')
  match.events.push({ kind: 'won', result })
}

// What the human does

/** Every place that the checker at `src` can reach, with the shortest way there. */
export function targetsFrom(match: Match, src: number): Map<number, readonly Step[]> {
  const targets = new Map<number, readonly Step[]>()
  const walk = (view: View, rem: readonly number[], path: readonly Step[], at: number) => {
    for (const step of legalSteps(view, rem, match.owed - path.length, match.forceDie)) {
      if (step.from !== at) continue
      const way = [...path, step]
      if (way.length < (targets.get(step.to)?.length ?? Infinity)) targets.set(step.to, way)
      if (step.to === OFF) continue
      const next = { ...view, pts: [...view.pts] }
      applyStep(next, step.from, step.to)
      walk(next, without(rem, step.die), way, step.to)
    }
  }
  walk(toView(match.position, 0), match.rem, [], src)
  return targets
}

/** Plays the steps one after the other; each can be undone alone. */
export function movePath(match: Match, path: readonly Step[]) {
  if (!mayMove(match) || !path.length) return
  match.queue = path
  launch(match)
}

/** Takes back one step of this turn, with the points it brought. */
export function undo(match: Match) {
  if (!mayUndo(match)) return
  Object.assign(match, match.history.pop())
  findLegal(match)
  match.status = moveText(match)
  match.events.push({ kind: 'undone' })
}

/** Ends the human's turn, unless a step is still owed. */
export function done(match: Match) {
  if (mayFinish(match)) endTurn(match)
}

// The cube

export function canDouble(match: Match, p: Player): boolean {
  const { value, owner } = match.cube
  return usesCube(match) && !isDecided(match) && owner !== other(p) && value < 64
}

export function humanDoubles(match: Match, chance: Chance) {
  if (!mayRoll(match) || !canDouble(match, 0)) return
  match.events.push({ kind: 'cube' })
  if (!aiTakes(winProb(toView(match.position, 1)), match.rules.diff, chance)) {
    say(match, 'CPU declines!', 1.4)
    return win(match, 0, 1, 'Double declined')
  }
  match.cube = { value: 2 * match.cube.value, owner: 1 }
  say(match, `CPU accepts — cube ${match.cube.value}`, 1.4)
  match.events.push({ kind: 'taken' })
}

export function answerOffer(match: Match, accept: boolean) {
  if (match.phase !== 'offer') return
  if (!accept) return win(match, 1, 1, 'Double declined')
  match.cube = { value: 2 * match.cube.value, owner: 0 }
  say(match, `You accept — cube ${match.cube.value}`, 1.2)
  match.status = 'Thinking…'
  go(match, 'preroll', 0.5)
  match.events.push({ kind: 'cube' })
}
