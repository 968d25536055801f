/*
 * Paints the bodies of the world: rock, blocks, boulders and blobs. Boxes and boulders are painted
 * through `inFrame`, so their painters work around an origin in the middle of the body and needn't
 * know where it is or how it is turned. A blob sets up its own frame, because it squashes against
 * its lowest point and leans only a little. The painters of the materials rely on the path that
 * `drawBlock` has laid before it calls them.
 */
import { boxPath, type Ctx, disc, fillBox, line, oval, ring, stroke } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { SLING } from '../sim/aim'
import type { Body, Speck } from '../sim/body'
import { curve, drawText, flashOver, INK, ovals } from './tools'

/** A box's own rectangle in its own frame, smaller by `inset` on every side. */
function outlinePath(ctx: Ctx, { hw, hh }: Body, inset = 0) {
  // The corners shrink with thin pieces: with `hh` at 3 the radius is 3 and not 4.
  boxPath(ctx, inset - hw, inset - hh, 2 * (hw - inset), 2 * (hh - inset), Math.min(4, hw, hh))
}

function outline(ctx: Ctx, body: Body, inset: number, width: number, col: string) {
  outlinePath(ctx, body, inset)
  stroke(ctx, col, width)
}

function drawSpecks(ctx: Ctx, specks: Speck[], col: string, rx: number, ry = rx, spread = 1) {
  // `spread` moves the specks but leaves their size alone; below 1 it draws them in towards the
  // middle.
  ovals(ctx, specks, ({ x, y, size }) => [x * spread, y * spread, rx * size, ry * size], col)
}

/** Paints in the body's frame: its middle is the origin, turned as it is. */
function inFrame(ctx: Ctx, body: Body, paint: () => void) {
  ctx.save()
  // `c` and `s` serve as cosine and sine of the turn, so no angle has to be worked out here.
  ctx.transform(body.c, body.s, -body.s, body.c, body.x, body.y)
  paint()
  ctx.restore()
}

/** Static rock, with grass on top. */
export function drawStatic(ctx: Ctx, body: Body) {
  const { hw, hh } = body
  inFrame(ctx, body, () => {
    fillBox(ctx, -hw, -hh, 2 * hw, 2 * hh, 6, '#a08b74')
    stroke(ctx, '#6b5a49', 3)
    drawSpecks(ctx, body.specks, 'rgba(70,52,38,0.28)', 3, 1.6)
    // Only level rock gets grass. This leaves just the callback, so `inFrame` still restores the
    // context.
    if (Math.abs(body.a) >= 0.01) return
    fillBox(ctx, -hw - 2, -hh - 3, 2 * hw + 4, 11, 5, '#5cae3e')
    fillBox(ctx, -hw + 2, -hh - 3, 2 * hw - 4, 4, 2, '#8ad85a')
  })
}

export function drawBlock(ctx: Ctx, body: Body, time: number) {
  inFrame(ctx, body, () => {
    // Each material starts with a bare `fill()`, which needs this path to be the current one.
    outlinePath(ctx, body)
    if (body.mat === 'wood') drawWood(ctx, body)
    else if (body.mat === 'glass') drawGlass(ctx, body)
    else if (body.mat === 'stone') drawStone(ctx, body)
    else drawTnt(ctx, body, time)
    drawCracks(ctx, body)
    if (body.flash <= 0) return
    // The painters above have begun other paths since, so the full outline is laid again for the
    // flash.
    outlinePath(ctx, body)
    flashOver(ctx, body)
  })
}

function drawWood(ctx: Ctx, body: Body) {
  const { hw, hh } = body
  const w = 2 * hw
  const h = 2 * hh
  ctx.fillStyle = '#d39a57'
  ctx.fill()
  ctx.fillStyle = '#ecbf82'
  const lying = w >= h
  // The highlight takes a fifth of the thickness, up to 4: a plank 10 high gets a strip of 2.
  if (lying) ctx.fillRect(2 - hw, 2 - hh, w - 4, Math.min(4, 0.2 * h))
  else ctx.fillRect(2 - hw, 2 - hh, Math.min(4, 0.2 * w), h - 4)
  // The grain runs along the piece.
  ctx.strokeStyle = 'rgba(128,78,32,0.6)'
  ctx.lineWidth = 1.3
  ctx.beginPath()
  for (const share of [1 / 3, 2 / 3]) {
    // With `hw` 40 and `hh` 10 the grain runs from -36 to 36, at about -3.3 and 3.3 across.
    const end = Math.max(hw, hh) - 4
    const across = share * Math.min(w, h) - Math.min(hw, hh)
    if (lying) {
      ctx.moveTo(-end, across)
      ctx.bezierCurveTo(-end / 3, across - 2, end / 3, across + 2, end, across)
    } else {
      ctx.moveTo(across, -end)
      ctx.bezierCurveTo(across - 2, -end / 3, across + 2, end / 3, across, end)
    }
  }
  ctx.stroke()
  // A knot, only where the piece is more than 30 both ways.
  if (w > 30 && h > 30) oval(ctx, 0, 0, 0.18 * w, 0.12 * h, 'rgba(128,78,32,0.55)')
  outline(ctx, body, 1, 2, '#6e421c')
}

