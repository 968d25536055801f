/** Judges the player: how well each note was hit, what that is worth, and when the energy is out. */
import type { Note } from './songs'

/** Seconds off the beat up to which a press is perfect, good, or at least meant for the note. */
const PERFECT = 0.05
const GOOD = 0.11
const BAD = 0.16

export type Run = {
  notes: Note[]
  /** The first note that is still waiting. */
  first: number
  combo: number
  maxCombo: number
  /** Energy, 0 to 100, and what a miss takes of it. */
  health: number
  toll: number
  perfects: number
  goods: number
  misses: number
}

export type Event =
  | { kind: 'hit'; lane: number; perfect: boolean; points: number }
  /** `failed`: the energy is out. */
  | { kind: 'miss' | 'failed' }

export const newRun = (notes: Note[], toll: number): Run => ({
  notes,
  first: 0,
  combo: 0,
  maxCombo: 0,
  health: 100,
  toll,
  perfects: 0,
  goods: 0,
  misses: 0,
})

/** A press in a lane, `t` seconds into the song. Far from any note it is free. */
export function press(run: Run, lane: number, t: number): Event[] {
  let target: Note | undefined
  const off = (note: Note) => Math.abs(note.t - t)
  for (let i = run.first; i < run.notes.length && run.notes[i].t - t <= BAD; i++) {
    const note = run.notes[i]
    if (note.lane === lane && note.state === 'waiting' && (!target || off(note) < off(target))) target = note
  }
  if (!target) return []
  if (off(target) > GOOD) return miss(run, target)
  const perfect = off(target) <= PERFECT
  target.state = 'hit'
  run.maxCombo = Math.max(run.maxCombo, ++run.combo)
  run.health = Math.min(100, run.health + (perfect ? 2 : 1))
  if (perfect) run.perfects++
  else run.goods++
  const points = Math.round((perfect ? 300 : 120) * (1 + Math.min(run.combo, 100) / 50))
  return [{ kind: 'hit', lane, perfect, points }]
}

function miss(run: Run, note: Note): Event[] {
  note.state = 'missed'
  run.misses++
  run.combo = 0
  run.health = Math.max(0, run.health - run.toll)
  return run.health ? [{ kind: 'miss' }] : [{ kind: 'miss' }, { kind: 'failed' }]
}

/** Notes that can no longer be hit at song time `t` are missed. */
export function pass(run: Run, t: number): Event[] {
  const events: Event[] = []
  for (; run.first < run.notes.length && run.health; run.first++) {
    const note = run.notes[run.first]
    if (note.state !== 'waiting') continue
    if (t - note.t <= BAD) break
    events.push(...miss(run, note))
  }
  return events
}

/** No note is waiting any more. */
export const isOver = ({ notes, first }: Run) => notes.slice(first).every(({ state }) => state !== 'waiting')

export function accuracy({ perfects, goods, misses }: Run): number {
  return (perfects + goods / 2) / Math.max(1, perfects + goods + misses)
}

/** From the worst to the best; D does not pass. */
export const RANKS = ['D', 'C', 'B', 'A', 'S'] as const
export type Rank = (typeof RANKS)[number]
/** The accuracy that each rank above D begins at. */
const LEAST = [0.65, 0.78, 0.88, 0.95]

export const grade = (acc: number): Rank => RANKS[LEAST.filter(least => acc >= least).length]
