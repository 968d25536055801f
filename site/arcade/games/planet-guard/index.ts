import type { Env, GameInstance } from '../../contract'
import { inside, type Point } from '../../kit/basics/geometry'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows, dirOf } from '../../kit/play/steer'
import { makeRelay } from '../../kit/play/thumbs'
import { drawGame } from './draw/frame'
import { BOMB_AREA } from './draw/hud'
import { advanceView, makeView } from './draw/view'
import { TOP, wdx } from './planet'
import { type Event, type Game, type Hands, newGame, onScreen, smartBomb, step } from './rules'

const BOMB_KEYS = ['KeyX', 'ShiftLeft', 'ShiftRight', 'KeyB']
const GREEN = '#7dffb0'
const GOLD = '#ffd84f'

function create(env: Env): GameInstance {
  const { fx, sfx, W, H } = env
  const game = newGame(env)
  const best = makeBest(env, 'bestWave')
  const view = makeView(env, game, best)
  const relay = makeRelay()

  /** A text that floats up from a place in the world. */
  const say = (x: number, y: number, words: string, color: string, size: number) =>
    floatNear(env, wdx(x, game.camX), y, words, color, size, TOP + 24)

  function tell(event: Event) {
    const { ship } = game
    switch (event.kind) {
      case 'wave':
        if (game.wave > 1) best.beat(game.wave)
        return env.setStatus(`Wave ${game.wave} — ${game.toSpawn} abductors incoming`)
      case 'restored':
        return fx.text(W / 2, H / 2 + 40, 'Colonists restored!', GREEN, 22)
      case 'fired':
        return sfx('shoot')
      case 'grabbed':
        return sfx('hit')
      case 'bomb':
        sfx('boom')
        fx.flash('#ffffff', 0.3)
        return fx.shake(12, 0.4)
      case 'crashed':
        sfx('die')
        fx.shake(14, 0.5)
        fx.flash('#ff3030', 0.25)
        return fx.burst(wdx(ship.x, game.camX), ship.y, ['#fff', GOLD, '#ff6b3d', '#7a6bff'], 40, 300, { gravity: 40 })
      case 'kill': {
        const { x, y, k } = event.enemy
        const colors = k === 'mutant' ? ['#ff5ad1', '#fff', GOLD] : ['#7affb0', '#fff', '#7a6bff']
        sfx('boom')
        fx.burst(wdx(x, game.camX), y, colors, 24, 240, { size: 4, gravity: 60, shape: 'square' })
        env.addScore(event.points)
        return say(x, y - 18, `+${event.points}`, '#fff', 18)
      }
      case 'caught':
        sfx('score')
        env.addScore(event.points)
        return say(event.at.x, event.at.y - 20, 'Caught!', GREEN, 20)
      case 'saved':
        sfx('win')
        env.addScore(event.points)
        return say(event.at.x, event.at.y - 30, `Saved! +${event.points}`, GREEN, 22)
      case 'landed':
        env.addScore(event.points)
        if (onScreen(game, event.at.x)) say(event.at.x, event.at.y - 30, `Safe landing +${event.points}`, GREEN, 16)
        return
      case 'taken':
        sfx('die')
        if (onScreen(game, event.at.x)) say(event.at.x, event.at.y + 30, 'Colonist lost!', '#ff6b6b', 20)
        return
      case 'perished':
        sfx('hit')
        return fx.burst(wdx(event.at.x, game.camX), event.at.y, [GOLD, '#fff'], 10, 100)
      case 'cleared':
        sfx('win')
        env.addScore(event.points)
        fx.flash('#7a6bff', 0.2)
        // Below the next wave's banner, which shows at once.
        return fx.text(W / 2, H / 2 + 90, `Wave ${event.wave} clear! +${event.points}`, GOLD, 30)
      case 'over':
        return env.gameOver(event.text)
    }
  }

  const show = () => {
    for (const event of game.events.splice(0)) tell(event)
  }
  show()

  return {
    update(dt) {
      const hands = ask(env, game, relay.at())
      inFrames(dt, part => step(game, part, hands, env))
      advanceView(view, game, dt)
      show()
    },
    draw: ctx => drawGame(ctx, game, view),
    key(code, down, { repeat }) {
      if (!down || repeat) return
      if (BOMB_KEYS.includes(code)) smartBomb(game)
      else if (code === 'Space' || dirOf(code)) view.hintT = Math.min(view.hintT, 2)
    },
    pointer(type, x, y, e) {
      relay.pointer(type, x, y, e)
      if (type !== 'down') return
      view.hintT = Math.min(view.hintT, 2)
      if (inside(BOMB_AREA, x, y)) smartBomb(game)
    },
    decided: () => game.dying > 0 && game.lives === 1,
  }
}

/** What keys and pointer ask of the ship: a held pointer below the radar leads it, firing. */
function ask({ keys, clamp }: Env, { ship, camX }: Game, pointer: Point | undefined): Hands {
  const face = keys.ArrowLeft || keys.KeyA ? -1 : keys.ArrowRight || keys.KeyD ? 1 : undefined
  const hands: Hands = { face, thrust: face ? 1 : 0, climb: arrows(keys).y, fire: !!keys.Space }
  if (!pointer || pointer.y <= TOP) return hands
  hands.climb = clamp((pointer.y - ship.y) / 40, -1, 1)
  hands.fire = true
  const dx = pointer.x - wdx(ship.x, camX)
  if (Math.abs(dx) > 40) {
    hands.face = dx > 0 ? 1 : -1
    hands.thrust = Math.min(1, Math.abs(dx) / 200)
  }
  return hands
}

Arcade.register({
  id: 'planet-guard',
  title: 'Planet Guard',
  category: 'Arcade',
  icon: '🛸',
  color: '#7a6bff',
  description:
    'Patrol a wrap-around alien world and protect the colonists from abductor saucers. Use the radar, catch falling colonists and save the colony wave after wave.',
  controls:
    'Left/Right fly & turn, Up/Down climb/dive, Space fires, X / Shift smart bomb. Mouse/touch: hold to steer toward the pointer and auto-fire; tap the bomb icon for a smart bomb.',
  touchPad: true,
  create,
})
