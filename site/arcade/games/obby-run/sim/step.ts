import type { Point } from '../../../kit/basics/geometry'
import { BODY_H, type Brick, place, type Spinner, type Stage, solid, spinEnds } from './stage'

/** Pixels and seconds. */
export const BODY_W = 24
const SPD = 230
const GRAV = 1900
const JUMP = 650
/** The greatest speed of a fall. */
const MAXF = 950
/** How long a jump press waits for the ground, and how long the ground still counts after an edge. */
const BUFFER = 0.12
const COYOTE = 0.09
/** Sides that overlap by less are a small step: left to the vertical pass, which lifts the runner onto it. */
const STEP_UP = 9
const DEATH_Y = 620
/** Seconds that a crumble block holds once it was landed on, and that it then stays away. */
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
export function step(player: Player, stage: Stage, input: Input, dt: number): StepEvent | undefined {
  stage.t += dt
  place(stage)
  crumble(stage, dt)
  carry(player, dt)
  const jumped = run(player, input, dt)
  passSideways(player, stage, dt)
  passVertically(player, stage, dt)
  const launched = player.ground && land(player, player.ground)
  // Before lava and spinners: who reaches the pad in time has made it.
  if (launched === 'finish') return 'finish'
  if (
    player.y > DEATH_Y ||
    stage.bricks.some(brick => burns(player, brick)) ||
    stage.spinners.some(s => hits(player, s, stage.t))
  )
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

function carry(player: Player, dt: number) {
  if (player.ground?.kind === 'conveyor') player.x += player.ground.v * dt
  if (player.ground?.kind !== 'mover') return
  player.x += player.ground.mx
  player.y += player.ground.my
}

/** Speeds from the input; true when a jump starts. */
function run(player: Player, { dir, jump }: Input, dt: number): boolean {
  if (dir) player.face = dir
  player.vx += (dir * SPD - player.vx) * Math.min(1, (player.ground ? 16 : 8) * dt)
  player.buffered = jump ? BUFFER : player.buffered - dt
  player.coyote = player.ground ? COYOTE : player.coyote - dt
  const jumps = player.buffered > 0 && player.coyote > 0
  if (jumps) {
    player.vy = -JUMP
    player.buffered = player.coyote = 0
  }
  return jumps
}

/** Does the runner's box, shrunk by `m` on every side, overlap the brick? */
function over(player: Point, { x, y, w, h }: Brick, m: number): boolean {
  return player.x + m < x + w && player.x + BODY_W - m > x && player.y + m < y + h && player.y + BODY_H - m > y
}

function passSideways(player: Player, stage: Stage, dt: number) {
  player.x += player.vx * dt
  for (const brick of stage.bricks) {
    if (!solid(brick, stage) || !over(player, brick, 0)) continue
    if (player.y + BODY_H - brick.y < STEP_UP || brick.y + brick.h - player.y < STEP_UP) continue
    player.x = player.x + BODY_W / 2 < brick.x + brick.w / 2 ? brick.x - BODY_W : brick.x + brick.w
    player.vx = 0
  }
}

/** Each brick may move the runner; the bricks after it are tested from the new place. */
function passVertically(player: Player, stage: Stage, dt: number) {
  const before = player.vy
  player.vy = Math.min(MAXF, before + GRAV * dt)
  // As far as frames of 1/60 s would take it: some ledges are as high as a pad throws, and slow frames must not miss them.
  player.y += player.vy * dt - ((player.vy - before) * (dt - 1 / 60)) / 2
  player.ground = undefined
  for (const brick of stage.bricks) {
    if (!solid(brick, stage) || !over(player, brick, 0)) continue
    const down = player.y + BODY_H - brick.y
    const up = brick.y + brick.h - player.y
    const moved = 'my' in brick ? Math.abs(brick.my) : 0
    const lands = player.vy >= 0 && down <= Math.max(14, player.vy * dt + 10 + moved)
    const bumps = player.vy < 0 && up <= -player.vy * dt + 10
    if (lands || (!bumps && down < up)) {
      player.y = brick.y - BODY_H
      player.vy = Math.min(player.vy, 0)
      player.ground = brick
    } else {
      player.y = brick.y + brick.h
      if (bumps) player.vy = 0
    }
  }
}

function land(player: Player, ground: Brick): 'finish' | 'pad' | undefined {
  if (ground.kind === 'finish') return 'finish'
  if (ground.kind === 'crumble' && ground.trig < 0) ground.trig = 0
  if (ground.kind !== 'pad') return undefined
  player.vy = -ground.power
  player.ground = undefined
  player.coyote = 0
  return 'pad'
}

const burns = (player: Player, brick: Brick) =>
  (brick.kind === 'lava' || brick.kind === 'moving lava') && over(player, brick, 3)

/** Does one of 17 points along the bar come within 4 pixels of the runner? */
function hits(player: Player, spinner: Spinner, t: number): boolean {
  const [from, to] = spinEnds(spinner, t)
  for (let i = 0; i <= 16; i++) {
    const x = from.x + ((to.x - from.x) * i) / 16 - player.x
    const y = from.y + ((to.y - from.y) * i) / 16 - player.y
    if (x > -4 && x < BODY_W + 4 && y > -4 && y < BODY_H + 4) return true
  }
  return false
}
