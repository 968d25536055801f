import type { Env, GameInstance } from '../../contract'
import { inside, under } from '../../kit/basics/geometry'
import { moveCursor } from '../../kit/basics/grid'
import { isRecord, whole } from '../../kit/basics/saved'
import { starText } from '../../kit/levels/pack'
import { makeRecord } from '../../kit/levels/records'
import { liftFinger } from '../../kit/menu/buttons'
import { makeScreens } from '../../kit/menu/screens'
import { makeGlide } from '../../kit/play/counter'
import { dirOf } from '../../kit/play/steer'
import { advance, BTN, cardAt, centre, GOLD, hue, join, MCARD, makePainter, makeView } from './draw'
import * as rules from './rules'

const { MODES } = rules
/** Seconds between the last pair and the end of the round. */
const END_PAUSE = 1.6
const CONFETTI = ['#ff7ab6', GOLD, '#7dffb0', '#5fe0ff', '#b388ff']

function readBest(value: unknown): rules.Best | undefined {
  const moves = isRecord(value) ? whole(value.moves, 0) : 0
  if (!isRecord(value) || !moves) return undefined
  return { moves, time: whole(value.time, 0), stars: whole(value.stars, 0, 0, 3) }
}

const readRecords = (stored: unknown) =>
  MODES.map(({ name }) => (isRecord(stored) ? readBest(stored[name]) : undefined))

