/** A player for the tests: searches for a way through a world with the real steps of the real game. */

import { BOSS_HP } from '../sim/enemy'
import type { Enemy } from '../sim/entities'
import { advance, loadLevel, newGame, startGame } from '../sim/flow'
import type { Game, Pad } from '../sim/game'
import { TS, VH } from '../sim/grid'

/** Seconds between two decisions; whole frames at 30 and at 60 frames a second. */
const BEAT = 0.1

/** Nobody comes back from a pit this deep. */
const LOST = VH - 2 * TS

/** Keys held for so many beats, and on until the hero stands again; `jump` and `steer` may be let go earlier. */
type Move = { dir: Pad['dir']; run?: boolean; beats: number; jump?: number; steer?: number }

const MOVES: Move[] = [
  { dir: 1, run: true, beats: 2 },
  { dir: 1, run: true, beats: 1, jump: 6 },
  { dir: 1, run: true, beats: 1, jump: 1 },
  { dir: 1, run: true, beats: 1, jump: 6, steer: 5 },
  { dir: 1, beats: 1 },
  { dir: 1, beats: 1, jump: 6 },
  { dir: 1, beats: 1, jump: 1 },
  { dir: 0, beats: 3 },
  { dir: 0, beats: 1, jump: 6 },
  { dir: -1, beats: 1 },
  { dir: -1, run: true, beats: 3 },
  { dir: -1, run: true, beats: 1, jump: 6 },
]
/** Longer than any leap. */
const MOST_BEATS = 20

type Node = { game: Game; pads: Pad[]; rank: number; before?: Node }

/** A copy that plays on by itself. */
function copy(game: Game): Game {
  const plats = game.plats.map(plat => ({ ...plat }))
  const entities = game.entities.map(entity => ({ ...entity }))
  return {
    ...game,
    plats,
    entities,
    boss: game.boss && (entities[game.entities.indexOf(game.boss)] as Enemy),
    hero: { ...game.hero, plat: game.hero.plat && plats[game.plats.indexOf(game.hero.plat)] },
    world: {
      ...game.world,
      t: [...game.world.t],
      checkpoints: game.world.checkpoints.map(lantern => ({ ...lantern })),
    },
    cam: { ...game.cam },
    bumps: [],
    springs: new Map(),
  }
}

/** Holds the keys for one beat, in frames of the given length and a shorter one for the rest. */
export function playBeat(game: Game, pad: Pad, frame = BEAT) {
  if (pad.jump && !game.pad.jump) game.jumpQueued = true
  for (let left = BEAT; left > 1e-9; left -= frame) advance(game, Math.min(left, frame), pad)
}

/** Further right is better, and in the arena, nearer to Thornback. A lit lantern and hits on him count most. */
function promise({ hero, boss, checkpoint }: Game): number {
  const way = boss?.awake && !boss.dying ? boss.x - Math.abs(boss.x - hero.x) / 4 : hero.x - 0.2 * hero.y
  const done = (boss ? BOSS_HP - boss.hp : 0) + checkpoint + 1
  return Math.floor((way + 1000 * done) / 8)
}

/** Dead, grown, in a pit, or past the lantern without its light. */
function lost({ hero, state, world }: Game): boolean {
  const missed = world.checkpoints.some(({ lit, x }) => !lit && hero.x > x + 2 * TS)
  return state === 'dead' || hero.power > 0 || hero.y > LOST || missed
}

/** Where something moves, the time is a part of the place. */
function place({ hero, plats, entities, time, checkpoint }: Game): string {
  const { x, y, vx } = hero
  const moving =
    plats.some(p => Math.abs(p.x + p.w / 2 - x) < 500) ||
    entities.some(entity => entity.kind !== 'enemy' || (entity.active && !entity.flip && Math.abs(entity.x - x) < 300))
  return [x / 12, y / 12, vx / 60, moving ? time / 0.3 : 0, checkpoint].map(Math.round).join()
}

/** The keys, beat by beat, that bring a small hero to the end; undefined when none are found. */
export function findWay(from: Game, arrived: (game: Game) => boolean, most = 2000): Pad[] | undefined {
  const seen = new Set<string>()
  const open = new Map<number, Node[]>()
  const add = (node: Node) => {
    const row = open.get(node.rank)
    if (row) row.push(node)
    else open.set(node.rank, [node])
  }
  add({ game: from, pads: [], rank: promise(from) })
  while (open.size && most--) {
    const best = Math.max(...open.keys())
    const row = open.get(best)!
    const before = row.shift()!
    if (!row.length) open.delete(best)
    for (const move of MOVES) {
      const game = copy(before.game)
      const pads = make(move, game, arrived)
      const node = { game, pads, rank: promise(game), before }
      if (arrived(game)) return trace(node)
      const key = place(game)
      if (lost(game) || seen.has(key)) continue
      seen.add(key)
      add(node)
    }
  }
  return undefined
}

function make(
  { dir, run = false, beats, jump = 0, steer = MOST_BEATS }: Move,
  game: Game,
  arrived: (game: Game) => boolean,
): Pad[] {
  const pads: Pad[] = []
  do {
    const beat = pads.length
    pads.push({ dir: beat < steer ? dir : 0, run, jump: beat < jump })
    playBeat(game, pads[beat])
  } while ((pads.length < beats || !game.hero.onGround) && pads.length < MOST_BEATS && !arrived(game) && !lost(game))
  return pads
}

function trace(end: Node): Pad[] {
  const pads: Pad[][] = []
  for (let node: Node | undefined = end; node; node = node.before) pads.unshift(node.pads)
  return pads.flat()
}

/** A game at the start of a world, or at its lantern, with the intro behind it. */
export function standing(idx: number, atLantern: boolean, random: () => number): Game {
  const game = newGame(0, random, () => {})
  startGame(game, idx)
  if (atLantern) {
    game.checkpoint = 0
    loadLevel(game, idx, true)
  }
  while (game.state === 'intro') advance(game, 1 / 60, game.pad)
  return game
}
