import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { aim, newBrain, predictY } from './computer'
import { LEVELS, PRO } from './levels'
import { LEFT, RIGHT, W } from './rink'
import { type Event, type Match, newMatch, step, WIN } from './rules'

const FRAME = 1 / 60
type Body = Match['me']
const mirror = <Thing extends Body>(body: Thing): Thing => ({ ...body, x: W - body.x, vx: -body.vx })

/** A skilled player: thinks like the best rival, seen in a mirror, with a quicker hand. */
function playMatch(level: number, seed: number, quickness: number) {
  const { rand } = dice(seed)
  const match = newMatch(level, rand)
  const brain = newBrain()
  for (let frame = 0; !match.over && frame < 60 * 600; frame++) {
    const { me, ai, puck, goals } = match
    const seen = {
      ...match,
      level: PRO,
      goals: { me: 0, ai: goals.ai },
      puck: mirror(puck),
      me: mirror(ai),
      ai: mirror(me),
    }
    const { x, y, speed } = aim(seen, brain, FRAME, rand)
    const way = Math.hypot(W - x - me.x, y - me.y) || 1
    const k = match.countdown > 0 ? 0 : Math.min(1, (quickness * speed * FRAME) / way)
    match.hand = { x: me.x + k * (W - x - me.x), y: me.y + k * (y - me.y) }
    step(match, FRAME, rand)
  }
  return match
}

it.each(LEVELS.map(({ name }, i) => [name, i] as const))('lets a skilled player beat %s, not every time', (_, lvl) => {
  const matches = Array.from({ length: 8 }, (_, seed) => playMatch(lvl, seed + 1, 1.3))
  const results = matches.map(({ goals }) => goals.me === WIN)
  expect(new Set(results).size).toBe(2)
  expect(matches.every(({ over }) => over)).toBe(true)
})

/** A live match on Easy with the mallets out of the way. */
function live(puck: Partial<Match['puck']>, changes: Partial<Match> = {}): Match {
  const match = newMatch(0, dice(1).rand)
  match.me.y = match.ai.y = 500
  Object.assign(match.puck, puck)
  return Object.assign(match, { countdown: 0 }, changes)
}

/** Plays on with a still hand. */
function play(match: Match, seconds: number, rate = 60): Event[] {
  const events: Event[] = []
  for (let i = 0; i < seconds * rate && !match.over; i++) events.push(...step(match, 1 / rate, dice(i).rand))
  return events
}

it.each<[string, Partial<Match>, number, Partial<Event>]>([
  ['a plain goal', {}, 500, { label: 'GOAL!', points: 100 }],
  ['a rocket', {}, 980, { label: 'ROCKET GOAL!', points: 150 }],
  ['a bank shot after a rally', { banked: true, lastTouch: 'me', rally: 6 }, 980, { label: 'BANK SHOT!', points: 285 }],
  ['a streak', { streak: 2 }, 500, { label: 'GOAL! x3', points: 175 }],
  ['a match point', { goals: { me: 5, ai: 2 } }, 500, { label: 'GOAL! • Match point' }],
  ['the equaliser', { goals: { me: 5, ai: 6 } }, 500, { label: 'GOAL! • SUDDEN DEATH' }],
])('pays for %s', (_, changes, vx, goal) => {
  const events = play(live({ x: 740, y: 300, vx }, changes), 0.3)
  expect(events.find(({ kind }) => kind === 'goal')).toMatchObject({ side: 'me', ...goal })
})

it('pays more for a shutout, and ends the match', () => {
  const match = live({ x: 740, y: 300, vx: 500 }, { goals: { me: 6, ai: 0 } })
  expect(play(match, 0.3).at(-1)).toEqual({ kind: 'over', won: true, margin: 350, shutout: 500 })
})

it('keeps the puck on the rounded rink, and lets it go on into a goal', () => {
  for (let i = 0; i < 60; i++) {
    const match = live({ x: 200 + 6 * i, y: 300, vx: 1400 * Math.cos(i), vy: 1400 * Math.sin(i) })
    let inGoal = 0
    for (let n = 0; n < 120; n++) {
      play(match, FRAME)
      if (match.countdown > 0) break
      const { x, y } = match.puck
      const depth = Math.max(LEFT - x, x - RIGHT)
      if (inGoal) expect(depth).toBeGreaterThan(inGoal)
      inGoal = Math.max(0, depth)
      // How far the puck is outside the rectangle between the four corners' centres.
      const out = Math.hypot(Math.max(0, Math.abs(x - 400) - 316), Math.max(0, Math.abs(y - 300) - 216))
      if (!inGoal) expect(out).toBeLessThan(52.1)
    }
  }
})

it('hits as hard as the hand moves, at any frame rate', () => {
  const speeds = [30, 60, 144].map(rate => {
    const match = live({ x: 300, y: 300 })
    match.me = { x: 200, y: 300, vx: 0, vy: 0 }
    let touch: Event | undefined
    for (let i = 1; !touch; i++) {
      match.hand = { x: 200 + (400 * i) / rate, y: 300 }
      touch = step(match, 1 / rate, dice(i).rand).find(({ kind }) => kind === 'touch')
    }
    return (touch as Extract<Event, { kind: 'touch' }>).speed
  })
  for (const speed of speeds) expect(Math.abs(speed - 400)).toBeLessThan(60)
})

it('nudges a puck that has come to rest', () => {
  // Behind the player's mallet, where the rival never goes.
  const match = live({ x: 100, y: 100 })
  expect(play(match, 4.1).map(({ kind }) => kind)).toEqual(['nudge'])
  expect(match.puck.vx).toBeGreaterThan(0)
})

it.each([
  [{ x: 400, y: 300, vx: 100, vy: 0 }, 300],
  [{ x: 400, y: 300, vx: 100, vy: 100 }, 536],
  [{ x: 400, y: 300, vx: 0.5, vy: 900 }, 300],
])('foresees the way of the puck', (puck, y) => expect(predictY(puck, 700)).toBeCloseTo(y))
