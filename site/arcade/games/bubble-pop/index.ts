import type { Env, GameInstance } from '../../contract'
import { inside, under } from '../../kit/basics/geometry'
import { makeBest, makeBestList } from '../../kit/levels/records'
import { RESULT_WAIT } from '../../kit/levels/star-levels'
import { liftFinger } from '../../kit/menu/buttons'
import { makeScreens } from '../../kit/menu/screens'
import { makeCounter } from '../../kit/play/counter'
import { advance, CYAN, ENDLESS, follow, MENU_BTN, makePainter, makeView, NEXT, PALE, RES, SIX, TILE } from './draw'
import * as rules from './rules'

const { LAUNCHER, LEVELS } = rules

/** Pixels a second of a shot, and radians a second of the launcher when keys turn it. */
const SPEED = 1000
const TURN = 1.6
/** A pointer above this line aims. */
const AIM_ABOVE = LAUNCHER.y - 10
/** Seconds between the shot that decides a board and its end. */
const PAUSE = { clear: 1.4, lost: 1.1 }

const SIDE: Record<string, number> = { ArrowLeft: -1, KeyA: -1, ArrowRight: 1, KeyD: 1 }

/** A shot on its way: what it still has to fly in this frame, and its steps so far. */
type Flight = rules.Shot & { ahead: number; steps: number }

