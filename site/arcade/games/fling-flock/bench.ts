/*
 * Measures the physics on the last level by running it 50,000 steps at a time on one world that is
 * never rebuilt. The end state is checked before the speed is returned, since a fallen or sleeping
 * fort would give a false figure.
 */
import { buildLevel } from './sim/builder'
import { physStep } from './sim/engine'
import { LEVELS } from './sim/levels'

const STEPS = 50000

export const benches = { 'physics of the largest fort, kept awake': physics }

/** The best of five runs: other work on the machine only ever makes it slower. */
function physics(): string {
  const world = buildLevel(LEVELS.length - 1, (a, b) => (a + b) / 2)
  const keep = world.bodies.find(b => b.blob?.tier === 3)!
  let fastest = Infinity
  for (let run = 0; run < 5; run++) {
    const start = performance.now()
    for (let i = 0; i < STEPS; i++) {
      // Reset before each step, so that resting bodies stay in the calculation.
      for (const b of world.bodies) b.sleepT = 0
      physStep(world)
    }
    fastest = Math.min(fastest, performance.now() - start)
  }
  const awake = world.bodies.every(b => b.static || !b.sleep)
  if (!awake || world.arbiters.length < world.bodies.length || Math.abs(keep.y + keep.r) > 1) {
    throw new Error('the fort fell, or fell asleep')
  }
  return `${Math.round((1000 * STEPS) / fastest).toLocaleString('en')} steps a second with ${world.bodies.length} bodies`
}
