import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'
import { COLS, LEVELS, ROWS, type Tile } from './levels'

/** Seconds from one step of the world to the next. */
const STEP = 0.13
/** Seconds of the pause after a death, and after a cave. */
const DYING = 1.5
const CLEAR = 1.8
/** Boulders and gems roll off these. */
const ROUND = 'o*w'
/** Clockwise: a crawler's left is one before its heading. */
const DIRS = [RIGHT, DOWN, LEFT, UP]

export type Place = { c: number; r: number }
/** `by`: the way of the last step, for drawing the glide from cell to cell; none without a move. */
type Moved = { by?: Dir }
export type Cell = Moved & {
  k: Tile
  /** The boulder or gem is in motion. */
  fall: boolean
  /** Written in this step: it moves no further. */
  moved: boolean
}
/** `d`: its heading, an index into DIRS. */
export type Crawler = Place & Moved & { d: number; alive: boolean }

export type Game = {
  /** Index into LEVELS. */
  cave: number
  lives: number
  score: number
  grid: Cell[][]
  miner: Place & Moved
  /** 1 when the miner looks to the right, else -1. */
  facing: number
  crawlers: Crawler[]
  gems: number
  /** Does the exit let him through? */
  open: boolean
  /** Seconds left for this cave, and those gathered towards the next step. */
  time: number
  acc: number
  /** How much of the last step is still to be seen, from 1 down to 0. */
  slide: number
  /** Seconds left of the pause after a cave, and after a death. */
  clearT: number
  deadT: number
  /** Of the last death, for the closing line. */
  cause: string
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'cave' | 'opened' | 'died' | 'won' }
  | { kind: 'dug' | 'pushed' | 'landed' | 'exploded' | 'crawler'; at: Place }
  | { kind: 'gem' | 'cleared'; at: Place; points: number }
  | { kind: 'over'; text: string }

const WALL: Cell = { k: '#', fall: false, moved: false }

const beside = ({ c, r }: Place, { x, y }: Dir): Place => ({ c: c + x, r: r + y })
const same = (a: Place, b: Place) => a.c === b.c && a.r === b.r
/** Everything outside is wall. */
const at = ({ grid }: Game, { c, r }: Place): Cell => grid[r]?.[c] ?? WALL
const crawlerAt = ({ crawlers }: Game, place: Place) => crawlers.find(crawler => crawler.alive && same(crawler, place))
const free = (game: Game, place: Place) =>
  at(game, place).k === ' ' && !same(game.miner, place) && !crawlerAt(game, place)

function set({ grid }: Game, { c, r }: Place, k: Tile, fall = false, by?: Dir) {
  grid[r][c] = { k, fall, moved: true, by }
}

export function newGame(cave: number): Game {
  const counts = { lives: 3, score: 0, gems: 0, time: 0, acc: 0, slide: 0, clearT: 0, deadT: 0, cause: '' }
  const game: Game = {
    ...counts,
    cave,
    grid: [],
    miner: { c: 1, r: 1 },
    facing: 1,
    crawlers: [],
    open: false,
    events: [],
  }
  load(game, cave)
  return game
}

function load(game: Game, cave: number) {
  const { map, time } = LEVELS[cave]
  game.crawlers = []
  game.grid = map.map((row, r) =>
    [...row].map((k, c) => {
      if (k === 'P') game.miner = { c, r }
      if (k === 'B') game.crawlers.push({ c, r, d: 0, alive: true })
      return { k: k === 'P' || k === 'B' ? ' ' : (k as Tile), fall: false, moved: false }
    }),
  )
  Object.assign(game, { cave, time, gems: 0, acc: 0, slide: 0, open: false, clearT: 0, deadT: 0 })
  game.events.push({ kind: 'cave' })
}

/** Lets `dt` seconds pass, fewer than a step takes. `dir`: where the miner wants to go. True when the world took a step. */
export function advance(game: Game, dt: number, dir?: Dir): boolean {
  game.slide = Math.max(0, game.slide - dt / STEP)
  if (game.clearT > 0) {
    game.clearT -= dt
    if (game.clearT > 0) return false
    if (game.cave + 1 < LEVELS.length) load(game, game.cave + 1)
    else game.events.push({ kind: 'won' })
    return false
  }
  if (game.deadT > 0) {
    game.deadT -= dt
    if (game.deadT <= 0) loseLife(game)
    return false
  }
  game.time -= dt
  if (game.time <= 0) {
    game.time = 0
    die(game, 'Out of time!')
    return false
  }
  game.acc += dt
  if (game.acc < STEP) return false
  game.acc -= STEP
  game.slide = 1
  tick(game, dir)
  return true
}

