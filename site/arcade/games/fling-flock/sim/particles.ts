/*
 * Emitters push short-lived particles or floating scores onto the lists of a `Show`, and
 * `advanceShow` moves both lists on each frame and drops what has run out. Each emitter takes its
 * chances from the show's own `rand`, so a given seed and order of calls gives the same picture. Y
 * grows downwards with the ground at 0, so a negative `vy` or `g` means upwards. `advanceShow`
 * puts new arrays in place of `parts` and `pops`, so a reference to an old one must not be kept.
 */
import { TAU } from '../../../kit/basics/number'
import type { Body, Point } from './body'
import type { Rand } from './builder'

/**
 * Emitters may go beyond this; `advanceShow` cuts back to the newest 500.
 */
const MOST = 500
/** Seconds that points float. */
export const POP_LIFE = 1.2

export type ParticleKind =
  'dust' | 'smoke' | 'fire' | 'ring' | 'spark' | 'shard' | 'splinter' | 'feather' | 'goo' | 'chunk'

export type Particle = Point & {
  t: ParticleKind
  vx: number
  vy: number
  rot: number
  vr: number
  /** Seconds left, and at the start. */
  life: number
  max: number
  size: number
  col: string
  /** Gravity; smoke has a negative one and rises. */
  g: number
}

/** Points that float up from where they were earned; `t` seconds are left. */
export type Popup = Point & { value: number; col: string; size: number; t: number }

/** Everything that flies about for show, in the world's own pixels. Nothing in play depends on it. */
export type Show = { parts: Particle[]; pops: Popup[]; rand: Rand }

const WOOD = ['#d9a05d', '#b47738', '#87531f', '#f0c483']
/**
 * Materials without an entry, such as rock, fall back to the wood colours in `shatter`.
 */
const DEBRIS: Partial<Record<Body['mat'], string[]>> = {
  wood: WOOD,
  glass: ['#dff8ff', '#a5e6fb', '#ffffff', '#7fd2f0'],
  stone: ['#aab0bd', '#878d9b', '#646a78', '#c4c9d3'],
  tnt: ['#e0503a', '#ffd34d', '#5a2a1a', '#ff8a3d'],
  boulder: ['#9a9284', '#787064', '#b8b0a2'],
}

/**
 * `speed` is an upper limit: each particle gets 30 to 100% of it, 60 to 140% of `size` and 60 to
 * 120% of `life`.
 */
export type Burst = { speed: number; size: number; life: number; g: number; t?: ParticleKind }

/** Particles from one point in all directions, in the given colours by turns. */
export function burstW({ parts, rand }: Show, at: Point, n: number, cols: string[], burst: Burst) {
  const { speed, size, life, g, t = 'chunk' } = burst
  for (let i = 0; i < n; i++) {
    const angle = rand(0, TAU)
    const v = speed * rand(0.3, 1)
    const lasts = life * rand(0.6, 1.2)
    parts.push({
      t,
      x: at.x,
      y: at.y,
      vx: Math.cos(angle) * v,
      vy: Math.sin(angle) * v,
      rot: rand(0, 6),
      vr: rand(-10, 10),
      life: lasts,
      max: lasts,
      size: size * rand(0.6, 1.4),
      col: cols[i % cols.length],
      g,
    })
  }
}

/**
 * `max` is 0.9 for each grain though `life` may start at 0.5, so some begin part of the way
 * through their span.
 */
export function dust({ parts, rand }: Show, { x, y }: Point, n: number, col = 'rgba(214,196,160,0.7)') {
  for (let i = 0; i < n; i++) {
    parts.push({
      t: 'dust',
      x: x + rand(-6, 6),
      y: y + rand(-6, 6),
      vx: rand(-50, 50),
      vy: rand(-60, -10),
      rot: 0,
      vr: 0,
      life: rand(0.5, 0.9),
      max: 0.9,
      size: rand(6, 13),
      col,
      g: -20,
    })
  }
}

/** Feathers that are left in the air where a puff was flung. */
export function moult({ parts, rand }: Show, { x, y }: Point, col: string) {
  for (let i = 0; i < 6; i++) {
    parts.push({
      t: 'feather',
      x,
      y,
      vx: rand(-80, 80),
      vy: rand(-120, 20),
      rot: rand(0, 6),
      vr: rand(-6, 6),
      life: 0.9,
      max: 0.9,
      size: 5,
      col,
      g: 120,
    })
  }
}

