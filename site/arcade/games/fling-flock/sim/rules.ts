/*
 * Runs the game as a set of modes and moves it from one to the next. `fire` turns `aim` into
 * `fly`; at the end of the flight `watchFlight` picks `clear`, `aim` or `fail`; `countSpares`
 * turns `clear` into `result`. On each frame `update` saves up time, slowed if need be, and spends
 * it in equal steps through `simStep`, which does physics, damage and the ageing of puffs in a
 * fixed order. What happened is pushed to `game.events`. Leaving a level goes through `settle`
 * first, so that a win still being counted is kept.
 */
import type { Env } from '../../../contract'
import { aimWithKeys, letGo, POWER, SLING } from './aim'
import type { Body, Point, Puff } from './body'
import { buildLevel } from './builder'
import { COUNT_SPARES, maxCamX, updateCamera } from './camera'
import { applyDamage, clearAway, explode, handleImpacts, PUFF_BLAST } from './damage'
import { mkBody, newWorld, physStep, STEP } from './engine'
import { blobsLeft, type Game, hasPower, isUnlocked, mainPuff, starsFor, totalStars } from './game'
import { LEVELS } from './levels'
import { MAT } from './materials'
import { advanceShow, burstW, dust, moult, popup } from './particles'
import { record } from './progress'
import { PUFFS, type PuffType } from './puffs'

/** Steps of a single frame at most; a slow page sees a slow world. */
const MOST_STEPS = 10
/**
 * The world's speed while `slowT` runs. Result cards, floating points and the camera keep to real
 * time.
 */
const SLOW_MOTION = 0.35
/** Seconds after loading before a puff can be flung. */
const LOADING = 0.3
const SHORTEST_PULL = 12
const FUSE = 1.2
/**
 * Paid puff by puff in `countSpares` or at one go in `settle`; both must use the same sum, or
 * leaving early would change the score.
 */
const SPARE_BONUS = 10000

/** Where a waiting puff's feet are. */
export const waitingX = (i: number) => SLING.x - 52 - 36 * i

export function toMenu(game: Game) {
  // Must come first: it needs the old mode, queue and score.
  settle(game)
  game.mode = 'menu'
  game.menuSel = game.prog.unlocked - 1
  game.world = newWorld()
  game.parts = []
  game.pops = []
  game.cam = { x: 0, y: 0 }
}

export function startLevel(game: Game, level: number, skipIntro: boolean) {
  const { w, puffs } = LEVELS[level]
  // Must come before the reset below, which would wipe the score and the queue of a level just
  // cleared.
  settle(game)
  letGo(game.aim)
  // The queue is a copy because `loadNext` and `countSpares` take puffs out of it, while `LEVELS`
  // has to stay whole for the next attempt.
  Object.assign(game, {
    mode: skipIntro ? 'aim' : 'intro',
    level,
    levelW: w,
    world: buildLevel(level, game.rand),
    queue: [...puffs],
    look: false,
    parts: [],
    pops: [],
    trail: [],
    oldTrail: [],
    explQ: [],
    levelScore: 0,
    acc: 0,
    introT: 0,
    calmT: 0,
    clearT: 0,
    bonusT: 0,
    slowT: 0,
    cardShown: 0,
  } satisfies Partial<Game>)
  // Measured on the untouched fort, since broken pieces would no longer count.
  game.thresholds = findThresholds(game.world.bodies)
  game.cam = { x: skipIntro ? 0 : maxCamX(game), y: 0 }
  game.camT = { x: 0, y: 0 }
  loadNext(game)
  game.events.push({ kind: 'started' })
}

