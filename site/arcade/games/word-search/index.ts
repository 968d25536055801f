import type { Env, GameInstance } from '../../contract'
import { apart, type Point } from '../../kit/basics/geometry'
import { cellAt, centre } from '../../kit/basics/grid'
import { clamp } from '../../kit/basics/number'
import { asTime, makeFinishes, tick } from '../../kit/levels/times'
import { liftFinger, makeFlatButtons } from '../../kit/menu/buttons'
import { choose, drawChoices } from '../../kit/menu/choices'
import { makeScreens } from '../../kit/menu/screens'
import { floatNear } from '../../kit/play/hud'
import * as draw from './draw'
import * as rules from './rules'
import { THEMES } from './themes'

const { MODES } = rules
/** Seconds for which the solved grid shows. */
const END_PAUSE = 1.6
const HINT_COST = 15
const HINT_TIME = 4
const SAND = '#ffeaa7'
const MENU = { picked: '#7a6230', other: '#4d3f1d', ink: '#ffeec4', size: 22 }
const WAYS: Record<number, string> = { 3: 'Forwards & diagonal', 5: 'Some backwards', 8: 'All 8 directions' }

/** A finger that meant to touch a letter may come down this far from its middle. */
const REACH = 36

/** A drag: the cells in which it began and is now, both also as points on the screen, and the finger that draws it. */
type Hand = { from: number; to: number; start: Point; end: Point; pointerId: number }

