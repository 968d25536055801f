/** What race games with one die share: their pawns, the tray with the die, and the Roll button. */
import { type Ctx, disc, fillBox, oval, stops, stroke } from '../basics/draw'
import type { Rect } from '../basics/geometry'
import { TAU } from '../basics/number'
import { stamp } from '../paint/stamp'
import { GOLD } from './colors'
import { drawDie } from './die'
import type { Ui } from './panel'

/** Main, light and dark. */
export type Colours = readonly [main: string, light: string, dark: string]

/** `lift` is the pawn's height above the board, in pixels. */
export function drawPawnShadow(ctx: Ctx, x: number, y: number, r: number, lift = 0) {
  oval(ctx, x + 2, y + 8, r * (1 - 0.006 * lift), 0.45 * r, `rgba(0,0,0,${0.35 - 0.004 * lift})`)
}

export function drawPawn(ctx: Ctx, x: number, y: number, r: number, colours: Colours) {
  stamp(ctx, `pawn ${colours[0]} ${r}`, 3 * r, 4 * r, c => paintPawn(c, r, colours), x, y)
}

/** A ring round a pawn, dark-edged to show on pale squares too. */
export function drawHalo(ctx: Ctx, x: number, y: number, r: number, color: string) {
  ctx.beginPath()
  ctx.arc(x, y, r, 0, TAU)
  stroke(ctx, 'rgba(70,40,0,0.45)', 5.5)
  stroke(ctx, color, 3)
}

function paintPawn(ctx: Ctx, r: number, [main, light, dark]: Colours) {
  oval(ctx, 0, 4, r, 0.45 * r, stops(ctx.createLinearGradient(-r, 0, r, 0), { 0: dark, 0.45: main, 1: dark }))
  ctx.beginPath()
  ctx.moveTo(-0.7 * r, 4)
  ctx.lineTo(-0.34 * r, -0.5 * r)
  ctx.lineTo(0.34 * r, -0.5 * r)
  ctx.lineTo(0.7 * r, 4)
  ctx.fill()
  ctx.fillStyle = stops(ctx.createRadialGradient(-0.2 * r, -0.9 * r, 0.05 * r, 0, -0.7 * r, 0.55 * r), {
    0: light,
    1: main,
  })
  disc(ctx, 0, -0.7 * r, 0.55 * r)
  stroke(ctx, dark, 1)
}

/** A tray of 100 by 100 with the die in it. `tumble`: seconds until the die lies still; 0 when it does. */
export function drawTray(ctx: Ctx, { x, y, w, h }: Rect, v: number, col: string, tumble: number, clock: number) {
  fillBox(ctx, x, y, w, h, 18, 'rgba(0,0,0,0.3)')
  stroke(ctx, 'rgba(255,255,255,0.12)', 1.5)
  const face = tumble ? 1 + (Math.floor(17 * clock) % 6) : v
  const bounce = 8 * Math.abs(Math.sin(18 * tumble))
  drawDie(ctx, x + 20, y + 20 - bounce, 60, face, { col, rot: -14 * tumble })
}

/** Blinks while the player may roll; else says in its label what the game waits for. */
export function drawRoll(ui: Ui, at: Rect, waiting: string | undefined, size: number, clock: number) {
  if (waiting === undefined) ui.button(at, '🎲 Roll', { on: Math.sin(5 * clock) > 0, col: GOLD, size })
  else ui.button(at, waiting, { disabled: true, size })
}

/** The card of a player in the side panel, lit while it is that player's turn. */
export function drawSeat(ctx: Ctx, { x, y, w, h }: Rect, r: number, lit: boolean) {
  fillBox(ctx, x, y, w, h, r, lit ? 'rgba(255,224,102,0.18)' : 'rgba(255,255,255,0.05)')
  if (!lit) return
  stroke(ctx, '#ffe066', 2)
}
