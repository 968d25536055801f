/** What only the screen knows of a race: the camera, and what flies and lies about in the world. */
import type { Env } from '../../../contract'
import type { Point } from '../../../kit/basics/geometry'
import { closing } from '../../../kit/play/pace'
import { type Kart, MINI, SUPER } from '../karts'
import type { Race } from '../race'
import { nearest, TW } from '../tracks'
import { type Ground, makeGround, makeTrees, skid, type Tree } from './track'

export type Spark = Point & { vx: number; vy: number; life: number; full: number; size: number; col: string }

export type View = {
  ground: Ground
  trees: Tree[]
  /** The world's point in the middle of the canvas. */
  cam: Point
  sparks: Spark[]
  t: number
  /** Seconds left of the help. */
  hintT: number
}

export function makeView(race: Race, { rand }: Env): View {
  return {
    ground: makeGround(race.track, race.trackI),
    trees: makeTrees(race.track, rand),
    cam: { x: 0, y: 0 },
    sparks: [],
    t: 0,
    hintT: race.trackI ? 3 : 8,
  }
}

/** Where a point of the world is on the canvas. */
export const onScreen = ({ cam }: View, { W, H }: Env, { x, y }: Point): Point => ({
  x: x + Math.round(W / 2 - cam.x),
  y: y + Math.round(H / 2 - cam.y),
})

/** The colours that tell which turbo a release would give. */
function driftColors(charge: number): string[] {
  if (charge > SUPER) return ['#ff7bff', '#fff']
  return charge > MINI ? ['#6fd3ff', '#fff'] : ['#ffd84f']
}

export function advance(view: View, race: Race, dt: number, { rand }: Env) {
  const { cam, sparks } = view
  const [player] = race.karts
  view.t += dt
  view.hintT -= dt
  cam.x += (player.x + 0.35 * player.vx - cam.x) * closing(5, dt)
  cam.y += (player.y + 0.35 * player.vy - cam.y) * closing(5, dt)

  const spray = (from: Point, rate: number, cols: string[], size: number, life: number, speed: number) => {
    if (rand(0, 1) >= rate * dt) return
    const col = cols[Math.floor(rand(0, cols.length))]
    const way = { vx: rand(-speed, speed), vy: rand(-speed, speed) }
    sparks.push({ x: from.x + rand(-5, 5), y: from.y + rand(-5, 5), ...way, life, full: life, size, col })
  }
  for (const kart of race.karts) {
    const tail = behind(kart, 17)
    if (kart.boost > 0) spray(tail, 36, ['#ffd84f', '#ff9f43'], 5, 0.35, 50)
    if (kart.drift) {
      spray(tail, 48, driftColors(kart.charge), 4, 0.4, 90)
      skid(view.ground, kart, dt)
    }
    const dusty = Math.abs(kart.speed) > 60 && nearest(race.track, kart.idx, kart).d > TW / 2
    if (dusty) spray(tail, 30, ['rgba(225,205,165,0.7)'], 8, 0.5, 25)
  }
  for (const rocket of race.rockets) spray(rocket, 42, ['#c9ced6', '#8b919c'], 6, 0.5, 20)
  for (const spark of sparks) {
    spark.life -= dt
    spark.x += spark.vx * dt
    spark.y += spark.vy * dt
  }
  view.sparks = sparks.filter(({ life }) => life > 0)
}

const behind = ({ x, y, a }: Kart, way: number): Point => ({ x: x - way * Math.cos(a), y: y - way * Math.sin(a) })
