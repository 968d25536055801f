/** Rounds of the light bikes: all move one cell a tick, and the last one that moves wins. */
import type { Point, Rect } from '../../kit/basics/geometry'
import { clamp, plural, wrap } from '../../kit/basics/number'
import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'
import { ahead, type Chance, COLS, cellAt, free, type Grid, inside, newGrid, OBSTACLE, ROWS, turned } from './arena'
import { type Rider, think } from './computer'

const LIVES = 3
const MAX_LIVES = 5
/** The countdown, and the moment in it when 2 turns into 1. */
const READY = 2.2
const COUNT = 1.2
const COMBO_TIME = 3.5
/** A boost begins above this share of the gauge. */
export const BOOST_MIN = 0.2
export const POWER_TIME = { phase: 3, warp: 4 }

/** Where each slot starts; slot 0 is the player's. */
const STARTS: readonly (Point & { dir: Dir })[] = [
  { x: 10, y: ROWS / 2, dir: RIGHT },
  { x: COLS - 11, y: ROWS / 2, dir: LEFT },
  { x: COLS / 2, y: 6, dir: DOWN },
  { x: COLS / 2, y: ROWS - 7, dir: UP },
]

export type Bike = Rider & {
  slot: number
  /** The cell it came from. */
  from: Point
  alive: boolean
  /** Seconds since its crash. */
  deadT: number
  /** Its cells in order; a missing one where it crossed an edge of the arena. */
  trail: (Point | undefined)[]
}

export type Power = 'phase' | 'warp'
export type Item = Point & { type: 'gem' | Power; age: number; life: number }

export type Game = {
  phase: 'ready' | 'play' | 'end' | 'over'
  phaseT: number
  round: number
  lives: number
  score: number
  /** Seconds a tick, the time gathered towards the next one, and the ticks of the whole game. */
  step: number
  stepT: number
  steps: number
  grid: Grid
  bikes: Bike[]
  /** The player's turns that wait for their tick. */
  queue: Dir[]
  items: Item[]
  blocks: Rect[]
  /** The gauge, 0 to 1. */
  boost: number
  boosting: boolean
  boostStep: number
  /** Seconds left of the power-ups; `phaseLeft` has nothing to do with the round's `phase`. */
  phaseLeft: number
  warpLeft: number
  /** Phase ran out right before a wall and was prolonged a little. That happens once for each one taken. */
  graceUsed: boolean
  /** Seconds to the next power-up on the field. */
  powerIn: number
  combo: number
  comboT: number
  /** Steps beside a wall in a row, and what they have earned. */
  grind: number
  grindPts: number
  msg: string
  sub: string
  events: Event[]
}

export type Event =
  | { kind: 'round' | 'count' | 'go' | 'boost' | 'won' | 'lost' | 'over' }
  | { kind: 'gem'; at: Point; points: number }
  | { kind: 'power'; at: Point; type: Power }
  | { kind: 'stolen'; at: Item }
  | { kind: 'wrapped'; at: Point }
  | { kind: 'spark'; at: Point; wall: Point }
  | { kind: 'grind'; at: Point; points: number }
  | { kind: 'crash'; bike: Bike; points: number }

export function newGame(chance: Chance): Game {
  const game: Game = {
    phase: 'ready',
    phaseT: 0,
    round: 0,
    lives: LIVES,
    score: 0,
    step: 0,
    stepT: 0,
    steps: 0,
    grid: newGrid(),
    bikes: [],
    queue: [],
    items: [],
    blocks: [],
    boost: 1,
    boosting: false,
    boostStep: 0,
    phaseLeft: 0,
    warpLeft: 0,
    graceUsed: false,
    powerIn: 0,
    combo: 0,
    comboT: 0,
    grind: 0,
    grindPts: 0,
    msg: '',
    sub: '',
    events: [],
  }
  newRound(game, chance)
  return game
}

