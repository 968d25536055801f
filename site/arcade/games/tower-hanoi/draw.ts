import type { Env } from '../../contract'
import {
  boxPath,
  type Ctx,
  centreText,
  disc,
  fillBox,
  makeCanvas,
  type Picture,
  paste,
  polygon,
  stops,
} from '../../kit/basics/draw'
import { lerp } from '../../kit/basics/ease'
import { apart, inside, type Point, type Rect } from '../../kit/basics/geometry'
import { hash } from '../../kit/basics/random'
import { textIn } from '../../kit/basics/text'
import type { Best } from '../../kit/levels/records'
import { makeStarLevels } from '../../kit/levels/star-levels'
import type { ButtonColors } from '../../kit/menu/buttons'
import { stamp } from '../../kit/paint/stamp'
import { FEWEST, type Game, GOAL, MOST, type Move, minimum, starsOf } from './rules'

const ACCENT = '#c39bd3'
export const GREEN = '#7dffb0'
const PALE = '#d9c8e6'

/** The middle of each peg, the top of the base, and the height at which disks travel. */
export const PX = [170, 400, 630]
const BASE = 470
const LIFT = 150
/** Seconds that a refused disk shakes. */
export const SHAKE = 0.35

const lower = (x: number, w = 136): Rect => ({ x, y: 528, w, h: 50 })
export const BTN = { list: lower(30), undo: lower(178), restart: lower(326), hint: lower(474), auto: lower(622, 148) }
const onPanel = (x: number): Rect => ({ x, y: 372, w: 160, h: 50 })
export const RES = { list: onPanel(230), next: onPanel(410) }
export const HEIGHTS = Array.from({ length: MOST - FEWEST + 1 }, (_, i) => FEWEST + i)
export const TILE = (n: number): Rect => {
  const i = n - FEWEST
  return { x: 70 + 226 * (i % 3), y: 140 + 196 * Math.floor(i / 3), w: 208, h: 176 }
}

const COLORS: ButtonColors = {
  body: ['#382a4c', '#231a31'],
  hot: ['#46345e', '#231a31'],
  ink: '#f1e6fa',
  active: ['#d7a6f0', '#8e44ad'],
  activeInk: '#1e0b2a',
  line: 0.14,
  size: 16,
  clearLabel: true,
}

/** A disk on its way along a few straight legs; `t` goes from 0 to 1. Without a peg it stays in hand at the end. */
type Flight = { disk: number; path: Point[]; t: number; to?: number }

/** What only the screen knows of an attempt. */
export type View = {
  t: number
  flight?: Flight
  /** Where the held disk is: at the pointer, or above its peg. */
  float: Point
  /** The peg under the pointer; −1 for none. */
  hover: number
  hint?: Move
  /** Seconds left of a refused disk's shaking and of the help box. */
  shakeT: number
  tipT: number
}

export const makeView = (n: number): View => ({
  t: 0,
  float: { x: 0, y: 0 },
  hover: -1,
  shakeT: 0,
  tipT: n === FEWEST ? 6 : 3,
})

export const diskH = (n: number) => Math.min(36, 250 / n)
const diskW = (n: number, disk: number) => 56 + ((disk - 1) * 150) / (n - 1)
export const hue = (disk: number) => (41 * disk + 260) % 360
export const slot = (n: number, peg: number, k: number): Point => ({ x: PX[peg], y: BASE - (k + 0.5) * diskH(n) })
const pegTop = (n: number) => BASE - (n + 1.6) * diskH(n)

/** The nearest peg; the left one when two are equally near. */
export const pegAt = (x: number) => (x <= (PX[0] + PX[1]) / 2 ? 0 : x <= (PX[1] + PX[2]) / 2 ? 1 : 2)

/** The top disk leaves its peg. */
export function rise(view: View, { n, pegs }: Game, disk: number, from: number) {
  const above = { x: PX[from], y: LIFT }
  view.flight = { disk, path: [slot(n, from, pegs[from].length), above], t: 0 }
  view.float = { ...above }
}

