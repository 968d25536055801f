/** After a win the cards jump off the foundations, kings first, and bounce off the table. */
import type { Point } from '../../kit/basics/geometry'
import { CARD, type TableCard } from './places'

type Jumper = { card: TableCard; x: number; y: number; vx: number; vy: number; trail: Point[] }
export type Cascade = ReturnType<typeof makeCascade>

/** Fixed steps, so that the trails are as long on every screen. */
const TICK = 1 / 60
const FIRST = 0.4
const PAUSE = 0.09
const GRAVITY = 900
const BOUNCE = 0.78
const TRAIL = 6

export function makeCascade(found: readonly TableCard[][], floor: number, rand: (a: number, b: number) => number) {
  const jumpers: Jumper[] = []
  const waiting = found[0].flatMap((_, depth) => found.map(cards => cards[cards.length - 1 - depth]))
  let next = FIRST
  let time = 0

  function tick() {
    next -= TICK
    const card = next <= 0 && waiting.shift()
    if (card) {
      next += PAUSE
      const vx = rand(120, 320) * (rand(0, 1) < 0.5 ? -1 : 1)
      jumpers.push({ card, x: card.x, y: card.y, vx, vy: -rand(0, 200), trail: [] })
    }
    for (const jumper of jumpers) {
      jumper.trail.push({ x: jumper.x, y: jumper.y })
      if (jumper.trail.length > TRAIL) jumper.trail.shift()
      jumper.vy += GRAVITY * TICK
      jumper.x += jumper.vx * TICK
      jumper.y += jumper.vy * TICK
      if (jumper.y > floor - CARD.h) {
        jumper.y = floor - CARD.h
        jumper.vy *= -BOUNCE
      }
    }
  }

  return {
    jumpers,
    step(dt: number) {
      for (time += dt; time >= TICK; time -= TICK) tick()
    },
  }
}
