import type { Env, GameDefinition, GameInstance } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { makeBest } from '../../kit/levels/records'
import { makeBanner } from '../../kit/play/banner'
import { type Drag, makeDrag } from '../../kit/play/drag'
import { arrows } from '../../kit/play/steer'
import { laneX, project } from './draw/camera'
import { drawGame, type View } from './draw/frame'
import { spinAt } from './draw/hud'
import { HEAD } from './lane'
import { aim, type Count, type Event, flingAim, meter, newGame, place, release, setSpin, step } from './rules'
import { scoreFrames } from './score'

/** Pixels a second of the hardest fling. */
const FULL_FLING = 1800
/** How many places of a drag count for its speed. */
const SAMPLES = 8
const GOLD = '#ffd23f'
const BLUE = '#8fdcff'
/** Seconds for a last look at the lane. */
const LAST_LOOK = 1.4

function create(env: Env): GameInstance {
  const { fx, sfx, keys, W } = env
  const game = newGame()
  const best = makeBest(env, 'bestGame')
  const banner = makeBanner(1.6)
  const view: View = { t: 0, hintT: 7, best, banner, totals: [] }
  const drags = makeDrag()
  /** Where the finger has been lately, and when. */
  let samples: (Point & { t: number })[] = []
  /** Seconds until the round ends. */
  let endT = Infinity

  function tell(events: Event[]) {
    for (const event of events) tellOne(event)
  }

  function tellOne(event: Event) {
    switch (event.kind) {
      case 'thrown':
        drags.drop()
        view.hintT = Math.min(view.hintT, 0.5)
        return sfx('jump')
      case 'gutter':
        sfx('hit')
        // A ball that has gone through the pins may leave the deck at the side.
        if (event.at.y < HEAD) banner.say('Gutter!', '#ffffff', 1.2)
        return
      case 'pit':
        return sfx('blip')
      case 'pin': {
        sfx(event.hard ? 'boom' : 'hit')
        if (!event.first) return
        fx.shake(3, 0.12)
        const { x, y } = project(game.camZ, event.at.x, event.at.y, 0.15)
        return fx.burst(x, y, ['#ffffff', '#ffe9b0'], 5, 150, { size: 2.5, life: 0.35, shape: 'spark' })
      }
      case 'counted':
        tellCount(event.count)
        env.setScore(Math.max(...definition.scoreFrames(game.rolls).map(total => total ?? 0)))
        if (event.over) {
          endT = LAST_LOOK
          return void best.beat(env.getScore())
        }
        return env.setStatus(`Frame ${game.frame + 1}${game.ballNo ? `, ball ${game.ballNo + 1}` : ''}`)
    }
  }

  function tellCount({ message, knocked, mark }: Count) {
    banner.say(message, mark ? { strike: GOLD, spare: BLUE }[mark] : '#ffffff')
    if (mark === 'strike') {
      sfx('win')
      fx.flash(GOLD, 0.2)
      fx.burst(W / 2, 200, [GOLD, '#ff4a4a', '#ffffff'], 50, 380, { shape: 'square' })
      fx.shake(8, 0.3)
    } else if (mark === 'spare') {
      sfx('score')
      fx.burst(W / 2, 200, [BLUE, '#ffffff'], 30, 300, { shape: 'spark' })
    } else sfx(knocked ? 'blip' : 'die')
  }

  function end() {
    const score = env.getScore()
    if (score >= 120) env.win(`Final score ${score}!`)
    else env.gameOver(`Final score ${score}.`)
  }

  function fling(drag: Drag) {
    const angle = flingAim(drag)
    if (angle === undefined) return
    aim(game, angle)
    const [first] = samples
    const speed = env.dist(first.x, first.y, drag.x, drag.y) / Math.max(0.05, view.t - first.t)
    tell(release(game, env.clamp(speed / FULL_FLING, 0.05, 1), env))
  }

  return {
    update(dt) {
      view.t += dt
      view.hintT -= dt
      banner.step(dt)
      endT -= dt
      if (endT <= 0) return end()
      const { x, y } = arrows(keys)
      tell(step(game, dt, { move: x, turn: -y }, env))
    },

    draw() {
      view.drag = drags.now()
      view.totals = definition.scoreFrames(game.rolls)
      drawGame(env, game, view)
    },

    key(code, down, { repeat, lost }) {
      if (game.phase !== 'aim') return
      if (down && code === 'KeyQ') setSpin(game, game.spin - 0.5)
      else if (down && code === 'KeyE') setSpin(game, game.spin + 0.5)
      else if (code !== 'Space' || repeat) return
      else if (down) game.meterT ??= 0
      else if (lost) game.meterT = undefined
      else if (game.meterT !== undefined) tell(release(game, meter(game), env))
    },

    pointer(type, x, y, { pointerId: id = 0, lost }) {
      if (type === 'down' && game.phase === 'aim') {
        const spin = spinAt(x, y)
        if (spin !== undefined) return setSpin(game, spin)
        if (!drags.press(x, y, id)) return
        samples = [{ x, y, t: view.t }]
        place(game, laneX(x))
      } else if (type === 'move') {
        drags.move(x, y, id)
        const drag = drags.now()
        if (drag) samples = [...samples, { x: drag.x, y: drag.y, t: view.t }].slice(-SAMPLES)
      } else if (type === 'up') {
        const drag = drags.release(x, y, id, lost)
        if (drag && game.phase === 'aim') fling(drag)
      }
    },

    // The ball may be the last one.
    decided: () => game.phase !== 'aim',
  }
}

/** The scorer stays on the definition: the page can score a game without playing one. */
const definition: GameDefinition & { scoreFrames: typeof scoreFrames } = {
  id: 'bowling',
  title: 'Bowling',
  category: 'Sports',
  icon: '🎳',
  color: '#c0392b',
  description:
    'Ten frames of ten-pin bowling with real scoring. Pick your spot, aim, add hook spin and let it roll — pins scatter with full physics.',
  controls:
    'Left/Right move, Up/Down aim, Q/E (or the buttons) set spin, hold Space and release for power. Mouse/touch: drag the ball up the lane and release — faster drags roll harder.',
  scoreFrames,
  create,
}

Arcade.register(definition)
