import type { Dir } from '../../../kit/play/steer'
import { BONUS_SPOT, type Cell, isFloor, mazeOf, opposite, START } from './maze'
import { advance, reverse, syncPos } from './movers'
import { frostTime, gemKind, gemPoints, munchSpeed } from './pace'
import { meetRobots, moveRobots, newRobot, powerUp, ROBOTS, runTimers } from './robots'
import { award, type Chance, enter, type Game, newMuncher, newState, type Phase } from './state'

/** Seconds that a phase lasts. */
const READY = 1.8
const DYING = 1.6
const CLEAR = 2
/** Seconds to the next pellet that keep a streak alive, and the pellets that double the points. */
const STREAK_TIME = 0.45
export const STREAK = 30
/** Things eaten at which a gem or a frost crystal comes out, and the seconds it stays. */
const GEM_AT = [70, 170]
const GEM_TIME = 9
const FROST_AT = 120
const FROST_TIME = 8
/** Cells along both axes within which the muncher takes a gem or a crystal. */
const REACH = 0.6

export function newGame(): Game {
  const game = newState()
  resetGrid(game)
  return game
}

function resetGrid(game: Game) {
  game.maze = mazeOf(game.level)
  game.grid = game.maze.rows.map(row => [...row.replace('P', ' ')])
  game.pellets = game.grid.flat().filter(cell => cell === '.' || cell === 'o').length
  game.eaten = game.deaths = 0
  game.bonus = game.frost = undefined
  resetActors(game)
}

/** Everyone back on their start cell; what was eaten and what lies about stays. */
function resetActors(game: Game) {
  game.muncher = newMuncher()
  game.robots = ROBOTS.map((_, i) => newRobot(i))
  game.roundTime = game.frozenT = game.haltT = game.frightT = game.chain = game.modeIdx = game.modeT = 0
  enter(game, 'ready')
}

/** Lets `dt` seconds pass and tells what happened. */
export function step(game: Game, dt: number, chance: Chance) {
  game.events = []
  game.phaseT += dt
  game.streakT -= dt
  if (game.streakT <= 0) game.streak = 0
  PHASES[game.phase](game, dt, chance)
  return game.events
}

const PHASES: Record<Phase, (game: Game, dt: number, chance: Chance) => void> = {
  ready(game) {
    if (game.phaseT <= READY) return
    enter(game, 'play')
    game.events.push({ kind: 'go' })
  },
  play,
  dying(game) {
    if (game.phaseT <= DYING) return
    game.lives--
    game.events.push({ kind: 'lost' })
    if (game.lives) return resetActors(game)
    enter(game, 'over')
    game.events.push({ kind: 'over' })
  },
  clear(game) {
    if (game.phaseT <= CLEAR) return
    game.level++
    resetGrid(game)
    game.events.push({ kind: 'level' })
  },
  over() {},
}

function play(game: Game, dt: number, chance: Chance) {
  if (game.haltT > 0) {
    game.haltT -= dt
    return
  }
  game.roundTime += dt
  runTimers(game, dt)
  if (game.bonus && (game.bonus.t -= dt) <= 0) game.bonus = undefined
  if (game.frost && (game.frost.t -= dt) <= 0) game.frost = undefined
  game.frozenT = Math.max(0, game.frozenT - dt)
  moveMuncher(game, dt)
  if (game.pellets === 0) return
  pickUp(game)
  moveRobots(game, dt, chance)
  if (meetRobots(game)) die(game)
}

function moveMuncher(game: Game, dt: number) {
  const { muncher } = game
  if (muncher.dir && muncher.next === opposite(muncher.dir)) reverse(muncher)
  const open = (dir?: Dir) => dir && isFloor(game.maze.rows, muncher.tx + dir.x, muncher.ty + dir.y)
  const choose = () => [muncher.next, muncher.dir].find(open)
  const speed = munchSpeed(game.level) * (game.frightT > 0 ? 1.08 : 1)
  advance(muncher, speed * dt, choose, () => eat(game))
  syncPos(muncher)
  if (!muncher.dir) return
  muncher.face = muncher.dir
  muncher.chomp += 14 * dt
}

/** Eats what lies on the cell just reached; false when that cleared the maze. */
function eat(game: Game): boolean {
  const at = { x: game.muncher.tx, y: game.muncher.ty }
  const food = game.grid[at.y][at.x]
  if (food === ' ') return true
  game.grid[at.y][at.x] = ' '
  game.pellets--
  game.eaten++
  if (food === 'o') {
    powerUp(game)
    game.events.push({ kind: 'core', at })
  } else {
    game.streak++
    game.streakT = STREAK_TIME
    game.events.push({ kind: 'pellet', at })
  }
  if (GEM_AT.includes(game.eaten)) game.bonus ??= { t: GEM_TIME, kind: gemKind(game.level) }
  if (game.eaten === FROST_AT) game.frost = { t: FROST_TIME, ...frostSpot(game, at) }
  award(game, food === 'o' ? 50 : game.streak >= STREAK ? 20 : 10)
  if (game.pellets) return true
  clear(game)
  return false
}

/** In the quarter across from the muncher; one row lower where that cell is a wall. */
function frostSpot({ maze }: Game, muncher: Cell): Cell {
  const x = muncher.x < START.x ? 22 : 2
  const y = muncher.y < 11 ? 19 : 3
  return isFloor(maze.rows, x, y) ? { x, y } : { x, y: y + 1 }
}

function clear(game: Game) {
  const flawless = game.deaths === 0
  const points = 500 * game.level + (flawless ? 1000 : 0)
  game.score += points
  game.events.push({ kind: 'cleared', points, flawless })
  enter(game, 'clear')
}

function pickUp(game: Game) {
  const { muncher, bonus, frost } = game
  const reaches = ({ x, y }: Cell) => Math.abs(muncher.fx - x) < REACH && Math.abs(muncher.fy - y) < REACH
  if (bonus && reaches(BONUS_SPOT)) {
    const points = gemPoints(game.level)
    game.bonus = undefined
    game.events.push({ kind: 'gem', points })
    award(game, points)
  }
  if (frost && reaches(frost)) {
    game.frost = undefined
    game.frozenT = frostTime(game.level)
    game.events.push({ kind: 'frost', at: frost })
    award(game, 150 * game.level)
  }
}

function die(game: Game) {
  enter(game, 'dying')
  game.deaths++
  game.streak = 0
  game.events.push({ kind: 'died' })
}
