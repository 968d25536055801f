import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { think } from './computer'
import { bump, type Control, drive, IDLE, type Kart } from './karts'
import { type Event, points, type Race, startRace, step, useItem } from './race'
import { beside, buildTrack, sampleAt, TRACKS } from './tracks'

const FRAME = 1 / 60
const GAS: Control = { gas: 1, steer: 0, drift: false }

/** A race on its way. */
function racing(trackI = 0): Race {
  const race = startRace(trackI, dice(1))
  race.count = 0
  return race
}

function play(race: Race, seconds: number, control = IDLE, chance = dice(1)): Event[] {
  for (let i = 0; i < seconds * 60 && !race.over; i++) step(race, FRAME, control, chance)
  return race.events.splice(0)
}

const kinds = (events: Event[]) => events.map(({ kind }) => kind)

it('closes every circuit smoothly through its control points', () => {
  expect(TRACKS.map(circuit => buildTrack(circuit).path.length)).toEqual([144, 176, 192])
  for (const circuit of TRACKS) {
    const { path, L } = buildTrack(circuit)
    expect([path[16].x, path[16].y]).toEqual(circuit.pts[1])
    expect(path.at(-1)!.cum + path.at(-1)!.len).toBeCloseTo(L)
    expect(Math.max(...path.map(({ len }) => len))).toBeLessThan(90)
  }
})

it.each([0, 1, 2])('is finished by all rivals on circuit %i, whatever they throw at each other', trackI => {
  for (let seed = 1; seed <= 6; seed++) {
    const race = racing(trackI)
    // Nobody holds the wheel of the player's kart: it stands in the way.
    play(race, 200, IDLE, dice(seed))
    expect(race.karts.map(({ done }) => !!done)).toEqual([false, true, true, true])
    expect(
      race.karts
        .map(({ done }) => done?.place)
        .slice(1)
        .sort(),
    ).toEqual([0, 1, 2])
  }
})

it.each([0, 1, 2])('ends on circuit %i three seconds after the player has come in', trackI => {
  const race = racing(trackI)
  const chance = dice(trackI)
  while (!race.over) step(race, FRAME, think(race.karts[0], race.track, FRAME, chance), chance)
  const { time, place } = race.karts[0].done!
  expect(race.time - time).toBeCloseTo(3, 1)
  expect(race.events.splice(0).filter(({ kind }) => kind === 'lap' || kind === 'finish')).toEqual([
    { kind: 'lap', lap: 2 },
    { kind: 'lap', lap: 3 },
    { kind: 'finish' },
  ])
  expect(place).toBeLessThan(4)
})

it('counts down and lets nobody go before', () => {
  const race = startRace(0, dice(1))
  const { x } = race.karts[1]
  expect(play(race, 3.4, GAS).map(event => event.kind === 'count' && event.left)).toEqual([2, 1, 0])
  expect(race.karts[1].x).toBe(x)
  play(race, 1, GAS)
  expect(race.karts[1].x).toBeGreaterThan(x + 50)
})

it('gives no lap for driving to and fro over the line', () => {
  const race = racing()
  const kart = race.karts[0]
  race.karts = [kart]
  for (let i = 0; i < 10; i++) {
    for (const at of [2, -2]) {
      Object.assign(kart, beside(sampleAt(race.track, at), 0), { vx: 0, vy: 0 })
      play(race, FRAME)
    }
  }
  expect(kart.lap).toBe(0)
  expect(kart.prog).toBeLessThan(0)
})

it.each([
  [0.6, undefined, 0],
  [1, 'mini', 0.6],
  [1.8, 'super', 1.1],
])('pays a drift of %f s with %s', (seconds, feat, boost) => {
  const kart: Kart = { ...racing().karts[0], vx: 300, a: 0 }
  expect(drive(kart, FRAME, { gas: 1, steer: 1, drift: true }, false)).toBe('drift')
  // Steering against it does not end it.
  for (let t = 0; t < seconds; t += FRAME) drive(kart, FRAME, { gas: 1, steer: -1, drift: true }, false)
  expect(kart.a).toBeGreaterThan(1)
  expect(drive(kart, FRAME, GAS, false)).toBe(feat)
  expect(kart.boost).toBeCloseTo(boost)
})

it.each([30, 60, 144])('drives as fast at %i frames a second', rate => {
  const top = (offTrack: boolean, boost = 0) => {
    const kart: Kart = { ...racing().karts[0], a: 0, boost }
    for (let t = 0; t < 2; t += 1 / rate) drive(kart, 1 / rate, GAS, offTrack)
    return kart.speed
  }
  expect(Math.abs(top(false) - 330)).toBeLessThan(15)
  expect(Math.abs(top(true) - 150)).toBeLessThan(15)
  expect(Math.abs(top(false, 9) - 470)).toBeLessThan(15)
})

it('pushes touching karts apart and takes their speed once', () => {
  const [a, b] = racing().karts
  Object.assign(a, { x: 0, y: 0, vx: 100, vy: 0 })
  Object.assign(b, { x: 20, y: 0, vx: 0, vy: 0 })
  expect(bump(a, b)).toBe(true)
  expect([a.x, b.x, a.vx, b.vx]).toEqual([-4, 24, 20, 80])
  expect(bump(a, b)).toBe(false)
})

it('sends a rocket after the kart ahead, and spins whoever meets oil', () => {
  const race = racing()
  const [me, rival] = race.karts
  race.karts = [me, rival]
  Object.assign(me, beside(race.track.path[10], 0), { idx: 10, item: 'rocket', a: 0 })
  Object.assign(rival, beside(race.track.path[13], 20), { idx: 13, prog: 900 })
  useItem(race, me)
  expect(kinds(play(race, 1.5))).toEqual(['used', 'blast'])
  me.item = 'oil'
  useItem(race, me)
  Object.assign(me, { x: me.x - 30 })
  expect(kinds(play(race, 0.1))).toEqual(['used', 'spin'])
  expect(race.spills).toHaveLength(0)
})

it('scores place and time', () => {
  expect(points({ place: 0, time: 90 })).toBe(1550)
  expect(points({ place: 3, time: 250 })).toBe(200)
})
