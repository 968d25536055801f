import type { Helpers } from '../../contract'
import { WORDS } from './words'

export const W = 800

/** `start`: the first level. `pace`: how fast words fall and follow each other. */
export const MODES = [
  { name: 'Drizzle', start: 1, lives: 6, pace: 0.8, color: '#5be37d' },
  { name: 'Shower', start: 3, lives: 5, pace: 1, color: '#ffd36b' },
  { name: 'Storm', start: 6, lives: 4, pace: 1.15, color: '#ff5a8a' },
]

/** Words that come before the first letter is typed. */
const WAITING = 3
const SLOW_TIME = 5
const FREEZE_TIME = 3

export type Kind = 'normal' | 'gold' | 'bomb' | 'heart' | 'ice'

export type Word = {
  text: string
  /** Letters typed so far; only the target has any. */
  typed: number
  /** Left edge, and the middle of its height. */
  x: number
  y: number
  w: number
  kind: Kind
  /** Pixels a second. */
  speed: number
  /** Seconds since it came. */
  age: number
  /** No wrong key since it became the target. */
  clean: boolean
}

export type Storm = {
  mode: number
  /** In the order in which they came. No two begin with the same letter. */
  words: Word[]
  target?: Word
  lives: number
  level: number
  cleared: number
  combo: number
  bestCombo: number
  perfects: number
  /** The first letter has been typed: the rain and the clock run. */
  started: boolean
  playT: number
  typedChars: number
  missChars: number
  /** Seconds until the next word, and of slow motion and freeze left. */
  spawnT: number
  slowT: number
  freezeT: number
}

export type Event =
  | { kind: 'landed'; word: Word; hurts: boolean }
  | { kind: 'flooded' }
  | { kind: 'typed'; word: Word }
  | { kind: 'missed' }
  | Cleared

export type Cleared = {
  kind: 'cleared'
  word: Word
  points: number
  perfect: boolean
  levelUp: boolean
  healed: boolean
  /** What a bomb took along, and its worth. */
  blasted: Word[]
  loot: number
}

export function newStorm(mode: number): Storm {
  return {
    mode,
    words: [],
    lives: MODES[mode].lives,
    level: MODES[mode].start,
    cleared: 0,
    combo: 0,
    bestCombo: 0,
    perfects: 0,
    started: false,
    playT: 0,
    typedChars: 0,
    missChars: 0,
    spawnT: 0.5,
    slowT: 0,
    freezeT: 0,
  }
}

export const multiplier = (combo: number) => 1 + Math.min(4, Math.floor(combo / 5))

/** Words (of five letters) a minute; the first seconds would say nothing. */
export const wpm = ({ playT, typedChars }: Storm) => (playT > 3 ? Math.round((typedChars / 5 / playT) * 60) : 0)

/** Percent of the keys that were right. */
export const accuracy = ({ typedChars, missChars }: Storm) =>
  Math.round((100 * typedChars) / Math.max(1, typedChars + missChars))

// The rain

type Chance = Pick<Helpers, 'rand' | 'randInt'>

/** `ground`: where the street lies now. */
export function step(storm: Storm, dt: number, ground: number, chance: Chance): Event[] {
  if (storm.started) storm.playT += dt
  storm.slowT = Math.max(0, storm.slowT - dt)
  storm.freezeT = Math.max(0, storm.freezeT - dt)

  storm.spawnT -= storm.slowT ? dt / 2 : dt
  if (storm.spawnT <= 0 && (storm.started || storm.words.length < WAITING)) {
    spawn(storm, chance)
    storm.spawnT = (Math.max(0.7, 2.6 - 0.18 * storm.level) / MODES[storm.mode].pace) * chance.rand(0.8, 1.2)
  }

  const pace = storm.freezeT ? 0 : storm.slowT ? 0.35 : 1
  storm.words.forEach((word, i) => {
    const lowest = storm.started ? Infinity : 90 + 50 * i
    word.age += dt
    word.y = Math.min(lowest, word.y + word.speed * dt * pace)
  })

  const events: Event[] = []
  for (const word of storm.words.filter(({ y }) => y > ground - 10)) {
    const hurts = word.kind !== 'bomb' && word.kind !== 'heart'
    remove(storm, word)
    if (hurts) {
      storm.lives = Math.max(0, storm.lives - 1)
      storm.combo = 0
    }
    events.push({ kind: 'landed', word, hurts })
  }
  if (!storm.lives) events.push({ kind: 'flooded' })
  return events
}

