import type { Point } from '../../../kit/basics/geometry'
import { BODY_H, type Brick, place, type Spinner, type Stage, solid, spinEnds } from './stage'

/** Pixels and seconds. */
export const BODY_W = 24
const SPD = 230
const GRAV = 1900
const JUMP = 650
const MAXF = 950
/** How long a jump press waits for the ground, and how long the ground still counts after an edge. */
const BUFFER = 0.12
const COYOTE = 0.09
/** Sides that overlap by less are a small step: left to the vertical pass, which lifts the runner onto it. */
const STEP_UP = 9
const DEATH_Y = 620
const CRUMBLE = 0.5
const GONE = 2.6

export type Player = {
  x: number
  y: number
  vx: number
  vy: number
  /** What the runner stood on after the last step. */
  ground?: Brick
  /** Seconds left of the two graces above. */
  coyote: number
  buffered: number
  face: 1 | -1
}

export type Input = { dir: -1 | 0 | 1; jump: boolean }
export type StepEvent = 'dead' | 'finish' | 'jump' | 'pad'

export function newPlayer({ spawn }: Stage): Player {
  return { ...spawn, vx: 0, vy: 0, coyote: 0, buffered: 0, face: 1 }
}

/** Moves stage and runner by `dt` seconds, 0.05 at most. */
export function step(p: Player, stage: Stage, input: Input, dt: number): StepEvent | undefined {
  stage.t += dt
  place(stage)
  crumble(stage, dt)
  carry(p, dt)
  const jumped = run(p, input, dt)
  passSideways(p, stage, dt)
  passVertically(p, stage, dt)
  const launched = p.ground && land(p, p.ground)
  // Before lava and spinners: who reaches the pad in time has made it.
  if (launched === 'finish') return 'finish'
  if (p.y > DEATH_Y || stage.bricks.some(brick => burns(p, brick)) || stage.spinners.some(s => hits(p, s, stage.t)))
    return 'dead'
  return launched ?? (jumped ? 'jump' : undefined)
}

function crumble({ bricks }: Stage, dt: number) {
  for (const brick of bricks) {
    if (brick.kind !== 'crumble') continue
    if (brick.trig < 0) brick.gone = Math.max(0, brick.gone - dt)
    else if ((brick.trig += dt) > CRUMBLE) {
      brick.trig = -1
      brick.gone = GONE
    }
  }
}

function carry(p: Player, dt: number) {
  if (p.ground?.kind === 'conveyor') p.x += p.ground.v * dt
  if (p.ground?.kind !== 'mover') return
  p.x += p.ground.mx
  p.y += p.ground.my
}

/** Speeds from the input; true when a jump starts. */
function run(p: Player, { dir, jump }: Input, dt: number): boolean {
  if (dir) p.face = dir
  p.vx += (dir * SPD - p.vx) * Math.min(1, (p.ground ? 16 : 8) * dt)
  p.buffered = jump ? BUFFER : p.buffered - dt
  p.coyote = p.ground ? COYOTE : p.coyote - dt
  const jumps = p.buffered > 0 && p.coyote > 0
  if (jumps) {
    p.vy = -JUMP
    p.buffered = p.coyote = 0
  }
  return jumps
}

/** Does the runner's box, shrunk by `m` on every side, overlap the brick? */
export function over(p: Point, { x, y, w, h }: Brick, m: number): boolean {
  return p.x + m < x + w && p.x + BODY_W - m > x && p.y + m < y + h && p.y + BODY_H - m > y
}

function passSideways(p: Player, stage: Stage, dt: number) {
  p.x += p.vx * dt
  for (const brick of stage.bricks) {
    if (!solid(brick, stage) || !over(p, brick, 0)) continue
    if (p.y + BODY_H - brick.y < STEP_UP || brick.y + brick.h - p.y < STEP_UP) continue
    p.x = p.x + BODY_W / 2 < brick.x + brick.w / 2 ? brick.x - BODY_W : brick.x + brick.w
    p.vx = 0
  }
}

/** Every brick meets the runner where the ones before it have left them. */
function passVertically(p: Player, stage: Stage, dt: number) {
  const before = p.vy
  p.vy = Math.min(MAXF, before + GRAV * dt)
  // As far as frames of 1/60 s would take it: some ledges are as high as a pad throws, and slow frames must not miss them.
  p.y += p.vy * dt - ((p.vy - before) * (dt - 1 / 60)) / 2
  p.ground = undefined
  for (const brick of stage.bricks) {
    if (!solid(brick, stage) || !over(p, brick, 0)) continue
    const down = p.y + BODY_H - brick.y
    const up = brick.y + brick.h - p.y
    const moved = 'my' in brick ? Math.abs(brick.my) : 0
    const lands = p.vy >= 0 && down <= Math.max(14, p.vy * dt + 10 + moved)
    const bumps = p.vy < 0 && up <= -p.vy * dt + 10
    if (lands || (!bumps && down < up)) {
      p.y = brick.y - BODY_H
      p.vy = Math.min(p.vy, 0)
      p.ground = brick
    } else {
      p.y = brick.y + brick.h
      if (bumps) p.vy = 0
    }
  }
}

function land(p: Player, ground: Brick): 'finish' | 'pad' | undefined {
  if (ground.kind === 'finish') return 'finish'
  if (ground.kind === 'crumble' && ground.trig < 0) ground.trig = 0
  if (ground.kind !== 'pad') return undefined
  p.vy = -ground.power
  p.ground = undefined
  p.coyote = 0
  return 'pad'
}

const burns = (p: Player, brick: Brick) => (brick.kind === 'lava' || brick.kind === 'moving lava') && over(p, brick, 3)

/** Does one of 17 points along the bar come within 4 pixels of the runner? */
function hits(p: Player, spinner: Spinner, t: number): boolean {
  const [from, to] = spinEnds(spinner, t)
  for (let i = 0; i <= 16; i++) {
    const x = from.x + ((to.x - from.x) * i) / 16 - p.x
    const y = from.y + ((to.y - from.y) * i) / 16 - p.y
    if (x > -4 && x < BODY_W + 4 && y > -4 && y < BODY_H + 4) return true
  }
  return false
}
