import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import {
  aimAt,
  CENTRE,
  type Event,
  hold,
  type Match,
  newMatch,
  playerThrow,
  reticle,
  SCALE,
  startLeg,
  step,
} from './match'
import { OPTS, optPoint } from './rules'

const STILL = { x: 0, y: 0 }
/** No scatter: the normal draws come out as 0. */
const steady = { rand: (a: number, b: number) => (a === 0 ? 0.25 : (a + b) / 2) }

function run(match: Match, seconds: number, chance = steady): Event[] {
  const events: Event[] = []
  for (let t = 0; t < seconds; t += 1 / 60) events.push(...step(match, 1 / 60, STILL, chance))
  return events
}

/** The player hits exactly this bed. */
function hit(match: Match, label: string): Event[] {
  const { x, y } = optPoint(OPTS.find(bed => bed.label === label)!)
  const to = { x: CENTRE.x + SCALE * x, y: CENTRE.y + SCALE * y }
  hold(match)
  aimAt(match, to.x, to.y)
  const off = reticle(match)
  aimAt(match, 2 * to.x - off.x, 2 * to.y - off.y)
  return [...playerThrow(match, steady), ...run(match, 0.3)].filter(
    ({ kind }) => kind !== 'thrown' && kind !== 'landed',
  )
}

function leg(rival: number, rem: number): Match {
  const match = newMatch()
  startLeg(match, rival)
  match.rem[0] = match.turnStart = rem
  return match
}

it('takes a busted turn back, but not out of the average', () => {
  const match = leg(0, 60)
  expect(hit(match, 'S20')).toEqual([])
  expect(hit(match, 'T20')).toEqual([{ kind: 'bust' }])
  expect(match.rem).toEqual([60, 501])
  expect(match.avg[0]).toEqual({ points: 20, darts: 2 })
  run(match, 1.5)
  expect([match.thrower, match.phase]).toEqual([1, 'ai'])
})

it('pays a checkout by rival and turn, and ends the leg once', () => {
  const match = leg(1, 40)
  expect(hit(match, 'D20')).toMatchObject([{ kind: 'checkout', who: 0, total: 40, bonus: 680 }])
  expect(run(match, 10)).toEqual([{ kind: 'finished', who: 0 }])
})

it('counts a whole turn and hands over', () => {
  const match = leg(0, 501)
  const events = ['T20', 'T20', 'T20'].flatMap(bed => hit(match, bed))
  expect(events).toEqual([{ kind: 'turn', who: 0, total: 180 }])
  expect(match.rem[0]).toBe(321)
  expect(playerThrow(match, steady)).toEqual([])
})

it('plays stronger the higher the rival stands, at any frame rate', () => {
  const average = (rival: number, fps: number) => {
    const match = newMatch()
    const chance = dice(9)
    startLeg(match, rival)
    for (let n = 0; n < fps * 400; n++) {
      if (match.phase === 'aim') Object.assign(match, { phase: 'turnEnd', waitT: 0 })
      if (match.rem[1] < 200) match.rem[1] = 501
      step(match, 1 / fps, STILL, chance)
    }
    return (3 * match.avg[1].points) / match.avg[1].darts
  }
  const ladder = [0, 1, 2, 3, 4].map(rival => average(rival, 30))
  expect(ladder).toEqual([...ladder].sort((a, b) => a - b))
  expect(ladder[4]).toBeGreaterThan(ladder[0] + 20)
  expect(Math.abs(average(4, 120) - ladder[4])).toBeLessThan(8)
})
