import type { Env, GameInstance, KeyInfo, PointerInfo, PointerKind, SoundName } from '../../contract'
import { inside } from '../../kit/basics/geometry'
import { rng } from '../../kit/basics/random'
import { makeRecord } from '../../kit/levels/records'
import { dirOf } from '../../kit/play/steer'
import { makeScenery } from './draw/backdrop'
import { CARD_STARS, type CardButton, cardButtons, drawGame, MENU_COLUMNS, playButtons, tileRect } from './draw/screens'
import { beginPull, curPull, endPull, movePull } from './sim/aim'
import { type Event, isSettled, newGame, status, totalScore } from './sim/game'
import { LEVELS } from './sim/levels'
import { readProgress, storedProgress, sum } from './sim/progress'
import { ability, fire, nextLevel, selectLevel, startLevel, toMenu, update } from './sim/rules'

/** Seconds before a card answers: nobody leaves it by a tap that was meant for the flight. */
const CARD_TAPS = 0.3
const CARD_KEYS = 0.4

function create(env: Env): GameInstance {
  const { fx } = env
  const chance = rng(env.randInt(1, 1e9))
  const { value: prog, change } = makeRecord(env, 'progress', readProgress, storedProgress)
  const game = newGame(prog, env.perks, (a, b) => a + chance() * (b - a), change)
  const scenery = makeScenery(env.ctx, env.randInt(1, 1e9))
  /** When each sound was last heard: a falling fort is not to drown itself out. */
  const heard = new Map<SoundName, number>()
  let shown = ''
  let score = -1
  /** The finger that holds the band; how the others move doesn't matter. */
  let finger = -1

  function sfx(name: SoundName, gap = 0.06) {
    if (game.time - (heard.get(name) ?? -1) < gap) return
    heard.set(name, game.time)
    env.sfx(name)
  }

  function tell(event: Event) {
    switch (event.kind) {
      case 'started':
        return fx.clear()
      case 'fired':
        return env.sfx('shoot')
      case 'power':
        if (event.power !== 'boom') env.sfx(event.power === 'split' ? 'blip' : 'jump')
        return
      case 'struck':
        sfx('hit', 0.08)
        if (event.imp > 9000) fx.shake(Math.min(8, event.imp / 3000), 0.2)
        return
      case 'broken':
        return sfx(event.mat === 'glass' ? 'blip' : 'hit', 0.04)
      case 'popped':
        sfx('score', 0.03)
        if (event.last) fx.shake(5, 0.3)
        return
      case 'exploded':
        fx.shake(12, 0.4)
        fx.flash('#fff2c0', 0.15)
        return sfx('boom', 0.02)
      case 'poofed':
        return sfx('blip')
      case 'spare':
        return sfx('score')
      case 'star': {
        const { x, y } = CARD_STARS[event.index]
        fx.burst(x, y, ['#ffd84f', '#fff', '#ff9a3d'], 18, 240, { gravity: 200, shape: 'spark' })
        return env.sfx('score')
      }
      case 'cleared':
        return sfx('win')
      case 'failed':
        return sfx('die')
      case 'finished':
        env.setScore(sum(game.prog.best))
        return env.win(event.text)
    }
  }

  /** Passes on what has happened since the last call. */
  function report() {
    const total = totalScore(game)
    if (total !== score) env.setScore((score = total))
    const text = status(game)
    if (text !== shown) env.setStatus((shown = text))
    for (const event of game.events.splice(0)) tell(event)
  }

  /** A level that is won before the player goes elsewhere shows its result first. */
  function finish(): boolean {
    const { mode } = game
    env.finish?.()
    return mode !== 'result' && game.mode === 'result'
  }
  function restart() {
    if (!finish()) startLevel(game, game.level, true)
  }
  function leave() {
    if (!finish()) toMenu(game)
  }
  const choose = (i: number) => {
    if (selectLevel(game, i)) env.sfx('blip')
  }

  function menuKey(code: string) {
    const dir = dirOf(code)
    if (code === 'Space' || code === 'Enter') choose(game.menuSel)
    else if (dir) game.menuSel = env.clamp(game.menuSel + dir.x + MENU_COLUMNS * dir.y, 0, LEVELS.length - 1)
  }

  function cardKey(code: string) {
    if (game.cardT < CARD_KEYS) return
    const go = code === 'Space' || code === 'Enter'
    if (go && game.mode === 'result') nextLevel(game)
    else if (go || code === 'KeyR') restart()
  }

  function playKey(code: string) {
    const { mode, aim } = game
    if (code === 'KeyR') restart()
    else if (code === 'KeyV') game.look = !game.look
    else if (code !== 'Space' && code !== 'Enter') return
    else if (mode === 'intro') game.mode = 'aim'
    else if (mode === 'fly') ability(game)
    else if (mode === 'aim' && aim.kbAim) fire(game, curPull(aim))
    else if (mode === 'aim') aim.kbAim = true
  }

  function key(code: string, down: boolean, e: KeyInfo) {
    // A held key leads through the menu, but flings nothing.
    if (!down || (e.repeat && game.mode !== 'menu')) return
    if (game.mode === 'menu') menuKey(code)
    else if (code === 'Escape' || code === 'KeyL') {
      e.preventDefault?.()
      leave()
    } else if (game.mode === 'result' || game.mode === 'fail') cardKey(code)
    else playKey(code)
    report()
  }

  const CARD: Record<CardButton, () => void> = {
    levels: leave,
    retry: restart,
    next: () => nextLevel(game),
  }

  function press(x: number, y: number) {
    const { mode } = game
    const { restart: restartButton, menu: menuButton, eye } = playButtons(game)
    if (mode === 'menu') {
      const tile = LEVELS.findIndex((_, i) => inside(tileRect(i), x, y))
      if (tile < 0) return
      game.menuSel = tile
      choose(tile)
      env.pointer.down = false
    } else if (mode === 'result' || mode === 'fail') {
      const button = cardButtons(mode).find(([, rect]) => inside(rect, x, y))
      if (!button || game.cardT < CARD_TAPS) return
      env.sfx('blip')
      CARD[button[0]]()
      env.pointer.down = false
    } else if (inside(restartButton, x, y)) restart()
    else if (inside(menuButton, x, y)) leave()
    else if (inside(eye, x, y)) game.look = !game.look
    else if (mode === 'intro') game.mode = 'aim'
    else if (mode === 'fly') ability(game)
    else if (mode === 'aim' && game.loaded) beginPull(game, x, y)
  }

  function pointer(type: PointerKind, x: number, y: number, { pointerId = 0, pointerType, lost }: PointerInfo) {
    if (type === 'down') {
      if (game.aim.aiming) return
      finger = pointerId
      press(x, y)
      game.touched = pointerType === 'touch'
    } else if (pointerId !== finger) return
    else if (type === 'move') movePull(game, x, y)
    else {
      const pull = endPull(game)
      if (pull && !lost) fire(game, pull)
    }
    report()
  }

  report()
  return {
    update(dt) {
      update(game, dt, env.keys)
      report()
    },
    draw: ctx => drawGame(ctx, game, scenery),
    key,
    pointer,
    decided: () => game.mode === 'clear' || isSettled(game),
    destroy() {
      // The last level counts, also for a player who leaves its card without a press on "Next".
      if (game.mode !== 'result' || game.level + 1 < LEVELS.length) return
      nextLevel(game)
      report()
    },
  }
}

Arcade.register({
  id: 'fling-flock',
  title: 'Diriz Ovozi',
  category: 'Arcade',
  icon: '🐤',
  color: '#ff5a5f',
  width: 960,
  height: 540,
  description:
    'Fling fluffy puffballs at toppling towers of wood, glass and stone, and pop every smug green blob. 14 levels, 3 stars each.',
  controls:
    "Drag back (anywhere, or grab the puff) and release to fling. Tap / Space in flight for the puff's power. Keys: ↑↓ angle, ←→ power, Space fling, R restart level, Esc levels, V view fort.",
  create,
})
