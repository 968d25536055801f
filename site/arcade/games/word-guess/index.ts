import type { Env, GameInstance } from '../../contract'
import { inside } from '../../kit/basics/geometry'
import { record, whole } from '../../kit/basics/saved'
import { makeRecord, readList } from '../../kit/levels/records'
import { letterOf } from '../../kit/play/letters'
import { loadSettings } from '../../kit/table/cfg'
import { GOLD, GREEN } from '../../kit/table/colors'
import { makeUI } from '../../kit/table/panel'
import { advanceView, DIFF_B, drawGame, HINT_B, KEYS, makeView, NEW_B, PRAISE_X } from './draw'
import * as rules from './rules'

/** Seconds that a melted snowman stays on the screen before the round ends. */
const MELTED = 2.6
/** Seconds after a solved word in which a tap doesn't ask for the next: it may have been meant for a letter. */
const HOLD = 0.4

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const ui = makeUI(env)
  const view = makeView(env)
  const cfg = loadSettings(env, { diff: 1 }, { diff: [0, 1, 2] })
  const { value: rec, change } = makeRecord(env, 'rec', value => {
    const stored = record(value, { bestStreak: [0, 0, 0], solved: 0, lost: 0 })
    return {
      ...stored,
      bestStreak: readList(stored.bestStreak, 3, Number.MAX_SAFE_INTEGER),
      solved: whole(stored.solved, 0),
      lost: whole(stored.lost, 0),
    }
  })
  const run = rules.newRun(cfg.diff, env)
  let endTimer = 0
  showWord()

  function showWord() {
    view.revealT = []
    env.setStatus(`Word ${run.solved + 1} — ${run.word.length} letters · ${run.max} melts allowed`)
  }

  function skip() {
    rules.skip(run, env)
    // The press ends here: the next word has no part in it.
    env.pointer.down = false
    if (run.state === 'play') showWord()
  }

  function pickDiff(diff: number) {
    if (diff === run.diff || env.finish?.() || !rules.setDiff(run, diff, env)) return
    cfg.diff = diff
    env.save('cfg', cfg)
    sfx('blip')
    showWord()
  }

  function hint() {
    const letter = rules.hint(run, env)
    sfx(letter ? 'jump' : 'hit')
    if (letter) guess(letter, true)
  }

  function guess(letter: string, viaHint = false) {
    const result = rules.guess(run, letter)
    if (result === 'hit') {
      sfx('blip')
      let count = 0
      ;[...run.word].forEach((other, i) => {
        if (other !== letter) return
        count++
        view.revealT[i] = view.clock + 0.05 * i
      })
      if (count > 1 && !viaHint) fx.text(PRAISE_X, 190, `×${count}!`, GREEN, 22)
      if (run.state === 'won') solved()
    } else if (result === 'miss') {
      sfx('hit')
      view.shakeT = 0.35
      fx.burst(170, 190, ['#bbdefb', '#e3f2fd'], 12, 120, { gravity: 300 })
      if (run.state === 'lost') melted()
    }
  }

  function solved() {
    const points = rules.points(run)
    env.addScore(points)
    change(() => {
      rec.solved++
      rec.bestStreak[run.diff] = Math.max(rec.bestStreak[run.diff], run.streak)
    })
    view.wonT = view.clock
    sfx('score')
    fx.text(PRAISE_X, 140, `+${points}`, GOLD, 28)
    fx.burst(560, 230, [GREEN, GOLD, '#4fc3f7', '#fff'], 30, 260)
    env.setStatus(`Solved! Streak ${run.streak} — press Enter or tap for the next word`)
  }

  function melted() {
    endTimer = MELTED
    change(() => rec.lost++)
    sfx('die')
    fx.shake(5, 0.3)
    env.setStatus(`The word was ${run.word}`)
  }

  return {
    update(dt) {
      advanceView(view, run, dt, env)
      if (run.state !== 'lost') return
      endTimer -= dt
      if (endTimer <= 0) env.gameOver(`The word was ${run.word} — streak ${run.streak}`)
    },

    draw() {
      drawGame(env, ui, run, view, { streak: run.streak, best: rec.bestStreak[run.diff], solved: rec.solved })
    },

    key(code, down, e) {
      if (!down || e.repeat) return
      const letter = letterOf(e)
      if (code === 'Enter' || code === 'Space') {
        if (run.state === 'won') skip()
      } else if (letter) guess(letter)
      else if (code === 'Slash' || code === 'Digit1' || e.key === '?') {
        // Some browsers open their search with it.
        e.preventDefault?.()
        hint()
      }
    },

    pointer(type, x, y, e) {
      ui.follow(type, x, y, e)
      if (type !== 'down') return
      const diff = ui.segHit(DIFF_B, 3, x, y)
      if (diff >= 0) pickDiff(diff)
      else if (inside(HINT_B, x, y)) hint()
      else if (inside(NEW_B, x, y)) skip()
      else if (run.state === 'won') {
        if (view.clock - view.wonT > HOLD) skip()
      } else {
        const key = KEYS.find(key => inside(key, x, y))
        if (key) guess(key.letter)
      }
    },

    decided: () => run.state === 'lost',
  }
}

Arcade.register({
  id: 'word-guess',
  title: 'Word Guess',
  category: 'Board & Card',
  icon: '⛄',
  color: '#5dade2',
  description:
    'Guess the hidden word one letter at a time before the snowman melts. Three difficulty levels, hints and streaks.',
  controls:
    'Type letters or tap the on-screen keys. Hint (?) reveals a letter for one melt. Enter / tap for the next word.',
  startScreen: false,
  typing: true,
  create,
})
