import type { Env, GameInstance, PointerInfo } from '../../contract'
import { STAR_GOLD } from '../../kit/basics/draw'
import type { Point } from '../../kit/basics/geometry'
import { makePack, starText } from '../../kit/levels/pack'
import { liftFinger } from '../../kit/menu/buttons'
import { strays } from '../../kit/play/drag'
import { advance, COLS, drawBackground, drawBoard, drawPieces, makeView, pieceAt, snap, VIOLET } from './draw'
import { LEVELS } from './levels'
import * as rules from './rules'

/** Cells by which a piece floats above the finger that would hide it. */
const LIFT = 0.6
/** Pixels around a piece that still take hold of it. */
const NEAR = 3
const NEAR_FINGER = 24
/** A piece dropped left of here was meant for the board. */
const BOARD_SIDE = 495
const GOLD = '#ffeaa7'

/** A held piece. */
type Hand = {
  piece: rules.Piece
  finger: number
  /** Where it was pressed on the canvas, and which point of it, in cells, stays with the pointer. */
  from: Point
  grab: Point
  moved: boolean
}

function create(env: Env): GameInstance {
  const { fx, sfx, text, W } = env
  const levels = makePack<never, Hand>(env, {
    count: LEVELS.length,
    start,
    closing: 'Every outline filled!',
    plain: '#33234a',
    hot: '#4b3466',
    edge: 'rgba(214,168,255,0.5)',
    size: 16,
  })
  const { button, screens } = levels
  let game = rules.newGame(LEVELS[0], env)
  let view = makeView(game)

  function start(i: number) {
    game = rules.newGame(LEVELS[i], env)
    view = makeView(game)
    levels.begin(i)
    status()
  }

  function status() {
    const { level, pieces } = game
    const placed = `Placed ${pieces.filter(({ at }) => at).length}/${pieces.length}`
    env.setStatus(`Level ${levels.level + 1}/${LEVELS.length} · ${level.name} · ${placed}`)
  }

  function changed() {
    status()
    if (rules.solved(game)) win()
  }

  /** Leaves the held piece to glide back to where it came from. */
  function letGo() {
    const { hand } = screens
    screens.hand = undefined
    if (hand) rules.settle(game, hand.piece)
  }

  function change(by: typeof rules.rot) {
    const held = screens.hand?.piece
    const piece = held ?? view.selected
    if (!piece) return
    piece.cells = by(piece.cells)
    if (by === rules.rot) view.places[piece.k].turn -= Math.PI / 2
    if (!held) rules.settle(game, piece)
    sfx('blip')
    status()
  }

  function drop(piece: rules.Piece) {
    const at = snap(view, piece)
    const place = view.places[piece.k]
    piece.at = rules.fits(game, piece, at) ? at : undefined
    sfx(piece.at || place.x >= BOARD_SIDE ? 'blip' : 'hit')
    for (const cell of rules.covered(piece)) {
      const { x, y } = centre(cell)
      fx.burst(x, y, COLS[piece.k], 3, 60, { gravity: 0, size: 3 })
    }
    changed()
  }

  function centre({ x, y }: Point): Point {
    const { left, top, size } = view.grid
    return { x: left + (x + 0.5) * size, y: top + (y + 0.5) * size }
  }

  function hint() {
    letGo()
    const piece = rules.hint(game)
    if (!piece?.at) return
    const { x, y } = centre(piece.at)
    const half = view.grid.size / 2
    sfx('jump')
    fx.burst(x + half, y + half, GOLD, 16, 140, { gravity: 0 })
    changed()
  }

  function takeBack(pieces: (rules.Piece | undefined)[]) {
    letGo()
    for (const piece of pieces) if (piece) piece.at = undefined
    status()
  }

  function win() {
    const { grid } = view
    const points = rules.pointsFor(game, levels.level)
    env.addScore(points)
    sfx('win')
    fx.flash(VIOLET, 0.2)
    for (const piece of game.pieces) {
      const { x, y } = centre(rules.covered(piece)[0])
      fx.burst(x, y, [COLS[piece.k], '#fff'], 12, 200, { up: 80 })
    }
    fx.text(grid.left + (grid.w * grid.size) / 2, grid.top - 20, `Perfect fit! +${points}`, '#fff', 28)
    view.selected = undefined
    levels.finish(true, rules.starsFor(game))
  }

  const turn = () => change(rules.rot)
  const mirror = () => change(rules.flip)
  const reset = () => takeBack(game.pieces)
  const KEYS: Record<string, () => void> = {
    KeyR: turn,
    Space: turn,
    KeyF: mirror,
    KeyH: hint,
    Backspace: () => takeBack([view.selected]),
  }

  function press(x: number, y: number, { button, pointerId: finger = 0, pointerType }: PointerInfo) {
    const isTouch = pointerType === 'touch'
    const piece = pieceAt(game, view, x, y, NEAR) ?? (isTouch ? pieceAt(game, view, x, y, NEAR_FINGER) : undefined)
    if (!piece) return
    view.selected = piece
    if (button === 2) return mirror()
    const place = view.places[piece.k]
    const grab = { x: (x - place.x) / place.s, y: (y - place.y) / place.s + (isTouch ? LIFT : 0) }
    screens.hand = { piece, finger, from: { x, y }, grab, moved: false }
  }

  function drag(hand: Hand, x: number, y: number, e: PointerInfo) {
    const { piece, from, grab } = hand
    if (!hand.moved) {
      if (!strays(x - from.x, y - from.y, e)) return
      hand.moved = true
      rules.raise(game, piece)
    }
    const { size } = view.grid
    Object.assign(view.places[piece.k], { x: x - grab.x * size, y: y - grab.y * size, s: size })
  }

  function drawMenu() {
    text('SHAPE FIT', W / 2, 60, 44, VIOLET)
    text('Fill each outline exactly with its set of block pieces', W / 2, 98, 17, '#e3d3f5')
    LEVELS.forEach(({ name }, i) => {
      const at = { x: 130 + 140 * (i % 4), y: 135 + 125 * Math.floor(i / 4), w: 120, h: 105 }
      const look = { open: '#3d2a5c', shut: '#17111f', number: [26, 24], stars: [80, 15], gold: GOLD } as const
      if (levels.tile(i, at, look)) text(name, at.x + 60, at.y + 54, 14, '#e3d3f5')
    })
  }

  function drawResult() {
    levels.sheet(
      { x: 520, y: 200, w: 265, h: 210 },
      () => {
        text('Perfect fit!', 652.5, 240, 28, VIOLET)
        text(starText(rules.starsFor(game)), 652.5, 290, 36, STAR_GOLD)
        levels.onward({ x: 527.5, y: 340, w: 80, h: 42 }, 85)
      },
      { r: 18 },
    )
  }

  return {
    update(dt) {
      levels.step(dt)
      if (screens.now !== 'menu') advance(view, game, dt, screens.hand?.piece)
    },

    draw(ctx) {
      levels.clear()
      drawBackground(env)
      if (screens.now === 'menu') return drawMenu()
      const lifted = screens.hand?.moved ? screens.hand.piece : undefined
      drawBoard(ctx, game, view)
      drawPieces(ctx, game, view, lifted)
      text(`Level ${levels.level + 1} · ${game.level.name}`, 30, 36, 20, VIOLET, 'left')
      if (screens.now === 'result') return drawResult()
      button(515, 538, 86, 44, '⟳ Rotate', turn)
      button(609, 538, 86, 44, '⇋ Flip', mirror)
      button(703, 538, 87, 44, '💡 Hint', hint)
      button(330, 538, 86, 44, '☰ Levels', levels.menu)
      button(422, 538, 86, 44, '↺ Reset', reset)
    },

    key(code, down, e) {
      if (levels.key(code, down, e) || e.repeat) return
      if (Object.hasOwn(KEYS, code)) KEYS[code]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      // While one finger holds a piece, another may turn it with the buttons.
      if (type === 'down' && !levels.press(x, y) && screens.now === 'play' && !screens.hand) press(x, y, e)
      const { hand } = screens
      if (hand?.finger !== (e.pointerId ?? 0)) return
      if (type === 'move') drag(hand, x, y, e)
      if (type !== 'up') return
      if (e.lost) return letGo()
      screens.hand = undefined
      if (hand.moved) drop(hand.piece)
      else turn()
    },

    decided: levels.decided,
  }
}

Arcade.register({
  id: 'shape-fit',
  title: 'Shape Fit',
  category: 'Puzzle',
  icon: '🟪',
  color: '#a55eea',
  description:
    'Fit every block piece into the outline — no gaps, no overlaps. Rotate and flip pieces to make them fit. 12 hand-drawn outlines, each checked by an exact solver.',
  controls:
    'Drag pieces onto the board. Tap a piece to rotate it; right-click (or the Flip button / F) to flip. R rotates while dragging. H hint · Esc levels.',
  create,
})
