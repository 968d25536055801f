import type { Env, GameInstance } from '../../contract'
import { plural } from '../../kit/basics/number'
import { isRecord, whole } from '../../kit/basics/saved'
import { makeRecord } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { makePainter } from './draw/frame'
import { addRing, advance, makeView, type Records } from './draw/view'
import { accuracy, breaksCombo, type Event, multiplier, newGame, rank, shoot, step } from './rules'

const RED = '#ff5a5a'
const GOLD = '#ffd36b'
const CYAN = '#7dffea'
const GREY = '#888'
/** Hits below which a game's accuracy is no record. */
const ENOUGH = 10

function readRecords(stored: unknown): Records {
  const { bestAcc, bestCombo, games } = isRecord(stored) ? stored : {}
  return { bestAcc: whole(bestAcc, 0, 0, 100), bestCombo: whole(bestCombo, 0), games: whole(games, 0) }
}

function create(env: Env): GameInstance {
  const { fx, sfx, W, H, canvas } = env
  const game = newGame()
  const { value: rec, change } = makeRecord(env, 'rec', readRecords)
  const view = makeView(env, rec)
  const draw = makePainter(view)
  // The crosshair takes the pointer's place.
  canvas.style.cursor = 'none'
  env.setStatus('45 seconds — go!')

  function tell(event: Event) {
    switch (event.kind) {
      case 'pop':
        return tellPop(event)
      case 'miss': {
        const { x, y } = event.at
        view.missFlash = 0.15
        sfx('hit')
        fx.burst(x, y, GREY, 6, 90, { gravity: 0, life: 0.3, size: 3 })
        return floatNear(env, x, y - 20, '-10', RED, 18)
      }
      case 'expired': {
        const { target } = event
        if (!breaksCombo(target)) return
        fx.burst(target.x, target.y, GREY, 6, 60, { gravity: 0, life: 0.3 })
        if (game.hits) fx.text(target.x, target.y - 20, 'missed', GREY, 14)
        return
      }
      case 'bomb': {
        const { x, y } = event.target
        sfx('boom')
        fx.shake(12, 0.4)
        fx.flash('#ff2d2d', 0.25)
        fx.burst(x, y, ['#ff8a2a', '#ffc23a', '#444'], 40, 380, { life: 0.8 })
        return floatNear(env, x, y, 'BOMB! -5s', RED, 28)
      }
      case 'clock': {
        const { x, y } = event.target
        sfx('score')
        fx.burst(x, y, [CYAN, GOLD], 18, 260, { gravity: 0, shape: 'spark' })
        return floatNear(env, x, y - 20, '+3s', CYAN, 28)
      }
      case 'star': {
        const { x, y } = event.target
        sfx('win')
        fx.flash(GOLD, 0.15)
        fx.burst(x, y, [GOLD, '#fff', '#ff7ac8'], 28, 320, { gravity: 0, shape: 'spark' })
        return floatNear(env, x, y - 20, 'FRENZY x2!', GOLD, 30)
      }
      case 'split':
        return floatNear(env, event.target.x, event.target.y - 40, 'SPLIT!', '#9be8ff', 22)
      case 'streak':
        sfx('win')
        fx.flash(GOLD, 0.1)
        return fx.text(W / 2, H / 2, `${event.combo} STREAK! +1s`, GOLD, 34)
      case 'second':
        return fx.text(W / 2, H / 2 - 120, event.left, RED, 48)
      case 'over':
        return finish()
    }
  }

  function tellPop({ target, r, points, bullseye }: Extract<Event, { kind: 'pop' }>) {
    const { x, y, hue } = target
    const color = `hsl(${hue},90%,62%)`
    sfx(bullseye ? 'score' : 'shoot')
    const count = bullseye ? 26 : 16
    fx.burst(x, y, [color, '#fff'], count, bullseye ? 340 : 240, { gravity: 200, shape: 'square', size: 5 })
    floatNear(env, x, y - 30, `${bullseye ? 'BULLSEYE ' : ''}+${points}`, bullseye ? GOLD : '#fff', bullseye ? 24 : 20)
    addRing(view, target, r, color)
    if (bullseye) fx.shake(2, 0.08)
  }

  function finish() {
    const { hits, score, bestCombo } = game
    const acc = accuracy(game)
    change(() => {
      rec.games++
      if (hits >= ENOUGH) rec.bestAcc = Math.max(rec.bestAcc, acc)
      rec.bestCombo = Math.max(rec.bestCombo, bestCombo)
    })
    const end = score ? env.win : env.gameOver
    end(`Time! Rank ${rank(score)} — ${plural(hits, 'hit')}, ${acc}% accuracy, best streak ${bestCombo}`)
  }

  return {
    // A bomb may have taken the last seconds.
    decided: () => !game.time,
    update(dt) {
      for (const event of step(game, dt, env)) tell(event)
      advance(view, dt)
      env.setStatus(`${Math.ceil(game.time)}s  •  x${multiplier(game)}  •  ${game.hits}/${game.shots} hits`)
    },
    draw: () => draw(game),
    pointer(type, x, y, { pointerType }) {
      Object.assign(view.aim, { x, y })
      if (type !== 'down') return
      view.recoil = 1
      view.hintT = 0
      const events = shoot(game, { x, y }, env, pointerType === 'touch')
      if (game.score !== env.getScore()) env.setScore(game.score)
      for (const event of events) tell(event)
    },
    destroy() {
      canvas.style.cursor = ''
    },
  }
}

Arcade.register({
  id: 'target-pop',
  title: 'Target Pop',
  category: 'Skill',
  icon: '🎯',
  color: '#ff4d6d',
  description:
    'Pop shrinking targets as fast as you can. Chain hits for combos, grab golden clocks for extra time, split the cluster targets, catch frenzy stars, and never touch a bomb. 45 seconds.',
  controls:
    'Click / tap the targets. Hit near the bullseye for bonus points. Avoid the black bombs. Stars start a 2x frenzy.',
  create,
})
