/**
 * The side panel `ui` of a table game: buttons, choices, panels, the result banner and the pictures painted once.
 * Nothing is registered for input: draw a control into a rectangle and test the same rectangle on a press. Make one in
 * `create` with `makeUI`, and hand every pointer event to `follow` first.
 */
import type { Env, PointerInfo, PointerKind } from '../../contract'
import { type Ctx, centreText, fillBox, makeCanvas, type Picture, paste, shade, stroke, upright } from '../basics/draw'
import { ease } from '../basics/ease'
import { inside, type Rect } from '../basics/geometry'
import { LABEL_ROOM, textIn, textWidth } from '../basics/text'
import { raised } from '../paint/raised'
import { GOLD, SOFT } from './colors'
import { MEDIUM_NAMES } from './strengths'

export type ButtonLook = {
  /** Greyed, without hover. */
  disabled?: boolean
  /** Lit, in `col`. */
  on?: boolean
  col?: string
  base?: string
  /** Corner radius and label size. */
  r?: number
  size?: number
  ink?: string
}

/** What the toolbar reads and writes: `mode` 0 against the computer, 1 two players; `diff` 0 to 2. */
export type Opponent = { mode: number; diff: number }
/** Another opponent or level is the change that it makes to the settings. */
export type ToolbarPress = Partial<Opponent> | 'undo' | 'new' | 'none' | null

export type Ui = ReturnType<typeof makeUI>

const LIT = '#f0b040'
const DARK_INK = '#241806'
const MODES = ['vs CPU', '2 Players']
/** The toolbar's controls on a canvas 800 wide. */
const TOOLBAR = {
  mode: { x: 10, y: 8, w: 210, h: 42 },
  diff: { x: 230, y: 8, w: 270, h: 42 },
  undo: { x: 598, y: 8, w: 92, h: 42 },
  neu: { x: 698, y: 8, w: 92, h: 42 },
}

export function makeUI(env: Env) {
  const { ctx } = env
  const pictures = new Map<string, Picture>()

  const shaded = ({ y, h }: Rect, color: string, top: number, bottom: number) =>
    upright(ctx, y, y + h, shade(color, top), shade(color, bottom))

  const ui = {
    /** The last pointer position; −1 until the pointer has moved. */
    pointerX: -1,
    pointerY: -1,

    move(x: number, y: number) {
      ui.pointerX = x
      ui.pointerY = y
    },

    /** Hears of every pointer event. A finger that has left the screen lies over nothing. */
    follow(type: PointerKind, x: number, y: number, { pointerType }: PointerInfo) {
      if (type === 'up' && pointerType === 'touch') ui.move(-1, -1)
      else ui.move(x, y)
    },

    /** The picture kept under `key`, painted on first use. The key must name everything that changes the picture. */
    cached(key: string, w: number, h: number, paint: (c: Ctx) => void): Picture {
      let picture = pictures.get(key)
      if (!picture) {
        picture = makeCanvas(w, h, paint)
        pictures.set(key, picture)
      }
      return picture
    },

    /** Copies the picture of `cached` to (x, y); paints straight onto the game where no copy can be made. */
    blit(key: string, x: number, y: number, w: number, h: number, paint: (c: Ctx) => void) {
      try {
        paste(ctx, ui.cached(key, w, h, paint), x, y)
      } catch {
        ctx.save()
        ctx.translate(x, y)
        paint(ctx)
        ctx.restore()
      }
    },

    button(
      box: Rect,
      label: string,
      { disabled, on, col = LIT, base = '#33405c', r = 10, size = 15, ink = '#fff' }: ButtonLook = {},
    ) {
      const body = on ? col : disabled ? '#363c48' : base
      const hot = !disabled && inside(box, ui.pointerX, ui.pointerY)
      raised(ctx, box, hot ? shaded(box, body, 40, 0) : shaded(box, body, 22, -14), { r, drop: 3, dark: 0.35 })
      textIn(
        env,
        LABEL_ROOM * box.w,
        label,
        box.x + box.w / 2,
        box.y + box.h / 2 + 1,
        size,
        disabled ? '#788090' : on ? DARK_INK : ink,
      )
    },

    /** A choice of equal cells; `sel` is lit. */
    seg(
      box: Rect,
      labels: readonly string[],
      sel: number,
      { disabled, col = LIT, size = 14 }: Pick<ButtonLook, 'disabled' | 'col' | 'size'> = {},
    ) {
      const rim = 'rgba(255,255,255,0.15)'
      raised(ctx, box, disabled ? '#2a2f3a' : '#232b3d', { r: 10, drop: 3, dark: 0.35, rim })
      const width = box.w / labels.length
      const lit = disabled ? '#5a5f6a' : col
      // One size for all cells, so that the longest label sets it.
      const fit = Math.min(1, ...labels.map(label => (width - 12) / textWidth(ctx, label, size)))
      labels.forEach((label, i) => {
        const cell = { x: box.x + i * width + 3, y: box.y + 3, w: width - 6, h: box.h - 6 }
        const fill =
          i === sel
            ? shaded(cell, lit, 25, -15)
            : !disabled && inside(cell, ui.pointerX, ui.pointerY) && 'rgba(255,255,255,0.08)'
        if (fill) fillBox(ctx, cell.x, cell.y, cell.w, cell.h, 8, fill)
        const ink = i === sel ? (disabled ? '#ccc' : DARK_INK) : disabled ? '#6a7080' : SOFT
        env.text(label, box.x + (i + 0.5) * width, box.y + box.h / 2 + 1, size * fit, ink)
      })
    },

    /** The cell of an n-cell choice under the point, or −1. */
    segHit(box: Rect, n: number, x: number, y: number): number {
      return inside(box, x, y) ? Math.min(n - 1, Math.floor((x - box.x) / (box.w / n))) : -1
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
      centreText(ctx, `900 ${34 * Math.min(1, 396 / textWidth(ctx, title, 34))}px system-ui, sans-serif`)
      ctx.fillText(title, 0, sub ? -16 : -12)
      if (sub) textIn(env, 396, sub, 0, 24, 16, SOFT)
      ctx.restore()
    },

    toolbar(cfg: Opponent, canUndo: boolean) {
      ui.seg(TOOLBAR.mode, MODES, cfg.mode)
      ui.seg(TOOLBAR.diff, MEDIUM_NAMES, cfg.diff, { disabled: cfg.mode === 1 })
      ui.button(TOOLBAR.undo, '↶ Undo', { disabled: !canUndo })
      ui.button(TOOLBAR.neu, '⟳ New')
    },

    /** What a press on the toolbar asks for; null beside it. */
    toolbarHit(cfg: Readonly<Opponent>, x: number, y: number): ToolbarPress {
      const mode = ui.segHit(TOOLBAR.mode, 2, x, y)
      if (mode >= 0) return mode === cfg.mode ? 'none' : { mode }
      const diff = ui.segHit(TOOLBAR.diff, 3, x, y)
      if (diff >= 0) return cfg.mode === 1 || diff === cfg.diff ? 'none' : { diff }
      return inside(TOOLBAR.undo, x, y) ? 'undo' : inside(TOOLBAR.neu, x, y) ? 'new' : null
    },
  }
  return ui
}
