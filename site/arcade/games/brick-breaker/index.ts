import type { Env, GameInstance } from '../../contract'
import { makeLadder } from '../../kit/levels/ladder'
import { makePicker } from '../../kit/levels/picker'
import { arrows } from '../../kit/play/steer'
import { makeRelay } from '../../kit/play/thumbs'
import { CARDS, drawGame, HP_COL, makeView } from './draw'
import { LEVELS } from './levels'
import { type Event, H, launch, loadLevel, multiplier, newGame, PU, PY, step, W } from './rules'

const GOLD = '#ffd34d'
const STREAKS: Record<number, string> = { 8: 'COMBO STREAK!', 15: 'MEGA COMBO!', 25: 'UNSTOPPABLE!' }
const LAUNCH_KEYS = new Set(['Space', 'ArrowUp', 'KeyW'])

function create(env: Env): GameInstance {
  const { fx, keys, rand, sfx } = env
  const game = newGame()
  const view = makeView(env)
  const ladder = makeLadder(env, LEVELS.length)
  const picker = makePicker(env, CARDS, ladder.open, 4, i => {
    loadLevel(game, i)
    sfx('score')
    ignoreUp = true
  })
  /** Where the paddle follows the pointer to; undefined while the keys have it. */
  let pointerX: number | undefined
  const relay = makeRelay(to => {
    if (to) pointerX = to.x
  }, true)
  /** The next release launches no ball: it may end the press that picked the wall. */
  let ignoreUp = false

  const status = () =>
    env.setStatus(`Level ${game.level + 1}/${LEVELS.length} · ${LEVELS[game.level].name} · Lives ${game.lives}`)
  const burst = (x: number, y: number, count: number, colors: string | string[], speed: number) =>
    fx.burst(x, y, colors, count, speed, { shape: 'square', size: 4 })
  const popup = (x: number, y: number, text: string, color = '#fff', size = 18) => fx.text(x, y, text, color, size)

  function tell(event: Event) {
    const { paddle } = game
    switch (event.kind) {
      case 'level':
        ladder.reach(game.level + 1)
        view.banner = 2
        return status()
      case 'launched':
        return sfx('jump')
      case 'wall':
      case 'dented':
        return sfx('blip')
      case 'paddle':
        view.squash = 1
        sfx('hit')
        return burst(event.at.x, event.at.y, 6, '#99ffff', 120)
      case 'steel':
        sfx('hit')
        return burst(event.at.x, event.at.y, 4, '#dfe6f5', 120)
      case 'broken':
        return smash(event)
      case 'saved':
        sfx('hit')
        fx.shake(4, 0.15)
        burst(event.at.x, event.at.y, 18, ['#ffe066', '#fff'], 240)
        return popup(event.at.x, event.at.y - 24, 'SAVED!', '#ffe066', 20)
      case 'caught': {
        const { col, label } = PU[event.type]
        sfx('win')
        popup(paddle.x, PY - 30, label, col, 22)
        burst(paddle.x, PY, 16, [col, '#fff'], 200)
        return status()
      }
      case 'lost':
        status()
        sfx('die')
        fx.shake(10, 0.4)
        fx.flash('#ff2040', 0.2)
        return burst(paddle.x, PY, 30, ['#3ee8ff', '#ff5bd1', '#fff'], 260)
      case 'cleared':
        env.addScore(event.bonus + event.livesBonus)
        popup(W / 2, H / 2 + 40, `Level bonus +${event.bonus}`, GOLD, 26)
        popup(W / 2, H / 2 + 74, `Lives bonus +${event.livesBonus}`, '#3ee8ff', 20)
        fx.shake(6, 0.3)
        fx.flash('#5dff8a', 0.15)
        for (const { x, y } of game.balls) burst(x, y, 24, ['#5dff8a', GOLD, '#3ee8ff'], 300)
        return sfx('win')
      case 'over':
        return env.gameOver(`Out of balls on level ${game.level + 1}`)
      case 'won':
        return env.win('Every wall smashed!')
    }
  }

  function smash({ brick, points, combo, fire }: Extract<Event, { kind: 'broken' }>) {
    const x = brick.x + brick.w / 2
    const y = brick.y + brick.h / 2
    const times = multiplier(combo)
    env.addScore(points)
    sfx('score')
    popup(x, y, `+${points}${combo > 1 ? ` x${times}` : ''}`, combo > 2 ? GOLD : '#fff', 16 + 2 * times)
    burst(x, y, 14, fire ? ['#ff7a1a', GOLD] : [brick.pu ? GOLD : HP_COL[brick.max][0], '#fff'], 220)
    if (brick.max >= 3) fx.shake(3, 0.12)
    if (!STREAKS[combo]) return
    popup(W / 2, H / 2 + 10, STREAKS[combo], GOLD, 30)
    fx.shake(5, 0.2)
  }

  const tellAll = () => {
    for (const event of game.events.splice(0)) tell(event)
  }

  tellAll()
  if (ladder.open() > 1) {
    game.state = 'select'
    view.banner = 0
  }

  return {
    update(dt) {
      view.advance(game, dt)
      const dir = arrows(keys).x
      if (dir) pointerX = undefined
      step(game, dt, { dir, x: pointerX }, rand)
      tellAll()
    },
    draw: ctx => drawGame(ctx, game, view, picker.selIdx, ladder.open),
    key(code, down, e) {
      if (game.state === 'select') picker.key(code, down, e)
      else if (down && !e.repeat && LAUNCH_KEYS.has(code)) launch(game, rand)
      tellAll()
    },
    pointer(type, x, y, e) {
      if (game.state === 'select') picker.pointer(type, x, y)
      else {
        relay.pointer(type, x, y, e)
        if (type === 'up' && !e.lost && !ignoreUp) launch(game, rand)
        if (type === 'up') ignoreUp = false
      }
      tellAll()
    },
    // The wall is cleared.
    decided: () => game.state === 'clear',
  }
}

Arcade.register({
  id: 'brick-breaker',
  title: 'Brick Breaker',
  category: 'Arcade',
  icon: '🧱',
  color: '#ff8a3d',
  description:
    'Smash through eight neon brick walls. Catch power-ups for a wide paddle, multi-ball, slow-mo and extra lives.',
  controls: 'Move the mouse / drag to steer the paddle, or ←→ / A D. Click, tap or Space to launch.',
  create,
})