function create(env: Env): GameInstance {
  const { fx, sfx, text, W, H } = env
  const screens = makeScreens<'menu' | 'play' | 'done', Hand>(env, 'menu')
  const buttons = makeFlatButtons(env, { plain: '#4d3f1d', hot: '#6d5a2a', edge: 'rgba(253,203,110,0.5)' })
  const finishes = makeFinishes(env, MODES.length, 'solved')
  let mode = 0
  let game: rules.Game
  let view: draw.View

  function status() {
    if (screens.now === 'menu') return env.setStatus('Choose a grid size')
    const { theme, words, found, time } = game
    env.setStatus(`${MODES[mode].name} · Theme: ${theme} · Found ${found.length}/${words.length} · ${asTime(time)}`)
  }

  function start(size: number) {
    mode = size
    game = rules.newGame(size, env)
    view = draw.makeView(game)
    screens.go('play')
    status()
  }

  function toMenu() {
    if (screens.finish() || screens.now === 'done') return
    screens.go('menu')
    status()
  }

  const dragged = () => (screens.hand ? rules.line(game.n, screens.hand.from, screens.hand.to) : [])

  /** The hidden word whose first and last letter lie within a finger's reach of the drag's ends. */
  function meant({ start, end }: Hand): rules.Word | undefined {
    return game.words.find(({ found, cells }) => {
      const [first, last] = [cells[0], cells[cells.length - 1]].map(cell => centre(view.grid, cell))
      const joins = (a: Point, b: Point) => apart(start, a) < REACH && apart(end, b) < REACH
      return !found && (joins(first, last) || joins(last, first))
    })
  }

  function release(hand: Hand, byFinger: boolean) {
    const cells = dragged()
    screens.hand = undefined
    if (cells.length < 2) return
    const near = byFinger ? meant(hand) : undefined
    const word = rules.find(game, cells) ?? (near && rules.find(game, near.cells))
    if (word) return praise(word)
    sfx('hit')
    view.missed.push({ cells, left: 0.35 })
  }

  function praise(word: rules.Word) {
    const points = rules.worthOf(word)
    const at = word.cells.map(cell => centre(view.grid, cell))
    const [first, last] = [at[0], at[at.length - 1]]
    env.addScore(points)
    sfx('score')
    view.hint.left = 0
    floatNear(env, (first.x + last.x) / 2, (first.y + last.y) / 2, `${word.text} +${points}`, '#fff', 22)
    const color = draw.MARKERS[game.found.length - 1]
    for (const { x, y } of at) fx.burst(x, y, color, 5, 110, { gravity: 0 })
    if (rules.isDone(game)) finish()
    status()
  }

  function finish() {
    const bonus = rules.bonus(game)
    screens.go('done')
    env.addScore(bonus)
    finishes.add(mode, game.time)
    sfx('win')
    fx.flash(SAND, 0.25)
    fx.text(W / 2, H / 2, `All found! +${bonus}`, SAND, 36)
    for (let i = 0; i < 8; i++) fx.burst(env.rand(0, W), env.rand(0, 0.6 * H), draw.MARKERS, 16, 240)
  }

  function hint() {
    const hidden = game.words.filter(({ found }) => !found)
    view.hint = { cell: hidden[env.randInt(0, hidden.length - 1)].cells[0], left: HINT_TIME }
    env.addScore(-Math.min(HINT_COST, env.getScore()))
    sfx('jump')
  }

  function drawMenu() {
    text('WORD SEARCH', W / 2, 90, 48, draw.GOLD)
    text(`A fresh themed grid every game · ${THEMES.length} themes built in`, W / 2, 135, 17)
    const choices = MODES.map(({ name, n, words, ways }, i) => ({
      name: `${name} · ${n}×${n} · ${words} words`,
      record: WAYS[ways] + (finishes.best[i] ? ` · Best ${asTime(finishes.best[i])}` : ''),
    }))
    drawChoices(env, buttons, choices, mode, start, MENU)
  }

  return {
    update(dt) {
      screens.step(dt)
      if (screens.now === 'menu') return
      draw.advance(view, dt)
      if (screens.now === 'play' && tick(game, dt)) status()
      if (screens.now === 'done' && screens.t >= END_PAUSE) {
        env.win(`${game.theme} grid solved in ${asTime(game.time)}!`)
      }
    },

    draw(ctx) {
      buttons.clear()
      draw.drawBackground(ctx)
      if (screens.now === 'menu') return drawMenu()
      draw.drawGrid(ctx, game, view, dragged())
      draw.drawList(env, game)
      if (screens.now === 'done') return
      buttons.button(550, 470, 115, 46, '💡 Hint', hint)
      buttons.button(675, 470, 115, 46, '☰ Menu', toMenu)
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down || e.repeat) return
      if (screens.now === 'menu') return choose(code, mode, start)
      if (code === 'Escape') {
        e.preventDefault?.()
        toMenu()
      } else if (code === 'KeyH' && screens.now === 'play') hint()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      const { pointerId = 0, lost } = e
      if (type === 'down') {
        if (screens.hand || screens.now === 'done' || buttons.press(x, y) || screens.now === 'menu') return
        const cell = cellAt(view.grid, x, y)
        if (cell < 0) return
        screens.hand = { from: cell, to: cell, start: { x, y }, end: { x, y }, pointerId }
        return sfx('blip')
      }
      const { hand } = screens
      if (hand?.pointerId !== pointerId) return
      hand.end = { x, y }
      if (lost) screens.hand = undefined
      else if (type === 'up') release(hand, e.pointerType === 'touch')
      if (type === 'up') return
      // Beside the grid a drag goes on along its border.
      const { left, top, size, w } = view.grid
      hand.to = cellAt(view.grid, clamp(x, left, left + w * size - 1), clamp(y, top, top + w * size - 1))
    },
    decided: () => screens.now === 'done',
  }
}

Arcade.register({
  id: 'word-search',
  title: 'Word Search',
  category: 'Puzzle',
  icon: '🔎',
  color: '#fdcb6e',
  description:
    'Find every hidden word from the theme list. Words run in straight lines — across, down, diagonally and (on harder grids) backwards.',
  controls: 'Drag from the first letter to the last (any of 8 directions). 💡 hint shows a first letter. Esc menu.',
  create,
})
