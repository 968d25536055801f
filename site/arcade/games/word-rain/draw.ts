import type { Env } from '../../contract'
import { type Ctx, centreText, fillBox, line, stroke, upright } from '../../kit/basics/draw'
import { ease } from '../../kit/basics/ease'
import { inside, type Rect } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { drawKey, letterKeys } from '../../kit/play/letters'
import { closing } from '../../kit/play/pace'
import { type City, drawFar, drawNear, makeCity } from './city'
import { type Kind, MODES, multiplier, type Storm, W, type Word, wpm } from './rules'

const H = 600
const KB_TOP = 444
export const KEYS = letterKeys({ left: [0, 40, 120], top: KB_TOP, w: 76, h: 46, gap: 4 })
export const DROP_KEY = { x: 680, y: 544, w: 116, h: 46 }
export const KB_BTN = { x: W - 54, y: 8, w: 44, h: 34 }
export const MODE_BOXES = MODES.map((_, i) => ({ x: 145 + 175 * i, y: 250, w: 160, h: 100 }))

export const GOLD = '#ffd36b'
export const TEAL = '#7dffea'
export const ICE = '#bff3ff'
const SHEET = 'rgba(6,8,22,0.85)'
const BLUE = '#8fb0ff'
const PINK = '#ff5a8a'
/** Words are set letter by letter at this distance, so that every shot hits its letter whatever the player's font. */
const PITCH = 13.2
/** Just right of the middle: beside the lives and the speed. */
const COMBO_X = 430
const BEAM_TIME = 0.12
const KEY_TIME = 0.15

const SPECIAL: Record<Exclude<Kind, 'normal'>, { fill: string; edge: string; mark: string }> = {
  gold: { fill: 'rgba(92,68,12,0.9)', edge: GOLD, mark: '⏳' },
  bomb: { fill: 'rgba(96,18,18,0.9)', edge: '#ff5a5a', mark: '💥' },
  heart: { fill: 'rgba(92,18,62,0.9)', edge: '#ff7ab6', mark: '♥' },
  ice: { fill: 'rgba(14,74,88,0.9)', edge: ICE, mark: '❄' },
}

/** What only the screen knows. Times are seconds left, but for `t`. */
export type View = {
  t: number
  city: City
  rain: { x: number; y: number; speed: number; length: number }[]
  keyboard: boolean
  keyFlash: Partial<Record<string, number>>
  /** The red light after a wrong key or a landed word. */
  flash: number
  lightning: number
  beam: { x: number; y: number; left: number }
  banner: { words: string; left: number }
  shaken: { word?: Word; left: number }
  /** The cannon's heading, and how far it is still pulled back, 1 to 0. */
  aim: number
  recoil: number
}

const hasTouch = () => 'ontouchstart' in globalThis || globalThis.navigator?.maxTouchPoints > 0

export function makeView(env: Env): View {
  const { rand } = env
  const streak = () => ({ x: rand(0, W), y: rand(0, H), speed: rand(300, 600), length: rand(8, 18) })
  return {
    t: 0,
    city: makeCity(env),
    rain: Array.from({ length: 90 }, streak),
    keyboard: hasTouch(),
    keyFlash: {},
    flash: 0,
    lightning: 0,
    beam: { x: 0, y: 0, left: 0 },
    banner: { words: '', left: 0 },
    shaken: { left: 0 },
    aim: -Math.PI / 2,
    recoil: 0,
  }
}

/** The street makes room for the keyboard. */
export const groundOf = ({ keyboard }: View) => (keyboard ? KB_TOP - 8 : H - 70)

export const middleOf = ({ x, w }: Word) => x + w / 2
/** Where the i-th letter of a falling word stands. */
export const letterX = ({ x }: Word, i: number) => x + 12 + (i + 0.5) * PITCH

export function shoot(view: View, word: Word) {
  view.beam = { x: letterX(word, word.typed - 1), y: word.y, left: BEAM_TIME }
}

export function flashKey(view: View, letter: string) {
  view.keyFlash[letter] = KEY_TIME
}

export function announce(view: View, words: string) {
  view.banner = { words, left: 1.6 }
}

export function advanceView(view: View, storm: Storm | undefined, dt: number, { rand }: Env) {
  const sink = (left: number, rate = 1) => Math.max(0, left - rate * dt)
  view.t += dt
  for (const letter in view.keyFlash) view.keyFlash[letter] = sink(view.keyFlash[letter]!)
  view.flash = sink(view.flash)
  view.lightning = sink(view.lightning)
  view.beam.left = sink(view.beam.left)
  view.banner.left = sink(view.banner.left)
  view.shaken.left = sink(view.shaken.left)
  view.recoil = sink(view.recoil, 5)
  for (const streak of view.rain) {
    streak.y += streak.speed * dt
    streak.x -= 0.15 * streak.speed * dt
    if (streak.y > H) Object.assign(streak, { x: rand(0, W + 100), y: -10 })
  }
  const target = storm?.target
  const heading = target ? Math.atan2(target.y - groundOf(view) + 4, middleOf(target) - W / 2) : -Math.PI / 2
  view.aim += (heading - view.aim) * closing(14, dt)
}

