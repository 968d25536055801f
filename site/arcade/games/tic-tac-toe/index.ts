import type { Env, GameInstance } from '../../contract'
import type { Ctx } from '../../kit/basics/draw'
import { type BoardTable, makeBoard } from '../../kit/table/board'
import { GOLD } from '../../kit/table/colors'
import { makeUI } from '../../kit/table/panel'
import { MEDIUM_NAMES } from '../../kit/table/strengths'
import { aiPick, type Memo } from './computer'
import { cellUnder, drawBackground, drawHint, drawMark, drawMarks, drawSheet, drawWinLine, INK, middle } from './draw'
import { type Board, emptyBoard, type Line, type Mark, other, winner } from './rules'

const SEAT_COLORS = { X: '#4fc3f7', O: '#ff8a65' }
const SEATS = [
  { mark: 'X', at: { x: 18, y: 180, w: 150, h: 170 } },
  { mark: 'O', at: { x: 632, y: 180, w: 150, h: 170 } },
] as const

function create(env: Env): GameInstance {
  const ui = makeUI(env)
  const memo: Memo = new Map()
  /** The games decided since the arcade opened this round. */
  const tally = { X: 0, O: 0, D: 0 }
  let b: Board = emptyBoard()
  /** When each mark was placed and the row finished, on the table's clock. */
  let born: number[] = []
  let winT = 0
  let winLine: Line | undefined

  const table: BoardTable<Mark, Board> = makeBoard(env, ui, {
    cfg: { mode: 0, diff: 1, first: 0 },
    sides: ['X', 'O'],
    names: ['X', 'O'],
    colors: [SEAT_COLORS.X, SEAT_COLORS.O],
    alwaysAlternates: true,
    opening: 0.6,
    endT: 1.7,
    bannerT: 0.5,
    plusY: 114,
    undoSound: 'hit',
    reset() {
      b = emptyBoard()
      born = Array(9).fill(0)
      winLine = undefined
    },
    snapshot: () => [...b],
    restore(position) {
      b = position
    },
    turnText: 'Your move (X)',
    think: () => place(aiPick(b, table.match.diff, memo, env)),
    tap: (x, y) => tryPlace(cellUnder(x, y)),
    key(code) {
      const digit = /^(?:Digit|Numpad)([1-9])$/.exec(code)
      if (digit) tryPlace(Number(digit[1]) - 1)
    },
  })

  const canPlace = (cell: number) => table.humanTurn() && b[cell] === ''

  function tryPlace(cell: number) {
    if (canPlace(cell)) place(cell)
  }

  function place(cell: number) {
    const mark = table.turn
    const { x, y } = middle(cell)
    table.remember()
    b[cell] = mark
    born[cell] = table.clock
    env.sfx('blip')
    env.fx.burst(x, y, [INK[mark], SEAT_COLORS[mark], '#fff'], 8, 120, { gravity: 0, life: 0.4, size: 3 })
    const end = winner(b)
    if (end) finish(end.mark, end.line)
    else table.next(other(mark), 0.45 + env.rand(0, 0.3))
  }

  function finish(mark?: Mark, line?: Line) {
    const { diff } = table.match
    tally[mark ?? 'D']++
    winLine = line
    winT = table.clock
    table.finish(mark, {
      win: { sub: `${MEDIUM_NAMES[diff]} CPU defeated`, points: 100 * (diff + 1) },
      loss: { sub: 'Try again?', text: 'The computer wins' },
      draw: { sub: 'Nobody gets three in a row', points: 25, sound: 'hit' },
      side: { sub: 'Three in a row' },
    })
    if (!mark || !line) return
    const from = middle(line[0])
    const to = middle(line[2])
    for (const f of [0, 0.25, 0.5, 0.75, 1]) {
      const x = from.x + (to.x - from.x) * f
      const y = from.y + (to.y - from.y) * f
      env.fx.burst(x, y, [GOLD, '#fff', INK[mark]], 12, 260)
    }
  }

  function draw(ctx: Ctx) {
    drawBackground(env, ui)
    table.drawToolbar()
    drawSheet(ui)
    const hovered = cellUnder(ui.pointerX, ui.pointerY)
    if (canPlace(hovered)) drawHint(ctx, table.turn, hovered)
    drawMarks(
      ctx,
      b,
      born.map(t => table.clock - t),
    )
    if (winLine) drawWinLine(ctx, winLine, table.clock - winT)
    drawSeats(ctx)
    drawFoot()
    table.drawBanner()
  }

  function drawSeats(ctx: Ctx) {
    const { mode, diff } = table.match
    for (const { mark, at } of SEATS) {
      const name = mode === 1 ? `Player ${mark}` : mark === 'X' ? 'You' : `CPU · ${MEDIUM_NAMES[diff]}`
      const x = at.x + at.w / 2
      table.drawSeat(at, mark)
      drawMark(ctx, mark, x, at.y + 42, 0.55)
      env.text(name, x, at.y + 92, 17, SEAT_COLORS[mark])
      env.text(tally[mark], x, at.y + 132, 36)
    }
  }

  function drawFoot() {
    const { mode, diff } = table.match
    const { w, l, d } = table.record
    const allTime =
      mode === 1
        ? `All-time  X ${w} · O ${l} · draws ${d}`
        : `All-time vs ${MEDIUM_NAMES[diff]}:  ${w} W · ${l} L · ${d} D`
    env.text(`Draws: ${tally.D}`, 400, 533, 14, '#cfd8ea')
    env.text(allTime, 400, 554, 14, '#93a0b8')
    if (table.decided) return
    const turn = table.turn === table.cpu ? 'CPU is thinking…' : mode === 1 ? `${table.turn} to move` : 'Your move'
    env.text(turn, 400, 580, 18, SEAT_COLORS[table.turn])
  }

  table.newGame()
  return { ...table.instance, draw }
}

Arcade.register({
  id: 'tic-tac-toe',
  title: 'Tic-Tac-Toe',
  category: 'Board & Card',
  icon: '❌',
  color: '#3498db',
  description: 'Classic noughts and crosses. Three CPU levels (Hard never loses) or pass-and-play with a friend.',
  controls: 'Tap a square (or keys 1–9). U = undo, N = new game. Pick opponent and level on the top bar.',
  startScreen: false,
  create,
})
