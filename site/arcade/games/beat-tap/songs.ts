/** Composes the songs: drums, bass, chords and a melody on a grid of sixteenths, and from the melody the notes to hit. */
import { clamp } from '../../kit/basics/number'
import { rng } from '../../kit/basics/random'

/** Semitones above the root for the degrees 0 to 6. */
const MAJOR = [0, 2, 4, 5, 7, 9, 11]
const MINOR = [0, 2, 3, 5, 7, 8, 10]

export type Tune = {
  name: string
  bpm: number
  seed: number
  minor: boolean
  /** The MIDI note of degree 0. */
  root: number
  /** The chord of each bar, as a degree; repeats. */
  prog: number[]
  /** Chances of a melody note on eighths and on the sixteenths between them. */
  dens: number
  six: number
  /** The fewest steps from one note to hit to the next. */
  minGap: number
  /** The steps of a bar with a kick, and with a bass note. */
  kick: number[]
  bassPat: number[]
  /** Hats on every step instead of every other one. */
  hat16: boolean
  lead: OscillatorType
  /** Seconds that a note takes down the highway. */
  fall: number
  /** Chance that a bar begins with two notes at once. */
  chord: number
  color: string
}

const EIGHTHS = [0, 2, 4, 6, 8, 10, 12, 14]
const FOUR = [0, 4, 8, 12]
const FUNK = [0, 3, 6, 8, 11, 14]

export const SONGS: Tune[] = [
  {
    name: 'Sunny Steps',
    bpm: 92,
    seed: 11,
    minor: false,
    root: 60,
    prog: [0, 4, 5, 3],
    lead: 'triangle',
    dens: 0.48,
    six: 0,
    minGap: 2,
    kick: [0, 8],
    bassPat: [0, 6, 8],
    hat16: false,
    fall: 1.9,
    chord: 0,
    color: '#ffd84f',
  },
  {
    name: 'Neon Drive',
    bpm: 108,
    seed: 23,
    minor: true,
    root: 57,
    prog: [0, 5, 2, 6],
    lead: 'square',
    dens: 0.5,
    six: 0,
    minGap: 2,
    kick: FOUR,
    bassPat: [2, 6, 10, 14],
    hat16: false,
    fall: 1.7,
    chord: 0,
    color: '#ff4f8b',
  },
  {
    name: 'Pocket Funk',
    bpm: 118,
    seed: 37,
    minor: true,
    root: 55,
    prog: [0, 3, 0, 4],
    lead: 'sawtooth',
    dens: 0.55,
    six: 0.14,
    minGap: 1,
    kick: [0, 3, 8, 10],
    bassPat: FUNK,
    hat16: true,
    fall: 1.55,
    chord: 0.15,
    color: '#3bd6ff',
  },
  {
    name: 'Starlight Rush',
    bpm: 140,
    seed: 51,
    minor: false,
    root: 62,
    prog: [5, 3, 0, 4],
    lead: 'square',
    dens: 0.55,
    six: 0.12,
    minGap: 1,
    kick: FOUR,
    bassPat: EIGHTHS,
    hat16: false,
    fall: 1.35,
    chord: 0.25,
    color: '#8a5cff',
  },
  {
    name: 'Hyper Pulse',
    bpm: 165,
    seed: 77,
    minor: true,
    root: 57,
    prog: [0, 6, 5, 4],
    lead: 'sawtooth',
    dens: 0.6,
    six: 0.16,
    minGap: 1,
    kick: [0, 4, 8, 10, 12],
    bassPat: FUNK,
    hat16: true,
    fall: 1.2,
    chord: 0.3,
    color: '#7dffb0',
  },
]

/** What sounds on a sixteenth. Notes are MIDI numbers, −1 for none. */
export type Step = {
  kick: boolean
  snare: boolean
  hat?: 'closed' | 'open'
  bass: number
  mel: number
  /** The degree of the melody note, and how many seconds it sounds. */
  deg: number
  dur: number
  /** The chord that lies under a bar, on its first step. */
  pad: number[]
}

export type Note = {
  /** Seconds from the beginning of the song. */
  t: number
  lane: number
  state: 'waiting' | 'hit' | 'missed'
}

export type Song = {
  steps: Step[]
  /** In the order of time. */
  notes: Note[]
  /** Seconds of a step and of the song. */
  sd: number
  length: number
}

