/** Joins a world's segments and turns their markers into records. */

import { LEVELS } from '../levels'
import type { Level } from '../levels/level'
import { THEMES, type Theme } from '../levels/themes'
import { type Grid, type PlatformSeed, ROWS, SOLID, TS } from './grid'

export type SpawnType = 'b' | 's' | 'f' | 'a' | 'p' | 'K' | '*'
export type Spawn = { type: SpawnType; c: number; r: number }

export type Checkpoint = { x: number; y: number; lit: boolean }
export type Goal = { x: number; top: number; base: number; col: number }

export type World = Grid & {
  def: Level
  theme: Theme
  /** Counts the changes of tiles that don't move by themselves: a painted copy of them is then out of date. */
  edits: number
  spawns: Spawn[]
  plats: PlatformSeed[]
  /** The hero's left edge and feet. */
  start: { x: number; y: number }
  checkpoints: Checkpoint[]
  goal?: Goal
  /** Column of the wall that shuts the hero in with the boss; -1 without one. */
  arenaCol: number
}

/** The goal pole rises at most this many rows above the one with its marker. */
const POLE_ROWS = 9

/** The 15 rows of a whole world. */
export function buildRows(def: Level): string[] {
  const rows = Array<string>(ROWS).fill('')
  for (const segment of def.segs) {
    const lines = segment
      .split('\n')
      .map(line => line.trim())
      .filter(line => line)
    const width = Math.max(...lines.map(line => line.length))
    const air = ROWS - lines.length
    for (let r = 0; r < ROWS; r++) rows[r] += (lines[r - air] ?? '').padEnd(width, '.')
  }
  return rows
}

export function setTile(world: World, c: number, r: number, tile: string) {
  const row = world.t[r]
  if (row[c] !== 'o') world.edits++
  world.t[r] = row.slice(0, c) + tile + row.slice(c + 1)
}

/** A fresh copy, as authored. */
export const makeWorld = (idx: number) => readWorld(LEVELS[idx])

export function readWorld(def: Level): World {
  const t = buildRows(def)
  const world: World = {
    def,
    theme: THEMES[def.theme],
    w: t[0].length,
    t,
    gateOpen: false,
    edits: 0,
    spawns: [],
    plats: [],
    start: { x: 2 * TS, y: 12 * TS },
    checkpoints: [],
    arenaCol: -1,
  }
  for (let r = 0; r < ROWS; r++) for (let c = 0; c < world.w; c++) readMarker(world, c, r)
  return world
}

function readMarker(world: World, c: number, r: number) {
  const { t } = world
  const x = c * TS
  const y = r * TS
  const floor = y + TS
  const marker = t[r][c]
  const clear = (column: number, row: number) => setTile(world, column, row, '.')
  /** Clears the run of this marker and gives its width in pixels. */
  const takeRun = () => {
    let end = c
    while (t[r][end] === marker) clear(end++, r)
    return (end - c) * TS
  }
  if ('@C!{bsfapK*>_'.includes(marker)) clear(c, r)
  if (marker === '@') world.start = { x: x + 5, y: floor }
  else if (marker === 'C') world.checkpoints.push({ x: x + 8, y: floor, lit: false })
  else if (marker === '!') {
    let top = r
    while (top > 0 && r - top < POLE_ROWS && !SOLID.has(t[top - 1][c])) top--
    world.goal = { x: x + 14, top: top * TS + 8, base: floor, col: c }
  } else if (marker === '{') world.arenaCol = c
  else if ('bsfapK*'.includes(marker)) world.spawns.push({ type: marker as SpawnType, c, r })
  else if (marker === 'm') {
    const w = takeRun()
    const end = t[r].indexOf('>', c)
    if (end >= 0) clear(end, r)
    const x1 = end >= 0 ? (end + 1) * TS - w : x
    world.plats.push({ kind: 'h', x0: x, y0: y, x1, y1: y, w })
  } else if (marker === 'v') {
    const w = takeRun()
    const end = t.findIndex((row, below) => below > r && row[c] === '_')
    if (end >= 0) clear(c, end)
    world.plats.push({ kind: 'v', x0: x, y0: y, x1: x, y1: end >= 0 ? end * TS : y, w })
  } else if (marker === 'F') world.plats.push({ kind: 'fall', x0: x, y0: y, x1: x, y1: y, w: takeRun() })
}