function create(env: Env): GameInstance {
  const { fx, sfx, rand, randInt, W } = env
  const counter = makeCounter(env)
  const paint = makePainter(env, counter)
  /** The hand is the pointer whose release fires. */
  const screens = makeScreens<'menu' | 'play' | 'result', number>(env, 'menu')
  const best = makeBestList(env, 'stars', LEVELS, 3)
  const stars = best.values
  const endlessBest = makeBest(env, 'endlessBest')

  let t = 0
  let endless = false
  let level = 0
  let board = rules.makeBoard(0, randInt)
  let view = makeView(0)
  let angle = -Math.PI / 2
  /** −1 or 1 while a key turns the launcher. */
  let turn = 0
  let shot: Flight | undefined
  /** How the board ended, and the seconds until that counts. */
  let end: keyof typeof PAUSE | undefined
  let endT = 0
  /** Stars of the last result; 0 for a lost level. */
  let earned = 0
  status()

  function status() {
    if (screens.now === 'menu') return env.setStatus('Pick a level or Endless')
    const { shots, dropEvery } = board
    const where = endless ? `Endless · board ${level + 1}` : `Level ${level + 1}`
    env.setStatus(`${where}   Shots: ${shots}   Ceiling drops in ${dropEvery - (shots % dropEvery)}`)
  }

  function hang(i: number) {
    level = i
    board = rules.makeBoard(i, randInt, endless ? Math.random : undefined)
    view = makeView(view.tipT)
    shot = end = undefined
    status()
  }

  function begin(inEndless: boolean, i: number) {
    endless = inEndless
    turn = 0
    env.setScore(0)
    counter.reset()
    view.tipT = 6
    screens.go('play')
    hang(i)
  }

  function toMenu() {
    if (screens.finish()) return
    screens.go('menu')
    status()
  }

  // The launcher

  const ready = () => !shot && !end

  function fire() {
    if (!ready()) return
    shot = { ...rules.launch(angle), ahead: 0, steps: 0 }
    view.trail = []
    view.trailColor = board.current
    view.kick = 1
    view.tipT = Math.min(view.tipT, 0.5)
    sfx('shoot')
  }

  function swap() {
    if (!ready()) return
    rules.swap(board)
    view.swapT = 1
    sfx('jump')
  }

  function aim(x: number, y: number) {
    if (y < AIM_ABOVE) angle = rules.limit(Math.atan2(y - LAUNCHER.y, x - LAUNCHER.x))
  }

  function fly(flight: Flight, dt: number) {
    flight.ahead += SPEED * dt
    while (flight.ahead >= rules.STEP) {
      flight.ahead -= rules.STEP
      const met = rules.fly(board, flight)
      if (met === 'stop') return land(flight)
      if (met === 'wall') sfx('blip')
      if (++flight.steps % 3 === 0) follow(view, flight)
    }
  }

  // Landing

  function land({ x, y }: rules.Shot) {
    shot = undefined
    const landing = rules.land(board, { x, y }, randInt)
    if (!landing) return
    const at = rules.centre(landing, view.drop)
    if (landing.rainbow) fx.burst(at.x, at.y, SIX, 16, 200, { gravity: 0, life: 0.5, shape: 'spark' })
    for (const cell of landing.touched) {
      const to = rules.centre(cell, view.drop)
      const way = env.dist(at.x, at.y, to.x, to.y)
      view.wobbles.push({ ...cell, t: 1, dx: (to.x - at.x) / way, dy: (to.y - at.y) / way })
    }
    if (landing.group.length) pop(landing)
    else sfx('blip')
    if (landing.lowered) {
      sfx('boom')
      fx.shake(5, 0.25)
    }
    if (landing.earned) {
      fx.text(LAUNCHER.x + 80, LAUNCHER.y - 40, '🌈 Rainbow bubble!', '#fff', 20)
      sfx('win')
      view.rainbowT = 3
    }
    status()
    if (landing.end) decide(landing.end)
  }

  function pop(landing: rules.Landing) {
    const { group, dropped, multiplier, points } = landing
    const { x, y } = rules.centre(landing, view.drop)
    group.forEach((bubble, k) => {
      view.pops.push({ ...rules.centre(bubble, view.drop), color: bubble.color, t: -0.03 * k })
    })
    for (const bubble of dropped) {
      const from = rules.centre(bubble, view.drop)
      view.falls.push({ ...from, color: bubble.color, vx: rand(-80, 80), vy: rand(-160, -20) })
    }
    env.addScore(points)
    const words = `+${points}${multiplier > 1 ? ` x${multiplier}` : ''}`
    fx.text(x, y, words, multiplier > 2 ? '#ffd84f' : '#fff', 22 + Math.min(12, group.length + dropped.length))
    if (dropped.length) fx.text(x, y + 34, `${dropped.length} dropped!`, '#7dffb0', 18)
    sfx(dropped.length ? 'score' : 'hit')
    if (Math.max(dropped.length, group.length) >= 6) fx.shake(6 + Math.min(8, dropped.length / 2), 0.3)
  }

  function decide(how: keyof typeof PAUSE) {
    end = how
    endT = PAUSE[how]
    if (how === 'lost') {
      fx.shake(10, 0.4)
      return sfx('die')
    }
    const bonus = 500 + (endless ? 300 * (level + 1) : 250 * rules.starsFor(board))
    env.addScore(bonus)
    fx.text(W / 2, 260, `Board clear! +${bonus}`, CYAN, 32)
    fx.flash(PALE, 0.2)
    sfx('win')
    for (let i = 0; i < 5; i++) {
      fx.burst(rand(rules.LEFT, rules.RIGHT), rand(60, 240), SIX, 20, 300, { life: 1.1 })
    }
  }

  function endBoard(won: boolean) {
    if (endless) return won ? hang(level + 1) : endRun()
    earned = won ? rules.starsFor(board) : 0
    best.beat(level, earned)
    screens.go('result')
    if (won && level === LEVELS - 1) env.win('All 15 bubble boards cleared!')
  }

  function endRun() {
    endlessBest.beat(env.getScore())
    env.gameOver(`Endless: reached board ${level + 1}`)
  }

  const hasNext = () => earned > 0 && level + 1 < LEVELS
  const goOn = () => begin(false, hasNext() ? level + 1 : level)

  // Input

  function menuPress(x: number, y: number) {
    if (inside(ENDLESS, x, y)) {
      sfx('score')
      return begin(true, 0)
    }
    const i = stars.findIndex((_, tile) => inside(TILE(tile), x, y))
    if (i < 0) return
    if (!paint.open(i, stars[i - 1])) return paint.refuse(x, y, '🔒 Clear the previous level', PALE)
    sfx('score')
    begin(false, i)
  }

  function press(x: number, y: number, id: number) {
    if (inside(MENU_BTN, x, y)) {
      sfx('blip')
      return toMenu()
    }
    if (env.dist(x, y, LAUNCHER.x, LAUNCHER.y) <= 34 || env.dist(x, y, NEXT.x, NEXT.y) <= 26) return swap()
    // The finger that aims goes on aiming.
    if (screens.hand !== undefined) return
    if (y < AIM_ABOVE) screens.hand = id
    aim(x, y)
  }

  const PLAY: Record<string, () => void> = {
    Space: fire,
    ArrowUp: fire,
    KeyW: fire,
    Escape: toMenu,
    KeyX: swap,
    ArrowDown: swap,
    ShiftLeft: swap,
    KeyS: swap,
  }

  return {
    update(dt) {
      t += dt
      screens.step(dt)
      if (screens.now === 'menu') return
      counter.step(dt)
      advance(view, board, env, dt)
      if (screens.now === 'play') angle = rules.limit(angle + turn * TURN * dt)
      if (shot) fly(shot, dt)
      else follow(view)
      if (screens.now === 'play' && end && (endT -= dt) <= 0) endBoard(end === 'clear')
    },

    draw() {
      if (screens.now === 'menu') return paint.menu(t, stars, endlessBest.value)
      // Drawn between two steps of its flight as well, or the shot would stutter.
      const flying = shot && { x: shot.x + shot.ahead * shot.dx, y: shot.y + shot.ahead * shot.dy }
      paint.play({ board, view, t, angle, shot: flying, playing: !end, endless, level, best: stars[level] })
      if (screens.now === 'result') paint.result(screens.t, board, earned, hasNext())
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e)) return
      if (code === 'Escape' && screens.now !== 'menu') e.preventDefault?.()
      const side = screens.now === 'play' && SIDE[code]
      if (side) {
        if (down) turn = side
        else if (turn === side) turn = 0
      }
      if (!down || e.repeat) return
      if (screens.now === 'play') return Object.hasOwn(PLAY, code) ? PLAY[code]() : undefined
      if (code !== 'Enter' && code !== 'Space') return
      if (screens.now === 'result') return goOn()
      const fresh = stars.indexOf(0)
      begin(false, fresh < 0 ? LEVELS - 1 : fresh)
    },

    pointer(type, x, y, e) {
      const { pointerId = 0, lost } = e
      liftFinger(env, type, e)
      if (screens.now === 'menu') {
        if (type === 'down') menuPress(x, y)
        return
      }
      if (screens.now === 'result') {
        const choice = type === 'down' && screens.t >= RESULT_WAIT && under(RES, x, y)
        if (choice) choice === 'levels' ? toMenu() : goOn()
        return
      }
      if (type === 'down') return press(x, y, pointerId)
      // Another finger neither aims nor fires.
      if (screens.hand !== undefined && screens.hand !== pointerId) return
      aim(x, y)
      if (type !== 'up') return
      const fires = !lost && screens.hand !== undefined && y < AIM_ABOVE
      screens.hand = undefined
      if (fires) fire()
    },

    /** Also while a shot is under way, which may end the board. */
    decided: () => screens.now === 'play' && !!(shot || end),
  }
}

Arcade.register({
  id: 'bubble-pop',
  title: 'Bubble Pop',
  category: 'Puzzle',
  icon: '🫧',
  color: '#00bcd4',
  description:
    'Aim and fire bubbles into the ceiling. Group three of a colour to pop them, drop whole clusters for big bonuses and earn rainbow bubbles. 15 levels plus Endless.',
  controls:
    'Drag/move to aim, release/click to fire. Arrows aim, Space fires. Tap the launcher (or X) to swap bubbles.',
  touchPad: true,
  create,
})
