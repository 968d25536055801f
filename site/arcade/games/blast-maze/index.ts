import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows, type Dir, DOWN, LEFT, mainAxis, RIGHT, UP } from '../../kit/play/steer'
import { advanceView, blacken, drawGame, makeView, startLevel } from './draw/frame'
import { px, py } from './draw/ground'
import { type Event, type ItemKind, newGame, place, step } from './rules'

/** Pixels from the player within which a press drops a bomb, and beyond which a held pointer leads him. */
const TAP = 26
const LEAD = 14

const GREEN = '#7dff9b'
const GOLD = '#ffd84f'
const WOOD = ['#dc9448', '#9b5a28', '#f0b46a']
const FIRE = ['#ffdd55', '#ff9420', '#f2401b']
const GAINS: Record<ItemKind, string> = { bomb: '+1 Bomb', range: 'Range up', speed: 'Speed up' }

function create(env: Env): GameInstance {
  const { fx, sfx, keys, pointer, W, H } = env
  const game = newGame(env)
  const best = makeBest(env, 'bestLevel')
  const view = makeView(env, best)
  const { player } = game
  /** Does the held pointer lead the player? */
  let leading = false

  function tell(event: Event) {
    switch (event.kind) {
      case 'level':
        startLevel(view, game)
        return env.setStatus(`Level ${game.level} — defeat ${event.blobs} blobs, then find the exit`)
      case 'dropped':
        view.hintT = Math.min(view.hintT, 1)
        return sfx('blip')
      case 'exploded': {
        const { c, r } = event.flame
        sfx('boom')
        fx.shake(7, 0.25)
        blacken(view, event.flame)
        return fx.burst(px(c), py(r), FIRE, 12, 260, { gravity: 0, life: 0.4, shape: 'spark' })
      }
      case 'crate':
        return fx.burst(px(event.at.c), py(event.at.r), WOOD, 12, 190, { size: 5, shape: 'square', life: 0.6, up: 70 })
      case 'found exit':
        return fx.text(px(event.at.c), py(event.at.r), 'EXIT!', GREEN, 20)
      case 'burnt':
        return fx.burst(px(event.at.c), py(event.at.r), ['#555', '#888', GOLD], 10, 90, { gravity: -60 })
      case 'item': {
        const { c, r, k } = event.item
        sfx('score')
        fx.burst(px(c), py(r), [GOLD, '#fff'], 14, 170, { gravity: 0, life: 0.5, shape: 'spark' })
        return floatNear(env, px(c), py(r) - 14, GAINS[k], GOLD, 18, 70)
      }
      case 'kill': {
        const { x, y, chaser } = event.blob
        sfx('hit')
        fx.burst(px(x), py(y), chaser ? ['#ff6db0', '#ffc0e0'] : ['#7fdc4e', '#d7ff9d'], 22, 210, { size: 5 })
        return floatNear(env, px(x), py(y) - 10, `+${event.points}`, GOLD, 20, 70)
      }
      case 'opened':
        sfx('win')
        return fx.text(W / 2, H / 2, 'All blobs gone — find the exit!', GREEN, 24)
      case 'cleared':
        best.beat(game.level + 1)
        sfx('win')
        fx.flash('#5dff8a', 0.15)
        fx.burst(px(player.x), py(player.y), [GREEN, GOLD, '#fff'], 36, 260, { up: 80 })
        return fx.text(W / 2, H / 2, `Level clear! +${event.points}`, GREEN, 32)
      case 'died':
        sfx('die')
        fx.shake(10, 0.4)
        fx.flash('#ff4040', 0.2)
        return fx.burst(px(player.x), py(player.y), ['#ff6a48', GOLD, '#ffe0bd'], 30, 240)
      case 'over':
        return env.gameOver(event.text)
    }
  }

  function show() {
    if (game.score !== env.getScore()) env.setScore(game.score)
    for (const event of game.events.splice(0)) tell(event)
  }
  show()

  function wanted(): Dir | undefined {
    const { x: dx, y: dy } = arrows(keys)
    if (dx) return dx > 0 ? RIGHT : LEFT
    if (dy) return dy > 0 ? DOWN : UP
    const x = pointer.x - px(player.x)
    const y = pointer.y - py(player.y)
    return leading && Math.hypot(x, y) > LEAD ? mainAxis(x, y) : undefined
  }

  return {
    update(dt) {
      advanceView(view, game, dt)
      inFrames(dt, part => {
        const dir = wanted()
        if (dir) view.hintT = Math.min(view.hintT, 2.5)
        step(game, part, dir, env)
      })
      show()
    },
    draw: ctx => drawGame(ctx, game, view),
    key(code, down) {
      // Held, the key goes on dropping: a walking player lays a row.
      if (down && ['Space', 'KeyX', 'Enter'].includes(code)) place(game)
    },
    pointer(type, x, y, { second }) {
      // While one finger leads the player, a tap of another drops a bomb wherever it lands.
      if (second) {
        if (type === 'down') place(game)
      } else if (type === 'up') leading = false
      else if (type === 'move') leading ||= pointer.down
      else {
        leading = Math.hypot(x - px(player.x), y - py(player.y)) >= TAP
        if (!leading) place(game)
      }
    },
    decided: () => game.deadT > 0 && game.lives === 1,
  }
}

Arcade.register({
  id: 'blast-maze',
  title: 'Blast Maze',
  category: 'Arcade',
  icon: '💣',
  color: '#ff5d3d',
  description:
    'Drop timed bombs to blast through crates, grab power-ups and wipe out the roaming blobs. Clear the maze and find the hidden exit hatch.',
  controls:
    'Arrows/WASD move, Space drops a bomb. Mouse/touch: hold toward a direction to walk, tap yourself to drop a bomb.',
  width: 680,
  height: 580,
  touchPad: true,
  create,
})
