import type { Env } from '../../contract'
import {
  type Ctx,
  disc,
  fillBox,
  makeCanvas,
  once,
  painted,
  paste,
  stops,
  stroke,
  upright,
} from '../../kit/basics/draw'
import { inside, type Point, type Rect } from '../../kit/basics/geometry'
import { clamp, TAU } from '../../kit/basics/number'
import { textIn } from '../../kit/basics/text'
import { type ButtonColors, makeButton } from '../../kit/menu/buttons'
import { raised } from '../../kit/paint/raised'
import { glowFill } from '../../kit/paint/stamp'
import type { makeGlide } from '../../kit/play/counter'
import { helpStrip } from '../../kit/play/hud'
import { type Game, GOAL, MODES, MOST_QUICK, PRESS_TIME } from './rules'

const ORANGE = '#f6b26b'
export const GOLD = '#ffd84f'
export const BLUE = '#9fd8ff'
export const GREEN = '#7dffb0'
const GREY = '#b7a9b8'

/** The middle of the ring; the radii of the hub and of the pads' outer edge. */
export const MIDDLE: Point = { x: 400, y: 322 }
const R1 = 92
const R2 = 238
const PAD_IN = R1 + 12
/** Half the gap between two pads at their outer edge, in radians. */
const PAD_GAP = 0.04

/** Each pad begins at its angle and fills a quarter of the ring. */
export const PADS = [
  { from: Math.PI, hue: 140, freq: 392, keys: '1 / Q' },
  { from: 1.5 * Math.PI, hue: 355, freq: 329.6, keys: '2 / W' },
  { from: 0.5 * Math.PI, hue: 48, freq: 261.6, keys: '3 / A' },
  { from: 0, hue: 212, freq: 196, keys: '4 / S' },
]
const EDGES = PADS.map(({ hue }) => `hsl(${hue},60%,11%)`)
/** The menu's cards wear the colours of the pads, the last one its own. */
const CARD_HUES = [...PADS.map(({ hue }) => hue), 280]

export const CARDS = MODES.map(
  (_, i): Rect =>
    i < 4
      ? { x: 70 + 340 * (i % 2), y: 132 + 126 * Math.floor(i / 2), w: 320, h: 112 }
      : { x: 240, y: 384, w: 320, h: 112 },
)
export const BACK: Rect = { x: 20, y: 16, w: 110, h: 44 }

const BUTTONS: ButtonColors = {
  body: ['#4a2b45', '#2a1728'],
  hot: ['#6b3f63', '#2a1728'],
  ink: '#ffe9d6',
  active: ['#6b3f63', '#2a1728'],
  activeInk: '#ffe9d6',
  line: 0.16,
  size: 16,
}

/** The pad of that point; −1 on the hub and outside. The gaps belong to the pads. */
export function padAt(x: number, y: number): number {
  const reach = Math.hypot(x - MIDDLE.x, y - MIDDLE.y)
  if (reach < R1 + 8 || reach > R2 + 6) return -1
  return (y < MIDDLE.y ? 0 : 2) + (x >= MIDDLE.x ? 1 : 0)
}

export function padCenter(pad: number): Point {
  const angle = PADS[pad].from + Math.PI / 4
  const reach = (R1 + R2) / 2 + 10
  return { x: MIDDLE.x + reach * Math.cos(angle), y: MIDDLE.y + reach * Math.sin(angle) }
}

/** What only the screen knows. */
export type View = {
  t: number
  pads: {
    /** Seconds for which it stays lit, and how bright it is by now. */
    lit: number
    glow: number
    /** From 1 to 0 after a press. */
    press: number
  }[]
  rings: { pad: number; age: number }[]
  hover: number
  /** From 1 to 0 after a completed round. */
  flash: number
  /** Seconds left of the help. */
  tipT: number
}

const RING_TIME = 0.5

export const makeView = (t = 0): View => ({
  t,
  pads: PADS.map(() => ({ lit: 0, glow: 0, press: 0 })),
  rings: [],
  hover: -1,
  flash: 0,
  tipT: 4.5,
})

