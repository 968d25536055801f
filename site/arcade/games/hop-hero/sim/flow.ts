/** From the menu through the six worlds: lives, lanterns, the goal, and which worlds are open. */

import type { Rect } from '../../../kit/basics/geometry'
import { clamp } from '../../../kit/basics/number'
import { LEVELS } from '../levels'
import { newEnemy } from './enemy'
import { type Event, enter, type Game, type Pad, tell } from './game'
import { TS, VH, VW } from './grid'
import { newPlayer, PHYS, playerPhysics } from './hero'
import { newGem } from './items'
import { newPlats } from './platforms'
import { updCam, updPlay } from './play'
import { makeWorld, type World } from './world'

/**
 * Everything moves in steps of this many seconds, whatever the frame rate: the same keys give the same run on every
 * screen. It is long enough for gravity to press a standing hero onto the ground in every step.
 */
export const TICK = 1 / 240

const LIVES = 3
const INTRO_TIME = 2.2
/** An intro can be skipped after this time. */
const SKIP_AFTER = 0.5
const DEATH_TIME = 2
/** Pixels a second, for the hero and for the pennant. */
const SLIDE = 260
/** Seconds of the clock that are turned into points each second, and the points for one. */
const TALLY_PACE = 240
const TALLY_POINTS = 20

/** Where the menu shows a world. */
export const cardAt = (i: number): Rect => ({ x: 70 + 230 * (i % 3), y: 150 + 160 * Math.floor(i / 3), w: 200, h: 135 })

export function newGame(unlocked: number, random: () => number, onEvent: (event: Event) => void): Game {
  const world = makeWorld(0)
  return {
    random,
    tell: onEvent,
    state: 'menu',
    stateT: 0,
    time: 0,
    ahead: 0,
    unlocked,
    sel: 0,
    levelIdx: 0,
    lives: LIVES,
    coins: 0,
    timeLeft: 0,
    warned: false,
    checkpoint: -1,
    carryPower: 0,
    world,
    hero: newPlayer(world.start.x, world.start.y),
    entities: [],
    plats: [],
    bumps: [],
    springs: new Map(),
    cam: { x: 0, look: 0 },
    pad: { dir: 0, run: false, jump: false },
    touch: false,
    jumpQueued: false,
    holdT: 0,
    lastDir: 0,
  }
}

/** Moves the selection through the menu's two rows of three. */
export function select(game: Game, by: number) {
  game.sel = (game.sel + by + LEVELS.length) % LEVELS.length
}

export const isUnlocked = (game: Game, idx: number, allOpen: boolean) => allOpen || idx <= game.unlocked

export function menuStart(game: Game, allOpen: boolean) {
  if (!isUnlocked(game, game.sel, allOpen)) return tell(game, 'locked')
  tell(game, 'start')
  startGame(game, game.sel)
}

export function startGame(game: Game, idx: number) {
  Object.assign(game, { lives: LIVES, coins: 0, checkpoint: -1, carryPower: 0 })
  loadLevel(game, idx, false)
  enter(game, 'intro')
}

export function loadLevel(game: Game, idx: number, fromCheckpoint: boolean) {
  game.levelIdx = idx
  settle(game, makeWorld(idx), fromCheckpoint)
  game.tell({ kind: 'loaded' })
}

/** Puts the hero and everybody else into a world. */
export function settle(game: Game, world: World, fromCheckpoint = false) {
  const lantern = fromCheckpoint ? world.checkpoints[game.checkpoint] : undefined
  const { x, y } = lantern ?? world.start
  if (lantern) for (const passed of world.checkpoints.slice(0, game.checkpoint + 1)) passed.lit = true
  const entities = world.spawns.map(({ type, c, r }) => (type === '*' ? newGem(c, r) : newEnemy(game, type, c, r)))
  Object.assign(game, {
    world,
    entities,
    plats: newPlats(world),
    bumps: [],
    springs: new Map(),
    boss: entities.find(entity => entity.kind === 'enemy' && entity.type === 'K'),
    hero: newPlayer(x, y, game.carryPower),
    timeLeft: world.def.time,
    warned: false,
    goalSeq: undefined,
    cam: { x: clamp(x - 0.35 * VW, 0, world.w * TS - VW), look: 0 },
  })
}

