import type { Env } from '../../contract'
import { fillBox } from '../../kit/basics/draw'
import { textIn } from '../../kit/basics/text'
import { GOLD } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import type { Tally } from '../../kit/table/stats'
import { drawPiece } from './pieces'
import { BISHOP, KING, KNIGHT, materialOf, other, PAWN, type Position, QUEEN, ROOK } from './rules'

/** The panels beside the board: the upper one is for the colour that begins at the board's top. */
export const SEATS = [
  { x: 5, y: 58, w: 120, h: 200 },
  { x: 5, y: 386, w: 120, h: 200 },
]
const MOVES = { x: 675, y: 58, w: 120, h: 462 }
/** Under the small pieces, so that the black ones show too. */
const TRAY = '#8b6a49'
const ROWS = 19
const ROW = 22

/** A full set, most valuable first. */
const SET = [
  [QUEEN, 1],
  [ROOK, 2],
  [BISHOP, 2],
  [KNIGHT, 2],
  [PAWN, 8],
]

type Seat = { color: number; name: string; sub: string; thinking?: string }

export function drawSeat(env: Env, ui: Ui, position: Position, { x, y }: (typeof SEATS)[number], seat: Seat) {
  const { color, name, sub, thinking } = seat
  const lead = Math.round((materialOf(position, color) - materialOf(position, other(color))) / 100)
  const tray = (top: number, w: number, h: number) => {
    fillBox(env.ctx, x + 7, top, w, h, 7, TRAY)
  }
  tray(y + 8, 38, 48)
  drawPiece(ui, color | KING, x + 26, y + 32, 46)
  env.text(name, x + 82, y + 25, 16, '#fff')
  env.text(sub, x + 82, y + 44, 12, '#c9bba8')
  if (lead > 0) env.text(`+${lead}`, x + 12, y + 74, 15, '#9be28f', 'left')
  if (thinking) env.text(thinking, x + 42, y + 74, 12, GOLD, 'left')
  const prey = other(color)
  const taken = SET.flatMap(([kind, full]) =>
    Array<number>(Math.max(0, full - position.b.filter(piece => piece === (prey | kind)).length)).fill(prey | kind),
  )
  if (taken.length) tray(y + 86, 106, 4 + 26 * Math.ceil(taken.length / 4))
  taken.forEach((piece, i) => {
    drawPiece(ui, piece, x + 21 + 26 * (i % 4), y + 101 + 26 * Math.floor(i / 4), 26)
  })
}

export function drawMoves(env: Env, ui: Ui, texts: readonly string[]) {
  const { x, y, w, h } = MOVES
  ui.panel(x, y, w, h, 0.5)
  env.text('Moves', x + w / 2, y + 19, 15, '#ffe0a8')
  const first = Math.max(0, Math.ceil(texts.length / 2) - ROWS)
  for (let row = 0; row < ROWS; row++) {
    const n = first + row
    const at = y + 45 + ROW * row
    const pair = texts.slice(2 * n, 2 * n + 2)
    if (!pair.length) break
    env.text(`${n + 1}.`, x + 23, at, 11, '#94877a', 'right')
    pair.forEach((text, side) => {
      const newest = 2 * n + side === texts.length - 1
      textIn(env, 44, text, x + 26 + 47 * side, at, 12, newest ? GOLD : '#f0e6d8', 'left')
    })
  }
}

export function drawRecord(env: Env, { w, l, d }: Tally, twoPlayers: boolean) {
  const x = MOVES.x + MOVES.w / 2
  if (twoPlayers) textIn(env, MOVES.w, `W ${w} · B ${l} · = ${d}`, x, 553, 13, '#c9bba8')
  else {
    env.text('All-time', x, 544, 12, '#94877a')
    textIn(env, MOVES.w, `${w}W ${l}L ${d}D`, x, 563, 14, '#c9bba8')
  }
}
