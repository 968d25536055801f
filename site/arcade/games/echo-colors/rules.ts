import type { Helpers } from '../../contract'

export type Mode = {
  id: string
  name: string
  about: string
  hearts: number
  /** For each pad of a completed round. */
  points: number
  /** The answer runs backwards; there is little time for each press; a round brings two more pads. */
  reverse?: true
  turbo?: true
  double?: true
}
export const MODES: Mode[] = [
  { id: 'classic', name: 'Classic', about: "One mistake and it's over.", hearts: 1, points: 10 },
  { id: 'relaxed', name: 'Relaxed', about: '3 hearts — a miss replays the round.', hearts: 3, points: 10 },
  { id: 'reverse', name: 'Reverse', about: 'Echo the sequence backwards!', hearts: 1, points: 20, reverse: true },
  { id: 'turbo', name: 'Turbo', about: 'Faster playback, 2.5s per press.', hearts: 1, points: 20, turbo: true },
  { id: 'double', name: 'Double Up', about: 'Two new pads join every round.', hearts: 1, points: 20, double: true },
]
/** The length of sequence that wins. */
export const GOAL = 30
/** Seconds for a press in Turbo. */
export const PRESS_TIME = 2.5
/** Seconds of darkness between two pads of the playback. */
const GAP = 0.12
/** Seconds a pad below which a round counts as quick; a row of them multiplies its bonus up to this often. */
const QUICK = 0.55
export const MOST_QUICK = 5

/** A pause, the playback, the answer; then a miss, the end of a lost or of a won game, and what comes after it. */
export type Phase = 'wait' | 'show' | 'input' | 'oops' | 'dead' | 'won' | 'over'

export type Game = {
  mode: Mode
  /** Pads 0 to 3. */
  sequence: number[]
  phase: Phase
  /** Seconds left of the phase, or of the pad that plays. */
  timer: number
  /** Pads played or answered in this round. */
  step: number
  lives: number
  msg: string
  /** Seconds since the answer began, and those left for the next press. */
  roundT: number
  inputT: number
  /** Quick rounds in a row. */
  quick: number
  /** After a miss the pad that was right and the one that was pressed, else −1. */
  rightPad: number
  wrongPad: number
}

export type Round = { length: number; points: number; quickPoints: number; lengthPoints: number }
export type Event =
  | { kind: 'play'; pad: number; seconds: number }
  | { kind: 'right' | 'wrong'; pad: number }
  | ({ kind: 'round' } & Round)
  | { kind: 'next' | 'late' | 'lost' | 'won' }

export const newGame = (mode: Mode): Game => ({
  mode,
  sequence: [],
  phase: 'wait',
  timer: 0.9,
  step: 0,
  lives: mode.hearts,
  msg: 'Get ready…',
  roundT: 0,
  inputT: 0,
  quick: 0,
  rightPad: -1,
  wrongPad: -1,
})

function enter(game: Game, phase: Phase, timer: number, msg: string) {
  Object.assign(game, { phase, timer, msg })
}

/** Seconds for which a pad of the playback is lit. */
export function speed({ mode, sequence }: Game): number {
  return mode.turbo ? Math.max(0.14, 0.36 - 0.014 * sequence.length) : Math.max(0.22, 0.55 - 0.016 * sequence.length)
}

/** The pad to press next. */
export const expected = ({ mode, sequence, step }: Game) => sequence[mode.reverse ? sequence.length - 1 - step : step]

export function step(game: Game, dt: number, { randInt }: Pick<Helpers, 'randInt'>): Event[] {
  if (game.phase === 'input') return answerTime(game, dt)
  game.timer -= dt
  if (game.timer > 0) return []
  const { phase, mode, sequence } = game
  if (phase === 'wait') {
    const more = mode.double && sequence.length ? 2 : 1
    for (let i = 0; i < more; i++) sequence.push(randInt(0, 3))
    game.step = 0
    enter(game, 'show', 0.55, 'Watch…')
    return [{ kind: 'next' }]
  }
  if (phase === 'oops') {
    game.rightPad = game.wrongPad = -1
    game.step = 0
    enter(game, 'show', 0.9, 'Watch again…')
  } else if (phase === 'show') return playNext(game)
  else if (phase !== 'over') {
    game.phase = 'over'
    return [{ kind: phase === 'won' ? 'won' : 'lost' }]
  }
  return []
}

function answerTime(game: Game, dt: number): Event[] {
  game.roundT += dt
  if (!game.mode.turbo) return []
  game.inputT -= dt
  if (game.inputT > 0) return []
  enter(game, 'dead', 1, 'Too slow!')
  return [{ kind: 'late' }]
}

function playNext(game: Game): Event[] {
  const { sequence, mode } = game
  if (game.step < sequence.length) {
    const seconds = speed(game)
    // Added to what the frame ran over: the rhythm is even at any frame rate.
    game.timer += seconds + GAP
    return [{ kind: 'play', pad: sequence[game.step++], seconds }]
  }
  enter(game, 'input', 0, mode.reverse ? 'Backwards!' : 'Your turn')
  Object.assign(game, { step: 0, roundT: 0, inputT: PRESS_TIME })
  return []
}

export function press(game: Game, pad: number): Event[] {
  if (game.phase !== 'input' || pad < 0) return []
  if (pad !== expected(game)) {
    game.wrongPad = pad
    game.rightPad = expected(game)
    game.lives--
    if (game.lives) enter(game, 'oops', 1.3, `Miss! ${game.lives} ♥ left`)
    else enter(game, 'dead', 1.6, 'It was the glowing pad')
    return [{ kind: 'wrong', pad }]
  }
  game.step++
  game.inputT = PRESS_TIME
  const events: Event[] = [{ kind: 'right', pad }]
  return game.step < game.sequence.length ? events : [...events, { kind: 'round', ...complete(game) }]
}

function complete(game: Game): Round {
  const { length } = game.sequence
  const isQuick = length >= 3 && game.roundT / length < QUICK
  game.quick = isQuick ? game.quick + 1 : 0
  if (length >= GOAL) enter(game, 'won', 1, 'Perfect memory!')
  else enter(game, 'wait', 0.9, 'Nice!')
  return {
    length,
    points: game.mode.points * length,
    quickPoints: 3 * length * Math.min(game.quick, MOST_QUICK),
    lengthPoints: length % 5 ? 0 : 20 * length,
  }
}
