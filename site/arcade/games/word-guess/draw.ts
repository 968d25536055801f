import type { Env } from '../../contract'
import { type Ctx, disc, fillBox, oval, stroke, upright } from '../../kit/basics/draw'
import { ease } from '../../kit/basics/ease'
import { inside } from '../../kit/basics/geometry'
import { textIn } from '../../kit/basics/text'
import { drawKey, letterKeys } from '../../kit/play/letters'
import { closing } from '../../kit/play/pace'
import { GOLD, GREEN } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { MEDIUM_NAMES } from '../../kit/table/strengths'
import { canHint, misses, type Run } from './rules'
import { drawSnowman } from './snowman'

export const DIFF_B = { x: 10, y: 8, w: 270, h: 40 }
export const HINT_B = { x: 600, y: 8, w: 92, h: 40 }
export const NEW_B = { x: 700, y: 8, w: 90, h: 40 }
export const KEYS = letterKeys({ left: [83, 115, 179], top: 418, w: 58, h: 52, gap: 6 })

/** The middle of everything beside the snowman. */
const X = 560
/** Praise rises here, between the snowman and the records: over them nobody could read either. */
export const PRAISE_X = 375
const TILES_Y = 232
const SNOWMAN = { x: 170, y: 340 }
/** Below this line the snow has reached the ground. */
const SNOW_END = 330

/** All that moves on the screen. Times are on `clock`, in seconds. */
type View = {
  clock: number
  /** When the word was solved. */
  wonT: number
  /** When the tile of each place in the word begins to flip open. */
  revealT: number[]
  /** The melts that the snowman shows; runs after the real ones. */
  melt: number
  /** Seconds that the snowman goes on shaking. */
  shakeT: number
  flakes: { x: number; y: number; size: number; speed: number }[]
}

export function makeView({ rand }: Env): View {
  const flakes = Array.from({ length: 60 }, () => ({
    x: rand(0, 800),
    y: rand(0, 400),
    size: rand(1, 3.5),
    speed: rand(15, 45),
  }))
  return { clock: 0, wonT: 0, revealT: [], melt: 0, shakeT: 0, flakes }
}

export function advanceView(view: View, { wrong, max }: Run, dt: number, { rand }: Env) {
  view.clock += dt
  view.shakeT = Math.max(0, view.shakeT - dt)
  view.melt += (wrong - view.melt) * closing(3, dt)
  // The face changes at whole melts, which the glide alone would never reach.
  if (Math.abs(wrong - view.melt) < 0.05) view.melt = wrong
  const pace = 1 - 0.8 * Math.min(1, view.melt / max)
  for (const flake of view.flakes) {
    flake.y += flake.speed * dt * pace
    flake.x += Math.sin(view.clock + 3 * flake.size) * 10 * dt
    if (flake.y > SNOW_END) Object.assign(flake, { x: rand(0, 800), y: -5 })
  }
}

type Records = { streak: number; best: number; solved: number }

export function drawGame(env: Env, ui: Ui, run: Run, view: View, { streak, best, solved }: Records) {
  const { ctx, text } = env
  const warmth = Math.min(1, view.melt / run.max)
  drawWinter(ctx, view, warmth)
  const shaken = 5 * Math.sin(60 * view.shakeT)
  drawSnowman(ctx, SNOWMAN.x + shaken, SNOWMAN.y, view.melt, run.max)

  ui.seg(DIFF_B, MEDIUM_NAMES, run.diff)
  ui.button(HINT_B, '? Hint', { disabled: !canHint(run) })
  ui.button(NEW_B, 'Skip ⟳', { disabled: run.state === 'lost' })

  // The sun grows until it shines behind the words.
  fillBox(ctx, X - 140, 96, 280, 28, 14, 'rgba(6,12,22,0.6)')
  textIn(env, 264, `Streak ${streak}  ·  Best ${best}  ·  Solved ${solved}`, X, 110, 15, GOLD)
  drawMelts(env, run)
  drawWord(env, run, view)
  const missed = misses(run)
  if (missed.length) text(`Misses: ${missed.join(' ')}`, X, 290, 14, '#ff8a80')
  if (run.state !== 'play') drawResult(env, run)
  drawKeyboard(env, ui, run)
}

