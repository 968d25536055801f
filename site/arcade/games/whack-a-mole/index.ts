/*
 * Ties the rules to the screen, the sound and the player's input. Keys and presses go through blow
 * to whack, and time goes through step; both answer with events, which tell turns into sounds,
 * texts and particles. The game object holds what counts and the view what merely shows, and this
 * code creates one of each per instance.
 */
import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { drawGame } from './draw/frame'
import { advance, loseHelmet, makeView, swing } from './draw/view'
import { accuracy, type Event, type Hole, holeAt, newGame, step, whack } from './rules'

/** The letters lie on the keyboard as the holes do on the field, and so does the keypad. */
const KEYMAP: Record<string, number> = Object.fromEntries([
  ...[...'QWEASDZXC'].map((letter, i) => [`Key${letter}`, i]),
  ...[...'789456123'].map((digit, i) => [`Numpad${digit}`, i]),
])

const GOLD = ['#ffd54a', '#fff3b0']
const FUR = ['#a06a3c', '#d9a066']
const DUST = '#8a5a33'

function create(env: Env): GameInstance {
  const { fx, sfx, W, H } = env
  const game = newGame()
  const best = makeBest(env, 'bestCombo')
  const view = makeView(env, best)

  function tell(event: Event) {
    switch (event.kind) {
      case 'miss':
        sfx('blip')
        return fx.burst(event.at.x, event.at.y, DUST, 6, 100, { gravity: 600 })
      case 'escaped': {
        const { at, combo } = event
        // The event carries the combo from before the loss; the game's own is already 0 by now.
        if (combo >= 3) fx.text(at.x, at.y - 30, 'Combo lost!', '#ff9d8a', 18)
        else fx.text(at.x, at.y - 30, 'Missed!', 'rgba(255,255,255,0.65)', 14)
        return
      }
      case 'clank':
        sfx('hit')
        loseHelmet(view, event.at)
        fx.burst(event.at.x, event.at.y - 85, ['#cfd8e3', '#8895a5'], 10, 240, { shape: 'spark', life: 0.4 })
        return fx.text(event.at.x, event.at.y - 100, 'CLANK!', '#dfe7f0', 18)
      case 'clock':
        sfx('score')
        fx.burst(event.at.x, event.at.y - 60, ['#7fffd4', '#fff'], 16)
        return fx.text(event.at.x, event.at.y - 95, '+5s', '#7fffd4', 28)
      case 'bomb':
        sfx('boom')
        fx.shake(14, 0.4)
        fx.flash('#ff8a2a', 0.25)
        fx.burst(event.at.x, event.at.y - 45, ['#ff8a2a', '#ffd54a', '#4a4a55'], 40, 320)
        // This text repeats the points and seconds that whack takes off, as '+5s' does for the
        // clock, so change them together.
        return floatNear(env, event.at.x, event.at.y - 95, '-25  -3s', '#ff5a4a', 26)
      case 'hit':
        return tellHit(event)
      case 'frenzy':
        sfx('win')
        fx.flash('#ffd54a', 0.2)
        return fx.text(W / 2, H / 2 - 120, 'GOLD FRENZY! ×2', '#ffd54a', 40)
      case 'rush':
        sfx('score')
        fx.flash('#ff3b30', 0.12)
        return fx.text(W / 2, H / 2 - 140, 'FINAL 10 SECONDS!', '#ff6b5a', 36)
      case 'over':
        return end()
    }
  }

  function tellHit({ at, type, points, combo }: Extract<Event, { kind: 'hit' }>) {
    const gold = type === 'gold'
    sfx(gold ? 'score' : 'hit')
    fx.burst(at.x, at.y - 60, gold ? GOLD : FUR, 16)
    // A fourth hit in a row on a helmet mole reads '+31  x4'; the row is named from the third hit
    // on.
    const text = `+${points}${combo > 2 ? `  x${combo}` : ''}`
    // The letters grow by one for each hit in the row, up to 32.
    floatNear(env, at.x, at.y - 95, text, gold ? GOLD[0] : '#fff', 22 + Math.min(combo, 10))
    if (combo >= 5) fx.shake(2, 0.1)
  }

  function end() {
    const { score, bestCombo, escaped } = game
    best.beat(bestCombo)
    // A round without points counts as lost, however many clocks were struck.
    if (!score) return env.gameOver("Time's up!")
    const summary = `best combo ${bestCombo} · ${accuracy(game)}% accuracy · ${escaped} got away`
    env.win(`Time's up! ${score} pts · ${summary}`)
  }

  function blow(i: number) {
    const { x, y }: Hole = game.holes[i]
    // The grip goes to the right of the hole and above it: at the end of the swing the head has
    // tipped about 44 to the left, which brings it over the mole.
    swing(view, x + 40, y - 70)
    const events = whack(game, i)
    // The score changes in whack and not in step, so passing it on here is enough. It happens
    // before the events are told.
    if (game.score !== env.getScore()) env.setScore(game.score)
    for (const event of events) tell(event)
  }

  return {
    // A bomb may have taken the last seconds.
    decided: () => !game.time,
    update(dt) {
      for (const event of step(game, dt, env)) tell(event)
      // Comes after step, so the sky already reacts to a frenzy that ended in this frame.
      advance(view, game, dt)
      const { time, combo, frenzy } = game
      // Conditions that fail leave false in the list, and the filter below drops them before the
      // separators go in.
      const line = [`${Math.ceil(time)}s left`, combo > 1 && `combo x${combo}`, frenzy > 0 && 'FRENZY!']
      env.setStatus(line.filter(Boolean).join('  •  '))
    },
    draw: () => drawGame(game, view),
    key(code, down, { repeat }) {
      // A key held down repeats, and each repeat would count as another blow, mostly a miss that
      // ends the combo.
      if (down && !repeat && Object.hasOwn(KEYMAP, code)) blow(KEYMAP[code])
    },
    pointer(type, x, y) {
      // Moves the hammer without touching its swing, so a blow under way carries on at the new
      // place.
      if (type === 'move') Object.assign(view.hammer, { x: x + 30, y: y - 40 })
      if (type !== 'down') return
      const i = holeAt(game, x, y)
      // Compared with undefined because 0 is a valid hole. A press away from all holes swings the
      // hammer but costs nothing, while one at an empty hole counts as a miss.
      if (i === undefined) swing(view, x + 30, y - 40)
      else blow(i)
    },
  }
}

Arcade.register({
  id: 'whack-a-mole',
  title: 'Whack-a-Mole',
  category: 'Skill',
  icon: '🔨',
  color: '#c98a3c',
  description: 'Bop the moles as they pop up, grab the golden ones, and leave the bombs alone. 60 seconds!',
  controls: 'Click / tap moles. Keys Q W E / A S D / Z X C or numpad 7-9 / 4-6 / 1-3.',
  create,
})
