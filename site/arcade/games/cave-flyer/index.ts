/*
 * Connects the rules of the cave flight to screen, sound and score. An update moves the rules
 * forward in frames, and the events that come back go through tell, which turns them into sounds,
 * sparks and words and sets the banner and the chain's swelling on the view. Only then does the
 * view age and the score go out. The handlers share one game and one view; a key or a press merely
 * starts the flight, while thrust comes from asking what is held.
 */
import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { inFrames } from '../../kit/play/pace'
import { FLY_KEYS, holding } from '../../kit/play/steer'
import { advance, makePainter, makeView, zoneOf } from './draw'
import { type Event, metres, newGame, pace, SHIP_X, score, step } from './rules'

function create(env: Env): GameInstance {
  const { fx, sfx, W } = env
  const game = newGame(env)
  const best = makeBest(env, 'bestM')
  const view = makeView(env, best)
  const draw = makePainter(env)

  function tell(event: Event) {
    const { camX, ship, speed } = game
    // The rules have moved on before tell runs: on a zone event this is already the new zone.
    const zone = zoneOf(game.zone)
    const { y } = ship
    switch (event.kind) {
      case 'zone':
        view.banner = `ZONE ${game.zone + 1} · ${zone.name}`
        view.bannerT = 2.5
        // The number is text only; step adds the 250 itself.
        fx.text(W / 2, 200, '+250 zone bonus', '#ffe27a', 20)
        fx.flash(zone.edge, 0.15)
        return sfx('win')
      case 'passed': {
        const { x, w, amp } = event.crystal
        const words = amp ? `DODGED +${event.points}` : `+${event.points}`
        return fx.text(x + w / 2 - camX, y - 26, words, amp ? '#e3b8ff' : '#ffd0d0', 15)
      }
      case 'graze':
        fx.text(SHIP_X, y - 30, `GRAZE +${event.points}`, '#fff096', 15)
        return fx.burst(SHIP_X, y, '#fff096', 3, 120, { gravity: 0, life: 0.3, size: 2, shape: 'spark' })
      case 'gem': {
        const x = event.at.x - camX
        const chain = Math.min(5, game.gemChain)
        view.chainPop = 1
        sfx('score')
        fx.burst(x, event.at.y, ['#35e0ff', '#d6fbff'], 10, 150, { gravity: 0, life: 0.4 })
        fx.text(x, event.at.y - 12, `+${event.points}${chain > 1 ? ` ×${chain}` : ''}`, '#7df0ff', 16 + 2 * chain)
        // Exactly 5, not 5 or more, so the cheer comes once a chain; a sixth gem still pays ×5
        // without it.
        if (game.gemChain !== 5) return
        fx.shake(3, 0.15)
        return fx.text(W / 2, 90, 'MAX CHAIN!', '#7df0ff', 26)
      }
      case 'orb': {
        const slow = event.orb.kind === 'slow'
        sfx('score')
        if (slow) fx.flash('#c08bff', 0.15)
        return fx.text(SHIP_X, y - 34, slow ? 'SLOW TIME' : 'SHIELD UP', slow ? '#d9b8ff' : '#9be0ff', 20)
      }
      case 'shield':
        sfx('hit')
        fx.flash('#5cc8ff', 0.2)
        fx.shake(8, 0.3)
        fx.burst(SHIP_X, y, ['#5cc8ff', '#fff'], 18, 240, { gravity: 0, life: 0.5 })
        return fx.text(SHIP_X, y - 34, 'SHIELD!', '#9be0ff', 22)
      case 'crash':
        sfx('boom')
        fx.shake(10 + Math.min(10, speed / 60), 0.6)
        fx.flash('#ff8a4a', 0.18)
        fx.burst(SHIP_X, y, ['#ff8a2b', '#fff0a8', '#d8414f'], 34, 340)
        fx.burst(SHIP_X, y, ['#eef4ff', '#8a98b8'], 16, 200, { life: 1, shape: 'square' })
        // The distance no longer grows once the ship is dead, so the record can be entered now, a
        // second before the 'over' event.
        best.beat(metres(game))
        return
      case 'over':
        return env.gameOver(`Crashed after ${metres(game)} m in ${zone.name}`)
    }
  }

  // At 60 calls a second each has a 0.6 chance of a spark, at 120 calls 0.3.
  function exhaust(dt: number) {
    // 36 sparks a second, at any frame rate.
    if (env.rand(0, 1) > 36 * dt) return
    const spark = { gravity: 0, life: 0.35, size: 3 }
    fx.burst(SHIP_X - 18, game.ship.y + 2, ['#ff8a2b', '#ffd27a'], 1, 70, spark)
  }

  return {
    update(dt) {
      const held = holding(env)
      inFrames(dt, frame => {
        for (const event of step(game, frame, held, env)) tell(event)
      })
      advance(view, game, dt)
      // Stands before the return so that distance and bonus from the very step of a crash still
      // count.
      if (score(game) !== env.getScore()) env.setScore(score(game))
      if (game.dead || !game.started) return
      if (held) exhaust(dt)
      env.setStatus(`${metres(game)} m  •  Zone ${game.zone + 1}  •  speed ${Math.round(pace(game))}`)
    },
    draw: () => draw(game, view, holding(env)),
    key(code, down) {
      if (down && FLY_KEYS.includes(code)) game.started = true
    },
    pointer(type) {
      if (type === 'down') game.started = true
    },
    // True from the crash on, while the game over waits for the second of dying to pass.
    decided: () => game.dead,
  }
}

Arcade.register({
  id: 'cave-flyer',
  title: 'Cave Flyer',
  category: 'Skill',
  icon: '🚀',
  color: '#3fc6ff',
  description:
    'Hold to climb, release to fall. Thread your ship through a cave that keeps getting tighter, past bobbing crystals, with shield and slow-time orbs to help.',
  controls: 'Hold Space / Up / mouse / touch to rise. Release to drop.',
  touchPad: true,
  create,
})
