import type { Env, GameInstance } from '../../contract'
import { makeLadder } from '../../kit/levels/ladder'
import { makePicker } from '../../kit/levels/picker'
import { makeScreens } from '../../kit/menu/screens'
import { inFrames } from '../../kit/play/pace'
import { arrows, dirOf } from '../../kit/play/steer'
import { advance, CARDS, drawGame, drawSelect, makeView, showBanner } from './draw/frame'
import { MAXL } from './river'
import { charge, type Event, type Game, isAcross, jump, newGame, relax, step } from './rules'

/** Nearer to the frog the pointer gives no direction. */
const TOO_NEAR = 8

function create(env: Env): GameInstance {
  const { fx, keys, sfx, W, H } = env
  const ladder = makeLadder(env, MAXL, { passStops: true })
  const screens = makeScreens<'select' | 'play'>(env, 'select')
  const view = makeView(env)
  const picker = makePicker(env, CARDS, ladder.open, 5, start, () => sfx('hit'))
  let game: Game | undefined
  /** The finger or mouse that charges the hop. */
  let finger: number | undefined

  function start(i: number) {
    screens.go('play')
    game = newGame(i + 1, env)
    env.setScore(0)
    tellAll(game)
  }

  function tellAll(game: Game) {
    for (const event of game.events.splice(0)) tell(event, game)
  }

  function ripple(x: number, y: number, r: number, life: number) {
    view.ripples.push({ x, y, r, life })
  }

  function tell(event: Event, game: Game) {
    const { level, lives, frog } = game
    const { x, y } = frog
    const status = () => env.setStatus(`Level ${level} — lives ${lives}`)
    switch (event.kind) {
      case 'river':
        showBanner(view)
        return status()
      case 'again':
        return status()
      case 'jump':
        view.hintT = Math.min(view.hintT, 2)
        return sfx('jump')
      case 'bank':
        view.squash = 1
        return sfx('blip')
      case 'landed':
        view.squash = 1
        ripple(x, y, 6, 0.8)
        if (event.points) env.addScore(event.points)
        return sfx('hit')
      case 'fly':
        env.addScore(event.points)
        sfx('score')
        fx.text(x, y - 20, `Fly! +${event.points}`, '#ffd84f', 20)
        return fx.burst(x, y, '#ffd84f', 10, 120, { gravity: 0 })
      case 'sank':
        return ripple(event.at.x, event.at.y, 10, 0.6)
      case 'died':
        sfx('die')
        fx.shake(6, 0.3)
        fx.burst(x, y, ['#bfe9ff', '#fff', '#3a9be0'], 26, 200, { gravity: 300, up: 120 })
        ripple(x, y, 6, 0.8)
        return ripple(x, y, 4, 1)
      case 'across':
        env.addScore(event.bonus)
        // `level` is already the number of the next river.
        ladder.reach(level)
        sfx('win')
        fx.flash('#7dffb0', 0.2)
        fx.burst(event.at.x, event.at.y, ['#7dffb0', '#ffd84f', '#ff9fd0'], 30, 260)
        return fx.text(W / 2, H / 2, `Across! +${event.bonus}`, '#7dffb0', 32)
      case 'over':
        return env.gameOver(`${game.why} Reached level ${level}`)
      case 'won':
        return env.win(`You crossed all ${MAXL} rivers!`)
    }
  }

  function aimAt(game: Game, x: number, y: number) {
    const { frog } = game
    if (Math.hypot(x - frog.x, y - frog.y) > TOO_NEAR) frog.ang = Math.atan2(y - frog.y, x - frog.x)
  }

  return {
    update(dt) {
      advance(view, dt, !!game)
      if (!game) return
      const now = game
      const turn = arrows(keys).x
      inFrames(dt, part => step(now, part, turn, env))
      tellAll(now)
    },

    draw(ctx) {
      if (game) drawGame(ctx, game, view)
      else drawSelect(ctx, view, picker.selIdx, ladder.open())
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e)) return
      if (!game) return picker.key(code, down, e)
      const ahead = dirOf(code)?.y
      if (down && ahead) game.frog.ang = (ahead * Math.PI) / 2
      if (code !== 'Space' || e.repeat) return
      if (down) charge(game)
      else if (!e.lost) jump(game)
      else if (finger === undefined) relax(game)
      tellAll(game)
    },

    pointer(type, x, y, { pointerId: id = 0, lost }) {
      if (!game) return picker.pointer(type, x, y)
      // While one finger charges, another changes nothing.
      if (type === 'down' && (finger === undefined || !game.charging)) {
        finger = id
        charge(game)
      }
      if (type !== 'up') {
        if (game.charging && (finger ?? id) === id) aimAt(game, x, y)
        return
      }
      if (finger !== id) return
      finger = undefined
      if (!keys.Space) lost ? relax(game) : jump(game)
      tellAll(game)
    },
    decided: () => !!game && (isAcross(game) || (game.lives === 1 && game.dying > 0)),
  }
}

Arcade.register({
  id: 'lily-hop',
  title: 'Lily Hop',
  category: 'Skill',
  icon: '🐸',
  color: '#27ae60',
  description:
    'Charge your leaps and hop a frog across a river of drifting lily pads and logs. Watch out for pads that sink!',
  controls:
    'Hold mouse/touch to charge, aim at the pointer, release to jump. Keys: ←/→ aim, ↑ straight ahead, hold Space to charge.',
  touchPad: true,
  create,
})
