/** Tiles that answer the hero: blocks hit from below, coins, spikes and lava. */

import { flipKill } from './enemy'
import { addCoin, award, die, type Game, hurt, tell } from './game'
import { type Box, type Ceiling, col, lastCol, TS, tileAt } from './grid'
import { setPower } from './hero'
import { spawnItem } from './items'
import { setTile } from './world'

/** A bumped tile hops for this long. */
export const BUMP_TIME = 0.2

/** The hero's head hit these tiles; the one nearest to his middle answers. */
export function bump(game: Game, { ty, hits }: Ceiling) {
  const { hero, world } = game
  const away = (tx: number) => Math.abs((tx + 0.5) * TS - (hero.x + hero.w / 2))
  // On a tie the first tile stays. With tiles of 32 pixels and his middle at 100, tile 2 is 20
  // away and tile 3 only 12, so tile 3 answers.
  const tx = hits.reduce((nearest, hit) => (away(hit) < away(nearest) ? hit : nearest))
  const x = (tx + 0.5) * TS
  const y = ty * TS
  const c = tileAt(world, tx, ty)
  if (c === 'B' && hero.power) {
    setTile(world, tx, ty, '.')
    knock(game, tx, ty)
    game.tell({ kind: 'points', points: 50 })
    return tell(game, 'brick', x, y + TS / 2)
  }
  // Other solid tiles, used crates among them, only sound.
  if (!'BGPL'.includes(c)) return tell(game, 'bonk')
  game.bumps.push({ tx, ty, t: 0 })
  knock(game, tx, ty)
  if (c === 'B') return tell(game, 'bonk')
  // As `U` the crate no longer matches the test above, so it gives its content once.
  setTile(world, tx, ty, 'U')
  tell(game, 'crate', x, y)
  if (c === 'L') spawnItem(game, 'gem', tx, ty)
  else if (c === 'P') spawnItem(game, hero.power ? 'bloom' : 'berry', tx, ty)
  else {
    spawnItem(game, 'coinpop', tx, ty)
    addCoin(game, x, y - TS / 2)
  }
}

/** Whatever stands on a bumped tile feels it. */
function knock(game: Game, tx: number, ty: number) {
  const top = ty * TS
  // Feet within 6 pixels of the tile's top count, and boxes that only touch its side don't.
  const onTop = (box: Box) => Math.abs(box.y + box.h - top) <= 6 && box.x < (tx + 1) * TS && box.x + box.w > tx * TS
  for (const entity of game.entities) {
    if (!entity.alive || !onTop(entity)) continue
    if (entity.kind === 'enemy' && entity.type !== 'K' && !entity.flip) {
      flipKill(game, entity, 1)
      award(game, 200, entity.x + entity.w / 2, entity.y)
    } else if (
      entity.kind === 'item' &&
      entity.emerge <= 0 &&
      (entity.type === 'berry' || (entity.type === 'gem' && !entity.still))
    ) {
      // Only what walks about hops; blooms, resting gems and items still coming out stay put.
      entity.vy = -380
    }
  }
  if (tileAt(game.world, tx, ty - 1) === 'o') takeCoin(game, tx, ty - 1)
}

function takeCoin(game: Game, tx: number, ty: number) {
  // Cleared at once, or the same coin would count again in the next step.
  setTile(game.world, tx, ty, '.')
  addCoin(game, (tx + 0.5) * TS, (ty + 0.5) * TS)
}

/** Coins, spikes and lava within the hero's box. */
export function touchTiles(game: Game) {
  const { hero, world } = game
  const feet = hero.y + hero.h
  const bottom = lastCol(feet)
  const right = lastCol(hero.x + hero.w)
  for (let ty = col(hero.y); ty <= bottom; ty++) {
    for (let tx = col(hero.x); tx <= right; tx++) {
      const c = tileAt(world, tx, ty)
      // How far the feet are below the tile's top. Spikes hurt only beyond 16 pixels and lava
      // beyond 8, so grazing the edge does nothing.
      const depth = feet - ty * TS
      if (c === 'o') takeCoin(game, tx, ty)
      else if (c === '^' && depth > 16) {
        hurt(game)
        // When the hit has ended play, the scan stops here and the hero isn't thrown up from the
        // spikes.
        if (game.state !== 'play') return
        hero.vy = -380
      } else if (c === 'x' && depth > 8) {
        tell(game, 'lava', hero.x + hero.w / 2, feet)
        setPower(world, hero, 0)
        return die(game)
      }
    }
  }
}