function drawWinter(ctx: Ctx, { flakes }: View, warmth: number) {
  const [r, g, b] = [22 + 60 * warmth, 50 + 20 * warmth, 79 - 20 * warmth].map(Math.round)
  ctx.fillStyle = upright(ctx, 0, 600, `rgb(${r},${g},${b})`, '#0c1a2b')
  // Wider than the canvas: a shaken picture has no seams.
  ctx.fillRect(-8, -8, 816, 616)
  ctx.fillStyle = `rgba(255,255,255,${0.3 + 0.5 * (1 - warmth)})`
  for (const { x, y, size } of flakes) disc(ctx, x, y, size)
  oval(ctx, SNOWMAN.x, 352, 170, 22, '#dfeaf5')
}

function drawMelts({ ctx, text }: Env, { wrong, max }: Run) {
  text('Melt-o-meter', X, 150, 14, '#9fc3e6')
  for (let k = 0; k < max; k++) {
    fillBox(ctx, X - 15 * max + 30 * k + 3, 164, 24, 10, 4, k < wrong ? '#ff8a65' : 'rgba(255,255,255,0.15)')
  }
}

function drawWord({ ctx, text }: Env, { word, guessed, state }: Run, { clock, wonT, revealT }: View) {
  const slot = Math.min(50, 440 / word.length)
  const size = Math.min(32, 0.7 * slot)
  const sinceWon = clock - wonT
  ;[...word].forEach((letter, i) => {
    const found = guessed.includes(letter)
    const shown = found || state === 'lost'
    const wave = Math.abs(Math.sin(6 * sinceWon + 0.5 * i)) * 8 * Math.max(0, 1 - sinceWon / 2)
    ctx.save()
    ctx.translate(X + (i + 0.5 - word.length / 2) * slot, TILES_Y - (state === 'won' ? wave : 0))
    if (found) ctx.scale(1, Math.max(0.05, ease(5 * (clock - revealT[i]))))
    const fill = found ? 'rgba(46,150,70,0.5)' : shown ? 'rgba(190,50,50,0.5)' : 'rgba(255,255,255,0.08)'
    fillBox(ctx, 3 - slot / 2, -24, slot - 6, 48, 7, fill)
    stroke(ctx, 'rgba(160,205,245,0.6)', 1.5)
    if (shown) text(letter, 0, 1, size, found ? '#fff' : '#ffcdd2')
    ctx.restore()
  })
}

function drawResult(env: Env, { state, word }: Run) {
  const { ctx, text } = env
  fillBox(ctx, 400, 318, 320, 60, 12, 'rgba(6,12,22,0.8)')
  if (state === 'won') {
    text('Saved the snowman! ☃', X, 338, 18, GREEN)
    textIn(env, 300, 'Tap or press Enter for the next word', X, 362, 13)
  } else {
    text('The snowman melted…', X, 338, 18, '#ff8a80')
    text(`The word was ${word}`, X, 362, 14)
  }
}

function drawKeyboard(env: Env, ui: Ui, { word, guessed, state }: Run) {
  for (const key of KEYS) {
    const { letter } = key
    if (!guessed.includes(letter)) {
      drawKey(env, key, letter, state === 'play' && inside(key, ui.pointerX, ui.pointerY) ? '#4a80b5' : '#2a4a6a')
    } else if (word.includes(letter)) drawKey(env, key, letter, '#2e7d32', { ink: '#c8ffc8' })
    else drawKey(env, key, letter, '#3a2a2a', { ink: '#7a6060' })
  }
}
