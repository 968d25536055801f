import type { Env, GameInstance } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows } from '../../kit/play/steer'
import { makeRelay, type Thumb } from '../../kit/play/thumbs'
import { drawGame } from './draw/frame'
import { advanceView, announce, makeView } from './draw/view'
import { type Event, ITEMS, moveTo, multiplier, newGame, step, useBomb } from './rules'
import { crewName, H, isBossWave, KINDS, W } from './waves'

/** Seconds between the two presses of a double tap. */
const DOUBLE_TAP = 0.3
/** The ship goes this much farther than the finger, which so hides less of the field. */
const DRAG = 1.3
const RED = '#ff4757'
const GOLD = '#feca57'
const BLUE = '#48dbfb'
const GREEN = '#2ed573'

function create(env: Env): GameInstance {
  const { fx, sfx, keys } = env
  const game = newGame(env)
  const best = makeBest(env, 'bestWave')
  const view = makeView(env, best.value)
  env.onArrival?.(() => {
    view.bestWave = best.value
  })
  const { me } = game
  /** Where finger and ship were when the drag began; another finger begins another drag. */
  let drag: { finger: Thumb; ship: Point } | undefined
  const relay = makeRelay(to => {
    if (to && to.id === drag?.finger.id) {
      moveTo(me, drag.ship.x + DRAG * (to.x - drag.finger.x), drag.ship.y + DRAG * (to.y - drag.finger.y))
    } else drag = to && { finger: to, ship: { x: me.x, y: me.y } }
  })
  let lastTap = -1

  function tell(event: Event) {
    switch (event.kind) {
      case 'wave':
        best.beat(game.wave)
        if (!isBossWave(game.wave)) return announce(view, `WAVE ${game.wave}`, crewName(game.wave), 1.6)
        announce(view, 'WARNING', 'Mothership approaching', 2.6)
        sfx('die')
        return fx.flash(RED, 0.2)
      case 'gunship fired':
        return sfx('blip')
      case 'volley':
        return sfx('shoot')
      case 'spark':
        return fx.burst(event.at.x, event.at.y, '#fff', 2, 140, { gravity: 0, life: 0.25, shape: 'spark' })
      case 'boss spark':
        return fx.burst(event.at.x, event.at.y, '#ffd5da', 2, 160, { gravity: 0, life: 0.3, shape: 'spark' })
      case 'kill':
        return showKill(event)
      case 'graze':
        fx.burst(event.at.x, event.at.y, '#fff', 3, 120, { gravity: 0, life: 0.3, size: 3, shape: 'spark' })
        if (game.grazes % 10 === 0) floatNear(env, me.x, me.y - 34, `GRAZE ×${game.grazes}`, '#dfe6e9', 15)
        return
      case 'caught': {
        const { x, y, kind } = event.item
        sfx('score')
        floatNear(env, x, y - 20, event.points ? `+${event.points}` : ITEMS[kind].label, '#55efc4', 20)
        return fx.burst(x, y, [ITEMS[kind].col, '#fff'], 14, 200, { gravity: 0 })
      }
      case 'extra life':
        sfx('win')
        return fx.text(W / 2, H / 2, 'EXTRA LIFE', GREEN, 32)
      case 'shielded':
        sfx('hit')
        fx.burst(me.x, me.y, BLUE, 24, 260, { gravity: 0, shape: 'spark' })
        return fx.flash(BLUE, 0.12)
      case 'hurt':
        sfx('die')
        fx.burst(me.x, me.y, ['#00d2d3', '#fff', '#ff9f43', RED], 50, 320, { gravity: 0 })
        fx.shake(12, 0.5)
        return fx.flash(RED, 0.25)
      case 'bomb':
        sfx('boom')
        fx.flash('#fff', 0.3)
        fx.shake(10, 0.4)
        for (const { x, y } of event.bullets) fx.burst(x, y, '#ff7675', 2, 120, { gravity: 0, life: 0.4 })
        return
      case 'cleared':
        if (event.perfect) fx.flash(GOLD, 0.08)
        return event.perfect
          ? fx.text(W / 2, H / 2 + 10, `PERFECT WAVE +${event.points}`, GOLD, 24)
          : fx.text(W / 2, H / 2 + 10, `WAVE CLEAR +${event.points}`, BLUE, 24)
      case 'enraged':
        fx.shake(8, 0.4)
        fx.flash(RED, 0.15)
        return announce(view, 'ENRAGED!', '', 1.2)
      case 'boss down': {
        const { x, y } = event.at
        sfx('win')
        for (let i = 0; i < 8; i++) {
          const colors = [GOLD, '#fff', '#ff9f43', '#fd79a8']
          fx.burst(x + env.rand(-80, 80), y + env.rand(-30, 30), colors, 22, 300, { gravity: 60, life: 1 })
        }
        fx.shake(18, 0.8)
        fx.flash('#fff', 0.3)
        floatNear(env, x, y, `+${event.points}`, '#fff', 30)
        if (event.noHit) fx.text(W / 2, H / 2 + 20, `NO-HIT BOSS +${event.noHit}`, GOLD, 24)
        return announce(view, 'BOSS DEFEATED', `+${event.points}`, 2)
      }
      case 'over':
        return env.gameOver(`Shot down on wave ${game.wave}`)
    }
  }

  function showKill({ enemy, points, chain }: Extract<Event, { kind: 'kill' }>) {
    const { type, x, y } = enemy
    const big = type === 'tank'
    sfx('boom')
    fx.burst(x, y, [KINDS[type].col, '#fff', '#ff9f43'], big ? 30 : 16, big ? 260 : 200, { gravity: 0 })
    if (big) fx.shake(4, 0.15)
    if (type === 'split') fx.shake(3, 0.1)
    floatNear(env, x, y - 14, `+${points}`, multiplier(chain) > 1 ? GOLD : '#fff', points < 1000 ? 16 : 30)
    if (chain % 5 === 0) view.chainPop = 1
  }

  function show() {
    env.setScore(game.score)
    env.setStatus(`Wave ${game.wave} · Lives ${game.lives} · Bombs ${game.bombs} · Power ${me.power}`)
    for (const event of game.events.splice(0)) tell(event)
  }
  show()

  return {
    update(dt) {
      const { x: dx, y: dy } = arrows(keys)
      inFrames(dt, part => step(game, part, { dx, dy }, env))
      advanceView(view, game, dt)
      show()
    },
    draw: ctx => drawGame(ctx, game, view),
    key(code, down, { repeat }) {
      if (down && !repeat && ['Space', 'KeyX', 'Enter'].includes(code)) useBomb(game, env)
    },
    pointer(type, x, y, e) {
      if (type === 'down') {
        if (game.t - lastTap < DOUBLE_TAP) useBomb(game, env)
        lastTap = game.t
      }
      relay.pointer(type, x, y, e)
    },
  }
}

Arcade.register({
  id: 'star-shooter',
  title: 'Star Shooter',
  category: 'Arcade',
  icon: '🚀',
  color: '#00d2d3',
  description:
    'Blast through waves of alien fighters, graze bullets for bonus points, grab power-ups like rapid fire, and take down a massive boss every fifth wave.',
  controls:
    'Arrows / WASD to fly (auto-fire). Space / X / action button: smart bomb. Mouse/touch: drag to fly, double-tap for a bomb.',
  width: W,
  height: H,
  touchPad: true,
  create,
})
