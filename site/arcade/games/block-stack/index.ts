import type { Env, GameInstance } from '../../contract'
import { inside, type Point } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { makeBest } from '../../kit/levels/records'
import { makeTouches } from '../../kit/play/touches'
import * as draw from './draw'
import * as rules from './rules'

/** Seconds until a held key repeats, and from then on between two steps. */
const DELAY = 0.16
const REPEAT = 0.045
/** How far a finger travels to move the piece by one column, and how long a swipe down for a hard drop may take. */
const STEP = draw.CELL
const QUICK = 0.25
const NAMES = ['', 'SINGLE', 'DOUBLE', 'TRIPLE', 'QUAD!']

/** A finger on the well: where it went down, and up to where its way has been turned into steps. */
type Gesture = { start: Point; last: Point; since: number; moved: boolean }

function create(env: Env): GameInstance {
  const { fx, keys, sfx } = env
  const game = rules.newGame(env)
  const view = draw.makeView(env, game)
  const bestLines = makeBest(env, 'bestLines')
  /** The way of the held key, 0 for none, and the seconds until it repeats. */
  let das = { dir: 0, t: 0 }
  const touches = makeTouches<Gesture>()

  const status = () => env.setStatus(`Level ${game.level} · Lines ${game.lines}`)
  status()

  /** Shows, sounds and scores what has happened; then the next piece may be in. */
  function tell(events: rules.Event[]) {
    for (const event of events) {
      if ('points' in event) env.addScore(event.points)
      if (event.kind === 'dropped') dropped(event.piece, event.from)
      else if (event.kind === 'locked') {
        sfx('hit')
        view.landT = 0.12
      } else if (event.kind === 'clear') cleared(event)
      else if (event.kind === 'level') levelUp()
      else if (event.kind === 'over') over()
    }
    draw.meet(view, game)
  }

  function dropped(piece: rules.Piece, from: number) {
    const rows = piece.y - from
    view.y = piece.y
    if (rows > 0) draw.streak(view, piece, from)
    if (rows > 2) {
      for (const { x, y } of rules.cellsOf(piece)) {
        const dust = { size: 3, gravity: 200, up: 60 }
        fx.burst(middle(x), draw.WY + (y + 1) * draw.CELL, draw.COL[piece.letter], 2, 90, dust)
      }
    }
    fx.shake(Math.min(5, 2 + 0.15 * rows), 0.1)
  }

  const middle = (column: number) => draw.WX + (column + 0.5) * draw.CELL

  function cleared({ rows, points, combo, b2b, perfect }: rules.Clear) {
    const four = rows.length === 4
    const x = 400
    const top = draw.WY + rows[0].y * draw.CELL
    for (const { y, letters } of rows) {
      letters.forEach((letter, column) => {
        const bits = { shape: 'square', size: 5, gravity: 600, up: 120 } as const
        fx.burst(middle(column), draw.WY + (y + 0.5) * draw.CELL, [draw.COL[letter], '#fff'], 3, 200, bits)
      })
      view.flashes.push({ row: y, t: 0.25 })
    }
    view.landT = 0.12
    view.rowsBump = 0.25
    sfx(four ? 'win' : 'score')
    fx.text(x, top, `${NAMES[rows.length]} +${points}`, four ? draw.YELLOW : '#fff', 18 + 4 * rows.length)
    if (combo > 0) fx.text(x, top + 30, `COMBO x${combo + 1}`, draw.CYAN, 20)
    if (b2b) fx.text(x, top - 34, 'BACK-TO-BACK x1.5', draw.PINK, 22)
    fx.shake(four ? 8 : 2 + rows.length, four ? 0.3 : 0.15)
    if (four) fx.flash('#fff', 0.12)
    if (perfect) {
      fx.text(x, 300, 'PERFECT CLEAR!', '#4ade80', 30)
      fx.flash('#4ade80', 0.2)
    }
    status()
    bestLines.beat(game.lines)
  }

  function levelUp() {
    sfx('win')
    view.banner = 1.8
    view.lvlFlash = 0.6
    fx.burst(400, 275, [draw.YELLOW, draw.CYAN, '#c084fc', '#fff'], 40, 320, { gravity: 200, shape: 'spark' })
  }

  function over() {
    fx.shake(10, 0.5)
    fx.flash('#ff3030', 0.25)
    env.gameOver(`Stacked out at level ${game.level} with ${plural(game.lines, 'line')}`)
  }

  function slide(dir: number) {
    rules.shift(game, dir)
    das = { dir, t: DELAY }
  }
  const turn = (dir: 1 | -1) => {
    if (rules.rotate(game, dir)) sfx('blip')
  }
  const drop = () => tell(rules.hardDrop(game))
  function hold() {
    const events = rules.hold(game)
    if (!events) return
    sfx('jump')
    tell(events)
  }
  const left = () => slide(-1)
  const right = () => slide(1)
  const clockwise = () => turn(1)
  const KEYS: Record<string, () => void> = {
    ArrowLeft: left,
    KeyA: left,
    ArrowRight: right,
    KeyD: right,
    ArrowUp: clockwise,
    KeyX: clockwise,
    KeyW: clockwise,
    KeyZ: () => turn(-1),
    Space: drop,
    KeyC: hold,
    ShiftLeft: hold,
    ShiftRight: hold,
  }

  /** Turns the way of the finger into steps of the piece. */
  function drag(gesture: Gesture, x: number, y: number) {
    const { last } = gesture
    while (Math.abs(x - last.x) > STEP) {
      const dir = Math.sign(x - last.x)
      rules.shift(game, dir)
      last.x += dir * STEP
      gesture.moved = true
    }
    if (y - last.y <= 1.2 * STEP || view.time - gesture.since <= 0.12) return
    if (rules.fallRow(game)) env.addScore(1)
    last.y += STEP
    gesture.moved = true
  }

  /** What a finger meant is clear when it is lifted. */
  function release({ start, since, moved }: Gesture, x: number, y: number) {
    const dx = Math.abs(x - start.x)
    const dy = y - start.y
    if (dy > 70 && dy > 1.5 * dx && view.time - since < QUICK) drop()
    else if (dy < -60 && -dy > dx) hold()
    else if (!moved && dx < 15 && Math.abs(dy) < 15) turn(x < draw.WX ? -1 : 1)
  }

  return {
    update(dt) {
      draw.advance(view, game, env, dt)
      das.t -= dt
      while (das.dir && das.t <= 0) {
        rules.shift(game, das.dir)
        das.t += REPEAT
      }
      tell(rules.advance(game, dt, keys.ArrowDown || keys.KeyS))
    },

    draw: () => draw.drawGame(env, game, view, bestLines.value),

    key(code, down, { repeat }) {
      if (!down) {
        const dir = KEYS[code] === left ? -1 : KEYS[code] === right ? 1 : 0
        if (dir === das.dir) das.dir = 0
        return
      }
      if (repeat) return
      view.tipT = Math.min(view.tipT, 2)
      if (Object.hasOwn(KEYS, code)) KEYS[code]()
    },

    pointer(type, x, y, { pointerId: id = 0, lost }) {
      if (type === 'down') {
        if (inside(draw.HOLD, x, y)) return hold()
        touches.press(id, { start: { x, y }, last: { x, y }, since: view.time, moved: false })
        return
      }
      const gesture = type === 'move' ? touches.of(id) : touches.release(id, lost)
      if (gesture) type === 'move' ? drag(gesture, x, y) : release(gesture, x, y)
    },
  }
}

Arcade.register({
  id: 'block-stack',
  title: 'Block Stack',
  category: 'Arcade',
  icon: '🧱',
  color: '#ff6b81',
  description:
    'Rotate and drop falling four-square pieces. Fill rows to clear them, chain clears for combos, hold a piece for later. The pace quickens every level.',
  controls:
    'Left/Right move, Up/X rotate, Z rotate back, Down soft drop, Space hard drop, C/Shift hold. Touch: drag to move, tap to rotate, swipe down to drop, tap HOLD box.',
  touchPad: true,
  create,
})
