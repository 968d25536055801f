import type { Env } from '../../contract'
import { apart, type Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'

/** Lengths in pixels, times in seconds, speeds in pixels a second. The goal is seen flat, from behind the spot. */
export const GX0 = 190
export const GX1 = 610
export const GY0 = 110
export const GY1 = 300
export const SPOT = { x: 400, y: 520 }
/** The keeper's hands at rest. */
export const HOME = { x: 400, y: GY1 - 60 }
const REACH = 230
/** A ball that arrives this close to the hands is saved. */
const CATCH = 52
const DIVE_SPEED = 650
/** Kicks a side before sudden death. */
export const KICKS = 5
/** Above this power the ball rises over the aim. */
export const TOO_HARD = 0.85
const RESULT_TIME = 1.6
const OVER_TIME = 2.2

export const TEAMS = [
  { round: 'Quarter-final', name: 'Riverside Rovers', color: '#3b8cff', dark: '#1a4a9a' },
  { round: 'Semi-final', name: 'Harbor Athletic', color: '#ffd23b', dark: '#9a7a10' },
  { round: 'FINAL', name: 'Northgate United', color: '#a03bff', dark: '#4a1a8a' },
]

export type Ball = Point & {
  r: number
  /** How long it has been in the air, and how long it will be. */
  t: number
  dur: number
  target: Point
}

export type Keeper = Point & {
  to: Point
  /** Seconds before the hands move. */
  delay: number
  speed: number
}

export type Game = {
  t: number
  /** Which of the TEAMS is met. */
  match: number
  /** Kicks taken in this match: the player shoots at even numbers and keeps at odd ones. */
  turn: number
  /** For every kick taken: was it a goal? */
  kicksMe: boolean[]
  kicksThem: boolean[]
  /** "run" is the opponent's run-up, "over" the end of a match. */
  phase: 'aim' | 'run' | 'fly' | 'result' | 'over'
  /** What is left of a run-up, a result or the end of a match. */
  wait: number
  aim: Point
  /** Since the player began to charge a kick. */
  chargeT?: number
  ball: Ball
  keeper: Keeper
  /** The player has chosen a dive against this kick. */
  dived: boolean
  /** How the last kick ended. */
  result: string
}

export type Event =
  | { kind: 'match' }
  | { kind: 'kicked' }
  | { kind: 'dived' }
  | { kind: 'goal' | 'saved' | 'off'; mine: boolean; at: Point; hands: Point }
  | { kind: 'decided'; won: boolean }
  | { kind: 'lost'; text: string }
  | { kind: 'champion' }

type Chance = Pick<Env, 'rand'>

const skill = ({ match }: Pick<Game, 'match'>) => 0.35 + 0.15 * match
export const myTurn = ({ turn }: Game) => turn % 2 === 0
export const goals = (kicks: boolean[]) => kicks.filter(Boolean).length

export function newGame(match: number, chance: Chance): Game {
  const game: Game = {
    t: 0,
    match,
    turn: 0,
    kicksMe: [],
    kicksThem: [],
    phase: 'aim',
    wait: 0,
    aim: { x: 400, y: 200 },
    ball: atRest(),
    keeper: atHome(),
    dived: false,
    result: '',
  }
  startTurn(game, chance)
  return game
}

const atRest = (): Ball => ({ ...SPOT, r: 15, t: 0, dur: 1, target: HOME })
const atHome = (): Keeper => ({ ...HOME, to: HOME, delay: 0, speed: DIVE_SPEED })

function startTurn(game: Game, chance: Chance) {
  game.ball = atRest()
  game.keeper = atHome()
  game.chargeT = undefined
  game.dived = false
  game.phase = myTurn(game) ? 'aim' : 'run'
  if (myTurn(game)) return
  game.ball.target = theirTarget(game, chance)
  game.wait = chance.rand(1.1, 1.8)
}

function theirTarget(game: Game, { rand }: Chance): Point {
  const s = skill(game)
  const corner = rand(0, 1) < 0.4 + 0.4 * s
  const side = rand(0, 1) < 0.5 ? -1 : 1
  const target = corner
    ? { x: 400 + side * rand(130, 190), y: rand(135, 275) }
    : { x: 400 + rand(-120, 120), y: rand(150, 280) }
  if (rand(0, 1) < 0.12 - 0.06 * s) target.x += 80 * side
  return target
}

export function aimAt({ aim }: Game, x: number, y: number) {
  aim.x = clamp(x, 130, 670)
  aim.y = clamp(y, 60, 292)
}

/** Swings between none and full, which takes 0.9 seconds: holding on for too long loses power. */
export const power = ({ chargeT = 0 }: Game) => 0.5 - 0.5 * Math.cos(1.1 * Math.PI * chargeT)

function kick(game: Game, target: Point, pw: number): Event[] {
  game.ball = { ...atRest(), dur: 0.85 - 0.42 * pw, target }
  game.phase = 'fly'
  return [{ kind: 'kicked' }]
}

/** The player kicks with the charged power, and the other keeper guesses. */
export function shoot(game: Game, chance: Chance): Event[] {
  if (game.phase !== 'aim') return []
  const { rand } = chance
  const pw = power(game)
  game.chargeT = undefined
  const spread = (6 + 34 * pw * pw) * (1 - 0.05 * game.match)
  const target = { x: game.aim.x + rand(-spread, spread), y: game.aim.y + rand(-spread, spread) }
  target.y -= 260 * Math.max(0, pw - TOO_HARD)
  if (pw < 0.2) target.y = Math.max(270, target.y)

  const s = skill(game)
  const reads = rand(0, 1) < 0.25 + 0.45 * s
  const guess = reads
    ? { x: target.x + rand(-40, 40), y: target.y + rand(-25, 25) }
    : { x: 400 + rand(-200, 200), y: rand(140, 270) }
  const stays = rand(0, 1) < 0.12
  Object.assign(game.keeper, {
    to: stays ? { x: 400, y: 230 } : guess,
    delay: rand(0.16, 0.3) - 0.06,
    speed: 520 + 160 * s,
  })
  return kick(game, target, pw)
}

/** Can the player still choose where to dive? */
export const canDive = (game: Game) => !myTurn(game) && !game.dived && (game.phase === 'run' || game.phase === 'fly')

export function keeperDive(game: Game, x: number, y: number): Event[] {
  if (!canDive(game)) return []
  game.dived = true
  game.keeper.to = { x: clamp(x, 170, 630), y: clamp(y, 110, 290) }
  game.keeper.delay = game.phase === 'run' ? 0 : 0.05
  return [{ kind: 'dived' }]
}

export function step(game: Game, dt: number, chance: Chance): Event[] {
  game.t += dt
  if (game.phase === 'aim') {
    if (game.chargeT !== undefined) game.chargeT += dt
    game.keeper.x = HOME.x + 6 * Math.sin(3 * game.t)
    return []
  }
  if (game.phase === 'fly') return fly(game, dt)
  game.wait -= dt
  if (game.wait > 0) return []
  if (game.phase === 'run') return kick(game, game.ball.target, 0.55 + 0.4 * skill(game) * chance.rand(0, 1))
  if (game.phase === 'over') return endMatch(game, chance)
  const winner = decided(game)
  if (!winner) {
    game.turn++
    startTurn(game, chance)
    return []
  }
  game.phase = 'over'
  game.wait = OVER_TIME
  return [{ kind: 'decided', won: winner > 0 }]
}

function fly(game: Game, dt: number): Event[] {
  const { ball, keeper } = game
  // The hands stop when the ball arrives, not at the end of the frame.
  const left = Math.min(dt, ball.dur - ball.t)
  ball.t += left
  const u = ball.t / ball.dur
  const bow = 0.2 * (ball.target.x - SPOT.x) * Math.sin(Math.PI * u)
  ball.x = SPOT.x + (ball.target.x - SPOT.x) * u + bow
  ball.y = SPOT.y + (ball.target.y - SPOT.y) * u - 40 * Math.sin(Math.PI * u)
  ball.r = 15 - 7 * u

  const moving = Math.max(0, left - Math.max(0, keeper.delay))
  keeper.delay -= left
  towards(keeper, keeper.to, keeper.speed * moving)
  const away = apart(keeper, HOME)
  if (away > REACH) towards(keeper, HOME, away - REACH)
  return u < 1 - 1e-9 ? [] : [resolve(game)]
}

function towards(from: Point, to: Point, way: number) {
  const k = Math.min(1, way / (apart(to, from) || 1))
  from.x += k * (to.x - from.x)
  from.y += k * (to.y - from.y)
}

function resolve(game: Game): Event {
  const { keeper } = game
  const mine = myTurn(game)
  const at = game.ball.target
  const inGoal = at.x > GX0 + 8 && at.x < GX1 - 8 && at.y > GY0 + 6 && at.y < GY1 + 4
  const held = apart(keeper, at) < CATCH
  const kind = !inGoal ? 'off' : held ? 'saved' : 'goal'
  const kicks = mine ? game.kicksMe : game.kicksThem
  kicks.push(kind === 'goal')
  game.result = {
    goal: 'GOAL!',
    saved: mine ? 'SAVED!' : 'GREAT SAVE!',
    off: at.y < GY0 ? 'OVER THE BAR!' : 'WIDE!',
  }[kind]
  game.phase = 'result'
  game.wait = RESULT_TIME
  return { kind, mine, at, hands: { x: keeper.x, y: keeper.y } }
}

/** 1 when the player has won the match, -1 when it is lost, 0 while it is open. */
export function decided({ kicksMe, kicksThem }: Pick<Game, 'kicksMe' | 'kicksThem'>): number {
  const lead = goals(kicksMe) - goals(kicksThem)
  // In sudden death a side that has kicked less may still answer.
  const rounds = Math.max(KICKS, kicksMe.length, kicksThem.length)
  if (lead > rounds - kicksThem.length) return 1
  return -lead > rounds - kicksMe.length ? -1 : 0
}

function endMatch(game: Game, chance: Chance): Event[] {
  const score = `${goals(game.kicksMe)}–${goals(game.kicksThem)}`
  if (decided(game) < 0) return [{ kind: 'lost', text: `Knocked out by ${TEAMS[game.match].name} (${score}).` }]
  if (game.match === TEAMS.length - 1) return [{ kind: 'champion' }]
  Object.assign(game, { match: game.match + 1, turn: 0, kicksMe: [], kicksThem: [] })
  startTurn(game, chance)
  return [{ kind: 'match' }]
}
