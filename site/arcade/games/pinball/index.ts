import type { Env, GameInstance } from '../../contract'
import { whole } from '../../kit/basics/saved'
import { makeTouches } from '../../kit/play/touches'
import { advance, draw, makeView } from './draw/frame'
import { CYAN, GOLD, GREEN, PINK } from './draw/ground'
import { atPlunger, BALLS, doomed, type Event, laneChange, launch, newGame, nudge, pull, saving, step } from './rules'
import { PLUNGER, W } from './table'

const LEFT_KEYS = ['KeyZ', 'ArrowLeft', 'ShiftLeft']
const RIGHT_KEYS = ['Slash', 'ArrowRight', 'ShiftRight', 'KeyM']
const PLUNGER_KEYS = ['Space', 'ArrowDown', 'Enter']
const NUDGE_KEYS = ['ArrowUp', 'KeyX', 'KeyN']
/** A press above this line shakes the table. */
const NUDGE_Y = 260
/** So many games show the help, the first ones. */
const NOVICE = 3
/** Seconds between two sounds of the ball on a wall. */
const QUIET = 0.05
const RED = '#ff5a5a'

type Role = 'left' | 'right' | 'plunger' | 'nudge'

function create(env: Env): GameInstance {
  const { fx, keys, sfx } = env
  /** Games played to their end. */
  const games = () => whole(env.load('games'), 0)
  const game = newGame(env)
  const view = makeView(env, games() < NOVICE)
  const touches = makeTouches<Role>()
  const held = [false, false]
  let quietT = 0

  const status = () => {
    const save = saving(game) ? '  •  BALL SAVE' : ''
    env.setStatus(`Ball ${BALLS + 1 - game.balls} of ${BALLS}  •  x${game.multiplier}${save}`)
  }
  const say = (words: string, seconds?: number, color = GOLD) => view.message.say(words, color, seconds)
  const sparks = (x: number, y: number, colors: string[], count: number, speed: number, life?: number) =>
    fx.burst(x, y, colors, count, speed, { shape: 'spark', gravity: 0, life })
  const points = (n: number, x: number, y: number, color = '#ffffff', size = 16) => {
    if (n) fx.text(x, y, `+${n}`, color, size)
  }
  const prize = (n: number, x: number, y: number, message: string, seconds = 2) => {
    sfx('win')
    points(n, x, y, GOLD, 24)
    say(message, seconds)
  }

  function tell(event: Event) {
    switch (event.kind) {
      case 'ball':
      case 'out':
      case 'unsaved':
        return status()
      case 'launched':
        sfx('jump')
        return fx.burst(PLUNGER.x, 740, [GREEN, '#ffffff'], 8, 120)
      case 'skill':
        prize(event.points, 330, 90, 'SKILL SHOT!')
        fx.flash(GOLD, 0.15)
        return sparks(game.ball.x, game.ball.y, [GOLD, '#ffffff'], 30, 300)
      case 'wall':
        if (quietT > 0) return
        quietT = QUIET
        return sfx('blip')
      case 'sling':
        sfx('shoot')
        return sparks(event.at.x, event.at.y, [PINK, '#ffffff'], 10, 220, 0.3)
      case 'bumper': {
        const { at, bumper } = event
        sfx('hit')
        points(event.points, bumper.x, bumper.y - bumper.r - 8)
        sparks(at.x, at.y, [CYAN, '#ffffff'], 12, 260, 0.35)
        return fx.shake(2.5, 0.08)
      }
      case 'jackpot':
        prize(event.points, 220, 300, 'BUMPER JACKPOT!', 2.2)
        fx.flash(PINK, 0.18)
        return fx.shake(8, 0.35)
      case 'lane':
        sfx('blip')
        return points(event.points, event.lane.x, event.lane.y - 12, CYAN)
      case 'lanes':
        status()
        return prize(event.points, 245, 110, 'LANES COMPLETE — BALL SAVE!')
      case 'target':
        sfx('score')
        points(event.points, event.at.x, 135, GOLD)
        return fx.burst(event.at.x, event.at.y, [GOLD, '#ffffff'], 14, 200, { shape: 'square' })
      case 'bank':
        status()
        prize(event.points, 220, 190, `TARGETS CLEARED!  x${game.multiplier}`)
        fx.flash(GOLD, 0.15)
        return fx.shake(6, 0.3)
      case 'nudge':
        sfx('hit')
        fx.shake(6, 0.15)
        if (event.warning) say('DANGER — one more nudge tilts!')
        return
      case 'tilt':
        sfx('die')
        fx.flash(RED, 0.2)
        return say('TILT!', 3, RED)
      case 'saved':
        status()
        sfx('score')
        return say('BALL SAVED!')
      case 'lost':
        sfx('die')
        fx.shake(8, 0.3)
        if (event.bonus) return say(`Ball bonus +${event.bonus}`, 1.8)
        return say(event.tilt ? 'Tilted — no bonus' : 'Ball lost!')
      case 'over':
        env.save('games', games() + 1)
        return env.gameOver(`Game over — final score ${game.score}`)
    }
  }

  const tellAll = () => {
    if (game.score !== env.getScore()) env.setScore(game.score)
    for (const event of game.events.splice(0)) tell(event)
  }

  const any = (codes: string[]) => codes.some(code => keys[code])

  /** What keys and fingers hold up now; a flipper that rises is heard. */
  function hold() {
    const now = [any(LEFT_KEYS) || touches.holds('left'), any(RIGHT_KEYS) || touches.holds('right')]
    now.forEach((up, side) => {
      if (up && !held[side]) {
        sfx('blip')
        view.hintT = Math.min(view.hintT, 1)
      }
      held[side] = up
    })
  }

  function roleOf(x: number, y: number): Role {
    const free = !(['left', 'right', 'plunger', 'nudge'] as const).some(touches.holds)
    if (atPlunger(game) && (x > W / 2 || free)) return 'plunger'
    if (y < NUDGE_Y && !game.ball.inLane) return 'nudge'
    return x < W / 2 ? 'left' : 'right'
  }

  tellAll()

  return {
    update(dt) {
      quietT -= dt
      hold()
      if (any(PLUNGER_KEYS) || touches.holds('plunger')) pull(game)
      // The plunger was let go during a pause: that launches nothing.
      else game.charge = undefined
      step(game, dt, held, env)
      advance(view, game, dt)
      tellAll()
    },
    draw: ctx => draw(ctx, game, view),
    key(code, down, { repeat, lost }) {
      if (repeat) return
      if (!down) {
        if (PLUNGER_KEYS.includes(code) && !lost) launch(game)
      } else if (LEFT_KEYS.includes(code)) laneChange(game, -1)
      else if (RIGHT_KEYS.includes(code)) laneChange(game, 1)
      else if (NUDGE_KEYS.includes(code)) nudge(game, env)
      tellAll()
    },
    pointer(type, x, y, { pointerId = 0, lost }) {
      if (type === 'down') {
        const role = roleOf(x, y)
        touches.press(pointerId, role)
        if (role === 'nudge') nudge(game, env)
      }
      if (type === 'up' && touches.release(pointerId, lost) === 'plunger') launch(game)
      tellAll()
    },
    decided: () => doomed(game),
  }
}

Arcade.register({
  id: 'pinball',
  title: 'Pinball',
  category: 'Skill',
  icon: '🪩',
  color: '#ff5ad1',
  description:
    'Launch, flip and rack up points off bumpers, slingshots and drop targets. Hit the skill shot, chase the bumper jackpot. Three balls.',
  controls:
    'Flippers: Z / Left and / / Right (or touch left/right half). Plunger: hold Space / Down (or touch) and release.',
  width: 500,
  height: 800,
  touchPad: true,
  create,
})
