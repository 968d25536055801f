import type { Env } from '../../contract'
import {
  boxPath,
  type Ctx,
  fillBox,
  makeCanvas,
  paste,
  polygon,
  star,
  stops,
  stroke,
  upright,
  wash,
} from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import { inside, type Point, type Rect } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { textIn } from '../../kit/basics/text'
import { makeStarLevels } from '../../kit/levels/star-levels'
import { type ButtonColors, makeButton } from '../../kit/menu/buttons'
import { emoji, stamp } from '../../kit/paint/stamp'
import type { makeGlide } from '../../kit/play/counter'
import { type Best, type Card, FACES, type Game, MODES, type Pair, pairsOf, starsFor } from './rules'

const ACC = '#c792ea'
export const GOLD = '#ffd84f'
const DIM = '#b9a6cc'

export const BTN = { menu: { x: 24, y: 16, w: 120, h: 44 }, peek: { x: 656, y: 16, w: 120, h: 44 } }
export const MCARD = MODES.map((_, i): Rect => ({ x: 34 + 186 * i, y: 170, w: 172, h: 250 }))
/** Where the cards lie. */
const AREA: Rect = { x: 20, y: 92, w: 760, h: 486 }
/** A card's width as a share of its height. */
const SHAPE = 0.82

const BUTTONS: ButtonColors = {
  body: ['#4a3268', '#2c1c42'],
  hot: ['#65478c', '#3a2656'],
  ink: '#f3e8ff',
  active: ['#65478c', '#3a2656'],
  activeInk: '#f3e8ff',
  line: 0.16,
  faded: 0.4,
}

export const hue = (face: number) => (face * 47) % 360

// Where the cards lie

export type Layout = { cols: number; gap: number; w: number; h: number; x: number; y: number }

function layoutOf(mode: number): Layout {
  const { cols, rows } = MODES[mode]
  const gap = cols === 8 ? 10 : 12
  const w = Math.floor(Math.min((AREA.w - gap * (cols - 1)) / cols, (SHAPE * (AREA.h - gap * (rows - 1))) / rows))
  const h = Math.floor(w / SHAPE)
  const margin = (room: number, count: number, size: number) => (room - count * size - (count - 1) * gap) / 2
  return { cols, gap, w, h, x: AREA.x + margin(AREA.w, cols, w), y: AREA.y + margin(AREA.h, rows, h) }
}

const placeOf = ({ cols, gap, w, h, x, y }: Layout, i: number): Rect => ({
  w,
  h,
  x: x + (i % cols) * (w + gap),
  y: y + Math.floor(i / cols) * (h + gap),
})

export function centre(layout: Layout, { i }: Card): Point {
  const { x, y, w, h } = placeOf(layout, i)
  return { x: x + w / 2, y: y + h / 2 }
}

/** The card's place on the board; −1 beside all. */
export const cardAt = (layout: Layout, cards: Card[], x: number, y: number) =>
  cards.findIndex(({ i }) => inside(placeOf(layout, i), x, y))

// What moves

/** How a card looks just now. */
type Body = {
  /** 0 shows the back, 1 the face; a turn leads `from` there `to` there, and `ft` is its progress. */
  flip: number
  from: number
  to: number
  ft: number
  /** From 1 to 0 after a match, and after a mismatch. */
  pulse: number
  shake: number
  /** From 0 to 1 once matched: it steps back a little. */
  settle: number
}

export type View = {
  layout: Layout
  bodies: Body[]
  links: { from: Point; to: Point; hue: number; t: number }[]
  /** Cards chosen with the keys and last touched by the pointer; the latter is −1 when the keys are in use. */
  cursor: number
  hover: number
  /** Seconds left of the help strip. */
  tipT: number
}

const LINK_TIME = 0.7
const FLIP_TIME = 0.32

export const makeView = ({ mode, cards }: Game): View => ({
  layout: layoutOf(mode),
  bodies: cards.map(() => ({ flip: 0, from: 0, to: 0, ft: 1, pulse: 0, shake: 0, settle: 0 })),
  links: [],
  cursor: 0,
  hover: -1,
  tipT: 4,
})

const inOut = (k: number) => (k < 0.5 ? 4 * k ** 3 : 1 - (2 - 2 * k) ** 3 / 2)