/** The disk that now lies on top of a peg comes from wherever it was held. */
export function land(view: View, { n, pegs }: Game, to: number) {
  const top = pegs[to].length - 1
  const from = view.flight ? along(view.flight) : view.float
  const path = [from, { x: from.x, y: LIFT }, { x: PX[to], y: LIFT }, slot(n, to, top)]
  view.flight = { disk: pegs[to][top], path, t: 0, to }
}

/** A dragged disk follows the pointer, but not into the base. */
export function carry(view: View, { n }: Game, x: number, y: number) {
  view.flight = undefined
  view.float = { x, y: Math.min(y, BASE - diskH(n)) }
}

const legs = (path: Point[]) => path.slice(1).map((to, i) => apart(to, path[i]))
const lengthOf = ({ path }: Flight) => legs(path).reduce((sum, leg) => sum + leg, 0)

function along(flight: Flight): Point {
  const { path, t } = flight
  let way = t * lengthOf(flight)
  for (const [i, leg] of legs(path).entries()) {
    if (way <= leg && leg) {
      const k = way / leg
      return { x: lerp(path[i].x, path[i + 1].x, k), y: lerp(path[i].y, path[i + 1].y, k) }
    }
    way -= leg
  }
  return path[path.length - 1]
}

/** Gives the flight that ends now. `dragged`: the held disk stays at the pointer. */
export function advance(view: View, { held }: Game, dragged: boolean, dt: number): Flight | undefined {
  view.t += dt
  view.tipT -= dt
  view.shakeT = Math.max(0, view.shakeT - dt)
  const { flight, float } = view
  if (flight) {
    // 1100 pixels a second, but no flight takes longer than half a second.
    flight.t += dt * Math.max(2.2, 1100 / Math.max(1, lengthOf(flight)))
    if (flight.t < 1) return undefined
    view.flight = undefined
    return flight
  }
  if (held && !dragged) {
    const glide = 1 - Math.exp(-16 * dt)
    float.x += (PX[held.from] - float.x) * glide
    float.y += (LIFT + 4 * Math.sin(5 * view.t) - float.y) * glide
  }
  return undefined
}