function drawGlass(ctx: Ctx, body: Body) {
  const { hw, hh } = body
  const glint = 0.6 * Math.min(2 * hw, 2 * hh)
  ctx.fillStyle = 'rgba(160,224,250,0.55)'
  ctx.fill()
  // The glint leans to the right: a pane 40 by 20 gets it from (-16, 6) to (-8, -6).
  line(ctx, 'rgba(255,255,255,0.9)', 2, 4 - hw, hh - 4, glint - hw, 4 - hh)
  outline(ctx, body, 1, 2, '#58b4dc')
  outline(ctx, body, 3.5, 1, 'rgba(255,255,255,0.6)')
}

function drawStone(ctx: Ctx, body: Body) {
  ctx.fillStyle = '#9aa1b0'
  ctx.fill()
  drawSpecks(ctx, body.specks, 'rgba(50,54,70,0.25)', 1)
  ctx.fillStyle = 'rgba(255,255,255,0.25)'
  ctx.fillRect(2 - body.hw, 2 - body.hh, 2 * body.hw - 4, 3)
  outline(ctx, body, 1, 2.5, '#565c6c')
}

function drawTnt(ctx: Ctx, body: Body, time: number) {
  const { hw, hh } = body
  ctx.fillStyle = '#e0503a'
  ctx.fill()
  outline(ctx, body, 2.5, 3, '#ffd34d')
  // This one comes second: it covers 0 to 1.5 from the edge, while the yellow one covers 1 to 4.
  outline(ctx, body, 0.75, 1.5, '#7c1d12')
  drawText(ctx, 'BOOM', 0, 1, 0.5 * Math.min(hw, hh), '#fff3d6', { outline: false })
  // The id shifts the rhythm, so that neighbours don't all blink at once.
  if (Math.sin(8 * time + body.id) > 0.6) disc(ctx, hw - 5, 5 - hh, 2.5, '#fffbd0')
}

/** One more line for every 22 % of its strength that a piece has lost. */
function drawCracks(ctx: Ctx, { hp, maxHp, cracks, mat }: Body) {
  const damage = 1 - hp / maxHp
  if (damage <= 0.12) return
  const glass = mat === 'glass'
  ctx.strokeStyle = glass ? 'rgba(255,255,255,0.95)' : 'rgba(52,30,16,0.7)'
  ctx.lineWidth = glass ? 1.4 : 1.6
  ctx.beginPath()
  // Half the strength lost gives ceil(2.25) = 3 lines. The slice starts at the front, so lines
  // already shown stay and others join them.
  for (const [start, ...rest] of cracks.slice(0, Math.min(4, Math.ceil(4.5 * damage)))) {
    ctx.moveTo(start.x, start.y)
    for (const { x, y } of rest) ctx.lineTo(x, y)
  }
  ctx.stroke()
}

export function drawBoulder(ctx: Ctx, body: Body) {
  const { x, y, r } = body
  inFrame(ctx, body, () => {
    disc(ctx, 0, 0, r, '#8f877b')
    drawSpecks(ctx, body.specks, 'rgba(48,40,32,0.25)', 1.4, 1.4, 0.8)
    line(ctx, 'rgba(48,40,32,0.65)', 2, -0.5 * r, -0.2 * r, 0, 0.1 * r, 0.3 * r, 0.5 * r)
  })
  // Painted outside the frame: the light stays at the upper left while the boulder rolls.
  disc(ctx, x - 0.35 * r, y - 0.35 * r, 0.35 * r, 'rgba(255,255,255,0.22)')
  ring(ctx, body, r, '#4f483f', 2.5)
  flashOver(ctx, body)
}

const GREEN = { edge: '#2f7a28', dark: '#4fa83a', light: '#83d84e', leaf: '#a5ec6e' }

export type BlobLook = Pick<Body, 'x' | 'y' | 'r' | 'a' | 'hp' | 'maxHp' | 'flash' | 'blob'>

