import type { Env, GameInstance } from '../../contract'
import { asTime, makeFinishes, tick } from '../../kit/levels/times'
import { liftFinger, makeFlatButtons } from '../../kit/menu/buttons'
import { choose, drawChoices } from '../../kit/menu/choices'
import { makeScreens } from '../../kit/menu/screens'
import { advance, BUTTONS, CORAL, frameOf, makePainter, placeOf, SAND, tileAt, type View } from './draw'
import { LAYOUTS } from './layouts'
import * as rules from './rules'

const { COST, MOST_COMBO } = rules
/** Seconds between the last pair and the end of the round. */
const END_PAUSE = 1.5
const GOLD = '#ffe066'
const MENU = { picked: '#7a3d2a', other: '#4a2419', ink: '#ffe1c8' }
const COUNTS = LAYOUTS.map((_, i) => rules.build(i).length)

function create(env: Env): GameInstance {
  const { fx, sfx, W, H } = env
  const paint = makePainter(env)
  const buttons = makeFlatButtons(env, BUTTONS)
  const screens = makeScreens<'menu' | 'play' | 'done'>(env, 'menu')
  /** For each layout the fastest clear in seconds, 0 for none, and how often it was cleared. */
  const finishes = makeFinishes(env, LAYOUTS.length, 'wins')
  let game = rules.newGame(0, env)
  let view: View = { t: 0, frame: frameOf(game.tiles), gone: [], shaking: new Map() }

  function status() {
    if (screens.now === 'menu') return env.setStatus('Choose a layout')
    const { layout, tiles, pairs, time } = game
    const counts = `Tiles left ${tiles.length} · Moves available ${pairs.length}`
    env.setStatus(`${LAYOUTS[layout].name} · ${counts} · ${asTime(time)}`)
  }

  function start(layout: number) {
    game = rules.newGame(layout, env)
    view = { ...view, frame: frameOf(game.tiles), gone: [], shaking: new Map() }
    screens.go('play')
    status()
  }

  function toMenu() {
    if (screens.finish() || screens.now === 'done') return
    screens.go('menu')
    status()
  }

  /** Help never costs more than the player has. */
  const pay = (cost: number) => env.addScore(-Math.min(cost, env.getScore()))

  function press(tile: rules.Tile) {
    const done = rules.press(game, tile)
    if (done.kind === 'blocked') {
      sfx('hit')
      view.shaking.set(tile, 0.3)
    } else if (done.kind === 'selected') sfx('blip')
    else if (done.kind === 'match') take(done.pair, done.points)
  }

  function take(pair: rules.Pair, points: number) {
    env.addScore(points)
    sfx('score')
    for (const tile of pair) {
      const { x, y, w, h } = placeOf(view.frame, tile)
      view.gone.push({ tile, age: 0 })
      fx.burst(x + w / 2, y + h / 2, [SAND, '#fff', CORAL], 12, 180, { gravity: 0 })
    }
    const { x, y, w } = placeOf(view.frame, pair[1])
    if (game.combo >= 2) fx.text(x + w / 2, y, `+${points} x${Math.min(game.combo, MOST_COMBO)}`, GOLD, 20)
    else fx.text(x + w / 2, y, `+${points}`, '#fff', 20)
    status()
    if (!game.tiles.length) finish()
  }

  function finish() {
    const { layout, time } = game
    const bonus = rules.bonus(game)
    env.addScore(bonus)
    screens.go('done')
    finishes.add(layout, time)
    fx.flash(SAND, 0.25)
    fx.text(W / 2, H / 2, `Cleared! +${bonus}`, GOLD, 34)
    for (let i = 0; i < 8; i++) fx.burst(env.rand(0, W), env.rand(0, 0.6 * H), [GOLD, CORAL, '#fff'], 16, 240)
  }

  function hint() {
    if (!game.pairs.length) return
    game.hint = game.pairs[env.randInt(0, game.pairs.length - 1)]
    pay(COST.hint)
    sfx('jump')
  }

  function shuffle() {
    const dealt = rules.shuffle(game, env)
    pay(COST.shuffle)
    sfx('boom')
    fx.shake(4, 0.2)
    for (const tile of game.tiles) view.shaking.set(tile, 0.25)
    if (!dealt) fx.text(W / 2, H - 80, 'No order clears these tiles — undo!', '#ffb3a7', 18)
    status()
  }

  function undo() {
    const pair = rules.undo(game)
    if (!pair) return
    view.gone = view.gone.filter(({ tile }) => !pair.includes(tile))
    pay(COST.undo)
    sfx('hit')
    status()
  }

  const KEYS: Record<string, () => void> = { KeyH: hint, KeyS: shuffle, KeyZ: undo, KeyU: undo }

  function drawMenu() {
    paint.title()
    const choices = LAYOUTS.map(({ name }, i) => ({
      name: `${name} · ${COUNTS[i]} tiles`,
      record: `${finishes.best[i] ? `Best ${asTime(finishes.best[i])} · ` : ''}Cleared ${finishes.times[i]}×`,
    }))
    drawChoices(env, buttons, choices, game.layout, start, MENU)
  }

  function drawButtons() {
    const blink = Math.floor(3 * view.t) % 2 ? '#c0392b' : '#8e2b20'
    buttons.button(400, 20, 86, 34, '💡 Hint', hint, undefined, 15)
    buttons.button(492, 20, 96, 34, '🔀 Shuffle', shuffle, rules.isStuck(game) ? blink : undefined, 15)
    buttons.button(594, 20, 86, 34, '↶ Undo', undo, undefined, 15)
    buttons.button(686, 20, 86, 34, '☰ Menu', toMenu, undefined, 15)
  }

  return {
    update(dt) {
      screens.step(dt)
      advance(view, dt)
      if (screens.now === 'play' && tick(game, dt)) status()
      if (screens.now === 'done' && screens.t >= END_PAUSE) {
        env.win(`${LAYOUTS[game.layout].name} cleared in ${asTime(game.time)}!`)
      }
    },

    draw() {
      buttons.clear()
      paint.background()
      if (screens.now === 'menu') return drawMenu()
      paint.table(game, view, screens.now === 'play')
      if (screens.now === 'play') drawButtons()
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down || e.repeat) return
      if (screens.now === 'menu') return choose(code, game.layout, start)
      if (code === 'Escape') {
        e.preventDefault?.()
        toMenu()
      } else if (screens.now === 'play' && Object.hasOwn(KEYS, code)) KEYS[code]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      if (type !== 'down' || screens.now === 'done' || buttons.press(x, y) || screens.now === 'menu') return
      const tile = tileAt(view.frame, game.tiles, { x, y })
      if (tile) press(tile)
      else game.selected = undefined
    },
    decided: () => screens.now === 'done',
  }
}

Arcade.register({
  id: 'tile-pairs',
  title: 'Tile Pairs',
  category: 'Puzzle',
  icon: '🀄',
  color: '#e17055',
  description:
    'Clear the stacked tiles two at a time. A tile is free when nothing lies on top of it and its left or right side is open. Every deal is guaranteed solvable.',
  controls: 'Tap two matching free tiles. H hint · S shuffle · Z undo · Esc layouts.',
  create,
})
