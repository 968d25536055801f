import { approach } from '../../../kit/basics/number'
import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../../kit/play/steer'
import { type Cell, COLS, cellKey, DIRS, HOME_IN, HOME_OUT, isFloor, opposite, wrap } from './maze'
import { advance, type Mover, reverse, syncPos } from './movers'
import { frightTime, releaseFactor, robotSpeed } from './pace'
import { award, type Chance, type Game, type Robot } from './state'

/** The corners lie outside the maze: a robot that can't reach its own circles near it. */
export const ROBOTS = [
  { name: 'Bolt', color: '#ff4b4b', corner: { x: 23, y: -2 }, home: HOME_OUT, release: 0 },
  { name: 'Zip', color: '#ff7bd5', corner: { x: 1, y: -2 }, home: { x: 10, y: 9 }, release: 2 },
  { name: 'Dice', color: '#5aa0ff', corner: { x: 24, y: 23 }, home: HOME_IN, release: 5 },
  { name: 'Patrol', color: '#ffa53a', corner: { x: 0, y: 23 }, home: { x: 14, y: 9 }, release: 8 },
]

const PATROL: Cell[] = [
  { x: 1, y: 1 },
  { x: 11, y: 5 },
  { x: 23, y: 1 },
  { x: 23, y: 21 },
  { x: 13, y: 17 },
  { x: 1, y: 21 },
]

const MODES = [
  { chase: false, time: 6 },
  { chase: true, time: 20 },
  { chase: false, time: 5 },
  { chase: true, time: 20 },
  { chase: false, time: 4 },
  { chase: true, time: Infinity },
]

/** Cells a second, and shares of the level's speed. */
const LEAVING = 3.5
const ENTERING = 8
const EATEN = 15
const FRIGHTENED = 0.58
const IN_TUNNEL = 0.55
/** Cells between two middles, along both axes, that count as a touch. */
const TOUCH = 0.62
const HALT = 0.35

export function newRobot(i: number): Robot {
  const { home } = ROBOTS[i]
  return {
    i,
    tx: home.x,
    ty: home.y,
    fx: home.x,
    fy: home.y,
    prog: 0,
    dir: i ? undefined : LEFT,
    state: i ? 'house' : 'active',
    frightened: false,
    waypoint: 0,
    look: LEFT,
    bob: i,
    trail: new Set(),
    lost: false,
  }
}

/** The schedule of scattering and chasing stands still during a fright. */
export function runTimers(game: Game, dt: number) {
  if (game.frightT > 0) {
    game.frightT = Math.max(0, game.frightT - dt)
    if (game.frightT === 0) for (const robot of game.robots) robot.frightened = false
    return
  }
  game.modeT += dt
  if (game.modeT <= MODES[game.modeIdx].time) return
  game.modeIdx++
  game.modeT = 0
  for (const robot of game.robots) if (robot.state === 'active') reverse(robot)
}

export function powerUp(game: Game) {
  game.frightT = frightTime(game.level)
  game.chain = 0
  for (const robot of game.robots) {
    if (robot.state !== 'active') continue
    robot.frightened = true
    reverse(robot)
  }
}

export function moveRobots(game: Game, dt: number, chance: Chance) {
  for (const robot of game.robots) moveRobot(game, robot, dt, chance)
}

function moveRobot(game: Game, robot: Robot, dt: number, chance: Chance) {
  if (robot.state === 'house') {
    robot.bob += 4 * dt
    robot.fy = robot.ty + 0.2 * Math.sin(robot.bob)
    if (game.roundTime <= ROBOTS[robot.i].release * releaseFactor(game.level)) return
    robot.state = 'leaving'
    robot.fy = robot.ty
  } else if (robot.state === 'leaving') {
    if (!moveToward(robot, HOME_OUT, LEAVING * dt)) return
    robot.state = 'active'
    robot.dir = chance.randInt(0, 1) ? LEFT : RIGHT
  } else if (robot.state === 'entering') {
    if (moveToward(robot, HOME_IN, ENTERING * dt)) robot.state = 'leaving'
  } else if (robot.state === 'eaten' || game.frozenT <= 0) {
    const choose = () => chooseRobot(game, robot, chance)
    advance(robot, speedOf(game, robot) * dt, choose, () => robotArrive(robot))
    syncPos(robot)
    robot.look = robot.dir ?? robot.look
  }
}

function speedOf({ level }: Game, { state, frightened, tx, ty }: Robot): number {
  if (state === 'eaten') return EATEN
  const inTunnel = ty === 9 && (tx <= 4 || tx >= 20)
  return robotSpeed(level) * (frightened ? FRIGHTENED : 1) * (inTunnel ? IN_TUNNEL : 1)
}

