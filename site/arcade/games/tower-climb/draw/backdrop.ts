/** The sky around the tower and its far wall. */
import { type Ctx, disc, fillBox, makeCanvas, mix, once, type Picture, paste, wash } from '../../../kit/basics/draw'
import { TAU, wrap } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { H } from '../rules'
import { W } from '../tower'
import type { View } from './view'

/**
 * Two colours each, in the order in which wash takes them; each is mixed with its partner by how
 * far night has come.
 */
const DAY = ['#3a6fc4', '#a8d8ff']
const NIGHT = ['#0b1030', '#2a3a7a']
const LEFT = 40
const WALL = W - 2 * LEFT
const COURSE = 60
/** Height after which the wall comes round again. */
const ROUND = 8 * COURSE

const wall = once(paintWall)

export function drawBackdrop(ctx: Ctx, camY: number, { night, t }: View) {
  wash(ctx, mix(DAY[0], NIGHT[0], night), mix(DAY[1], NIGHT[1], night))
  if (night > 0.02) stars(ctx, camY, night, t)
  ctx.fillStyle = '#fff'
  // Clouds fade from 0.5 by day to 0.14 by night.
  ctx.globalAlpha = 0.5 - 0.36 * night
  for (let i = 0; i < 6; i++) {
    // The range reaches 60 beyond the view at both ends, so a cloud is out of sight when it jumps
    // from one end to the other. A fifth of the camera's way makes the clouds seem far off; the
    // stars take a twentieth.
    const y = wrap(130 * i + 60 * hash(i) - 0.2 * camY, H + 120) - 60
    const x = (i % 2 ? 620 : 60) + 130 * hash(i + 20)
    cloud(ctx, x, y, 1)
    cloud(ctx, x + 70, y + 26, 0.6)
  }
  ctx.globalAlpha = 1
  // Starts at or above the upper edge and repeats downward. camY falls below 0 on the climb: at
  // -100 it wraps to 380, so the copies start at -380, 100 and so on.
  for (let y = -wrap(camY, ROUND); y < H; y += ROUND) paste(ctx, wall(), LEFT, y)
}

/** One path, so that the puffs don't show where they overlap. */
function cloud(ctx: Ctx, x: number, y: number, size: number) {
  ctx.beginPath()
  for (const [dx, dy, r] of [
    [-34, 4, 18],
    [-8, -8, 26],
    [24, -2, 21],
    [46, 6, 14],
  ]) {
    // Goes to where the arc begins; otherwise a straight line would join each puff to the one
    // before and be filled too.
    ctx.moveTo(x + size * (dx + r), y + size * dy)
    ctx.arc(x + size * dx, y + size * dy, size * r, 0, TAU)
  }
  ctx.fill()
}

function stars(ctx: Ctx, camY: number, night: number, t: number) {
  ctx.fillStyle = '#fff'
  for (let i = 0; i < 60; i++) {
    // Twinkles between 0.1 and 0.8 of night, each star at its own phase.
    ctx.globalAlpha = night * (0.45 + 0.35 * Math.sin(2 * t + i))
    const size = 1 + 1.6 * hash(i + 70)
    // The place comes from the index alone, so a star needs no stored state and stays put between
    // frames.
    ctx.fillRect(W * hash(i), wrap(H * hash(i + 200) - 0.05 * camY, H), size, size)
  }
  ctx.globalAlpha = 1
}

/** Faint courses of stone, with a frosted window here and there. */
function paintWall(): Picture {
  return makeCanvas(WALL, ROUND, ctx => {
    const round = ctx.createLinearGradient(0, 0, WALL, 0)
    for (const [at, alpha] of [
      [0, 0.5],
      [0.2, 0.26],
      [0.5, 0.16],
      [0.8, 0.26],
      [1, 0.5],
    ]) {
      // Denser towards both sides, which makes the flat wall look round.
      round.addColorStop(at, `rgba(22,44,96,${alpha})`)
    }
    ctx.fillStyle = round
    ctx.fillRect(0, 0, WALL, ROUND)
    for (let row = 0; row < ROUND / COURSE; row++) {
      const y = row * COURSE
      ctx.fillStyle = 'rgba(220,240,255,0.13)'
      ctx.fillRect(0, y, WALL, 2)
      ctx.fillStyle = 'rgba(12,26,64,0.14)'
      ctx.fillRect(0, y + 2, WALL, 2)
      // Odd rows start half a stone in. The picture has 8 rows, an even number, so the pattern
      // also fits where one copy meets the next.
      for (let x = row % 2 ? 45 : 0; x <= WALL; x += 90) {
        ctx.fillRect(x, y + 2, 2, COURSE - 2)
        if (hash(x + 7 * row) < 0.24) {
          ctx.fillStyle = 'rgba(220,240,255,0.06)'
          ctx.fillRect(x + 2, y + 4, 88, COURSE - 4)
          // Back to the colour of the joints for the next one in this row.
          ctx.fillStyle = 'rgba(12,26,64,0.14)'
        }
      }
    }
    // Each window, with its frame and sill, reaches from y - 34 to y + 32. These places keep all
    // of that within the 480 of the picture, so no seam cuts a window.
    for (const [x, y] of [
      [150, 70],
      [520, 190],
      [270, 310],
      [600, 430],
    ]) {
      paintWindow(ctx, x, y)
    }
  })
}

function paintWindow(ctx: Ctx, x: number, y: number) {
  fillBox(ctx, x - 19, y - 34, 38, 62, 19, 'rgba(14,28,70,0.34)')
  fillBox(ctx, x - 14, y - 29, 28, 52, 14, 'rgba(255,222,150,0.3)')
  ctx.fillStyle = 'rgba(14,28,70,0.4)'
  ctx.fillRect(x - 1.5, y - 29, 3, 52)
  ctx.fillRect(x - 14, y - 4, 28, 3)
  // The sill covers the rounded lower end of the frame.
  fillBox(ctx, x - 23, y + 25, 46, 7, 3.5, 'rgba(235,247,255,0.4)')
}

/** Snow in front of everything that stands still. */
export function drawSnow(ctx: Ctx, camY: number, t: number) {
  ctx.fillStyle = 'rgba(255,255,255,0.75)'
  for (let i = 0; i < 36; i++) {
    const size = 1.2 + 1.6 * hash(i + 40)
    const x = wrap(W * hash(i) + 22 * Math.sin(0.7 * t + i), W)
    // Worked out from t alone: flakes fall 26 to 56 units a second and follow 0.6 of the camera's
    // way, nearer than the clouds.
    const y = wrap(H * hash(i + 90) + (26 + 30 * hash(i + 10)) * t - 0.6 * camY, H)
    disc(ctx, x, y, size)
  }
}
