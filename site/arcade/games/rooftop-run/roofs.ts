/** The city, built roof by roof as the run goes on. Positions are pixels along the city; twelve make a metre. */
import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { fly, reach, takeOff } from './jump'

export const SIGN_WIDTH = 58
/** How far above its roof a sign ends: room for a slide, not for a runner. */
export const SIGN_CLEAR = 34
const WORDS = ['OPEN', 'NOODLES', '24H', 'HOTEL', 'KARAOKE', 'RAMEN', 'BAR', 'ARCADE']
const NEON = ['#ff4fa3', '#4ff0ff', '#ffe14f', '#8aff6b', '#b98bff']
/** From a coin to the next in a row, and how far coins hang above the feet. */
const COIN_GAP = 34
const COIN_HEIGHT = 26

export type Sign = { x: number; text: string; color: string }
/** `y` is the roof's top; the seed decorates it. */
export type Roof = { x: number; w: number; y: number; seed: number; sign?: Sign }
export type Chance = Pick<Helpers, 'rand' | 'randInt'>

export const firstRoof = (): Roof => ({ x: -300, w: 1250, y: 330, seed: 7 })

/** The next roof, as far away as a jump at this speed can clear. */
export function nextRoof(last: Roof, metres: number, speed: number, { rand, randInt }: Chance): Roof {
  const y = clamp(last.y + randInt(-70, 100), 230, 385)
  const jump = reach(speed, y - last.y)
  const widest = Math.max(80, 0.7 * jump - 30) * (metres < 80 ? 0.7 : 1)
  const gap = rand(Math.min(widest, 60 + 0.08 * speed), widest)
  const w = rand(260, 700) + 0.6 * speed
  const roof: Roof = { x: last.x + last.w + gap, w, y, seed: randInt(0, 999) }
  // Beyond the place where a full jump lands, with time to see the sign and to slide.
  const signMin = Math.max(180, jump - gap + 0.3 * speed + 40)
  if (w >= signMin + 320 && metres > 60 && rand(0, 1) < 0.6) {
    roof.sign = { x: roof.x + rand(signMin, w - 300), text: WORDS[randInt(0, 7)], color: NEON[randInt(0, 4)] }
  }
  return roof
}

/** Coins along a full jump onto the roof, in a row on it, or none. */
export function coinsFor(last: Roof, roof: Roof, speed: number, { rand, randInt }: Chance): Point[] {
  if (rand(0, 1) < 0.5) return arc(last, roof, speed)
  if (rand(0, 1) >= 0.7) return []
  const count = randInt(4, 7)
  const from = roof.x + rand(60, Math.max(70, roof.w - 60 - COIN_GAP * count))
  const row = Array.from({ length: count }, (_, i) => ({ x: from + COIN_GAP * i, y: roof.y - COIN_HEIGHT }))
  const { sign } = roof
  return sign ? row.filter(({ x }) => Math.abs(x - sign.x - SIGN_WIDTH / 2) > 70) : row
}

function arc(last: Roof, roof: Roof, speed: number): Point[] {
  const coins: Point[] = []
  const body = takeOff(last.y)
  let x = last.x + last.w - 0.06 * speed
  for (let i = 1; ; i++) {
    fly(body, 1 / 60, true)
    x += speed / 60
    if (x > roof.x + 40 || (body.vy > 0 && body.y > roof.y - 30)) return coins
    if (i % 5 === 0) coins.push({ x, y: body.y - COIN_HEIGHT })
  }
}
