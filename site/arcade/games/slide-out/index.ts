import type { Env, GameInstance } from '../../contract'
import { STAR_GOLD } from '../../kit/basics/draw'
import { cellAt } from '../../kit/basics/grid'
import { makePack, starText } from '../../kit/levels/pack'
import { liftFinger } from '../../kit/menu/buttons'
import { dirOf } from '../../kit/play/steer'
import { advance, CORAL, drawBackground, drawPark, drawSide, EXIT, GOLD, makeView, PARK, RED } from './draw'
import { LEVELS } from './levels'
import * as rules from './rules'

/** Seconds to see a hint before it is carried out, and to see the red car drive off. */
const HINT = 0.6
const DRIVE = 0.7

/** A held car: how far it can go, and where along its lane the pointer took hold of it. */
type Hand = { car: rules.Car; finger: number; from: number; range: [number, number] }

function create(env: Env): GameInstance {
  const { clamp, fx, sfx, text, W } = env
  const levels = makePack<'exit', Hand>(env, {
    count: LEVELS.length,
    start,
    closing: 'Every car park cleared!',
    pause: 1.2,
    plain: '#33373d',
    hot: '#4a4f57',
    edge: 'rgba(255,255,255,0.3)',
  })
  const { button, screens } = levels
  let game = rules.newGame(LEVELS[0])
  let view = makeView(game)
  /** The hint that is about to be carried out, and the seconds until then. */
  let hinted: (rules.Move & { left: number }) | undefined

  function start(i: number) {
    game = rules.newGame(LEVELS[i])
    view = makeView(game)
    hinted = undefined
    levels.begin(i)
    status()
  }

  function status() {
    const where = `Level ${levels.level + 1}/${LEVELS.length}`
    env.setStatus(`${where} · Moves ${game.moves} · Best possible ${game.level.par}`)
  }

  function move(car: rules.Car, to: number) {
    if (!rules.move(game, car, to)) return
    hinted = undefined
    sfx('blip')
    status()
    if (rules.escaped(game)) leave()
  }

  function leave() {
    sfx('jump')
    view.selected = undefined
    view.leaving = 0
    screens.go('exit')
  }

  function finish() {
    const points = rules.pointsFor(game, levels.level)
    env.addScore(points)
    sfx('win')
    fx.flash(GOLD, 0.15)
    fx.burst(EXIT.x, EXIT.y, [RED, GOLD, '#fff'], 30, 260)
    fx.text(W / 2 - 60, 190, `Out! +${points}`, GOLD, 30)
    levels.finish(true, rules.starsFor(game))
  }

  function undo() {
    if (!rules.undo(game)) return
    hinted = undefined
    sfx('hit')
    status()
  }

  function hint() {
    const [first] = rules.solve(game.cars)
    if (!first) return
    game.hints++
    hinted = { ...first, left: HINT }
    view.selected = game.cars[first.car]
    sfx('jump')
  }

  function selectNext() {
    const { cars } = game
    view.selected = cars[(view.selected ? cars.indexOf(view.selected) + 1 : 0) % cars.length]
  }

  const KEYS: Record<string, () => void> = {
    KeyZ: undo,
    KeyU: undo,
    KeyH: hint,
    KeyR: levels.again,
    Tab: selectNext,
    KeyN: selectNext,
  }

  function steer(x: number, y: number) {
    const car = view.selected
    if (!car) return selectNext()
    const to = car.at + along(car, x, y)
    const [low, high] = rules.range(game, car)
    if (to >= low && to <= high) move(car, to)
  }

  const along = ({ across }: rules.Car, x: number, y: number) => (across ? x : y)

  function press(x: number, y: number, finger: number) {
    const cell = cellAt(PARK, x, y)
    const car = game.cars.find(car => rules.covers(car, cell))
    if (!car) return
    hinted = undefined
    view.selected = car
    screens.hand = { car, finger, from: along(car, x, y), range: rules.range(game, car) }
  }

  function drawMenu() {
    text('SLIDE OUT', W / 2, 60, 44, CORAL)
    text('Slide the vehicles to let the red car escape', W / 2, 98, 17, '#dfe6e9')
    LEVELS.forEach(({ par }, i) => {
      const at = { x: 115 + 118 * (i % 5), y: 135 + 100 * Math.floor(i / 5), w: 100, h: 82 }
      const look = { open: '#4b2a2a', shut: '#1f2224', number: [28, 26], stars: [54, 14], gold: GOLD } as const
      if (levels.tile(i, at, look)) text(`${par} moves`, at.x + 50, at.y + 70, 11, '#d8bcbc')
    })
  }

  function drawResult() {
    const { moves, level } = game
    levels.sheet(
      { x: 148, y: 212, w: 384, h: 200 },
      () => {
        text('Escaped!', 340, 252, 30, CORAL)
        text(starText(rules.starsFor(game)), 340, 297, 36, STAR_GOLD)
        text(`${moves} moves (best ${level.par})`, 340, 332, 15, '#dfe6e9')
        levels.onward({ x: 180, y: 352, w: 100, h: 42 }, 110)
      },
      { r: 20 },
    )
  }

  return {
    update(dt) {
      levels.step(dt)
      if (screens.now === 'menu') return
      advance(view, game, dt, screens.hand?.car)
      if (screens.now === 'exit' && screens.t > DRIVE) finish()
      if (screens.now !== 'play' || !hinted) return
      hinted.left -= dt
      if (hinted.left <= 0) move(game.cars[hinted.car], hinted.to)
    },

    draw() {
      levels.clear()
      drawBackground(env)
      if (screens.now === 'menu') return drawMenu()
      drawSide(env, game, levels.level)
      drawPark(env, game, view, hinted)
      if (screens.now === 'result') return drawResult()
      if (screens.now === 'exit') return
      button(612, 300, 140, 42, '↶ Undo', undo)
      button(612, 350, 140, 42, '💡 Hint', hint)
      button(612, 400, 140, 42, '↺ Restart', levels.again)
      button(612, 450, 140, 42, '☰ Levels', levels.menu)
    },

    key(code, down, e) {
      if (levels.key(code, down, e) || screens.now !== 'play' || e.repeat) return
      const dir = dirOf(code)
      if (!dir && !Object.hasOwn(KEYS, code)) return
      // Tab would leave the canvas.
      e.preventDefault?.()
      screens.hand = undefined
      if (dir) steer(dir.x, dir.y)
      else KEYS[code]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      // While one finger holds a car, the others do nothing.
      if (type === 'down' && !screens.hand && !levels.press(x, y) && screens.now === 'play')
        press(x, y, e.pointerId ?? 0)
      const { hand } = screens
      if (hand?.finger !== (e.pointerId ?? 0)) return
      const { car, from, range } = hand
      const at = clamp(car.at + (along(car, x, y) - from) / PARK.size, ...range)
      view.at[game.cars.indexOf(car)] = at
      if (type !== 'up') return
      screens.hand = undefined
      if (!e.lost) move(car, Math.round(at))
    },

    // The move that a hint is about to make may be the last one.
    decided: () => screens.now === 'exit' || (screens.now === 'play' && !!hinted) || levels.decided(),
  }
}

Arcade.register({
  id: 'slide-out',
  title: 'Slide Out',
  category: 'Puzzle',
  icon: '🚗',
  color: '#d63031',
  description:
    'A jammed car park! Slide the cars and trucks along their lanes to clear a path so the red car can drive out of the exit. 20 levels, each with a proven best solution.',
  controls:
    'Drag a vehicle along its lane (or tap to select, then arrow keys). Z undo · H hint · R restart · Esc levels.',
  create,
})
