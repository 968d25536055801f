/*
 * Ties the climb to the arcade: input goes into the rules, and what the rules report comes out as
 * sounds, effects and points. Each update settles a waiting pointer jump, runs the steps with the
 * current direction, tells their events and only then advances the view. Keys jump at once, while
 * a pointer press waits for the next update. Game and view are shared by all the functions inside
 * create.
 */
import type { Env, GameInstance } from '../../contract'
import { plural } from '../../kit/basics/number'
import { makeBest } from '../../kit/levels/records'
import { inFrames } from '../../kit/play/pace'
import { arrows, FLY_KEYS as JUMP_KEYS } from '../../kit/play/steer'
import { makeThumbs } from '../../kit/play/thumbs'
import { makePainter } from './draw/frame'
import { GEMS } from './draw/things'
import { advance, makeView } from './draw/view'
import { type Event, type Game, jump, newGame, PH, step } from './rules'

/** How near the pointer has to be for the climber to stand still under it. */
const NEAR = 20
/** Seconds that a thumb may lie beside a steering one and still only jump. */
const TAP = 0.2

function create(env: Env): GameInstance {
  const { fx, sfx, W, H, keys } = env
  const best = makeBest(env, 'bestFloor')
  const game = newGame(env)
  const view = makeView(best)
  const draw = makePainter(env)
  /** A press that waits for the next frame. */
  let ptrJump = false
  /** Where the mouse or a thumb calls the climber. */
  let goal: number | undefined
  const thumbs = makeThumbs(to => {
    // Without a place the goal is cleared, and the climber is no longer called anywhere.
    goal = to?.x
  })

  function direction({ climber }: Game): number {
    // Arrow keys win; the goal counts only while they give 0. With the goal at 300 the climber
    // runs right from 279 but stands still at 285, which keeps him from trembling around it.
    const way = (goal ?? climber.x) - climber.x
    return arrows(keys).x || (Math.abs(way) > NEAR ? Math.sign(way) : 0)
  }

  function hop() {
    if (!jump(game)) return
    // Shortens the help to 2 more seconds at most and never prolongs it.
    view.hintT = Math.min(2, view.hintT)
    sfx('jump')
  }

  function tell(event: Event) {
    const { climber, camY } = game
    // The score takes the points from the event, while the texts below spell out their numbers:
    // both have to agree.
    if ('points' in event) env.addScore(event.points)
    switch (event.kind) {
      case 'smash':
        sfx('hit')
        // Events carry tower coordinates; taking camY off gives the place on the screen.
        return fx.burst(event.at.x, event.at.y - camY, ['#d9f3ff', '#8ccbf0', '#fff'], 12, 200, {
          shape: 'square',
          size: 5,
        })
      case 'clank':
        return sfx('blip')
      case 'knocked':
        sfx('score')
        return fx.text(event.at.x, event.at.y - 30 - camY, '+150', '#ffd84f', 20)
      case 'stomp':
        sfx('hit')
        fx.burst(event.at.x, event.at.y - camY, ['#fff', '#d0f0ff'], 14, 160)
        return fx.text(event.at.x, event.at.y - 24 - camY, 'Stomp +100', '#fff', 18)
      case 'gem':
        sfx('score')
        fx.burst(event.at.x, event.at.y - camY, GEMS, 12, 150, { gravity: 0, shape: 'spark' })
        return fx.text(event.at.x, event.at.y - 14 - camY, '+50', '#ffd84f', 18)
      case 'floor': {
        const { floor } = event
        sfx('score')
        fx.text(climber.x, climber.y - 50 - camY, `Floor ${floor}`, '#bfe8ff', 20)
        best.beat(floor)
        // Only floors 10, 20, 30 and so on go past this line to the larger celebration.
        if (floor % 10) return
        fx.flash('#bfe8ff', 0.2)
        // Below the climber, whose own text is above him.
        fx.text(W / 2, 0.75 * H, `${floor} floors!`, '#ffd84f', 34)
        return sfx('win')
      }
      case 'lost':
        sfx('die')
        fx.shake(10, 0.35)
        fx.flash('#ff4060', 0.2)
        // A climber who fell out of the view would burst below it, so the burst is kept at least
        // 10 above the lower edge.
        return fx.burst(climber.x, Math.min(H - 10, climber.y - PH / 2 - camY), ['#5ab0ff', '#fff', '#ffd84f'], 26, 240)
      case 'over':
        return env.gameOver(`${game.dieMsg} You climbed ${plural(game.topFloor, 'floor')}.`)
    }
  }

  return {
    update(dt) {
      thumbs.step(dt)
      // While he is dying the press is neither used nor dropped: it waits until dying is over.
      if (ptrJump && !game.dying) {
        ptrJump = false
        hop()
      }
      inFrames(dt, frame => {
        // The direction is asked for anew in each frame, since the climber may have reached the
        // goal in the one before.
        for (const event of step(game, frame, direction(game), env)) tell(event)
      })
      // After the steps, so that the view sees a landing in the same update.
      advance(view, game, dt)
    },
    draw: () => draw(game, view),
    key(code, down) {
      if (down && JUMP_KEYS.includes(code)) hop()
    },
    pointer(type, x, y, e) {
      // Every press jumps, also one that goes on to steer; thumbs decides about the steering by
      // itself.
      if (type === 'down') ptrJump = true
      thumbs.pointer(type, x, y, e, TAP)
    },
    // The life being lost still counts while dying runs, so 1 means that it is the last.
    decided: () => game.dying > 0 && game.lives === 1,
  }
}

Arcade.register({
  id: 'tower-climb',
  title: 'Tower Climb',
  category: 'Arcade',
  icon: '🧗',
  color: '#5ab0ff',
  description:
    'Bash through the ice blocks overhead and climb the frozen tower floor by floor. Stomp the snow critters and keep ahead of the rising view!',
  controls: 'Left/Right (A/D) run, Up/W/Space jumps. Mouse/touch: hold to run toward the pointer, tap to jump.',
  touchPad: true,
  create,
})
