import type { Helpers } from '../../contract'
import { plural } from '../../kit/basics/number'
import { DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'

export const COLS = 32
export const ROWS = 24
/** Apples that clear a stage. */
export const PER_STAGE = 10
/** Seconds to the next apple that keep a combo alive. */
export const COMBO_TIME = 3
/** Seconds of slow motion from a blue berry. */
const SLOW_TIME = 6
const BONUS_TIME = 6
/** Seconds that a stage stands still before the snake sets off. */
const FREEZE = 1.3
const DYING = 0.9
const QUEUE = 3
const START: Cell = { x: 6, y: 12 }

const SIDES = [RIGHT, LEFT, DOWN, UP]

/** A cell, or a step between two of them. */
export type Cell = { x: number; y: number }
export type BonusKind = 'gold' | 'shrink' | 'slow'
export type Bonus = Cell & { kind: BonusKind; life: number }
export type Chance = Pick<Helpers, 'rand' | 'randInt'>

export type Game = {
  stage: number
  /** Apples of this stage and of the whole round. */
  eaten: number
  totalEaten: number
  /** Head first. `prev` is where the same cells were before the last step. */
  snake: Cell[]
  prev: Cell[]
  dir: Cell
  /** Turns still to be taken, one a step. */
  queue: Cell[]
  food?: Cell
  bonus?: Bonus
  walls: Cell[]
  wallSet: Set<number>
  /** Cells that a snake can't come out of again. */
  deadEnds: Set<number>
  /** Seconds gathered towards the next step, and seconds a step takes. */
  timer: number
  step: number
  baseStep: number
  /** Steps made in this stage. */
  steps: number
  /** Seconds left of the freeze, the combo, the slow motion and the death. */
  pause: number
  comboT: number
  slowT: number
  deadT: number
  combo: number
  /** Cells still to grow. */
  grow: number
  dead: boolean
  dieMsg: string
}

export type Event =
  | { kind: 'apple'; at: Cell; points: number }
  | { kind: 'bonus'; bonus: BonusKind; at: Cell; points: number; shed: Cell[] }
  | { kind: 'faded'; at: Cell }
  | { kind: 'cleared'; stage: number }
  | { kind: 'died'; at: Cell }
  | { kind: 'over'; text: string }

export const key = (x: number, y: number) => x + y * COLS
/** How many times its points an apple brings. */
export const multiplier = (game: Game) => Math.min(game.combo, 5)

const inside = (x: number, y: number) => x >= 0 && y >= 0 && x < COLS && y < ROWS
const same = (a: Cell | undefined, b: Cell) => a?.x === b.x && a.y === b.y

export function newGame(chance: Chance): Game {
  const game: Game = {
    stage: 1,
    eaten: 0,
    totalEaten: 0,
    snake: [],
    prev: [],
    dir: RIGHT,
    queue: [],
    walls: [],
    wallSet: new Set(),
    deadEnds: new Set(),
    timer: 0,
    step: 0,
    baseStep: 0,
    steps: 0,
    pause: 0,
    comboT: 0,
    slowT: 0,
    deadT: 0,
    combo: 0,
    grow: 0,
    dead: false,
    dieMsg: '',
  }
  buildStage(game, chance)
  return game
}

/** A fresh field for the current stage; the combo lives on. */
export function buildStage(game: Game, chance: Chance) {
  game.snake = [START, { x: 5, y: 12 }, { x: 4, y: 12 }]
  game.prev = [...game.snake]
  game.dir = RIGHT
  game.queue = []
  placeRocks(game, chance)
  game.baseStep = game.step = Math.max(0.055, 0.12 - 0.008 * (game.stage - 1))
  game.timer = game.steps = game.eaten = game.slowT = game.grow = 0
  game.bonus = undefined
  game.food = undefined
  game.food = spawn(game, chance)
  game.pause = FREEZE
}

/** Straight runs of rock, more of them up to the eighth stage; never in the start lane, never cutting off a cell. */
function placeRocks(game: Game, { rand, randInt }: Chance) {
  game.walls = []
  game.wallSet = new Set()
  const wanted = 4 * Math.min(14, 2 * (game.stage - 1))
  for (let attempt = 0; attempt < 400 && game.walls.length < wanted; attempt++) {
    const across = rand(0, 1) < 0.5
    const length = randInt(3, 6)
    const x0 = randInt(1, across ? 30 - length : 30)
    const y0 = randInt(1, across ? 22 : 22 - length)
    const run = Array.from({ length }, (_, i) => ({ x: x0 + (across ? i : 0), y: y0 + (across ? 0 : i) }))
    const startLane = ({ x, y }: Cell) => y >= 10 && y <= 14 && x <= 20
    if (run.some(cell => startLane(cell) || game.wallSet.has(key(cell.x, cell.y)))) continue
    const rocks = new Set([...game.wallSet, ...run.map(cell => key(cell.x, cell.y))])
    if (!connected(rocks)) continue
    game.walls.push(...run)
    game.wallSet = rocks
  }
  game.deadEnds = findDeadEnds(game.wallSet)
}

/** Can every open cell be reached from the start? */
export function connected(rocks: Set<number>): boolean {
  const seen = new Uint8Array(COLS * ROWS)
  const stack = [START]
  seen[key(START.x, START.y)] = 1
  let reached = 0
  for (let cell = stack.pop(); cell; cell = stack.pop()) {
    reached++
    for (const side of SIDES) {
      const x = cell.x + side.x
      const y = cell.y + side.y
      if (!inside(x, y) || seen[key(x, y)] || rocks.has(key(x, y))) continue
      seen[key(x, y)] = 1
      stack.push({ x, y })
    }
  }
  return reached === COLS * ROWS - rocks.size
}

/** Lanes one cell wide that lead nowhere: closes open cells with a single way out until none is left. */
function findDeadEnds(rocks: Set<number>): Set<number> {
  const closed = new Set<number>()
  const open = (x: number, y: number) => inside(x, y) && !rocks.has(key(x, y)) && !closed.has(key(x, y))
  for (let before = -1; before < closed.size; ) {
    before = closed.size
    for (let y = 0; y < ROWS; y++) {
      for (let x = 0; x < COLS; x++) {
        if (open(x, y) && SIDES.filter(side => open(x + side.x, y + side.y)).length < 2) closed.add(key(x, y))
      }
    }
  }
  return closed
}

function occupied(game: Game, x: number, y: number): boolean {
  const cell = { x, y }
  const onField = [...game.snake, game.food, game.bonus]
  return game.wallSet.has(key(x, y)) || onField.some(thing => same(thing, cell))
}

/** A free cell at least three steps from the head, where an apple or a bonus can be fetched and left again. */
function spawn(game: Game, { randInt }: Chance): Cell | undefined {
  const [head] = game.snake
  const free: Cell[] = []
  for (let y = 0; y < ROWS; y++) {
    for (let x = 0; x < COLS; x++) {
      const near = Math.abs(x - head.x) + Math.abs(y - head.y) < 3
      if (!near && !game.deadEnds.has(key(x, y)) && !occupied(game, x, y)) free.push({ x, y })
    }
  }
  return free[randInt(0, free.length - 1)]
}

/** Queues a turn; false when it is no turn (straight on or straight back). */
export function turn(game: Game, dir: Cell): boolean {
  const { x, y } = game.queue.at(-1) ?? game.dir
  if (Math.abs(x) === Math.abs(dir.x) && Math.abs(y) === Math.abs(dir.y)) return false
  if (game.queue.length < QUEUE) game.queue.push(dir)
  return true
}

/** Lets `dt` seconds pass; the snake makes one step at most. */
export function advance(game: Game, dt: number, chance: Chance): Event[] {
  if (game.dead) {
    game.deadT -= dt
    const text = `${game.dieMsg} Stage ${game.stage}, ${plural(game.totalEaten, 'apple')}`
    return game.deadT <= 0 ? [{ kind: 'over', text }] : []
  }
  if (game.pause > 0) {
    game.pause -= dt
    return []
  }
  const events: Event[] = []
  game.comboT = Math.max(0, game.comboT - dt)
  if (game.comboT === 0) game.combo = 0
  game.slowT = Math.max(0, game.slowT - dt)
  if (game.bonus && (game.bonus.life -= dt) <= 0) {
    events.push({ kind: 'faded', at: game.bonus })
    game.bonus = undefined
  }
  game.step = game.baseStep * (game.slowT > 0 ? 1.6 : 1)
  game.timer += dt
  if (game.timer < game.step) return events
  // No more than one step in hand: the snake never races to make up for slow frames.
  game.timer = Math.min(game.timer - game.step, game.step)
  return [...events, ...stepOnce(game, chance)]
}

function stepOnce(game: Game, chance: Chance): Event[] {
  game.prev = [...game.snake]
  game.steps++
  game.dir = game.queue.shift() ?? game.dir
  const head = { x: game.snake[0].x + game.dir.x, y: game.snake[0].y + game.dir.y }
  const onApple = same(game.food, head)
  const grows = game.grow > 0 || onApple
  const body = grows ? game.snake : game.snake.slice(0, -1)
  if (!inside(head.x, head.y)) return die(game, 'You hit the wall!')
  if (game.wallSet.has(key(head.x, head.y))) return die(game, 'You hit a rock!')
  if (body.some(cell => same(cell, head))) return die(game, 'You bit your tail!')

  game.snake = [head, ...body]
  game.grow = Math.max(0, game.grow - 1)
  if (grows) game.prev.push(game.prev.at(-1)!)
  if (onApple) return eat(game, head, chance)
  if (game.bonus && same(game.bonus, head)) return takeBonus(game, head, game.bonus.kind)
  return []
}

function die(game: Game, msg: string): Event[] {
  game.dead = true
  game.deadT = DYING
  game.dieMsg = msg
  return [{ kind: 'died', at: game.snake[0] }]
}

function eat(game: Game, at: Cell, chance: Chance): Event[] {
  game.combo = game.comboT > 0 ? game.combo + 1 : 1
  game.comboT = COMBO_TIME
  game.eaten++
  game.totalEaten++
  const apple: Event = { kind: 'apple', at, points: 10 * game.stage * multiplier(game) }
  if (game.eaten === PER_STAGE) {
    const cleared = game.stage++
    buildStage(game, chance)
    return [apple, { kind: 'cleared', stage: cleared }]
  }
  game.food = undefined
  game.food = spawn(game, chance)
  game.baseStep = Math.max(0.05, game.baseStep * 0.985)
  if (!game.bonus && chance.rand(0, 1) < 0.3) placeBonus(game, chance)
  return [apple]
}

function placeBonus(game: Game, chance: Chance) {
  const cell = spawn(game, chance)
  const roll = chance.rand(0, 1)
  const kind = roll < 0.3 ? 'slow' : roll < 0.5 && game.snake.length > 8 ? 'shrink' : 'gold'
  if (cell) game.bonus = { ...cell, kind, life: BONUS_TIME }
}

function takeBonus(game: Game, at: Cell, bonus: BonusKind): Event[] {
  game.bonus = undefined
  let shed: Cell[] = []
  if (bonus === 'gold') game.grow += 2
  if (bonus === 'slow') game.slowT = SLOW_TIME
  if (bonus === 'shrink') {
    const length = Math.max(3, game.snake.length - 4)
    shed = game.snake.splice(length)
    game.prev.length = game.snake.length
    game.grow = 0
  }
  const points = { gold: 50, shrink: 25, slow: 0 }[bonus] * game.stage
  return [{ kind: 'bonus', bonus, at, points, shed }]
}
