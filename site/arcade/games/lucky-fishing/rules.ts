/** Ten casts from the dock: throw, wait, strike, reel. */
import type { Helpers } from '../../contract'
import { isRecord, whole } from '../../kit/basics/saved'
import { FISH, type Species, TIERS } from './fish'

export const CASTS = 10
/** Fish that win the round. */
const GOAL = 5
/** Seconds that the bobber flies. */
export const FLIGHT = 0.7
const NEW_BONUS = 50
/** Seconds for which a catch or a loss shows. */
const CARD = 2.6
export const LOSS = 1.6
/** With fewer seconds than these left, a press goes on to the next cast. */
const SKIP = 1.2
/** The distance at which the fish is gone; 0 is the dock. */
const AWAY = 1.3
/** The share of its strength that a tired fish keeps. */
const TIRED = 0.25
/** Seconds of slack line after which the fish is lost. */
const SLACK = 2.6

export type Chance = Pick<Helpers, 'rand' | 'randInt'>

export type Dex = Record<string, { n: number; best: number }>

export type Catch = { fish: Species; size: number; points: number; isNew: boolean; record: boolean }

export type Fight = {
  dist: number
  stamina: number
  /** The line breaks at 1. */
  tension: number
  /** The fish makes a run; else it is calm. `turnIn` seconds until that changes. */
  running: boolean
  turnIn: number
  /** Seconds for which the line has been slack. */
  slackT: number
}

export type Game = {
  phase: 'aim' | 'fly' | 'wait' | 'bite' | 'reel' | 'caught' | 'result' | 'end'
  /** Seconds: of flight so far, else those left of the bite, the card or the message. */
  st: number
  castsLeft: number
  caught: number
  newCount: number
  dex: Dex
  /** The power meter swings between 0 and 1 while it is on. */
  meter: number
  meterDir: 1 | -1
  meterOn: boolean
  /** How far the running cast goes, from 0 to 1. */
  power: number
  /** Seconds until the bite, and until each false nibble before it. */
  biteIn: number
  nibbles: number[]
  /** Strikes that came too early in this cast. */
  spooks: number
  fish?: Species
  size: number
  fight: Fight
  card?: Catch
  msg: string
}

export type Event =
  | { kind: 'cast' | 'splash' | 'nibble' | 'early' | 'bite' | 'hooked' | 'run' | 'next' }
  | { kind: 'landed'; card: Catch }
  | { kind: 'lost'; text: string; color: string; snapped?: true }
  | { kind: 'end'; won: boolean; text: string }

const freshFight = (dist: number, turnIn: number): Fight => ({
  dist,
  stamina: 1,
  tension: 0.25,
  running: false,
  turnIn,
  slackT: 0,
})

export function newGame(dex: Dex): Game {
  return {
    phase: 'aim',
    st: 0,
    castsLeft: CASTS,
    caught: 0,
    newCount: 0,
    dex,
    meter: 0,
    meterDir: 1,
    meterOn: false,
    power: 0,
    biteIn: 0,
    nibbles: [],
    spooks: 0,
    size: 0,
    fight: freshFight(0, 0),
    msg: '',
  }
}

/** A stored Fishdex. Species this lake doesn't know stay in it, uncounted. */
export function readDex(value: unknown): Dex {
  if (!isRecord(value)) return {}
  const dex = { ...value } as Dex
  for (const { name, max } of FISH) {
    const entry: unknown = dex[name]
    if (isRecord(entry)) dex[name] = { n: whole(entry.n, 1, 1), best: whole(entry.best, 0, 0, max) }
    else delete dex[name]
  }
  return dex
}

export const dexCount = (dex: Dex) => FISH.filter(({ name }) => dex[name]).length

/** The chance of each tier, in no particular unit: far casts and the last two bring rarer fish. */
export function tierWeights(power: number, castsLeft: number): number[] {
  return TIERS.map(({ weight }, i) => weight * (1 + 0.9 * i * power) * (castsLeft <= 2 ? 1 + 0.3 * i : 1))
}

function pickFish({ power, castsLeft }: Game, { rand, randInt }: Chance): Species {
  const weights = tierWeights(power, castsLeft)
  const total = weights.reduce((sum, weight) => sum + weight)
  let x = rand(0, total)
  const drawn = weights.findIndex(weight => {
    x -= weight
    return x <= 0
  })
  const kin = FISH.filter(({ tier }) => tier === Math.max(0, drawn))
  return kin[randInt(0, kin.length - 1)]
}

/** The one action: it charges, strikes and goes on. Held, it also reels: see `step`. */
export function press(game: Game, { rand }: Chance): Event[] {
  switch (game.phase) {
    case 'aim':
      Object.assign(game, { meterOn: true, meter: 0, meterDir: 1 })
      return []
    case 'wait':
      game.spooks++
      return game.spooks < 2 ? [{ kind: 'early' }] : [{ kind: 'early' }, lose(game, 'Spooked it away!', '#ff9f43')]
    case 'bite':
      game.phase = 'reel'
      game.fight = freshFight(0.3 + 0.6 * game.power, rand(0.8, 1.6))
      return [{ kind: 'hooked' }]
    case 'caught':
    case 'result':
      return game.st < SKIP ? [nextCast(game)] : []
    default:
      return []
  }
}

export function release(game: Game): Event[] {
  if (!game.meterOn) return []
  Object.assign(game, { phase: 'fly', st: 0, power: game.meter, spooks: 0, meterOn: false })
  return [{ kind: 'cast' }]
}

