/** Everyone and everything that moves, around the origin: the caller has moved the surface. */
import { type Ctx, disc, fillBox, line, oval, stops, stroke, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { UP } from '../../../kit/play/steer'
import { DIRS } from '../board'
import { type Blob, type Bomb, FLAME, type Flame, FUSE, type Player } from '../rules'
import { T } from './ground'

const INK = '#2a1a2e'

/** A small sapper in red: cap, goggles and a scarf that trails behind. */
export function drawPlayer(ctx: Ctx, { face, walked }: Player, walking: boolean, t: number) {
  // Follows the distance walked, not the clock, so the steps keep pace with the speed.
  const stride = walking ? Math.sin(7 * walked) : 0
  // The absolute value lifts the body twice in a full stride, once for each foot; standing still,
  // it only breathes.
  const bob = walking ? -1.6 * Math.abs(stride) : 0.6 * Math.sin(3 * t)
  const side = face.x
  // Shadow and feet are drawn before the bob is applied, so they stay on the ground while the body
  // rises.
  oval(ctx, 0, 15, 12, 4.5, 'rgba(10,12,30,0.35)')
  ctx.fillStyle = '#3c2b3f'
  for (const foot of [-1, 1]) {
    const swing = foot * stride
    // Seen from the side, the feet swing back and forth; from the front or back `side` is 0, and
    // they stay 5.5 out and only lift in turn.
    oval(ctx, (side ? 2 : 5.5) * foot + 4 * side * swing, 13 - 2.2 * Math.max(0, swing), 4.6, 3.4)
  }
  ctx.save()
  ctx.translate(0, bob - 1)
  ctx.scale(1.1, 1.1)
  // The scarf hangs at the back: under the body as a rule, but over it when the player faces up
  // and shows their back.
  if (face !== UP) drawScarf(ctx, side, t)
  stamp(ctx, 'sapper body', 40, 40, paintBody)
  ctx.fillStyle = '#f6c9a0'
  // Runs against the feet: a hand sinks while the foot on its side lifts.
  for (const hand of [-1, 1]) disc(ctx, 10 * hand - side, 6 + 2 * hand * stride, 2.8)
  stamp(ctx, 'sapper head', 40, 40, paintHead, 0, -8)
  if (face === UP) drawScarf(ctx, 0, t)
  else drawGoggles(ctx, side)
  ctx.restore()
}

function drawScarf(ctx: Ctx, side: number, t: number) {
  const wave = 2 * Math.sin(9 * t)
  ctx.strokeStyle = '#ffd84f'
  ctx.lineWidth = 4
  ctx.lineCap = 'round'
  ctx.beginPath()
  ctx.moveTo(-6 * side, 0)
  // Trails away from the walking direction; with `side` 0 it hangs down to (6, 8 + wave) instead.
  // The bend and the tip move by opposite signs of `wave`, which makes it flutter.
  ctx.quadraticCurveTo(-12 * side + 2, 1 - wave, -17 * side + (side ? 0 : 6), 3 + wave + (side ? 0 : 5))
  ctx.stroke()
}

function paintBody(ctx: Ctx) {
  fillBox(ctx, -9, -1, 18, 13.5, 6, upright(ctx, 0, 12, '#ff6a48', '#c5321f'))
  stroke(ctx, INK, 1.2)
  ctx.fillStyle = INK
  ctx.fillRect(-8.6, 6, 17.2, 2.6)
  ctx.fillStyle = '#ffd84f'
  ctx.fillRect(-2, 5.6, 4, 3.4)
}

function paintHead(ctx: Ctx) {
  disc(ctx, 0, 0, 10.6, upright(ctx, -10, 10, '#ffe0bd', '#f0b98a'))
  stroke(ctx, INK, 1.2)
  ctx.fillStyle = upright(ctx, -12, 0, '#ff7a55', '#d13d26')
  ctx.beginPath()
  // A little more than the upper half circle; the curve after it leads back to the left as the
  // brim.
  ctx.arc(0, -0.5, 11.4, Math.PI * 0.98, TAU * 1.01)
  ctx.quadraticCurveTo(0, -5, -11.4, 0)
  ctx.fill()
  ctx.stroke()
  oval(ctx, -4, -8, 3.4, 1.8, 'rgba(255,255,255,0.45)')
  disc(ctx, 0, -12, 2.4, '#ffd84f')
}

function drawGoggles(ctx: Ctx, side: number) {
  fillBox(ctx, -9 + 3 * side, -12, 18, 7.5, 3.7, INK)
  for (const eye of [-1, 1]) {
    const x = 4 * eye + 3.4 * side
    disc(ctx, x, -8.2, 2.9, '#bdf3ff')
    disc(ctx, x + 0.9 * side, -7.8, 1.5, INK)
  }
  ctx.fillStyle = 'rgba(220,80,70,0.5)'
  for (const cheek of [-1, 1]) disc(ctx, 6.5 * cheek + 2 * side, -2.6, 1.7)
}

/** A jelly that squashes and stretches as it hops along, and looks where it goes. */
export function drawBlob(ctx: Ctx, { d, chaser, phase }: Blob, t: number) {
  // `phase` keeps blobs from hopping in step.
  const beat = Math.sin((chaser ? 11 : 8) * t + phase)
  oval(ctx, 0, 14, 13 - beat, 4.5, 'rgba(10,12,30,0.32)')
  ctx.save()
  // Scaling around y = 14 keeps the base on the floor. Width and height change in opposite ways:
  // at a beat of 1 the jelly is 0.93 wide and 1.09 high.
  ctx.translate(0, 14)
  ctx.scale(1 - 0.07 * beat, 1 + 0.09 * beat)
  ctx.translate(0, -14)
  // The stamped picture depends on `chaser` alone; the eyes follow `d` and so are drawn afresh on
  // top.
  stamp(ctx, chaser ? 'chaser' : 'blob', 40, 40, own => paintJelly(own, chaser))
  for (const eye of [-1, 1]) {
    const x = 5.2 * eye + 3 * d.x
    const y = 2 + 2.4 * d.y
    oval(ctx, x, y, 4.1, 4.8, '#fff')
    disc(ctx, x + 1.6 * d.x, y + 1.9 * d.y, 2.2, INK)
    if (!chaser) continue
    // The inner end lies lower than the outer one, which gives chasers a frown.
    line(ctx, '#7d1648', 2.4, x - 4.5 * eye, y - 3, x + 4 * eye, y - 6.5)
  }
  ctx.restore()
}

function paintJelly(ctx: Ctx, chaser: boolean) {
  const skin = stops(ctx.createRadialGradient(-4, -6, 2, 0, 2, 18), {
    0: chaser ? '#ffc0e0' : '#d7ff9d',
    0.5: chaser ? '#ff6db0' : '#7fdc4e',
    1: chaser ? '#c42a78' : '#2f9a3a',
  })
  ctx.fillStyle = skin
  ctx.strokeStyle = chaser ? '#7d1648' : '#17602a'
  ctx.lineWidth = 1.6
  // The feelers start at y = −9, inside the body, and are stroked first so that the body covers
  // their roots.
  ctx.beginPath()
  for (const side of [-1, 1]) {
    ctx.moveTo(4 * side, -9)
    ctx.quadraticCurveTo(5 * side, -15, 9 * side, -15.5)
  }
  ctx.stroke()
  ctx.beginPath()
  ctx.moveTo(0, 15)
  ctx.bezierCurveTo(-22, 16, -17, -11, 0, -11)
  ctx.bezierCurveTo(17, -11, 22, 16, 0, 15)
  ctx.fill()
  ctx.stroke()
  ctx.fillStyle = skin
  for (const side of [-1, 1]) {
    disc(ctx, 9.5 * side, -15.5, 2.4)
    ctx.stroke()
  }
  ctx.fillStyle = 'rgba(255,255,255,0.65)'
  // The rotation is not undone here, so the highlight has to come last.
  ctx.rotate(-0.5)
  oval(ctx, -4, -8.5, 3.6, 1.7)
}

/** Swells and shrinks, faster as its time runs out; at last it flashes red. */
export function drawBomb(ctx: Ctx, { t }: Bomb) {
  // `t` is the time left, in which the bomb pulses faster below 0.8.
  const pulse = Math.sin((t < 0.8 ? 22 : 8) * t)
  const used = 1 - Math.max(0, t) / FUSE
  oval(ctx, 1, 14, 13, 4.5, 'rgba(10,12,30,0.4)')
  ctx.save()
  const size = 1 + 0.08 * pulse + 0.08 * used
  ctx.scale(size, size)
  // Switches twelve times a second during the last half: 0.4 gives floor(4.8) = 4 and red, 0.49
  // gives 5 and dark.
  const red = t < 0.5 && Math.floor(12 * t) % 2 === 0
  stamp(ctx, red ? 'hot bomb' : 'bomb', 40, 40, own => paintBomb(own, red))
  // The fuse burns down from its end to the bomb.
  const length = 1 - 0.8 * used
  // Slides from (13, −14) on a fresh bomb to about (5.8, −12.2) when the time is up; `length`
  // stops at 0.2, so a stub remains for the spark.
  const end = { x: 4 + 9 * length, y: -11 - 7 * length + 4 * length * length }
  ctx.strokeStyle = '#e9d3a0'
  ctx.lineWidth = 2.2
  ctx.lineCap = 'round'
  ctx.beginPath()
  ctx.moveTo(4, -10)
  ctx.quadraticCurveTo(4 + 4 * length, -11 - 6 * length, end.x, end.y)
  ctx.stroke()
  glow(ctx, end.x, end.y, 9 + 2 * Math.sin(60 * t), '#ffb13d')
  disc(ctx, end.x, end.y, 2 + 0.7 * Math.sin(47 * t), '#fff6c8')
  ctx.restore()
}

function paintBomb(ctx: Ctx, red: boolean) {
  const shell = stops(ctx.createRadialGradient(-5, -4, 1, 0, 2, 15), {
    0: red ? '#ffd0b8' : '#8d93b5',
    0.35: red ? '#ff5a3a' : '#3b3f5c',
    1: red ? '#a3141a' : '#14162a',
  })
  ctx.fillStyle = red ? '#a3141a' : '#2b2e48'
  ctx.save()
  ctx.rotate(0.4)
  fillBox(ctx, -4.5, -14.5, 9, 6, 2)
  ctx.restore()
  disc(ctx, 0, 2, 13, shell)
  stroke(ctx, red ? '#ffb199' : '#0b0d1c', 1.2)
  ctx.fillStyle = 'rgba(255,255,255,0.75)'
  ctx.rotate(-0.6)
  oval(ctx, -2, -6.5, 3.6, 1.9)
}

/** Colour and share of the width, from the outside in. */
const FIRE = [
  ['#f2401b', 1],
  ['#ff9420', 0.76],
  ['#ffdd55', 0.5],
  ['#fffbe2', 0.24],
] as const

/** One bar for each arm and a disc at the bomb's cell; they thin out and fade with age. */
export function drawFlame(ctx: Ctx, { t, arms }: Flame) {
  const left = Math.max(0, t) / FLAME
  // The root keeps the flame broad for long: 0.92 of a cell at first, still 0.61 with a quarter of
  // the time left, 0.3 at the end.
  const width = T * (0.3 + 0.62 * Math.sqrt(left))
  // Fading sets in only when less than about 0.38 of the time is left.
  ctx.globalAlpha = Math.min(1, 2.6 * left)
  glow(ctx, 0, 0, 62 * left + 10, '#ff9a3c')
  for (const [color, share] of FIRE) {
    const w = width * share
    ctx.fillStyle = color
    ctx.beginPath()
    DIRS.forEach((dir, i) => {
      // `arms[i]` belongs to `DIRS[i]`, and 0 means no arm that way. Inner colours end earlier by
      // the same margin that they are narrower on each side, so the rim is even all round. A reach
      // of 2 ends 2.48 cells from the middle, just inside the second cell's far edge.
      if (arms[i]) armPath(ctx, dir.x, dir.y, T * (arms[i] + 0.48) - (width - w) / 2, w / 2, 40 * t + i)
    })
    ctx.moveTo(0.62 * w, 0)
    // The same way round as the arms, or it would cut holes into them.
    ctx.arc(0, 0, 0.62 * w, 0, TAU, true)
    ctx.fill()
  }
  // There is no save and restore around this, so what is drawn next would otherwise be faded too.
  ctx.globalAlpha = 1
}

/** From the middle out along one edge, round the tip and back along the other; the edges lick. */
function armPath(ctx: Ctx, dx: number, dy: number, length: number, half: number, beat: number) {
  // Leaves room for the round tip, which reaches `half` further.
  const body = length - half
  // `s` runs along the arm and `h` across it: (−dy, dx) is the direction turned by a quarter, so
  // one outline serves all four arms.
  const point = (s: number, h: number) => ctx.lineTo(dx * s - dy * h, dy * s + dx * h)
  const lick = (s: number) => half * (0.92 + 0.13 * Math.sin(0.31 * s + beat))
  ctx.moveTo(0, 0)
  for (let s = 0; s < body; s += 10) point(s, lick(s))
  for (let a = 0; a <= 6; a++)
    point(body + half * Math.sin((a * Math.PI) / 6), half * 0.92 * Math.cos((a * Math.PI) / 6))
  // Returns over the same multiples of 10, from 30 if `body` is 37. The shift by 9 keeps the two
  // edges from mirroring each other.
  for (let s = body - (body % 10); s >= 0; s -= 10) point(s, -lick(s + 9))
  ctx.closePath()
}

export function paintTile(ctx: Ctx) {
  fillBox(ctx, -15, -13, 32, 32, 7, 'rgba(10,12,30,0.35)')
  fillBox(ctx, -16, -16, 32, 32, 7, '#ffd84f')
  fillBox(ctx, -13, -13, 26, 26, 5, upright(ctx, -13, 13, '#4a5fa8', '#273468'))
}

/** The way down: shut and grey until the last blob is gone, then green and pulsing. */
export function drawExit(ctx: Ctx, open: boolean, t: number) {
  if (open) glow(ctx, 0, 0, 34 + 6 * Math.sin(5 * t), '#5dff8a')
  stamp(ctx, open ? 'exit' : 'shut exit', 40, 40, own => {
    fillBox(own, -18, -18, 36, 36, 8, open ? '#d2ffd9' : '#aab0bd')
    own.fillStyle = open ? upright(own, -14, 14, '#0d5c34', '#24b85c') : upright(own, -14, 14, '#4b505e', '#6b7180')
    fillBox(own, -14.5, -14.5, 29, 29, 5)
    own.fillStyle = open ? '#2d8f52' : '#5b606d'
    for (const x of [-16.2, 16.2]) for (const y of [-12, 12]) disc(own, x, y, 1.2)
  })
  if (!open) return
  // Pulses between clear and half opaque on the same sine as the glow, so both are brightest
  // together.
  fillBox(ctx, -14.5, -14.5, 29, 29, 5, `rgba(160,255,180,${0.25 + 0.25 * Math.sin(5 * t)})`)
}