// The frame

export function drawGame(env: Env, view: View, storm: Storm) {
  const { ctx } = env
  const ground = groundOf(view)
  drawCity(ctx, view, storm)
  if (storm.words.some(({ y }) => y > 0.75 * ground)) {
    ctx.fillStyle = `rgba(255,60,60,${0.25 + 0.2 * Math.sin(10 * view.t)})`
    ctx.fillRect(0, ground - 3, W, 3)
  }
  drawCannon(ctx, view, ground)
  // The target lies on top.
  for (const word of storm.words) if (word !== storm.target) drawWord(ctx, view, storm, word, ground)
  if (storm.target) drawWord(ctx, view, storm, storm.target, ground)
  drawHud(env, view, storm)
  drawBanner(env, view)
  drawKeyboard(env, view, storm)
  if (!storm.started) drawStart(env, view)
}

function drawCity(ctx: Ctx, view: View, storm?: Storm) {
  const { t, city, rain, lightning, flash } = view
  const ground = groundOf(view)
  const top = storm?.freezeT ? '#0a2030' : storm?.slowT ? '#201a08' : '#070a1e'
  ctx.fillStyle = upright(ctx, 0, H, top, '#231a4a')
  // Wider than the canvas: a shaken picture has no seams.
  ctx.fillRect(-12, -12, W + 24, H + 24)
  tint(ctx, '205,220,255', 0.8 * lightning)

  drawFar(ctx, city, ground)
  ctx.strokeStyle = 'rgba(140,175,255,0.28)'
  ctx.lineWidth = 1.2
  ctx.beginPath()
  for (const { x, y, length } of rain) {
    ctx.moveTo(x, y)
    ctx.lineTo(x - 3, y + length)
  }
  ctx.stroke()
  drawNear(ctx, city, ground, t)

  ctx.fillStyle = '#0a0c18'
  ctx.fillRect(-12, ground, W + 24, H)
  ctx.fillStyle = 'rgba(255,211,107,0.35)'
  for (let x = 20; x < W; x += 70) ctx.fillRect(x + 3 * Math.sin(t + x), ground + 8, 30, 2)
  tint(ctx, '255,50,50', 0.5 * flash)
}

/** Covers the canvas with a thin colour. */
function tint(ctx: Ctx, rgb: string, alpha: number) {
  if (!alpha) return
  ctx.fillStyle = `rgba(${rgb},${alpha})`
  ctx.fillRect(0, 0, W, H)
}

function drawCannon(ctx: Ctx, { beam, aim, recoil }: View, ground: number) {
  const y = ground - 4
  if (beam.left) {
    line(ctx, `rgba(125,255,234,${beam.left / BEAM_TIME})`, 3, W / 2, y - 14, beam.x, beam.y + 14)
  }
  ctx.save()
  ctx.translate(W / 2, y)
  ctx.save()
  ctx.rotate(aim)
  fillBox(ctx, 8 - 5 * recoil, -4, 20, 8, 3, '#c4d3ff')
  ctx.restore()
  ctx.fillStyle = '#2fb8a6'
  ctx.beginPath()
  ctx.arc(0, 4, 14, Math.PI, 0)
  ctx.fill()
  stroke(ctx, TEAL, 2)
  ctx.restore()
}

function drawWord(ctx: Ctx, { t, shaken }: View, storm: Storm, word: Word, ground: number) {
  const { text, typed, y, w, kind, age } = word
  const targeted = word === storm.target
  const special = kind === 'normal' ? undefined : SPECIAL[kind]
  // Every word sways in a time of its own.
  const sway = 2 * Math.sin(2 * t + word.x) + (word === shaken.word ? 5 * Math.sin(80 * shaken.left) : 0)
  ctx.save()
  ctx.globalAlpha = ease(4 * age)
  ctx.translate(sway, 0)
  fillBox(ctx, word.x + 3, y - 13, w, 32, 10, 'rgba(0,0,0,0.4)')

  const danger = clamp(y / ground, 0, 1)
  const deep = `rgba(${Math.round(30 + 150 * danger)},30,${Math.round(80 - 40 * danger)},0.8)`
  fillBox(ctx, word.x, y - 16, w, 32, 10, special?.fill ?? (targeted ? 'rgba(70,110,230,0.55)' : deep))
  const edge = special?.edge ?? (targeted ? BLUE : storm.freezeT ? ICE : undefined)
  if (edge) stroke(ctx, edge, targeted ? 3 : 2)

  centreText(ctx, 'bold 22px ui-monospace, Menlo, Consolas, monospace')
  ;[...text].forEach((letter, i) => {
    ctx.fillStyle = i < typed ? '#5be37d' : '#fff'
    ctx.fillText(letter, letterX(word, i), y)
  })
  if (targeted) {
    ctx.fillStyle = '#fff'
    ctx.fillRect(letterX(word, typed) - 6, y + 12, 12, 2)
  }
  if (special) {
    ctx.fillStyle = special.edge
    ctx.font = 'bold 16px system-ui, sans-serif'
    ctx.textAlign = 'left'
    ctx.fillText(special.mark, word.x + w + 2, y)
  }
  ctx.restore()
}

