import type { Helpers } from '../../../contract'
import { type Dir, LEFT } from '../../../kit/play/steer'
import { type Cell, type Maze, mazeOf, START } from './maze'
import type { Mover } from './movers'

const LIFE_STEP = 10000

export type Phase = 'ready' | 'play' | 'dying' | 'clear' | 'over'
export type Chance = Pick<Helpers, 'rand' | 'randInt'>

export type Muncher = Mover & {
  /** The turn wanted; kept until another is, so that an early one is taken at the first cell that allows it. */
  next: Dir
  /** The way it moved last. */
  face: Dir
  /** Phase of the jaws. */
  chomp: number
}

export type Robot = Mover & {
  /** Its row in ROBOTS. */
  i: number
  state: 'house' | 'leaving' | 'active' | 'eaten' | 'entering'
  frightened: boolean
  /** Index of its waypoint on the patrol round. */
  waypoint: number
  look: Dir
  /** Phase of the bobbing in the house. */
  bob: number
  /** Cells and headings passed since it was eaten; one of them again means that it runs in circles. */
  trail: Set<number>
  lost: boolean
}

/** Every name that ends in T is a time in seconds; most are what is left of it. */
export type Game = {
  level: number
  lives: number
  score: number
  nextLifeAt: number
  phase: Phase
  phaseT: number
  maze: Maze
  /** The maze's cells, blank where something was eaten. */
  grid: string[][]
  /** Pellets and cores: left, and eaten of this maze. */
  pellets: number
  eaten: number
  deaths: number
  bonus?: { t: number; kind: number }
  frost?: Cell & { t: number }
  /** The robots stand frozen. */
  frozenT: number
  /** Everything halts for a moment after a robot was eaten. */
  haltT: number
  frightT: number
  /** Robots eaten during this fright. */
  chain: number
  /** Pellets in a row. */
  streak: number
  streakT: number
  /** Seconds played since everyone was put on their start cell. */
  roundTime: number
  /** Place in the robots' schedule, and seconds spent there. */
  modeIdx: number
  modeT: number
  muncher: Muncher
  robots: Robot[]
  /** What happened since `step` was called. */
  events: Event[]
}

export type Event =
  | { kind: 'go' }
  | { kind: 'level' }
  | { kind: 'pellet'; at: Cell }
  | { kind: 'core'; at: Cell }
  | { kind: 'gem'; points: number }
  | { kind: 'frost'; at: Cell }
  | { kind: 'robot'; robot: Robot; points: number; chain: number }
  | { kind: 'all four' }
  | { kind: 'life' }
  | { kind: 'died' }
  /** The life is taken once the muncher has collapsed. */
  | { kind: 'lost' }
  | { kind: 'cleared'; points: number; flawless: boolean }
  | { kind: 'over' }

export function newState(): Game {
  return {
    level: 1,
    lives: 3,
    score: 0,
    nextLifeAt: LIFE_STEP,
    phase: 'ready',
    phaseT: 0,
    maze: mazeOf(1),
    grid: [],
    pellets: 0,
    eaten: 0,
    deaths: 0,
    frozenT: 0,
    haltT: 0,
    frightT: 0,
    chain: 0,
    streak: 0,
    streakT: 0,
    roundTime: 0,
    modeIdx: 0,
    modeT: 0,
    muncher: newMuncher(),
    robots: [],
    events: [],
  }
}

export function newMuncher(): Muncher {
  return { tx: START.x, ty: START.y, prog: 0, fx: START.x, fy: START.y, next: LEFT, face: LEFT, chomp: 0 }
}

export function enter(game: Game, phase: Phase) {
  game.phase = phase
  game.phaseT = 0
}

/** Adds points and gives one life at most: a second mark passed at once waits for the next points. */
export function award(game: Game, points: number) {
  game.score += points
  if (game.score < game.nextLifeAt) return
  game.lives++
  game.nextLifeAt += LIFE_STEP
  game.events.push({ kind: 'life' })
}
