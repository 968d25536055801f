import type { Env, GameInstance } from '../../contract'
import { CARD_TIME, makeBestRound } from '../../kit/levels/rounds'
import { makeDrag } from '../../kit/play/drag'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows } from '../../kit/play/steer'
import { advance, draw, makeView } from './draw/frame'
import { type Basket, type Event, flick, keyVel, newGame, ROUND_TIME, shoot, step, turnAim } from './rules'

const GOLD = '#ffe14d'
const ORANGE = '#ff9d3d'
const GREEN = '#5dff8a'

function create(env: Env): GameInstance {
  const { fx, keys, sfx } = env
  const game = newGame(env)
  const view = makeView()
  const best = makeBestRound(env)
  const drag = makeDrag()
  /** The player aimed with the keys last, not with the pointer. */
  let keyed = false

  const announce = () => env.setStatus(`Round ${game.round} — score ${game.goal} in ${ROUND_TIME} seconds`)
  announce()

  function tell(event: Event) {
    switch (event.kind) {
      case 'round':
        view.card = CARD_TIME
        best.reach(game.round)
        return announce()
      case 'shot':
        view.hint = Math.min(view.hint, 1)
        return sfx('jump')
      case 'rim':
        view.rattle = 1
        fx.burst(event.at.x, event.at.y, ['#ffb066', '#fff'], 5, 110, { shape: 'spark', life: 0.3 })
        return sfx('hit')
      case 'board':
        view.rattle = 1
        return sfx('blip')
      case 'bounce':
        fx.burst(event.at.x, event.at.y, '#e8c08a', 4, 70, { life: 0.3, size: 3 })
        return sfx('blip')
      case 'basket':
        return celebrate(event)
      case 'missed':
        if (event.streak >= 3) fx.text(400, 160, 'Streak broken', '#ff5b5b')
        return
      case 'buzzer':
        sfx(event.bonus ? 'win' : 'die')
        if (!event.bonus) return
        env.addScore(event.bonus)
        view.cheer = 1
        fx.text(400, 340, `Round bonus +${event.bonus}`, GREEN, 26)
        for (const x of [180, 620]) fx.burst(x, 130, [GOLD, ORANGE, GREEN, '#fff'], 34, 300, { shape: 'square' })
        return
      case 'over':
        return env.gameOver(event.text)
    }
  }

  function celebrate({ points, times, long, swish }: Basket) {
    const { x, y } = game.hoop
    const hot = times > 1
    env.addScore(points)
    sfx(hot ? 'win' : 'score')
    view.cheer = Math.max(view.cheer, hot ? 1 : 0.6)
    view.stir = 1
    const words = `${swish ? 'SWISH! ' : ''}${long ? 'LONG ' : ''}+${points}${hot ? ` 🔥x${times}` : ''}`
    floatNear(env, x, y - 60, words, hot ? ORANGE : GOLD, hot ? 28 : 24)
    const colors = hot ? [ORANGE, GOLD, '#fff'] : [GOLD, '#fff']
    fx.burst(x, y + 30, colors, 18, 200, { gravity: 300, shape: 'spark' })
    if (game.streak >= 3) fx.shake(4, 0.15)
  }

  const tellAll = (events: Event[]) => {
    for (const event of events) tell(event)
  }

  return {
    update(dt) {
      const { x, y } = arrows(keys)
      turnAim(game, x, -y, dt)
      inFrames(dt, part => tellAll(step(game, part, env)))
      advance(view, game, dt)
    },
    draw: () => draw(env, game, view, drag.now(), keyed, best.label),
    key(code, down) {
      if (!down) return
      if (code === 'Space' || code.includes('Arrow')) keyed = true
      if (code === 'Space') tellAll(shoot(game, keyVel(game)))
    },
    pointer(type, x, y, { pointerId = 0, lost }) {
      if (type === 'down') {
        keyed = false
        drag.press(x, y, pointerId)
      } else if (type === 'move') drag.move(x, y, pointerId)
      else {
        const done = drag.release(x, y, pointerId, lost)
        if (done) tellAll(flick(game, done))
      }
    },
    decided: () => game.pause > 0,
  }
}

Arcade.register({
  id: 'hoop-shot',
  title: 'Hoop Shot',
  category: 'Sports',
  icon: '🏀',
  color: '#ff8c1a',
  description:
    'Flick basketballs through the hoop before the 60-second buzzer. Chain baskets for streak bonuses, sink long shots and swishes — and watch out, later rounds the hoop starts moving.',
  controls:
    'Drag from the ball and release to shoot (flick toward the hoop). Keyboard: Left/Right aim, Up/Down power, Space shoots.',
  create,
})
