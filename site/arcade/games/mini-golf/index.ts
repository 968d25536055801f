import type { Env, GameInstance } from '../../contract'
import { list, whole } from '../../kit/basics/saved'
import { makeRecord } from '../../kit/levels/records'
import { type Drag, makeDrag, pullVec } from '../../kit/play/drag'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows } from '../../kit/play/steer'
import { type Aim, advance, draw, makeView } from './draw/frame'
import type { Records } from './draw/hud'
import { type Event, N, newGame, type Result, shoot, signed, update } from './sim/round'

/** A release so near to the press gives no putt; the pull for full power. Pixels. */
const CANCEL = 18
const FULL_PULL = 170
const CONFETTI = ['#ffd84f', '#ff5c9a', '#63e886', '#5cc8ff', '#ffffff']
const VIOLET = ['#b26bff', '#ffffff']

const readHoles = (stored: unknown): Records['holes'] => list(stored, N, best => whole(best, 0, 1) || null)

function create(env: Env): GameInstance {
  const { fx, sfx, keys } = env
  const game = newGame()
  const { value: holes, change: changeHoles } = makeRecord(env, 'holeBest', readHoles)
  const { value: course, change: changeCourse } = makeRecord(
    env,
    'bestTotal',
    // A total of another course is no record.
    stored => ({ best: env.load('bestHoles') === N ? whole(stored, 0, 1) : 0 }),
    ({ best }) => best,
  )
  const view = makeView({ holes, course })
  const drags = makeDrag()

  function status() {
    const { par } = game.green.hole
    env.setStatus(`Hole ${game.hi + 1}/${N}  •  Par ${par}  •  Strokes ${game.strokes}  •  Total ${game.totalStrokes}`)
  }
  status()

  function tell(events: Event[]) {
    for (const event of events) tellOne(event)
  }

  function tellOne(event: Event) {
    switch (event.kind) {
      case 'teed':
        view.trail = []
        view.dark = 1
        return status()
      case 'putt':
        drags.drop()
        view.trail = []
        view.squash = event.power
        view.hintT = 0
        sfx('hit')
        fx.burst(event.at.x, event.at.y, '#c9f7c4', 6, 90, { gravity: 0, life: 0.3, size: 2 })
        return status()
      case 'rail': {
        const { at, speed } = event
        if (speed > 80) sfx('blip')
        if (speed > 300) fx.burst(at.x, at.y, '#d69a5c', 5, 100, { gravity: 0, life: 0.25, size: 2 })
        return
      }
      case 'bumper':
        sfx('blip')
        return fx.burst(event.at.x, event.at.y, ['#ffe45c', '#ff5c9a'], 6, 140, { gravity: 0, life: 0.3, size: 2 })
      case 'mill':
        return sfx('hit')
      case 'warp': {
        const { from, to } = event
        view.trail = []
        sfx('jump')
        fx.burst(from.x, from.y, VIOLET, 14, 160, { gravity: 0, life: 0.4, size: 3 })
        return fx.burst(to.x, to.y, [...VIOLET, '#5ce9ff'], 18, 200, { gravity: 0, life: 0.5, size: 3 })
      }
      case 'lipped': {
        const [x, y] = game.green.hole.cup
        return fx.burst(x, y, '#ffffff', 6, 120, { gravity: 0, life: 0.3, size: 2 })
      }
      case 'dropped':
        return sfx('score')
      case 'splash':
        sfx('die')
        fx.shake(5, 0.2)
        return fx.burst(event.at.x, event.at.y, ['#4fb4ff', '#ffffff'], 26, 200, { up: 120, life: 0.7 })
      case 'reset':
        view.trail = []
        return status()
      case 'finished':
        return tellResult(event.result)
      case 'done':
        return end()
    }
  }

  function tellResult({ sunk, strokes, d, points, trick, combo }: Result) {
    env.addScore(points)
    sfx(sunk && d <= 0 ? 'win' : 'score')
    if (!sunk) return
    changeHoles(() => {
      holes[game.hi] = Math.min(holes[game.hi] ?? strokes, strokes)
    })
    const [x, y] = game.green.hole.cup
    floatNear(env, x, y - 30, `+${points}`, d <= 0 ? '#ffd84f' : '#ffffff', 26)
    if (trick) floatNear(env, x, y - 58, `TRICK SHOT x${trick}`, '#5ce9ff', 20)
    if (combo > 1) floatNear(env, x, y + 30, `${combo} under-par in a row!`, '#63e886', 18)
    if (strokes === 1) {
      fx.burst(x, y, CONFETTI, 70, 420, { up: 150, life: 1.3, shape: 'square' })
      fx.flash('#ffffff', 0.2)
      fx.shake(6, 0.3)
    } else if (d < 0) fx.burst(x, y, CONFETTI, 36, 300, { up: 120, life: 1, shape: 'square' })
    else fx.burst(x, y, CONFETTI, 14, 150, { up: 60 })
  }

  function end() {
    const { totalStrokes, totalPar } = game
    const d = totalStrokes - totalPar
    const record = changeCourse(() => {
      course.best = Math.min(course.best || totalStrokes, totalStrokes)
    })
    if (record) env.save('bestHoles', N)
    if (d < 0) env.addScore(-40 * d)
    env.win(`Course done: ${totalStrokes} strokes (${signed(d)})${record ? ' — new record!' : ''}`)
  }

  function pull(drag: Drag): Aim['shot'] {
    const vec = pullVec(drag, CANCEL)
    return vec && { angle: vec.angle, power: Math.min(1, vec.length / FULL_PULL) }
  }

  return {
    update(dt) {
      const { x, y } = arrows(keys)
      inFrames(dt, part => {
        tell(update(game, part, { turn: x, power: -y }))
        advance(view, game, part)
      })
    },

    draw() {
      const drag = drags.now()
      const keyed = game.kbAim ? { angle: game.aim, power: game.kPow } : undefined
      draw(env, game, view, { drag, cancel: CANCEL, shot: drag ? pull(drag) : keyed })
    },

    key(code, down, { repeat }) {
      if (down && !repeat && (code === 'Space' || code === 'Enter')) tell(shoot(game, game.aim, game.kPow))
    },

    pointer(type, x, y, { pointerId: id = 0, lost }) {
      if (type === 'down') {
        if (game.state !== 'aim') return
        drags.press(x, y, id)
        game.kbAim = false
      } else if (type === 'move') drags.move(x, y, id)
      else {
        const drag = drags.release(x, y, id, lost)
        const shot = drag && pull(drag)
        if (shot) tell(shoot(game, shot.angle, shot.power))
      }
    },

    // The putt may be the last one.
    decided: () => game.state !== 'aim',
  }
}

Arcade.register({
  id: 'mini-golf',
  title: 'Mini Golf',
  category: 'Skill',
  icon: '⛳',
  color: '#3ddc84',
  description:
    'Fourteen original holes with banks, slopes, sand, water, ice, bumpers, windmills and warp holes. Beat par for big points.',
  controls:
    'Drag back anywhere and release to putt (drag back into the start ring to cancel). Keys: Left/Right aim, Up/Down power, Space to putt.',
  create,
})