/** One star: all blobs. Two and three: also a share of what the pieces are worth, and of the bonus for spare puffs. */
function findThresholds(bodies: Body[]): number[] {
  let blobs = 0
  let pieces = 0
  for (const b of bodies) {
    if (b.blob) blobs += MAT.blob.score
    else if (!b.static) pieces += MAT[b.mat].score
  }
  // Three blobs and five wooden pieces: 15000 and 2500. Two stars need 15000 + 1000 * round(6.875)
  // = 22000, three need 15000 + 1000 * round(15.375) = 30000.
  const above = (share: number, bonus: number) => blobs + 1000 * Math.round((share * pieces + bonus) / 1000)
  return [blobs, above(0.35, 6000), above(0.55, 14000)]
}

/**
 * Returns false when no puff was left; `watchFlight` takes that as a failed level.
 */
function loadNext(game: Game): boolean {
  game.loaded = game.queue.shift() ?? null
  game.loadT = 0
  return game.loaded !== null
}

/** Puts a puff into the air. */
function launch(
  game: Game,
  type: PuffType,
  at: Point,
  vx: number,
  vy: number,
  puff: Pick<Puff, 'main' | 'used' | 'age'>,
) {
  const { r, dens } = PUFFS[type]
  mkBody(game.world, {
    kind: 'puff',
    mat: 'puff',
    ...at,
    vx,
    vy,
    r,
    dens,
    roll: 10,
    restful: false,
    puff: { type, hit: false, restT: 0, fuse: 0, preVx: vx, preVy: vy, ...puff },
  })
}

/** `pull`: where the puff is held, seen from the sling. */
export function fire(game: Game, pull: Point) {
  const { mode, loaded, loadT, aim } = game
  if (mode !== 'aim' || !loaded || loadT <= LOADING || Math.hypot(pull.x, pull.y) < SHORTEST_PULL) return
  const at = { x: SLING.x + pull.x, y: SLING.y + pull.y }
  // The flight goes against the pull: held at (-60, 30), the puff leaves to the right and upwards.
  launch(game, loaded, at, -pull.x * POWER, -pull.y * POWER, { main: true, used: false, age: 0 })
  letGo(aim)
  aim.kbAim = false
  game.look = false
  game.loaded = null
  game.mode = 'fly'
  game.flyT = game.calmT = game.trailT = 0
  game.oldTrail = game.trail
  game.trail = []
  moult(game, SLING, PUFFS[loaded].col)
  game.events.push({ kind: 'fired' })
}

/** Uses the flying puff's power. */
export function ability(game: Game) {
  const b = mainPuff(game)
  if (game.mode !== 'fly' || !b) return
  const { type, age } = b.puff!
  const power = PUFFS[type].ability
  if (!power || !hasPower(b, power)) return
  b.puff!.used = true
  // The 1 stands in for a speed of 0, by which the dash would otherwise divide.
  const speed = Math.hypot(b.vx, b.vy) || 1
  const flash = { speed: 160, size: 3, life: 0.4, g: 0 }
  if (power === 'dash') {
    // Nearly doubles the speed but reaches at least 1300: 500 becomes 1300, 1000 becomes 1900. The
    // direction stays.
    const faster = Math.max(1.9 * speed, 1300) / speed
    b.vx *= faster
    b.vy *= faster
    burstW(game, b, 10, ['#fff3b0', '#ffd34d'], { ...flash, speed: 200, t: 'spark' })
  } else if (power === 'split') {
    const heading = Math.atan2(b.vy, b.vx)
    // The puff itself flies on between two copies, each turned by 0.2 radians and set 24 pixels to
    // its side, which is clear of two radii of 10. The copies count as used, so they can't split
    // again, and they inherit the age and with it the time limit.
    for (const turn of [-0.2, 0.2]) {
      const at = { x: b.x - 120 * turn * Math.sin(heading), y: b.y + 120 * turn * Math.cos(heading) }
      const vx = speed * Math.cos(heading + turn)
      const vy = speed * Math.sin(heading + turn)
      launch(game, type, at, vx, vy, { main: false, used: true, age })
    }
    burstW(game, b, 10, ['#dcf1ff', '#4cb6ff'], flash)
  } else if (power === 'slam') {
    b.vx *= 0.25
    // An upward speed is dropped before the push: -300 becomes 1500, while 200 becomes 1700.
    b.vy = Math.max(b.vy, 0) + 1500
    // The mass and its inverses are stored apart and have to change together.
    b.m *= 2
    b.invM /= 2
    b.invI /= 2
    burstW(game, b, 10, ['#e4d6ff', '#9a5cff'], { ...flash, t: 'spark' })
  } else {
    b.dead = true
    explode(game, b, PUFF_BLAST)
    // A tap comes outside `simStep`, which otherwise clears the dead away at its end.
    clearAway(game)
  }
  game.events.push({ kind: 'power', power })
}