export function makePainter(env: Env) {
  const { ctx, text, W, H } = env
  const kit = makeStarLevels(env, COLORS)
  const { button, stars } = kit
  const night = makeCanvas(W, H, c => paintNight(c, W, H))
  const stage = makeCanvas(W, H, c => paintStage(c, night))

  function twinkle(t: number) {
    ctx.fillStyle = '#e6d2ff'
    for (let i = 0; i < 40; i++) {
      ctx.globalAlpha = 0.22 + 0.2 * Math.sin(1.5 * t + 9 * hash(i))
      disc(ctx, W * hash(i + 100), 0.5 * H * hash(i + 200), 0.8 + hash(i + 300))
    }
    ctx.globalAlpha = 1
  }

  function menu(bests: readonly (Best | undefined)[], t: number) {
    paste(ctx, night, 0, 0)
    twinkle(t)
    text('🗼 TOWER OF HANOI', W / 2, 54, 34, ACCENT)
    text('Move the tower to the right-hand peg in the fewest moves', W / 2, 96, 16, PALE)
    for (const n of HEIGHTS) tile(n, bests[n], kit.open(n - FEWEST, bests[n - 1]))
  }

  function tile(n: number, best: Best | undefined, open: boolean) {
    const at = TILE(n)
    const x = at.x + 104
    const hot = inside(at, env.pointer.x, env.pointer.y)
    kit.tile(at, {
      fill: open ? [hot ? '#513b6c' : '#402e57', '#281c38'] : ['#1d1628', '#15101d'],
      edge: best ? ACCENT : 'rgba(255,255,255,0.1)',
      r: 16,
    })
    if (!open) {
      text('🔒', x, at.y + 70, 30)
      text(`${n} disks`, x, at.y + 120, 16, '#8b8194')
      return
    }
    const h = 60 / n
    for (let k = 0; k < n; k++) {
      const w = 30 + ((n - 1 - k) * 90) / (n - 1)
      fillBox(ctx, x - w / 2, at.y + 92 - (k + 1) * h, w, h - 1.5, 4, `hsl(${hue(n - k)} 75% 58%)`)
    }
    text(`${n} disks`, x, at.y + 116, 18)
    stars(x, at.y + 142, 9, 24, best?.stars ?? 0)
    const least = minimum(n)
    text(best ? `best ${best.moves} / min ${least}` : `min ${least} moves`, x, at.y + 162, 12, PALE)
  }

  function headsUp({ n, history }: Game) {
    const least = minimum(n)
    text('TOWER OF HANOI', 30, 34, 22, ACCENT, 'left')
    text(`${n} disks`, 30, 60, 15, PALE, 'left')
    text(`Moves ${history.length}`, 770, 34, 22, history.length > least ? '#ffb35c' : '#fff', 'right')
    text(`Minimum ${least}`, 770, 60, 15, PALE, 'right')
  }

  function pegs(n: number, lit: number) {
    const top = pegTop(n)
    ctx.strokeStyle = 'rgba(195,155,211,0.55)'
    ctx.lineWidth = 2
    ctx.setLineDash([8, 8])
    boxPath(ctx, PX[GOAL] - 110, top - 10, 220, BASE - top + 10, 14)
    ctx.stroke()
    ctx.setLineDash([])
    const h = BASE + 2 - top
    PX.forEach((x, peg) => {
      const hot = peg === lit
      stamp(ctx, `peg ${n} ${hot}`, 20, h + 4, c => paintPeg(c, h, hot), x, top + h / 2)
    })
  }

  function disk(n: number, disk: number, { x, y }: Point, scale = 1) {
    const w = diskW(n, disk)
    const h = diskH(n)
    ctx.save()
    ctx.translate(x, y)
    ctx.scale(scale, scale)
    stamp(ctx, `disk ${n} ${disk}`, w + 12, h + 12, c => {
      paintDisk(c, w, h, hue(disk))
      if (n > 6 || h <= 22) return
      c.fillStyle = 'rgba(255,255,255,0.7)'
      centreText(c, `bold ${Math.min(14, 0.45 * h)}px system-ui, sans-serif`)
      c.fillText(`${disk}`, w / 2 - 14, 1)
    })
    ctx.restore()
  }

  function disks({ n, pegs, held }: Game, view: View, dragged: boolean) {
    const { flight, float, shakeT } = view
    pegs.forEach((stack, peg) => {
      stack.forEach((one, k) => {
        if (one !== flight?.disk) disk(n, one, slot(n, peg, k))
      })
    })
    if (flight) disk(n, flight.disk, along(flight), 1.03)
    else if (held) {
      const shake = (6 * Math.sin(60 * shakeT) * shakeT) / SHAKE
      disk(n, held.disk, { x: float.x + shake, y: float.y }, dragged ? 1.06 : 1.03)
    }
  }

  function hintArrow({ from, to }: Move, t: number) {
    const a = PX[from]
    const b = PX[to]
    ctx.globalAlpha = 0.75 + 0.25 * Math.sin(6 * t)
    ctx.strokeStyle = ctx.fillStyle = GREEN
    ctx.lineWidth = 4
    ctx.beginPath()
    ctx.moveTo(a, 180)
    ctx.quadraticCurveTo((a + b) / 2, 110, b, 180)
    ctx.stroke()
    polygon(ctx, b, 186, b - 10, 168, b + 10, 168)
    ctx.globalAlpha = 1
  }

  function play(game: Game, view: View, { playing, auto, dragged }: Record<'playing' | 'auto' | 'dragged', boolean>) {
    const { n, held, history } = game
    paste(ctx, stage, 0, 0)
    twinkle(view.t)
    headsUp(game)
    if (dragged) {
      const top = pegTop(n)
      fillBox(ctx, PX[pegAt(view.float.x)] - 110, top - 10, 220, BASE - top + 10, 14, 'rgba(255,255,255,0.07)')
    }
    pegs(n, playing && !auto ? view.hover : -1)
    disks(game, view, dragged)
    if (view.hint && playing) hintArrow(view.hint, view.t)
    button(BTN.list, '☰ Towers')
    button(BTN.undo, '↶ Undo', { disabled: !held && !history.length })
    button(BTN.restart, '↺ Restart')
    button(BTN.hint, '💡 Hint')
    button(BTN.auto, auto ? '⏸ Stop' : '▶ Auto-solve', { active: auto })
    if (auto) text('Auto-solving — no stars this time', W / 2, 96, 15, PALE)
    else if (playing) {
      const rule = 'Drag disks to the GOAL peg. A disk may only sit on a bigger one.'
      const help = { x: 150, y: 82, w: 500, h: 50 }
      kit.help(help, view.tipT, rule, `Do it in ${minimum(n)} moves for ★★★`, ACCENT, 14)
    }
  }

  /** `byHand`: the player made the last move, so that there are stars. */
  function result(game: Game, t: number, byHand: boolean) {
    const { n, history, usedHint } = game
    const content = () => {
      text(byHand ? 'Tower moved!' : 'Solved by autopilot', W / 2, 196, 30, ACCENT)
      kit.popIn(t, 260, byHand ? starsOf(game) : 0)
      const hinted = byHand && usedHint ? ' · hint used' : ''
      textIn(env, 380, `${history.length} moves · minimum ${minimum(n)}${hinted}`, W / 2, 322, 16)
    }
    const look = { at: { x: 200, y: 150, w: 400, h: 290 }, fill: '#261b35', edge: ACCENT, dim: 0.55 }
    kit.result(t, look, content, [
      [RES.list, '☰ Towers'],
      [RES.next, n < MOST ? `${n + 1} disks ▶` : 'Finish ★', { active: true }],
    ])
  }

  return { menu, play, result, open: kit.open, refuse: kit.refuse }
}

