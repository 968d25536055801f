/*
 * Lays out the level boxes and paints the menu from them; the same boxes serve for finding a
 * clicked level, so picture and click can't drift apart.
 */
import type { Env } from '../../../contract'
import { fillBox, stroke } from '../../../kit/basics/draw'
import type { Rect } from '../../../kit/basics/geometry'
import { LEVELS } from '../rules'
import { lastPlanet } from '../system'

/** Boxes in a row. */
export const ROW = 4
/**
 * Index 5, which is level 6, falls in column 1 of row 1: x 270, y 300.
 */
export const BOXES: readonly Rect[] = Array.from({ length: LEVELS }, (_, i) => ({
  x: 130 + 140 * (i % ROW),
  y: 190 + 110 * Math.floor(i / ROW),
  w: 120,
  h: 90,
}))

export function drawMenu({ ctx, text, W, H }: Env, sel: number, open: number) {
  text('GRAVITY ORBIT', W / 2, 84, 48, '#c9d0ff')
  text('Choose a star system', W / 2, 136, 21, '#98a2e0')
  for (const [i, { x, y, w, h }] of BOXES.entries()) {
    const free = i < open
    fillBox(ctx, x, y, w, h, 14, free ? (i === sel ? '#4a58c4' : '#2a3076') : 'rgba(24,22,54,0.85)')
    // The selection may rest on a locked level, so the white frame doesn't depend on `free`.
    stroke(ctx, i === sel ? '#fff' : free ? '#5f6fe0' : '#35335e', i === sel ? 3 : 1.5)
    if (!free) {
      text('🔒', x + w / 2, y + h / 2, 26)
      continue
    }
    text(i + 1, x + w / 2, y + 37, 34)
    text(`${lastPlanet(i + 1) + 1} planets`, x + w / 2, y + 69, 15, '#cdd4ff')
  }
  text('Arrows + Space, or click a level', W / 2, H - 42, 18, '#98a2e0')
}
