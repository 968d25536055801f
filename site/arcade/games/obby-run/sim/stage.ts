import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { STAGES } from './stages'

type Box = {
  x: number
  y: number
  w: number
  h: number
  /** Where it stands at rest. */
  bx: number
  by: number
}

/** Back and forth between the base and (dx, dy) from it, in `period` seconds; `phase` is an angle. */
type Travel = {
  dx: number
  dy: number
  period: number
  phase: number
  /** How far the last step moved it. */
  mx: number
  my: number
}

export type Brick = Box &
  (
    | { kind: 'block' | 'lava' | 'finish' }
    | { kind: 'conveyor'; v: number }
    | { kind: 'pad'; power: number }
    | ({ kind: 'mover' | 'moving lava' } & Travel)
    /** Seconds since it was landed on (-1: it wasn't), and seconds until it is back. */
    | { kind: 'crumble'; trig: number; gone: number }
    /** There for `on` of every `per` seconds; `phase` is in seconds too. */
    | { kind: 'timed'; per: number; on: number; phase: number }
  )

/** A deadly bar that turns on its hub. */
export type Spinner = { cx: number; cy: number; len: number; speed: number; phase: number }

export type Stage = {
  name: string
  /** Seconds. */
  t: number
  bricks: Brick[]
  spinners: Spinner[]
  fin: Brick
  spawn: Point
  /** The highest point and the right end of the course. */
  minY: number
  maxX: number
}

/** The runner's height. */
export const BODY_H = 34

export function buildStage(i: number): Stage {
  const { name, row } = STAGES[i]
  const bricks: Brick[] = []
  const spinners: Spinner[] = []
  for (const entry of row.split('; ')) {
    const [letter, ...values] = entry.split(' ')
    const numbers = values.map(Number)
    if (letter === 's') {
      const [cx, cy, len, speed, phase] = numbers
      spinners.push({ cx, cy, len, speed, phase })
    } else bricks.push(readBrick(letter, numbers))
  }
  const [{ x, y }] = bricks
  const stage = {
    name,
    t: 0,
    bricks,
    spinners,
    fin: bricks.find(({ kind }) => kind === 'finish')!,
    spawn: { x: x + 40, y: y - BODY_H },
    minY: Math.min(...bricks.map(brick => brick.y + ('dy' in brick ? Math.min(0, brick.dy) : 0))),
    maxX: Math.max(...bricks.map(brick => brick.x + brick.w)),
  }
  place(stage)
  return stage
}

function readBrick(letter: string, [x, y, w, ...rest]: number[]): Brick {
  const box = { x, y, w, h: 24, bx: x, by: y }
  const travel = ([dx, dy, period, phase]: number[]) => ({ dx, dy, period, phase, mx: 0, my: 0 })
  const [first, second, third] = rest
  switch (letter) {
    case 'k':
      return { ...box, kind: 'lava', h: first || 24 }
    case 'c':
      return { ...box, kind: 'conveyor', v: first }
    case 'j':
      return { ...box, kind: 'pad', power: first }
    case 'm':
      return { ...box, kind: 'mover', ...travel(rest) }
    case 'x':
      return { ...box, kind: 'moving lava', h: first, ...travel(rest.slice(1)) }
    case 'd':
      return { ...box, kind: 'crumble', trig: -1, gone: 0 }
    case 't':
      return { ...box, kind: 'timed', per: first, on: second, phase: third }
    case 'f':
      return { ...box, kind: 'finish' }
    default:
      return { ...box, kind: 'block', h: first || 24 }
  }
}

/** Puts everything that travels where it is at the stage's clock. */
export function place({ bricks, t }: Stage) {
  for (const brick of bricks) {
    if (brick.kind !== 'mover' && brick.kind !== 'moving lava') continue
    const k = 0.5 - 0.5 * Math.cos((TAU * t) / brick.period + brick.phase)
    const x = brick.bx + brick.dx * k
    const y = brick.by + brick.dy * k
    brick.mx = x - brick.x
    brick.my = y - brick.y
    brick.x = x
    brick.y = y
  }
}

type Timed = Extract<Brick, { kind: 'timed' }>
/** Seconds into its period. */
export const timedAt = ({ per, phase }: Timed, t: number) => (t + phase) % per
const timedOn = (brick: Timed, t: number) => timedAt(brick, t) < brick.on

/** Can it be stood on now? */
export function solid(brick: Brick, { t }: Stage): boolean {
  if (brick.kind === 'crumble') return brick.gone <= 0
  if (brick.kind === 'timed') return timedOn(brick, t)
  return brick.kind !== 'lava' && brick.kind !== 'moving lava'
}

export function spinEnds({ cx, cy, len, speed, phase }: Spinner, t: number): [Point, Point] {
  const dx = len * Math.cos(phase + speed * t)
  const dy = len * Math.sin(phase + speed * t)
  return [
    { x: cx - dx, y: cy - dy },
    { x: cx + dx, y: cy + dy },
  ]
}