function remove(storm: Storm, word: Word) {
  storm.words = storm.words.filter(other => other !== word)
  if (storm.target === word) storm.target = undefined
}

/** No word comes when all first letters of the level's words are falling. */
export function spawn(storm: Storm, chance: Chance) {
  const { level, mode, words } = storm
  const { rand, randInt } = chance
  const shortest = Math.min(7, 2 + Math.floor(level / 2))
  const longest = Math.min(12, 3 + level)
  const free = WORDS.filter(
    text => text.length >= shortest && text.length <= longest && !words.some(word => word.text[0] === text[0]),
  )
  if (!free.length) return
  const text = free[randInt(0, free.length - 1)]
  const kind = pickKind(storm, rand(0, 1))
  const haste = level <= 12 ? level : 12 + (level - 12) / 2
  const speed = (rand(26, 38) + 6.5 * haste) * MODES[mode].pace * (kind === 'normal' ? 1 : 1.15)

  const w = 14 * text.length + 24
  // Special words bear a sign to their right.
  const place = () => rand(10, W - w - (kind === 'normal' ? 10 : 26))
  const covers = (x: number) => words.some(o => o.y < 60 && Math.abs(x + w / 2 - o.x - o.w / 2) < (w + o.w) / 2)
  let x = place()
  for (let tries = 0; tries < 6 && covers(x); tries++) x = place()
  words.push({ text, typed: 0, x, y: -20, w, kind, speed, age: 0, clean: true })
}

export function pickKind({ level, lives, mode, freezeT }: Storm, r: number): Kind {
  if (level >= 2 && r < 0.06) return 'gold'
  if (level >= 3 && r < 0.1) return 'bomb'
  if (lives < MODES[mode].lives && r < 0.14) return 'heart'
  if (level >= 4 && r < 0.17 && !freezeT) return 'ice'
  return 'normal'
}

// Typing

/** A lower-case letter. Without a target it picks the word that begins with it. */
export function type(storm: Storm, letter: string): Event[] {
  storm.started = true
  if (!storm.target) {
    storm.target = storm.words.find(({ text }) => text[0] === letter)
    if (storm.target) storm.target.clean = true
  }
  const word = storm.target
  if (word?.text[word.typed] !== letter) {
    storm.combo = 0
    storm.missChars++
    if (word) word.clean = false
    return [{ kind: 'missed' }]
  }
  word.typed++
  storm.typedChars++
  const typed: Event = { kind: 'typed', word }
  return word.typed < word.text.length ? [typed] : [typed, clear(storm, word)]
}

/** The target can be picked again, as if never touched. */
export function drop(storm: Storm) {
  if (storm.target) storm.target.typed = 0
  storm.target = undefined
}

function clear(storm: Storm, word: Word): Cleared {
  const letters = word.text.length
  const perfect = word.clean && letters >= 4
  const full = MODES[storm.mode].lives
  remove(storm, word)
  storm.combo++
  storm.bestCombo = Math.max(storm.bestCombo, storm.combo)
  storm.cleared++
  if (perfect) storm.perfects++
  const levelUp = storm.cleared % 10 === 0
  if (levelUp) storm.level++

  const healed = word.kind === 'heart' && storm.lives < full
  const blasted = word.kind === 'bomb' ? storm.words : []
  if (healed) storm.lives++
  if (word.kind === 'bomb') storm.words = []
  if (word.kind === 'gold') storm.slowT = SLOW_TIME
  if (word.kind === 'ice') storm.freezeT = FREEZE_TIME
  return {
    kind: 'cleared',
    word,
    points: 10 * letters * multiplier(storm.combo) + (perfect ? 5 * letters : 0),
    perfect,
    levelUp,
    healed,
    blasted,
    loot: blasted.reduce((sum, { text }) => sum + 5 * text.length, 0),
  }
}