export function newRound(game: Game, chance: Chance) {
  game.round++
  const { round } = game
  const rivals = Math.min(3, 1 + Math.floor((round - 1) / 2))
  Object.assign(game, {
    phase: 'ready',
    phaseT: READY,
    step: Math.max(0.03, 0.056 - 0.0025 * round),
    stepT: 0,
    grid: newGrid(),
    queue: [],
    items: [],
    blocks: [],
    boost: 1,
    boosting: false,
    phaseLeft: 0,
    warpLeft: 0,
    powerIn: 5,
    combo: 0,
    comboT: 0,
    grind: 0,
    grindPts: 0,
  })
  for (let i = 0; i < Math.min(6, round - 2); i++) placeBlock(game, chance)
  game.bikes = STARTS.slice(0, rivals + 1).map((start, slot) => ({
    ...start,
    slot,
    from: start,
    alive: true,
    deadT: 0,
    trail: [],
    skill: Math.min(0.97, 0.76 + 0.03 * round),
    aggr: chance.rand(0.5, 1.5),
  }))
  for (const bike of game.bikes) occupy(game, bike)
  for (let i = 0; i < 4; i++) placeItem(game, 'gem', chance)
  game.msg = `ROUND ${round}`
  game.sub = `${plural(rivals, 'rival')}${game.blocks.length ? ' · obstacles' : ''}`
  game.events.push({ kind: 'round' })
}

/** Keeps the middle row and column clear: the bikes start on them. */
function placeBlock({ blocks, grid }: Game, { randInt }: Chance) {
  for (let tries = 0; tries < 30; tries++) {
    const block = { w: randInt(2, 5), h: randInt(2, 5), x: randInt(16, COLS - 22), y: randInt(10, ROWS - 16) }
    const { x, y, w, h } = block
    if (Math.abs(y + h / 2 - ROWS / 2) < 4 || Math.abs(x + w / 2 - COLS / 2) < 4) continue
    blocks.push(block)
    for (let row = y; row < y + h; row++) grid.fill(OBSTACLE, cellAt(x, row), cellAt(x + w, row))
    return
  }
}

function placeItem({ grid, items, bikes }: Game, type: Item['type'], { randInt }: Chance) {
  for (let tries = 0; tries < 60; tries++) {
    const x = randInt(3, COLS - 4)
    const y = randInt(3, ROWS - 4)
    const near = ({ alive, ...bike }: Bike) => alive && Math.abs(bike.x - x) + Math.abs(bike.y - y) < 4
    if (!free(grid, x, y) || items.some(item => item.x === x && item.y === y) || bikes.some(near)) continue
    items.push({ x, y, type, age: 0, life: type === 'gem' ? Infinity : 10 })
    return
  }
}

/** A cell keeps its first wall: only the phasing player rides over one. */
function occupy({ grid }: Game, { x, y, slot, trail }: Bike) {
  grid[cellAt(x, y)] ||= slot + 1
  trail.push({ x, y })
}

/** Queues a turn of the player; false when it changes nothing. */
export function turn({ bikes: [player], phase, queue }: Game, dir: Dir): boolean {
  const last = queue.at(-1) ?? player.dir
  if (phase === 'end' || !player.alive || queue.length > 2 || dir === last || dir === turned(last, 2)) return false
  queue.push(dir)
  return true
}

/** Queues a quarter turn to the player's own right or left. */
export function relTurn(game: Game, right: boolean): boolean {
  const last = game.queue.at(-1) ?? game.bikes[0].dir
  return turn(game, turned(last, right ? 1 : -1))
}

export function tryBoost(game: Game) {
  if (game.phase !== 'play' || !game.bikes[0].alive || game.boosting || game.boost <= BOOST_MIN) return
  game.boosting = true
  game.events.push({ kind: 'boost' })
}

