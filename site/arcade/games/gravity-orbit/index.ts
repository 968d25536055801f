/*
 * Connects the rules with screen, sound and input. While `game` is undefined the menu is shown and
 * `sel` moves over its boxes; `start` creates a game, and from then on keys and pointer only
 * launch. `update` lets the rules run and passes each event they return to `tell`, which turns it
 * into score, effects and messages. The rules change the game object in place, so `game` is
 * assigned just once per start.
 */
import type { Env, GameInstance } from '../../contract'
import { inside, type Point } from '../../kit/basics/geometry'
import { makeLadder } from '../../kit/levels/ladder'
import { makeScreens } from '../../kit/menu/screens'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { dirOf } from '../../kit/play/steer'
import { advance, makePainter, makeView, showLevel } from './draw/frame'
import { BOXES, drawMenu, ROW } from './draw/menu'
import { PAL } from './draw/worlds'
import { type Event, type Game, LEVELS, launch, newGame, step } from './rules'

const LAUNCH_KEYS = ['Space', 'ArrowUp', 'Enter', 'KeyW']

function create(env: Env): GameInstance {
  const { fx, sfx, W, H } = env
  const ladder = makeLadder(env, LEVELS)
  const screens = makeScreens<'menu' | 'play'>(env, 'menu')
  const view = makeView()
  const draw = makePainter(env)
  let game: Game | undefined
  // The menu opens on the highest level that is unlocked.
  let sel = ladder.open() - 1

  function start(level: number) {
    // Keys can select a locked level, so the lock is enforced here; only a sound follows.
    if (level > ladder.open()) return sfx('hit')
    sfx('blip')
    env.setScore(0)
    game = newGame(level, env)
    arrive(game)
  }

  // Serves the start from the menu as well as the step to the next level, for which the rules have
  // already raised `level` and built the system.
  function arrive({ level }: Game) {
    screens.go('play')
    showLevel(view, level)
    env.setStatus(`Level ${level} — reach the golden world`)
  }

  function tell(event: Event, running: Game) {
    const { ship, camY, level } = running
    // From world to screen, and kept 20 pixels inside it, so that the burst of a ship lost beyond
    // the edge can still be seen.
    const place: Point = { x: env.clamp(ship.x, 20, W - 20), y: env.clamp(ship.y - camY, 20, H - 20) }
    switch (event.kind) {
      case 'captured': {
        const { planet, points, perfect } = event
        const [light, middle] = PAL[planet.pal]
        env.addScore(points)
        sfx(planet.goal ? 'win' : 'score')
        fx.burst(place.x, place.y, [light, middle, '#ffffff'], perfect ? 24 : 12, 200, { gravity: 0 })
        if (perfect) return floatNear(env, place.x, place.y - 24, `PERFECT +${points}`, '#ffd84f', 24)
        return floatNear(env, place.x, place.y - 24, `+${points}`, '#ffffff', 20)
      }
      case 'goal':
        // Follows `captured` from the same step, so both amounts count. A perfect catch of the
        // goal on level 3 with 2 lives left pays 450 and then 900 + 200 = 1100.
        env.addScore(event.bonus)
        ladder.reach(level + 1)
        fx.flash('#fff3c0', 0.2)
        fx.burst(W / 2, H / 2, ['#fff3c0', '#f0c040', '#ffffff'], 50, 380, { gravity: 0, life: 1 })
        return fx.text(W / 2, H / 2, `System clear! +${event.bonus}`, '#ffe9a0', 32)
      case 'lost':
        sfx('boom')
        fx.shake(10, 0.35)
        fx.flash('#ff4060')
        fx.burst(place.x, place.y, ['#ff8a3a', '#fff2b8', '#ff4060', '#9fb0e6'], 34, 280, { gravity: 0 })
        return fx.text(W / 2, H / 2, event.cause, '#ff9db0', 26)
      case 'dust':
        env.addScore(25)
        sfx('blip')
        return fx.burst(event.at.x, event.at.y - camY, ['#fff6cc', '#ffe27a'], 10, 130, {
          gravity: 0,
          life: 0.4,
          size: 3,
        })
      case 'level':
        return arrive(running)
      case 'again':
        // Keys still held no longer count: they would launch the next ship at once.
        screens.go('play')
        // The ship has been put back on its planet; the old trail would still lead to where it was
        // lost.
        view.trail = []
        return
      case 'won':
        return env.win(`All ${LEVELS} systems charted!`)
      case 'over':
        return env.gameOver(`Lost in space on level ${level}`)
    }
  }

  function press(running: Game) {
    // Refused in flight, after a loss and after the goal; then there is no sound or burst either.
    if (!launch(running)) return
    const { ship, camY } = running
    sfx('jump')
    // The help goes within a second of the first launch; a timer that is already lower stays as it
    // is.
    view.hintT = Math.min(1, view.hintT)
    fx.burst(ship.x, ship.y - camY, ['#ff8a3a', '#fff2b8'], 10, 150, { gravity: 0, life: 0.35, size: 3 })
  }

  return {
    update(dt) {
      screens.step(dt)
      const running = game
      if (!running) return
      // Each piece of `dt` is a step of its own, and its events are told before the next one,
      // while ship and camera still stand where they happened.
      inFrames(dt, frame => {
        for (const event of step(running, frame, env)) tell(event, running)
      })
      // Runs once for the whole `dt`, after the rules, so the trail gets the ship's newest place.
      advance(view, running, dt)
    },

    draw() {
      if (game) return draw.game(game, view)
      draw.space(0, screens.t)
      drawMenu(env, sel, ladder.open())
    },

    key(code, down, e) {
      // `hears` is asked before `down` is tested, so it gets to know of released keys too.
      if (!screens.hears(code, down, e) || !down) return
      if (game) {
        // A held key launches again after a capture, with its next repeat.
        if (LAUNCH_KEYS.includes(code)) press(game)
        return
      }
      const dir = dirOf(code)
      // One row is four levels: a step down from index 2 gives 6, while from 10 it would give 14
      // and is held at 11.
      if (dir) sel = env.clamp(sel + dir.x + ROW * dir.y, 0, LEVELS - 1)
      else if (!e.repeat && (code === 'Space' || code === 'Enter')) start(sel + 1)
    },

    pointer(type, x, y) {
      if (type !== 'down') return
      if (game) return press(game)
      const box = BOXES.findIndex(box => inside(box, x, y))
      // A click between the boxes gives −1 and changes nothing.
      if (box < 0) return
      sel = box
      start(box + 1)
    },
    // A launched ship can't be steered: it is lost or caught.
    decided: () => !!game && (game.ship.fly || !game.lives || (game.state === 'clear' && game.level === LEVELS)),
  }
}

Arcade.register({
  id: 'gravity-orbit',
  title: 'Gravity Orbit',
  category: 'Arcade',
  icon: '🪐',
  color: '#7b8cff',
  description:
    'One tap to break orbit! Fling your ship along the tangent from planet to planet, dodge asteroids and reach the golden gate world.',
  controls: 'Space / click / tap to launch. Menu: arrows + Space, or click a level.',
  touchPad: true,
  create,
})
