import type { Env, GameInstance } from '../../contract'
import { inside, type Point, under } from '../../kit/basics/geometry'
import { isRecord, whole } from '../../kit/basics/saved'
import { makeKeptBoard } from '../../kit/levels/kept-board'
import { makeRecord } from '../../kit/levels/records'
import { makeCounter } from '../../kit/play/counter'
import { type Dir, dirOf, mainAxis } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import {
  advance,
  BTN,
  centre,
  color,
  GOLD,
  MIDDLE,
  makePainter,
  makeView,
  NUDGE,
  RAINBOW,
  SIZE_BTN,
  tileSide,
} from './draw'
import * as rules from './rules'

const { SIZES } = rules
/** Seconds between the last move and the end of the round. */
const END_PAUSE = 0.8
/** Pixels after which a drag moves the tiles at once, and after which it does so when it is let go. */
const DRAG = 40
const FLICK = 25
/** Seconds that the tip about the wild tile shows. */
const WILD_TIP = 3.5

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const counter = makeCounter(env, 12)
  const paint = makePainter(env, counter)
  const view = makeView()
  const { value: bests, change } = makeRecord(
    env,
    'bestTiles',
    stored => SIZES.map(n => (isRecord(stored) ? whole(stored[n], 0) : 0)),
    bests => Object.fromEntries(SIZES.map((n, i) => [n, bests[i]])),
  )
  const kept = makeKeptBoard(env, () => game.over || start(game.n))
  let game = open(whole(env.load('size'), 4, 3, 6))
  let endT = 0
  /** Where each finger came down; none once it has moved the tiles. */
  const swipes = makeTouches<Point | undefined>()
  status()

  /** Puts the kept game of that size on the table, or a new one. */
  function open(n: number): rules.Game {
    const stored = rules.resume(n, kept.open(`game${n}`))
    const opened = stored ?? rules.newGame(n, env)
    view.slid = 1
    view.gainT = view.wildT = 0
    view.nudge = undefined
    for (const tile of stored ? [] : opened.tiles) view.growth.set(tile, { k: 0, merged: false })
    env.setScore(opened.score)
    counter.reset(opened.score)
    return opened
  }

  function start(n: number) {
    endT = 0
    game = open(n)
    status()
  }

  function renew() {
    kept.save(null)
    start(game.n)
  }

  function status() {
    const { n, moves, streak } = game
    const best = Math.max(bests[n - 3], rules.maxTile(game))
    const row = streak >= 2 ? `  •  Streak ${streak}` : ''
    env.setStatus(`${n}×${n}  •  Moves ${moves}  •  Best tile ${best}${row}`)
  }

  function move(dir: Dir) {
    if (game.sliding) settle()
    if (game.over) return
    const slide = rules.slide(game, dir)
    if (!slide) {
      sfx('hit')
      view.nudge = { dir, left: NUDGE }
      return
    }
    view.slid = 0
    view.helpT = 0
    sfx(slide.merges >= 2 ? 'score' : 'blip')
    env.setScore(game.score)
    if (slide.points) praise(slide)
    else if (slide.streakLost >= 3) fx.text(400, 552, 'Streak ended', '#8a86a0', 16)
    status()
  }

  function praise({ points, merges, bonus }: rules.Slide) {
    view.gain = points
    view.gainT = 1
    if (bonus) fx.text(MIDDLE.x, MIDDLE.y, `${merges}× MERGE +${bonus} bonus`, GOLD, 22)
    if ([5, 10, 20].includes(game.streak)) fx.text(400, 552, `🔥 ${game.streak} merge streak!`, '#ff9f5a', 22)
  }

  /** Ends the move on its way: shows its merges, the new tile and whether the goal is reached or the game over. */
  function settle() {
    const { n } = game
    const { merged, fresh, goal } = rules.settle(game, env)
    view.slid = 1
    for (const { tile, wild } of merged) showMerge(tile, wild)
    if (fresh) {
      view.growth.set(fresh, { k: 0, merged: false })
      if (!fresh.v) showWild(fresh)
    }
    const top = rules.maxTile(game)
    change(() => {
      bests[n - 3] = Math.max(bests[n - 3], top)
    })
    if (goal) celebrate(top)
    kept.save(game.over ? null : rules.save(game))
    if (game.over) endT = END_PAUSE
    status()
  }

  function showMerge(tile: rules.Tile, wild: boolean) {
    const { v, cell } = tile
    const { x, y } = centre(game.n, cell)
    const big = v >= 128
    view.growth.set(tile, { k: 0, merged: true })
    const colors = wild ? RAINBOW : [color(v), '#fff']
    fx.burst(x, y, colors, big || wild ? 16 : 8, big ? 240 : 150, { shape: 'square', size: 4, gravity: 0, life: 0.4 })
    const level = Math.log2(v)
    fx.text(x, y - 0.28 * tileSide(game.n), `+${v}`, big ? GOLD : '#fff', Math.min(26, 14 + level))
    if (v >= 512) fx.shake(level - 6, 0.2)
  }

  function showWild({ cell }: rules.Tile) {
    const { x, y } = centre(game.n, cell)
    fx.text(x, y - tileSide(game.n) / 2, '★ Wild tile!', '#ffe8a3', 20)
    fx.burst(x, y, RAINBOW, 18, 180, { shape: 'spark', gravity: 0, life: 0.6 })
    view.wildT = WILD_TIP
  }

  function celebrate(top: number) {
    const { x, y } = MIDDLE
    env.setScore(game.score)
    sfx('win')
    fx.flash(GOLD, 0.25)
    fx.shake(8, 0.4)
    fx.burst(x, y, [GOLD, '#ff7a3d', '#fff', '#f5c26b'], 90, 520, { shape: 'square', up: 120, life: 1.4 })
    fx.text(x, y, `${top}!  Keep going!`, GOLD, 46)
  }

  function undo() {
    if (game.sliding) settle()
    const before = rules.undo(game)
    if (!before) return sfx('hit')
    game = before
    view.slid = 1
    env.setScore(game.score)
    counter.reset(game.score)
    kept.save(rules.save(game))
    status()
    sfx('jump')
  }

  function end() {
    const { n, reached } = game
    const top = rules.maxTile(game)
    if (reached) env.win(`Reached ${top} on ${n}×${n}!`)
    else env.gameOver(`No more moves — best tile ${top}`)
  }

  function press(x: number, y: number, id: number) {
    const size = SIZE_BTN.findIndex(at => inside(at, x, y))
    const button = under(BTN, x, y)
    if (button === 'undo') undo()
    else if (button || (size >= 0 && SIZES[size] !== game.n)) {
      if (env.finish?.()) return
      if (button) renew()
      else {
        env.save('size', SIZES[size])
        start(SIZES[size])
      }
      sfx('blip')
    } else if (size < 0) swipes.press(id, { x, y })
  }

  return {
    update(dt) {
      counter.step(dt)
      if (advance(view, game, dt)) settle()
      if (endT > 0 && (endT -= dt) <= 0) end()
    },

    draw: () => paint(game, view, bests),

    key(code, down, { repeat }) {
      if (!down) return
      const dir = dirOf(code)
      if (dir) move(dir)
      else if (code === 'KeyU' || code === 'Backspace') undo()
      else if (code === 'KeyN' && !repeat && !env.finish?.()) renew()
    },

    pointer(type, x, y, { pointerId = 0, lost }) {
      if (type === 'down') return press(x, y, pointerId)
      const from = type === 'move' ? swipes.of(pointerId) : swipes.release(pointerId, lost)
      if (!from) return
      const dx = x - from.x
      const dy = y - from.y
      if (Math.max(Math.abs(dx), Math.abs(dy)) <= (type === 'up' ? FLICK : DRAG)) return
      swipes.turn(pointerId, undefined)
      move(mainAxis(dx, dy))
    },

    // The move on its way may be the last one.
    decided: () => game.sliding || endT > 0,
  }
}

Arcade.register({
  id: 'tile-merge',
  title: 'Tile Merge',
  category: 'Puzzle',
  icon: '🔢',
  color: '#f39c12',
  touchPad: true,
  description:
    'Slide the tiles, merge equal numbers and build your way up to 2048 — then keep going. 3×3 to 6×6 boards, undo, and your game is saved.',
  controls:
    'Arrow keys / WASD to slide, U to undo, N for a new game. Swipe on touch screens; tap the side buttons for size / undo.',
  create,
})
