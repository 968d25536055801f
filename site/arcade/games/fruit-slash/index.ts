import type { Env, GameInstance } from '../../contract'
import { apart, type Point } from '../../kit/basics/geometry'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { arrows } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import { drawGame, TRAIL_LIFE, type View } from './draw/frame'
import { type Event, type Item, newGame, SHORTEST, slice, step } from './rules'

/** Pixels a second of the keyboard's blade, along each axis. */
const BLADE_SPEED = 900

function create(env: Env): GameInstance {
  const { fx, sfx, keys, clamp, W, H } = env
  const game = newGame()
  /** Where each finger, or the mouse, last cut. */
  const touches = makeTouches<Point>()
  /** The same for the keyboard's blade; missing while Space is up. */
  let last: Point | undefined
  const best = makeBest(env, 'bestSliced')
  const view: View = { t: 0, best, hintT: 6, trail: [], blade: { x: W / 2, y: H / 2 }, ring: 'none' }

  function tell(event: Event) {
    switch (event.kind) {
      case 'miss':
        sfx('die')
        fx.flash('#ff2a2a', 0.1)
        return floatNear(env, event.at.x, 570, '✖ MISS', '#ff5a4a', 24)
      case 'bomb': {
        const { x, y } = event.at
        view.blast = { x, y }
        sfx('boom')
        fx.shake(18, 0.6)
        fx.flash('#ffffff', 0.4)
        const colors = ['#ffd84a', '#ff8a2a', '#777777', '#ffffff']
        return fx.burst(x, y, colors, 50, 380, { gravity: 100, shape: 'spark' })
      }
      case 'cut':
        env.addScore(event.points)
        return tellCut(event.at, event.points)
      case 'combo': {
        const { at, count, bonus } = event
        env.addScore(bonus)
        sfx('score')
        fx.shake(4, 0.15)
        return floatNear(env, at.x, at.y - 50, `${count} FRUIT COMBO +${bonus}`, '#ffd84a', 28, 70)
      }
      case 'over':
        best.beat(game.sliced)
        return env.gameOver(event.text)
    }
  }

  function tellCut({ x, y, k, gold }: Item, points: number) {
    sfx('hit')
    const juice = gold ? ['#ffd84a', '#fff3b0'] : [k.in, k.c[1]]
    fx.burst(x, y, juice, 16, 260, { gravity: 600, size: 4 })
    if (!gold) return floatNear(env, x, y - 20, `+${points}`, '#fff', 18)
    sfx('win')
    floatNear(env, x, y - 30, 'GOLD! Slow-mo', '#ffd84a', 26)
  }

  function bladeTo(from: Point, to: Point): Point {
    view.trail.push({ from, to, life: TRAIL_LIFE })
    for (const event of slice(game, from, to)) tell(event)
    return to
  }

  function moveBlade(dt: number) {
    const way = BLADE_SPEED * dt
    const dir = arrows(keys)
    const { x, y } = view.blade
    view.blade = { x: clamp(x + way * dir.x, 0, W), y: clamp(y + way * dir.y, 0, H) }
    view.ring = last ? 'cutting' : dir.x || dir.y ? 'moving' : 'none'
    // The way of one frame may be too short to cut: then it adds up.
    if (last && apart(last, view.blade) >= SHORTEST) last = bladeTo(last, view.blade)
  }

  function sparkle(dt: number) {
    for (const { x, y, rot, bomb, delay } of game.items) {
      // Some thirty sparks a second from each fuse.
      if (!bomb || delay > 0 || env.rand(0, 1) >= 30 * dt) continue
      const tip = { x: x + 22 * Math.sin(rot), y: y - 22 * Math.cos(rot) }
      fx.burst(tip.x, tip.y, '#ffe14a', 1, 60, { gravity: -100, life: 0.25, size: 2 })
    }
  }

  return {
    update(dt) {
      view.t += dt
      view.hintT -= dt
      for (const stroke of view.trail) stroke.life -= dt
      view.trail = view.trail.filter(({ life }) => life > 0)
      if (!game.deadMsg) {
        moveBlade(dt)
        sparkle(dt)
      }
      for (const event of step(game, dt, env)) tell(event)
    },
    draw: ctx => drawGame(ctx, env, game, view),
    key(code, down, { repeat }) {
      if (code !== 'Space' || repeat) return
      last = down ? view.blade : undefined
      if (down) view.hintT = Math.min(view.hintT, 1)
    },
    pointer(type, x, y, { pointerId = 0, lost }) {
      const to = { x, y }
      if (type === 'down') {
        touches.press(pointerId, bladeTo(to, to))
        view.hintT = Math.min(view.hintT, 1)
        return
      }
      const from = touches.of(pointerId)
      if (from && !lost) touches.turn(pointerId, bladeTo(from, to))
      if (type === 'up') touches.release(pointerId, lost)
    },
    decided: () => game.deadMsg !== '',
  }
}

Arcade.register({
  id: 'fruit-slash',
  title: 'Fruit Slash',
  category: 'Arcade',
  icon: '🍉',
  color: '#ff4f6d',
  description:
    "Fruit flies up — swipe to slice it! Slice several in one stroke for combos, grab golden fruit, and never touch the bombs. Three dropped fruits and it's over.",
  controls: 'Swipe with mouse or finger to slice. Keyboard: arrows/WASD move the blade, hold Space to cut.',
  create,
})
