/*
 * Paints one frame of the cave flight: backdrop, pickups and crystals, walls, ship, then the
 * readouts. The Game is only read here; a View adds what matters on screen alone, such as the
 * trail and the fading banner. View and painter are made once, then each update calls advance to
 * age those effects before the painter gets game and view. World x minus camX gives screen x,
 * while y is the same in both.
 */
import type { Env } from '../../contract'
import { disc, fillBox, line, polygon, ring, stops, stroke } from '../../kit/basics/draw'
import type { Point } from '../../kit/basics/geometry'
import { clamp, wrap } from '../../kit/basics/number'
import { textIn } from '../../kit/basics/text'
import { glow } from '../../kit/paint/light'
import { type Best, fadingText } from '../../kit/play/hud'
import { type Cave, type Crystal, H, type Orb, STEP } from './cave'
import { type Game, metres, SHIP_X, SLOW_TIME, score, W, ZONE_LEN } from './rules'

type Zone = {
  name: string
  /** The rock at the canvas edges and towards the middle. */
  rock: readonly [string, string]
  edge: string
  bg: string
}

const ZONES: readonly Zone[] = [
  { name: 'Amethyst Hollow', rock: ['#2b1d4a', '#140d26'], edge: '#b15cff', bg: '#05060f' },
  { name: 'Frozen Rift', rock: ['#1d3b4a', '#0b1c26'], edge: '#7fe6ff', bg: '#030a10' },
  { name: 'Magma Vein', rock: ['#4a1d1d', '#260b0b'], edge: '#ff7a3c', bg: '#100404' },
  { name: 'Emerald Deep', rock: ['#1d4a2b', '#0b2614'], edge: '#5bff9a', bg: '#03100a' },
  { name: 'Void Spiral', rock: ['#2a2a2a', '#0d0d0d'], edge: '#ffffff', bg: '#000000' },
]
/** After the last zone the first one's looks come round again. */
export const zoneOf = (n: number) => ZONES[n % ZONES.length]

const BLUE = '#5cc8ff'
const VIOLET = '#c08bff'
/**
 * Counted in calls of advance, not in seconds: at 60 calls a second the trail reaches 0.4 s back.
 */
const TRAIL = 24

/** What only the screen knows; times in seconds. */
export type View = {
  /** In metres. */
  best: Best
  /**
   * depth is the share of the camera's movement that a star follows: 0.05 hardly moves, 0.3 slides
   * faster and is drawn bigger and brighter.
   */
  stars: (Point & { depth: number })[]
  /**
   * y is 0 for a rock that hangs from the top and H for one that stands on the bottom; h is its
   * length.
   */
  rocks: (Point & { h: number })[]
  /** Places along the cave where the ship was, the newest last. */
  trail: Point[]
  banner: string
  bannerT: number
  /**
   * Time left for the ring around the ship; held at 0.2 while grazing, and it may run below zero
   * afterwards.
   */
  grazeT: number
  /** The chain's size on display swells with every gem, 1 to 0. */
  chainPop: number
}

export function makeView({ rand }: Env, best: Best): View {
  return {
    best,
    stars: Array.from({ length: 70 }, () => ({ x: rand(0, W), y: rand(0, H), depth: rand(0.05, 0.3) })),
    rocks: Array.from({ length: 12 }, (_, i) => ({ x: 90 * i, y: i % 2 ? H : 0, h: rand(60, 160) })),
    trail: [],
    banner: '',
    bannerT: 0,
    grazeT: 0,
    chainPop: 0,
  }
}

/**
 * The banner fades even before the start and after a crash. The rest stands still then, so the
 * trail does not pile up on one spot.
 */
export function advance(view: View, game: Game, dt: number) {
  view.bannerT -= dt
  if (game.dead || !game.started) return
  view.grazeT = game.grazing ? 0.2 : view.grazeT - dt
  view.chainPop = Math.max(0, view.chainPop - 3 * dt)
  view.trail.push({ x: game.camX + SHIP_X, y: game.ship.y })
  if (view.trail.length > TRAIL) view.trail.shift()
}