const BAR = 16
/** Seconds that every song lasts, about. */
const LENGTH = 70

/** The same tune always gives the same song. */
export function generate(tune: Tune): Song {
  const random = rng(tune.seed)
  const sd = 60 / tune.bpm / 4
  const bars = Math.round((tune.bpm * LENGTH) / 240)
  const motifs = [makeMotif(tune, random), makeMotif(tune, random)]
  const steps = Array.from({ length: BAR * bars }, (_, n) => makeStep(tune, motifs, n, bars))
  steps.forEach((step, n) => {
    if (step.mel < 0) return
    const room = Math.min(4, steps.length - n)
    const next = steps.slice(n + 1, n + room).findIndex(({ mel }) => mel >= 0)
    step.dur = 0.9 * sd * (next < 0 ? room : next + 1)
  })
  return { steps, notes: makeChart(tune, steps, sd, random), sd, length: steps.length * sd }
}

/** Two bars of melody as degrees; undefined where it rests. */
function makeMotif({ dens, six }: Tune, random: () => number): (number | undefined)[] {
  let degree = 4 + Math.floor(3 * random())
  return Array.from({ length: 2 * BAR }, (_, s) => {
    const chance = s % 4 === 0 ? 1.3 * dens : s % 2 === 0 ? 0.75 * dens : six
    if (random() >= chance) return undefined
    degree = clamp(degree + Math.round(4.5 * (random() - 0.5)), 0, 11)
    return degree
  })
}

function makeStep(tune: Tune, motifs: (number | undefined)[][], n: number, bars: number): Step {
  const bar = Math.floor(n / BAR)
  const i = n % BAR
  const scale = tune.minor ? MINOR : MAJOR
  const chord = tune.prog[bar % 4]
  const low = tune.root - 24 + scale[chord % 7]
  const pad = i ? [] : [0, 2, 4].map(third => tune.root - 12 + scale[(chord + third) % 7])
  const rest = { kick: false, snare: false, bass: -1, mel: -1, deg: 0, dur: 0, pad }
  if (bar === bars - 1) return i ? rest : { ...rest, kick: true, snare: true, hat: 'open', bass: low }

  const fill = bar % 8 === 7 && i >= 12
  const step: Step = {
    ...rest,
    kick: tune.kick.includes(i),
    snare: fill || (bar > 0 && (i === 4 || i === 12)),
    hat: i === 14 ? 'open' : tune.hat16 || i % 2 === 0 ? 'closed' : undefined,
    bass: bar > 0 && tune.bassPat.includes(i) ? low + (bar % 2 && i === 8 ? 12 : 0) : -1,
  }
  // Eight bars of one motif, eight of the other, after two bars of rhythm alone.
  const motif = bar < 2 ? [] : motifs[Math.floor((bar - 2) / 8) % 2]
  let degree = motif[(bar % 2) * BAR + i]
  if (degree === undefined) return step
  if (i % 4 === 0) degree = nearest(degree, chord)
  return { ...step, mel: tune.root + scale[degree % 7] + 12 * Math.floor(degree / 7), deg: degree }
}

/** The note of the chord that is nearest to the degree: on a beat the melody sings only those. */
function nearest(degree: number, chord: number): number {
  const away = (tone: number) => Math.abs(tone - degree)
  return [0, 2, 4, 7, 9].map(third => chord + third).reduce((a, b) => (away(b) < away(a) ? b : a))
}

function makeChart({ minGap, chord }: Tune, steps: Step[], sd: number, random: () => number): Note[] {
  const notes: Note[] = []
  /** The step of the last note, in each lane and in any. */
  const lastIn = [-9, -9, -9, -9]
  let last = -9
  steps.forEach(({ mel, deg }, n) => {
    if (mel < 0 || n - last < minGap) return
    const free = (lane: number) => lastIn[lane] !== n - 1
    const add = (lane: number) => {
      notes.push({ t: n * sd, lane, state: 'waiting' })
      lastIn[lane] = n
    }
    const lane = [0, 1, 3, 2].map(aside => (deg + aside) % 4).find(free)
    if (lane === undefined) return
    add(lane)
    last = n
    const other = (lane + 2) % 4
    if (n % BAR === 0 && random() < chord && free(other)) add(other)
  })
  return notes
}