export function advance(view: View, { phase }: Game, dt: number) {
  view.t += dt
  view.flash = Math.max(0, view.flash - 2 * dt)
  // Half as fast: the player reads while answering.
  if (phase === 'input') view.tipT -= dt / 2
  for (const ring of view.rings) ring.age += dt
  view.rings = view.rings.filter(({ age }) => age < RING_TIME)
  for (const pad of view.pads) {
    pad.glow = pad.lit > 0 ? Math.min(1, pad.glow + 22 * dt) : Math.max(0, pad.glow - 6 * dt)
    pad.lit = Math.max(0, pad.lit - dt)
    pad.press = Math.max(0, pad.press - 5 * dt)
  }
}

/** A pad around (0, 0) between two radii; the gaps beside it are equally wide from the inner to the outer edge. */
function padPath(ctx: Ctx, pad: number, inner: number, outer: number, gap = PAD_GAP) {
  const r = Math.min(12, 0.35 * (outer - inner))
  const { from } = PADS[pad]
  const to = from + Math.PI / 2
  const wide = (gap * outer) / inner
  /** Rounds the corner at one angle and radius on the way to another. */
  const corner = (angle: number, reach: number, nextAngle: number, nextReach: number) => {
    const [x, y] = [reach * Math.cos(angle), reach * Math.sin(angle)]
    ctx.arcTo(x, y, nextReach * Math.cos(nextAngle), nextReach * Math.sin(nextAngle), r)
  }
  ctx.beginPath()
  ctx.arc(0, 0, outer, from + gap + r / outer, to - gap - r / outer)
  corner(to - gap, outer, to - wide, inner)
  corner(to - wide, inner, to - wide - r / inner, inner)
  ctx.arc(0, 0, inner, to - wide - r / inner, from + wide + r / inner, true)
  corner(from + wide, inner, from + gap, outer)
  corner(from + gap, outer, from + gap + r / outer, outer)
  ctx.closePath()
}

/** Fills a pad from one colour at its inner edge to another at the outer one. */
function padFill(ctx: Ctx, inner: string, outer: string) {
  return stops(ctx.createRadialGradient(0, 0, PAD_IN, 0, 0, R2), { 0: inner, 1: outer })
}

const HALO = 50
/** Side of the square that holds the ring and its light. */
const ROOM = 2 * (R2 + HALO)

/** The light around each pad. It has no edges, so half the resolution will do. */
const halos = once(() =>
  PADS.map(({ hue }, pad) => {
    return makeCanvas(ROOM / 2, ROOM / 2, c => {
      c.scale(0.5, 0.5)
      c.translate(ROOM / 2, ROOM / 2)
      padPath(c, pad, PAD_IN, R2)
      glowFill(c, `hsl(${hue},100%,55%)`, `hsl(${hue},100%,60%)`, HALO / 2)
    })
  }),
)

const night = painted(800, 600, c => {
  const { x, y } = MIDDLE
  c.fillStyle = stops(c.createRadialGradient(x, y, 40, x, y, 520), { 0: '#3a2236', 1: '#120a14' })
  c.fillRect(0, 0, 800, 600)
})

/** The night with the housing that the pads lie in. */
const stage = painted(800, 600, c => {
  paste(c, night(), 0, 0)
  c.translate(MIDDLE.x, MIDDLE.y)
  c.save()
  c.beginPath()
  c.arc(0, 0, R2 + 18, 0, TAU)
  const body = upright(c, -R2, R2, '#33283a', '#17101b')
  glowFill(c, body, 'rgba(0,0,0,0.6)', 24, 10)
  c.restore()
  stroke(c, 'rgba(255,255,255,0.1)', 1.5)
  disc(c, 0, 0, R2 + 6, '#0c080e')
})

