import type { Helpers } from '../../contract'

export const helpers: Helpers = {
  rand: (a, b) => a + Math.random() * (b - a),
  randInt: (a, b) => Math.floor(a + Math.random() * (b - a + 1)),
  clamp: (v, a, b) => Math.max(a, Math.min(b, v)),
  dist: (x1, y1, x2, y2) => Math.hypot(x2 - x1, y2 - y1),
  shuffle(list) {
    for (let i = list.length - 1; i > 0; i--) {
      const j = Math.floor(Math.random() * (i + 1))
      const held = list[i]
      list[i] = list[j]
      list[j] = held
    }
    return list
  },
}
