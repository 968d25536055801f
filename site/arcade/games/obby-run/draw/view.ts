import type { Env } from '../../../contract'
import { type Ctx, wash } from '../../../kit/basics/draw'
import { clamp } from '../../../kit/basics/number'
import type { Run } from '../sim/run'

export const W = 800
export const H = 600

/** Sky from top to bottom, and the two colours of the blocks; each for five stages. */
export const THEMES = [
  { sky: ['#6ec6ff', '#d8f1ff'], blk: '#8bc34a', blk2: '#b07b46' },
  { sky: ['#ffb36b', '#ffe6c2'], blk: '#e0b062', blk2: '#c0803a' },
  { sky: ['#8fd3ff', '#eefaff'], blk: '#bfe6ff', blk2: '#7fb2d6' },
  { sky: ['#ff9ed8', '#ffe3f4'], blk: '#ff7ec8', blk2: '#c45ea0' },
  { sky: ['#1b1d4a', '#5b3d8f'], blk: '#8c9ef5', blk2: '#5463b8' },
  { sky: ['#0d0f24', '#2b1446'], blk: '#45e0d0', blk2: '#2a8f8a' },
]
export const themeOf = (stage: number) => THEMES[Math.floor(stage / 5)]

/** What only the screen knows; times in seconds. */
export type View = {
  text: Env['text']
  t: number
  /** Index into COLORS. */
  colorI: number
  /** The world's point at the top left corner. */
  camX: number
  camY: number
  /** Phase of the runner's stride. */
  anim: number
  banner: number
  hintT: number
}

export function makeView(env: Env, colorI: number): View {
  return { text: env.text, t: 0, colorI, camX: 0, camY: 0, anim: 0, banner: 0, hintT: 6 }
}

/** Starts the camera to the left of where it will come to rest, so that the stage slides in. */
export function showStage(view: View, { player }: Run) {
  view.banner = 1.8
  view.camX = player.x - 300
  view.camY = Math.min(0, player.y - 330)
}

export function follow(view: View, { player, course }: Run, dt: number) {
  if (player.ground && Math.abs(player.vx) > 20) view.anim += 14 * dt
  const x = clamp(player.x - 300, -60, course.maxX - W + 120)
  const y = Math.min(0, Math.max(course.minY - 220, player.y - 330))
  view.camX += (x - view.camX) * Math.min(1, 6 * dt)
  view.camY += (y - view.camY) * Math.min(1, 4 * dt)
}

export function sky(ctx: Ctx, [top, bottom]: string[]) {
  wash(ctx, top, bottom)
}
