import type { Body, Point } from './body'
import type { Rand } from './builder'
import { newWorld, type World } from './engine'
import { LEVELS } from './levels'
import type { Mat } from './materials'
import type { Show } from './particles'
import { type Progress, sum } from './progress'
import { type Power, PUFFS, type PuffType } from './puffs'

export type Mode = 'menu' | 'intro' | 'aim' | 'fly' | 'clear' | 'result' | 'fail'

/** What the page makes heard, seen and saved; in the order in which it happened. */
export type Event =
  | { kind: 'started' | 'fired' | 'poofed' | 'exploded' | 'spare' | 'cleared' | 'failed' }
  | { kind: 'power'; power: Power }
  | { kind: 'struck'; imp: number }
  | { kind: 'broken'; mat: Mat }
  | { kind: 'popped'; last: boolean }
  | { kind: 'star'; index: number }
  | { kind: 'finished'; text: string }

/** `x` is the world's at the screen's left edge; `y`, never above 0, the world's at the screen height GSY. */
export type Camera = Point

export type Aim = {
  /** A finger or the mouse pulls, and so far. */
  aiming: boolean
  pull: Point
  /** Where on the screen a pull away from the puff began; null when the puff itself is held. */
  from: Point | null
  /** The keyboard aim is shown. */
  kbAim: boolean
  /** Of the keyboard: degrees above the horizontal, and the share of the longest pull. */
  aimA: number
  aimP: number
}

export type Game = Show & {
  mode: Mode
  prog: Progress
  /** Makes a change of `prog` last. */
  keep(change: () => void): void
  perks: { readonly unlockAll: boolean }
  events: Event[]
  /** Played with fingers: the buttons are larger and apart. */
  touched: boolean
  /** Seconds since the game was made; all idle movement follows it. */
  time: number
  /** The selected level of the menu. */
  menuSel: number
  aim: Aim
  /** The view of the fort is on. */
  look: boolean
  /** The camera, and the place that it moves to. */
  cam: Camera
  camT: Point

  level: number
  levelW: number
  world: World
  /** Seconds of physics not yet stepped. */
  acc: number
  /** Scores for all blobs popped, two stars and three stars. */
  thresholds: number[]
  levelScore: number
  /** Puffs that wait beside the sling, and the one in it. */
  queue: PuffType[]
  loaded: PuffType | null
  /** TNT that goes off at the end of the step. */
  explQ: Point[]
  /** Dots of the current flight and of the one before. */
  trail: Point[]
  oldTrail: Point[]

  /** Seconds: in the intro, since loading, since the shot, of calm after the last puff, since the last dot. */
  introT: number
  loadT: number
  flyT: number
  calmT: number
  trailT: number
  /** Seconds: since the clear, to the next spare puff's bonus, of slow motion left, since the card opened. */
  clearT: number
  bonusT: number
  slowT: number
  cardT: number
  cardStars: number
  /** Stars that have popped up on the card so far. */
  cardShown: number
  newBest: boolean
}

const newAim = (): Aim => ({
  aiming: false,
  pull: { x: 0, y: 0 },
  from: null,
  kbAim: false,
  aimA: 35,
  aimP: 0.85,
})

/** `rand` is for decoration alone: the same shots always end alike. */
export function newGame(
  prog: Progress,
  perks: Game['perks'],
  rand: Rand,
  keep: Game['keep'] = change => change(),
): Game {
  return {
    mode: 'menu',
    prog,
    keep,
    perks,
    rand,
    events: [],
    touched: false,
    parts: [],
    pops: [],
    time: 0,
    menuSel: prog.unlocked - 1,
    aim: newAim(),
    look: false,
    cam: { x: 0, y: 0 },
    camT: { x: 0, y: 0 },
    level: 0,
    levelW: 1500,
    world: newWorld(),
    acc: 0,
    thresholds: [0, 0, 0],
    levelScore: 0,
    queue: [],
    loaded: null,
    explQ: [],
    trail: [],
    oldTrail: [],
    introT: 0,
    loadT: 0,
    flyT: 0,
    calmT: 0,
    trailT: 0,
    clearT: 0,
    bonusT: 0,
    slowT: 0,
    cardT: 0,
    cardStars: 0,
    cardShown: 0,
    newBest: false,
  }
}

export const isUnlocked = ({ prog, perks }: Game, i: number) => i < prog.unlocked || perks.unlockAll

export function blobsLeft({ world }: Game): number {
  let count = 0
  for (const b of world.bodies) if (b.blob && !b.dead) count++
  return count
}

/** The fired puff, not one that split off. */
export const mainPuff = ({ world }: Game): Body | undefined => world.bodies.find(b => b.puff?.main && !b.dead)

/** Can this puff still use its power? All but the bomb lose it at their first impact. */
export function hasPower({ puff }: Body, ability?: Power): boolean {
  return !!ability && !puff!.used && (!puff!.hit || ability === 'boom')
}

/** Can the player no longer change how the flight ends? */
export function isSettled(game: Game): boolean {
  const puff = mainPuff(game)
  return game.mode === 'fly' && !(puff && hasPower(puff, PUFFS[puff.puff!.type].ability))
}

/** A clear always earns one. */
export const starsFor = ({ thresholds }: Game, score: number) =>
  thresholds.filter((t, i) => i === 0 || score >= t).length

export const totalStars = ({ prog }: Game) => sum(prog.stars)

/** The sum of the level bests, in which a better running attempt already counts. */
export function totalScore({ prog, mode, level, levelScore }: Game): number {
  const gain = mode === 'menu' ? 0 : Math.max(0, levelScore - prog.best[level])
  return sum(prog.best) + gain
}

export function status(game: Game): string {
  if (game.mode === 'menu') return `Choose a level · ★ ${totalStars(game)}/${3 * LEVELS.length}`
  const { level, queue, loaded } = game
  const puffs = queue.length + (loaded ? 1 : 0)
  return `Level ${level + 1}/${LEVELS.length} · ${LEVELS[level].name} · Blobs: ${blobsLeft(game)} · Puffs: ${puffs}`
}