/** Moves the game by `dt` and gives what has happened since the last call. */
export function advance(game: Game, dt: number, chance: Chance): Event[] {
  for (const bike of game.bikes) if (!bike.alive) bike.deadT += dt
  for (const item of game.items) item.age += dt
  if (game.phase === 'play') play(game, dt, chance)
  else if (game.phase !== 'over') wait(game, dt, chance)
  return game.events.splice(0)
}

function wait(game: Game, dt: number, chance: Chance) {
  const before = game.phaseT
  game.phaseT -= dt
  if (game.phase === 'ready') {
    if (before > COUNT && game.phaseT <= COUNT) game.events.push({ kind: 'count' })
    if (game.phaseT > 0) return
    game.phase = 'play'
    game.msg = ''
    game.events.push({ kind: 'go' })
  } else if (game.phaseT <= 0) {
    if (game.lives) return newRound(game, chance)
    game.phase = 'over'
    game.events.push({ kind: 'over' })
  }
}

function play(game: Game, dt: number, chance: Chance) {
  const [player] = game.bikes
  game.boost = clamp(game.boost + (game.boosting ? -0.6 : 0.12) * dt, 0, 1)
  if (!game.boost) game.boosting = false
  game.comboT = Math.max(0, game.comboT - dt)
  if (!game.comboT) game.combo = 0
  if (game.phaseLeft > 0) {
    game.phaseLeft = Math.max(0, game.phaseLeft - dt)
    const next = ahead(player, player.dir)
    if (!game.phaseLeft && player.alive && !game.graceUsed && !free(game.grid, next.x, next.y)) {
      game.phaseLeft = 0.15
      game.graceUsed = true
    }
  }
  game.warpLeft = Math.max(0, game.warpLeft - dt)
  game.powerIn -= dt
  if (game.powerIn <= 0) {
    game.powerIn = chance.rand(7, 11)
    if (game.items.every(({ type }) => type === 'gem')) {
      placeItem(game, chance.rand(0, 1) < 0.5 ? 'phase' : 'warp', chance)
    }
  }
  game.items = game.items.filter(({ age, life }) => age < life)
  game.stepT += dt
  while (game.stepT >= game.step && game.phase === 'play') {
    game.stepT -= game.step
    tick(game, chance)
  }
}

/** All bikes move at once: their fates are settled before the first one moves. */
export function tick(game: Game, chance: Chance) {
  const { bikes, grid } = game
  const [player] = bikes
  const phasing = game.phaseLeft > 0
  game.steps++
  if (game.steps % 10 === 0 && player.alive) game.score++
  player.dir = game.queue.shift() ?? player.dir

  const slowed = game.warpLeft > 0 && game.steps % 2 === 1
  const moving = bikes.filter(bike => bike.alive && !(slowed && bike.slot))
  for (const bike of moving) {
    if (bike.slot) bike.dir = think(grid, bike, player.alive && !phasing ? player : undefined, chance)
  }
  const goals = moving.map(bike => ({ bike, to: ahead(bike, bike.dir), solid: bike !== player || !phasing }))
  const doomed = goals.map(({ bike, to, solid }) => {
    const meets = goals.some(other => other.solid && other.bike !== bike && other.to.x === to.x && other.to.y === to.y)
    return solid && (meets || !free(grid, to.x, to.y))
  })
  // Whoever doesn't move in this tick comes from its own cell.
  for (const bike of bikes) bike.from = bike
  goals.forEach(({ bike, to }, i) => {
    if (doomed[i]) crash(game, bike)
    else if (bike === player) stepPlayer(game, to, chance)
    else {
      bike.from = { x: bike.x, y: bike.y }
      Object.assign(bike, to)
      occupy(game, bike)
      collect(game, bike, chance)
    }
  })

  if (player.alive && game.boosting && ++game.boostStep % 2 === 0) {
    player.dir = game.queue.shift() ?? player.dir
    const to = ahead(player, player.dir)
    if (game.phaseLeft > 0 || free(grid, to.x, to.y)) stepPlayer(game, to, chance)
    else crash(game, player)
  }
  checkEnd(game)
}

