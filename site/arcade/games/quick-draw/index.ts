import type { Env, GameInstance, SoundName } from '../../contract'
import { now, type Queue, runQueue } from '../../kit/basics/time'
import { makeBest } from '../../kit/levels/records'
import { drawGame } from './draw/frame'
import { decided, type Event, FOES, newGame, press, step } from './rules'

const GUN_KEYS = ['Space', 'Enter', 'KeyZ', 'KeyX']
const DECOY_SOUNDS = { word: 'blip', bird: 'jump', tumble: 'hit' } as const
const HELP_TIME = 6
/** How far from the edge a text rises beside the result. */
const BESIDE = 90

function create(env: Env): GameInstance {
  const { fx, sfx, W } = env
  const best = makeBest(env, 'bestMs', 'lowest')
  const furthest = makeBest(env, 'furthest')
  const game = newGame(env)
  /** Sounds that follow a shot. */
  const echoes: Queue = []
  /** A gun key is down: the next shot needs a release. */
  let pressedLatch = false
  let t = 0
  /** The last frame's time in milliseconds, and whether it was played or only shown. */
  let frameAt = now()
  let played = false

  function tell(event: Event) {
    switch (event.kind) {
      case 'duel':
        return showStatus()
      case 'ready':
        return sfx('blip')
      case 'decoy':
        return sfx(DECOY_SOUNDS[event.decoy.kind])
      case 'signal':
        sfx('boom')
        return fx.flash('#ff3b2f', 0.1)
      case 'false start':
        sfx('hit')
        fx.shake(5, 0.2)
        fx.flash('#ff8800', 0.12)
        fx.text(BESIDE, 260, 'Too early!', '#ff9f43', 26)
        return follow(0.15, 'die')
      case 'shot':
        sfx('shoot')
        fx.flash('#ff2020', 0.18)
        fx.shake(10, 0.3)
        fx.burst(200, 320, ['#ff4d4d', '#ffffff'], 18)
        return follow(0.15, 'die')
      case 'won':
        return tellWin(event)
      case 'advanced':
        return furthest.beat(Math.min(FOES.length, game.idx + 1))
      case 'champion':
        env.addScore(300 * game.lives)
        return env.win(`Fastest gun in the West! Best ${best.value} ms`)
      case 'dead':
        return env.gameOver(`Out of lives at duel ${game.idx + 1}. Best ${best.value || '—'} ms`)
    }
  }

  const follow = (t: number, name: SoundName) => void echoes.push({ t, fn: () => sfx(name) })

  function tellWin({ ms, points, record }: Extract<Event, { kind: 'won' }>) {
    env.addScore(points)
    sfx('shoot')
    follow(0.12, 'score')
    fx.burst(600, 320, ['#ff4d4d', '#ffffff', '#f0c39a'], 18)
    fx.burst(258, 318, ['#fff3b0', '#ff9f43'], 12, 160, { gravity: 0, shape: 'spark' })
    fx.text(W - BESIDE, 240, `+${points}`, '#ffd54a', 28)
    fx.shake(6, 0.2)
    if (!record) return
    best.beat(ms)
    fx.text(W / 2, 130, `New best: ${ms} ms`, '#7dffb0', 26)
  }

  function showStatus() {
    env.setStatus(`Duel ${game.idx + 1}/${FOES.length} vs ${FOES[game.idx].name} — lives ${game.lives}`)
  }

  const shoot = () => press(game, now(), best.value).forEach(tell)
  showStatus()

  return {
    update(dt) {
      t += dt
      runQueue(echoes, dt)
      played = true
      step(game, dt, now(), env).forEach(tell)
    },
    draw(ctx) {
      const at = now()
      // During a pause frames are drawn but not played: that time is no part of the player's reaction.
      if (!played) game.drawAt += at - frameAt
      frameAt = at
      played = false
      drawGame(ctx, env, game, t, HELP_TIME - t, best.value)
    },
    key(code, down, { repeat }) {
      if (!GUN_KEYS.includes(code)) return
      const fresh = down && !repeat && !pressedLatch
      pressedLatch = down
      if (fresh) shoot()
    },
    pointer(type) {
      if (type === 'down') shoot()
    },
    decided: () => decided(game),
  }
}

Arcade.register({
  id: 'quick-draw',
  title: 'Quick Draw',
  category: 'Skill',
  icon: '🤠',
  color: '#e67e22',
  description:
    'High-noon reaction duels. Wait for the DRAW! signal, then fire faster than ten ever-quicker outlaws. Jump the gun and you lose the round.',
  controls: 'Space / Enter / click / tap to draw. Only on the red DRAW! signal.',
  touchPad: true,
  create,
})
