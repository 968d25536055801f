/** Bin, ball, fan and the air between them. */
import { type Ctx, disc, fillBox, oval, polygon, ring, stops } from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import { type Ball, BR, type Game, RB, RIM, RT } from '../rules'
import { project } from './camera'

const RIBS = 9

/** A level circle around the bin's middle, as it looks on the screen. */
function flat({ bin }: Game, y: number, r: number) {
  const near = project({ x: bin.x, y, z: bin.z - r })
  const far = project({ x: bin.x, y, z: bin.z + r })
  const { x, s } = project({ x: bin.x, y, z: bin.z })
  return { x, y: (near.y + far.y) / 2, rx: r * s, ry: (near.y - far.y) / 2 }
}

export function drawBin(ctx: Ctx, game: Game, part: 'back' | 'front') {
  const rim = flat(game, RIM, RT)
  const base = flat(game, 0, RB)
  if (part === 'back') {
    oval(ctx, base.x + 0.3 * base.rx, base.y + 1, 1.5 * base.rx, 1.5 * base.ry, 'rgba(10,20,32,0.35)')
    const dark = stops(ctx.createLinearGradient(0, rim.y - rim.ry, 0, rim.y + rim.ry), { 0: '#59636e', 1: '#1b2129' })
    oval(ctx, rim.x, rim.y, rim.rx, rim.ry, dark)
    return
  }
  const metal = stops(ctx.createLinearGradient(rim.x - rim.rx, 0, rim.x + rim.rx, 0), {
    0: '#56616d',
    0.3: '#d5dde4',
    0.55: '#98a4b0',
    1: '#46505b',
  })
  ctx.fillStyle = metal
  ctx.beginPath()
  ctx.ellipse(rim.x, rim.y, rim.rx, rim.ry, 0, Math.PI, 0, true)
  ctx.ellipse(base.x, base.y, base.rx, base.ry, 0, 0, Math.PI)
  ctx.fill()
  ctx.strokeStyle = 'rgba(30,40,52,0.4)'
  ctx.lineWidth = Math.max(1, 0.05 * rim.rx)
  ctx.beginPath()
  for (let i = 1; i < RIBS; i++) {
    const cos = Math.cos((i * Math.PI) / RIBS)
    const sin = Math.sin((i * Math.PI) / RIBS)
    ctx.moveTo(rim.x + rim.rx * cos, rim.y + rim.ry * sin)
    ctx.lineTo(base.x + base.rx * cos, base.y + base.ry * sin)
  }
  ctx.stroke()
  ctx.strokeStyle = '#eef2f5'
  ctx.lineWidth = Math.max(1.5, 0.09 * rim.rx)
  ctx.beginPath()
  ctx.ellipse(rim.x, rim.y, rim.rx, rim.ry, 0, 0, 2 * Math.PI)
  ctx.stroke()
}

const CORNERS = 12