function stepPlayer(game: Game, to: Point, chance: Chance) {
  const [player] = game.bikes
  player.from = { x: player.x, y: player.y }
  Object.assign(player, to)
  if (!inside(to.x, to.y)) {
    player.x = wrap(to.x, COLS)
    player.y = wrap(to.y, ROWS)
    // The head glides in from beyond the edge.
    player.from = { x: player.x - player.dir.x, y: player.y - player.dir.y }
    player.trail.push(undefined)
    game.events.push({ kind: 'wrapped', at: { x: player.x, y: player.y } })
  }
  occupy(game, player)
  collect(game, player, chance)
  grindAlong(game)
}

/** Riding beside walls pays from the third step in a row. */
function grindAlong(game: Game) {
  const [player] = game.bikes
  const walls = [1, -1]
    .map(side => ahead(player, turned(player.dir, side)))
    .filter(({ x, y }) => !free(game.grid, x, y))
  if (game.phaseLeft > 0 || !walls.length) return endGrind(game)
  game.grind++
  if (game.grind < 3) return
  game.grindPts += walls.length
  game.score += walls.length
  game.events.push({ kind: 'spark', at: { x: player.x, y: player.y }, wall: walls[0] })
}

function endGrind(game: Game) {
  const { x, y } = game.bikes[0]
  if (game.grindPts >= 8) game.events.push({ kind: 'grind', at: { x, y }, points: game.grindPts })
  game.grind = 0
  game.grindPts = 0
}

/** The bike's wall is gone at once; only its light still fades. */
function crash(game: Game, bike: Bike) {
  const { grid, bikes } = game
  bike.alive = false
  for (const cell of bike.trail) {
    if (cell && grid[cellAt(cell.x, cell.y)] === bike.slot + 1) grid[cellAt(cell.x, cell.y)] = 0
  }
  const points = bike.slot && bikes[0].alive ? 50 : 0
  game.score += points
  game.events.push({ kind: 'crash', bike, points })
  if (!bike.slot) endGrind(game)
}

function collect(game: Game, bike: Bike, chance: Chance) {
  const item = game.items.find(({ x, y }) => x === bike.x && y === bike.y)
  if (!item) return
  const { type } = item
  const at = { x: bike.x, y: bike.y }
  game.items = game.items.filter(other => other !== item)
  if (bike.slot) game.events.push({ kind: 'stolen', at: item })
  else if (type === 'gem') {
    game.combo = Math.min(5, game.combo + 1)
    game.comboT = COMBO_TIME
    game.boost = Math.min(1, game.boost + 0.35)
    game.score += 30 * game.combo
    game.events.push({ kind: 'gem', at, points: 30 * game.combo })
  } else {
    game.score += 40
    game.events.push({ kind: 'power', at, type })
    if (type === 'warp') game.warpLeft = POWER_TIME.warp
    else Object.assign(game, { phaseLeft: POWER_TIME.phase, graceUsed: false })
  }
  if (type === 'gem') placeItem(game, 'gem', chance)
}

/** When the last two go in the same tick, the round is lost. */
function checkEnd(game: Game) {
  const [player, ...rivals] = game.bikes
  if (!player.alive) {
    game.lives--
    const left = game.lives ? `${plural(game.lives, 'life', 'lives')} left` : 'No lives left'
    Object.assign(game, { phase: 'end', phaseT: 2, msg: 'WIPED OUT', sub: left })
    game.events.push({ kind: 'lost' })
  } else if (!rivals.some(({ alive }) => alive)) {
    const points = 100 * rivals.length * game.round
    const extra = game.round % 3 === 0 && game.lives < MAX_LIVES
    if (extra) game.lives++
    game.score += points
    const sub = `+${points}${extra ? '  · extra life!' : ''}`
    Object.assign(game, { phase: 'end', phaseT: 2.2, msg: 'ROUND WON', sub })
    endGrind(game)
    game.events.push({ kind: 'won' })
  }
}
