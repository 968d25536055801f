import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { inFrames } from '../../kit/play/pace'
import { arrows } from '../../kit/play/steer'
import { makeRelay } from '../../kit/play/thumbs'
import { drawGame, makeView } from './draw/frame'
import { type Event, fire, H, newGame, PU, step, W } from './rules'

/** Pixels that the ship keeps above a finger, to stay in sight. */
const ABOVE_FINGER = 40

function create(env: Env): GameInstance {
  const { fx, keys, sfx } = env
  const game = newGame(env)
  const { me } = game
  const relay = makeRelay(to => {
    if (to) me.aim = to
  }, true)
  const best = makeBest(env, 'bestWave')
  const view = makeView(env, best.value)
  env.onArrival?.(() => {
    view.bestWave = best.value
  })

  function showStatus() {
    const power = game.power ? ` · ${PU[game.power].label}` : ''
    env.setStatus(`Wave ${game.wave} · Lives ${game.lives}${power}`)
  }

  /** The points of something, where it was. */
  function popup(points: number, x: number, y: number, color: string) {
    fx.text(x, y, `+${points}`, color, points >= 300 ? 24 : 16)
  }

  function announce(banner: string, seconds: number) {
    view.banner = banner
    view.bannerT = seconds
  }

  function tell(event: Event) {
    switch (event.kind) {
      case 'wave':
        best.beat(game.wave)
        return announce(`WAVE ${game.wave}`, 1.6)
      case 'fired':
        return sfx('shoot')
      case 'segment':
        return showSegment(event)
      case 'shroom hit':
        return sfx('blip')
      case 'shroom gone': {
        const colors = event.gold ? ['#ffd32a', '#fff'] : ['#ff9ff3', '#fff']
        return fx.burst(event.at.x, event.at.y, colors, 8, 130, { size: 2.5, life: 0.4 })
      }
      case 'spider':
        sfx('score')
        popup(event.points, event.at.x, event.at.y - 16, '#eccc68')
        fx.burst(event.at.x, event.at.y, ['#ff9f43', '#eccc68', '#fff'], 26, 260)
        return fx.shake(5, 0.2)
      case 'flea hit':
        sfx('hit')
        return fx.burst(event.at.x, event.at.y, '#a29bfe', 6, 140, { size: 2.5, life: 0.3 })
      case 'flea':
        sfx('boom')
        popup(event.points, event.at.x, event.at.y - 14, '#a29bfe')
        return fx.burst(event.at.x, event.at.y, ['#a29bfe', '#fff'], 20, 230)
      case 'caught': {
        const { x, y } = event.at
        sfx('score')
        fx.text(x, y - 14, `${PU[event.type].label}!`, '#ffd32a', 22)
        return fx.burst(x, y, '#ffd32a', 18, 220, { gravity: 0 })
      }
      case 'weeded':
        return fx.burst(event.at.x, event.at.y, '#ff9ff3', 6, 150, { gravity: 0, life: 0.5 })
      case 'nova':
        sfx('boom')
        fx.flash('#ff9ff3', 0.2)
        fx.shake(6, 0.25)
        if (event.points) popup(event.points, me.x, me.y - 40, '#ff9ff3')
        return
      case 'life':
        sfx('win')
        return fx.text(W / 2, H / 2, '1-UP!', '#7bed9f', 36)
      case 'shielded':
        sfx('hit')
        fx.burst(me.x, me.y, '#48dbfb', 24, 240, { gravity: 0 })
        return fx.flash('#48dbfb', 0.12)
      case 'died':
        sfx('die')
        fx.burst(me.x, me.y, ['#7bed9f', '#fff', '#ffd32a'], 50, 320)
        fx.shake(12, 0.5)
        return fx.flash('#ff4757', 0.25)
      case 'restored':
        return popup(event.points, W / 2, H / 2 - 30, '#ff9ff3')
      case 'cleared':
        return showClear(event)
      case 'over':
        return env.gameOver(event.text)
    }
  }

  function showSegment({ at, head, points, times, streak }: Extract<Event, { kind: 'segment' }>) {
    sfx('hit')
    popup(points, at.x, Math.max(50, at.y - 12), head ? '#ff6b81' : times > 1 ? '#ffd32a' : '#7bed9f')
    fx.burst(at.x, at.y, head ? ['#ff4757', '#ff9f43'] : ['#7bed9f', '#2ed573'], 12, 200)
    if (streak > 1)
      fx.text(env.clamp(at.x, 80, W - 80), Math.max(74, at.y - 32), `HEADHUNTER x${streak}`, '#ff6b81', 16)
    if (head) fx.shake(3, 0.12)
  }

  function showClear({ points, speed }: Extract<Event, { kind: 'cleared' }>) {
    sfx('win')
    // Above the banner, which it would cover.
    popup(points, W / 2, H / 2 - 96, '#ffd32a')
    if (speed) {
      popup(speed, W / 2, H / 2, '#7bed9f')
      fx.text(W / 2, H / 2 + 24, 'SPEED BONUS', '#7bed9f', 18)
    }
    fx.burst(W / 2, H / 2 - 40, ['#ffd32a', '#7bed9f', '#e056fd'], 40, 340, { gravity: 120, shape: 'spark' })
    fx.flash('#ffd32a', 0.15)
    fx.shake(5, 0.25)
    announce('WAVE CLEAR!', 1.2)
  }

  function show() {
    if (game.score !== env.getScore()) env.setScore(game.score)
    for (const event of game.events.splice(0)) tell(event)
    showStatus()
  }
  show()

  return {
    update(dt) {
      view.hint -= dt
      view.bannerT -= dt
      const hands = { ...arrows(keys), fire: keys.Space || !!relay.at() }
      inFrames(dt, part => step(game, part, hands, env))
      show()
    },
    draw: ctx => drawGame(ctx, game, view),
    key(code, down) {
      // A tap shorter than a frame fires too.
      if (down && code === 'Space') fire(game)
    },
    pointer(type, x, y, e) {
      relay.pointer(type, x, e.pointerType === 'touch' ? y - ABOVE_FINGER : y, e)
      if (type === 'down') fire(game)
    },
    decided: () => !game.lives,
  }
}

Arcade.register({
  id: 'bug-blaster',
  title: 'Bug Blaster',
  category: 'Arcade',
  icon: '🐛',
  color: '#e056fd',
  description: 'A segmented bug winds down through the mushroom patch. Blast it apart before it reaches your garden.',
  controls: 'Arrows / WASD to move, Space to fire. Mouse/touch: move pointer to steer, hold to fire.',
  touchPad: true,
  create,
})
