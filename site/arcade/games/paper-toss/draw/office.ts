/** The room: painted once for each level, as only the clock's hands move. */
import { type Ctx, disc, fillBox, line, makeCanvas, once, paste, polygon, stops } from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import { emoji } from '../../../kit/paint/stamp'
import { SIDE } from '../rules'
import { fillShape, project } from './camera'

const W = 800
const H = 600
const CEILING = 2.9
const CLOCK = { x: 0, y: 2.38, r: 0.24 }

/**
 * Holds one picture, for one distance of the wall; another distance paints over it. NaN is unequal
 * to everything, so the first call is sure to paint.
 */
const room = once(() => ({ wallZ: Number.NaN, picture: makeCanvas(W, H) }))

export function drawOffice(ctx: Ctx, wallZ: number, t: number) {
  const painted = room()
  if (painted.wallZ !== wallZ) {
    paintOffice(painted.picture.ctx, wallZ)
    painted.wallZ = wallZ
  }
  paste(ctx, painted.picture, 0, 0)
  drawHands(ctx, wallZ, t)
}

function paintOffice(ctx: Ctx, wallZ: number) {
  // A wall at 7 has 520 / 8.2 = 63.4 pixels a metre, so its foot is at 250 + 1.5 × 63.4 = 345 and
  // its top at 161.
  const floor = project({ x: 0, y: 0, z: wallZ }).y
  const top = project({ x: 0, y: CEILING, z: wallZ }).y
  const wall = stops(ctx.createLinearGradient(0, top, 0, floor), { 0: '#e6d7b4', 1: '#cbb88f' })
  ctx.fillStyle = wall
  ctx.fillRect(0, 0, W, floor)
  paintFloor(ctx, wallZ, floor)
  paintSides(ctx, wallZ)
  paintCeiling(ctx, wallZ)

  // Everything on the wall is laid out in centimetres around its foot.
  const foot = project({ x: 0, y: 0, z: wallZ })
  ctx.save()
  ctx.translate(foot.x, foot.y)
  // One unit is now a centimetre at the wall's depth: 0.634 pixels for a wall at 7. Heights are
  // negative, as y grows downwards.
  ctx.scale(foot.s / 100, foot.s / 100)
  ctx.fillStyle = '#b59a72'
  ctx.fillRect(-100 * SIDE, -11, 200 * SIDE, 11)
  paintWindow(ctx)
  paintPoster(ctx)
  paintClock(ctx)
  paintPlant(ctx)
  paintCabinet(ctx)
  ctx.restore()
}

function paintFloor(ctx: Ctx, wallZ: number, top: number) {
  const carpet = stops(ctx.createLinearGradient(0, top, 0, H), { 0: '#6f8796', 1: '#42566a' })
  ctx.fillStyle = carpet
  ctx.fillRect(0, top, W, H - top)
  // Carpet tiles of one metre, every second one brushed the other way.
  for (let z = 0; z < wallZ; z++) {
    for (let x = -SIDE; x < SIDE; x++) {
      // For negative odd sums `%` gives -1, which counts as true like 1, so the pattern runs on
      // unbroken across the middle.
      if ((x + z) % 2) continue
      // The last row may be cut short: a wall at 6.4 ends the row that begins at 6.
      const far = Math.min(wallZ, z + 1)
      fillShape(ctx, 'rgba(255,255,255,0.05)', [x, 0, z], [x + 1, 0, z], [x + 1, 0, far], [x, 0, far])
    }
  }
  ctx.strokeStyle = 'rgba(20,34,48,0.35)'
  ctx.lineWidth = 1
  ctx.beginPath()
  const seam = (x0: number, z0: number, x1: number, z1: number) => {
    const from = project({ x: x0, y: 0, z: z0 })
    const to = project({ x: x1, y: 0, z: z1 })
    ctx.moveTo(from.x, from.y)
    ctx.lineTo(to.x, to.y)
  }
  for (let x = -SIDE; x <= SIDE; x++) seam(x, 0, x, wallZ)
  // Starts at 1, as the floor at 0 would be at y 900, below the picture.
  for (let z = 1; z < wallZ; z++) seam(-SIDE, z, SIDE, z)
  ctx.stroke()
}

