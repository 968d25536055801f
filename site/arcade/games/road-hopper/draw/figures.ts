/** The cast, each figure painted once around its middle and copied from then on. */
import { type Ctx, disc, fillBox, line, mix, oval, polygon, stops, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { stamp } from '../../../kit/paint/stamp'

const INK = '#10301d'

/** The frog after a car has run it over. */
export function drawSplat(ctx: Ctx, x: number, y: number) {
  const paint = (own: Ctx) => {
    oval(own, 0, 0, 15, 9, '#23b561')
    for (let i = 0; i < 9; i++) {
      const angle = (i * TAU) / 9
      const far = 13 + 7 * hash(i)
      disc(own, far * Math.cos(angle), 0.7 * far * Math.sin(angle), 2 + 2.5 * hash(i + 20))
    }
    own.strokeStyle = own.fillStyle = INK
    own.lineWidth = 1.8
    own.beginPath()
    for (const side of [-5, 5]) {
      own.moveTo(side - 2.5, -4.5)
      own.lineTo(side + 2.5, 0.5)
      own.moveTo(side + 2.5, -4.5)
      own.lineTo(side - 2.5, 0.5)
    }
    own.stroke()
  }
  stamp(ctx, 'splat', 56, 44, paint, x, y)
}

// The road. Everything drives to the right; the caller mirrors it.

export function drawCar(ctx: Ctx, w: number, col: string) {
  stamp(ctx, `car ${w} ${col}`, w + 70, 40, own => (w > 100 ? paintTruck(own, w, col) : paintCar(own, w, col)))
}

function paintChassis(ctx: Ctx, w: number) {
  const front = w / 2
  ctx.fillStyle = stops(ctx.createLinearGradient(front, 0, front + 32, 0), {
    0: 'rgba(255,244,190,0.5)',
    1: 'rgba(255,244,190,0)',
  })
  for (const side of [-1, 1]) {
    polygon(ctx, front - 3, 7 * side, front + 32, 2 * side, front + 32, 16 * side)
  }
  fillBox(ctx, -front + 1, -11, w, 28, 7, 'rgba(0,0,0,0.35)')
  ctx.fillStyle = '#15171d'
  for (const x of [-front + 9, front - 20]) for (const y of [-16, 11]) ctx.fillRect(x, y, 11, 5)
}

function paintLamps(ctx: Ctx, w: number) {
  for (const side of [-1, 1]) {
    fillBox(ctx, w / 2 - 4, 9 * side - 2.5, 4, 5, 1.5, '#fff8d0')
    ctx.fillStyle = '#c81e2b'
    ctx.fillRect(-w / 2, 9 * side - 2.5, 2.5, 5)
  }
}

const lacquer = (ctx: Ctx, col: string) => upright(ctx, -14, 14, col, mix(col, '#000000', 0.45))

function paintCar(ctx: Ctx, w: number, col: string) {
  paintChassis(ctx, w)
  fillBox(ctx, -w / 2, -14, w, 28, 8, lacquer(ctx, col))
  fillBox(ctx, -w / 2 + 6, -12, w - 14, 2, 1, 'rgba(255,255,255,0.35)')
  // Glass all round, the roof on top of it.
  fillBox(ctx, -0.34 * w, -10.5, 0.62 * w, 21, 6, '#182a3d')
  polygon(ctx, 'rgba(160,215,255,0.5)', 0.2 * w, -8, 0.26 * w, -7, 0.26 * w, 2, 0.2 * w, 5)
  fillBox(ctx, -0.22 * w, -9, 0.38 * w, 18, 4, lacquer(ctx, col))
  fillBox(ctx, -0.19 * w, -7, 0.32 * w, 4, 2, 'rgba(255,255,255,0.22)')
  paintLamps(ctx, w)
}

function paintTruck(ctx: Ctx, w: number, col: string) {
  const cab = w / 2 - 34
  paintChassis(ctx, w)
  ctx.fillStyle = '#2a2d35'
  ctx.fillRect(-w / 2 + 4, -6, w - 12, 12)
  fillBox(ctx, -w / 2, -15, cab + w / 2 - 4, 30, 3, upright(ctx, -15, 15, '#f4f6fa', '#a4abb8'))
  ctx.fillStyle = 'rgba(40,50,70,0.16)'
  for (let x = -w / 2 + 11; x < cab - 8; x += 12) ctx.fillRect(x, -15, 1.5, 30)
  ctx.fillStyle = col
  ctx.fillRect(-w / 2, -3, cab + w / 2 - 4, 6)
  fillBox(ctx, cab, -14, 34, 28, 6, lacquer(ctx, col))
  fillBox(ctx, w / 2 - 15, -11, 9, 22, 3, '#182a3d')
  ctx.fillStyle = 'rgba(160,215,255,0.55)'
  ctx.fillRect(w / 2 - 13, -8, 3, 10)
  fillBox(ctx, cab + 4, -11, 13, 4, 2, 'rgba(255,255,255,0.25)')
  paintLamps(ctx, w)
}

// The river

/** Swims to the right; `stroke` is where its flippers are, from -1 to 1 in a few steps. */
export function drawTurtle(ctx: Ctx, stroke: number, red: boolean) {
  const pose = Math.round(2 * stroke)
  stamp(ctx, `turtle ${pose} ${red}`, 44, 44, own => paintTurtle(own, pose / 2, red))
}

function paintTurtle(ctx: Ctx, stroke: number, red: boolean) {
  ctx.fillStyle = red ? '#ff9c7a' : '#9bd66b'
  for (const side of [-1, 1]) {
    oval(ctx, 8 + 2 * stroke, 13 * side, 7, 3.4, ctx.fillStyle, side * (1 + 0.5 * stroke))
    oval(ctx, -10, 10.5 * side, 5, 2.8, ctx.fillStyle, -side * (0.8 - 0.4 * stroke))
  }
  oval(ctx, 16, 0, 5, 4.2)
  ctx.fillStyle = '#14241a'
  for (const side of [-1, 1]) disc(ctx, 18, 2.2 * side, 1)
  ctx.fillStyle = stops(ctx.createRadialGradient(-3, -4, 2, 0, 0, 15), {
    0: red ? '#ff8a6b' : '#6fce8a',
    1: red ? '#a31621' : '#17603c',
  })
  oval(ctx, 0, 0, 14, 12.5)
  ctx.strokeStyle = red ? 'rgba(90,0,10,0.6)' : 'rgba(6,50,28,0.6)'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  for (let i = 0; i < 6; i++) {
    const angle = (i * TAU) / 6
    ctx.moveTo(6 * Math.cos(angle), 5.5 * Math.sin(angle))
    ctx.lineTo(13 * Math.cos(angle), 11.5 * Math.sin(angle))
    ctx.moveTo(6 * Math.cos(angle), 5.5 * Math.sin(angle))
    ctx.lineTo(6 * Math.cos(angle + TAU / 6), 5.5 * Math.sin(angle + TAU / 6))
  }
  ctx.stroke()
}

// Guests

/** Its middle is at the point; the head leads. */
export function drawSnake(ctx: Ctx, x: number, y: number, dir: 1 | -1, t: number) {
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(dir, 1)
  ctx.lineCap = ctx.lineJoin = 'round'
  const body = (width: number, color: string, down = 0) => {
    ctx.strokeStyle = color
    ctx.lineWidth = width
    ctx.beginPath()
    for (let i = -30; i <= 20; i += 4) ctx.lineTo(i, 5 * Math.sin(0.19 * i - 9 * t) * (1 - (i + 30) / 90) + down)
    ctx.stroke()
  }
  body(10, 'rgba(0,0,0,0.25)', 4)
  body(10, '#5c2a86')
  ctx.setLineDash([3, 11])
  body(7, '#ffd84f')
  ctx.setLineDash([])
  const y0 = 2.2 * Math.sin(3.8 - 9 * t)
  if (Math.sin(7 * t) > 0.2) {
    ctx.strokeStyle = '#ff4d6d'
    ctx.lineWidth = 1.6
    ctx.beginPath()
    ctx.moveTo(28, y0)
    ctx.lineTo(35, y0)
    ctx.lineTo(38, y0 - 2.5)
    ctx.moveTo(35, y0)
    ctx.lineTo(38, y0 + 2.5)
    ctx.stroke()
  }
  oval(ctx, 23, y0, 8.5, 6.5, '#7c3fb0')
  for (const side of [-1, 1]) {
    disc(ctx, 25, y0 + 3.6 * side, 2.2, '#fff4a8')
    disc(ctx, 25.7, y0 + 3.6 * side, 1.1, '#1a0d26')
  }
  ctx.restore()
}

export function drawWatch(ctx: Ctx, x: number, y: number, t: number) {
  stamp(ctx, 'watch', 40, 44, paintWatch, x, y)
  line(ctx, '#e0304a', 2, x, y + 2, x + 7 * Math.sin(3 * t), y + 2 - 7 * Math.cos(3 * t))
}

function paintWatch(ctx: Ctx) {
  disc(ctx, 0, 2, 17, 'rgba(111,211,255,0.3)')
  ctx.fillStyle = '#d9a520'
  ctx.fillRect(-2, -14, 4, 6)
  fillBox(ctx, -5, -16, 10, 4, 2)
  disc(ctx, 0, 2, 12, upright(ctx, -10, 14, '#ffe48a', '#c98d12'))
  disc(ctx, 0, 2, 9, '#f4fbff')
  ctx.fillStyle = '#35506a'
  for (let i = 0; i < 12; i++) disc(ctx, 7.2 * Math.sin((i * TAU) / 12), 2 + 7.2 * Math.cos((i * TAU) / 12), 0.8)
}