export function nextLevel(game: Game) {
  if (game.level + 1 < LEVELS.length) return startLevel(game, game.level + 1, false)
  const stars = `${totalStars(game)}/${3 * LEVELS.length}`
  game.events.push({ kind: 'finished', text: `All ${LEVELS.length} levels cleared! ★ ${stars}` })
}

export function selectLevel(game: Game, i: number): boolean {
  const open = isUnlocked(game, i)
  if (open) startLevel(game, i, false)
  return open
}

/** Lets `dt` seconds pass. */
export function update(game: Game, dt: number, keys: Env['keys']) {
  game.time += dt
  if (game.mode === 'menu') return
  if (game.mode === 'result' || game.mode === 'fail') game.cardT += dt
  if (game.mode === 'result') showStars(game)
  if (game.loaded) game.loadT += dt
  aimWithKeys(game, keys, dt)

  // Counted in real seconds, or slow motion would stretch its own length.
  game.slowT = Math.max(0, game.slowT - dt)
  const worldDt = game.slowT > 0 ? dt * SLOW_MOTION : dt
  game.acc += worldDt
  // Time short of a full step stays in `acc` for the next frame.
  for (let i = 0; i < MOST_STEPS && game.acc >= STEP; i++) {
    game.acc -= STEP
    simStep(game)
  }
  // After a long stall the backlog is dropped; otherwise the following frames would run at full
  // load to catch up.
  if (game.acc > 2 * STEP) game.acc = 0
  if (game.mode === 'fly') watchFlight(game, worldDt)
  else if (game.mode === 'clear') countSpares(game, worldDt)

  for (const b of game.world.bodies) {
    b.flash = Math.max(0, b.flash - dt)
    if (b.blob) b.blob.scared = Math.max(0, b.blob.scared - dt)
  }
  advanceShow(game, worldDt, dt)
  updateCamera(game, dt)
}

/** All that decides how a shot ends happens in equal steps, so that no frame rate changes it. */
export function simStep(game: Game) {
  // Saved before the physics step, in which a collision can change the speed.
  for (const { puff, vx, vy } of game.world.bodies) {
    if (!puff) continue
    puff.preVx = vx
    puff.preVy = vy
  }
  physStep(game.world)
  handleImpacts(game)
  applyDamage(game)
  layTrail(game)
  // Puffs are only marked dead in this loop; `clearAway` removes them after it.
  for (const b of game.world.bodies) if (b.puff && !b.dead) agePuff(game, b, b.puff)
  clearAway(game)
}

function layTrail(game: Game) {
  const first = game.world.bodies.find(b => b.puff)
  if (game.mode !== 'fly' || !first || first.puff!.hit) return
  game.trailT += STEP
  if (game.trailT < 0.035) return
  // Subtracting keeps what ran over, so the dots stay 0.035 seconds apart on average.
  game.trailT -= 0.035
  game.trail.push({ x: first.x, y: first.y })
}

