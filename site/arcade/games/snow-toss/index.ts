import type { Env, GameInstance } from '../../contract'
import { makeLadder } from '../../kit/levels/ladder'
import { makePicker } from '../../kit/levels/picker'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import { advanceView, drawGame, inDuck, makeView, WAVES } from './draw/frame'
import { aimAt, begin, charge, dropCharge, type Event, MAXW, newGame, playerThrow, step } from './rules'

const SNOW = ['#ffffff', '#dff1ff']

function create(env: Env): GameInstance {
  const { fx, sfx, keys, W } = env
  const game = newGame()
  const view = makeView(env)
  const ladder = makeLadder(env, MAXW, { passStops: true })
  const touches = makeTouches<'charge' | 'duck'>()
  /** Space holds the charge. */
  let spaceDown = false

  const start = (i: number) => {
    env.setScore(0)
    tell(begin(game, i + 1, env))
  }
  const picker = makePicker(env, WAVES, ladder.open, 4, start, () => sfx('hit'))

  function tell(events: Event[]) {
    for (const event of events) tellOne(event)
  }

  function tellOne(event: Event) {
    switch (event.kind) {
      case 'wave':
        return env.setStatus(`Wave ${game.wave} — hit ${game.need} throwers`)
      case 'enemy threw':
        return sfx('shoot')
      case 'threw':
        view.hintT = Math.min(view.hintT, 2)
        return sfx('jump')
      case 'splat': {
        const { at, big } = event
        return fx.burst(at.x, at.y, SNOW, big ? 18 : 9, big ? 190 : 120, { size: big ? 4 : 3, up: 40 })
      }
      case 'mound':
        return sfx('blip')
      case 'wall':
        sfx('blip')
        return fx.shake(3, 0.1)
      case 'hurt':
        sfx('hit')
        fx.shake(9, 0.3)
        fx.flash('#ffffff', 0.25)
        return fx.text(100, 340, '-1 ❤', '#ff5a5a', 22)
      case 'cocoa': {
        const { x, y } = event.at
        sfx('win')
        fx.burst(x, y, ['#8a5a3a', '#ffffff', '#ff7a8a'], 20)
        return floatNear(env, x, y - 30, 'Cocoa! +1 ❤', '#ffb3c0', 22)
      }
      case 'ouch':
        sfx('hit')
        fx.burst(event.at.x, event.at.y, SNOW, 10, 150)
        return fx.text(event.enemy.x, 340, 'Ouch!', '#ffffff', 18)
      case 'down': {
        const { at, enemy, head, points } = event
        env.addScore(points)
        sfx('score')
        fx.burst(at.x, at.y, SNOW, 22, 240)
        if (head) return floatNear(env, enemy.x, 340, `BONK! +${points}`, '#ffd84a', 26)
        return floatNear(env, enemy.x, 340, `+${points}`, '#ffffff', 22)
      }
      case 'cleared':
        env.addScore(event.bonus)
        sfx('win')
        fx.flash('#bfe6ff', 0.25)
        fx.text(W / 2, 260, `Wave clear! +${event.bonus}`, '#8dffb0', 30)
        if (event.wave < MAXW) ladder.reach(event.wave + 1)
        return
      case 'won':
        env.addScore(100 * game.hp)
        return env.win('You won the great snowball war!')
      case 'lost':
        return env.gameOver(`Snowed under on wave ${game.wave}!`)
    }
  }

  function hands() {
    return { turn: arrows(keys).x, duck: keys.ArrowDown || keys.KeyS || touches.holds('duck') }
  }

  return {
    update(dt) {
      advanceView(view, env, game, dt)
      inFrames(dt, part => tell(step(game, part, hands(), env)))
    },

    draw: ctx => drawGame(ctx, env, game, view, { sel: picker.selIdx, open: ladder.open }),

    key(code, down, e) {
      if (game.mode === 'select') return picker.key(code, down, e)
      if (code !== 'Space' || game.mode !== 'play' || e.repeat) return
      if (down) charge(game)
      else if (e.lost) dropCharge(game)
      else if (spaceDown) tell(playerThrow(game))
      spaceDown = down
    },

    pointer(type, x, y, { pointerId: id = 0, lost }) {
      if (game.mode === 'select') return picker.pointer(type, x, y)
      if (game.mode !== 'play') return
      if (type === 'up') {
        const throws = touches.release(id, lost) === 'charge'
        if (spaceDown || touches.holds('charge')) return
        return throws ? tell(playerThrow(game)) : lost && dropCharge(game)
      }
      if (touches.of(id) !== 'duck' && !inDuck(x, y)) aimAt(game, x, y)
      if (type !== 'down') return
      touches.press(id, inDuck(x, y) ? 'duck' : 'charge')
      if (!inDuck(x, y)) charge(game)
    },
  }
}

Arcade.register({
  id: 'snow-toss',
  title: 'Snow Toss',
  category: 'Skill',
  icon: '☃️',
  color: '#74b9ff',
  description:
    'A backyard snowball war! Lob arcing snowballs at kids and snowmen popping up behind the far forts, and duck behind your wall when they throw back.',
  controls:
    'Mouse/touch: hold to power up, aim at the pointer, release to throw; hold the DUCK button to hide. Keys: ←/→ aim, hold Space to power, hold ↓ to duck.',
  touchPad: true,
  create,
})
