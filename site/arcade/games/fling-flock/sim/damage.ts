/*
 * Turns blows and blasts into lost hit points, scores and events. Both only add to a body's `dmg`;
 * applyDamage later takes the sum off `hp`, so everything that hit a body between two passes
 * counts together. Broken TNT waits in `explQ` until the pass over the bodies is done. What dies
 * is merely marked `dead` and stays in `world.bodies` until clearAway drops it, so loops over the
 * bodies must skip it.
 */
import { type Body, near, type Point, wake } from './body'
import { blobsLeft, type Game } from './game'
import { MAT, type Mat } from './materials'
import { burstW, dust, fireball, popup, shatter } from './particles'
import { PUFFS } from './puffs'

export type Blast = { R: number; power: number; dmg: number }
const TNT_BLAST: Blast = { R: 140, power: 330, dmg: 5200 }
export const PUFF_BLAST: Blast = { R: 150, power: 340, dmg: 5200 }
/** Blows above these kick up feathers and dust. */
const FEATHERS = 2500
const DUST = 1500
/** The share of its speed that a puff gets back from a piece it breaks, so that it goes on through the fort. */
const CARRY: Partial<Record<Mat, number>> = { glass: 0.85, wood: 0.6, stone: 0.35, boulder: 0.3 }

/** Turns the step's hard blows into damage. */
export function handleImpacts(game: Game) {
  for (const { a, b, imp, x, y } of game.world.impacts) {
    const puff = a.puff ? a : b.puff ? b : null
    if (puff) strike(game, puff, puff === a ? b : a, imp, { x, y })
    else for (const body of [a, b]) if (!body.static) body.dmg += imp
    if (imp > DUST) {
      dust(game, { x, y }, Math.min(8, Math.floor(imp / DUST)))
      game.events.push({ kind: 'struck', imp })
    }
  }
}

function strike(game: Game, puff: Body, target: Body, imp: number, at: Point) {
  const { type } = puff.puff!
  // Set even by a blow against something static: from then on hasPower refuses every ability but
  // 'boom'.
  puff.puff!.hit = true
  if (!target.static) {
    target.dmg += imp * (PUFFS[type].mul[target.mat] ?? 1)
    target.lastHitBy = puff
  }
  if (imp > FEATHERS) {
    burstW(game, at, 6, ['#fff', PUFFS[type].col], { speed: 140, size: 3, life: 0.5, g: 200, t: 'feather' })
  }
}

export function applyDamage(game: Game) {
  for (const b of game.world.bodies) {
    const damage = b.dmg
    // Emptied before the blasts below, whose damage must stay for the next pass.
    b.dmg = 0
    if (b.dead || b.static) continue
    if (damage > 0 && !b.puff) {
      b.hp -= damage
      b.flash = Math.min(0.25, b.flash + (0.6 * damage) / Math.max(1, b.maxHp))
      if (b.blob) b.blob.scared = 1
      if (b.hp <= 0) destroy(game, b)
    }
    // World y grows downwards. A blob that leaves the level counts as popped and scores; anything
    // else goes without points.
    if (b.x < -400 || b.x > game.levelW + 600 || b.y > 400) {
      if (b.blob) destroy(game, b)
      else b.dead = true
    }
  }
  // Blasts only add `dmg`, so TNT set off by other TNT breaks in a later pass, one link of the
  // chain at a time.
  const due = game.explQ
  game.explQ = []
  for (const at of due) explode(game, at, TNT_BLAST)
}

function destroy(game: Game, body: Body) {
  // A blob can lose its last `hp` and be out of bounds in the same pass; it must score once.
  if (body.dead) return
  body.dead = true
  const { score } = MAT[body.mat]
  game.levelScore += score
  if (body.blob) return popBlob(game, body, score)
  popup(game, body.x, body.y, score, '#fff', 18)
  shatter(game, body)
  game.events.push({ kind: 'broken', mat: body.mat })
  if (body.kind === 'tnt') game.explQ.push({ x: body.x, y: body.y })
  else if (body.lastHitBy && !body.lastHitBy.dead) carryOn(body.lastHitBy, CARRY[body.mat] ?? 0)
}

function popBlob(game: Game, body: Body, score: number) {
  popup(game, body.x, body.y - body.r, score, '#9dff6a', 26)
  burstW(game, body, 18, ['#7ed957', '#b8f58f', '#3f8f2a'], { speed: 260, size: 4, life: 0.8, g: 500, t: 'goo' })
  for (let i = 0; i < 6; i++) {
    const still = { vx: 0, vy: 0, rot: 0, vr: 0, g: 0 }
    game.parts.push({ t: 'ring', x: body.x, y: body.y, ...still, life: 0.35, max: 0.35, size: body.r, col: '#d4ffb0' })
  }
  const last = blobsLeft(game) === 0
  if (last) game.slowT = Math.max(game.slowT, 0.6)
  game.events.push({ kind: 'popped', last })
}

function carryOn(body: Body, share: number) {
  // With a share of 0.6, a `vx` of 100 and a `preVx` of 500 give 100 + 400 * 0.6 = 340.
  body.vx += (body.puff!.preVx - body.vx) * share
  body.vy += (body.puff!.preVy - body.vy) * share
}

/** Pushes and damages everything within R; the damage counts in the next step. */
export function explode(game: Game, at: Point, { R, power, dmg }: Blast) {
  for (const b of game.world.bodies) {
    if (b.dead || b.static) continue
    const dx = b.x - at.x
    const dy = b.y - at.y
    const dd = Math.hypot(dx, dy) || 1
    const d = Math.max(0, dd - (b.r || Math.min(b.hw, b.hh)))
    if (d > R) continue
    // Falls evenly from 1 at the centre to 0 at R: with an R of 140, a body whose edge is 70 px
    // away gets 0.5.
    const f = 1 - d / R
    wake(b)
    const push = power * f * Math.sqrt(b.m) * 10 * b.invM
    b.vx += (push * dx) / dd
    // The extra quarter points upwards and lifts even what stands level with the blast.
    b.vy += (push * dy) / dd - push / 4
    b.w += f * 4 * Math.min(1, 30 / b.m + 0.3) * (dx >= 0 ? 1 : -1)
    if (!b.puff) b.dmg += f * dmg * (b.blob ? 0.45 : 1)
  }
  fireball(game, at)
  game.slowT = Math.max(game.slowT, 0.35)
  game.events.push({ kind: 'exploded' })
}

/** Takes the dead out of the world; what slept on or beside them wakes and falls. */
export function clearAway({ world }: Game) {
  const dead = world.bodies.filter(b => b.dead)
  if (!dead.length) return
  // Filtering keeps the bodies by rising id, which findContacts relies on.
  world.bodies = world.bodies.filter(b => !b.dead)
  for (const b of world.bodies) if (b.sleep && dead.some(gone => near(b, gone, 4))) wake(b)
}
