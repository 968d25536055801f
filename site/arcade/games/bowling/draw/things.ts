/** Pins and ball. */
import { type Ctx, disc, oval, stops, upright } from '../../../kit/basics/draw'
import { lerp } from '../../../kit/basics/ease'
import { hash } from '../../../kit/basics/random'
import { stamp } from '../../../kit/paint/stamp'
import { type Ball, BR, fullRack, HEAD, LANE, PIT, type Pin } from '../lane'
import { project, type Spot, size } from './camera'

/** Metres; on its stamp a pin is PIN_PX high. */
const PIN_HEIGHT = 0.38
const PIN_PX = 100
const BALL_PX = 46

/** Half the width of a pin at heights from 0 to 1. */
const PROFILE = [
  [0, 0.07],
  [0.12, 0.125],
  [0.3, 0.16],
  [0.45, 0.135],
  [0.6, 0.072],
  [0.7, 0.06],
  [0.8, 0.072],
  [0.9, 0.086],
  [0.97, 0.055],
  [1, 0],
]

function pinPath(ctx: Ctx) {
  ctx.beginPath()
  const side = [...PROFILE.map(([h, w]) => [w, h]), ...[...PROFILE].reverse().map(([h, w]) => [-w, h])]
  ctx.moveTo(PIN_PX * side[0][0], 0)
  for (let i = 1; i < side.length; i++) {
    const [x, h] = side[i]
    const [nx, nh] = side[Math.min(side.length - 1, i + 1)]
    // Rounds every corner but the foot's.
    ctx.quadraticCurveTo(PIN_PX * x, -PIN_PX * h, (PIN_PX * (x + nx)) / 2, (-PIN_PX * (h + nh)) / 2)
  }
  ctx.closePath()
}

/** Around the middle of its foot. */
function paintPin(ctx: Ctx) {
  const body = stops(ctx.createLinearGradient(-0.16 * PIN_PX, 0, 0.16 * PIN_PX, 0), {
    0: '#b9b4c6',
    0.35: '#ffffff',
    0.65: '#f4f0f2',
    1: '#9d96b0',
  })
  pinPath(ctx)
  ctx.fillStyle = body
  ctx.fill()
  ctx.save()
  ctx.clip()
  ctx.fillStyle = '#d81f36'
  for (const h of [0.62, 0.71]) ctx.fillRect(-20, -PIN_PX * (h + 0.045), 40, 0.045 * PIN_PX)
  ctx.fillStyle = 'rgba(60,50,90,0.35)'
  ctx.fillRect(-20, -4, 40, 5)
  ctx.restore()
  ctx.strokeStyle = 'rgba(50,40,80,0.5)'
  ctx.lineWidth = 1
  ctx.stroke()
}

const pinStamp = (ctx: Ctx) => stamp(ctx, 'bowling pin', 44, 2 * PIN_PX + 8, paintPin, 0, 0)

/** A neighbour's pins, in the dark. */
export function drawFarRack(ctx: Ctx, { x, y, f }: Spot) {
  const scale = size(f, PIN_HEIGHT) / PIN_PX
  ctx.save()
  ctx.globalAlpha = 0.4
  ctx.translate(x, y)
  ctx.scale(scale, scale)
  stamp(ctx, 'bowling rack', 320, 2 * PIN_PX + 40, own => {
    for (const { x, y } of fullRack().reverse()) {
      own.save()
      own.translate((x * PIN_PX) / PIN_HEIGHT, 14 * (HEAD + 0.4 - y))
      paintPin(own)
      own.restore()
    }
  })
  ctx.restore()
}

function shadow(ctx: Ctx, { x, y, f }: Spot, reach: number, alpha: number) {
  oval(ctx, x, y, size(f, reach), size(f, 0.3 * reach), `rgba(20,8,0,${alpha})`)
}