function paintSides(ctx: Ctx, wallZ: number) {
  for (const side of [-1, 1]) {
    const x = side * SIDE
    const corner = project({ x, y: 0, z: wallZ }).x
    const edge = side < 0 ? 0 : W
    const tone = stops(ctx.createLinearGradient(corner, 0, edge, 0), { 0: '#bba980', 1: '#d9c9a2' })
    // The near end at -1 is 0.2 from the eye, the least depth that `project` works with.
    fillShape(ctx, tone, [x, 0, wallZ], [x, CEILING, wallZ], [x, CEILING, -1], [x, 0, -1])
    fillShape(ctx, '#a78c66', [x, 0, wallZ], [x, 0.11, wallZ], [x, 0.11, -1], [x, 0, -1])
    // A glass partition runs along each side.
    for (let z = 0.5; z < wallZ - 0.9; z += 1.5) {
      // Frames of 1.3 follow every 1.5, which leaves 0.2 of wall between them.
      const end = z + 1.3
      fillShape(ctx, '#8f795a', [x, 0.95, z], [x, 2.35, z], [x, 2.35, end], [x, 0.95, end])
      fillShape(ctx, '#b9d6de', [x, 1, z + 0.06], [x, 2.3, z + 0.06], [x, 2.3, end - 0.06], [x, 1, end - 0.06])
      fillShape(ctx, 'rgba(255,255,255,0.35)', [x, 1, z + 0.3], [x, 2.3, z + 0.7], [x, 2.3, z + 0.95], [x, 1, z + 0.55])
    }
  }
}

function paintCeiling(ctx: Ctx, wallZ: number) {
  fillShape(ctx, '#aeb6bc', [-SIDE, CEILING, wallZ], [SIDE, CEILING, wallZ], [SIDE, CEILING, -1], [-SIDE, CEILING, -1])
  const z0 = wallZ - 2.2
  for (let i = 0; i < 4; i++) {
    const x = -3.2 + 1.75 * i
    const panel = (grow: number, color: string) =>
      fillShape(
        ctx,
        color,
        [x - grow, CEILING, z0 - grow],
        [x + 1.15 + grow, CEILING, z0 - grow],
        [x + 1.15 + grow, CEILING, z0 + 1.5 + grow],
        [x - grow, CEILING, z0 + 1.5 + grow],
      )
    // The frame is the same shape grown by 6 centimetres, and has to go first to show as a rim.
    panel(0.06, '#8b949b')
    panel(0, '#ffffff')
  }
}

function paintWindow(ctx: Ctx) {
  const x = -330
  const y = -235
  const w = 240
  const h = 125
  ctx.fillStyle = '#fffdf6'
  ctx.fillRect(x - 8, y - 8, w + 16, h + 16)
  ctx.save()
  ctx.beginPath()
  ctx.rect(x, y, w, h)
  // Keeps houses and clouds inside the panes. It has to be undone before the sill, which is wider
  // than the opening.
  ctx.clip()
  const sky = stops(ctx.createLinearGradient(0, y, 0, y + h), { 0: '#6db9ec', 1: '#e2f4fb' })
  ctx.fillStyle = sky
  ctx.fillRect(x, y, w, h)
  ctx.fillStyle = 'rgba(255,255,255,0.8)'
  for (const [cx, cy, r] of [
    [60, 30, 13],
    [76, 25, 16],
    [94, 31, 12],
    [190, 42, 9],
    [203, 39, 11],
  ]) {
    disc(ctx, x + cx, y + cy, r)
  }
  for (const [row, color] of [
    [0, '#9fc0d6'],
    [1, '#6a8fae'],
  ] as const) {
    for (let i = 0; i < 9; i++) {
      // The height comes from a `hash` of the place rather than a random number, so a repaint
      // gives the same skyline.
      const tall = 35 + 50 * hash(i + 20 * row) - 14 * row
      const left = x + 28 * i - 6 * row
      ctx.fillStyle = color
      ctx.fillRect(left, y + h - tall, 24, tall)
      ctx.fillStyle = 'rgba(255,246,200,0.75)'
      // Row 0, at the back, ends this loop at once and stays dark. In front, n = 5 is the right
      // column, third line. Lines that reach below a low house are clipped off.
      for (let n = 0; row && n < 8; n++) {
        if (hash(i * 9 + n) > 0.4) ctx.fillRect(left + 5 + 9 * (n % 2), y + h - tall + 6 + 11 * (n >> 1), 4, 5)
      }
    }
  }
  ctx.restore()
  ctx.fillStyle = '#fffdf6'
  ctx.fillRect(x + w / 2 - 3, y, 6, h)
  ctx.fillRect(x - 14, y + h + 4, w + 28, 9)
}

