import { MAT, type Mat } from './materials'
import type { PuffType } from './puffs'

export type Point = { x: number; y: number }
export type Speck = Point & { size: number }

/** What only a blob has. */
export type Blob = {
  /** 1 to 3: strength and headgear. */
  tier: number
  /** Where in its idle movement it started. */
  ph: number
  /** Seconds of frightened look left. */
  scared: number
}

/** What only a fired puff has. */
export type Puff = {
  type: PuffType
  /** The fired puff, not one that split off. */
  main: boolean
  /** Its power is spent. */
  used: boolean
  /** It has struck something hard. */
  hit: boolean
  /** Seconds alive, nearly at rest, and since the first impact. */
  age: number
  restT: number
  fuse: number
  /** Its velocity before the current step. */
  preVx: number
  preVy: number
}

/** Pixels, seconds and radians; y grows downwards and the ground's surface is y = 0. */
export type Body = {
  id: number
  kind: 'static' | 'block' | 'tnt' | 'boulder' | 'blob' | 'puff'
  shape: 'box' | 'circle'
  mat: Mat
  static: boolean
  ground: boolean
  x: number
  y: number
  /** Angle, with its cosine and sine. */
  a: number
  c: number
  s: number
  /** Speed, and `w` the spin. */
  vx: number
  vy: number
  w: number
  /** Pseudo-velocities: they push overlapping bodies apart for one step and leave no speed behind. */
  bvx: number
  bvy: number
  bw: number
  /** Half width and half height of a box, radius of a circle. */
  hw: number
  hh: number
  r: number
  area: number
  m: number
  invM: number
  invI: number
  /** Friction, and restitution: how much of its speed a bounce leaves. */
  fr: number
  rest: number
  /** Spin that a touching body loses, in radians a second squared. */
  roll: number
  minX: number
  minY: number
  maxX: number
  maxY: number
  hp: number
  maxHp: number
  /** Damage gathered during the current step. */
  dmg: number
  /** Seconds of white flash left. */
  flash: number
  /** Broken or gone: takes part in nothing and is removed after the step. */
  dead: boolean
  sleep: boolean
  /** Seconds nearly at rest. */
  sleepT: number
  /** May fall asleep; a puff has to slow down first. */
  restful: boolean
  touching: boolean
  /** The way to the first body of its island, and how long the whole island has been at rest. */
  parent: Body | null
  islandT: number
  cracks: Point[][]
  specks: Speck[]
  blob: Blob | null
  puff: Puff | null
  /** The puff that last damaged it. */
  lastHitBy: Body | null
}

type Given = 'kind' | 'mat' | 'x' | 'y'
type Optional =
  'ground' | 'vx' | 'vy' | 'hw' | 'hh' | 'r' | 'roll' | 'hp' | 'restful' | 'cracks' | 'specks' | 'blob' | 'puff'
/** A body with a radius is a circle, any other a box. */
export type Fields = Pick<Body, Given> & Partial<Pick<Body, Optional>> & { dens?: number }

/**
 * Every body is written out in full and in this one order, whatever its kind: records of one layout make the
 * simulation several times faster.
 */
export function makeBody(id: number, fields: Fields): Body {
  const { hw = 0, hh = 0, r = 0 } = fields
  const material = MAT[fields.mat]
  const fixed = fields.kind === 'static'
  const area = r ? Math.PI * r * r : 4 * hw * hh
  const m = fixed ? Infinity : area * (fields.dens || material.dens) * 0.01
  const inertia = r ? 0.5 * m * r * r : (m * (4 * hw * hw + 4 * hh * hh)) / 12
  const hp = fields.hp ?? (material.hp ? material.hp * area : Infinity)
  const body: Body = {
    id,
    kind: fields.kind,
    shape: r ? 'circle' : 'box',
    mat: fields.mat,
    static: fixed,
    ground: fields.ground ?? false,
    x: fields.x,
    y: fields.y,
    a: 0,
    c: 1,
    s: 0,
    vx: fields.vx ?? 0,
    vy: fields.vy ?? 0,
    w: 0,
    bvx: 0,
    bvy: 0,
    bw: 0,
    hw,
    hh,
    r,
    area,
    m,
    invM: fixed ? 0 : 1 / m,
    invI: fixed ? 0 : 1 / inertia,
    fr: material.fr,
    rest: material.rest,
    roll: fields.roll ?? 0,
    minX: 0,
    minY: 0,
    maxX: 0,
    maxY: 0,
    hp,
    maxHp: hp,
    dmg: 0,
    flash: 0,
    dead: false,
    sleep: false,
    sleepT: 0,
    restful: fields.restful ?? true,
    touching: false,
    parent: null,
    islandT: 0,
    cracks: fields.cracks ?? [],
    specks: fields.specks ?? [],
    blob: fields.blob ?? null,
    puff: fields.puff ?? null,
    lastHitBy: null,
  }
  aabb(body)
  return body
}

/** Refreshes the bounds. */
export function aabb(body: Body) {
  const ex = body.r || Math.abs(body.c) * body.hw + Math.abs(body.s) * body.hh
  const ey = body.r || Math.abs(body.s) * body.hw + Math.abs(body.c) * body.hh
  body.minX = body.x - ex
  body.maxX = body.x + ex
  body.minY = body.y - ey
  body.maxY = body.y + ey
}

export function wake(body: Body) {
  if (!body.sleep) return
  body.sleep = false
  body.sleepT = 0
}

/** Do the bounds come within `slack` of each other on both axes? */
export function near(a: Body, b: Body, slack: number): boolean {
  return a.minX <= b.maxX + slack && b.minX <= a.maxX + slack && a.minY <= b.maxY + slack && b.minY <= a.maxY + slack
}