function create(env: Env): GameInstance {
  const { fx, sfx, rand, W } = env
  const score = makeGlide(env)
  const paint = makePainter(env, score)
  const screens = makeScreens<'menu' | 'play' | 'done'>(env, 'menu')
  const { value: records, change } = makeRecord(env, 'records', readRecords, list =>
    Object.fromEntries(MODES.flatMap(({ name }, i) => (list[i] ? [[name, list[i]]] : []))),
  )
  let mode = whole(env.load('mode'), 1, 0, MODES.length - 1)
  let game = rules.newGame(mode, env)
  let view = makeView(game)
  let newRecord = false

  function status() {
    if (screens.now === 'menu') return env.setStatus('Choose a board size')
    const { moves, pairs, total, streak } = game
    env.setStatus(`${MODES[mode].name}   Moves: ${moves}   Pairs: ${pairs}/${total}   Streak: ${streak}`)
  }

  function start(chosen: number) {
    mode = chosen
    env.save('mode', mode)
    game = rules.newGame(mode, env)
    view = makeView(game)
    newRecord = false
    score.reset()
    env.setScore(0)
    screens.go('play')
    status()
  }

  function toMenu() {
    // A won round stays won: leaving it only ends it sooner.
    if (screens.now === 'done') return end()
    screens.go('menu')
    status()
  }

  // What the player sees and hears of the rules

  function tell(events: rules.Event[]) {
    for (const event of events) {
      if (event.kind === 'turn') {
        sfx('blip')
        view.tipT = Math.min(view.tipT, 0.5)
      } else if (event.kind === 'miss') {
        sfx('hit')
        for (const { i } of event.pair) view.bodies[i].shake = 1
      } else if (event.kind === 'match') celebrate(event)
      else if (event.streakLost >= 3) fx.text(W / 2, 70, 'Streak ended', '#b9a6cc', 16)
    }
    if (events.length) status()
  }

  function celebrate({ pair, points, lucky }: Extract<rules.Event, { kind: 'match' }>) {
    const { streak, pairs, total } = game
    const [a, b] = pair.map(card => centre(view.layout, card))
    const x = (a.x + b.x) / 2
    const y = (a.y + b.y) / 2
    env.addScore(points)
    score.swell()
    join(view, pair)
    if (lucky) fx.text(x, y - 30, '🍀 Lucky! +50', '#7dffb0', 18)
    const colors = [`hsl(${hue(pair[0].face)},90%,65%)`, '#fff', GOLD]
    for (const at of [a, b]) fx.burst(at.x, at.y, colors, 16, 240, { gravity: 200, shape: 'square' })
    const row = streak >= 2 ? `  x${streak}` : ''
    fx.text(x, y, `+${points}${row}`, streak >= 3 ? GOLD : '#fff', 22 + 3 * Math.min(streak, 5))
    if (streak >= 3) fx.shake(3 + streak, 0.2)
    sfx('score')
    if (pairs === total) finish()
  }

  function finish() {
    env.addScore(rules.bonus(game))
    newRecord = change(() => {
      records[mode] = rules.improve(records[mode], game)
    })
    screens.go('done')
    fx.flash('#f5e6ff', 0.2)
    for (let i = 0; i < 6; i++) {
      const look = { gravity: 500, life: 1.2, shape: 'square' } as const
      fx.burst(rand(100, W - 100), rand(100, 300), CONFETTI, 24, 320, look)
    }
    sfx('win')
  }

  function end() {
    const { moves, total, time } = game
    const stars = rules.starsFor(moves, total)
    env.win(`${starText(stars)}  ${total} pairs in ${moves} moves · ${Math.floor(time)}s`)
  }

  // Input

  const flip = (i: number) => tell(rules.flip(game, game.cards[i]))

  function peek() {
    const events = rules.peek(game)
    if (!events) return
    tell(events)
    sfx('jump')
    fx.text(BTN.peek.x + BTN.peek.w / 2, 86, `+${rules.PEEK_COST} moves`, '#ff9f9f', 18)
    status()
  }

  function menuKey(code: string, repeat: boolean) {
    const step = dirOf(code)?.x
    if (step && code.startsWith('Arrow')) mode = env.clamp(mode + step, 0, MODES.length - 1)
    else if (repeat) return
    else if (code === 'Enter' || code === 'Space') start(mode)
    else if (/^Digit[1-4]$/.test(code)) start(Number(code.slice(5)) - 1)
  }

  function playKey(code: string, repeat: boolean) {
    view.hover = -1
    const dir = dirOf(code)
    if (dir) view.cursor = moveCursor({ w: MODES[mode].cols, h: MODES[mode].rows }, view.cursor, dir)
    else if (repeat) return
    else if (code === 'Space' || code === 'Enter') flip(view.cursor)
    else if (code === 'KeyE' || code === 'KeyH') peek()
    else if (code === 'KeyR') start(mode)
  }

  return {
    update(dt) {
      if (screens.now === 'menu') return
      screens.step(dt)
      tell(rules.step(game, dt))
      advance(view, game, dt)
      score.step(dt)
      if (screens.now === 'done' && screens.t > END_PAUSE) end()
    },

    draw() {
      if (screens.now === 'menu') return paint.menu(mode, records)
      paint.play(game, view, records[mode], screens.now === 'play')
      if (screens.now === 'done') paint.result(game, screens.t, newRecord)
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      if (screens.now === 'menu') return menuKey(code, e.repeat)
      if (code === 'Escape') {
        e.preventDefault?.()
        toMenu()
      } else if (screens.now === 'play') playKey(code, e.repeat)
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      if (type === 'up') return
      if (screens.now === 'menu') {
        const i = MCARD.findIndex(at => inside(at, x, y))
        if (i < 0) return
        mode = i
        if (type === 'move') return
        sfx('score')
        return start(i)
      }
      const i = screens.now === 'play' ? cardAt(view.layout, game.cards, x, y) : -1
      view.hover = i
      if (type === 'move') return
      const button = under(BTN, x, y)
      if (button === 'menu') {
        sfx('blip')
        toMenu()
      } else if (button && screens.now === 'play') peek()
      else if (i >= 0) {
        view.cursor = i
        flip(i)
      }
    },
    decided: () => screens.now === 'done',
  }
}

Arcade.register({
  id: 'memory-match',
  title: 'Memory Match',
  category: 'Puzzle',
  icon: '🃏',
  color: '#9b59b6',
  description:
    'Flip two cards at a time and find every matching pair. Chain matches for streak bonuses and lucky first-try finds — four board sizes, from Easy to Expert.',
  controls: 'Click/tap a card to flip it (or arrows + Space). 👁 Peek once per game (E). Esc = menu, 1-4 pick a board.',
  create,
})
