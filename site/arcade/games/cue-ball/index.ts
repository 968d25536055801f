import type { Env, GameInstance } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp, plural } from '../../kit/basics/number'
import { finite, isRecord } from '../../kit/basics/saved'
import { makeRecord } from '../../kit/levels/records'
import { makeBanner } from '../../kit/play/banner'
import { type Drag, makeDrag, pullVec } from '../../kit/play/drag'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows, dirOf } from '../../kit/play/steer'
import { COLORS } from './draw/balls'
import { advance, draw, makeView, type Shot, strike } from './draw/frame'
import { onSpin } from './draw/hud'
import { confirm, cue, type Event, MIDDLE, newGame, onTable, POCKETS, placeCue, shoot, step, turnSpin } from './rules'

const GOLD = '#ffd34d'
const RED = '#ff6b5e'
/** A release so near to the press shoots nothing. Pixels. */
const CANCEL = 12
/** Radians a second, and with Shift. */
const TURN = 1.6
const FINE = 0.25
/** Seconds between two clicks of the balls: a break has more of them than an ear, or a slow device, can take. */
const QUIET = 0.05

/** The most racks cleared in a game, and the longest streak. */
function readRecords(stored: unknown) {
  const count = (name: string) => Math.floor(finite(isRecord(stored) ? stored[name] : 0, 0, 0))
  return { racks: count('racks'), streak: count('streak') }
}

