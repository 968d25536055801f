/** Pool for one: racks of nine balls against a supply of shots. Pixels and seconds; angles grow clockwise. */
import type { Helpers } from '../../contract'
import { apart, type Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { knock, type Mover } from '../../kit/play/contact'

/** The cushion lines round the cloth. */
export const LEFT = 60
export const TOP = 80
export const RIGHT = 740
export const BOTTOM = 540
export const MIDDLE = (TOP + BOTTOM) / 2
/** Radii of a ball and a pocket. */
export const BALL_R = 11
export const POCKET_R = 22
/** A ball that comes so near to a pocket's middle rolls in. */
const MOUTH = 34
/** The cue ball is placed left of the head string. */
export const HEAD = 230
/** The first ball of a rack lies here. */
export const FOOT = 530
export const POCKETS: readonly Point[] = [
  { x: LEFT, y: TOP },
  { x: 400, y: TOP - 4 },
  { x: RIGHT, y: TOP },
  { x: LEFT, y: BOTTOM },
  { x: 400, y: BOTTOM + 4 },
  { x: RIGHT, y: BOTTOM },
]
/** The speed of a shot at full power. */
const MAXP = 1100
const SPINS = [0, 0.5, 1, -1, -0.5]
/** Balls in the rows of a rack, seen from the head string. */
const ROWS = [1, 2, 3, 2, 1]

export type Ball = Mover & {
  /** 0 is the cue ball. */
  n: number
  rot: number
  potted: boolean
  /** Cushions met in this shot since the cue ball touched a ball. */
  cush: number
}

export type Game = {
  /** The cue ball first. */
  balls: Ball[]
  rack: number
  /** What is left of the supply. */
  shots: number
  state: 'aim' | 'roll' | 'place'
  shot: Shot
  /** 1 follows, -1 draws. */
  spin: number
  /** Shots in a row that potted. */
  streak: number
  /** The ball that gives a shot back; -1 once it is potted. */
  bonusN: number
}

type Shot = {
  angle: number
  pottedThisShot: { n: number; banked: boolean }[]
  scratched: boolean
  /** The number of the ball that the cue ball touched first. */
  firstHit?: number
}

export type Event =
  | { kind: 'cushion' }
  | { kind: 'click'; at: Point; speed: number }
  | { kind: 'potted'; ball: Ball; from: Point; pocket: Point; banked: boolean; bonus: boolean }
  | { kind: 'scored'; points: number; count: number; banked: boolean; streak: number }
  | { kind: 'scratch'; points: number }
  | { kind: 'few'; shots: number }
  | { kind: 'missed' }
  | { kind: 'cleared'; rack: number; bonus: number }
  | { kind: 'out'; racks: number }
  | { kind: 'rested' }

type Chance = Pick<Helpers, 'rand' | 'randInt' | 'shuffle'>

const newShot = (angle: number): Shot => ({ angle, pottedThisShot: [], scratched: false })

const newBall = (n: number, x: number, y: number, rot = 0): Ball => ({
  n,
  x,
  y,
  rot,
  vx: 0,
  vy: 0,
  potted: false,
  cush: 0,
})

export const cue = ({ balls }: Game) => balls[0]
export const onTable = ({ balls }: Game) => balls.filter(({ n, potted }) => n && !potted)

export function newGame(chance: Chance): Game {
  const balls = [newBall(0, HEAD, MIDDLE)]
  const game: Game = {
    balls,
    rack: 0,
    shots: 8,
    state: 'aim',
    shot: newShot(0),
    spin: 0,
    streak: 0,
    bonusN: -1,
  }
  newRack(game, chance)
  return game
}

function newRack(game: Game, { rand, randInt, shuffle }: Chance) {
  const others = shuffle([2, 3, 4, 5, 6, 7, 8])
  const order = [1, ...others.slice(0, 3), 9, ...others.slice(3)]
  const places = ROWS.flatMap((count, row) =>
    Array.from({ length: count }, (_, i) => ({ x: FOOT + 19.64 * row, y: MIDDLE + 22.6 * (i - (count - 1) / 2) })),
  )
  game.rack++
  game.balls = [cue(game), ...places.map(({ x, y }, i) => newBall(order[i], x, y, rand(0, 6)))]
  game.bonusN = randInt(2, 8)
  if (crowded(game, cue(game))) respotCue(game)
}

const crowded = (game: Game, at: Point) => onTable(game).some(ball => apart(ball, at) <= 2 * BALL_R + 1)
const mouthAt = (at: Point) => POCKETS.find(pocket => apart(at, pocket) < MOUTH)

/** May the cue ball lie here? In a pocket's mouth it would roll in. */
export function free(game: Game, at: Point): boolean {
  const inside = at.x >= LEFT + BALL_R && at.x <= RIGHT - BALL_R && at.y >= TOP + BALL_R && at.y <= BOTTOM - BALL_R
  return inside && !crowded(game, at) && !mouthAt(at)
}

/** Brings the cue ball back, as near to the head spot as there is room. */
function respotCue(game: Game) {
  const ball = cue(game)
  Object.assign(ball, { potted: false, vx: 0, vy: 0, x: HEAD, y: MIDDLE })
  for (let r = 0; r <= 396; r += 6) {
    for (let a = 0; a <= 6; a += 0.5) {
      const spot = { x: HEAD + r * Math.cos(a), y: MIDDLE + r * Math.sin(a) }
      if (spot.x <= HEAD && free(game, spot)) return void Object.assign(ball, spot)
    }
  }
}

export function placeCue(game: Game, x: number, y: number) {
  Object.assign(cue(game), { x: clamp(x, LEFT + BALL_R, HEAD), y: clamp(y, TOP + BALL_R, BOTTOM - BALL_R) })
}

/** Leaves the cue ball where it has been placed, if it may lie there. */
export function confirm(game: Game): boolean {
  if (game.state !== 'place' || !free(game, cue(game))) return false
  game.state = 'aim'
  return true
}

export function turnSpin(game: Game) {
  game.spin = SPINS[(SPINS.indexOf(game.spin) + 1) % SPINS.length]
}

export function shoot(game: Game, angle: number, power: number): boolean {
  if (game.state !== 'aim') return false
  Object.assign(cue(game), { vx: MAXP * power * Math.cos(angle), vy: MAXP * power * Math.sin(angle) })
  for (const ball of game.balls) ball.cush = 0
  game.shot = newShot(angle)
  game.state = 'roll'
  return true
}

/** Lets the balls roll for `dt` seconds, at most a sixtieth of one, and scores the shot when they rest. */
export function step(game: Game, dt: number, chance: Chance): Event[] {
  if (game.state !== 'roll') return []
  const events: Event[] = []
  for (let i = 0; i < 10; i++) physics(game, dt / 10, events)
  // A ball that hangs in a mouth is about to fall.
  const moving = game.balls.some(ball => !ball.potted && (Math.hypot(ball.vx, ball.vy) >= 3 || mouthAt(ball)))
  if (!moving) {
    for (const ball of game.balls) ball.vx = ball.vy = 0
    endShot(game, chance, events)
  }
  return events
}

function physics(game: Game, h: number, events: Event[]) {
  const table = game.balls.filter(({ potted }) => !potted)
  for (const ball of table) roll(game, ball, h, events)
  for (let i = 0; i < table.length; i++) {
    for (let j = i + 1; j < table.length; j++) {
      if (!table[i].potted && !table[j].potted) touch(game, table[i], table[j], events)
    }
  }
}

function touch({ shot, spin }: Game, a: Ball, b: Ball, events: Event[]) {
  const speed = knock(a, b, 2 * BALL_R, 0.94)
  if (speed > 60) events.push({ kind: 'click', at: { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 }, speed })
  if (!speed || a.n || shot.firstHit) return
  shot.firstHit = b.n
  const kick = spin * Math.min(1, speed / 300) * speed * 0.55
  a.vx += kick * Math.cos(shot.angle)
  a.vy += kick * Math.sin(shot.angle)
}

/** How far the point is beyond the cushion lines; below 0 on the cloth. */
const beyond = ({ x, y }: Point) => Math.max(LEFT - x, x - RIGHT, TOP - y, y - BOTTOM)

function roll(game: Game, ball: Ball, h: number, events: Event[]) {
  ball.x += ball.vx * h
  ball.y += ball.vy * h
  const speed = Math.hypot(ball.vx, ball.vy)
  ball.rot += (speed * h) / BALL_R
  if (speed) {
    const kept = (Math.max(0, speed - 110 * h) * Math.exp(-0.25 * h)) / speed
    ball.vx *= kept
    ball.vy *= kept
  }

  const pocket = mouthAt(ball)
  if (!pocket) hitCushions(game, ball, events)
  else if (apart(ball, pocket) < POCKET_R || beyond(ball) > 2) pot(game, ball, pocket, events)
  else {
    ball.vx += 6 * h * (pocket.x - ball.x)
    ball.vy += 6 * h * (pocket.y - ball.y)
  }
}

function hitCushions({ shot }: Game, ball: Ball, events: Event[]) {
  let speed = 0
  const x = clamp(ball.x, LEFT + BALL_R, RIGHT - BALL_R)
  const y = clamp(ball.y, TOP + BALL_R, BOTTOM - BALL_R)
  if (x !== ball.x) {
    speed = Math.abs(ball.vx)
    ball.vx = 0.8 * speed * Math.sign(x - ball.x)
  }
  if (y !== ball.y) {
    speed = Math.abs(ball.vy)
    ball.vy = 0.8 * speed * Math.sign(y - ball.y)
  }
  ball.x = x
  ball.y = y
  if (speed > 250) events.push({ kind: 'cushion' })
  if (speed > 40 && ball.n && shot.firstHit) ball.cush++
}

function pot(game: Game, ball: Ball, pocket: Point, events: Event[]) {
  const banked = ball.cush > 0
  const from = { x: ball.x, y: ball.y }
  Object.assign(ball, { potted: true, vx: 0, vy: 0 })
  if (ball.n) game.shot.pottedThisShot.push({ n: ball.n, banked })
  else game.shot.scratched = true
  events.push({ kind: 'potted', ball, from, pocket, banked, bonus: ball.n === game.bonusN })
}

function endShot(game: Game, chance: Chance, events: Event[]) {
  const { pottedThisShot: potted, scratched, firstHit } = game.shot
  const count = potted.length
  game.state = 'aim'
  if (count && !scratched) {
    const streak = ++game.streak
    const worth = potted.reduce((sum, { n, banked }) => sum + (n === 9 ? 100 : 50) + (banked ? 50 : 0), 0)
    const points = worth * count + 25 * (streak - 1)
    events.push({ kind: 'scored', points, count, banked: potted.some(({ banked }) => banked), streak })
  }
  if (potted.some(({ n }) => n === game.bonusN)) {
    game.shots++
    game.bonusN = -1
  }
  if (scratched) {
    events.push({ kind: 'scratch', points: 25 * count })
    respotCue(game)
    game.state = 'place'
  }
  if (!count || scratched) {
    game.streak = 0
    game.shots--
    if (game.shots === 1 || game.shots === 2) events.push({ kind: 'few', shots: game.shots })
  }
  if (!firstHit && !scratched) events.push({ kind: 'missed' })
  if (!onTable(game).length) {
    events.push({ kind: 'cleared', rack: game.rack, bonus: 200 + 20 * game.shots })
    game.shots += 3
    game.state = 'aim'
    newRack(game, chance)
  } else if (!game.shots) return void events.push({ kind: 'out', racks: game.rack - 1 })
  events.push({ kind: 'rested' })
}

/** Where the cue ball will be when it meets the first ball or cushion in that direction. Pockets are not foreseen. */
export function rayGuide(game: Game, angle: number): Point & { ball?: Ball } {
  const { x, y } = cue(game)
  const dx = Math.cos(angle)
  const dy = Math.sin(angle)
  const toX = dx ? ((dx > 0 ? RIGHT - BALL_R : LEFT + BALL_R) - x) / dx : Infinity
  const toY = dy ? ((dy > 0 ? BOTTOM - BALL_R : TOP + BALL_R) - y) / dy : Infinity
  let way = Math.max(0, Math.min(toX, toY))
  let hit: Ball | undefined
  for (const ball of onTable(game)) {
    const along = (ball.x - x) * dx + (ball.y - y) * dy
    const aside = (ball.x - x) * dy - (ball.y - y) * dx
    const meet = along - Math.sqrt(4 * BALL_R * BALL_R - aside * aside)
    // NaN when the ray passes the ball; below 0 when they touch already.
    if (along > 0 && meet < way) {
      way = Math.max(0, meet)
      hit = ball
    }
  }
  return { x: x + way * dx, y: y + way * dy, ball: hit }
}
