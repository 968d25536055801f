import type { Env, GameInstance } from '../../contract'
import { inside, type Point, under } from '../../kit/basics/geometry'
import { cellAt, centre } from '../../kit/basics/grid'
import { makeBests } from '../../kit/levels/records'
import { RESULT_WAIT } from '../../kit/levels/star-levels'
import { liftFinger } from '../../kit/menu/buttons'
import { makeScreens } from '../../kit/menu/screens'
import { type Dir, dirOf, mainAxis } from '../../kit/play/steer'
import { advance, BTN, bump, GREEN, makePainter, makeView, RES, type Result, TILE } from './draw'
import { LEVELS } from './levels'
import * as rules from './rules'

/** Seconds between the steps of a walk, and how many pixels a finger travels to swipe instead of tap. */
const STRIDE = 0.07
const SWIPE = 30

/** A finger on the board, or the steps still to walk. */
type Hand = { from: Point } | { walk: Dir[]; goal: number; wait: number }

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const paint = makePainter(env)
  const screens = makeScreens<'menu' | 'play' | 'result', Hand>(env, 'menu')
  const { bests: best, win } = makeBests(env, LEVELS.length)

  let level = 0
  /** The level chosen with the keys; −1 until there is one. */
  let sel = -1
  let game = rules.newGame(LEVELS[0])
  let view = makeView(game, 0, env)
  let warned = false
  let result: Result | undefined
  status()

  function status() {
    if (screens.now === 'menu') return env.setStatus('Choose a level')
    const { name, par } = LEVELS[level]
    const counts = `Moves: ${game.moves}   Pushes: ${game.pushes}   Par: ${par}`
    env.setStatus(`Level ${level + 1}/${LEVELS.length} · ${name}   ${counts}`)
  }

  function load(i: number) {
    level = sel = i
    game = rules.newGame(LEVELS[i])
    view = makeView(game, i, env)
    warned = false
    screens.go('play')
    fx.clear()
    status()
  }

  function toMenu() {
    screens.go('menu')
    status()
  }

  /** The middle of a cell on the canvas. */
  const middle = (cell: number) => centre(view.board, cell)

  function move(dir: Dir): boolean {
    if (dir.x) view.facing = dir.x
    const step = rules.move(game, dir)
    if (step.kind === 'wall' || step.kind === 'blocked') {
      bump(view, dir)
      if (step.kind === 'blocked') {
        view.crates[step.crate].squash = 0.5
        sfx('hit')
      }
      return false
    }
    view.tipT = Math.min(view.tipT, 0.5)
    if (step.kind === 'push') pushed(step.crate, dir)
    else if (game.moves % 2) sfx('blip')
    status()
    if (rules.solved(game)) clear()
    return true
  }

  function pushed(crate: number, dir: Dir) {
    const cell = game.crates[crate]
    const { x, y } = middle(cell)
    const half = view.board.size / 2
    view.crates[crate].squash = 1
    view.pushT = 0.2
    const dust = { gravity: 60, life: 0.35, size: 2.5 }
    fx.burst(x - dir.x * half, y - dir.y * half, ['#c9a67c', '#8d7256'], 4, 50, dust)
    if (game.grid.targets.has(cell)) {
      view.crates[crate].glow = 1
      sfx('score')
      return fx.burst(x, y, [GREEN, '#b6ffcd'], 14, 180, { gravity: 120, shape: 'square' })
    }
    sfx('blip')
    if (warned || !rules.cornerStuck(game.grid, cell)) return
    warned = true
    fx.text(x, y - half, 'Stuck! Undo with Z', '#ff8080', 18)
    fx.shake(3, 0.15)
  }

  function clear() {
    const { moves } = game
    const { par } = LEVELS[level]
    const stars = rules.starsFor(moves, par)
    const old = best[level]
    result = { stars, moves, time: view.time, better: !!old && moves < old.moves, perfect: moves <= par }
    win(level, stars, moves)
    env.addScore(100 * stars + 20 * par)
    screens.go('result')
    if (result.perfect) fx.text(400, 130, '🏅 Perfect — par matched!', '#ffd84f', 24)
    sfx('win')
    fx.flash('#fff1d6', 0.2)
    fx.shake(4, 0.25)
    for (const cell of game.crates) {
      const { x, y } = middle(cell)
      fx.burst(x, y, ['#ffd84f', GREEN, '#fff'], 18, 260, { life: 1, shape: 'square' })
    }
  }

  function travel(way: typeof rules.undo) {
    screens.hand = undefined
    if (!way(game)) return
    sfx('blip')
    status()
  }
  const undo = () => travel(rules.undo)
  const redo = () => travel(rules.redo)

  function restart() {
    load(level)
    sfx('hit')
  }

  const again = () => load(level)
  function next() {
    if (level + 1 < LEVELS.length) return load(level + 1)
    toMenu()
    env.win(`Every crate delivered — all ${LEVELS.length} levels!`)
  }

  // Tap to walk

  function walk(path: Dir[], goal: number) {
    screens.hand = { walk: path, goal, wait: 0 }
  }

  /** Walks to a cell or to a crate's nearest side; beside a crate already, pushes it. Anything else is a step that way. */
  function tap(at: Point) {
    const { grid, player, crates } = game
    const cell = cellAt(view.board, at.x, at.y)
    const isCrate = crates.includes(cell)
    const here = middle(player)
    const dx = at.x - here.x
    const dy = at.y - here.y
    const toward = mainAxis(dx, dy)
    if (isCrate && rules.ahead(grid.w, player, toward) !== cell) {
      const path = rules.pathBehind(game, cell)
      if (path) return walk(path, cell)
      return sfx('hit')
    }
    const path = isCrate ? undefined : rules.pathTo(game, cell)
    if (path?.length) walk(path, cell)
    else if (Math.max(Math.abs(dx), Math.abs(dy)) >= view.board.size / 2) move(toward)
  }

  /** Forgets an open press; a walk goes on. */
  function drop() {
    if (screens.hand && 'from' in screens.hand) screens.hand = undefined
  }

  function release(x: number, y: number) {
    const { hand } = screens
    if (!hand || !('from' in hand)) return
    screens.hand = undefined
    const dx = x - hand.from.x
    const dy = y - hand.from.y
    if (Math.hypot(dx, dy) > SWIPE) move(mainAxis(dx, dy))
    else tap({ x, y })
  }

  // Menu

  const isOpen = (i: number) => paint.open(i, best[i - 1])

  function menuKey(code: string) {
    const dir = dirOf(code)
    if (dir) sel = sel < 0 ? 0 : env.clamp(sel + dir.x + 7 * dir.y, 0, LEVELS.length - 1)
    if (code !== 'Enter' && code !== 'Space') return
    const fresh = best.findIndex(record => !record)
    const i = sel >= 0 ? sel : fresh >= 0 ? fresh : LEVELS.length - 1
    if (isOpen(i)) load(i)
    else sfx('hit')
  }

  function menuPress(x: number, y: number) {
    const i = LEVELS.findIndex((_, tile) => inside(TILE(tile), x, y))
    if (i < 0) return
    if (!isOpen(i)) return paint.refuse(x, y, '🔒 Finish the previous level', '#ffc07a')
    sfx('score')
    load(i)
  }

  const PLAY: Record<string, () => void> = {
    KeyZ: undo,
    Backspace: undo,
    KeyU: undo,
    KeyY: redo,
    KeyR: restart,
    Escape: toMenu,
  }
  const RESULT: Record<string, () => void> = { Enter: next, Space: next, KeyN: next, KeyR: again, Escape: toMenu }
  const CHOICES = { levels: toMenu, retry: again, next }
  const BUTTONS = {
    levels() {
      toMenu()
      sfx('blip')
    },
    undo,
    restart,
  }

  return {
    update(dt) {
      screens.step(dt)
      if (screens.now === 'menu') return
      advance(view, game, dt)
      if (screens.now !== 'play') return
      view.time += dt
      const { hand } = screens
      if (!hand || !('walk' in hand) || (hand.wait -= dt) > 0) return
      hand.wait = STRIDE
      const dir = hand.walk.shift()
      if (!dir || !move(dir) || !hand.walk.length) screens.hand = undefined
    },

    draw() {
      if (screens.now === 'menu') return paint.menu(best, sel)
      const { hand } = screens
      const goal = hand && 'walk' in hand ? hand.goal : -1
      paint.play(game, view, level, best[level], goal, screens.now === 'play')
      if (screens.now === 'result' && result) paint.result(game, screens.t, result, level)
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      if (screens.now === 'menu') return menuKey(code)
      if (code === 'Escape') e.preventDefault?.()
      const dir = screens.now === 'play' && dirOf(code)
      const keys = screens.now === 'play' ? PLAY : RESULT
      if (dir) {
        screens.hand = undefined
        move(dir)
      } else if (Object.hasOwn(keys, code)) keys[code]()
    },

    pointer(type, x, y, e) {
      if (e.second) return
      liftFinger(env, type, e)
      if (type === 'up' && screens.now === 'play') return e.lost ? drop() : release(x, y)
      if (type !== 'down') return
      if (screens.now === 'menu') return menuPress(x, y)
      if (screens.now === 'result') {
        const choice = screens.t >= RESULT_WAIT && under(RES, x, y)
        if (choice) CHOICES[choice]()
        return
      }
      const button = under(BTN, x, y)
      if (button) BUTTONS[button]()
      else screens.hand = { from: { x, y } }
    },

    destroy() {
      // The last level counts, also for a player who leaves without a press on "Finish".
      if (screens.now === 'result' && level + 1 === LEVELS.length) next()
    },
  }
}

Arcade.register({
  id: 'crate-pusher',
  title: 'Crate Pusher',
  category: 'Puzzle',
  icon: '📦',
  color: '#d35400',
  description:
    'Push every crate onto a target. You can push, but never pull — plan ahead! 25 levels (including the new Back Lot set), each verified solvable.',
  controls:
    'Arrows / WASD or swipe to move. Tap a floor tile to walk there, tap a crate to step behind it, then tap again to push. Z = undo, Y = redo, R = restart, Esc = levels.',
  touchPad: true,
  create,
})
