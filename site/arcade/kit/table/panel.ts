/**
 * The side panel `ui` of a table game: buttons, choices, panels, the result banner and the pictures painted once.
 * Nothing is registered for input: draw a control into a rectangle and test the same rectangle on a press. Make one in
 * `create` with `makeUI` of the game's edition, and hand every pointer event to `move` first.
 */
import type { Env } from '../../contract'
import { type Ctx, centreText, fillBox, makeCanvas, type Picture, paste, shade, stroke, upright } from '../basics/draw'
import { ease } from '../basics/ease'
import { inside, type Rect } from '../basics/geometry'
import { GOLD, SOFT } from './colors'

export type ButtonLook = {
  /** Disabled: greyed, without hover. */
  dis?: boolean
  /** Lit, in `col`. */
  on?: boolean
  col?: string
  base?: string
  /** Corner radius and label size. */
  r?: number
  size?: number
  fg?: string
}

/** What the toolbar reads and writes: `mode` 0 against the computer, 1 two players; `diff` 0 to 2. */
export type Opponent = { mode: number; diff: number }
export type ToolbarPress = 'mode' | 'diff' | 'undo' | 'new' | 'none' | null

export type Ui = ReturnType<typeof makePanel>

const LIT = '#f0b040'
const DARK_INK = '#241806'
const MODES = ['vs CPU', '2 Players']
/** The toolbar's controls on a canvas 800 wide. */
const TB = {
  mode: { x: 10, y: 8, w: 210, h: 42 },
  diff: { x: 230, y: 8, w: 270, h: 42 },
  undo: { x: 598, y: 8, w: 92, h: 42 },
  neu: { x: 698, y: 8, w: 92, h: 42 },
}

export function makePanel(env: Env, diffNames: readonly string[]) {
  const { ctx } = env
  const pictures = new Map<string, Picture>()

  const shaded = ({ y, h }: Rect, color: string, top: number, bottom: number) =>
    upright(ctx, y, y + h, shade(color, top), shade(color, bottom))
  const shadow = (b: Rect, r: number) => {
    fillBox(ctx, b.x, b.y + 3, b.w, b.h, r, 'rgba(0,0,0,0.35)')
  }

  const ui = {
    /** The last pointer position; −1 until the pointer has moved. */
    mx: -1,
    my: -1,

    move(x: number, y: number) {
      ui.mx = x
      ui.my = y
    },

    /** The picture kept under `key`, painted on first use. The key must name everything that changes the picture. */
    cached(key: string, w: number, h: number, fn: (c: Ctx) => void): Picture {
      let picture = pictures.get(key)
      if (!picture) {
        picture = makeCanvas(w, h, fn)
        pictures.set(key, picture)
      }
      return picture
    },

    /** Copies the picture of `cached` to (x, y); paints straight onto the game where no copy can be made. */
    blit(key: string, x: number, y: number, w: number, h: number, fn: (c: Ctx) => void) {
      try {
        paste(ctx, ui.cached(key, w, h, fn), x, y)
      } catch {
        ctx.save()
        ctx.translate(x, y)
        fn(ctx)
        ctx.restore()
      }
    },

    btn(
      b: Rect,
      label: string,
      { dis, on, col = LIT, base = '#33405c', r = 10, size = 15, fg = '#fff' }: ButtonLook = {},
    ) {
      const body = on ? col : dis ? '#363c48' : base
      const hot = !dis && inside(b, ui.mx, ui.my)
      shadow(b, r)
      fillBox(ctx, b.x, b.y, b.w, b.h, r, hot ? shaded(b, body, 40, 0) : shaded(b, body, 22, -14))
      stroke(ctx, 'rgba(255,255,255,0.2)', 1.5)
      env.text(label, b.x + b.w / 2, b.y + b.h / 2 + 1, size, dis ? '#788090' : on ? DARK_INK : fg)
    },

    /** A choice of equal cells; `sel` is lit. */
    seg(
      b: Rect,
      labels: readonly string[],
      sel: number,
      { dis, col = LIT, size = 14 }: Pick<ButtonLook, 'dis' | 'col' | 'size'> = {},
    ) {
      shadow(b, 10)
      fillBox(ctx, b.x, b.y, b.w, b.h, 10, dis ? '#2a2f3a' : '#232b3d')
      stroke(ctx, 'rgba(255,255,255,0.15)', 1.5)
      const cw = b.w / labels.length
      const lit = dis ? '#5a5f6a' : col
      labels.forEach((label, i) => {
        const cell = { x: b.x + i * cw + 3, y: b.y + 3, w: cw - 6, h: b.h - 6 }
        const fill =
          i === sel ? shaded(cell, lit, 25, -15) : !dis && inside(cell, ui.mx, ui.my) && 'rgba(255,255,255,0.08)'
        if (fill) fillBox(ctx, cell.x, cell.y, cell.w, cell.h, 8, fill)
        const ink = i === sel ? (dis ? '#ccc' : DARK_INK) : dis ? '#6a7080' : SOFT
        env.text(label, b.x + (i + 0.5) * cw, b.y + b.h / 2 + 1, size, ink)
      })
    },

    /** The cell of an n-cell choice under the point, or −1. */
    segHit(b: Rect, n: number, x: number, y: number): number {
      return inside(b, x, y) ? Math.min(n - 1, Math.floor((x - b.x) / (b.w / n))) : -1
    },

    panel(x: number, y: number, w: number, h: number, a = 0.55) {
      fillBox(ctx, x, y, w, h, 12, `rgba(8,10,18,${a})`)
      stroke(ctx, 'rgba(255,255,255,0.1)', 1)
    },

    /** The result in the middle of the canvas, `t` seconds after it appeared. */
    banner(title: string, sub: string | undefined, col = GOLD, t: number) {
      const grown = 0.6 + 0.4 * ease(4 * t)
      const scale = grown + (t >= 0.25 ? 0.015 * Math.sin(5 * t) : 0)
      ctx.save()
      ctx.globalAlpha = Math.min(1, 5 * t)
      ctx.translate(env.W / 2, env.H / 2)
      ctx.scale(scale, scale)
      fillBox(ctx, -210, -52, 420, sub ? 104 : 80, 18, 'rgba(6,8,14,0.82)')
      stroke(ctx, col, 3)
      ctx.fillStyle = col
      centreText(ctx, '900 34px system-ui, sans-serif')
      ctx.fillText(title, 0, sub ? -16 : -12)
      if (sub) env.text(sub, 0, 24, 16, SOFT)
      ctx.restore()
    },

    toolbar(cfg: Opponent, canUndo: boolean) {
      ui.seg(TB.mode, MODES, cfg.mode)
      ui.seg(TB.diff, diffNames, cfg.diff, { dis: cfg.mode === 1 })
      ui.btn(TB.undo, '↶ Undo', { dis: !canUndo })
      ui.btn(TB.neu, '⟳ New')
    },

    /** What a press on the toolbar asks for; null beside it. A new choice is already in `cfg`, but not saved. */
    toolbarHit(cfg: Opponent, x: number, y: number): ToolbarPress {
      const mode = ui.segHit(TB.mode, 2, x, y)
      if (mode >= 0) {
        if (mode === cfg.mode) return 'none'
        cfg.mode = mode
        return 'mode'
      }
      const diff = ui.segHit(TB.diff, 3, x, y)
      if (diff >= 0) {
        if (cfg.mode === 1 || diff === cfg.diff) return 'none'
        cfg.diff = diff
        return 'diff'
      }
      return inside(TB.undo, x, y) ? 'undo' : inside(TB.neu, x, y) ? 'new' : null
    },
  }
  return ui
}
