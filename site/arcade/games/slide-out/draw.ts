import type { Env } from '../../contract'
import { boxPath, type Ctx, fillBox, mix, polygon, ring, stroke, upright, wash } from '../../kit/basics/draw'
import type { Point } from '../../kit/basics/geometry'
import type { Grid } from '../../kit/basics/grid'
import { stamp } from '../../kit/paint/stamp'
import { type Car, EXIT_ROW, type Game, type Move, N } from './rules'

export const CORAL = '#ff7675'
export const GOLD = '#ffeaa7'
export const RED = '#d63031'
const CARCOL = [
  '#0984e3',
  '#00b894',
  '#fdcb6e',
  '#6c5ce7',
  '#e17055',
  '#00cec9',
  '#a29bfe',
  '#fab1a0',
  '#55efc4',
  '#ffeaa7',
  '#74b9ff',
  '#e84393',
  '#b2bec3',
  '#badc58',
]

const CS = 74
const SIDE = N * CS
const ROAD = '#4b5154'
export const PARK: Grid = { w: N, h: N, size: CS, left: 118, top: 82 }
export const EXIT: Point = { x: PARK.left + SIDE, y: PARK.top + (EXIT_ROW + 0.5) * CS }
const MIDDLE: Point = { x: PARK.left + SIDE / 2, y: PARK.top + SIDE / 2 }

export type View = {
  t: number
  /** By car: where in its lane it is drawn, in cells. */
  at: number[]
  selected?: Car
  /** Seconds since the red car began to leave. */
  leaving?: number
}

export const makeView = ({ cars }: Game): View => ({ t: 0, at: cars.map(({ at }) => at) })

/** Every car but the held one glides to its place; the red one speeds up on its way out. */
export function advance(view: View, { cars }: Game, dt: number, held?: Car) {
  view.t += dt
  cars.forEach((car, i) => {
    if (car !== held) view.at[i] += (car.at - view.at[i]) * Math.min(1, 18 * dt)
  })
  if (view.leaving === undefined) return
  view.leaving += dt
  view.at[0] = cars[0].at + 14 * view.leaving ** 2
}

/** The middle of a car that is at that place of its lane. */
function middle({ across, lane, len }: Car, at: number): Point {
  const along = (at + len / 2) * CS
  const beside = (lane + 0.5) * CS
  return { x: PARK.left + (across ? along : beside), y: PARK.top + (across ? beside : along) }
}

export function drawBackground({ ctx }: Env) {
  wash(ctx, '#2b3034', '#121517')
}

export function drawPark({ ctx, text }: Env, { cars }: Game, view: View, hint?: Move) {
  stamp(ctx, 'car park', SIDE + 60, SIDE + 60, paintPark, MIDDLE.x, MIDDLE.y)
  text('EXIT ▶', EXIT.x + 54, EXIT.y, 16, '#55efc4')

  ctx.save()
  ctx.beginPath()
  ctx.rect(PARK.left - 4, PARK.top - 4, SIDE + (view.leaving === undefined ? 8 : 408), SIDE + 8)
  ctx.clip()
  cars.forEach((car, i) => {
    drawCar(ctx, car, middle(car, view.at[i]), i ? CARCOL[i % CARCOL.length] : RED, car === view.selected)
    if (i) return
    const { x, y } = middle(car, view.at[i])
    text('★', x, y, 20, GOLD)
  })
  ctx.restore()

  if (!hint) return
  const car = cars[hint.car]
  ctx.setLineDash([6, 6])
  ring(ctx, middle(car, hint.to), 20 + 3 * Math.sin(8 * view.t), GOLD, 3)
  ctx.setLineDash([])
}