export function makePainter(env: Env, score: ReturnType<typeof makeGlide>) {
  const { ctx, text, W } = env
  const button = makeButton(env, BUTTONS)
  const dim = PADS.map(({ hue }) => padFill(ctx, `hsl(${hue},62%,34%)`, `hsl(${hue},66%,22%)`))
  const hovered = PADS.map(({ hue }) => padFill(ctx, `hsl(${hue},66%,42%)`, `hsl(${hue},70%,29%)`))
  const lit = PADS.map(({ hue }) => padFill(ctx, `hsl(${hue},100%,86%)`, `hsl(${hue},100%,50%)`))
  const wrong = padFill(ctx, '#ff6b6b', '#c01624')

  function menu(mode: number, bests: readonly number[]) {
    paste(ctx, night(), 0, 0)
    text('🎵 ECHO COLORS', W / 2, 62, 36, ORANGE)
    text('Choose a mode', W / 2, 104, 17, '#f3e3ee')
    MODES.forEach(({ name, about }, i) => {
      const { x, y, w } = CARDS[i]
      const hue = CARD_HUES[i]
      const on = i === mode || inside(CARDS[i], env.pointer.x, env.pointer.y)
      const rim = on ? `hsl(${hue},90%,65%)` : `hsla(${hue},60%,60%,0.35)`
      raised(ctx, CARDS[i], `hsl(${hue},45%,${on ? 30 : 20}%)`, { r: 16, dark: 0.35, rim, line: on ? 3 : 1.5 })
      text(name, x + 24, y + 32, 26, '#fff', 'left')
      textIn(env, w - 36, about, x + 24, y + 64, 15, '#efe4ec', 'left')
      const mastered = bests[i] >= GOAL
      text(`Best round: ${bests[i]}${mastered ? '  ★ mastered' : ''}`, x + 24, y + 92, 15, GOLD, 'left')
      text(i + 1, x + w - 30, y + 36, 22, `hsl(${hue},80%,75%)`)
      // "★ mastered" stands where the bar would be.
      if (mastered) return
      fillBox(ctx, x + 200, y + 88, 96, 6, 3, 'rgba(0,0,0,0.4)')
      if (!bests[i]) return
      fillBox(ctx, x + 200, y + 88, (96 * bests[i]) / GOAL, 6, 3, `hsl(${hue},90%,65%)`)
    })
    text(`Reach round ${GOAL} to master a mode.`, W / 2, 528, 16, GREY)
  }

  function header({ mode, sequence, lives, quick }: Game, best: number) {
    button(BACK, '☰ Modes')
    text('ECHO COLORS', W / 2, 28, 24, ORANGE)
    text(`${mode.name.toUpperCase()} MODE`, W / 2, 52, 13, GREY)
    text('SCORE', W - 90, 34, 12, GREY)
    score.draw(W - 90, 58, 24, 6)
    text('BEST', 90, 120, 12, GREY)
    text(best, 90, 144, 24)
    text('GOAL', 90, 190, 12, GREY)
    text(`${sequence.length} / ${GOAL}`, 90, 212, 18)
    if (quick >= 2) text(`⚡ x${Math.min(quick, MOST_QUICK)}`, W - 90, 190, 18, BLUE)
    for (let k = 0; mode.hearts > 1 && k < mode.hearts; k++) {
      const left = k < lives
      text(left ? '♥' : '♡', W - 120 + 30 * k, 120, 26, left ? '#ff7aa8' : 'rgba(255,255,255,0.35)')
    }
  }

  function arc(r: number, share: number, color: string, wide: number) {
    ctx.lineCap = 'round'
    ctx.beginPath()
    ctx.arc(0, 0, r, -Math.PI / 2, -Math.PI / 2 + TAU * Math.min(1, share))
    stroke(ctx, color, wide)
  }

  function pad(i: number, { phase, rightPad, wrongPad }: Game, { pads, hover, t, tipT }: View) {
    const { glow, press } = pads[i]
    const size = 1 - 0.02 * press
    ctx.save()
    ctx.scale(size, size)
    // The edge it stands on; a pressed pad sinks into it.
    ctx.translate(0, 5)
    padPath(ctx, i, PAD_IN, R2)
    ctx.fillStyle = EDGES[i]
    ctx.fill()
    ctx.translate(0, 4 * press - 5)
    padPath(ctx, i, PAD_IN, R2)
    const missed = phase === 'oops' && i === wrongPad
    ctx.fillStyle = missed ? wrong : phase === 'input' && i === hover ? hovered[i] : dim[i]
    ctx.fill()
    if (glow > 0.02 && !missed) {
      ctx.globalAlpha = glow
      paste(ctx, halos()[i], -ROOM / 2, -ROOM / 2, ROOM, ROOM)
      ctx.fillStyle = lit[i]
      ctx.fill()
      ctx.globalAlpha = 1
    }
    stroke(ctx, `rgba(255,255,255,${0.08 + 0.62 * glow})`, 2)
    if ((phase === 'oops' || phase === 'dead') && i === rightPad) {
      stroke(ctx, `rgba(255,255,255,${0.55 + 0.45 * Math.sin(14 * t)})`, 5)
    }
    padPath(ctx, i, R2 - 34, R2 - 8, 0.07)
    ctx.fillStyle = `rgba(255,255,255,${0.1 + 0.25 * glow})`
    ctx.fill()
    ctx.restore()
    if (phase !== 'input' || tipT <= 0) return
    const { x, y } = padCenter(i)
    text(PADS[i].keys, x - MIDDLE.x, y - MIDDLE.y, 15, `rgba(255,255,255,${Math.min(0.8, tipT)})`)
  }

  function hub({ mode, phase, sequence, inputT, msg }: Game, flash: number) {
    disc(ctx, 0, 0, R1, '#1c1320')
    if (flash > 0) {
      ctx.fillStyle = `hsla(140,75%,42%,${flash})`
      ctx.fill()
    }
    stroke(ctx, 'rgba(255,255,255,0.14)', 2)
    if (mode.turbo && phase === 'input') arc(R1 - 6, inputT / PRESS_TIME, inputT < 0.8 ? '#ff5252' : GOLD, 6)
    const color = phase === 'input' ? GREEN : phase === 'oops' || phase === 'dead' ? '#ff8f8f' : '#d8cbd8'
    text(sequence.length, 0, -18, 50)
    textIn(env, 164, msg, 0, 26, 16, color)
  }

  /** One dot for each pad of the sequence, while they fit. */
  function dots({ phase, sequence, step }: Game) {
    const n = sequence.length
    if (n > 32) return
    const apart = Math.min(12, 130 / n)
    const done = phase === 'show' || phase === 'input' ? step : n
    for (let i = 0; i < n; i++) {
      ctx.fillStyle = i >= done ? 'rgba(255,255,255,0.18)' : phase === 'show' ? '#c9bccb' : GREEN
      disc(ctx, apart * (i - (n - 1) / 2), 54, clamp(0.35 * apart, 1.5, 4))
    }
  }

  function play(game: Game, view: View, best: number) {
    paste(ctx, stage(), 0, 0)
    header(game, best)
    ctx.save()
    ctx.translate(MIDDLE.x, MIDDLE.y)
    if (game.sequence.length) arc(R2 + 12, game.sequence.length / GOAL, '#ff9f43', 4)
    // Lit pads last: their light falls on the others.
    const order = PADS.map((_, i) => i).sort((a, b) => view.pads[a].glow - view.pads[b].glow)
    for (const i of order) pad(i, game, view)
    for (const { pad: i, age } of view.rings) {
      const k = age / RING_TIME
      padPath(ctx, i, PAD_IN - 10 * k, R2 + 18 * k)
      stroke(ctx, `hsla(${PADS[i].hue},100%,80%,${1 - k})`, 3)
    }
    hub(game, view.flash)
    dots(game)
    ctx.restore()
    const task = game.mode.reverse ? 'Repeat the pattern in REVERSE order' : 'Repeat the pattern you just saw'
    if (game.phase === 'input') helpStrip(env, view.tipT, task, 98)
  }

  return { menu, play }
}