/** `lift`: pixels that a finger has already pulled the ball up. */
export function drawBall(ctx: Ctx, ball: Ball, lift = 0) {
  if (ball.state !== 'in') {
    const floor = project({ ...ball, y: 0 })
    ctx.fillStyle = `rgba(10,20,32,${Math.max(0.08, 0.4 - 0.14 * ball.y)})`
    oval(ctx, floor.x, floor.y, 1.2 * BR * floor.s, 0.4 * BR * floor.s)
  }
  const { x, y, s } = project(ball)
  const r = 1.15 * BR * s
  ctx.save()
  ctx.translate(x, y - lift)
  ctx.rotate(ball.rot)
  const corner = (i: number) => {
    const n = i % CORNERS
    const reach = r * (0.82 + 0.26 * hash(ball.seed + n))
    const angle = (2 * Math.PI * n) / CORNERS
    return [reach * Math.cos(angle), reach * Math.sin(angle)] as const
  }
  // Each fold catches the light in its own way.
  const knot = [0.25 * r * (hash(ball.seed + 30) - 0.5), 0.25 * r * (hash(ball.seed + 31) - 0.5)] as const
  for (let i = 0; i < CORNERS; i++) {
    const turned = (2 * Math.PI * (i + 0.5)) / CORNERS + ball.rot
    const light = 215 + 24 * Math.cos(turned + 2.2) + 16 * (hash(ball.seed + 60 + i) - 0.5)
    ctx.fillStyle = ctx.strokeStyle = `rgb(${light},${light},${light - 4})`
    ctx.lineWidth = 0.6
    polygon(ctx, ...knot, ...corner(i), ...corner(i + 1))
    ctx.stroke()
  }
  ctx.strokeStyle = 'rgba(90,95,110,0.5)'
  ctx.lineWidth = Math.max(0.5, 0.04 * r)
  ctx.beginPath()
  for (const i of [1, 4, 6, 9]) {
    ctx.moveTo(...knot)
    ctx.lineTo(...corner(i))
  }
  ctx.stroke()
  ctx.strokeStyle = 'rgba(70,120,210,0.4)'
  ctx.beginPath()
  for (const at of [-0.3, 0.25]) {
    ctx.moveTo(-0.6 * r, at * r)
    ctx.lineTo(0.6 * r, (at + 0.1) * r)
  }
  ctx.stroke()
  ctx.strokeStyle = 'rgba(70,75,90,0.55)'
  ctx.beginPath()
  for (let i = 0; i < CORNERS; i++) ctx.lineTo(...corner(i))
  ctx.closePath()
  ctx.stroke()
  ctx.restore()
}

/** On its table; `dir` is where it blows: −1 left, 1 right, 0 towards the player. */
export function drawFan(ctx: Ctx, x: number, y: number, dir: number, angle: number) {
  ctx.save()
  ctx.translate(x, y)
  oval(ctx, 0, 188, 82, 10, 'rgba(10,20,32,0.3)')
  ctx.fillStyle = '#6e4a2c'
  for (const leg of [-62, 54]) ctx.fillRect(leg, 92, 8, 96)
  fillBox(ctx, -78, 82, 156, 13, 4, '#a87343')
  ctx.fillStyle = 'rgba(255,230,190,0.4)'
  ctx.fillRect(-75, 83, 150, 3)
  fillBox(ctx, -25, 71, 50, 12, 6, '#37424e')
  ctx.fillRect(-5, 20, 10, 54)

  // The head: its motor shows behind a turned one.
  ctx.scale(dir || 1, 1)
  if (dir) fillBox(ctx, -30, -13, 32, 26, 10, '#37424e')
  ctx.scale(dir ? 0.5 : 1, 1)
  disc(ctx, 0, 0, 50, 'rgba(214,234,244,0.5)')
  ctx.save()
  ctx.rotate(angle * (dir || 1))
  ctx.fillStyle = '#4aa0c9'
  for (let i = 0; i < 3; i++) {
    ctx.rotate((2 * Math.PI) / 3)
    ctx.beginPath()
    ctx.moveTo(0, 0)
    ctx.bezierCurveTo(12, -16, 32, -44, 6, -44)
    ctx.bezierCurveTo(-14, -42, -12, -14, 0, 0)
    ctx.fill()
  }
  ctx.restore()
  ctx.strokeStyle = 'rgba(48,62,76,0.55)'
  ctx.lineWidth = 1.2
  ctx.beginPath()
  for (const r of [18, 34]) {
    ctx.moveTo(r, 0)
    ctx.arc(0, 0, r, 0, 2 * Math.PI)
  }
  for (let i = 0; i < 12; i++) {
    ctx.moveTo(9 * Math.cos((i * Math.PI) / 6), 9 * Math.sin((i * Math.PI) / 6))
    ctx.lineTo(50 * Math.cos((i * Math.PI) / 6), 50 * Math.sin((i * Math.PI) / 6))
  }
  ctx.stroke()
  ring(ctx, { x: 0, y: 0 }, 50, '#37424e', 4)
  disc(ctx, 0, 0, 9, '#37424e')
  ctx.restore()
}
