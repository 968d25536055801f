import type { Env } from '../../../contract'
import { apart } from '../../../kit/basics/geometry'
import { clamp } from '../../../kit/basics/number'
import { arrows } from '../../../kit/play/steer'
import type { Point } from './body'
import { toWorld, ZOOM } from './camera'
import { G } from './engine'
import type { Aim, Game } from './game'

/** Where the loaded puff rests; every pull is measured from here. */
export const SLING: Point = { x: 170, y: -118 }
export const MAX_PULL = 100
/** Launch speed for each pixel pulled. */
export const POWER = 11.2
/** A press this near to the sling takes hold of the puff itself. */
const GRAB = 45
/** Shorter pulls of a pointer are taps. */
const TAP = 15

/** Ends every pull; angle and power stay for the next shot. */
export function letGo(aim: Aim) {
  aim.aiming = false
  aim.pull = { x: 0, y: 0 }
}

export function beginPull(game: Game, x: number, y: number) {
  const { aim } = game
  const at = toWorld(game.cam, x, y)
  game.look = false
  aim.kbAim = false
  aim.aiming = true
  aim.from = apart(at, SLING) <= GRAB ? null : { x, y }
  movePull(game, x, y)
}

export function movePull({ aim, cam }: Game, x: number, y: number) {
  if (!aim.aiming) return
  const at = toWorld(cam, x, y)
  const dx = aim.from ? (x - aim.from.x) / ZOOM : at.x - SLING.x
  const dy = aim.from ? (y - aim.from.y) / ZOOM : at.y - SLING.y
  const tooLong = Math.max(1, Math.hypot(dx, dy) / MAX_PULL)
  aim.pull = { x: dx / tooLong, y: dy / tooLong }
}

/** Lets the band go; gives the pull unless it was only a tap. */
export function endPull({ aim }: Game): Point | null {
  const { aiming, pull } = aim
  letGo(aim)
  return aiming && Math.hypot(pull.x, pull.y) > TAP ? pull : null
}

export function curPull({ aiming, pull, kbAim, aimA, aimP }: Aim): Point {
  if (aiming || !kbAim) return pull
  const angle = (aimA * Math.PI) / 180
  const length = aimP * MAX_PULL
  return { x: -Math.cos(angle) * length, y: Math.sin(angle) * length }
}

/** Up and down turn the keyboard aim, left and right set its power. */
export function aimWithKeys({ mode, loaded, aim }: Game, keys: Env['keys'], dt: number) {
  if (mode !== 'aim' || !loaded || aim.aiming) return
  const { x, y } = arrows(keys)
  aim.aimA = clamp(aim.aimA - 45 * dt * y, -30, 85)
  aim.aimP = clamp(aim.aimP + 0.6 * dt * x, 0.2, 1)
  if (x || y) aim.kbAim = true
}

const PREVIEW_STEP = 1 / 60
const PREVIEW_STEPS = 70

/** The flight ahead as if nothing stood in its way; `fade` falls from 1 to 0 along it. */
export function preview(pull: Point): (Point & { fade: number })[] {
  const dots = []
  let x = SLING.x + pull.x
  let y = SLING.y + pull.y
  let vy = -pull.y * POWER
  for (let i = 1; i <= PREVIEW_STEPS; i++) {
    vy += G * PREVIEW_STEP
    x -= pull.x * POWER * PREVIEW_STEP
    y += vy * PREVIEW_STEP
    if (y > 0) break
    if (i % 3 === 0) dots.push({ x, y, fade: 1 - i / PREVIEW_STEPS })
  }
  return dots
}