/** Through the door: across first, then up or down. True once it is there. */
function moveToward(robot: Robot, to: Cell, distance: number): boolean {
  if (robot.fx !== to.x) {
    robot.look = to.x < robot.fx ? LEFT : RIGHT
    robot.fx = approach(robot.fx, to.x, distance)
  } else if (robot.fy !== to.y) {
    robot.look = to.y < robot.fy ? UP : DOWN
    robot.fy = approach(robot.fy, to.y, distance)
  }
  if (robot.fx !== to.x || robot.fy !== to.y) return false
  Object.assign(robot, { tx: to.x, ty: to.y, prog: 0 })
  return true
}

function robotArrive(robot: Robot): boolean {
  if (robot.state !== 'eaten' || robot.tx !== HOME_OUT.x || robot.ty !== HOME_OUT.y) return true
  robot.state = 'entering'
  robot.dir = undefined
  return false
}

function chooseRobot(game: Game, robot: Robot, chance: Chance): Dir | undefined {
  const { rows, homeSteps } = game.maze
  const open = DIRS.filter(dir => isFloor(rows, robot.tx + dir.x, robot.ty + dir.y))
  if (robot.state === 'eaten' && runsInCircles(robot)) {
    return nearest(open, dir => homeSteps[cellKey(wrap(robot.tx + dir.x), robot.ty + dir.y)])
  }
  const options = open.filter(dir => !robot.dir || dir !== opposite(robot.dir))
  if (!options.length) return open[0]
  const target = robot.frightened ? undefined : targetFor(game, robot, chance)
  if (!target) return options[chance.randInt(0, options.length - 1)]
  return nearest(options, dir => (robot.tx + dir.x - target.x) ** 2 + (robot.ty + dir.y - target.y) ** 2)
}

/** The first of the least: ties go by the order of the list. */
function nearest(options: Dir[], distance: (dir: Dir) => number): Dir {
  return options.reduce((best, dir) => (distance(dir) < distance(best) ? dir : best))
}

/** Heading straight for home can lead round a block for ever; one lap tells. */
function runsInCircles(robot: Robot): boolean {
  const heading = cellKey(robot.tx, robot.ty) * 4 + DIRS.indexOf(robot.dir!)
  robot.lost ||= robot.trail.has(heading)
  robot.trail.add(heading)
  return robot.lost
}

/** Where a robot wants to go; nothing when it leaves the way to chance. */
function targetFor(game: Game, robot: Robot, chance: Chance): Cell | undefined {
  const { muncher } = game
  const prey = { x: muncher.tx, y: muncher.ty }
  if (robot.state === 'eaten') return HOME_OUT
  if (!MODES[game.modeIdx].chase) return ROBOTS[robot.i].corner
  switch (ROBOTS[robot.i].name) {
    case 'Zip': {
      const ahead = muncher.dir ?? muncher.face
      return { x: prey.x + 4 * ahead.x, y: prey.y + 4 * ahead.y }
    }
    case 'Dice':
      return chance.rand(0, 1) < 0.35 ? prey : undefined
    case 'Patrol':
      return distance(robot, prey) < 7 ? prey : onPatrol(robot)
    default:
      return prey
  }
}

const distance = (from: Mover, to: Cell) => Math.hypot(from.tx - to.x, from.ty - to.y)

function onPatrol(robot: Robot): Cell {
  if (distance(robot, PATROL[robot.waypoint]) < 2) robot.waypoint = (robot.waypoint + 1) % PATROL.length
  return PATROL[robot.waypoint]
}

/** Frightened robots are eaten; true when another one has caught the muncher. */
export function meetRobots(game: Game): boolean {
  for (const robot of game.robots) {
    const dx = Math.abs(robot.fx - game.muncher.fx)
    const dy = Math.abs(robot.fy - game.muncher.fy)
    if (robot.state !== 'active' || Math.min(dx, COLS - dx) >= TOUCH || dy >= TOUCH) continue
    if (!robot.frightened) return true
    eatRobot(game, robot)
  }
  return false
}

function eatRobot(game: Game, robot: Robot) {
  const points = 200 * 2 ** game.chain
  robot.state = 'eaten'
  robot.frightened = false
  robot.trail.clear()
  robot.lost = false
  game.chain++
  game.haltT = HALT
  game.events.push({ kind: 'robot', robot, points, chain: game.chain })
  award(game, points)
  if (game.chain < ROBOTS.length) return
  game.score += 1000
  game.events.push({ kind: 'all four' })
}