/** A broken piece flies apart from all over its face. */
export function shatter(show: Show, body: Body) {
  const { parts, rand } = show
  const cols = DEBRIS[body.mat] ?? WOOD
  // An area of 1000 gives 4 + 4 = 8 bits; from 3000 on it stays at 16.
  const n = Math.min(16, 4 + Math.floor(body.area / 250))
  // Round bodies have a radius; boxes have none and use their half width and height.
  const ex = body.r || body.hw
  const ey = body.r || body.hh
  for (let i = 0; i < n; i++) {
    // A spot in the body's own frame, turned below by its cosine `c` and sine `s`, so the bits
    // start where the tilted piece was.
    const lx = rand(-ex, ex)
    const ly = rand(-ey, ey)
    parts.push({
      t: body.mat === 'glass' ? 'shard' : body.mat === 'wood' ? 'splinter' : 'chunk',
      x: body.x + lx * body.c - ly * body.s,
      y: body.y + lx * body.s + ly * body.c,
      vx: body.vx / 2 + rand(-160, 160),
      vy: body.vy / 2 + rand(-260, 40),
      rot: rand(0, 6),
      vr: rand(-12, 12),
      life: rand(0.7, 1.4),
      max: 1.4,
      size: rand(4, 10),
      col: cols[i % cols.length],
      g: 900,
    })
  }
  dust(show, body, 4, body.mat === 'glass' ? 'rgba(230,250,255,0.7)' : undefined)
}

export function fireball(show: Show, at: Point) {
  const { parts, rand } = show
  for (let i = 0; i < 22; i++) {
    const angle = rand(0, TAU)
    const speed = rand(60, 420)
    const life = rand(0.4, 0.9)
    // Even turns make fire and odd ones smoke, 11 of each. The negative `g` below also keeps them
    // out of the ground bounce.
    const fire = i % 2 === 0
    parts.push({
      t: fire ? 'fire' : 'smoke',
      x: at.x + 10 * Math.cos(angle),
      y: at.y + 10 * Math.sin(angle),
      vx: speed * Math.cos(angle),
      vy: speed * Math.sin(angle) - 60,
      rot: 0,
      vr: 0,
      life,
      max: life,
      size: rand(10, 26),
      col: fire ? (i % 4 ? '#ffb02e' : '#ff5a2a') : '#6b6b73',
      g: -40,
    })
  }
  burstW(show, at, 20, ['#ffd34d', '#ff8a3d', '#fff'], { speed: 520, size: 3, life: 0.5, g: 300, t: 'spark' })
}

export function popup({ pops }: Show, x: number, y: number, value: number, col: string, size: number) {
  pops.push({ x, y, value, col, size, t: POP_LIFE })
}

/** Particles follow the world's slow motion, the points don't. */
export function advanceShow(show: Show, worldDt: number, dt: number) {
  for (const particle of show.parts) {
    particle.life -= worldDt
    particle.vy += particle.g * worldDt
    particle.x += particle.vx * worldDt
    particle.y += particle.vy * worldDt
    particle.rot += particle.vr * worldDt
    const drag = particle.t === 'feather' ? 0.97 : particle.t === 'dust' || particle.t === 'smoke' ? 0.95 : 1
    if (drag < 1) {
      // The drag is meant for a sixtieth of a second. The power makes it fit any step: two steps
      // of 1/120 s slow a particle as much as one of 1/60 s.
      const kept = drag ** (60 * worldDt)
      particle.vx *= kept
      particle.vy *= kept
    }
    // Only particles that fall by their own gravity bounce. The test of `vy` lets one that is
    // already on its way up leave the ground undisturbed.
    if (particle.g > 0 && particle.y > 0 && particle.vy > 0) {
      particle.y = 0
      particle.vy *= -0.3
      particle.vx *= 0.6
      particle.vr *= 0.5
    }
  }
  // Spent particles go first, so that they take no place among the 500; then the oldest are cut
  // from the front.
  show.parts = show.parts.filter(p => p.life > 0).slice(-MOST)
  for (const pop of show.pops) {
    pop.t -= dt
    pop.y -= 40 * dt
  }
  show.pops = show.pops.filter(pop => pop.t > 0)
}
