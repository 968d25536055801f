import type { Env, GameInstance } from '../../contract'
import { finite, isRecord } from '../../kit/basics/saved'
import { makeLadder } from '../../kit/levels/ladder'
import { makePicker } from '../../kit/levels/picker'
import { byLevel, makeRecord } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows } from '../../kit/play/steer'
import { makeThumbs } from '../../kit/play/thumbs'
import { COURSES } from './courses'
import { advanceView, carve, drawRace, makeView, resetView, SKY, swingPole } from './draw/frame'
import { drawMenu, ROWS } from './draw/menu'
import { atFence, type Event, finalScore, type Hands, newRace, type Race, step, total } from './rules'

const SNOW = ['#ffffff', '#cfe4f7']
const CONFETTI = ['#e8394a', '#2b7de9', '#ffd84a', '#2ecc71']

/** Seconds for each course, 0 where there is no time yet. */
const readBests = (stored: unknown) => COURSES.map((_, i) => finite(isRecord(stored) && stored[i], 0, 0))

function create(env: Env): GameInstance {
  const { fx, keys, sfx } = env
  const view = makeView(env)
  const ladder = makeLadder(env, COURSES.length)
  const { value: bests, change } = makeRecord(env, 'bests', readBests, byLevel)
  /** None while the player picks a course. */
  let race: Race | undefined
  /** Where the thumbs steer to. */
  let target: number | undefined
  const thumbs = makeThumbs(to => {
    target = to?.x
  })

  const picker = makePicker(
    env,
    ROWS,
    ladder.open,
    1,
    i => {
      race = newRace(i)
      resetView(view)
      env.setScore(0)
      const best = bests[i] ? `, best ${bests[i].toFixed(2)}s` : ''
      env.setStatus(`${COURSES[i].name} — ${COURSES[i].gates} gates${best}`)
      sfx('score')
    },
    i => {
      sfx('hit')
      fx.text(400, ROWS[i].y + 30, 'Finish the previous course first', '#ffb3b3')
    },
  )
  picker.selIdx = 0

  function tell(race: Race, event: Event) {
    const { x } = race.skier
    // Below the skier: above is the panel with the time.
    const float = (words: string, color: string, size = 22) => floatNear(env, x, SKY + 90, words, color, size)
    switch (event.kind) {
      case 'tick':
        return sfx('blip')
      case 'go':
        return sfx('score')
      case 'mogul':
        sfx('blip')
        return fx.shake(2, 0.1)
      case 'air':
        sfx('jump')
        env.addScore(50)
        return float('AIR!', '#2b7de9', 28)
      case 'landed':
        fx.burst(x, SKY, SNOW, 16, 160, { up: 60 })
        if (event.clean) {
          sfx('score')
          env.addScore(150)
          return float('Clean landing +150', '#2ecc71')
        }
        sfx('hit')
        fx.shake(5, 0.2)
        return float('Sketchy!', '#ff9f43')
      case 'crash':
        sfx('boom')
        fx.shake(9, 0.35)
        fx.burst(x, SKY, SNOW, 30, 240, { up: 80 })
        return float('Tree!', '#ff4757', 26)
      case 'gate': {
        const { red, state } = event.gate
        if (state === 'passed') {
          env.addScore(100)
          sfx('blip')
          return fx.burst(x, SKY, [red ? '#e8394a' : '#2b7de9', '#ffffff'], 10, 150, { gravity: 0 })
        }
        sfx('hit')
        fx.flash('#ff3030', 0.15)
        fx.shake(4, 0.15)
        return float('Missed gate +5s', '#ff4757')
      }
      case 'clip':
        swingPole(view, event.gate, event.side)
        return sfx('hit')
      case 'finish':
        return tellFinish(race)
      case 'over':
        return event.won ? env.win(event.text) : env.gameOver(event.text)
    }
  }

  function tellFinish(race: Race) {
    const { course, skier } = race
    const time = Math.round(100 * total(race)) / 100
    const record = change(() => {
      bests[course] = Math.min(bests[course] || time, time)
    })
    ladder.reach(course + 2)
    env.setScore(finalScore(race))
    sfx('win')
    fx.flash('#ffffff', 0.25)
    fx.burst(skier.x, SKY, CONFETTI, 50, 320, { up: 120 })
    fx.text(400, 250, record ? 'NEW RECORD!' : 'FINISH!', '#ffd84a', 40)
  }

  function hands(): Hands {
    const { x, y } = arrows(keys)
    return { steer: -x, tuck: y > 0, brake: y < 0, target }
  }

  return {
    update(dt) {
      advanceView(view, race, dt)
      if (!race) return
      const run = race
      const { skier } = run
      inFrames(dt, part => {
        const { angle } = skier
        for (const event of step(run, part, hands())) tell(run, event)
        if (run.state !== 'countdown') carve(view, env, skier, skier.angle - angle, part)
        if (run.state === 'race' && atFence(skier) && env.rand(0, 1) < 8 * part)
          fx.burst(skier.x, SKY, '#ffffff', 3, 80)
      })
    },
    draw() {
      if (race) drawRace(env, race, view, bests[race.course])
      else drawMenu(env, view, picker.selIdx, ladder.open(), bests)
    },
    key(code, down, e) {
      if (!race) picker.key(code, down, e)
    },
    pointer(type, x, y, e) {
      // The press that picks a course doesn't steer: only another one does.
      if (race) thumbs.pointer(type, x, y, e)
      else picker.pointer(type, x, y)
    },
    decided: () => race?.state === 'glide',
  }
}

Arcade.register({
  id: 'slalom-ski',
  title: 'Slalom Ski',
  category: 'Sports',
  icon: '⛷️',
  color: '#5dade2',
  description:
    'Carve down the mountain through slalom gates. Dodge pines, ride the moguls, launch off jumps and beat your best time on five courses.',
  controls: 'Left/Right (A/D) to carve, Down to tuck, Up to brake. Mouse/touch: hold and steer toward the pointer.',
  touchPad: true,
  create,
})
