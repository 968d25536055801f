import { expect, it } from 'vitest'
import { build, COURSES, lineX } from './courses'
import { type Event, finalScore, type Hands, newRace, type Race, step, timeText } from './rules'

const STRAIGHT: Hands = { steer: 0, tuck: false, brake: false }

/** Skis until the run is over; `pilot` decides anew in every frame. */
function ski(race: Race, pilot: (race: Race) => Partial<Hands>, rate = 60): Event[] {
  const events: Event[] = []
  for (let i = 0; i < 180 * rate && race.state !== 'over'; i++) {
    events.push(...step(race, 1 / rate, { ...STRAIGHT, ...pilot(race) }))
  }
  return events
}

/** Steers along the racing line, looking a little ahead, and brakes for sharp turns. */
function racer({ skier, slope }: Race): Partial<Hands> {
  const ahead = 60 + 0.2 * skier.speed
  const off = Math.atan2(skier.x - lineX(slope.gates, skier.y + ahead), ahead) - skier.angle
  const turn = Math.abs(Math.atan2(lineX(slope.gates, skier.y + 250) - lineX(slope.gates, skier.y), 250))
  const brake = skier.speed > 560 - 380 * turn
  return { steer: Math.abs(off) < 0.04 ? 0 : Math.sign(off), brake, tuck: !brake }
}

it.each(COURSES.map(({ name }, i) => [name, i] as const))('lets a good skier through %s clean', (_, i) => {
  for (const rate of [60, 144]) {
    const race = newRace(i)
    const events = ski(race, racer, rate)
    expect(events.some(({ kind }) => kind === 'crash')).toBe(false)
    expect(race).toMatchObject({ missed: 0, passed: COURSES[i].gates, penalty: 0 })
    expect(race.time).toBeLessThan(1.1 * race.slope.par)
  }
})

it('lays out each course from its seed', () => {
  const slopes = COURSES.map((_, i) => build(i))
  expect(slopes.map(({ trees }) => trees.length)).toEqual([45, 100, 80, 140, 190])
  expect(slopes.map(({ moguls }) => moguls.length)).toEqual([4, 4, 19, 11, 12])
  expect(slopes[0].jumps[0].y).toBe(slopes[0].gates[8].y + 160)
})

it.each([
  [9.996, '0:10.00'],
  [59.996, '1:00.00'],
  [75.5, '1:15.50'],
  [5, '0:05.00'],
])('writes %f seconds as %s', (seconds, text) => expect(timeText(seconds)).toBe(text))

it('pays for time, gates and the course', () => {
  expect(finalScore({ ...newRace(0), time: 20, passed: 16 })).toBe(1166)
})

it('disqualifies at the sixth missed gate', () => {
  const race = newRace(0)
  race.slope.trees = []
  const events = ski(race, () => ({ target: -400 }))
  expect(events.filter(({ kind }) => kind === 'gate')).toHaveLength(race.passed + 6)
  expect(events.at(-1)).toEqual({ kind: 'over', won: false, text: 'Disqualified — missed 6 gates on Bunny Hill' })
})

it('gets up again between two trees and at the fence', () => {
  for (const [x, trees] of [
    [213, [200, 250]],
    [26, [30]],
  ] as const) {
    const race = newRace(0)
    race.slope.trees = trees.map(x => ({ x, y: 300, s: 1.3, hit: false }))
    race.skier.x = x
    expect(ski(race, () => ({})).filter(({ kind }) => kind === 'crash').length).toBe(trees.length)
    expect(race.skier.y).toBeGreaterThan(1000)
  }
})
