/** The table, painted once, and its pockets' glow. */
import {
  boxPath,
  type Ctx,
  disc,
  fillBox,
  line,
  painted,
  polygon,
  ring,
  setShadow,
  shadowed,
  stops,
  stroke,
} from '../../../kit/basics/draw'
import { apart, type Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { rng } from '../../../kit/basics/random'
import { stamp } from '../../../kit/paint/stamp'
import { BOTTOM, FOOT, HEAD, LEFT, MIDDLE, POCKET_R, POCKETS, RIGHT, TOP } from '../rules'

const W = 800
const H = 600
/** How far the cushions and the wood reach beyond the cloth. */
const CUSHION = 13
/**
 * Measured from the cloth like CUSHION, and so includes it: 22 pixels of wood remain to be seen.
 */
const WOOD = 35
const CLOTH = { 0: '#2aa76a', 0.5: '#1c8a54', 1: '#0f6238' }

/**
 * Painted from the bottom up: the wood runs on beneath the cloth, the cloth beneath the cushions,
 * and the pockets cover the gaps between the cushions' ends. One seeded source feeds wood and
 * cloth in turn, so a change in how often the wood draws from it also changes the cloth.
 */
export const table = painted(W, H, ctx => {
  const random = rng(9)
  ctx.fillStyle = stops(ctx.createRadialGradient(400, 280, 100, 400, 300, 520), { 0: '#2c2431', 1: '#0b090f' })
  ctx.fillRect(0, 0, W, H)
  paintWood(ctx, random)
  paintCloth(ctx, random)
  paintCushions(ctx)
  for (const pocket of POCKETS) drawPocket(ctx, pocket)
  paintSights(ctx)
})

function paintWood(ctx: Ctx, random: () => number) {
  const [x, y, w, h] = [LEFT - WOOD, TOP - WOOD, RIGHT - LEFT + 2 * WOOD, BOTTOM - TOP + 2 * WOOD]
  shadowed(ctx, 22, 6, 0.8, () => {
    ctx.fillStyle = stops(ctx.createLinearGradient(0, y, 0, y + h), { 0: '#9b5a2c', 0.5: '#6d3917', 1: '#7d451e' })
    fillBox(ctx, x, y, w, h, 26)
  })
  ctx.save()
  boxPath(ctx, x, y, w, h, 26)
  // Streaks start anywhere along a side and are up to 110 pixels long, so many would run past the
  // rounded frame without the clip.
  ctx.clip()
  for (let i = 0; i < 900; i++) {
    ctx.fillStyle = random() > 0.5 ? 'rgba(240,170,100,0.13)' : 'rgba(40,15,0,0.16)'
    const long = 20 + 90 * random()
    const along = random()
    const across = (WOOD - CUSHION) * random()
    // The count deals the streaks out evenly, 225 to a side: remainders 0, 1, 2 and 3 of a
    // division by 4 go to the right, bottom, left and top. `across` stays within the visible wood.
    if (i % 2) ctx.fillRect(x + w * along, (i % 4 > 1 ? y : y + h - WOOD + CUSHION) + across, long, 1.2)
    else ctx.fillRect((i % 4 ? x : x + w - WOOD + CUSHION) + across, y + h * along, 1.2, long)
  }
  ctx.restore()
  boxPath(ctx, x + 1.5, y + 1.5, w - 3, h - 3, 25)
  stroke(ctx, 'rgba(255,205,150,0.35)', 2)
}

function paintCloth(ctx: Ctx, random: () => number) {
  const [x, y, w, h] = [LEFT - CUSHION, TOP - CUSHION, RIGHT - LEFT + 2 * CUSHION, BOTTOM - TOP + 2 * CUSHION]
  ctx.fillStyle = stops(ctx.createRadialGradient(400, 290, 60, 400, 310, 430), CLOTH)
  ctx.fillRect(x, y, w, h)
  for (let i = 0; i < 9000; i++) {
    ctx.fillStyle = random() > 0.5 ? 'rgba(200,255,220,0.05)' : 'rgba(0,30,15,0.07)'
    ctx.fillRect(x + w * random(), y + h * random(), 2.5, 1)
  }
  const chalk = 'rgba(225,255,235,0.3)'
  line(ctx, chalk, 2, HEAD, TOP, HEAD, BOTTOM)
  ctx.beginPath()
  // Runs from the lower end through the left to the upper one: a half circle on the left of the
  // head line.
  ctx.arc(HEAD, MIDDLE, 60, TAU / 4, -TAU / 4)
  ctx.stroke()
  disc(ctx, FOOT, MIDDLE, 3.5, 'rgba(225,255,235,0.5)')
}

/** Six noses, each cut slantwise towards the pockets at its ends. */
function paintCushions(ctx: Ctx) {
  const nose = (ax: number, ay: number, bx: number, by: number) => {
    // From the cloth outwards.
    const way = apart({ x: ax, y: ay }, { x: bx, y: by })
    const [alongX, alongY] = [(bx - ax) / way, (by - ay) / way]
    // A quarter turn from the direction of travel points off the cloth only if the ends are given
    // clockwise round the table. Along the top from left to right it gives 13 pixels up; with the
    // ends swapped the cushion would lie on the cloth.
    const [outX, outY] = [CUSHION * alongY, -CUSHION * alongX]
    const cut = 9
    // The outer edge is 9 pixels longer than the nose at either end, which makes the slanted cut.
    const [cx, cy] = [bx + outX + cut * alongX, by + outY + cut * alongY]
    const [dx, dy] = [ax + outX - cut * alongX, ay + outY - cut * alongY]
    ctx.save()
    setShadow(ctx, 'rgba(0,25,12,0.65)', 7, 4, 2)
    ctx.fillStyle = stops(ctx.createLinearGradient(ax, ay, ax + outX, ay + outY), { 0: '#37b877', 1: '#167446' })
    polygon(ctx, ax, ay, bx, by, cx, cy, dx, dy)
    ctx.restore()
    line(ctx, 'rgba(190,255,215,0.55)', 1.5, ax, ay, bx, by)
  }
  // The noses stop this far from the pockets' places; 400 is the middle of the long sides, where
  // the middle pockets need the same gap twice.
  const gap = POCKET_R + 4
  nose(LEFT + gap, TOP, 400 - gap, TOP)
  nose(400 + gap, TOP, RIGHT - gap, TOP)
  nose(RIGHT, TOP + gap, RIGHT, BOTTOM - gap)
  nose(RIGHT - gap, BOTTOM, 400 + gap, BOTTOM)
  nose(400 - gap, BOTTOM, LEFT + gap, BOTTOM)
  nose(LEFT, BOTTOM - gap, LEFT, TOP + gap)
}

/**
 * Also used outside the painted table, where a pocket has to be drawn again over something laid on
 * the cloth.
 */
export const drawPocket = (ctx: Ctx, { x, y }: Point) => stamp(ctx, 'pocket', 60, 60, paintPocket, x, y)

function paintPocket(ctx: Ctx) {
  disc(
    ctx,
    0,
    0,
    POCKET_R + 5,
    stops(ctx.createLinearGradient(0, -POCKET_R, 0, POCKET_R), { 0: '#3b3238', 1: '#141014' }),
  )
  ring(ctx, { x: 0, y: 0 }, POCKET_R + 4, 'rgba(255,225,190,0.22)', 1.5)
  disc(ctx, 0, 0, POCKET_R, stops(ctx.createRadialGradient(0, 7, 4, 0, 0, POCKET_R), { 0: '#15120f', 1: '#000000' }))
}

/** Inlays in the wood. Players aim by them when they play off a cushion. */
function paintSights(ctx: Ctx) {
  const sight = (x: number, y: number) => {
    // The dark diamond goes first and reaches a little lower and wider, so that it shows as a
    // shadow round the light one.
    polygon(ctx, 'rgba(30,10,0,0.6)', x - 5, y + 1, x, y - 4, x + 5, y + 1, x, y + 6)
    polygon(ctx, '#f6ead2', x - 4, y, x, y - 4, x + 4, y, x, y + 4)
  }
  // The long sides are split into eighths and the short ones into quarters. The fourth eighth is
  // left out, since the middle pocket is there.
  for (const i of [1, 2, 3, 5, 6, 7]) for (const y of [TOP - 20, BOTTOM + 20]) sight(LEFT + (i * (RIGHT - LEFT)) / 8, y)
  for (const i of [1, 2, 3]) for (const x of [LEFT - 20, RIGHT + 20]) sight(x, TOP + (i * (BOTTOM - TOP)) / 4)
}

/** A gold ring that widens as the glow fades from 1 to 0. */
export function drawGlow(ctx: Ctx, pocket: Point, glow: number) {
  // A glow of 1 gives a ring 4 pixels outside the pocket, 0.5 one at 12 pixels and half the
  // strength; at 0 nothing is drawn.
  if (glow > 0) ring(ctx, pocket, POCKET_R + 4 + 16 * (1 - glow), `rgba(255,211,77,${glow})`, 5)
}