/** One step of the world: first the miner, then all that falls, then the crawlers. */
export function tick(game: Game, dir?: Dir) {
  for (const row of game.grid) {
    for (const cell of row) {
      cell.moved = false
      cell.by = undefined
    }
  }
  game.miner.by = undefined
  if (dir) walk(game, dir)
  if (game.clearT > 0) return
  for (let r = ROWS - 2; r >= 0; r--) {
    for (let c = 0; c < COLS; c++) {
      const { k, moved } = game.grid[r][c]
      if (!moved && (k === 'o' || k === '*')) drop(game, { c, r })
    }
  }
  for (const crawler of game.crawlers) if (crawler.alive) crawl(game, crawler)
}

export function die(game: Game, cause: string) {
  if (game.deadT > 0 || game.clearT > 0) return
  game.deadT = DYING
  game.cause = cause
  game.events.push({ kind: 'died' })
}

function loseLife(game: Game) {
  game.lives--
  if (game.lives > 0) return load(game, game.cave)
  game.events.push({ kind: 'over', text: `${game.cause} Out of lives on level ${game.cave + 1}.` })
}

// The miner

function walk(game: Game, dir: Dir) {
  if (dir.x) game.facing = dir.x
  const target = beside(game.miner, dir)
  const { k, fall } = at(game, target)
  if (k === '.' || k === ' ' || k === '*') {
    if (crawlerAt(game, target)) return die(game, 'A crawler got you!')
    if (k === '*') collect(game, target)
    if (k === '.') game.events.push({ kind: 'dug', at: target })
    set(game, target, ' ')
  } else if (k === 'o') {
    const beyond = beside(target, dir)
    if (!dir.x || fall || !free(game, beyond)) return
    set(game, beyond, 'o', false, dir)
    set(game, target, ' ')
    game.events.push({ kind: 'pushed', at: target })
  } else if (k !== 'X' || !game.open) return
  game.miner = { ...target, by: dir }
  if (k === 'X') finish(game)
}

function collect(game: Game, place: Place) {
  const { need } = LEVELS[game.cave]
  game.gems++
  const points = game.gems > need ? 25 : 10
  game.score += points
  game.events.push({ kind: 'gem', at: place, points })
  if (game.gems !== need) return
  game.open = true
  game.events.push({ kind: 'opened' })
}

function finish(game: Game) {
  const points = 5 * Math.ceil(game.time) + 200 * (game.cave + 1)
  game.score += points
  game.clearT = CLEAR
  game.events.push({ kind: 'cleared', at: game.miner, points })
}

// Falling and blasts

/** Lets the boulder or gem fall, hit, roll or come to rest: at most one cell a step. */
function drop(game: Game, place: Place) {
  const { k, fall } = at(game, place)
  const below = beside(place, DOWN)
  const move = (to: Place, by: Dir) => {
    set(game, to, k, true, by)
    set(game, place, ' ')
  }
  if (free(game, below)) return move(below, DOWN)
  if (fall && same(game.miner, below)) {
    at(game, place).fall = false
    return die(game, k === 'o' ? 'Flattened by a boulder!' : 'Bonked by a gem!')
  }
  if (fall && crawlerAt(game, below)) return explode(game, below)
  if (ROUND.includes(at(game, below).k)) {
    const side = [LEFT, RIGHT].find(dir => free(game, beside(place, dir)) && free(game, beside(below, dir)))
    if (side) return move(beside(place, side), side)
  }
  if (!fall) return
  at(game, place).fall = false
  if (k === 'o') game.events.push({ kind: 'landed', at: place })
}

/** Turns the nine cells around a place into gems. */
function explode(game: Game, { c, r }: Place) {
  game.events.push({ kind: 'exploded', at: { c, r } })
  for (let dr = -1; dr <= 1; dr++) {
    for (let dc = -1; dc <= 1; dc++) {
      const place = { c: c + dc, r: r + dr }
      if ('#X'.includes(at(game, place).k)) continue
      if (same(game.miner, place)) die(game, 'Caught in the blast!')
      for (const crawler of game.crawlers) {
        if (!crawler.alive || !same(crawler, place)) continue
        crawler.alive = false
        game.score += 100
        game.events.push({ kind: 'crawler', at: place })
      }
      set(game, place, '*')
    }
  }
}

// Crawlers

/** Keeps a wall on its left and turns back only in a dead end. */
function crawl(game: Game, crawler: Crawler) {
  const { miner } = game
  crawler.by = undefined
  for (const turn of [3, 0, 1, 2]) {
    const d = (crawler.d + turn) % 4
    const next = beside(crawler, DIRS[d])
    if (same(next, miner)) break
    if (!free(game, next)) continue
    Object.assign(crawler, next, { d, by: DIRS[d] })
    break
  }
  if (Math.abs(crawler.c - miner.c) + Math.abs(crawler.r - miner.r) <= 1) die(game, 'A crawler got you!')
}
