import type { Env, GameInstance } from '../../contract'
import { makeBestList } from '../../kit/levels/records'
import { liftFinger, makeFlatButtons } from '../../kit/menu/buttons'
import { choose, drawChoices } from '../../kit/menu/choices'
import { makeScreens } from '../../kit/menu/screens'
import { letterOf } from '../../kit/play/letters'
import * as draw from './draw'
import * as rules from './rules'
import { WORDS } from './words'

const { MODES, ROUND } = rules
const { ORANGE, SAND } = draw
const YELLOW = '#ffeaa7'
/** Seconds between two words, and between the end of a run and that of the round. */
const WORD_PAUSE = 0.45
const WIN_PAUSE = 1.4
const LOSS_PAUSE = 0.3
const HINT_COST = 10
/** A word that is done with rises from here, between the two rows of tiles. */
const WORD_Y = 336
const MENU = { picked: '#7a4a1c', other: '#4a2e12', ink: SAND, size: 23 }

function create(env: Env): GameInstance {
  const { fx, sfx, text, W, H } = env
  const screens = makeScreens<'menu' | 'play' | 'between' | 'done'>(env, 'menu')
  const buttons = makeFlatButtons(env, { plain: '#4a2e12', hot: '#6b4219', edge: 'rgba(243,156,18,0.5)' })
  const best = makeBestList(env, 'best', MODES.length)
  let mode = 0
  let run = rules.newRun(mode, env)
  const view: draw.View = { tiles: [], wrongT: 0, okT: 0, t: 0 }

  function status() {
    const word = Math.min(ROUND, run.solved + 1)
    env.setStatus(`${MODES[mode].name} · Word ${word}/${ROUND} · ${Math.ceil(run.timeLeft)}s left`)
  }

  function start(m: number) {
    mode = m
    run = rules.newRun(m, env)
    env.setScore(0)
    showWord()
  }

  function showWord() {
    view.tiles = draw.deal(run)
    screens.go('play')
    status()
  }

  function place(tile: number) {
    const placed = rules.place(run, tile)
    if (placed.kind === 'placed') sfx('blip')
    else if (placed.kind === 'right') praise(placed.points)
    else {
      view.wrongT = 0.45
      sfx('hit')
      fx.shake(4, 0.2)
    }
  }

  function praise(points: number) {
    const { word, solved } = run
    env.addScore(points)
    view.okT = 0.6
    sfx('score')
    for (let k = 0; k < word.length; k++) {
      fx.burst(draw.tileX(k, word.length), draw.ANSWER_Y, [ORANGE, YELLOW, '#fff'], 8, 160)
    }
    fx.text(W / 2, WORD_Y, `${word}  +${points}`, YELLOW, 28)
    if (solved === ROUND) finish()
    else screens.go('between')
  }

  function finish() {
    screens.go('done')
    if (run.solved === ROUND) {
      const bonus = rules.bonus(run)
      env.addScore(bonus)
      fx.flash(YELLOW, 0.25)
      fx.text(W / 2, H / 2, `Time bonus +${bonus}`, YELLOW, 32)
    }
    status()
    best.beat(mode, env.getScore())
  }

  function unplace(slot: number) {
    if (rules.unplace(run, slot)) sfx('hit')
  }

  /** What the player can do besides placing letters; only in play. */
  const acts = {
    shuffle() {
      view.tiles = rules.mix(run, env).map(i => view.tiles[i])
      sfx('blip')
    },
    hint() {
      if (!rules.hint(run)) return
      env.addScore(-Math.min(HINT_COST, env.getScore()))
      sfx('jump')
    },
    skip() {
      fx.text(W / 2, WORD_Y, run.word, '#ff7675', 26)
      sfx('die')
      rules.skip(run, env)
      showWord()
    },
    back: () => unplace(run.answer.length - 1),
  }
  const KEYS: Record<string, keyof typeof acts> = {
    Space: 'shuffle',
    Digit1: 'hint',
    Slash: 'hint',
    Escape: 'skip',
    Backspace: 'back',
  }
  const act = (name: keyof typeof acts) => () => {
    if (screens.now === 'play') acts[name]()
  }

  function drawMenu() {
    text('WORD SCRAMBLE', W / 2, 90, 46, ORANGE)
    text(`Unscramble ${ROUND} words against the clock · ${WORDS.length} words built in`, W / 2, 135, 17)
    const choices = MODES.map(({ name, min, max, time }, i) => ({
      name: `${name} · ${min}–${max} letters`,
      record: `${time}s clock · Best ${best.values[i]}`,
    }))
    drawChoices(env, buttons, choices, mode, start, MENU)
  }

  function countDown(dt: number) {
    const second = Math.ceil(run.timeLeft)
    run.timeLeft = Math.max(0, run.timeLeft - dt)
    if (!run.timeLeft) return finish()
    if (Math.ceil(run.timeLeft) !== second) status()
    if (screens.now !== 'between' || screens.t < WORD_PAUSE) return
    rules.nextWord(run, env)
    showWord()
  }

  return {
    update(dt) {
      screens.step(dt)
      if (screens.now === 'menu') return
      draw.advance(view, run, dt)
      if (screens.now !== 'done') return countDown(dt)
      const won = run.solved === ROUND
      if (screens.t < (won ? WIN_PAUSE : LOSS_PAUSE)) return
      if (won) env.win(`All ${ROUND} words unscrambled!`)
      else env.gameOver(`Time! The word was ${run.word}. Solved ${run.solved}/${ROUND}.`)
    },

    draw(ctx) {
      buttons.clear()
      draw.drawBackground(ctx)
      if (screens.now === 'menu') return drawMenu()
      draw.drawClock(env, run, view.t)
      draw.drawTiles(ctx, run, view)
      text(`Score ${env.getScore()}`, W / 2, 130, 20, SAND)
      if (screens.now === 'done') return
      buttons.button(150, 500, 120, 48, '🔀 Shuffle', act('shuffle'))
      buttons.button(285, 500, 120, 48, '💡 Hint', act('hint'))
      buttons.button(420, 500, 120, 48, '⏭ Skip', act('skip'))
      buttons.button(555, 500, 100, 48, '⌫', act('back'))
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      if (screens.now === 'menu') {
        // Space is left out: it would shuffle the word that the player hasn't seen yet.
        if (code !== 'Space' && !e.repeat) choose(code, mode, start)
        return
      }
      if (code === 'Escape') e.preventDefault?.()
      if (screens.now !== 'play' || (e.repeat && code !== 'Backspace')) return
      const letter = letterOf(e)
      if (letter) {
        const tile = rules.freeTile(run, letter)
        if (tile >= 0) place(tile)
      } else if (e.key === '?') acts.hint()
      else if (Object.hasOwn(KEYS, code)) acts[KEYS[code]]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      if (type !== 'down' || buttons.press(x, y) || screens.now !== 'play') return
      const tile = draw.tileAt(view, x, y)
      const slot = run.answer.indexOf(tile)
      if (slot >= 0) unplace(slot)
      else if (tile >= 0) place(tile)
    },

    decided: () => run.solved === ROUND || !run.timeLeft,
  }
}

Arcade.register({
  id: 'word-scramble',
  title: 'Word Scramble',
  category: 'Puzzle',
  icon: '🔤',
  color: '#e67e22',
  description:
    'Unscramble ten words before the clock runs out. Every solved word adds time; hints reveal letters but cost points.',
  controls:
    'Tap letters (or type) to build the word. Tap a placed letter / Backspace to remove. Space shuffles · 1 or ? = hint · Esc skips.',
  typing: true,
  create,
})
