import type { Env, GameInstance } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { isRecord } from '../../kit/basics/saved'
import { makePicker } from '../../kit/levels/picker'
import { makeRecord, readList } from '../../kit/levels/records'
import { arrows } from '../../kit/play/steer'
import { makeThumbs } from '../../kit/play/thumbs'
import { addRing, advanceView, BOXES, drawMatch, drawMenu, makeView, mouthOf, say } from './draw/frame'
import { BLUE, GREEN, PINK, RED } from './draw/rink'
import { HARD, LEVELS, PRO } from './levels'
import { H, W } from './rink'
import { type Event, type Match, newMatch, scoring, step } from './rules'

const GOLD = '#ffd36b'
const ICE = '#a8dcff'
/** The keys steer towards a point this far from the mallet. */
const LEAD = 60

const readWins = (stored: unknown) => readList(isRecord(stored) && stored.wins, LEVELS.length, Number.MAX_SAFE_INTEGER)

function create(env: Env): GameInstance {
  const { fx, keys, rand, sfx } = env
  const view = makeView()
  const { value: wins, change } = makeRecord(env, 'record', readWins, wins => ({ wins }))
  const open = () => (wins[HARD] > 0 || env.perks.unlockAll ? LEVELS.length : PRO)
  /** None on the menu. */
  let match: Match | undefined
  const thumbs = makeThumbs(to => match && to && steer(match, to))

  const picker = makePicker(
    env,
    BOXES,
    open,
    0,
    i => {
      match = newMatch(i, rand)
      view.msgT = 0
      env.save('level', i)
      env.setScore(0)
      status(match)
      sfx('score')
    },
    () => {
      say(view, 'Win on Hard to unlock Pro', 1.4)
      sfx('hit')
    },
  )
  picker.selIdx = clamp(Math.trunc(Number(env.load('level', 1))) || 0, 0, open() - 1)
  env.setStatus('Pick a difficulty')

  const status = ({ level, goals }: Match) => env.setStatus(`${LEVELS[level].name} • You ${goals.me} – ${goals.ai} AI`)

  function tell(match: Match, event: Event) {
    switch (event.kind) {
      case 'wall': {
        const { at, speed } = event
        sfx('blip')
        return fx.burst(at.x, at.y, ICE, 5, 0.2 * speed, { gravity: 0, life: 0.25, size: 2 })
      }
      case 'nudge':
        say(view, 'Nudge!', 0.8)
        return sfx('jump')
      case 'touch':
        return tellTouch(match, event)
      case 'goal':
        return tellGoal(match, event)
      case 'over':
        return tellOver(match, event)
    }
  }

  function tellTouch({ puck, me, rally }: Match, { side, at, speed, saved }: Extract<Event, { kind: 'touch' }>) {
    const color = side === 'me' ? BLUE : PINK
    const hard = speed > 700
    view.pulse[side] = 1
    sfx(hard ? 'shoot' : 'hit')
    fx.burst(at.x, at.y, [color, '#ffffff'], hard ? 18 : 8, 0.35 * speed, { gravity: 0, life: 0.35, shape: 'spark' })
    if (speed > 800) fx.shake(4, 0.15)
    addRing(view, puck, color, 30 + Math.min(60, 0.05 * speed))
    if (saved) fx.text(me.x, me.y - 46, 'SAVE!', ICE, 20)
    if (side === 'me' && rally % 5 === 0) fx.text(W / 2, 390, `Rally ${rally}!`, GOLD)
  }

  function tellGoal(match: Match, { side, y, label, points }: Extract<Event, { kind: 'goal' }>) {
    const mine = side === 'me'
    const mouth = mouthOf(side, y)
    fx.burst(mouth.x, mouth.y, mine ? [GREEN, '#ffffff', BLUE] : [RED, '#ffffff'], 40, 420, { gravity: 0, life: 0.8 })
    fx.shake(10, 0.35)
    view.flash = { side, left: 0.6 }
    addRing(view, mouth, mine ? GREEN : RED, 160)
    if (mine) {
      env.addScore(points)
      fx.text(680, 240, `+${points}`, GREEN, 30)
    }
    sfx(mine ? 'score' : 'die')
    say(view, label, label.includes('•') ? 1.6 : 1.3)
    status(match)
  }

  function tellOver({ level, goals }: Match, { won, margin, shutout }: Extract<Event, { kind: 'over' }>) {
    if (!won) return env.gameOver(`AI wins ${goals.ai}–${goals.me}`)
    env.addScore(margin + shutout)
    change(() => wins[level]++)
    if (level < HARD) env.save('level', level + 1)
    if (shutout) fx.text(W / 2, H / 2, `SHUTOUT! +${shutout}`, GOLD, 34)
    fx.flash(GREEN, 0.3)
    env.win(`You win ${goals.me}–${goals.ai} on ${LEVELS[level].name}!`)
  }

  function steer(match: Match, to: Point) {
    match.hand = to
    view.hintT = 0
  }

  function steerByKeys(match: Match) {
    const { x, y } = arrows(keys)
    if (x || y) steer(match, { x: match.me.x + LEAD * x, y: match.me.y + LEAD * y })
  }

  return {
    update(dt) {
      advanceView(view, match, dt)
      if (!match) return
      steerByKeys(match)
      for (const event of step(match, dt, rand)) tell(match, event)
    },
    draw() {
      if (match) drawMatch(env, match, view)
      else drawMenu(env, view, picker.selIdx, open(), wins)
    },
    key(code, down, e) {
      if (!match) picker.key(code, down, e)
    },
    pointer(type, x, y, e) {
      if (!match) return picker.pointer(type, x, y)
      // A mouse steers also while no button is held.
      if (type === 'move' && e.pointerType !== 'touch') steer(match, { x, y })
      else thumbs.pointer(type, x, y, e)
    },
    decided: () => !!match && scoring(match),
  }
}

Arcade.register({
  id: 'air-hockey',
  title: 'Air Hockey',
  category: 'Skill',
  icon: '🏒',
  color: '#4dd2ff',
  description: 'Slam the puck past the AI goalie. First to 7 goals wins.',
  controls:
    'Move the mouse / drag on touch to control your mallet. Arrow keys / WASD also work. 1-4 pick difficulty (Pro unlocks after a Hard win).',
  create,
})