export function advance(view: View, { cards, peekT }: Game, dt: number) {
  view.tipT -= dt
  for (const link of view.links) link.t += dt
  view.links = view.links.filter(({ t }) => t < LINK_TIME)
  view.bodies.forEach((body, i) => {
    const { up, done } = cards[i]
    const to = up || done || peekT > 0 ? 1 : 0
    if (to !== body.to) Object.assign(body, { from: body.flip, to, ft: 0 })
    body.ft = Math.min(1, body.ft + dt / FLIP_TIME)
    body.flip = lerp(body.from, body.to, inOut(body.ft))
    body.pulse = Math.max(0, body.pulse - 2 * dt)
    body.shake = Math.max(0, body.shake - 2 * dt)
    if (done) body.settle = Math.min(1, body.settle + 1.5 * dt)
  })
}

export function join(view: View, [a, b]: Pair) {
  for (const { i } of [a, b]) view.bodies[i].pulse = 1
  view.links.push({ from: centre(view.layout, a), to: centre(view.layout, b), hue: hue(a.face), t: 0 })
}

// Cards, painted once around (0, 0)

function paintCard(ctx: Ctx, w: number, h: number, fill: readonly [string, string], edge: string, wide: number) {
  fillBox(ctx, -w / 2, -h / 2, w, h, 12, upright(ctx, -h / 2, h / 2, ...fill))
  boxPath(ctx, (wide - w) / 2, (wide - h) / 2, w - wide, h - wide, 12 - wide / 2)
  stroke(ctx, edge, wide)
}

/** Stripes in a frame, and a diamond in the middle. */
function paintOrnament(ctx: Ctx, w: number, h: number) {
  const frame = () => boxPath(ctx, 7 - w / 2, 7 - h / 2, w - 14, h - 14, 7)
  ctx.save()
  frame()
  ctx.clip()
  ctx.strokeStyle = 'rgba(255,255,255,0.09)'
  ctx.lineWidth = 3
  ctx.beginPath()
  for (let x = -w / 2 - h; x < w / 2; x += 12) {
    ctx.moveTo(x, h / 2)
    ctx.lineTo(x + h, -h / 2)
  }
  ctx.stroke()
  ctx.restore()
  frame()
  stroke(ctx, 'rgba(255,255,255,0.28)', 1.5)
  polygon(ctx, 'rgba(30,12,52,0.55)', 0, -18, 14, 0, 0, 18, -14, 0)
  polygon(ctx, upright(ctx, -12, 12, '#ffe9a0', '#e0a02e'), 0, -12, 9, 0, 0, 12, -9, 0)
  stroke(ctx, '#8a5a00', 1)
}

/** `seen`: how much of its width shows while it turns. */
function drawBack(ctx: Ctx, w: number, h: number, seen: number, light: boolean) {
  const fill = light ? (['#a06fd6', '#6d3fa6'] as const) : (['#7f4fb5', '#4f2a80'] as const)
  ctx.save()
  ctx.scale(seen, 1)
  stamp(ctx, `card back ${w} ${light}`, w, h, c => paintCard(c, w, h, fill, light ? '#d9b8ff' : '#b184e0', 2))
  if (w * seen > 20) stamp(ctx, `card ornament ${w}`, w, h, c => paintOrnament(c, w, h))
  ctx.restore()
}

function drawFace(ctx: Ctx, { face, done }: Card, w: number, h: number, seen: number) {
  const small = Math.min(w, h)
  ctx.save()
  ctx.scale(seen, 1)
  stamp(ctx, `card front ${w} ${done}`, w, h, c => {
    if (done) paintCard(c, w, h, ['#eefff2', '#c9f2d4'], '#3fbf6f', 3)
    else paintCard(c, w, h, ['#ffffff', '#ece2f6'], '#cdb9e0', 1.5)
  })
  stamp(ctx, `card face ${face} ${w}`, small, small, c => {
    const r = 0.42 * small
    c.fillStyle = stops(c.createRadialGradient(0, 0, 0, 0, 0, r), {
      0: `hsla(${hue(face)},90%,65%,0.5)`,
      1: `hsla(${hue(face)},90%,65%,0)`,
    })
    c.fillRect(-r, -r, 2 * r, 2 * r)
    emoji(c, FACES[face], Math.floor(0.5 * small), 3)
  })
  ctx.restore()
}