export function makePainter(env: Env) {
  const { ctx, text } = env

  function backdrop({ camX }: Game, view: View, zone: Zone) {
    ctx.fillStyle = zone.bg
    ctx.fillRect(0, 0, W, H)
    ctx.fillStyle = zone.edge
    for (const { x, y, depth } of view.stars) {
      ctx.globalAlpha = 0.15 + 1.5 * depth
      const size = 1 + 5 * depth
      ctx.fillRect(wrap(x - camX * depth, W), y, size, size)
    }
    ctx.globalAlpha = 0.75
    for (const { x, y, h } of view.rocks) {
      // Twelve rocks 90 apart repeat every 1080 pixels. Shifted by 140, left runs from -140 to
      // 940, so a rock 130 wide jumps from one end to the other while it is outside the 800
      // visible pixels.
      const left = wrap(x - 0.3 * camX, 1080) - 140
      const tip = y ? H - h : h
      const shoulder = [left + 26, y + 0.55 * (tip - y)]
      const flank = [left + 88, y + 0.6 * (tip - y)]
      polygon(ctx, zone.rock[1], left, y, ...shoulder, left + 58, tip, ...flank, left + 130, y)
    }
    ctx.globalAlpha = 1
  }

  /** Adds one wall of the passage to the path, spikes between the columns. */
  function outline({ cols }: Cave, camX: number, side: 'top' | 'bot') {
    // After a bare beginPath the first lineTo only sets the starting point, so the caller may come
    // with an empty path.
    cols.forEach((col, i) => {
      ctx.lineTo(col.x - camX, col[side])
      const next = cols[i + 1]
      if (!col.spike || !next) return
      // A spike points into the passage, down from the top and up from the bottom, where it is
      // only 0.6 as long: 40 becomes 24.
      const out = side === 'top' ? col.spike : -0.6 * col.spike
      ctx.lineTo(col.x - camX + STEP / 2, (col[side] + next[side]) / 2 + out)
    })
  }

  function rock({ cave, camX }: Game, zone: Zone) {
    const stone = stops(ctx.createLinearGradient(0, 0, 0, H), { 0: zone.rock[0], 0.5: zone.rock[1], 1: zone.rock[0] })
    const last = cave.cols[cave.cols.length - 1].x - camX
    ctx.lineJoin = 'round'
    for (const side of ['top', 'bot'] as const) {
      const edge = side === 'top' ? -10 : H + 10
      ctx.fillStyle = stone
      ctx.beginPath()
      ctx.moveTo(cave.cols[0].x - camX, edge)
      outline(cave, camX, side)
      ctx.lineTo(last, edge)
      ctx.fill()
      // A new path holds the wall alone; stroking the filled one would also draw its sides.
      ctx.beginPath()
      outline(cave, camX, side)
      ctx.strokeStyle = zone.edge
      // A wide faint line under a thin one glows and costs next to nothing.
      for (const [width, alpha] of [
        [12, 0.1],
        [6, 0.22],
        [2, 1],
      ]) {
        ctx.lineWidth = width
        ctx.globalAlpha = alpha
        ctx.stroke()
      }
      ctx.globalAlpha = 1
    }
  }

  /** A prism with a lit and a dark side. It fills the rectangle that the ship must not touch. */
  function crystal({ x, y, w, h, amp, oy }: Crystal, camX: number) {
    const left = x - camX
    const middle = left + w / 2
    const [light, base, dark, glint] = amp
      ? ['#e3b8ff', '#a04dff', '#5a1fa0', 'rgba(176,92,255,0.35)']
      : ['#ffb3b3', '#ff4d5e', '#9c1c2c', 'rgba(255,77,94,0.35)']
    if (amp) {
      ctx.setLineDash([5, 6])
      // The dashes span the whole reach of the bobbing, as oy runs from -amp to amp. With y 200, h
      // 80 and amp 30 they go from 170 to 310.
      line(ctx, 'rgba(200,150,255,0.4)', 2, middle, y - amp, middle, y + h + amp)
      ctx.setLineDash([])
    }
    const top = y + oy
    const bottom = top + h
    const rightSide = [left + w, top + 12, left + w, bottom - 12]
    const leftSide = [left, bottom - 12, left, top + 12]
    const body = [middle, top, ...rightSide, middle, bottom, ...leftSide]
    polygon(ctx, base, ...body)
    // Half of this 9 pixel line falls inside the body; the second fill covers it and leaves 4.5
    // pixels of shine outside.
    stroke(ctx, glint, 9)
    polygon(ctx, base, ...body)
    polygon(ctx, dark, middle, top, ...rightSide, middle, bottom, middle + 4, bottom - 16, middle + 4, top + 16)
    polygon(ctx, light, middle, top, middle - 3, top + 16, middle - 3, bottom - 16, ...leftSide)
  }

  function gem(at: Point, camX: number, t: number) {
    const x = at.x - camX
    // The phase comes from the world x, so gems at different places pulse out of step and
    // scrolling does not disturb the rhythm. The size runs from 7.5 to 10.5.
    const size = 9 + 1.5 * Math.sin(6 * t + at.x)
    glow(ctx, x, at.y, 22, '#35e0ff')
    const across = 0.8 * size
    polygon(ctx, '#35e0ff', x, at.y - size, x + across, at.y, x, at.y + size, x - across, at.y)
    polygon(ctx, '#d6fbff', x, at.y - size, x + across, at.y, x, at.y)
    polygon(ctx, '#1597c4', x, at.y + size, x - across, at.y, x, at.y)
  }

  function orb({ x: at, y, kind }: Orb, camX: number, t: number) {
    const x = at - camX
    const color = kind === 'shield' ? BLUE : VIOLET
    disc(ctx, x, y, 18 + Math.sin(5 * t), kind === 'shield' ? 'rgba(92,200,255,0.18)' : 'rgba(192,139,255,0.18)')
    ring(ctx, { x, y }, 13, color, 3)
    if (kind === 'shield') return ring(ctx, { x, y }, 7, '#d8f2ff', 2)
    // Like a clock: at t 0 a hand points up, then it turns clockwise by `speed` radians a second.
    const hand = (reach: number, speed: number) => [x + reach * Math.sin(speed * t), y - reach * Math.cos(speed * t)]
    line(ctx, '#f0e2ff', 2, ...hand(6, 2), x, y, ...hand(8, 9))
  }

  function ship(game: Game, view: View, thrusting: boolean) {
    const { ship: s, camX, inv, t } = game
    view.trail.forEach(({ x, y }, i) => {
      const k = i / view.trail.length
      disc(ctx, x - camX - 14, y, 1 + 3.5 * k, `rgba(120,210,255,${0.3 * k})`)
    })
    // Hidden in every second twelfth of a second while the ship is safe: at inv 1.15 the floor is
    // 13 and it vanishes, at 1.05 it is 12 and it shows. This returns before save, so nothing is
    // left to restore.
    if (inv > 0 && Math.floor(12 * inv) % 2) return
    ctx.save()
    ctx.translate(SHIP_X, s.y)
    if (view.grazeT > 0) ring(ctx, { x: 0, y: 0 }, 25, `rgba(255,240,150,${3 * view.grazeT})`, 2)
    if (game.shield) {
      disc(ctx, 0, 0, 24, 'rgba(92,200,255,0.14)')
      ring(ctx, { x: 0, y: 0 }, 24, BLUE, 2.5)
    }
    // The tilt follows the vertical speed, nose down when falling. From 450 on it stays at 0.5
    // radians; the fastest climb, -420, gives about -0.47.
    ctx.rotate(clamp(s.vy / 900, -0.5, 0.5))
    if (thrusting && game.started) {
      const flame = 16 + 6 * Math.sin(50 * t) + 3 * Math.sin(83 * t)
      polygon(ctx, '#ff8a2b', -11, -5, -13 - flame, 0, -11, 5)
      polygon(ctx, '#fff0a8', -11, -3, -11 - 0.55 * flame, 0, -11, 3)
    }
    polygon(ctx, '#d8414f', -15, -12, -4, -5, 4, -5, -8, -12)
    polygon(ctx, '#a82a3a', -15, 12, -4, 5, 4, 5, -8, 12)
    ctx.fillStyle = '#eef4ff'
    ctx.beginPath()
    ctx.moveTo(20, 0)
    ctx.quadraticCurveTo(10, -9, -12, -7)
    ctx.lineTo(-12, 7)
    ctx.quadraticCurveTo(10, 9, 20, 0)
    ctx.fill()
    ctx.fillStyle = 'rgba(70,95,150,0.35)'
    ctx.beginPath()
    ctx.moveTo(20, 0)
    ctx.quadraticCurveTo(10, 9, -12, 7)
    ctx.lineTo(-12, 1)
    ctx.fill()
    polygon(ctx, '#d8414f', 20, 0, 12, -4.6, 12, 4.6)
    disc(ctx, 4, -1.5, 4, '#1e3357')
    disc(ctx, 3, -2.5, 1.6, '#9be4ff')
    ctx.restore()
  }

  function bar(x: number, y: number, w: number, share: number, color: string) {
    fillBox(ctx, x, y, w, 7, 3.5, 'rgba(255,255,255,0.14)')
    // At least 7 wide, as much as it is high, so that the round ends of radius 3.5 still fit when
    // the share is near 0.
    fillBox(ctx, x, y, Math.max(7, w * share), 7, 3.5, color)
  }

  function headsUp(game: Game, view: View, zone: Zone) {
    const m = metres(game)
    text(score(game), W - 20, 30, 30, '#fff', 'right')
    // During a record flight the best counts along with the distance: 420 stored and 500 flown
    // shows 500. With nothing stored it is left out.
    const best = view.best.value ? `  ·  best ${Math.max(view.best.value, m)}` : ''
    text(`${m} m${best}`, W - 20, 56, 14, '#cfe0f5', 'right')
    text(`ZONE ${game.zone + 1}`, 20, 26, 18, zone.edge, 'left')
    bar(20, 42, 140, (game.camX % ZONE_LEN) / ZONE_LEN, zone.edge)
    if (game.shield) text('◯ SHIELD', 20, 68, 14, BLUE, 'left')
    if (game.gemChain > 1)
      text(`Gem chain ×${Math.min(5, game.gemChain)}`, W / 2, 28, 18 + 8 * view.chainPop, '#7df0ff')
    if (game.slowT > 0) {
      text('SLOW', W / 2 - 84, 58, 13, VIOLET, 'right')
      bar(W / 2 - 76, 54, 152, game.slowT / SLOW_TIME, VIOLET)
    }
    fadingText(env, view.bannerT, view.banner, W / 2, 130, 30, zone.edge)
  }

  function startCard(zone: Zone) {
    fillBox(ctx, 150, 356, 500, 132, 18, 'rgba(5,8,20,0.78)')
    stroke(ctx, zone.edge, 2)
    text('CAVE FLYER', W / 2, 390, 32, zone.edge)
    textIn(env, 476, 'Hold Space / mouse / touch to rise — release to fall', W / 2, 428, 17)
    textIn(env, 476, 'Grab gems in a row for a multiplier · skim walls to graze', W / 2, 458, 14, '#b9c8e6')
  }

  return function draw(game: Game, view: View, thrusting: boolean) {
    const { cave, camX, t } = game
    const zone = zoneOf(game.zone)
    backdrop(game, view, zone)
    for (const at of cave.gems) gem(at, camX, t)
    for (const at of cave.orbs) orb(at, camX, t)
    for (const c of cave.obs) crystal(c, camX)
    // Drawn after the gems, orbs and crystals, so the walls cover whatever reaches into them.
    rock(game, zone)
    if (!game.dead) ship(game, view, thrusting)
    if (game.slowT > 0) {
      ctx.fillStyle = 'rgba(150,90,255,0.08)'
      ctx.fillRect(0, 0, W, H)
    }
    headsUp(game, view, zone)
    if (!game.started) startCard(zone)
  }
}
