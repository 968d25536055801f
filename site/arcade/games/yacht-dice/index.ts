import type { Env, GameInstance } from '../../contract'
import { inside } from '../../kit/basics/geometry'
import { record, whole } from '../../kit/basics/saved'
import { makeRecord } from '../../kit/levels/records'
import { GOLD, GREEN } from '../../kit/table/colors'
import { makeEnding } from '../../kit/table/ending'
import { makeUI } from '../../kit/table/panel'
import {
  BONUS_Y,
  canRoll,
  canScore,
  dieAt,
  drawGame,
  type Rec,
  ROLL,
  rowAt,
  rowsNear,
  rowY,
  UNDO_B,
  type View,
} from './draw'
import {
  CATS,
  fill,
  grandTotal,
  hold,
  isFinished,
  isYacht,
  mayHold,
  newGame,
  ROUNDS,
  roll,
  roundOf,
  undo,
  upperBonus,
  values,
  YACHT,
} from './rules'
import { atRest, TUMBLE, thrown, tumble } from './tumble'

/** Games in the table of the best. */
const BEST = 5
const SPARKS = [GOLD, '#ff8a65', '#fff']

function readRec(stored: unknown): Rec {
  const { best, games, yachts } = record(stored, { best: [], games: 0, yachts: 0 } as Rec)
  const scores = best.filter(score => Number.isFinite(score) && score >= 0)
  return { best: scores.sort((a, b) => b - a).slice(0, BEST), games: whole(games, 0), yachts: whole(yachts, 0) }
}

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const ui = makeUI(env)
  const ending = makeEnding(env, ui)
  const game = newGame()
  const { value: rec, change: changeRec } = makeRecord(env, 'rec', readRec)
  const view: View = { game, dice: game.dice.map(atRest), rollT: 0, picked: -1, glow: { row: -1, t: 0 }, rec, rank: 0 }

  const askToRoll = () => env.setStatus(`Round ${roundOf(game)} of ${ROUNDS} — roll the dice`)
  /** More Yachts rolled, or fewer: one was taken back. */
  const countYacht = (n: number) =>
    changeRec(() => {
      rec.yachts = Math.max(0, rec.yachts + n)
    })

  function throwDice() {
    if (!canRoll(view)) return
    if (game.held.every(Boolean)) return sfx('hit')
    roll(game, env.randInt)
    view.dice = game.held.map(held => (held ? atRest() : thrown(env)))
    view.rollT = TUMBLE
    view.picked = -1
    sfx('jump')
  }

  function land() {
    view.rollT = 0
    view.dice = game.dice.map(atRest)
    if (isYacht(game)) {
      fx.text(580, 150, 'YACHT!', GOLD, 34)
      fx.burst(580, 220, SPARKS, 30, 260)
      sfx('win')
    }
    const next = game.rollsLeft ? 'hold dice and roll again, or pick a category' : 'pick a category to score'
    env.setStatus(`Round ${roundOf(game)} — ${next}`)
  }

  function toggle(i: number) {
    if (view.rollT || !mayHold(game) || isFinished(game)) return
    hold(game, i)
    sfx('blip')
  }

  function score(row: number) {
    if (!canScore(view) || game.card[row] !== undefined) return
    const points = values(game)[row]
    const { yachtBonus } = game
    const bonus = upperBonus(game)
    fill(game, row)
    env.setScore(grandTotal(game))
    view.picked = -1
    view.glow = { row, t: 0.9 }

    sfx(points ? 'score' : 'hit')
    fx.text(200, rowY(row), points ? `+${points}` : '0', points ? '#2e7d32' : '#999', 20)
    if (game.yachtBonus > yachtBonus) {
      fx.text(580, 150, 'Yacht bonus +100!', GOLD, 26)
      fx.burst(580, 220, SPARKS, 40, 320)
    }
    if (row === YACHT && points) {
      countYacht(1)
      fx.flash('#fff', 0.2)
      fx.burst(580, 220, [GOLD, '#e67e22', '#fff', GREEN], 60, 380)
      fx.shake(6, 0.3)
    }
    if (upperBonus(game) > bonus) {
      fx.text(200, BONUS_Y, 'Upper bonus +35!', GOLD, 22)
      sfx('win')
    }
    if (isFinished(game)) finish()
    else askToRoll()
  }

  /** Among other open rows a finger picks one first, and the next tap fills it. */
  function tapRow(x: number, y: number) {
    const rows = rowsNear(game, x, y)
    if (!canScore(view) || !rows.length) return
    const [row] = rows
    if (row === view.picked || (rows.length === 1 && row === rowAt(x, y))) return score(row)
    view.picked = row
    sfx('blip')
    env.setStatus(`${CATS[row].name} for ${values(game)[row]}? Tap again to score`)
  }

  function takeBack() {
    if (!game.before) return
    const yacht = game.card[YACHT]
    undo(game)
    // Or the same Yacht would count again and again.
    if (yacht && game.card[YACHT] === undefined) countYacht(-1)
    view.glow.t = 0
    env.setScore(grandTotal(game))
    env.setStatus(`Round ${roundOf(game)} — pick a category`)
    sfx('blip')
  }

  function finish() {
    const total = grandTotal(game)
    changeRec(() => {
      rec.games++
      rec.best = [...rec.best, total].sort((a, b) => b - a).slice(0, BEST)
    })
    const rank = rec.best.indexOf(total) + 1
    view.rank = rank
    if (rank === 1) {
      fx.flash(GOLD, 0.2)
      fx.burst(580, 260, [GOLD, '#fff', '#e67e22'], 60, 360)
      sfx('win')
    }
    const sub = rank === 1 ? 'New personal best!' : rank ? `High score #${rank}` : `Best: ${rec.best[0]}`
    const text = `Final score: ${total}`
    const end = rank === 1 ? `${text} — new best!` : text
    ending.decide({ won: true, title: `Final score ${total}`, sub, col: GOLD, text: end }, 2.2, 0.4)
    env.setStatus(rank ? `${text} — #${rank} on your high-score table!` : text)
  }

  function update(dt: number) {
    if (view.rollT) {
      view.rollT -= dt
      view.dice.forEach((die, i) => {
        if (!game.held[i] && tumble(die, view.rollT, dt, env)) sfx('blip')
      })
      if (view.rollT <= 0) land()
    }
    view.glow.t = Math.max(0, view.glow.t - dt)
    ending.step(dt)
  }

  function tap(x: number, y: number, touched: boolean) {
    const die = dieAt(x, y)
    const row = rowAt(x, y)
    if (inside(ROLL, x, y)) throwDice()
    else if (inside(UNDO_B, x, y)) takeBack()
    else if (die >= 0) toggle(die)
    else if (touched) tapRow(x, y)
    else if (row >= 0) score(row)
  }

  askToRoll()
  return {
    update,
    draw() {
      drawGame(env, ui, view)
      ending.draw()
    },
    pointer(type, x, y, e) {
      ui.follow(type, x, y, e)
      if (type === 'down') tap(x, y, e.pointerType === 'touch')
    },
    key(code, down, { repeat }) {
      if (!down || repeat) return
      if (code === 'Space' || code === 'KeyR') throwDice()
      else if (code === 'KeyU' || code === 'Backspace') takeBack()
      else if (/^Digit[1-5]$/.test(code)) toggle(Number(code[5]) - 1)
    },
    decided: () => ending.decided,
  }
}

Arcade.register({
  id: 'yacht-dice',
  title: 'Yacht Dice',
  category: 'Board & Card',
  icon: '🎲',
  color: '#e67e22',
  description:
    'Roll five dice up to three times per turn and fill all 13 categories. Yacht bonuses, jokers and a high-score table.',
  controls:
    'Roll (Space). Tap dice (or 1–5) to hold them. Tap a category to score it. U undoes your last scoring choice before the next roll.',
  startScreen: false,
  create,
})
