import type { Env, GameInstance } from '../../contract'
import { inside, type Point } from '../../kit/basics/geometry'
import { angleBetween, clamp } from '../../kit/basics/number'
import { makeLadder } from '../../kit/levels/ladder'
import { makeBest } from '../../kit/levels/records'
import { inFrames } from '../../kit/play/pace'
import { arrows } from '../../kit/play/steer'
import { makeThumbs } from '../../kit/play/thumbs'
import { drawRace } from './draw/frame'
import { CARDS, drawSelect } from './draw/select'
import { advance, makeView, onScreen, type View } from './draw/view'
import { type Control, endDrift } from './karts'
import { type Event, points, type Race, startRace, step, useItem } from './race'
import { LAPS, TRACKS } from './tracks'

const ITEM_KEYS = ['KeyX', 'KeyE', 'ShiftLeft']

function create(env: Env): GameInstance {
  const { fx, sfx, keys, W, H } = env
  const ladder = makeLadder(env, TRACKS.length)
  const bests = TRACKS.map((_, i) => makeBest(env, `bestTime${i}`, 'lowest'))
  /** None while a circuit is being chosen. */
  let run: { race: Race; view: View } | undefined
  /** Where the thumbs drive to. */
  let aim: Point | undefined
  const thumbs = makeThumbs(to => {
    aim = to
  })

  function start(i: number) {
    if (i >= ladder.open()) return
    const race = startRace(i, env)
    run = { race, view: makeView(race, env) }
    env.setStatus(`${TRACKS[i].name} — ${LAPS} laps`)
  }

  function control({ race, view }: NonNullable<typeof run>): Control {
    const drift = !!keys.Space
    if (aim) {
      const [player] = race.karts
      const { x, y } = onScreen(view, env, player)
      const heading = Math.atan2(aim.y - y, aim.x - x)
      const gas = Math.hypot(aim.x - x, aim.y - y) > 40 ? 1 : 0
      return { gas, steer: clamp(2 * angleBetween(player.a, heading), -1, 1), drift }
    }
    const way = arrows(keys)
    return { gas: -way.y, steer: way.x, drift }
  }

  function tell(event: Event, { race, view }: NonNullable<typeof run>) {
    const [player] = race.karts
    const middle = (text: string, up: number, color: string, size: number) =>
      fx.text(W / 2, H / 2 - up, text, color, size)
    switch (event.kind) {
      case 'count':
        return sfx(event.left ? 'blip' : 'win')
      case 'lap':
        sfx('score')
        return middle(event.lap === LAPS ? 'FINAL LAP!' : `Lap ${event.lap}`, 100, '#fff', 30)
      case 'feat':
        if (event.feat === 'drift') return sfx('blip')
        sfx('jump')
        if (event.feat === 'super') return middle('SUPER TURBO!', 70, '#ff7bff', 22)
        return middle('Mini turbo!', 70, '#6fd3ff', 22)
      case 'bump':
        return sfx('hit')
      case 'spin':
        sfx('hit')
        return fx.shake(8, 0.3)
      case 'box': {
        const { x, y } = onScreen(view, env, event.at)
        sfx('score')
        return fx.burst(x, y, ['#ff7bd5', '#5ab8ff', '#ffd84f'], 18, 220, { gravity: 0, shape: 'square' })
      }
      case 'used':
        sfx(({ boost: 'jump', oil: 'blip', rocket: 'shoot' } as const)[event.item])
        if (event.item === 'boost') middle('TURBO!', 80, '#ffd84f', 28)
        return
      case 'blast': {
        const { x, y } = onScreen(view, env, event.at)
        sfx('boom')
        fx.burst(x, y, ['#ff7b3b', '#ffd84f', '#fff', '#555'], 26, 280, { gravity: 0 })
        if (event.own) middle('Direct hit!', 60, '#ff7b3b', 22)
        return
      }
      case 'finish': {
        const { trackI } = race
        const done = player.done!
        env.setScore(points(done))
        if (done.place < 3) ladder.reach(trackI + 2)
        bests[trackI].beat(done.time)
        sfx(done.place ? 'score' : 'win')
        fx.flash(done.place ? '#ffffff' : '#ffd84f', 0.2)
        if (done.place) return
        const confetti = ['#ff3b5c', '#ffd84f', '#3bdc7a', '#3b8cff', '#ff7bff']
        return fx.burst(W / 2, H / 2 - 60, confetti, 90, 460, {
          gravity: 260,
          life: 1.6,
          shape: 'square',
          size: 6,
          up: 120,
        })
      }
      case 'over':
        return event.won ? env.win(event.text) : env.gameOver(event.text)
    }
  }

  return {
    update(dt) {
      if (!run) return
      const { race, view } = run
      const hands = control(run)
      inFrames(dt, part => {
        step(race, part, hands, env)
      })
      advance(view, race, dt, env)
      for (const event of race.events.splice(0)) tell(event, run)
    },
    draw(ctx) {
      if (run) drawRace(ctx, run.race, run.view, env)
      else drawSelect(env, ladder.open(), bests)
    },
    key(code, down, { repeat, lost }) {
      if (run && lost && code === 'Space') endDrift(run.race.karts[0])
      if (!down || repeat) return
      if (!run) {
        const digit = ['Digit1', 'Digit2', 'Digit3'].indexOf(code)
        if (digit >= 0) start(digit)
        else if (code === 'Space' || code === 'Enter') start(ladder.open() - 1)
        return
      }
      run.view.hintT = Math.min(run.view.hintT, 3)
      if (ITEM_KEYS.includes(code)) useItem(run.race, run.race.karts[0])
    },
    pointer(type, x, y, e) {
      if (!run) {
        const i = CARDS.findIndex(card => inside(card, x, y))
        if (type !== 'down' || i < 0) return
        env.pointer.down = false
        return start(i)
      }
      if (type === 'down' && x > W - 90 && y < 90) useItem(run.race, run.race.karts[0])
      else thumbs.pointer(type, x, y, e)
    },
    decided: () => !!run?.race.karts[0].done,
  }
}

Arcade.register({
  id: 'turbo-kart',
  title: 'Turbo Kart',
  category: 'Arcade',
  icon: '🏎️',
  color: '#ff3b5c',
  description:
    'Top-down kart racing against three rival drivers on three original circuits. Drift through corners for a turbo, grab item boxes and fire rockets or drop oil.',
  controls:
    'Up/W gas, Down/S brake, Left/Right steer, hold Space while turning to drift (release for turbo), X/E uses item. Mouse/touch: hold to drive toward the pointer, tap the item box (top right) to use it.',
  touchPad: true,
  create,
})
