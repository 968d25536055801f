import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows } from '../../kit/play/steer'
import { makeThumbs } from '../../kit/play/thumbs'
import { makePainter } from './draw/frame'
import { COLORS, GLOW } from './draw/things'
import { advance, makeView } from './draw/view'
import { type Event, newGame, score, step } from './rules'
import type { PowerKind } from './world'

const WORDS: Record<PowerKind, string> = { jet: 'JETPACK!', shield: 'BUBBLE SHIELD', magnet: 'COIN MAGNET!' }
const GOLD = '#ffd36b'

function create(env: Env): GameInstance {
  const { fx, sfx, keys, W, H } = env
  const game = newGame(env)
  const best = makeBest(env, 'bestHeight')
  const view = makeView(env, Math.floor(best.value))
  env.onArrival?.(() => {
    view.record = Math.floor(best.value)
  })
  const draw = makePainter(env)
  /** The side that a thumb holds; it wins over the keys. */
  let side: -1 | 1 | undefined
  const thumbs = makeThumbs(to => {
    side = to && (to.x < W / 2 ? -1 : 1)
  })
  env.setStatus('Climb as high as you can!')

  function tell(event: Event) {
    const { frog, camY } = game
    const y = frog.y - camY
    const say = (text: string, color: string, size: number) => floatNear(env, frog.x, y - 50, text, color, size)
    switch (event.kind) {
      case 'bounce': {
        const { kind } = event.on
        view.squash = 1
        sfx(kind === 'spring' ? 'jump' : 'blip')
        return fx.burst(frog.x, y, COLORS[kind][0], kind === 'spring' ? 12 : 5, 120, { life: 0.35, size: 3, up: 30 })
      }
      case 'crumble': {
        const { on } = event
        if (on.kind === 'break') sfx('hit')
        return fx.burst(on.x + on.w / 2, on.y - camY, COLORS[on.kind], 12, 150, { shape: 'square' })
      }
      case 'combo':
        return say(`HOP COMBO x${event.hop}  +${event.points}`, '#fff', 16 + Math.min(10, event.hop / 2))
      case 'coin': {
        const { at, points } = event
        sfx('score')
        fx.burst(at.x, at.y - camY, [GOLD, '#fff3b8'], 8, 160, { gravity: 0, life: 0.35, size: 3, shape: 'spark' })
        return floatNear(env, at.x, at.y - camY - 12, `+${points}`, GOLD, 18)
      }
      case 'power': {
        const { kind } = event.power
        sfx('win')
        fx.burst(frog.x, y - 18, [GLOW[kind], '#fff'], 18, 220, { gravity: 0, life: 0.45 })
        return say(WORDS[kind], GLOW[kind], 24)
      }
      case 'jet-out':
        return fx.burst(frog.x - 16 * frog.face, y - 16, ['#8a95a8', '#c9d1dc'], 10, 140, { shape: 'square' })
      case 'stomp':
        sfx('boom')
        fx.shake(5, 0.15)
        fx.burst(frog.x, y, ['#a55eea', '#e5c8ff'], 18, 240)
        return say('STOMP +100', '#e5c8ff', 22)
      case 'shield':
        sfx('hit')
        fx.flash('#48dbfb', 0.15)
        return fx.burst(frog.x, y - 18, ['#48dbfb', '#fff'], 22, 260, { gravity: 100 })
      case 'milestone':
        view.banner = `${event.metres} m!  +250`
        view.bannerT = 2
        sfx('win')
        return fx.flash('#7dff8a', 0.12)
      case 'died':
        sfx('die')
        fx.shake(10, 0.4)
        fx.flash('#ff4757', 0.2)
        best.beat(game.best)
        return
      case 'over':
        return env.gameOver(game.end)
    }
  }

  return {
    update(dt) {
      inFrames(dt, frame => {
        for (const event of step(game, frame, side ?? arrows(keys).x, env)) tell(event)
      })
      advance(view, game, dt, env)
      if (game.falling) return
      if (view.record && !view.beaten && game.best > view.record) {
        view.beaten = true
        sfx('score')
        fx.text(W / 2, H / 2 - 80, 'NEW RECORD!', GOLD, 34)
      }
      if (score(game) !== env.getScore()) env.setScore(score(game))
      const on = [game.jet > 0 && 'JETPACK', game.shield && 'shield', game.magnet > 0 && 'magnet'].filter(Boolean)
      env.setStatus([`Height ${game.best}`, ...on].join('  •  '))
    },
    draw: () => draw(game, view),
    pointer: thumbs.pointer,
    decided: () => game.falling,
  }
}

Arcade.register({
  id: 'sky-hopper',
  title: 'Sky Hopper',
  category: 'Skill',
  icon: '🐸',
  color: '#7dff8a',
  description:
    'Bounce ever upward on floating platforms. Watch out for crumbly ones, ride the springs, chain hops for combos and grab jetpacks, shields and coin magnets!',
  controls: 'Left/Right or A/D to steer (screen wraps). Touch / mouse: hold on the left or right side.',
  touchPad: true,
  create,
})
