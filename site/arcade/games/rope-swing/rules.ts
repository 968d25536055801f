import type { Point } from '../../kit/basics/geometry'
import { closing } from '../../kit/play/pace'
import { type Chance, FIRST, genAnchors, type Hook, type Jungle, METRE, newJungle, START, sway } from './jungle'

export const W = 800
/** The river that ends the swing. */
export const RIVER = 560
const G = 1100
/** The longest rope. */
const RANGE = 400
/** Pixels a second that a held rope gets shorter, and the length it keeps. */
const REEL = 150
const SHORTEST = 70
/** Seconds of one step along the rope's circle: longer ones would wear the swing out. */
const STEP = 1 / 480
/** Seconds from the fall into the river to the end of the round. */
const DYING = 1.2

export type Game = Jungle & {
  px: number
  py: number
  /** Pixels a second. */
  vx: number
  vy: number
  rope?: { a: Hook; L: number }
  /** Nobody has held yet: the first rope neither shortens nor lets go. */
  auto: boolean
  holdPrev: boolean
  camX: number
  t: number
  /** The farthest x so far, and the metres of the next banner. */
  maxX: number
  milestone: number
  starsGot: number
  dead: boolean
  deadT: number
}

export type Event =
  | { kind: 'grab'; hook: Hook }
  | { kind: 'milestone'; metres: number }
  | { kind: 'star'; at: Point }
  | { kind: 'missed' | 'release' | 'fell' | 'over' }

export const metres = ({ maxX }: Game) => Math.max(0, Math.floor((maxX - START) / METRE))
export const score = (game: Game) => metres(game) + 25 * game.starsGot

export function newGame(chance: Chance): Game {
  const jungle = newJungle()
  const py = 300
  const game: Game = {
    ...jungle,
    px: START,
    py,
    vx: 260,
    vy: -120,
    rope: { a: jungle.anchors[0], L: Math.hypot(FIRST.x - START, FIRST.y - py) },
    auto: true,
    holdPrev: false,
    camX: 0,
    t: 0,
    maxX: START,
    milestone: 100,
    starsGot: 0,
    dead: false,
    deadT: 0,
  }
  genAnchors(game, W + 400, chance)
  return game
}

/** The hook that a press would grab now: of those in reach and overhead, the one nearest to a point a little ahead. */
export function target({ anchors, px, py }: Game): Hook | undefined {
  let best: Hook | undefined
  const off = ({ x }: Hook) => Math.abs(x - px - 110)
  for (const hook of anchors) {
    if (Math.hypot(hook.x - px, hook.y - py) > RANGE || hook.x < px - 40 || hook.y > py - 20) continue
    if (!best || off(hook) < off(best)) best = hook
  }
  return best
}

/** Lets `dt` seconds pass, a sixtieth at most. */
export function step(game: Game, dt: number, held: boolean, chance: Chance): Event[] {
  if (game.dead && game.deadT <= 0) return []
  game.t += dt
  sway(game, game.t)
  if (game.dead) return sink(game, dt)

  const events: Event[] = []
  handle(game, held, events)
  const count = Math.max(1, Math.round(dt / STEP))
  for (let i = 0; i < count; i++) swing(game, dt / count)
  if (game.py < 24) {
    game.py = 24
    game.vy = Math.max(0, game.vy)
  }
  game.camX += (game.px - 260 - game.camX) * closing(4, dt)
  game.maxX = Math.max(game.maxX, game.px)
  if (metres(game) >= game.milestone) {
    events.push({ kind: 'milestone', metres: game.milestone })
    game.milestone += 100
  }
  genAnchors(game, game.camX + W + 400, chance)
  game.anchors = game.anchors.filter(({ x }) => x > game.camX - 300)
  game.stars = game.stars.filter(at => {
    if (Math.hypot(at.x - game.px, at.y - game.py) >= 26) return at.x > game.camX - 100
    game.starsGot++
    events.push({ kind: 'star', at })
    return false
  })
  if (game.py > RIVER) {
    Object.assign(game, { dead: true, deadT: DYING, rope: undefined, vy: -200 })
    events.push({ kind: 'fell' })
  }
  return events
}

/** A press grabs, letting go releases. */
function handle(game: Game, held: boolean, events: Event[]) {
  if (held && !game.holdPrev && !game.rope) {
    const hook = target(game)
    if (hook) {
      game.rope = { a: hook, L: Math.max(60, Math.hypot(hook.x - game.px, hook.y - game.py)) }
      events.push({ kind: 'grab', hook })
    } else events.push({ kind: 'missed' })
  }
  if (held) game.auto = false
  if (!held && game.rope && !game.auto) {
    game.rope = undefined
    events.push({ kind: 'release' })
  }
  game.holdPrev = held
}

function swing(game: Game, s: number) {
  game.vy += G * s
  game.px += game.vx * s
  game.py += game.vy * s
  if (game.rope) pull(game, s)
  const v = Math.hypot(game.vx, game.vy)
  if (v <= 620) return
  const kept = Math.min(1 - 0.5 * s, 950 / v)
  game.vx *= kept
  game.vy *= kept
}

/** The rope never pushes: nearer to the hook than its length, the swinger flies free. */
function pull(game: Game, s: number) {
  const rope = game.rope!
  if (!game.auto) rope.L = Math.max(SHORTEST, rope.L - REEL * s)
  const dx = game.px - rope.a.x
  const dy = game.py - rope.a.y
  const d = Math.hypot(dx, dy)
  if (d <= rope.L) return
  const nx = dx / d
  const ny = dy / d
  game.px = rope.a.x + rope.L * nx
  game.py = rope.a.y + rope.L * ny
  const outward = Math.max(0, game.vx * nx + game.vy * ny)
  game.vx -= outward * nx
  game.vy -= outward * ny
}

/** The body arcs on, slowed, into the river. */
function sink(game: Game, dt: number): Event[] {
  game.deadT -= dt
  game.vy += G * dt
  game.py += game.vy * dt
  game.px += 0.3 * game.vx * dt
  return game.deadT <= 0 ? [{ kind: 'over' }] : []
}
