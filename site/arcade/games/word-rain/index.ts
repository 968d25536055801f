import type { Env, GameInstance } from '../../contract'
import { inside } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { whole } from '../../kit/basics/saved'
import { makeBestList } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { letterOf } from '../../kit/play/letters'
import { dirOf } from '../../kit/play/steer'
import * as scene from './draw'
import {
  accuracy,
  type Cleared,
  drop,
  type Event,
  MODES,
  multiplier,
  newStorm,
  type Storm,
  step,
  type,
  type Word,
  wpm,
} from './rules'

const { GOLD, ICE, TEAL } = scene
const SPLASH = {
  normal: ['#8fb0ff', '#c4d3ff', '#fff'],
  gold: [GOLD, '#fff'],
  bomb: ['#ff5a5a', '#ffb36b'],
  heart: ['#ff7ab6', '#fff'],
  ice: [ICE, '#5ad1ff', '#fff'],
}

function create(env: Env): GameInstance {
  const { fx, sfx, W, H } = env
  const view = scene.makeView(env)
  const bestWpm = makeBestList(env, 'bestWpm', MODES.length)
  let mode = whole(env.load('mode'), 1, 0, MODES.length - 1)
  /** None on the menu. */
  let storm: Storm | undefined
  env.setStatus('Choose a difficulty')

  function startGame(i: number) {
    mode = i
    env.save('mode', mode)
    storm = newStorm(mode)
    env.pointer.down = false
    scene.announce(view, MODES[mode].name.toUpperCase())
    sfx('score')
  }

  // What the player sees and hears of the rules

  function tell(storm: Storm, events: Event[]) {
    for (const event of events) {
      if (event.kind === 'typed') {
        sfx('blip')
        scene.shoot(view, event.word)
      } else if (event.kind === 'missed') {
        sfx('hit')
        fx.shake(2, 0.1)
        view.flash = 0.2
        view.shaken = { word: storm.target, left: 0.25 }
      } else if (event.kind === 'cleared') showCleared(storm, event)
      else if (event.kind === 'landed') showLanded(event.word, event.hurts)
      else finish(storm)
    }
  }

  function showLanded(word: Word, hurts: boolean) {
    const x = scene.middleOf(word)
    const ground = scene.groundOf(view)
    if (!hurts) return fx.burst(x, ground, '#8890a0', 10)
    sfx('die')
    view.flash = 0.4
    fx.shake(8, 0.3)
    fx.burst(x, ground, ['#ff5a5a', '#ffb36b'], 24, 260, { up: 120 })
  }

  function showCleared(storm: Storm, { word, points, perfect, levelUp, healed, blasted, loot }: Cleared) {
    const { combo } = storm
    const mult = multiplier(combo)
    const x = scene.middleOf(word)
    const times = mult > 1 ? ` x${mult}` : ''
    env.addScore(points + loot)
    floatNear(env, x, word.y - 10, `+${points}${times}`, times ? GOLD : '#9fd0ff', 20 + 2 * mult, 76)
    if (perfect) floatNear(env, x, word.y - 36, 'PERFECT', TEAL, 15)
    view.recoil = 1
    for (let i = 0; i < word.text.length; i++) {
      fx.burst(scene.letterX(word, i), word.y, SPLASH[word.kind], 5, 180, { gravity: 500, shape: 'square' })
    }
    if (combo % 10 === 0) fx.text(W / 2, H / 2 - 60, `${combo} COMBO!`, GOLD, 34)
    if (levelUp) {
      scene.announce(view, `LEVEL ${storm.level}`)
      fx.flash('#6c8cff', 0.15)
    }
    sfx(levelUp || combo % 10 === 0 ? 'win' : 'score')

    if (word.kind === 'gold') fx.text(W / 2, 120, 'SLOW MOTION', GOLD, 30)
    if (healed) fx.text(60, scene.groundOf(view) + 20, '+1 ♥', '#ff7ab6', 26)
    if (word.kind === 'ice') {
      fx.flash(ICE, 0.2)
      fx.text(W / 2, 150, 'FROZEN!', ICE, 30)
      for (const other of storm.words) fx.burst(scene.middleOf(other), other.y, SPLASH.ice, 6, 90)
    }
    if (word.kind === 'bomb') {
      sfx('boom')
      fx.shake(10, 0.4)
      fx.flash('#ffb36b', 0.25)
      for (const other of blasted) fx.burst(scene.middleOf(other), other.y, SPLASH.bomb, 18, 260)
      if (loot) fx.text(W / 2, H / 2 + 40, `BOOM! +${loot}`, '#ffb36b', 30)
    }
  }

  function finish(storm: Storm) {
    const speed = wpm(storm)
    bestWpm.beat(mode, speed)
    const perfect = storm.perfects ? ` • ${storm.perfects} perfect` : ''
    env.gameOver(
      `Flooded! ${plural(storm.cleared, 'word')} • ${speed} WPM • ${accuracy(storm)}% accuracy${perfect} • best combo ${storm.bestCombo}`,
    )
  }

  function typeLetter(storm: Storm, letter: string) {
    scene.flashKey(view, letter)
    tell(storm, type(storm, letter.toLowerCase()))
  }

  return {
    update(dt) {
      scene.advanceView(view, storm, dt, env)
      if (!storm) return
      if (env.rand(0, 1) < 0.05 * (mode + 1) * dt) view.lightning = 0.25
      tell(storm, step(storm, dt, scene.groundOf(view), env))
      const combo = storm.combo >= 5 ? `  •  x${multiplier(storm.combo)} combo` : ''
      if (storm.lives) env.setStatus(`${MODES[mode].name} • Level ${storm.level}  •  ${wpm(storm)} WPM${combo}`)
    },

    draw() {
      if (storm) scene.drawGame(env, view, storm)
      else scene.drawMenu(env, view, mode, bestWpm.values)
    },

    key(code, down, e) {
      if (!down || e.repeat) return
      if (!storm) {
        const side = dirOf(code)?.x
        if (/^Digit[123]$/.test(code)) startGame(Number(code[5]) - 1)
        else if (code === 'Enter' || code === 'Space') startGame(mode)
        else if (side && code.startsWith('Arrow')) {
          mode = (mode + side + MODES.length) % MODES.length
          sfx('blip')
        }
      } else if (code === 'Escape' || code === 'Backspace') {
        e.preventDefault?.()
        drop(storm)
      } else {
        const letter = letterOf(e)
        if (letter) typeLetter(storm, letter)
      }
    },

    pointer(kind, x, y, { pointerType }) {
      if (kind !== 'down') return
      if (!storm) {
        const i = scene.MODE_BOXES.findIndex(at => inside(at, x, y))
        if (i >= 0) startGame(i)
        return
      }
      if (inside(scene.KB_BTN, x, y)) {
        view.keyboard = !view.keyboard
        return
      }
      // A finger that doesn't know where to type finds out.
      if (pointerType === 'touch' && !storm.started) view.keyboard = true
      if (!view.keyboard) return
      const key = scene.KEYS.find(key => inside(key, x, y))
      if (key) typeLetter(storm, key.letter)
      else if (inside(scene.DROP_KEY, x, y)) drop(storm)
    },
  }
}

Arcade.register({
  id: 'word-rain',
  title: 'Word Rain',
  category: 'Skill',
  icon: '⌨️',
  color: '#6c8cff',
  description:
    'Words are raining down on the city. Type them before they hit the ground! Gold words slow time, red words blast the screen, pink words heal and icy words freeze the storm. Type cleanly for PERFECT bonuses!',
  controls:
    'Type the falling words. Esc / Backspace drops your current target. On touch, use the on-screen keyboard (⌨ button toggles it).',
  typing: true,
  create,
})