function create(env: Env): GameInstance {
  const { fx, keys, sfx } = env
  const game = newGame(env)
  const { value: rec, change } = makeRecord(env, 'rec', readRecords)
  const banner = makeBanner(1.6)
  const view = makeView(banner)
  const drags = makeDrag()
  /** Direction and power set with the keys; `kbAim`: the player aimed with them last, not with the pointer. */
  let aim = 0
  let kPow = 0.5
  let kbAim = false
  let firstShot = true
  /** From the finger to the cue ball that it places. */
  let grip: Point = { x: 0, y: 0 }
  let quietT = 0

  function click() {
    if (quietT > 0) return
    quietT = QUIET
    sfx('blip')
  }

  env.setStatus('Drag back and release to break!')

  function status() {
    const streak = game.streak > 1 ? `  •  Streak ${game.streak}` : ''
    env.setStatus(`Rack ${game.rack}  •  Shots left ${game.shots}  •  Balls ${onTable(game).length}${streak}`)
  }

  function tell(event: Event) {
    switch (event.kind) {
      case 'cushion':
        return click()
      case 'click': {
        const { x, y } = event.at
        click()
        if (event.speed > 500) fx.burst(x, y, '#ffffff', 5, 120, { gravity: 0, life: 0.2, size: 2 })
        return
      }
      case 'potted':
        return tellPot(event)
      case 'scored':
        return tellScore(event)
      case 'scratch':
        env.addScore(event.points)
        env.setScore(Math.max(0, env.getScore() - 30))
        return banner.say('Scratch! -30 — place the cue ball', GOLD, 2)
      case 'few':
        return floatNear(env, env.W - 70, 84, `${plural(event.shots, 'shot')} left!`, RED, 16)
      case 'missed':
        return banner.say('Missed everything!', GOLD, 1.2)
      case 'cleared':
        env.addScore(event.bonus)
        sfx('win')
        fx.flash(GOLD, 0.15)
        fx.burst(400, MIDDLE, COLORS.slice(1, 6), 60, 380, { up: 100, life: 1.2, shape: 'square' })
        reach('racks', event.rack)
        return banner.say(`Rack cleared! +${event.bonus}  (+3 shots)`, GOLD, 2.2)
      case 'out':
        return env.gameOver(`Out of shots — ${plural(event.racks, 'rack')} cleared`)
      case 'rested':
        return status()
    }
  }

  function reach(name: keyof typeof rec, n: number) {
    change(() => {
      rec[name] = Math.max(rec[name], n)
    })
  }

  function tellPot({ ball, from, pocket, banked, bonus }: Extract<Event, { kind: 'potted' }>) {
    const { x, y } = pocket
    view.sinking.push({ n: ball.n, rot: ball.rot, from, to: pocket, age: 0 })
    view.glows[POCKETS.indexOf(pocket)] = 1
    fx.burst(x, y, [COLORS[ball.n], '#ffffff'], 12, 120, { gravity: 0, life: 0.45 })
    if (!ball.n) {
      sfx('die')
      return fx.shake(4, 0.2)
    }
    sfx('score')
    fx.shake(2, 0.1)
    const inward = y < 300 ? 1 : -1
    if (banked) floatNear(env, x, y + 30 * inward, 'BANK!', '#7fe3ff', 22)
    if (bonus) floatNear(env, x, y + 50 * inward, '+1 SHOT', GOLD, 22)
  }

  function tellScore({ points, count, banked, streak }: Extract<Event, { kind: 'scored' }>) {
    const { x, y } = cue(game)
    const many = count > 1
    env.addScore(points)
    const praise = many ? `${count} balls!` : banked ? 'Bank shot!' : 'Potted!'
    banner.say(`${praise} +${points}${streak > 1 ? `  (streak ${streak})` : ''}`, GOLD)
    floatNear(env, x, y - 24, `+${points}`, GOLD, many ? 28 : 22)
    if (many) fx.shake(4, 0.2)
    reach('streak', streak)
  }

  function play(shot: Shot) {
    const { x, y } = cue(game)
    const { angle, power } = shot
    if (!shoot(game, angle, power)) return
    drags.drop()
    aim = angle
    strike(view, game, shot)
    sfx('hit')
    const back = { x: x - 11 * Math.cos(angle), y: y - 11 * Math.sin(angle) }
    const dust = { gravity: 0, life: 0.25, size: 2 }
    fx.burst(back.x, back.y, '#ffffff', Math.round(4 + 8 * power), 60 + 120 * power, dust)
    if (firstShot && power > 0.6) fx.shake(3, 0.15)
    firstShot = false
  }

  function settle() {
    if (!confirm(game)) return
    drags.drop()
    sfx('blip')
  }

  /** The shot that the end of the drag would play. */
  function pulled(drag: Drag | undefined): Shot | undefined {
    const pull = game.state === 'aim' && drag && pullVec(drag, CANCEL)
    return pull ? { angle: pull.angle, power: Math.min(1, (pull.length - CANCEL) / 190 + 0.03) } : undefined
  }

  function steer(dt: number) {
    const { x, y } = arrows(keys)
    aim += x * (keys.ShiftLeft || keys.ShiftRight ? FINE : TURN) * dt
    kPow = clamp(kPow - 0.7 * y * dt, 0.05, 1)
    kbAim ||= !!x || !!y
  }

  return {
    update(dt) {
      quietT -= dt
      if (game.state === 'aim') steer(dt)
      inFrames(dt, part => {
        for (const event of step(game, part, env)) tell(event)
        advance(view, pulled(drags.now())?.power ?? kPow, part)
      })
    },

    draw() {
      const shot = pulled(drags.now()) ?? (kbAim ? { angle: aim, power: kPow } : undefined)
      const dragging = !!drags.now()
      draw(env, game, view, rec.racks, { shot, angle: shot?.angle ?? aim, idle: dragging && !shot, dragging })
    },

    key(code, down, { repeat }) {
      if (!down) return
      const dir = dirOf(code)
      const sure = !repeat && (code === 'Space' || code === 'Enter')
      if (game.state === 'place') {
        const { x, y } = cue(game)
        if (dir) placeCue(game, x + 10 * dir.x, y + 10 * dir.y)
        else if (sure) settle()
      } else if (code === 'KeyE') turnSpin(game)
      else if (sure) play({ angle: aim, power: kPow })
    },

    pointer(type, x, y, { pointerId: id = 0, lost }) {
      if (type === 'down') {
        if (game.state === 'roll') return
        if (onSpin(x, y)) {
          turnSpin(game)
          return sfx('blip')
        }
        if (!drags.press(x, y, id)) return
        kbAim = false
        if (game.state === 'aim') return
        const ball = cue(game)
        const near = env.dist(x, y, ball.x, ball.y) < 40
        grip = near ? { x: ball.x - x, y: ball.y - y } : { x: 0, y: 0 }
        placeCue(game, x + grip.x, y + grip.y)
      } else if (type === 'move') {
        drags.move(x, y, id)
        const drag = drags.now()
        if (drag && game.state === 'place') placeCue(game, drag.x + grip.x, drag.y + grip.y)
      } else {
        const drag = drags.release(x, y, id, lost)
        if (drag && game.state === 'place') return settle()
        const shot = pulled(drag)
        if (shot) play(shot)
      }
    },

    // The shot may be the last one, or clear the rack.
    decided: () => game.state === 'roll',
  }
}

Arcade.register({
  id: 'cue-ball',
  title: 'Cue Ball',
  category: 'Skill',
  icon: '🎱',
  color: '#1fa35c',
  description:
    'Top-down pool. Pot every ball in the rack — shots that pot nothing (or scratch) use up your shot supply. Chain pots for streak bonuses, bank balls off a cushion for extra points, and sink the glowing bonus ball for a free shot.',
  controls:
    'Drag back anywhere and release to shoot. Tap the spin ball (bottom right) to add follow / draw. After a scratch, drag the cue ball to place it. Keys: Left/Right aim (Shift = fine), Up/Down power, Space to shoot.',
  create,
})
