import type { Env, GameInstance } from '../../contract'
import { makeLadder } from '../../kit/levels/ladder'
import { makePicker } from '../../kit/levels/picker'
import { makeBanner } from '../../kit/play/banner'
import { arrows } from '../../kit/play/steer'
import { CARDS, drawLeg, drawSelect } from './draw/frame'
import { GREEN, hitColor, YELLOW } from './draw/panels'
import { aimAt, type Event, hold, newMatch, OPP, playerThrow, startLeg, step } from './match'
import type { Hit } from './rules'

const RED = '#ff6a5e'
/** A finger would hide what it aims at: the aim lies so many pixels above it. */
const LIFT = 70
const LAST = OPP.length - 1

function create(env: Env): GameInstance {
  const { fx, keys, sfx } = env
  const match = newMatch()
  const ladder = makeLadder(env, OPP.length, { passStops: true })
  const banner = makeBanner(1.6)
  let hintT = 0
  /** What holds the dart. */
  let holder: 'pointer' | 'Space' | undefined
  const picker = makePicker(
    env,
    CARDS,
    ladder.open,
    1,
    i => tell(startLeg(match, i)),
    () => sfx('hit'),
    true,
  )
  env.setStatus('Choose an opponent')

  function tell(events: Event[]) {
    for (const event of events) tellOne(event)
  }

  function tellOne(event: Event) {
    const { name } = OPP[match.rival]
    switch (event.kind) {
      case 'leg':
        hintT = 6
        banner.say(`Game on! vs ${name}`, YELLOW)
        return env.setStatus(`501 vs ${name} — finish on a double`)
      case 'thrown':
        return sfx('shoot')
      case 'landed':
        return tellHit(event.hit, event.at.x, event.at.y)
      case 'bust':
        banner.say('BUST!', RED)
        sfx('die')
        return fx.shake(8, 0.3)
      case 'turn': {
        const { who, total } = event
        if (!who) env.addScore(total)
        if (total < 100) return
        banner.say(total === 180 ? 'ONE HUNDRED AND EIGHTY!' : `Ton${total < 140 ? '' : '-forty'}! ${total}`, YELLOW)
        return sfx('score')
      }
      case 'checkout': {
        const { who, total, bonus, at } = event
        if (who) {
          banner.say(`${name} checks out!`, RED)
          return sfx('boom')
        }
        env.addScore(total + bonus)
        sfx('win')
        fx.flash('#3ddc6d', 0.25)
        fx.burst(at.x, at.y, [YELLOW, GREEN, '#ffffff'], 50, 320, { gravity: 120 })
        banner.say(`CHECKOUT ${total}!  +${bonus}`, GREEN)
        // Whoever beats the last one has earned the whole ladder, also with a pass.
        if (match.rival === LAST) env.save('unlocked', OPP.length)
        else ladder.reach(match.rival + 2)
        return
      }
      case 'finished':
        if (event.who) return env.gameOver(`${name} won the leg. You needed ${match.rem[0]}.`)
        if (match.rival === LAST) return env.win('You beat The Professor — darts champion!')
        match.phase = 'select'
        picker.selIdx = Math.min(ladder.open() - 1, match.rival + 1)
        return env.setStatus('Next opponent unlocked!')
    }
  }

  function tellHit(hit: Hit, x: number, y: number) {
    const { number, times, value, label } = hit
    const fine = times > 1 || number === 25
    sfx(value ? 'hit' : 'blip')
    if (value) {
      const colors = fine ? [YELLOW, '#ffffff'] : ['#b9b4ae']
      fx.burst(x, y, colors, fine ? 16 : 6, 120, { gravity: 200, size: 2.5, shape: 'spark' })
    }
    if (times === 3 || number === 25) fx.shake(3, 0.15)
    if (times === 2 && number === 25) fx.flash('#ff3b30', 0.12)
    fx.text(x, y - 22, value ? label + (times > 1 ? ` (${value})` : '') : 'Miss', hitColor(hit), times > 1 ? 24 : 18)
  }

  function grip(by: typeof holder) {
    if (match.phase !== 'aim') return
    holder = by
    hold(match)
  }

  function letGo(by: typeof holder) {
    if (holder !== by) return
    holder = undefined
    hintT = Math.min(hintT, 0.5)
    tell(playerThrow(match, env))
  }

  /** Lowers the dart without a throw. */
  function drop(by: typeof holder) {
    if (holder === by) holder = match.holdT = undefined
  }

  return {
    update(dt) {
      hintT -= dt
      banner.step(dt)
      tell(step(match, dt, arrows(keys), env))
    },

    draw() {
      if (match.phase === 'select') drawSelect(env, picker.selIdx, ladder.open())
      else drawLeg(env, match, banner, hintT)
    },

    key(code, down, e) {
      if (match.phase === 'select') picker.key(code, down, e)
      else if (code !== 'Space' || e.repeat) return
      else if (e.lost) drop('Space')
      else if (!down) letGo('Space')
      else if (holder === undefined) grip('Space')
    },

    pointer(type, x, y, { second, pointerType, lost }) {
      if (match.phase === 'select') return picker.pointer(type, x, y)
      // A second finger neither aims nor throws.
      if (second) return
      if (match.phase === 'aim' && type !== 'up') aimAt(match, x, y - (pointerType === 'touch' ? LIFT : 0))
      if (type === 'down') grip('pointer')
      else if (type === 'up') (lost ? drop : letGo)('pointer')
    },

    // Until the player's turn comes a dart may end the leg.
    decided: () => match.phase !== 'select' && match.phase !== 'aim',
  }
}

Arcade.register({
  id: 'darts',
  title: 'Darts',
  category: 'Sports',
  icon: '🎯',
  color: '#d0312d',
  description:
    '501 down against a ladder of five opponents. Proper rules: three darts a turn, busts, and you must finish on a double.',
  controls:
    'Mouse/touch: aim, hold to steady your hand, release to throw. Keys: arrows aim, hold Space to steady, release to throw.',
  touchPad: true,
  create,
})
