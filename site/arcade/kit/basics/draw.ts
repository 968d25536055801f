/** Begins a new path that holds one closed rounded rectangle; the caller fills, strokes or clips it. */
export function rr(ctx: CanvasRenderingContext2D, x: number, y: number, w: number, h: number, r: number) {
  ctx.beginPath()
  ctx.roundRect(x, y, w, h, Math.max(0, Math.min(r, w / 2, h / 2)))
}

/** A colour lightened (or, with a negative amount, darkened): "#6e4020" by 20 gives "rgb(130,84,52)". */
export function shade(hex: string, amount: number): string {
  const value = Number.parseInt(hex.slice(1), 16)
  const channel = (shift: number) => Math.max(0, Math.min(255, ((value >> shift) & 255) + amount))
  return `rgb(${channel(16)},${channel(8)},${channel(0)})`
}

/** An offscreen surface for what is painted once and copied every frame. */
export function makeCanvas(w: number, h: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.width = Math.ceil(w)
  canvas.height = Math.ceil(h)
  return canvas
}