/** The action was let go where it can't throw: the charge is lost. */
export function letGo(game: Game) {
  game.meterOn = false
  game.meter = 0
}

export function step(game: Game, dt: number, held: boolean, chance: Chance): Event[] {
  switch (game.phase) {
    case 'aim':
      if (game.meterOn) swing(game, dt)
      return []
    case 'fly':
      game.st += dt
      return game.st < FLIGHT ? [] : splash(game, chance)
    case 'wait':
      return wait(game, dt, chance)
    case 'bite':
      game.st -= dt
      if (game.st > 0) return []
      game.fish = undefined
      return [lose(game, 'It got away…', '#c8d6e5')]
    case 'reel':
      return reel(game, game.fish!, dt, held, chance)
    case 'caught':
    case 'result':
      game.st -= dt
      return game.st > 0 ? [] : [nextCast(game)]
    case 'end':
      return []
  }
}

function swing(game: Game, dt: number) {
  game.meter += 1.3 * dt * game.meterDir
  if (game.meter >= 0 && game.meter <= 1) return
  game.meter = game.meter > 1 ? 1 : 0
  game.meterDir = game.meter ? -1 : 1
}

function splash(game: Game, { rand, randInt }: Chance): Event[] {
  game.phase = 'wait'
  game.biteIn = rand(1.8, 5)
  game.nibbles = Array.from({ length: randInt(0, 3) }, () => rand(0.4, game.biteIn - 0.3))
  return [{ kind: 'splash' }]
}

function wait(game: Game, dt: number, chance: Chance): Event[] {
  game.biteIn -= dt
  const due = game.nibbles.map(left => left - dt)
  game.nibbles = due.filter(left => left > 0)
  const events: Event[] = due.filter(left => left <= 0).map(() => ({ kind: 'nibble' }))
  if (game.biteIn > 0) return events
  const fish = pickFish(game, chance)
  game.fish = fish
  game.size = Math.round(chance.rand(fish.min, fish.max))
  game.phase = 'bite'
  game.st = TIERS[fish.tier].window
  return [...events, { kind: 'bite' }]
}

function reel(game: Game, fish: Species, dt: number, held: boolean, { rand }: Chance): Event[] {
  const { fight, size } = game
  const events: Event[] = []
  fight.turnIn -= dt
  if (fight.turnIn <= 0) {
    fight.running = !fight.running
    fight.turnIn = fight.running ? rand(0.5, 0.9 + 0.2 * fish.tier) : rand(0.9, 2.2 - 0.2 * fish.tier)
    if (fight.running) events.push({ kind: 'run' })
  }
  const { running } = fight
  fight.stamina = Math.max(TIRED, fight.stamina - (running ? 0.06 : 0.025) * dt)
  const pull = fish.pull * (0.85 + (0.3 * size) / fish.max) * fight.stamina
  if (held) {
    fight.dist -= (running ? 0.04 : 0.17) * dt
    fight.tension += (running ? 0.95 * pull : 0.2 + 0.08 * fish.pull) * dt
  } else {
    fight.dist += (running ? 0.1 * pull : 0.015) * dt
    fight.tension -= 0.55 * dt
  }
  if (running) fight.tension += 0.12 * pull * dt
  fight.tension = Math.max(0, fight.tension)
  fight.slackT = fight.tension < 0.05 ? fight.slackT + dt : 0

  if (fight.tension >= 1) events.push({ ...lose(game, 'SNAP! The line broke', '#ff6b6b'), snapped: true })
  else if (fight.dist >= AWAY) events.push(lose(game, 'It ran off with the line…', '#c8d6e5'))
  else if (fight.slackT > SLACK) events.push(lose(game, 'Too slack — it shook loose', '#c8d6e5'))
  else if (fight.dist <= 0) events.push(land(game, fish))
  return events
}

function land(game: Game, fish: Species): Event {
  const { dex, size } = game
  const { name, min, max, tier } = fish
  const known = dex[name]
  const points = Math.round(TIERS[tier].points * (0.6 + (0.8 * (size - min)) / (max - min)))
  const card: Catch = {
    fish,
    size,
    points: points + (known ? 0 : NEW_BONUS),
    isNew: !known,
    record: !!known && size > known.best,
  }
  game.caught++
  if (card.isNew) game.newCount++
  Object.assign(game, { card, phase: 'caught', st: CARD })
  return { kind: 'landed', card }
}

/** Writes a catch into the Fishdex. */
export function enter(dex: Dex, { fish: { name }, size }: Catch) {
  const known = dex[name]
  dex[name] = { n: (known?.n ?? 0) + 1, best: Math.max(known?.best ?? 0, size) }
}

function lose(game: Game, text: string, color: string) {
  Object.assign(game, { phase: 'result', st: LOSS, msg: text })
  return { kind: 'lost', text, color } as const
}

/** Is the last cast over, and only its picture still up? */
export const decided = ({ castsLeft, phase }: Game) => castsLeft === 1 && (phase === 'caught' || phase === 'result')

function nextCast(game: Game): Event {
  const { caught, newCount, dex } = game
  game.castsLeft--
  Object.assign(game, { phase: 'aim', fish: undefined, card: undefined, meter: 0, meterOn: false })
  if (game.castsLeft) return { kind: 'next' }
  game.phase = 'end'
  const text = `Caught ${caught} fish, ${newCount} new — Fishdex ${dexCount(dex)}/${FISH.length}`
  return { kind: 'end', won: caught >= GOAL, text }
}