/** `near`: a puff is coming. */
export function drawBlob(ctx: Ctx, b: BlobLook, near: boolean, time: number) {
  const { r } = b
  // Needs a body with `blob` set; `hurt` above zero scares it even with no puff near.
  const { tier, ph, scared: hurt } = b.blob!
  const scared = near || hurt > 0
  const t = time + ph
  const squash = scared ? 1 + 0.03 * Math.sin(14 * t) : 1 + 0.045 * Math.sin(2.2 * t)
  ctx.save()
  // It stands on its lowest point, whatever its shape.
  ctx.translate(b.x + (scared ? 0.8 * Math.sin(40 * t) : 0), b.y + r)
  // What it gains in height it loses in width: at 1.045 it is about 0.957 as wide, so its area
  // stays the same.
  ctx.scale(1 / squash, squash)
  ctx.translate(0, -r)
  // Only 15 % of the real turn shows, which keeps the face nearly upright even after a long roll.
  ctx.rotate(0.15 * b.a)
  ctx.lineCap = 'round'

  disc(ctx, 0, 0, r, GREEN.dark)
  disc(ctx, -0.08 * r, -0.08 * r, 0.9 * r, GREEN.light)
  oval(ctx, -0.4 * r, -0.5 * r, 0.22 * r, 0.14 * r, 'rgba(255,255,255,0.35)', -0.6)
  disc(ctx, 0.55 * r, 0.35 * r, 0.12 * r, GREEN.dark)
  disc(ctx, -0.6 * r, 0.4 * r, 0.09 * r, GREEN.dark)
  ring(ctx, { x: 0, y: 0 }, r, GREEN.edge, 2)

  if (tier === 1) {
    curve(ctx, [0, -r, 2, -1.3 * r, 0.1 * r, -1.4 * r], 2, GREEN.edge)
    oval(ctx, 0.3 * r, -1.42 * r, 0.22 * r, 0.1 * r, GREEN.leaf, -0.4 + 0.2 * Math.sin(2 * t))
  }
  drawBlobEyes(ctx, b, scared, t)
  drawBlobMouth(ctx, r, scared, t)
  if (tier >= 2) drawHelmet(ctx, r)
  if (tier === 3) {
    for (const side of [-1, 1]) oval(ctx, 0.2 * side * r, 0.18 * r, 0.22 * r, 0.07 * r, '#1f4f1c', -0.3 * side)
  }
  if (b.hp < b.maxHp) disc(ctx, -0.5 * r, 0.05 * r, 0.16 * r, 'rgba(128,60,160,0.35)')
  if (b.flash > 0) {
    ctx.beginPath()
    ctx.arc(0, 0, r, 0, TAU)
    flashOver(ctx, b)
  }
  ctx.restore()
}

/** They never take their eyes off the slingshot. */
function drawBlobEyes(ctx: Ctx, { x, y, r }: BlobLook, scared: boolean, t: number) {
  const e = (scared ? 0.3 : 0.24) * r
  const look = Math.atan2(SLING.y - y, SLING.x - x)
  const eyeY = -0.18 * r
  for (const eyeX of [-0.34 * r, 0.34 * r]) {
    // A blink lasts 0.13 out of every 4. `t` includes the blob's own `ph`, so those with different
    // values blink apart.
    if (!scared && t % 4 < 0.13) {
      line(ctx, INK, 2, eyeX - 0.18 * r, eyeY, eyeX + 0.18 * r, eyeY)
      continue
    }
    oval(ctx, eyeX, eyeY, e, scared ? 1.15 * e : e, '#fff')
    const pupil = (scared ? 0.3 : 0.48) * e
    disc(ctx, eyeX + 0.4 * e * Math.cos(look), eyeY + 0.3 * e * Math.sin(look), pupil, '#1c2a18')
    // Eyes wide open: the half-closed lid below is for calm blobs.
    if (scared) continue
    ctx.fillStyle = GREEN.light
    ctx.fillRect(eyeX - e, eyeY - e - 1, 2 * e, 0.75 * e)
    line(ctx, GREEN.edge, 1.5, eyeX - e, eyeY - 0.25 * e, eyeX + e, eyeY - 0.25 * e)
  }
}

function drawBlobMouth(ctx: Ctx, r: number, scared: boolean, t: number) {
  if (scared) {
    oval(ctx, 0, 0.38 * r, 0.13 * r, 0.17 * r, '#1f3d1a')
    // A drop of sweat slides down 6 pixels and starts again at the top.
    oval(ctx, 0.75 * r, -0.45 * r + ((30 * t) % 6), 0.1 * r, 0.16 * r, '#a8e4ff')
    return
  }
  curve(ctx, [-0.4 * r, 0.25 * r, 0, 0.58 * r, 0.42 * r, 0.2 * r], 2, '#1f3d1a')
  ctx.fillStyle = '#fff'
  ctx.fillRect(0.12 * r, 0.33 * r, 0.12 * r, 0.1 * r)
}

function drawHelmet(ctx: Ctx, r: number) {
  ctx.beginPath()
  // A little less than the upper half of a circle; `closePath` draws the straight rim.
  ctx.arc(0, -0.42 * r, 0.8 * r, 1.05 * Math.PI, 1.95 * Math.PI)
  ctx.closePath()
  ctx.fillStyle = '#8d95a6'
  ctx.fill()
  stroke(ctx, '#4c5262', 2)
  ctx.fillStyle = '#c9cfdb'
  ctx.fillRect(-0.8 * r, -0.58 * r, 1.6 * r, 0.13 * r)
}