export function drawPin(ctx: Ctx, camZ: number, pin: Pin) {
  const tilt = (Math.PI / 2) * pin.toppled ** 2
  const dir = pin.dir + pin.turn
  // (x, y) is the foot of a standing pin, but the middle of one that lies.
  const lie = 0.5 * PIN_HEIGHT * Math.sin(tilt)
  const lift = 0.05 * Math.sin(tilt)
  const end = (way: number, h: number) =>
    project(camZ, pin.x + way * Math.cos(dir), pin.y + way * Math.sin(dir), lift + h)
  const foot = end(-lie, 0)
  const head = end(lie, PIN_HEIGHT * Math.cos(tilt))
  const scale = size(foot.f, PIN_HEIGHT) / PIN_PX
  const dx = head.x - foot.x
  const dy = head.y - foot.y
  const length = Math.hypot(dx, dy) || 1
  // Seen from the end a pin is still as long as it is wide.
  const stretch = Math.max(0.4 * scale, length / PIN_PX)

  const ground = project(camZ, pin.x, pin.y)
  shadow(ctx, ground, lerp(0.085, 0.15, pin.toppled), 0.4)
  if (!pin.down) {
    // The polished deck mirrors what stands on it.
    ctx.save()
    ctx.globalAlpha = 0.13
    ctx.translate(ground.x, ground.y)
    ctx.scale(scale, -0.8 * scale)
    pinStamp(ctx)
    ctx.restore()
  }
  ctx.save()
  ctx.translate(foot.x, foot.y)
  ctx.rotate(Math.atan2(dx, -dy))
  ctx.scale(scale, stretch)
  pinStamp(ctx)
  ctx.restore()
}

/** Specks on the ball, and its three holes: directions from its middle, in radians. */
const SPECKS = Array.from({ length: 26 }, (_, i) => ({
  lon: 2 * Math.PI * hash(i),
  lat: Math.asin(2 * hash(i + 50) - 1),
  r: 0.08 + 0.16 * hash(i + 90),
}))
const HOLES = [
  { lon: -0.17, lat: 1.02, r: 0.1 },
  { lon: 0.17, lat: 1.02, r: 0.1 },
  { lon: 0, lat: 0.62, r: 0.12 },
]

/** A round patch on a ball of radius 1 that has rolled forward by `roll`. */
function patch(ctx: Ctx, { lon, lat, r }: (typeof HOLES)[number], roll: number) {
  const x = Math.cos(lat) * Math.sin(lon)
  const up = Math.sin(lat)
  const out = Math.cos(lat) * Math.cos(lon)
  const y = up * Math.cos(roll) + out * Math.sin(roll)
  const z = out * Math.cos(roll) - up * Math.sin(roll)
  if (z < 0.05) return
  const turn = Math.atan2(-y, x)
  ctx.moveTo(x + r * z * Math.cos(turn), -y + r * z * Math.sin(turn))
  ctx.ellipse(x, -y, r * z, r, turn, 0, 2 * Math.PI)
}

function paintShade(ctx: Ctx) {
  const round = stops(ctx.createRadialGradient(-14, -18, 4, 0, 0, BALL_PX), {
    0: 'rgba(255,255,255,0.4)',
    0.35: 'rgba(255,255,255,0)',
    0.7: 'rgba(8,0,40,0.2)',
    1: 'rgba(8,0,40,0.75)',
  })
  disc(ctx, 0, 0, BALL_PX, round)
  oval(ctx, -11, -27, 15, 8, upright(ctx, -38, -14, 'rgba(255,255,255,0.75)', 'rgba(255,255,255,0)'), -0.4)
}

export function drawBall(ctx: Ctx, camZ: number, ball: Pick<Ball, 'x' | 'y' | 'roll' | 'spin' | 'gutter'>) {
  const sunk = ball.gutter ? 0.05 : 0
  const ground = project(camZ, ball.x, ball.y, -sunk)
  const at = project(camZ, ball.x, ball.y, BR - sunk)
  const r = size(at.f, BR)
  shadow(ctx, ground, 1.25 * BR, 0.45)
  ctx.save()
  ctx.translate(at.x, at.y)
  ctx.scale(r, r)
  disc(ctx, 0, 0, 1, '#3c2bb8')
  ctx.save()
  ctx.clip()
  ctx.rotate(0.5 * ball.spin)
  ctx.fillStyle = 'rgba(86,190,255,0.55)'
  ctx.beginPath()
  for (const speck of SPECKS) patch(ctx, speck, ball.roll)
  ctx.fill()
  ctx.fillStyle = '#0b0620'
  ctx.beginPath()
  for (const hole of HOLES) patch(ctx, hole, ball.roll)
  ctx.fill()
  ctx.restore()
  ctx.scale(1 / BALL_PX, 1 / BALL_PX)
  stamp(ctx, 'bowling shade', 2 * BALL_PX + 2, 2 * BALL_PX + 2, paintShade)
  ctx.restore()
}

/** Nothing is seen of what has dropped into the pit or a gutter's end. */
export const inSight = ({ x, y }: Pick<Pin, 'x' | 'y'>) => y < PIT + 0.2 && Math.abs(x) < LANE + 0.3