/** Is the run over, and only its last pictures are still to come? */
export function isDecided({ state, lives, levelIdx }: Game): boolean {
  return (state === 'dead' && lives === 1) || (state === 'goal' && levelIdx === LEVELS.length - 1)
}

/** Ends an intro that has been seen long enough. */
export function skipIntro(game: Game) {
  if (game.state === 'intro' && game.stateT > SKIP_AFTER) game.stateT = INTRO_TIME
}

/** Plays the ticks that fit into the time that has passed. */
export function advance(game: Game, dt: number, pad: Pad) {
  game.pad = pad
  game.ahead += dt
  while (game.ahead > TICK - 1e-9) {
    game.ahead -= TICK
    tick(game)
  }
}

function tick(game: Game) {
  game.time += TICK
  game.stateT += TICK
  if (game.state === 'intro') {
    if (game.stateT <= INTRO_TIME) return
    enter(game, 'play')
    game.jumpQueued = false
  } else if (game.state === 'play') {
    updPlay(game, TICK)
    if (game.state === 'play' || game.state === 'goal') updCam(game, TICK)
  } else if (game.state === 'dead') dying(game)
  else if (game.state === 'goal') {
    celebrate(game)
    if (game.state === 'goal') updCam(game, TICK)
  }
}

/** Only the hero moves; then a life is gone, and the world starts afresh from the furthest lantern. */
function dying(game: Game) {
  const { hero } = game
  if (hero.y < VH + 60) {
    hero.vy += 0.7 * PHYS.grav * TICK
    hero.y += hero.vy * TICK
  }
  if (game.stateT <= DEATH_TIME) return
  game.lives--
  game.carryPower = 0
  if (game.lives <= 0) {
    enter(game, 'over')
    return game.tell({ kind: 'over' })
  }
  loadLevel(game, game.levelIdx, true)
  enter(game, 'intro')
}

/** Down the pole, a few steps on, and the time left becomes points. */
function celebrate(game: Game) {
  const { hero, world } = game
  const goal = world.goal!
  const seq = game.goalSeq!
  game.entities = game.entities.filter(entity => entity.kind !== 'seed')
  const next = (phase: typeof seq.phase) => {
    seq.phase = phase
    game.stateT = 0
  }
  if (seq.phase === 'slide') {
    hero.y = Math.min(goal.base - hero.h, hero.y + SLIDE * TICK)
    seq.flagY = Math.min(goal.base - 30, seq.flagY + SLIDE * TICK)
    if (hero.y + hero.h < goal.base - 0.5 || seq.flagY < goal.base - 31) return
    next('walk')
    hero.x = goal.x + 4
    hero.face = 1
  } else if (seq.phase === 'walk') {
    const ahead = { dir: 1, run: false, jumpHeld: false, jumpPressed: false } as const
    const step = playerPhysics(world, hero, ahead, TICK, game.plats)
    hero.anim += TICK
    if (step.wall || game.stateT > 1.4) next('tally')
  } else if (game.timeLeft > 0) tally(game)
  else if (game.stateT > 1) nextLevel(game)
}

function tally(game: Game) {
  const seq = game.goalSeq!
  const left = Math.ceil(game.timeLeft)
  const seconds = Math.min(left, Math.round(TALLY_PACE * TICK))
  game.timeLeft = left - seconds
  game.stateT = 0
  game.tell({ kind: 'points', points: TALLY_POINTS * seconds })
  seq.blipT -= TICK
  if (seq.blipT > 0) return
  seq.blipT = 0.07
  tell(game, 'tally')
}

function nextLevel(game: Game) {
  const next = game.levelIdx + 1
  game.carryPower = game.hero.power
  game.checkpoint = -1
  if (next === LEVELS.length) {
    enter(game, 'won')
    return game.tell({ kind: 'won' })
  }
  loadLevel(game, next, false)
  enter(game, 'intro')
}
