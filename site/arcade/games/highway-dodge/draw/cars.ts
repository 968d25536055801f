/** Cars seen from above, their noses up; each kind is painted once around its middle. */
import { type Ctx, disc, fillBox, oval, polygon, shade, stops, upright } from '../../../kit/basics/draw'
import { stamp } from '../../../kit/paint/stamp'

const GLASS = '#14202e'

/** Light in the middle, dark at the edges. */
function lacquer(ctx: Ctx, w: number, col: string): CanvasGradient {
  return stops(ctx.createLinearGradient(-w / 2, 0, w / 2, 0), {
    0: shade(col, -40),
    0.45: shade(col, 30),
    1: shade(col, -50),
  })
}

export function drawCar(ctx: Ctx, col: string, truck: boolean) {
  if (truck) stamp(ctx, `truck ${col}`, 70, 136, own => paintTruck(own, col))
  else stamp(ctx, `car ${col}`, 62, 86, own => paintCar(own, col))
}

function paintShadow(ctx: Ctx, w: number, h: number) {
  fillBox(ctx, -w / 2 + 4, -h / 2 + 5, w, h, 12, 'rgba(0,0,0,0.32)')
  ctx.fillStyle = '#111319'
  for (const side of [-1, 1]) for (const y of [-0.32 * h, 0.2 * h]) ctx.fillRect(side * (w / 2 - 2) - 3, y, 6, 0.15 * h)
}

function paintLamps(ctx: Ctx, w: number, h: number) {
  for (const side of [-1, 1]) {
    const x = side * (w / 2 - 9)
    fillBox(ctx, x - 5, -h / 2 + 1.5, 10, 5, 2.5, '#fff8d6')
    fillBox(ctx, x - 5.5, h / 2 - 5, 11, 3.5, 1.5, '#ff2b3a')
  }
}

function paintCabin(ctx: Ctx, w: number, col: string) {
  ctx.fillStyle = GLASS
  ctx.beginPath()
  ctx.moveTo(-0.36 * w, -14)
  ctx.quadraticCurveTo(0, -23, 0.36 * w, -14)
  ctx.lineTo(0.3 * w, -3)
  ctx.lineTo(-0.3 * w, -3)
  ctx.fill()
  polygon(ctx, -0.29 * w, 18, 0.29 * w, 18, 0.34 * w, 26, -0.34 * w, 26)
  for (const side of [-1, 1]) {
    polygon(ctx, 0.39 * w * side, -10, 0.33 * w * side, -2, 0.33 * w * side, 16, 0.39 * w * side, 21)
  }
  fillBox(ctx, -0.31 * w, -4, 0.62 * w, 23, 5, lacquer(ctx, 0.7 * w, col))
  polygon(ctx, 'rgba(190,225,255,0.35)', -0.3 * w, -14, -0.08 * w, -17, -0.14 * w, -5, -0.26 * w, -5)
}

function paintCar(ctx: Ctx, col: string) {
  paintShadow(ctx, 46, 70)
  fillBox(ctx, -23, -35, 46, 70, 12, lacquer(ctx, 46, col))
  ctx.strokeStyle = 'rgba(0,0,0,0.22)'
  ctx.lineWidth = 1.2
  ctx.beginPath()
  for (const side of [-1, 1]) {
    ctx.moveTo(11 * side, -31)
    ctx.lineTo(14 * side, -17)
  }
  ctx.stroke()
  for (const side of [-1, 1]) fillBox(ctx, 24 * side - 3, -14, 6, 5, 2, shade(col, -30))
  paintCabin(ctx, 46, col)
  paintLamps(ctx, 46, 70)
}

function paintTruck(ctx: Ctx, col: string) {
  paintShadow(ctx, 54, 120)
  fillBox(ctx, -25, -60, 50, 36, 9, lacquer(ctx, 50, col))
  fillBox(ctx, -20, -52, 40, 11, 4, GLASS)
  ctx.fillStyle = 'rgba(190,225,255,0.35)'
  ctx.fillRect(-15, -50, 12, 6)
  ctx.fillStyle = '#23262e'
  ctx.fillRect(-14, -25, 28, 8)
  // The bed: a tarpaulin over its hoops.
  ctx.fillStyle = stops(ctx.createLinearGradient(-27, 0, 27, 0), { 0: '#8b93a1', 0.45: '#eef1f6', 1: '#7b8391' })
  fillBox(ctx, -27, -20, 54, 80, 4)
  ctx.fillStyle = 'rgba(30,40,60,0.18)'
  for (let y = -8; y < 56; y += 13) ctx.fillRect(-27, y, 54, 2)
  ctx.fillStyle = col
  ctx.fillRect(-27, -20, 54, 4)
  paintLamps(ctx, 54, 120)
}

/** The player's: a low racer with a white stripe and a wing. */
export function drawRacer(ctx: Ctx) {
  stamp(ctx, 'racer', 66, 92, paintRacer)
}

function paintRacer(ctx: Ctx) {
  const col = '#ffa502'
  paintShadow(ctx, 44, 74)
  ctx.fillStyle = lacquer(ctx, 44, col)
  ctx.beginPath()
  ctx.moveTo(-13, -35)
  ctx.quadraticCurveTo(0, -40, 13, -35)
  ctx.quadraticCurveTo(21, -30, 20, -14)
  ctx.quadraticCurveTo(18, -2, 22, 12)
  ctx.lineTo(21, 32)
  ctx.quadraticCurveTo(0, 39, -21, 32)
  ctx.lineTo(-22, 12)
  ctx.quadraticCurveTo(-18, -2, -20, -14)
  ctx.quadraticCurveTo(-21, -30, -13, -35)
  ctx.fill()
  paintCabin(ctx, 40, col)
  ctx.fillStyle = '#fff'
  for (const [y, h] of [
    [-37, 18],
    [-4, 23],
    [26, 9],
  ])
    ctx.fillRect(-3.5, y, 7, h)
  fillBox(ctx, -23, 29, 46, 6, 2, '#1d1f27')
  for (const side of [-1, 1]) {
    oval(ctx, 13 * side, -31, 4.5, 2.6, '#fff8d6', 0.5 * side)
    ctx.fillStyle = '#ff2b3a'
    ctx.fillRect(side * 15 - 5, 35, 10, 2.5)
  }
}

/** Two cones of light ahead of a car whose nose is at `y`. */
export function drawBeams(ctx: Ctx, w: number, y: number) {
  stamp(ctx, 'beams', 110, 130, paintBeams, 0, y - 58)
  // The glare of the lamps themselves.
  ctx.fillStyle = 'rgba(255,248,214,0.8)'
  for (const side of [-1, 1]) disc(ctx, side * (w / 2 - 9), y + 4, 4)
}

function paintBeams(ctx: Ctx) {
  ctx.fillStyle = upright(ctx, 62, -62, 'rgba(255,244,190,0.55)', 'rgba(255,244,190,0)')
  for (const side of [-1, 1]) {
    polygon(ctx, 10 * side, 62, 18 * side, 62, 46 * side, -62, -2 * side, -62)
  }
}