function paintNight(ctx: Ctx, W: number, H: number) {
  ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, 0, H), { 0: '#1a1029', 0.6: '#2c1b40', 1: '#150d20' })
  ctx.fillRect(0, 0, W, H)
}

/** The night with the base, its numbers and the light above it. */
function paintStage(ctx: Ctx, night: Picture) {
  paste(ctx, night, 0, 0)
  ctx.fillStyle = stops(ctx.createRadialGradient(400, 400, 40, 400, 400, 420), {
    0: 'rgba(195,155,211,0.16)',
    1: 'rgba(195,155,211,0)',
  })
  ctx.fillRect(0, 0, 800, 600)
  fillBox(ctx, 50, BASE + 7, 700, 26, 10, 'rgba(0,0,0,0.45)')
  ctx.fillStyle = stops(ctx.createLinearGradient(0, BASE, 0, BASE + 26), {
    0: '#b98252',
    0.25: '#8d5c34',
    1: '#4e2f18',
  })
  fillBox(ctx, 50, BASE, 700, 26, 10)
  fillBox(ctx, 58, BASE + 2, 684, 2, 1, 'rgba(255,226,190,0.35)')
  centreText(ctx, 'bold 13px system-ui, sans-serif')
  PX.forEach((x, peg) => {
    ctx.fillStyle = peg === GOAL ? ACCENT : PALE
    ctx.fillText(peg === GOAL ? 'GOAL' : `${peg + 1}`, x, 514)
  })
}

function paintPeg(ctx: Ctx, h: number, hot: boolean) {
  ctx.fillStyle = stops(ctx.createLinearGradient(-8, 0, 8, 0), {
    0: hot ? '#9c6b42' : '#704a2b',
    0.35: hot ? '#f0c090' : '#c08b5b',
    1: hot ? '#7e5230' : '#50321b',
  })
  fillBox(ctx, -8, -h / 2, 16, h, 7)
}

function paintDisk(ctx: Ctx, w: number, h: number, hue: number) {
  const top = 2 - h / 2
  const tall = h - 4
  const r = 0.4 * tall
  fillBox(ctx, -w / 2, top + 3, w, tall, r, 'rgba(0,0,0,0.35)')
  ctx.fillStyle = stops(ctx.createLinearGradient(0, top, 0, top + tall), {
    0: `hsl(${hue} 85% 72%)`,
    0.5: `hsl(${hue} 75% 55%)`,
    1: `hsl(${hue} 70% 36%)`,
  })
  fillBox(ctx, -w / 2, top, w, tall, r)
  fillBox(ctx, r - w / 2, top + 2.5, w - 2 * r, 0.14 * tall, 2, 'rgba(255,255,255,0.35)')
  fillBox(ctx, -4, top, 8, tall, 3, 'rgba(0,0,0,0.35)')
}
