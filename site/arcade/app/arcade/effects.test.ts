import { expect, test } from 'vitest'
import { makeEffects } from './effects'

/** A canvas on which every letter is half as wide as it is high; gives the boxes of the texts that it shows. */
function paint(layer: ReturnType<typeof makeEffects>) {
  const boxes: { str: string; left: number; right: number; top: number; bottom: number }[] = []
  const sizeOf = (font: string) => Number(/([\d.]+)px/.exec(font)![1])
  const ctx = {
    font: '',
    measureText: (str: string) => ({ width: (str.length * sizeOf(ctx.font)) / 2 }),
    strokeText() {},
    fillText(str: string, x: number, y: number) {
      const h = sizeOf(ctx.font)
      const w = (str.length * h) / 2
      boxes.push({ str, left: x - w / 2, right: x + w / 2, top: y - h / 2, bottom: y + h / 2 })
    },
  }
  layer.draw(ctx as unknown as CanvasRenderingContext2D)
  return boxes
}

test.each([
  ['in the middle', 400, 300],
  ['in a corner', 790, 5],
])('texts that come one upon the other %s can all be read', (_, x, y) => {
  const layer = makeEffects(800)
  const words = ['+100', 'COMBO x3', 'PERFECT!']
  for (const str of words) {
    layer.fx.text(x, y, str, '#fff', 20)
    layer.advance(0.05)
    paint(layer)
  }
  for (let i = 0; i < 12; i++) layer.advance(1 / 60)
  const boxes = paint(layer)
  expect(boxes.map(({ str }) => str)).toEqual(words)
  for (const [i, a] of boxes.entries()) {
    expect(a.left, a.str).toBeGreaterThanOrEqual(0)
    expect(a.right, a.str).toBeLessThanOrEqual(800)
    expect(a.top, a.str).toBeGreaterThan(-2)
    for (const b of boxes.slice(0, i)) {
      const shared = Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top)
      expect(shared, `${a.str} over ${b.str}`).toBeLessThan(5)
    }
  }
})
