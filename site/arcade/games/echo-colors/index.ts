import type { Env, GameInstance } from '../../contract'
import { inside } from '../../kit/basics/geometry'
import { isRecord, whole } from '../../kit/basics/saved'
import { makeRecord } from '../../kit/levels/records'
import { liftFinger } from '../../kit/menu/buttons'
import { makeScreens } from '../../kit/menu/screens'
import { makeGlide } from '../../kit/play/counter'
import { dirOf } from '../../kit/play/steer'
import { makeTones } from '../../kit/play/tones'
import { advance, BACK, BLUE, CARDS, GOLD, GREEN, MIDDLE, makePainter, makeView, PADS, padAt, padCenter } from './draw'
import * as rules from './rules'

const { MODES, GOAL, MOST_QUICK } = rules
const BUZZ = { freq: 110, seconds: 0.6, wave: 'sawtooth', volume: 0.1 } as const
const PAD_KEYS = [
  ['Digit1', 'KeyQ', 'Numpad1'],
  ['Digit2', 'KeyW', 'Numpad2'],
  ['Digit3', 'KeyA', 'Numpad3'],
  ['Digit4', 'KeyS', 'Numpad4'],
]
const colorOf = (pad: number) => `hsl(${PADS[pad].hue},95%,65%)`

const readBests = (stored: unknown) => MODES.map(({ id }) => (isRecord(stored) ? whole(stored[id], 0) : 0))

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const tones = makeTones()
  const score = makeGlide(env)
  const paint = makePainter(env, score)
  const screens = makeScreens<'menu' | 'play'>(env, 'menu')
  const { value: bests, change } = makeRecord(env, 'bests', readBests, list =>
    Object.fromEntries(MODES.map(({ id }, i) => [id, list[i]])),
  )
  let mode = whole(env.load('mode'), 0, 0, MODES.length - 1)
  let game = rules.newGame(MODES[mode])
  let view = makeView()

  function status() {
    if (screens.now === 'menu') return env.setStatus('Choose a mode')
    const { name, hearts } = MODES[mode]
    const lives = hearts > 1 ? `   Hearts ${'♥'.repeat(game.lives)}` : ''
    env.setStatus(`${name}   Round ${game.sequence.length}   Best ${bests[mode]}${lives}`)
  }

  function begin(i: number) {
    mode = i
    env.save('mode', mode)
    game = rules.newGame(MODES[mode])
    view = makeView(view.t)
    score.reset()
    env.setScore(0)
    screens.go('play')
    tones.wake()
    status()
  }

  function toMenu() {
    if (screens.finish()) return
    screens.go('menu')
    status()
  }

  // What the player sees and hears of the rules

  function light(pad: number, seconds: number) {
    view.pads[pad].lit = seconds
    tones.play({ freq: PADS[pad].freq, seconds: seconds + 0.05 })
  }

  function tell(events: rules.Event[]) {
    for (const event of events) {
      if (event.kind === 'play') light(event.pad, event.seconds)
      else if (event.kind === 'right') echo(event.pad)
      else if (event.kind === 'wrong') miss(event.pad)
      else if (event.kind === 'round') finishRound(event)
      else if (event.kind === 'next') status()
      else if (event.kind === 'late') {
        tones.play(BUZZ)
        fx.shake(8, 0.3)
      } else if (event.kind === 'lost') env.gameOver(`${MODES[mode].name}: you reached round ${game.sequence.length}`)
      else env.win(`All ${GOAL} rounds echoed in ${MODES[mode].name}!`)
    }
  }

  function echo(pad: number) {
    light(pad, 0.22)
    view.rings.push({ pad, age: 0 })
    const { x, y } = padCenter(pad)
    fx.burst(x, y, [colorOf(pad), '#fff'], 8, 160, { gravity: 0, life: 0.45 })
  }

  function miss(pad: number) {
    view.pads[pad].lit = 0.3
    tones.play(BUZZ)
    fx.shake(10, 0.35)
    fx.flash('#ff3030', 0.15)
    const { x, y } = padCenter(pad)
    fx.burst(x, y, ['#ff5252', '#fff'], 18, 260, { gravity: 0, shape: 'spark' })
    if (game.lives) status()
  }

  function finishRound({ length, points, quickPoints, lengthPoints }: rules.Round) {
    const { x, y } = MIDDLE
    env.addScore(points + quickPoints + lengthPoints)
    score.swell()
    fx.text(x, y - 70, `+${points}`, GOLD, 26)
    if (quickPoints) {
      const row = game.quick > 1 ? ` x${Math.min(game.quick, MOST_QUICK)}` : ''
      fx.text(x, y - 104, `⚡ Quick echo${row}  +${quickPoints}`, BLUE, 18)
    }
    change(() => {
      bests[mode] = Math.max(bests[mode], length)
    })
    if (lengthPoints) {
      fx.text(x, y + 80, `Round ${length} bonus!`, GREEN, 24)
      fx.shake(4, 0.2)
      for (let pad = 0; pad < PADS.length; pad++) {
        const at = padCenter(pad)
        fx.burst(at.x, at.y, [colorOf(pad), '#fff'], 14, 300, { gravity: 200 })
      }
    }
    if (game.phase === 'won') return fx.flash('#fff3c4', 0.25)
    view.flash = 1
    sfx('score')
    status()
  }

  // Input

  function hit(pad: number) {
    tones.wake()
    const events = rules.press(game, pad)
    if (!events.length) return
    view.tipT = Math.min(view.tipT, 0.4)
    view.pads[pad].press = 1
    tell(events)
  }

  function menuKey(code: string, repeat: boolean) {
    const dir = code.startsWith('Arrow') && dirOf(code)
    if (dir) mode = (mode + dir.x + dir.y + MODES.length) % MODES.length
    else if (repeat) return
    else if (code === 'Enter' || code === 'Space') begin(mode)
    else if (/^Digit[1-5]$/.test(code)) begin(Number(code.slice(5)) - 1)
  }

  return {
    update(dt) {
      if (screens.now === 'menu') return
      tell(rules.step(game, dt, env))
      advance(view, game, dt)
      score.step(dt)
    },

    draw() {
      if (screens.now === 'menu') paint.menu(mode, bests)
      else paint.play(game, view, bests[mode])
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      if (screens.now === 'menu') return menuKey(code, e.repeat)
      if (code === 'Escape') {
        e.preventDefault?.()
        toMenu()
      } else if (!e.repeat) hit(PAD_KEYS.findIndex(codes => codes.includes(code)))
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      // A finger may wake the sound when it lifts.
      if (type === 'up') tones.wake()
      if (screens.now === 'menu') {
        const i = type === 'down' ? CARDS.findIndex(at => inside(at, x, y)) : -1
        if (i < 0) return
        sfx('score')
        return begin(i)
      }
      view.hover = type === 'up' && e.pointerType === 'touch' ? -1 : padAt(x, y)
      if (type !== 'down') return
      if (inside(BACK, x, y)) {
        sfx('blip')
        toMenu()
      } else hit(padAt(x, y))
    },

    decided: () => screens.now === 'play' && (game.phase === 'dead' || game.phase === 'won'),
    destroy: tones.stop,
  }
}

Arcade.register({
  id: 'echo-colors',
  title: 'Echo Colors',
  category: 'Puzzle',
  icon: '🎵',
  color: '#e67e22',
  description:
    'Watch the pads light up, then echo the growing sequence back from memory. Five modes: Classic, Relaxed, Reverse, Turbo and Double Up. Quick echoes earn speed bonuses.',
  controls: 'Click/tap the pads, or keys 1–4 / Q W A S. Esc = mode menu (1–5 picks a mode there).',
  create,
})
