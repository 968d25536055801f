/** Shapes, colours and pictures. A filled shape sets the fill colour it is given; without one it takes the current. */
import type { DenseCanvas } from '../../contract'
import { lerp } from './ease'
import type { Point } from './geometry'
import { TAU } from './number'

export type Ctx = CanvasRenderingContext2D
export type Color = string | CanvasGradient | CanvasPattern

/** Begins a new path that holds one closed rounded rectangle; the caller fills, strokes or clips it. */
export function boxPath(ctx: Ctx, x: number, y: number, w: number, h: number, r: number) {
  ctx.beginPath()
  ctx.roundRect(x, y, w, h, Math.max(0, Math.min(r, w / 2, h / 2)))
}

function fill(ctx: Ctx, color: Color | undefined) {
  if (color !== undefined) ctx.fillStyle = color
  ctx.fill()
}

/** Fills a rounded rectangle. */
export function fillBox(ctx: Ctx, x: number, y: number, w: number, h: number, r: number, color?: Color) {
  boxPath(ctx, x, y, w, h, r)
  fill(ctx, color)
}

/** Fills a disc. */
export function disc(ctx: Ctx, x: number, y: number, r: number, color?: Color) {
  ctx.beginPath()
  ctx.arc(x, y, r, 0, TAU)
  fill(ctx, color)
}

/** Fills an ellipse, turned by an angle. */
export function oval(ctx: Ctx, x: number, y: number, rx: number, ry: number, color?: Color, turn = 0) {
  ctx.beginPath()
  ctx.ellipse(x, y, rx, ry, turn, 0, TAU)
  fill(ctx, color)
}

/** Draws a circle around the point. */
export function ring(ctx: Ctx, { x, y }: Point, r: number, color: string, width: number) {
  ctx.beginPath()
  ctx.arc(x, y, r, 0, TAU)
  stroke(ctx, color, width)
}

/** Strokes the path begun last. */
export function stroke(ctx: Ctx, color: string | CanvasGradient, width: number) {
  ctx.strokeStyle = color
  ctx.lineWidth = width
  ctx.stroke()
}

/** From now on everything throws a shadow or a glow: how far it spreads, how far it falls down and aside. */
export function setShadow(ctx: Ctx, color: string, blur: number, down = 0, aside = 0) {
  // No transform reaches shadows: they count in the canvas's own pixels.
  const { density = 1 }: DenseCanvas = ctx.canvas
  ctx.shadowColor = color
  ctx.shadowBlur = blur * density
  ctx.shadowOffsetY = down * density
  ctx.shadowOffsetX = aside * density
}

/** What `draw` paints throws a shadow: how far it spreads, how far it falls and how dark it is. */
export function shadowed(ctx: Ctx, blur: number, drop: number, alpha: number, draw: () => void) {
  ctx.save()
  setShadow(ctx, `rgba(0,0,0,${alpha})`, blur, drop)
  draw()
  ctx.restore()
}

/** Draws a line from point to point, given as x, y, x, y … */
export function line(ctx: Ctx, color: string | CanvasGradient, width: number, ...xy: number[]) {
  ctx.beginPath()
  for (let i = 0; i < xy.length; i += 2) ctx.lineTo(xy[i], xy[i + 1])
  stroke(ctx, color, width)
}

/** The same with round ends and bends: arms, legs and branches. */
export function roundLine(ctx: Ctx, color: string | CanvasGradient, width: number, ...xy: number[]) {
  ctx.lineCap = ctx.lineJoin = 'round'
  line(ctx, color, width, ...xy)
}

/** Fills the shape with these corners: a colour if need be, then x, y, x, y … */
export function polygon(ctx: Ctx, ...shape: number[] | [Color, ...number[]]) {
  const [first, ...rest] = shape
  const [color, xy] = typeof first === 'number' ? [undefined, shape as number[]] : [first, rest as number[]]
  ctx.beginPath()
  for (let i = 0; i < xy.length; i += 2) ctx.lineTo(xy[i], xy[i + 1])
  ctx.closePath()
  fill(ctx, color)
}

/** Lets `draw` see the point as (0, 0). */
export function at(ctx: Ctx, { x, y }: Point, draw: () => void) {
  ctx.save()
  ctx.translate(x, y)
  draw()
  ctx.restore()
}

/** From now on text is centred on its point, in this font. */
export function centreText(ctx: Ctx, font: string) {
  ctx.font = font
  ctx.textAlign = 'center'
  ctx.textBaseline = 'middle'
}

/** Begins a new path that holds one five-pointed star, a point up. */
export function starPath(ctx: Ctx, x: number, y: number, r: number) {
  ctx.beginPath()
  for (let i = 0; i < 10; i++) {
    const angle = (i * Math.PI) / 5 - Math.PI / 2
    const reach = i % 2 ? 0.45 * r : r
    ctx.lineTo(x + reach * Math.cos(angle), y + reach * Math.sin(angle))
  }
  ctx.closePath()
}

/** Of earned stars, drawn or written. */
export const STAR_GOLD = '#ffd84f'