function drawHud({ ctx, text }: Env, { keyboard }: View, storm: Storm) {
  const { mode, lives, level, combo, slowT, freezeT } = storm
  box(ctx, { x: 8, y: 8, w: 360, h: 34 }, 'rgba(24,29,66,0.8)')
  text('♥'.repeat(lives) + '♡'.repeat(MODES[mode].lives - lives), 18, 25, 20, PINK, 'left')
  text(`Lv ${level}  ${wpm(storm)} WPM`, 360, 25, 17, BLUE, 'right')
  if (combo >= 5) {
    text(`Combo ${combo}`, COMBO_X, 25, 20, GOLD)
    ctx.fillStyle = 'rgba(255,255,255,0.2)'
    ctx.fillRect(COMBO_X - 50, 38, 100, 4)
    ctx.fillStyle = GOLD
    ctx.fillRect(COMBO_X - 50, 38, multiplier(combo) === 5 ? 100 : 20 * (combo % 5), 4)
  }
  if (slowT) text(`⏳ ${slowT.toFixed(1)}`, W / 2, 55, 18, GOLD)
  if (freezeT) text(`❄ ${freezeT.toFixed(1)}`, W / 2 + (slowT ? 80 : 0), 55, 18, ICE)
  box(ctx, KB_BTN, keyboard ? 'rgba(47,184,166,0.5)' : 'rgba(255,255,255,0.12)')
  text('⌨', KB_BTN.x + KB_BTN.w / 2, KB_BTN.y + KB_BTN.h / 2 + 1, 22)
}

function drawBanner({ ctx, text }: Env, { banner: { words, left } }: View) {
  if (!left) return
  const size = 0.6 + 0.4 * Math.min(1, 6 * (1.6 - left))
  ctx.save()
  ctx.globalAlpha = Math.min(1, 2 * left)
  ctx.translate(W / 2, H / 2 - 90)
  ctx.scale(size, size)
  text(words, 0, 0, 42, TEAL)
  ctx.restore()
}

function drawKeyboard(env: Env, { keyboard, keyFlash }: View, { target }: Storm) {
  if (!keyboard) return
  env.ctx.fillStyle = '#0b0e20'
  env.ctx.fillRect(0, KB_TOP - 6, W, H - KB_TOP + 6)
  const next = target?.text[target.typed].toUpperCase()
  for (const key of KEYS) {
    if (keyFlash[key.letter]) drawKey(env, key, key.letter, TEAL, { ink: '#06302b' })
    else drawKey(env, key, key.letter, key.letter === next ? '#2f7a52' : '#36415f')
  }
  drawKey(env, DROP_KEY, '⌫ drop', '#36415f', { size: 16 })
}

function drawStart({ ctx, text }: Env, { keyboard }: View) {
  box(ctx, { x: W / 2 - 280, y: H / 2 - 50, w: 560, h: 70 }, SHEET)
  text('Type the falling words!', W / 2, H / 2 - 28, 24)
  const help = keyboard
    ? 'Tap letters below — the first letter picks a word'
    : 'Start with the first letter — Esc drops a target'
  text(help, W / 2, H / 2 + 2, 16, '#c4d3ff')
}

function box(ctx: Ctx, { x, y, w, h }: Rect, fill: string) {
  fillBox(ctx, x, y, w, h, 10, fill)
}

export function drawMenu(env: Env, view: View, picked: number, bestWpm: readonly number[]) {
  const { ctx, pointer, text } = env
  drawCity(ctx, view)
  text('WORD RAIN', W / 2, 140, 56, '#c4d3ff')
  text('Pick the weather', W / 2, 200, 22)
  MODES.forEach(({ name, color }, i) => {
    const at = MODE_BOXES[i]
    const lit = i === picked || inside(at, pointer.x, pointer.y)
    ctx.fillStyle = lit ? 'rgba(52,62,120,0.9)' : 'rgba(12,15,36,0.85)'
    ctx.strokeStyle = color
    ctx.lineWidth = i === picked ? 4 : 2
    fillBox(ctx, at.x, at.y, at.w, at.h, 16)
    ctx.stroke()
    text(`${i + 1}. ${name}`, at.x + at.w / 2, at.y + 34, 24, color)
    text(`Best ${bestWpm[i]} WPM`, at.x + at.w / 2, at.y + 68, 16)
  })
  box(ctx, { x: 105, y: 380, w: 590, h: 106 }, SHEET)
  text('Tap a box, press 1 / 2 / 3, or ← → and Enter', W / 2, 400, 18)
  text('Gold = slow time   Red = blast all   Pink = +1 life   Ice = freeze', W / 2, 440, 16, '#c4d3ff')
  text('Type a word with no mistakes for a PERFECT bonus', W / 2, 468, 14, TEAL)
}
