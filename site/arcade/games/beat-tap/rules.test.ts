import { expect, it, vi } from 'vitest'
import { startConcert } from './concert'
import { accuracy, type Event, grade, newRun, pass, press } from './rules'
import { generate, type Note, SONGS } from './songs'

it('composes songs of a known size', () => {
  const sizes = SONGS.map(tune => {
    const { steps, notes, length } = generate(tune)
    const doubles = notes.filter((note, i) => note.t === notes[i - 1]?.t).length
    return [tune.name, steps.length, Number(length.toFixed(3)), notes.length, doubles]
  })
  expect(sizes).toEqual([
    ['Sunny Steps', 432, 70.435, 88, 0],
    ['Neon Drive', 512, 71.111, 107, 0],
    ['Pocket Funk', 544, 69.153, 156, 3],
    ['Starlight Rush', 656, 70.286, 236, 8],
    ['Hyper Pulse', 768, 69.818, 330, 15],
  ])
})

const chart = (...notes: [t: number, lane: number][]) =>
  newRun(
    notes.map(([t, lane]): Note => ({ t, lane, state: 'waiting' })),
    8,
  )
const kinds = (events: Event[]) => events.map(event => (event.kind === 'hit' && event.perfect ? 'perfect' : event.kind))

it.each([
  [0.049, 'perfect'],
  [-0.08, 'hit'],
  [0.13, 'miss'],
  [-0.13, 'miss'],
  [-0.17, ''],
])('judges a press %f s off as "%s"', (off, kind) => {
  expect(kinds(press(chart([1, 2]), 2, 1 + off)).join()).toBe(kind)
  expect(press(chart([1, 2]), 1, 1 + off)).toEqual([])
})

it('gives a press to the nearest note of its lane', () => {
  const run = chart([1, 0], [1, 2], [1.1, 0])
  press(run, 0, 1.07)
  expect(run.notes.map(({ state }) => state)).toEqual(['waiting', 'waiting', 'hit'])
  expect(pass(run, 1.15)).toEqual([])
  expect(kinds(pass(run, 1.17))).toEqual(['miss', 'miss'])
  expect(run).toMatchObject({ first: 3, combo: 0, maxCombo: 1, misses: 2 })
})

it('pays for the combo', () => {
  const run = chart(...Array.from({ length: 120 }, (_, i): [number, number] => [i, 0]))
  const points = run.notes.map(({ t }) => press(run, 0, t).map(event => event.kind === 'hit' && event.points)[0])
  expect([points[0], points[49], points[99], points[119]]).toEqual([306, 600, 900, 900])
})

it('runs out of energy at the thirteenth miss in a row, and no further', () => {
  const run = chart(...Array.from({ length: 20 }, (_, i): [number, number] => [i, 0]))
  expect(kinds(pass(run, 12)).length).toBe(12)
  expect(kinds(pass(run, 99))).toEqual(['miss', 'failed'])
  expect(run).toMatchObject({ health: 0, misses: 13 })
})

it('ranks by accuracy', () => {
  expect([0.95, 0.94, 0.88, 0.78, 0.65, 0.6499, 0].map(grade).join('')).toBe('SAABCDD')
  expect(accuracy({ ...chart(), perfects: 1, goods: 2, misses: 1 })).toBe(0.5)
})

it('goes on after a pause where the song stood, and judges no press by the time of the pause', () => {
  let ms = 5000
  vi.stubGlobal('Arcade', { muted: true })
  vi.spyOn(performance, 'now').mockImplementation(() => ms)
  const concert = startConcert(SONGS[0], generate(SONGS[0]))
  const frame = (gap: number) => {
    ms += gap
    concert.step(Math.min(50, gap) / 1000)
  }
  for (let i = 0; i < 100; i++) frame(20)
  expect(concert.time).toBeCloseTo(-0.2)
  ms += 7
  expect(concert.now()).toBeCloseTo(-0.193)
  ms += 3000
  expect(concert.now()).toBeCloseTo(-0.2)
  frame(20)
  expect(concert.time).toBeCloseTo(-0.18)
  frame(20)
  expect(concert.time).toBeCloseTo(-0.16)
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})
