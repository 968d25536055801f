import type { Env, GameInstance } from '../../contract'
import { fillBox, STAR_GOLD } from '../../kit/basics/draw'
import { inside } from '../../kit/basics/geometry'
import { cellAt, centre } from '../../kit/basics/grid'
import { makePack, starText } from '../../kit/levels/pack'
import { liftFinger } from '../../kit/menu/buttons'
import { advance, colorButton, drawBackground, drawBoard, drawSide, GREEN, makeView, PAL, sweep } from './draw'
import * as rules from './rules'

const LEVELS = 20

/** A finger on the board covers the small squares: it slides to the one it means, whose colour counts when it lifts. */
type Hand = { finger: number; color: number }

function create(env: Env): GameInstance {
  const { ctx, fx, sfx, text, W } = env
  const levels = makePack<never, Hand>(env, {
    count: LEVELS,
    start,
    closing: `All ${LEVELS} boards flooded!`,
    plain: '#173832',
    hot: '#235048',
    edge: 'rgba(125,255,207,0.5)',
  })
  const { button, screens } = levels
  const made: rules.Level[] = []
  let game = rules.newGame((made[0] = rules.gen(0)))
  let view = makeView(game)

  function start(i: number) {
    made[i] ??= rules.gen(i)
    game = rules.newGame(made[i])
    view = makeView(game)
    levels.begin(i)
    status()
  }

  function status() {
    const moves = `Moves ${game.moves}/${game.level.limit}`
    env.setStatus(`Level ${levels.level + 1}/${LEVELS} · ${moves} · Flooded ${rules.flooded(game)}%`)
  }

  function pick(c: number) {
    const move = screens.now === 'play' && rules.pick(game, c)
    if (!move) return
    const { n, limit } = game.level
    const gained = move.gained.length
    sweep(view, n, move.flooded)
    sfx(gained > n ? 'score' : 'blip')
    if (gained) env.addScore(gained)
    if (gained >= n) {
      const { x, y } = centre(view.grid, move.gained[0])
      fx.text(x, y, `+${gained}`, PAL[c], 20)
    }
    status()
    if (rules.done(game.board)) win()
    else if (game.moves >= limit) {
      sfx('die')
      fx.shake(6, 0.3)
      levels.finish(false)
    }
  }

  function win() {
    const color = PAL[game.board[0]]
    const points = 100 + 20 * levels.level + 40 * (game.level.limit - game.moves)
    env.addScore(points)
    sfx('win')
    fx.flash(color, 0.2)
    for (let i = 0; i < 6; i++) fx.burst(env.rand(60, 490), env.rand(90, 520), [color, '#fff'], 14, 200)
    fx.text(260, 300, `Flooded! +${points}`, '#fff', 30)
    levels.finish(true, rules.starsFor(game))
  }

  function undo() {
    if (!rules.undo(game)) return
    view.delay.fill(0)
    sfx('hit')
    status()
  }

  function hint() {
    rules.hint(game)
    sfx('jump')
  }

  const KEYS: Record<string, () => void> = { KeyZ: undo, KeyU: undo, KeyH: hint, KeyR: levels.again }

  function drawMenu() {
    text('COLOR FLOOD', W / 2, 60, 44, GREEN)
    text('Flood the whole board from the corner within the move limit', W / 2, 98, 17, '#bfe5da')
    for (let i = 0; i < LEVELS; i++) {
      const at = { x: 115 + 118 * (i % 5), y: 135 + 100 * Math.floor(i / 5), w: 100, h: 82 }
      levels.tile(i, at, { open: '#1f5a4c', shut: '#10211e', stars: [60, 15] })
    }
  }

  function drawResult() {
    const { won } = levels
    ctx.save()
    ctx.globalAlpha = Math.min(1, 2 * screens.t)
    fillBox(ctx, 530, 420, 250, 160, 16, 'rgba(0,0,0,0.75)')
    text(won ? 'Board flooded!' : 'Out of moves', 655, 448, 22, won ? GREEN : '#ff6b6b')
    if (won) text(starText(rules.starsFor(game)), 655, 482, 26, STAR_GOLD)
    levels.onward({ x: 545, y: 515, w: 70, h: 42 }, 80, ['☰', '↺', '▶'])
    ctx.restore()
  }

  return {
    update(dt) {
      levels.step(dt)
      if (screens.now !== 'menu') advance(view, game, dt)
    },

    draw() {
      levels.clear()
      drawBackground(env)
      if (screens.now === 'menu') return drawMenu()
      drawBoard(ctx, game, view)
      drawSide(env, game, levels.level, view.t, screens.hand?.color)
      if (screens.now === 'result') return drawResult()
      button(550, 430, 105, 42, '↶ Undo', undo)
      button(665, 430, 105, 42, '💡 Hint', hint)
      button(550, 482, 105, 42, '↺ Restart', levels.again)
      button(665, 482, 105, 42, '☰ Levels', levels.menu)
    },

    key(code, down, e) {
      if (levels.key(code, down, e)) return
      if (code.startsWith('Digit')) pick(Number(code.slice(5)) - 1)
      else if (Object.hasOwn(KEYS, code) && (!e.repeat || KEYS[code] === undo)) KEYS[code]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      const color = game.board[cellAt(view.grid, x, y)] ?? -1
      if (type === 'down') {
        if (levels.press(x, y) || screens.now !== 'play') return
        for (let c = 0; c < game.level.colors; c++) if (inside(colorButton(c), x, y)) return pick(c)
        if (e.pointerType !== 'touch') return pick(color)
        if (color >= 0) screens.hand ??= { finger: e.pointerId ?? 0, color }
      }
      const { hand } = screens
      if (hand?.finger !== (e.pointerId ?? 0)) return
      hand.color = color
      if (type !== 'up') return
      screens.hand = undefined
      if (!e.lost) pick(color)
    },

    decided: levels.decided,
  }
}

Arcade.register({
  id: 'color-flood',
  title: 'Color Flood',
  category: 'Puzzle',
  icon: '🌊',
  color: '#00b894',
  description:
    'Flood the board from the top-left corner: each pick recolours your region and swallows matching neighbours. Fill it all within the move limit. 20 levels.',
  controls: 'Tap a colour button (or a board square, or keys 1–6). Z undo · H hint · R restart · Esc levels.',
  create,
})
