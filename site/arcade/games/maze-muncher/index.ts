import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { dirOf, mainAxis } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import { drawGame } from './draw/frame'
import { buildMaze } from './draw/maze'
import { GOLD, ICE, MINT, px, py, W } from './draw/screen'
import { advanceView, makeView } from './draw/view'
import { newGame, STREAK, step } from './sim/game'
import { BONUS_SPOT, type Cell, START } from './sim/maze'
import { ROBOTS } from './sim/robots'
import type { Event } from './sim/state'

/** Pixels that a finger must travel to steer, and pixels that a tap must be away from the muncher to do so. */
const SWIPE = 22
const TAP = 14

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const game = newGame()
  const best = makeBest(env, 'bestLevel')
  const view = makeView(env, best)
  /** Where each finger steers from; `moved` once it has steered. */
  const swipes = makeTouches<Cell & { moved: boolean }>()

  const announce = () => env.setStatus(`Level ${game.level} · Lives ${game.lives} · Pellets left ${game.pellets}`)
  announce()

  /** Square sparks that fly off without falling. */
  function shatter(x: number, y: number, colors: string[], count: number, speed: number, life: number) {
    fx.burst(x, y, colors, count, 1.4 * speed, { gravity: 0, life, size: 2.5, shape: 'square' })
  }

  function tell(event: Event) {
    const { muncher } = game
    switch (event.kind) {
      case 'go':
        view.goT = 0.6
        return
      case 'level':
        view.maze = buildMaze(game.level)
        return
      case 'pellet':
        return bite(px(event.at.x), py(event.at.y))
      case 'core': {
        const x = px(event.at.x)
        const y = py(event.at.y)
        sfx('score')
        shatter(x, y, ['#fff38a', '#fff'], 18, 120, 0.6)
        fx.flash('#3050ff', 0.15)
        fx.shake(3, 0.12)
        return fx.text(x, y - 14, 'POWER!', '#bcd0ff', 16)
      }
      case 'gem':
        sfx('score')
        fx.text(px(BONUS_SPOT.x), py(BONUS_SPOT.y), `+${event.points}`, GOLD, 20)
        return shatter(px(BONUS_SPOT.x), py(BONUS_SPOT.y), [GOLD], 20, 120, 0.7)
      case 'frost':
        return freeze(px(event.at.x), py(event.at.y))
      case 'robot':
        return eatRobot(event)
      case 'all four':
        fx.text(W / 2, 324, 'ALL FOUR! +1000', GOLD, 26)
        return fx.flash(GOLD, 0.15)
      case 'life':
        sfx('win')
        return fx.text(px(START.x), py(START.y) - 30, '1UP!', MINT, 22)
      case 'died':
        sfx('die')
        fx.shake(9, 0.45)
        fx.flash('#ff2b2b', 0.2)
        return shatter(px(muncher.fx), py(muncher.fy), [MINT, '#d8fff4'], 30, 160, 1)
      case 'cleared':
        sfx('win')
        fx.text(W / 2, 372, `${event.flawless ? 'FLAWLESS!' : 'CLEAR!'} +${event.points}`, MINT, 26)
        fx.burst(px(muncher.fx), py(muncher.fy), [MINT, GOLD, '#ff7bd5'], 40, 300, { gravity: 120 })
        best.beat(game.level + 1)
        return
      case 'over':
        return env.gameOver(`Caught on level ${game.level}!`)
    }
  }

  function bite(x: number, y: number) {
    view.eatPulse = 1
    if (game.eaten % 2) sfx('blip')
    if (game.streak >= STREAK) fx.burst(x, y, GOLD, 3, 60, { gravity: 0, life: 0.3, size: 2 })
    if (game.streak === STREAK) fx.text(x, y - 12, 'STREAK! x2', GOLD, 18)
  }

  function freeze(x: number, y: number) {
    sfx('score')
    fx.flash(ICE, 0.18)
    fx.shake(4, 0.2)
    fx.text(x, y - 14, 'FREEZE!', ICE, 22)
    fx.burst(x, y, [ICE, '#fff'], 26, 200, { gravity: 0, life: 0.6, shape: 'spark' })
    for (const robot of game.robots) {
      if (robot.state !== 'active') continue
      fx.burst(px(robot.fx), py(robot.fy), '#e8fbff', 8, 80, { gravity: 0, life: 0.5, size: 2, shape: 'square' })
    }
  }

  function eatRobot({ robot, points, chain }: Extract<Event, { kind: 'robot' }>) {
    const x = px(robot.fx)
    const y = py(robot.fy)
    sfx('boom')
    fx.text(x, y, `+${points}`, '#7ef', 18 + 2 * chain)
    if (chain > 1) fx.text(x, y - 22, `CHAIN x${chain}`, GOLD, 16 + 2 * chain)
    shatter(x, y, [ROBOTS[robot.i].color, '#fff', '#7ef'], 24, 150, 0.7)
    fx.shake(4 + 1.5 * chain, 0.18)
  }

  /** Steers along the longer side of the way from one point to another once it is long enough. */
  function steer(from: Cell, x: number, y: number, enough: number): boolean {
    const dx = x - from.x
    const dy = y - from.y
    if (Math.max(Math.abs(dx), Math.abs(dy)) <= enough) return false
    game.muncher.next = mainAxis(dx, dy)
    return true
  }

  return {
    update(dt) {
      advanceView(view, game, dt)
      const events = step(game, dt, env)
      if (game.score !== env.getScore()) env.setScore(game.score)
      if (events.length) announce()
      for (const event of events) tell(event)
    },
    draw: ctx => drawGame(ctx, game, view),
    decided: () => game.phase === 'dying' && game.lives === 1,
    key(code, down) {
      if (down) game.muncher.next = dirOf(code) ?? game.muncher.next
    },
    pointer(type, x, y, { pointerId = 0, lost }) {
      if (type === 'down') return swipes.press(pointerId, { x, y, moved: false })
      if (type === 'move') {
        const swipe = swipes.of(pointerId)
        if (swipe && steer(swipe, x, y, SWIPE)) swipes.turn(pointerId, { x, y, moved: true })
        return
      }
      const { fx, fy } = game.muncher
      if (swipes.release(pointerId, lost)?.moved === false) steer({ x: px(fx), y: py(fy) }, x, y, TAP)
    },
  }
}

Arcade.register({
  id: 'maze-muncher',
  title: 'Dodo Rivuzov',
  category: 'Arcade',
  icon: '🤖',
  color: '#3ef0c8',
  description:
    'Munch every pellet in the neon maze while four rogue robots hunt you down. Grab a power core to turn the tables, or a frost crystal to freeze them solid!',
  controls:
    'Arrow keys / WASD to steer (turns are buffered). Swipe or tap toward where you want to go on touch screens.',
  width: 600,
  height: 600,
  touchPad: true,
  create,
})