export function makePainter(env: Env, score: ReturnType<typeof makeGlide>) {
  const { ctx, text, W, H } = env
  const { button, stars } = makeStarLevels(env, BUTTONS)
  const spent = makeButton(env, { ...BUTTONS, ink: '#aaa' })
  const night = makeCanvas(W, H, c => paintNight(c, W, H))

  function menu(mode: number, records: readonly (Best | undefined)[]) {
    paste(ctx, night, 0, 0)
    text('🃏 MEMORY MATCH', W / 2, 60, 36, ACC)
    text('Pick a board. Fewer moves = more stars.', W / 2, 104, 17, '#e6d9f5')
    MODES.forEach(({ name, cols, rows }, i) => {
      const { x, y, w, h } = MCARD[i]
      const best = records[i]
      const light = i === mode || inside(MCARD[i], env.pointer.x, env.pointer.y)
      const size = light ? 1.04 : 1
      ctx.save()
      ctx.translate(x + w / 2, y + h / 2)
      ctx.rotate((i - 1) * 0.04)
      ctx.scale(size, size)
      fillBox(ctx, 5 - w / 2, 8 - h / 2, w, h, 12, 'rgba(0,0,0,0.35)')
      drawBack(ctx, w, h, 1, light)
      fillBox(ctx, 16 - w / 2, 30 - h / 2, w - 32, h - 60, 10, '#1d1030')
      text(name, 0, 62 - h / 2, 26)
      textIn(env, w - 42, `${cols}×${rows} · ${pairsOf(i)} pairs`, 0, 96 - h / 2, 15, '#dcc8f0')
      stars(0, 10, 10, 28, best?.stars ?? 0)
      text(best ? `Best: ${best.moves} moves` : 'Not played yet', 0, 46, 13, best ? GOLD : DIM)
      if (best) text(`Fastest: ${best.time}s`, 0, 66, 13, DIM)
      text(i + 1, w / 2 - 18, 18 - h / 2, 12, '#f3e8ff')
      ctx.restore()
    })
    const tip = 'Tip: matches in a row multiply your points — a match on first sight is 🍀 lucky!'
    textIn(env, W - 24, tip, W / 2, 500, 16, DIM)
  }

  function header(game: Game, best: Best | undefined, playing: boolean) {
    const { moves, pairs, total, time, streak } = game
    const column = (x: number, value: string, caption: string, color = '#fff') => {
      text(value, W / 2 + x, 30, 19, color)
      text(caption, W / 2 + x, 50, 11, DIM)
    }
    column(-170, `Moves ${moves}`, best ? `best ${best.moves}` : MODES[game.mode].name)
    column(-55, `⏱ ${Math.floor(time)}s`, best ? `best ${best.time}s` : '')
    score.draw(W / 2 + 55, 30, 19, 5)
    text('points', W / 2 + 55, 50, 11, DIM)
    column(170, streak >= 2 ? `🔥 x${streak}` : `${pairs}/${total}`, '', streak >= 2 ? '#ff9f43' : '#fff')
    // The rating that is still within reach.
    stars(W / 2 + 170, 50, 6, 18, playing ? starsFor(moves + total - pairs, total) : 0)
    fillBox(ctx, 160, 68, 480, 6, 3, 'rgba(255,255,255,0.12)')
    if (!pairs) return
    fillBox(ctx, 160, 68, (480 * pairs) / total, 6, 3, ACC)
  }

  function ring(w: number, h: number, color: string, alpha: number, wide: number) {
    const fade = ctx.globalAlpha
    ctx.globalAlpha = fade * alpha
    boxPath(ctx, -w / 2, -h / 2, w, h, 12)
    stroke(ctx, color, wide)
    ctx.globalAlpha = fade
  }

  function card({ layout, bodies }: View, card: Card) {
    if (card.deal <= 0) return
    const { flip, pulse, shake, settle } = bodies[card.i]
    const place = placeOf(layout, card.i)
    const { w, h } = layout
    const landed = ease(card.deal)
    const wiggle = card.up ? 6 * shake * Math.sin(30 * shake) : 0
    const x = lerp(W / 2, place.x + w / 2, landed) + wiggle
    const y = lerp(H + 40 + h / 2, place.y + h / 2, landed)
    const seen = Math.max(0.04, Math.abs(Math.cos(Math.PI * flip)))
    const touched = !card.up && !card.done && inside(place, env.pointer.x, env.pointer.y)
    const scale = 1 - 0.05 * settle + 0.12 * Math.sin(Math.PI * pulse) + (touched ? 0.03 : 0)
    ctx.save()
    ctx.translate(x, y)
    ctx.scale(scale, scale)
    fillBox(ctx, 3 - (w * seen) / 2, 5 - h / 2, w * seen, h, 12, 'rgba(0,0,0,0.32)')
    ctx.translate(0, -8 * Math.sin(Math.PI * flip))
    if (flip > 0.5) drawFace(ctx, card, w, h, seen)
    else drawBack(ctx, w, h, seen, touched)
    if (card.done && flip > 0.5) text('✓', (w * seen) / 2 - 14, 14 - h / 2, 14, '#23884a')
    if (card.up && shake > 0) ring(w * seen, h, '#ff5b6e', shake, 4)
    if (card.done && pulse > 0) ring(w * seen, h, '#5dffa0', pulse, 6)
    ctx.restore()
  }

  function link({ from, to, hue, t }: View['links'][number]) {
    const reach = Math.min(1, t / 0.25)
    const left = 1 - t / LINK_TIME
    ctx.save()
    ctx.lineCap = 'round'
    ctx.beginPath()
    ctx.moveTo(from.x, from.y)
    ctx.lineTo(lerp(from.x, to.x, reach), lerp(from.y, to.y, reach))
    for (const [wide, light, alpha] of [
      [18, 65, 0.15],
      [10, 65, 0.25],
      [1, 75, 1],
    ]) {
      ctx.globalAlpha = alpha * left
      stroke(ctx, `hsl(${hue},100%,${light}%)`, 5 * left + wide)
    }
    ctx.restore()
  }

  function play(game: Game, view: View, best: Best | undefined, playing: boolean) {
    paste(ctx, night, 0, 0)
    button(BTN.menu, '☰ Menu')
    const canPeek = playing && !game.peekUsed
    ;(canPeek ? button : spent)(BTN.peek, '👁 Peek', { disabled: !canPeek })
    header(game, best, playing)
    for (const each of game.cards) card(view, each)
    if (playing && view.hover < 0) {
      const { x, y, w, h } = placeOf(view.layout, view.cursor)
      boxPath(ctx, x - 4, y - 4, w + 8, h + 8, 14)
      stroke(ctx, GOLD, 3)
    }
    view.links.forEach(link)
    if (!playing || view.tipT <= 0) return
    ctx.globalAlpha = Math.min(1, view.tipT)
    fillBox(ctx, W / 2 - 230, H - 52, 460, 40, 14, 'rgba(16,8,28,0.88)')
    textIn(env, 440, 'Flip two cards — find the matching pairs!', W / 2, H - 32, 17)
    ctx.globalAlpha = 1
  }

  /** Over the cleared board, `t` seconds after the last pair. */
  function result({ moves, total, time, bestStreak, lucky }: Game, t: number, isRecord: boolean) {
    const k = Math.min(1, 2.5 * t)
    ctx.save()
    ctx.fillStyle = `rgba(10,4,20,${0.55 * k})`
    ctx.fillRect(0, 0, W, H)
    ctx.globalAlpha = k
    // The pale cards would drown the words.
    fillBox(ctx, W / 2 - 240, H / 2 - 104, 480, 240, 24, 'rgba(22,10,38,0.8)')
    text('All pairs found!', W / 2, H / 2 - 60, 40)
    for (let s = 0; s < 3; s++) {
      const grown = clamp((t - 0.3 - 0.2 * s) * 4, 0, 1)
      if (grown) star(ctx, W / 2 + 70 * (s - 1), H / 2 + 10, 13 + 13 * grown, s < starsFor(moves, total))
    }
    const luck = lucky ? ` · ${lucky} lucky` : ''
    const line = `${moves} moves · ${Math.floor(time)}s · best streak x${bestStreak}${luck}`
    textIn(env, 456, line, W / 2, H / 2 + 70, 18, '#e6d9f5')
    if (isRecord) text('🏆 New record!', W / 2, H / 2 + 104, 22, GOLD)
    ctx.restore()
  }

  return { menu, play, result }
}

function paintNight(ctx: Ctx, w: number, h: number) {
  wash(ctx, '#2b1a42', '#130a20')
  ctx.fillStyle = 'rgba(199,146,234,0.1)'
  for (let row = 0; row * 40 <= h; row++) {
    for (let x = row % 2 ? 20 : 0; x <= w; x += 40) ctx.fillRect(x - 1.5, row * 40 - 1.5, 3, 3)
  }
}