/** A rating star: golden when it has been earned. */
export function star(ctx: Ctx, x: number, y: number, r: number, on: boolean) {
  starPath(ctx, x, y, r)
  ctx.fillStyle = on ? STAR_GOLD : 'rgba(255,255,255,0.1)'
  ctx.fill()
  ctx.strokeStyle = on ? '#a86d00' : 'rgba(255,255,255,0.25)'
  ctx.lineWidth = 1.5
  ctx.stroke()
}

/** A colour lightened (or, with a negative amount, darkened): "#6e4020" by 20 gives "rgb(130,84,52)". */
export function shade(hex: string, amount: number): string {
  const value = Number.parseInt(hex.slice(1), 16)
  const channel = (shift: number) => Math.max(0, Math.min(255, ((value >> shift) & 255) + amount))
  return `rgb(${channel(16)},${channel(8)},${channel(0)})`
}

/** The colour that lies `k` of the way between two that are given in six hex digits. */
export function mix(from: string, to: string, k: number): string {
  const part = (hex: string, i: number) => Number.parseInt(hex.slice(i, i + 2), 16)
  const channel = (i: number) => Math.round(lerp(part(from, i), part(to, i), k))
  return `rgb(${channel(1)},${channel(3)},${channel(5)})`
}

/** Gives a gradient its colours, each under its place from 0 to 1. */
export function stops(gradient: CanvasGradient, colors: Record<number, string>): CanvasGradient {
  for (const place in colors) gradient.addColorStop(Number(place), colors[place])
  return gradient
}

/** A gradient from the top down. */
export function upright(ctx: Ctx, top: number, bottom: number, from: string, to: string): CanvasGradient {
  return stops(ctx.createLinearGradient(0, top, 0, bottom), { 0: from, 1: to })
}

/** The size of the canvas in the pixels that one draws in. */
export function sizeOf({ canvas }: Ctx): { w: number; h: number } {
  const { width, height, density = 1 }: DenseCanvas = canvas
  return { w: width / density, h: height / density }
}

/** Covers the whole canvas with a gradient from the top down. */
export function wash(ctx: Ctx, from: string, to: string) {
  const { w, h } = sizeOf(ctx)
  ctx.fillStyle = upright(ctx, 0, h, from, to)
  ctx.fillRect(0, 0, w, h)
}

/** What is painted once and then copied with `paste`. It is as dense as the screen; `w` and `h` don't tell of it. */
export type Picture = { canvas: DenseCanvas; ctx: Ctx; w: number; h: number }

/** The density of pictures that turn or grow: they stay crisp on any screen. */
export const CRISP = 2

export function makeCanvas(w: number, h: number, paint?: (ctx: Ctx) => void, density = Arcade.density ?? 1): Picture {
  const canvas: DenseCanvas = document.createElement('canvas')
  Arcade.paintings?.note(canvas)
  canvas.density = density
  canvas.width = Math.ceil(w * density)
  canvas.height = Math.ceil(h * density)
  const ctx = canvas.getContext('2d')!
  ctx.scale(density, density)
  paint?.(ctx)
  return { canvas, ctx, w: canvas.width / density, h: canvas.height / density }
}

/** Fills with copies of the picture side by side. */
export function patternOf(ctx: Ctx, { canvas }: Picture): CanvasPattern {
  const pattern = ctx.createPattern(canvas, 'repeat')!
  const shrink = 1 / canvas.density!
  pattern.setTransform({ a: shrink, d: shrink })
  return pattern
}

/** Copies a picture to the point, stretched to another size if need be. */
export function paste(ctx: Ctx, { canvas, w, h }: Picture, x: number, y: number, width = w, height = h) {
  ctx.drawImage(canvas, x, y, width, height)
}

/** Copies the part of a picture that begins at (px, py), `w` by `h` in size, to the point. */
export function pastePart(
  ctx: Ctx,
  { canvas }: Pick<Picture, 'canvas'>,
  px: number,
  py: number,
  w: number,
  h: number,
  x: number,
  y: number,
  width = w,
  height = h,
) {
  const d = canvas.density!
  ctx.drawImage(canvas, px * d, py * d, w * d, h * d, x, y, width, height)
}

/** Stands in for an arcade that keeps no pictures. */
const own = new Map<unknown, unknown>()

/**
 * Gives what is kept under that name, painted when it is first asked for: a restart need not paint it anew. Pictures that
 * a module keeps in any other way are blank in the next round.
 */
export function kept<T>(name: unknown, paint: () => T): T {
  if (Arcade.paintings) return Arcade.paintings.keep(name, paint)
  if (!own.has(name)) own.set(name, paint())
  return own.get(name) as T
}

/** The same for a module's one picture, or set of pictures. */
export const once =
  <T>(paint: () => T) =>
  () =>
    kept(paint, paint)

/** The same for a picture of that size. */
export const painted = (w: number, h: number, paint: (ctx: Ctx) => void) => once(() => makeCanvas(w, h, paint))