function paintPoster(ctx: Ctx) {
  ctx.fillStyle = 'rgba(80,60,30,0.3)'
  ctx.fillRect(114, -232, 120, 140)
  ctx.fillStyle = '#20365c'
  ctx.fillRect(110, -238, 120, 140)
  ctx.strokeStyle = '#f3c54b'
  ctx.lineWidth = 3
  ctx.strokeRect(117, -231, 106, 126)
  ctx.save()
  ctx.translate(170, -176)
  emoji(ctx, '🏆', 62)
  ctx.restore()
  ctx.fillStyle = '#ffffff'
  ctx.font = 'bold 15px system-ui, sans-serif'
  ctx.textAlign = 'center'
  ctx.fillText('TEAMWORK', 170, -122)
}

function paintClock(ctx: Ctx) {
  const r = 100 * CLOCK.r
  const y = -100 * CLOCK.y
  disc(ctx, 3, y + 4, r + 2, 'rgba(80,60,30,0.3)')
  disc(ctx, 0, y, r, '#2f3640')
  disc(ctx, 0, y, r - 4, '#ffffff')
  ctx.fillStyle = '#2f3640'
  for (let i = 0; i < 12; i++) {
    const angle = (i * Math.PI) / 6
    // Angle 0 points up; every third mark, at 12, 3, 6 and 9, is bigger.
    disc(ctx, (r - 8) * Math.sin(angle), y - (r - 8) * Math.cos(angle), i % 3 ? 1 : 1.8)
  }
}

/** The long hand turns by one radian a second, the short one by a tenth of that. */
function drawHands(ctx: Ctx, wallZ: number, t: number) {
  // Lands on the painted dial, since both use the same height and the same pixels a metre. The
  // hands are measured in metres, the dial in centimetres.
  const { x, y, s } = project({ ...CLOCK, z: wallZ })
  ctx.lineCap = 'round'
  for (const [angle, length, width] of [
    [t, 0.15, 0.018],
    [0.1 * t, 0.1, 0.028],
  ]) {
    const tip = [x + length * s * Math.sin(angle), y - length * s * Math.cos(angle)]
    // A wall at 10 has 46 pixels a metre, which would make the long hand 0.84 wide; it stays at 1.
    line(ctx, '#222a33', Math.max(1, width * s), x, y, ...tip)
  }
  ctx.lineCap = 'butt'
}

function paintPlant(ctx: Ctx) {
  ctx.strokeStyle = '#3c8a4c'
  ctx.lineCap = 'round'
  for (let i = 0; i < 9; i++) {
    const lean = (i - 4) * 13
    ctx.lineWidth = 8 - Math.abs(i - 4)
    ctx.strokeStyle = i % 2 ? '#2f7a42' : '#4da35c'
    ctx.beginPath()
    ctx.moveTo(335, -45)
    // The outer leaves lean by 52 and end at -88.6, the middle one at -125, which spreads them
    // like a fan.
    ctx.quadraticCurveTo(335 + 0.3 * lean, -110, 335 + lean, -125 + 0.7 * Math.abs(lean))
    ctx.stroke()
  }
  // Comes after the leaves to hide their lower ends, at -45, behind the pot.
  polygon(ctx, '#c9683c', 310, -48, 360, -48, 353, 0, 317, 0)
  ctx.fillStyle = '#de8050'
  ctx.fillRect(306, -54, 58, 10)
}

function paintCabinet(ctx: Ctx) {
  ctx.fillStyle = '#8794a0'
  ctx.fillRect(-385, -92, 62, 92)
  for (let i = 0; i < 3; i++) {
    // Three drawers 29 apart and 26 high leave gaps of 3 and end 4 above the floor.
    fillBox(ctx, -381, -88 + 29 * i, 54, 26, 2, '#a5b1bb')
    ctx.fillStyle = '#5b6771'
    ctx.fillRect(-363, -79 + 29 * i, 18, 4)
  }
}
