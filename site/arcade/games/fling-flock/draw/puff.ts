/*
 * Draws a puff in layers from back to front, around an origin at its middle. Nearly every measure
 * is a share of the radius `r`, so one `scale` fits the play field as well as the larger figure in
 * the menu. The type gives the colours and the headgear; the mood changes the eyes, brows and
 * mouth.
 */
import { type Ctx, disc, line, oval } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { PUFFS, type PuffType } from '../sim/puffs'
import { curve, INK, sized } from './tools'

export type Mood = 'idle' | 'aim' | 'fly' | 'hurt'

type Pose = {
  mood: Mood
  /** Where the pupils turn, in radians; 0 is to the right. */
  look?: number
  /** How far the puff itself is turned. */
  angle?: number
  scale?: number
  time: number
}

export function drawPuff(ctx: Ctx, x: number, y: number, type: PuffType, pose: Pose) {
  const { mood, look = 0, angle = 0, scale = 1, time } = pose
  const { col, dark, belly } = PUFFS[type]
  const r = PUFFS[type].r * scale
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(angle)
  ctx.lineCap = 'round'
  ctx.lineJoin = 'round'

  ctx.fillStyle = dark
  ctx.beginPath()
  for (let i = 0; i < 12; i++) {
    const fluffX = 0.9 * r * Math.cos((i * TAU) / 12)
    const fluffY = 0.9 * r * Math.sin((i * TAU) / 12)
    // Without this move, `arc` would join each tuft to the one before by a straight line, and the
    // fill would take in the area between.
    ctx.moveTo(fluffX + 0.26 * r, fluffY)
    ctx.arc(fluffX, fluffY, 0.26 * r, 0, TAU)
  }
  ctx.fill()
  // Comes before the body, which hides the roots of the feathers and horns.
  drawHead(ctx, type, r, time)
  disc(ctx, 0, 0, r, col)
  disc(ctx, -0.35 * r, -0.4 * r, 0.32 * r, 'rgba(255,255,255,0.3)')
  oval(ctx, 0, 0.52 * r, 0.58 * r, 0.38 * r, belly)
  for (const side of [-1, 1]) disc(ctx, 0.58 * side * r, 0.18 * r, 0.13 * r, 'rgba(255,120,150,0.45)')
  for (const side of [-1, 1]) drawEye(ctx, 0.32 * side * r, -0.1 * r, r, mood, look)

  // Brows: a scowl while it is held back.
  const frown = { aim: 0.18, fly: -0.05, idle: 0.08, hurt: 0.08 }[mood]
  for (const side of [-1, 1]) {
    // While aiming, the outer end is at -0.66 r and the inner one at about -0.31 r: lower in the
    // middle, hence the scowl.
    const inner = -(0.36 - 0.3 * frown) * r
    line(ctx, INK, Math.max(2, 0.15 * r), 0.62 * side * r, -(0.48 + frown) * r, 0.14 * side * r, inner)
  }
  drawMouth(ctx, r, mood)
  ctx.restore()
}

/** Feathers, crest, horns or fuse. */
function drawHead(ctx: Ctx, type: PuffType, r: number, time: number) {
  const { dark } = PUFFS[type]
  if (type === 'gold') sized(ctx, dark, r, -0.3, -0.8, 0.1, -1.55, 0.05, -1.05, 0.45, -1.3, 0.3, -0.75)
  else if (type === 'heavy') {
    for (const side of [-1, 1]) sized(ctx, dark, r, 0.35 * side, -0.8, 0.6 * side, -1.3, 0.7 * side, -0.7)
  } else if (type === 'boom') {
    curve(ctx, [0, -r, 0.4 * r, -1.4 * r, 0.15 * r, -1.65 * r], 2.5, '#8a5a30')
    // The spark changes colour with the sign of the sine, so it flickers.
    disc(ctx, 0.15 * r, -1.7 * r, 0.2 * r, Math.sin(30 * time) > 0 ? '#ffe04d' : '#ff8a2a')
  } else {
    for (const side of [-1, 0, 1]) oval(ctx, 0.22 * side * r, -1.02 * r, 0.13 * r, 0.34 * r, dark, 0.5 * side)
  }
}

function drawEye(ctx: Ctx, x: number, y: number, r: number, mood: Mood, look: number) {
  if (mood === 'hurt') {
    const d = 0.13 * r
    line(ctx, INK, Math.max(1.5, 0.1 * r), x - d, y - d, x + d, y + d)
    line(ctx, INK, Math.max(1.5, 0.1 * r), x - d, y + d, x + d, y - d)
    return
  }
  const e = (mood === 'fly' ? 0.3 : 0.26) * r
  // The context is already turned by `angle`, so `look` counts from the puff's own right, not the
  // screen's.
  const pupilX = x + 0.09 * r * Math.cos(look)
  const pupilY = y + 0.09 * r * Math.sin(look)
  disc(ctx, x, y, e, '#fff')
  disc(ctx, pupilX, pupilY, (mood === 'fly' ? 0.38 : 0.48) * e, '#20142c')
  disc(ctx, pupilX - 0.15 * e, pupilY - 0.18 * e, 0.14 * e, '#fff')
}

function drawMouth(ctx: Ctx, r: number, mood: Mood) {
  if (mood === 'fly') {
    oval(ctx, 0, 0.32 * r, 0.2 * r, 0.24 * r, '#4a1630')
    oval(ctx, 0, 0.42 * r, 0.12 * r, 0.08 * r, '#ff8fa8')
  } else if (mood === 'hurt') {
    // A zigzag of five points from -0.2 r to 0.2 r, at 0.35 r and 0.28 r by turns.
    const points = [0, 1, 2, 3, 4].flatMap(i => [(-0.2 + 0.1 * i) * r, (i % 2 ? 0.28 : 0.35) * r])
    line(ctx, INK, Math.max(1.5, 0.08 * r), ...points)
  } else {
    // The corners are at 0.3 r: a middle at 0.42 r makes a smile, one at 0.26 r a slight frown.
    curve(
      ctx,
      [-0.18 * r, 0.3 * r, 0, (mood === 'aim' ? 0.26 : 0.42) * r, 0.18 * r, 0.3 * r],
      Math.max(1.5, 0.1 * r),
      INK,
    )
  }
}
