/** What a match is made of, and what happens in it. */
import type { Env } from '../../../contract'
import { gauss } from '../../../kit/basics/random'
import { type Ball, heldBall, LENGTH, type Spot } from './court'
import { type Format, type Match, newMatch, type Outcome, type Side } from './score'

/** `swing`: seconds of the swing left; `cooldown`: until the next one; `run` moves the legs. */
export type Figure = Spot & { swing: number; cooldown: number; run: number }

export type Phase = 'menu' | 'serve' | 'serveFly' | 'fault' | 'play' | 'point' | 'over' | 'done'

export type Game = {
  phase: Phase
  fmt: Format
  /** Index of the opponent. */
  diff: number
  match: Match
  player: Figure
  rival: Figure
  ball: Ball
  serveNo: 1 | 2
  /** Seconds since the ball was tossed. */
  toss?: number
  /** Seconds left of the pause. */
  waitT: number
  /** Where the computer runs to meet the ball, and how long it still stands. */
  aiPlan?: Spot
  aiDelay: number
  /** Where the pointer calls the player. */
  goal?: Spot
  /** Strokes in this point. */
  rally: number
  /** What happened since the caller last emptied the list. */
  events: Event[]
  rand: Env['rand']
}

/** The keys held: the way to run, and the way to aim. */
export type Hold = { left: boolean; right: boolean; up: boolean; down: boolean }

export type Event =
  | { kind: 'set up' }
  | { kind: 'toss' }
  | { kind: 'toss again' }
  | { kind: 'stroke'; who: Side; serve: boolean; deep: boolean }
  | { kind: 'bounce' }
  | { kind: 'net' }
  | { kind: 'out' }
  | { kind: 'fault'; why: string }
  | { kind: 'point'; winner: Side; why: string; outcome: Outcome; points: number }
  | { kind: 'done'; winner: Side }

export const figure = (x: number, y: number): Figure => ({ x, y, swing: 0, cooldown: 0, run: 0 })

export function newGame(fmt: Format, diff: number, rand: Env['rand']): Game {
  return {
    phase: 'menu',
    fmt,
    diff,
    match: newMatch(fmt),
    player: figure(0, -1),
    rival: figure(0, LENGTH + 1),
    ball: heldBall(0, 0),
    serveNo: 1,
    waitT: 0,
    aiDelay: 0,
    rally: 0,
    events: [],
    rand,
  }
}

export const inRally = ({ phase }: Game) => phase === 'play' || phase === 'serveFly'

/** A draw from the standard normal distribution, from the game's own source of chance. */
export const normal = ({ rand }: Pick<Game, 'rand'>) => gauss(() => rand(0, 1))
