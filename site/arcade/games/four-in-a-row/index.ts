/*
 * Runs a game of four in a row, against the computer or between two people. Every move, from
 * pointer, keys or `aiPick`, goes through `drop`, which only starts a fall; the table's steps move
 * the disc until `land` writes it to the board and either ends the game or passes the turn. Board,
 * move count and newest cell change together there, and are saved and restored together.
 */
import type { Env, GameInstance } from '../../contract'
import type { Ctx } from '../../kit/basics/draw'
import { type BoardTable, makeBoard, thinking } from '../../kit/table/board'
import { GOLD } from '../../kit/table/colors'
import { lineAt } from '../../kit/table/lines'
import { makeUI } from '../../kit/table/panel'
import { MEDIUM_NAMES } from '../../kit/table/strengths'
import { aiPick } from './computer'
import {
  columnAt,
  colX,
  drawAim,
  drawBackground,
  drawDisc,
  drawDiscs,
  drawLast,
  drawPanel,
  drawWin,
  HAND_Y,
  middle,
  rowY,
} from './draw'
import { type Fall, stepFall } from './fall'
import { type Board, CELLS, COLS, dropRow, emptyBoard, other, RED, type Side, YELLOW } from './rules'

const COLORS = { [RED]: '#ff5252', [YELLOW]: '#ffd740' }
const SEATS = [
  { side: RED, at: { x: 10, y: 200, w: 130, h: 160 } },
  { side: YELLOW, at: { x: 660, y: 200, w: 130, h: 160 } },
] as const
/** Above this line is the toolbar. */
const BAR = 56