function agePuff(game: Game, body: Body, puff: Puff) {
  const { ability, col, belly } = PUFFS[puff.type]
  puff.age += STEP
  // The order matters: the fuse is advanced only once the puff has hit something and while its
  // power is unused. A bang then comes 1.2 seconds after the hit.
  if (ability === 'boom' && puff.hit && !puff.used && (puff.fuse += STEP) > FUSE) {
    puff.used = true
    body.dead = true
    return explode(game, body, PUFF_BLAST)
  }
  if (body.sleep || Math.hypot(body.vx, body.vy) < 25) {
    puff.restT += STEP
    body.restful = true
  } else puff.restT = 0
  // A puff goes after more than a second at rest, or after 12 seconds in any case, so one that
  // keeps rolling can't hold up the turn.
  if (puff.restT <= 1 && puff.age <= 12) return
  body.dead = true
  burstW(game, body, 12, ['#fff', col, belly], { speed: 180, size: 4, life: 0.7, g: 100, t: 'feather' })
  dust(game, body, 3)
  game.events.push({ kind: 'poofed' })
}

/** A turn is over when the last puff is gone and the fort has come to rest. */
function watchFlight(game: Game, dt: number) {
  game.flyT += dt
  // Checked before the puffs left, so that a win with the last one is not a failure.
  if (blobsLeft(game) === 0) {
    game.mode = 'clear'
    game.clearT = 0
    return
  }
  const calm = game.world.bodies.every(b => !b.puff && (b.static || b.sleep || Math.hypot(b.vx, b.vy) < 30))
  game.calmT = calm ? game.calmT + dt : 0
  // Calm must last 0.35 seconds without a break, as a toppling piece can be slow for a moment.
  // After 15 seconds the turn ends anyway.
  if (game.calmT <= 0.35 && game.flyT <= 15) return
  if (loadNext(game)) game.mode = 'aim'
  else {
    game.mode = 'fail'
    game.cardT = 0
    game.events.push({ kind: 'failed' })
  }
}

/** Puffs that were not needed turn into points, the last in the line first. */
function countSpares(game: Game, dt: number) {
  game.clearT += dt
  if (game.clearT < COUNT_SPARES) return
  game.bonusT -= dt
  if (game.queue.length && game.bonusT <= 0) {
    game.queue.pop()
    // After the `pop` the length is the index of the puff just removed, and so gives its place in
    // the line.
    const at = { x: waitingX(game.queue.length), y: -16 }
    game.levelScore += SPARE_BONUS
    game.bonusT = 0.45
    popup(game, at.x, at.y - 30, SPARE_BONUS, '#ffd84f', 28)
    burstW(game, at, 14, ['#ffd84f', '#fff'], { speed: 220, size: 4, life: 0.6, g: 200 })
    game.events.push({ kind: 'spare' })
  } else if (!game.queue.length && game.bonusT < -0.4) finishLevel(game)
}

/** A cleared level counts, also for a player who doesn't watch the spare puffs turn into points. */
function settle(game: Game) {
  if (game.mode !== 'clear') return
  // Spares already counted have left the queue, so none is paid twice. `finishLevel` changes the
  // mode, and a second call does nothing.
  game.levelScore += SPARE_BONUS * game.queue.length
  finishLevel(game)
}

function finishLevel(game: Game) {
  const { level, levelScore, prog } = game
  game.mode = 'result'
  game.cardT = game.cardShown = 0
  game.cardStars = starsFor(game, levelScore)
  game.keep(() => {
    // Has to be compared before `record` raises the best score.
    game.newBest = levelScore > prog.best[level]
    record(prog, level, levelScore, game.cardStars)
  })
  game.events.push({ kind: 'cleared' })
}

/** One after the other, 0.35 seconds apart. */
function showStars(game: Game) {
  // Stars fall due at 0.35, 0.7 and 1.05 seconds; before that the number is 0 or less. The loop
  // below catches up when one long frame passes several.
  const due = Math.min(game.cardStars, Math.floor((game.cardT - 0.35) / 0.35) + 1)
  while (game.cardShown < due) game.events.push({ kind: 'star', index: game.cardShown++ })
}