function paintPark(ctx: Ctx) {
  ctx.translate(-SIDE / 2, -SIDE / 2)
  fillBox(ctx, -14, -14, SIDE + 28, SIDE + 28, 18, '#1a1d1f')
  ctx.fillStyle = ROAD
  ctx.fillRect(0, 0, SIDE, SIDE)
  ctx.fillRect(SIDE, EXIT_ROW * CS + 4, 22, CS - 8)
  ctx.strokeStyle = 'rgba(255,255,255,0.22)'
  ctx.lineWidth = 2
  ctx.lineCap = 'butt'
  ctx.setLineDash([10, 8])
  ctx.beginPath()
  for (let k = CS; k < SIDE; k += CS) {
    ctx.moveTo(k, 6)
    ctx.lineTo(k, SIDE - 6)
    ctx.moveTo(6, k)
    ctx.lineTo(SIDE - 6, k)
  }
  ctx.stroke()
}

function drawCar(ctx: Ctx, { across, len }: Car, { x, y }: Point, color: string, selected: boolean) {
  const long = len * CS - 10
  const wide = CS - 10
  const [w, d] = across ? [long, wide] : [wide, long]
  fillBox(ctx, x - w / 2 + 3, y - d / 2 + 5, w, d, 14, 'rgba(0,0,0,0.35)')
  ctx.save()
  ctx.translate(x, y)
  // Painted as it drives to the right; one that lies up and down drives up.
  if (!across) ctx.rotate(-Math.PI / 2)
  stamp(ctx, `car ${color} ${len}`, long + 4, wide + 4, c => paintCar(c, long, wide, color, len === 3))
  if (selected) {
    boxPath(ctx, -long / 2, -wide / 2, long, wide, 14)
    stroke(ctx, '#fff', 3)
  }
  ctx.restore()
}

function paintCar(ctx: Ctx, long: number, wide: number, color: string, isTruck: boolean) {
  const front = long / 2
  const side = wide / 2
  const body = upright(ctx, -side, side, color, mix(color, '#000000', 0.4))
  const glass = '#1f2d3a'
  fillBox(ctx, -front, -side, long, wide, 14, body)
  for (const y of [-side + 13, side - 13]) {
    fillBox(ctx, front - 6, y - 6, 4, 12, 2, '#fff6c9')
    fillBox(ctx, -front + 2, y - 6, 4, 12, 2, '#8e1b1b')
  }

  /** A pane across the car from x on, which narrows by `taper` towards the roof. */
  function pane(x: number, depth: number, taper: number) {
    const outer = side - 9
    polygon(ctx, glass, x, -outer, x + depth, -outer + taper, x + depth, outer - taper, x, outer)
    stroke(ctx, 'rgba(255,255,255,0.25)', 1.5)
  }

  if (isTruck) {
    pane(front - 18, -11, 3)
    const back = -front + 9
    const load = long - 52
    fillBox(ctx, back, -side + 6, load, wide - 12, 6, 'rgba(0,0,0,0.22)')
    stroke(ctx, 'rgba(255,255,255,0.3)', 1.5)
    ctx.strokeStyle = 'rgba(255,255,255,0.16)'
    ctx.lineWidth = 2
    ctx.beginPath()
    for (let k = 1; k < 6; k++) {
      ctx.moveTo(back + (k * load) / 6, -side + 11)
      ctx.lineTo(back + (k * load) / 6, side - 11)
    }
    ctx.stroke()
    return
  }
  pane(front - 28, -14, 6)
  pane(-front + 26, 11, 6)
  ctx.fillStyle = glass
  for (const y of [-side + 7, side - 11]) {
    fillBox(ctx, -front + 41, y, long - 87, 4, 2)
  }
  fillBox(ctx, -front + 39, -side + 14, long - 83, wide - 28, 7, 'rgba(255,255,255,0.14)')
}

export function drawSide({ text }: Env, { moves, level }: Game, lv: number) {
  text(`Level ${lv + 1}`, 682, 130, 26, CORAL)
  text(moves, 682, 190, 48)
  text('moves', 682, 225, 14, '#b2bec3')
  text(`Best: ${level.par}`, 682, 246, 16, GOLD)
}