function create(env: Env): GameInstance {
  const ui = makeUI(env)
  /** Games won by each side, and drawn ones (D), since this round was opened. */
  const tally = { [RED]: 0, [YELLOW]: 0, D: 0 }
  // A falling disc is not in here yet: until it lands it exists only in `fall`.
  let b = emptyBoard()
  let moves = 0
  /** The cell of the newest disc, or −1. */
  let last = -1
  let fall: Fall | undefined
  let winCells: number[] | undefined
  let winT = 0
  /** The column pointed at (−1 when none), and the one the keys have chosen. */
  let hoverCol = -1
  let kbCol = 3

  const table: BoardTable<Side, { b: Board; last: number; moves: number }> = makeBoard(env, ui, {
    cfg: { mode: 0, diff: 1, first: 0 },
    sides: [RED, YELLOW],
    names: ['Red', 'Yellow'],
    colors: ['#ff6b6b', '#ffd740'],
    opening: 0.6,
    endT: 1.8,
    bannerT: 0.6,
    plusY: 108,
    shake: [7, 0.35],
    // Clears the fall too, so a disc still in the air cannot land on the new board. The tally is
    // left alone and runs on from game to game.
    reset() {
      b = emptyBoard()
      moves = 0
      last = -1
      fall = winCells = undefined
    },
    // The board is copied because `land` writes into the array in place.
    snapshot: () => ({ b: [...b], last, moves }),
    restore(position) {
      ;({ b, last, moves } = position)
    },
    turnText: 'Your move (red)',
    think: () => drop(aiPick(b, table.turn, table.match.diff, env)),
    step(dt) {
      if (fall) {
        const event = stepFall(fall, rowY(fall.row), dt)
        // `stepFall` has already counted the bounce, so 1 means the first; a second one is silent.
        if (event === 'bounce' && fall.bounces === 1) env.sfx('blip')
        if (event === 'land') land(fall)
      }
      return !!fall
    },
    // A new game may start while a disc falls, since `reset` drops that disc.
    blocks: what => what !== 'new' && !!fall,
    hover(x, y) {
      hoverCol = y > BAR ? columnAt(x) : -1
    },
    tap(x, y) {
      if (y > BAR) tryDrop(columnAt(x))
    },
    key(code) {
      const digit = /^(?:Digit|Numpad)([1-7])$/.exec(code)
      if (digit) tryDrop(Number(digit[1]) - 1)
      else if (code === 'ArrowLeft' || code === 'ArrowRight') {
        // Setting `hoverCol` as well shows the aim over the column the keys have reached.
        kbCol = hoverCol = env.clamp(kbCol + (code === 'ArrowLeft' ? -1 : 1), 0, COLS - 1)
      } else if (['Space', 'Enter', 'ArrowDown'].includes(code)) tryDrop(kbCol)
    },
  })

  // The test for −1 is needed: `dropRow(b, -1)` would start at cell 34, the end of the row above,
  // and could find it empty.
  const canDrop = (col: number) => table.humanTurn() && col >= 0 && dropRow(b, col) >= 0

  function tryDrop(col: number) {
    if (!canDrop(col)) return
    kbCol = col
    drop(col)
  }

  // The landing row is settled here, before the fall, and stays fixed until `land` uses it.
  function drop(col: number) {
    fall = { col, row: dropRow(b, col), side: table.turn, y: HAND_Y, speed: 0, bounces: 0 }
  }

  // `remember` comes before the board changes, so that undo leads back to the position without
  // this disc. The line is looked for before the full board, so a 42nd disc that makes four wins
  // instead of drawing.
  function land({ col, row, side }: Fall) {
    fall = undefined
    table.remember()
    last = row * COLS + col
    b[last] = side
    moves++
    env.sfx('hit')
    winCells = lineAt(b, COLS, last, 4)
    if (winCells) finish(side, winCells)
    else if (moves === CELLS) finish()
    else table.next(other(side), 0.3)
  }

  // Without a side the game is drawn, and the empty line sets off no bursts. Quick wins pay more:
  // with the 21st disc at `diff` 1 it is (100 + 4 · 21) · 2 = 368 points.
  function finish(side?: Side, line: readonly number[] = []) {
    const { diff } = table.match
    tally[side ?? 'D']++
    winT = table.clock
    table.finish(side, {
      win: {
        sub: `Four in a row vs ${MEDIUM_NAMES[diff]} CPU`,
        text: 'Four in a row!',
        points: (100 + 4 * (CELLS - moves)) * (diff + 1),
      },
      loss: { sub: 'It connected four', text: 'The computer connected four' },
      draw: { sub: 'The board is full', points: 30 },
      side: { sub: 'Four in a row' },
    })
    for (const cell of line) {
      const { x, y } = middle(cell)
      env.fx.burst(x, y, [COLORS[side!], '#fff'], 14, 240)
    }
  }

  function draw(ctx: Ctx) {
    drawBackground(env, ui)
    table.drawToolbar()
    if (canDrop(hoverCol)) drawAim(ctx, ui, table.turn, hoverCol, dropRow(b, hoverCol), table.clock)
    drawDiscs(ui, b)
    // Drawn before the panel, so the disc passes behind it and shows through the holes.
    if (fall) drawDisc(ui, fall.side, colX(fall.col), fall.y)
    drawPanel(ui)
    if (winCells) drawWin(ctx, winCells, table.clock - winT)
    else if (last >= 0) drawLast(ctx, last)
    drawSeats()
    drawRecord()
    table.drawBanner()
  }

  function drawSeats() {
    for (const { side, at } of SEATS) {
      const x = at.x + at.w / 2
      const cpu = side === table.cpu
      table.drawSeat(at, side, COLORS[side])
      drawDisc(ui, side, x, at.y + 36, 24)
      env.text(table.nameOf(side), x, at.y + 76, 17, COLORS[side])
      if (cpu) env.text(MEDIUM_NAMES[table.match.diff], x, at.y + 94, 12, '#aab6d0')
      env.text(tally[side], x, at.y + 119, 28)
      // Once the computer has chosen, its disc is falling and the turn is still its own, hence the
      // test of `fall`.
      if (cpu && table.turn === side && !fall && !table.decided) {
        env.text(thinking(table.clock), x - 30, at.y + 146, 12, GOLD, 'left')
      }
    }
  }

  function drawRecord() {
    // With two players (`mode` 1) the same record counts wins for Red and for Yellow.
    const { mode, diff } = table.match
    const { w, l, d } = table.record
    const allTime =
      mode === 1
        ? `All-time  Red ${w} · Yellow ${l} · Draws ${d}`
        : `All-time vs ${MEDIUM_NAMES[diff]}: ${w} W · ${l} L · ${d} D`
    env.text(allTime, env.W / 2, 586, 14, '#93a0b8')
  }

  table.newGame()
  return { ...table.instance, draw }
}

Arcade.register({
  id: 'four-in-a-row',
  title: 'Four in a Row',
  category: 'Board & Card',
  icon: '🔴',
  color: '#e74c3c',
  description: 'Drop discs into the 7×6 grid and line up four. Three CPU levels or pass-and-play.',
  controls: 'Tap a column (or keys 1–7, ←/→ + Space). U = undo, N = new game.',
  startScreen: false,
  create,
})
