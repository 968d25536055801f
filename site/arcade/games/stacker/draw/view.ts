/** What only the screen knows. Heights are the tower's; `cam` added to them gives the canvas's. */
import type { Env } from '../../../contract'
import type { Point, Rect } from '../../../kit/basics/geometry'
import { closing } from '../../../kit/play/pace'
import { BH, type Floor, type Game, H, levelY, W } from '../rules'

export type Falling = Floor & { y: number; vx: number; vy: number; rot: number; vr: number }
export type Ring = Point & { w: number; life: number }
export type Cloud = Point & { size: number; speed: number }
export type Building = Rect & { lit: Point[] }

export type View = {
  env: Env
  savedBest: number
  t: number
  cam: number
  falling: Falling[]
  rings: Ring[]
  banner: string
  bannerT: number
  /** Seconds for which the tower still shakes. */
  wobble: number
  /** The thump of the floor that was placed last, from 1 to 0. */
  land: number
  landI: number
  stars: (Point & { size: number })[]
  clouds: Cloud[]
  buildings: Building[]
}

export function makeView(env: Env, savedBest: number): View {
  const { rand } = env
  const many = <T>(length: number, make: (i: number) => T) => Array.from({ length }, (_, i) => make(i))
  return {
    env,
    savedBest,
    t: 0,
    cam: 0,
    falling: [],
    rings: [],
    banner: '',
    bannerT: 0,
    wobble: 0,
    land: 0,
    landI: 0,
    stars: many(80, () => ({ x: rand(0, W), y: rand(-4000, -1200), size: rand(0.4, 2) })),
    clouds: many(7, () => ({ x: rand(0, W), y: rand(-1400, -300), size: rand(0.7, 1.4), speed: rand(6, 18) })),
    buildings: many(22, i => build(env, 38 * i)),
  }
}

function build({ rand }: Env, x: number): Building {
  const w = rand(26, 40)
  const h = rand(60, 190)
  const lit: Point[] = []
  for (let left = 5; left < w - 7; left += 8) {
    for (let top = 8; top < h - 8; top += 11) if (rand(0, 1) < 0.4) lit.push({ x: left, y: top })
  }
  return { x, y: -h, w, h, lit }
}

/** Sends a piece off the tower. */
export function throwOff(view: View, { x, w, hue, gold }: Floor, y: number, vx: number, vr: number) {
  view.falling.push({ x, w, hue, gold, y, vx, vy: 0, rot: 0, vr })
}

export function ring(view: View, { x, w }: Floor, i: number) {
  view.rings.push({ x: x + w / 2, y: levelY(i) + BH / 2, w, life: 0.6 })
}

export function advance(view: View, { stack }: Game, dt: number) {
  view.t += dt
  view.bannerT = Math.max(0, view.bannerT - dt)
  view.wobble = Math.max(0, view.wobble - dt)
  view.land = Math.max(0, view.land - 5 * dt)
  view.cam += (Math.max(0, BH * (stack.length - 8)) - view.cam) * closing(5, dt)
  for (const piece of view.falling) {
    piece.vy += 1400 * dt
    piece.x += piece.vx * dt
    piece.y += piece.vy * dt
    piece.rot += piece.vr * dt
  }
  view.falling = view.falling.filter(({ y }) => y + view.cam < H + 100)
  for (const ring of view.rings) ring.life -= dt
  view.rings = view.rings.filter(({ life }) => life > 0)
  for (const cloud of view.clouds) {
    cloud.x += cloud.speed * dt
    if (cloud.x > W + 120) cloud.x = -140
  }
}
