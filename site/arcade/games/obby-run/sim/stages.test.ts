import { describe, expect, it } from 'vitest'
import { buildStage, place, type Stage } from './stage'
import { STAGES } from './stages'
import { type Input, newPlayer, type Player, step } from './step'

const DT = 1 / 60
/** Steps for which one decision holds. */
const HOLD = 4

type Node = { p: Player; t: number; crumbles: [number, number][]; reached: number; value: number }

function restore(stage: Stage, node: Node): Player {
  stage.t = node.t
  place(stage)
  const crumbles = node.crumbles[Symbol.iterator]()
  for (const brick of stage.bricks) if (brick.kind === 'crumble') [brick.trig, brick.gone] = crumbles.next().value!
  return { ...node.p }
}

/** Prefers who got further along the bricks, then who is nearer to the next one, then who got there sooner. */
function take(stage: Stage, p: Player, before: number, launched = false): Node {
  const pad = launched && stage.bricks.findIndex(({ kind, x, w }) => kind === 'pad' && p.x + 24 > x && p.x < x + w)
  const reached = Math.max(before, pad || (p.ground ? stage.bricks.indexOf(p.ground) : 0))
  const next = stage.bricks.slice(reached + 1).find(({ kind }) => !kind.includes('lava')) ?? stage.fin
  const away = Math.max(next.x - p.x - 24, p.x - next.x - next.w, 0) + 0.5 * Math.abs(next.y - p.y - 34)
  const crumbles = stage.bricks.flatMap(brick =>
    brick.kind === 'crumble' ? [[brick.trig, brick.gone] as [number, number]] : [],
  )
  return { p, t: stage.t, crumbles, reached, value: 1000 * reached - away - 20 * stage.t }
}

/** Looks for a way to the finish by playing it; gives the seconds that it took, or nothing. */
function solve(index: number): number | undefined {
  const stage = buildStage(index)
  const open = [take(stage, newPlayer(stage), 0)]
  const seen = new Set<string>()
  for (let tries = 0; open.length && tries < 30000; tries++) {
    const best = open.reduce((best, node, i) => (node.value > open[best].value ? i : best), 0)
    const [node] = open.splice(best, 1)
    for (const dir of [1, 0, -1] as const) {
      for (const jump of node.p.ground ? [false, true] : [false]) {
        const player = restore(stage, node)
        const event = hold(player, stage, { dir, jump })
        if (event === 'finish') return stage.t
        const key = [player.x / 20, player.y / 20, player.vx / 60, player.vy / 100, stage.t / 0.25]
          .map(Math.round)
          .join()
        if (event === 'dead' || seen.has(key)) continue
        seen.add(key)
        open.push(take(stage, player, node.reached, event === 'pad'))
      }
    }
  }
  return undefined
}

function hold(p: Player, stage: Stage, { dir, jump }: Input) {
  let launched: 'pad' | undefined
  for (let i = 0; i < HOLD; i++) {
    const event = step(p, stage, { dir, jump: jump && i === 0 }, DT)
    if (event === 'dead' || event === 'finish') return event
    if (event === 'pad') launched = event
  }
  return launched
}

describe('stages', () => {
  it.each(STAGES.map(({ name }, i) => [i, name] as const))('has a way through stage %i, %s', i => {
    expect(solve(i)).toBeLessThan(40)
  })
})
