import { describe, expect, it } from 'vitest'
import { advance, die, newRun, type Run, stagePoints, timeText } from './run'
import { BODY_H, type Brick } from './stage'
import { newPlayer } from './step'

const DT = 1 / 60
const named = (run: Run, kind: Brick['kind']) => run.course.bricks.find(brick => brick.kind === kind)!

/** A run whose runner rests on the first brick of a kind. */
function on(stage: number, kind: Brick['kind']): Run {
  const run = newRun(stage)
  const { x, y, w } = named(run, kind)
  run.player.x = x + w / 2 - 12
  run.player.y = y - BODY_H
  advance(run, 0, DT)
  expect(run.player.ground?.kind).toBe(kind)
  return run
}

function wait(run: Run, seconds: number, dir: -1 | 0 | 1 = 0) {
  const events = []
  for (let t = 0; t < seconds - 1e-9; t += DT) events.push(advance(run, dir, DT))
  return events
}

describe('obby-run', () => {
  it('jumps equally high at every frame rate', () => {
    const heights = [20, 30, 60, 144].map(rate => {
      const run = newRun(0)
      advance(run, 0, 1 / rate)
      run.jumpEdge = true
      let top = 440
      for (let frame = 0; frame < rate; frame++) {
        advance(run, 0, 1 / rate)
        top = Math.min(top, run.player.y + BODY_H)
      }
      return 440 - top
    })
    for (const height of heights) expect(Math.abs(height - 105.8)).toBeLessThan(1)
  })

  it.each([
    ['a moment before landing', 0.1, true],
    ['too early', 0.2, false],
  ])('keeps a jump pressed %s', (_, early, jumps) => {
    const run = newRun(0)
    run.player.y -= 0.5 * 1900 * early ** 2
    run.jumpEdge = true
    expect(wait(run, 0.3).includes('jump')).toBe(jumps)
  })

  it.each([
    [0.05, true],
    [0.15, false],
  ])('allows a jump %f s after the edge: %s', (late, jumps) => {
    const run = newRun(0)
    advance(run, 0, DT)
    run.player.x = 201
    advance(run, 1, DT)
    wait(run, late)
    run.jumpEdge = true
    expect(advance(run, 0, DT) === 'jump').toBe(jumps)
  })

  it('carries who stands on a mover or a belt', () => {
    for (const stage of [5, 14]) {
      const run = on(stage, 'mover')
      const mover = named(run, 'mover')
      const { x, y } = mover
      const offset = run.player.x - x
      wait(run, 1.2)
      expect(Math.hypot(mover.x - x, mover.y - y)).toBeGreaterThan(100)
      expect(run.player.ground).toBe(mover)
      expect(run.player.x - mover.x).toBeCloseTo(offset)
    }
    const belt = on(3, 'conveyor')
    const { x } = belt.player
    wait(belt, 1)
    expect(belt.player.x - x).toBeCloseTo(-110)
  })

  it('lets a crumble block go after half a second and brings it back whole', () => {
    const run = on(7, 'crumble')
    wait(run, 0.45)
    expect(run.player.ground?.kind).toBe('crumble')
    wait(run, 0.2)
    expect(run.player.ground).toBeUndefined()
    run.player = newPlayer(run.course)
    wait(run, 2.6)
    expect(named(run, 'crumble')).toMatchObject({ trig: -1, gone: 0 })
  })

  it('finishes who reaches the pad while touching lava', () => {
    const run = newRun(1)
    const { x, y } = run.course.fin
    Object.assign(named(run, 'lava'), { x, y: y - 20 })
    Object.assign(run.player, { x: x + 20, y: y - BODY_H })
    expect(advance(run, 0, DT)).toBe('finish')
  })

  it('starts again with the stage in its rhythm, and jumps if that was asked for meanwhile', () => {
    const run = newRun(5)
    wait(run, 1)
    die(run)
    run.jumpEdge = true
    expect(wait(run, 0.7)).toContain('respawn')
    expect(run.course.t).toBeCloseTo(run.stageT)
    expect(named(run, 'mover').x).toBeGreaterThan(400)
    expect(wait(run, 0.05)).toContain('jump')
  })

  it('writes times and counts points', () => {
    expect([7.5, 65.25, 59.96].map(timeText)).toEqual(['0:07.5', '1:05.3', '1:00.0'])
    expect([0, 10, 20, 99].map(stageT => stagePoints({ stageT } as Run))).toEqual([400, 250, 100, 100])
  })
})
