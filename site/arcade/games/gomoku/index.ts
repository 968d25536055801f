/*
 * Plays gomoku on a table from `makeBoard`, which is handed callbacks for resetting, remembering,
 * thinking and pointer input. The stones, their count and the times they were placed live here in
 * `create`; whose turn it is comes from the table. A tap and the computer's pick both end in
 * `place`, which changes the board and then either finishes the round or passes the turn. `draw`
 * reads the same variables and paints from back to front.
 */
import type { Env, GameInstance } from '../../contract'
import type { Ctx } from '../../kit/basics/draw'
import { textIn } from '../../kit/basics/text'
import { type BoardTable, makeBoard } from '../../kit/table/board'
import { GOLD } from '../../kit/table/colors'
import { lineAt } from '../../kit/table/lines'
import { makeUI } from '../../kit/table/panel'
import { MEDIUM_NAMES } from '../../kit/table/strengths'
import { aiPick } from './computer'
import {
  DROP_TIME,
  drawBackground,
  drawBoard,
  drawGhost,
  drawLast,
  drawStone,
  drawStones,
  drawWinLine,
  middle,
  pointAt,
} from './draw'
import { BLACK, type Board, emptyBoard, other, POINTS, SIZE, type Side, WHITE } from './rules'

const COLORS = { [BLACK]: '#26272c', [WHITE]: '#f3f0e8' }
const SEATS = [
  { side: BLACK, at: { x: 5, y: 210, w: 126, h: 150 } },
  { side: WHITE, at: { x: 669, y: 210, w: 126, h: 150 } },
] as const

function create(env: Env): GameInstance {
  const ui = makeUI(env)
  /** Games won by each side since this round was opened. */
  const tally = { [BLACK]: 0, [WHITE]: 0 }
  let b = emptyBoard()
  let moves = 0
  /** The newest stone, or −1. */
  let last = -1
  /** When each stone was placed and the line finished, on the table's clock. */
  let born: number[] = []
  let winT = 0
  let winLine: number[] | undefined
  /** The point under the pointer, and the one that a first tap on a touch screen has chosen; −1 when none. */
  let hover = -1
  let aim = -1

  // `think` and `tap` reach for `table` and `canPlace`, which exist only after this call has
  // returned, so neither may run during it.
  const table: BoardTable<Side, { b: Board; last: number; moves: number }> = makeBoard(env, ui, {
    cfg: { mode: 0, diff: 1, first: 0 },
    sides: [BLACK, WHITE],
    names: ['Black', 'White'],
    colors: [GOLD, GOLD],
    opening: 0.6,
    endT: 1.8,
    bannerT: 0.6,
    plusY: 110,
    reset() {
      b = emptyBoard()
      moves = 0
      last = aim = -1
      // A time well before zero on the clock, so that no point of a new board looks freshly
      // played.
      born = Array(POINTS).fill(-9)
      winLine = undefined
    },
    // The board is copied because `place` writes into `b` itself; a shared array would change the
    // remembered position too.
    snapshot: () => ({ b: [...b], last, moves }),
    restore(position) {
      ;({ b, last, moves } = position)
      // Otherwise one touch could place a stone at a point aimed at before the position changed.
      aim = -1
    },
    turnText: 'Your move (black)',
    think: () => place(aiPick(b, table.turn, table.match.diff, env)),
    hover(x, y) {
      hover = pointAt(x, y)
    },
    tap(_x, _y, { pointerType }) {
      // The tap's own coordinates go unused: the point is the one that `hover` stored last.
      if (!canPlace(hover)) return
      if (pointerType === 'touch' && hover !== aim) {
        aim = hover
        env.sfx('blip')
      } else place(hover)
    },
  })

  // Also refuses −1: `b[-1]` is undefined, not 0.
  const canPlace = (at: number) => table.humanTurn() && b[at] === 0

  function place(at: number) {
    const side = table.turn
    // Comes before any change, so that what is remembered is the position without this stone.
    table.remember()
    b[at] = side
    born[at] = table.clock
    last = at
    moves++
    aim = -1
    env.sfx(side === BLACK ? 'blip' : 'hit')
    // Only the newest stone can complete a line, so looking around its point is enough. The win is
    // tested before the full board, so a last stone that makes five still wins.
    winLine = lineAt(b, SIZE, at, 5)
    if (winLine) finish(side, winLine)
    else if (moves === POINTS) finish()
    else table.next(other(side), 0.35 + env.rand(0, 0.2))
  }

  // Without a side the round is a draw; the empty line then skips the bursts below, the one place
  // that needs a side.
  function finish(side?: Side, line: readonly number[] = []) {
    if (side) tally[side]++
    winT = table.clock
    // `moves` counts both sides' stones: Black's fifth is stone 9 and White's is stone 10, and
    // both round to 5. Fewer stones pay more: a win with 9 at `diff` 1 gives (200 + 225 − 9) × 2 =
    // 832.
    table.finish(side, {
      win: {
        sub: `Five in a row in ${Math.ceil(moves / 2)} moves`,
        text: 'Five in a row!',
        points: (200 + POINTS - moves) * (table.match.diff + 1),
      },
      loss: { sub: 'It made five in a row', text: 'The computer made five' },
      draw: { sub: 'The board is full', points: 50 },
      side: { sub: 'Five in a row' },
    })
    for (const at of line) {
      const { x, y } = middle(at)
      env.fx.burst(x, y, [GOLD, '#fff', COLORS[side!]], 10, 200)
    }
  }

  function draw(ctx: Ctx) {
    drawBackground(env, ui)
    table.drawToolbar()
    drawBoard(ui)
    // A point chosen by touch goes before the one under the pointer.
    const ghost = aim >= 0 ? aim : hover
    if (canPlace(ghost)) drawGhost(ctx, ui, table.turn, ghost, aim >= 0)
    drawStones(ctx, ui, b, born, table.clock)
    // The winning line replaces the mark on the last stone, which otherwise waits until the stone
    // has finished dropping.
    if (winLine) drawWinLine(ctx, winLine, table.clock - winT)
    else if (last >= 0 && table.clock - born[last] > DROP_TIME) drawLast(ctx, last)
    drawSeats()
    drawRecord()
    table.drawBanner()
  }

  function drawSeats() {
    for (const { side, at } of SEATS) {
      const x = at.x + at.w / 2
      table.drawSeat(at, side)
      drawStone(ui, side, x, at.y + 32, 20)
      env.text(table.nameOf(side), x, at.y + 70, 17)
      if (side === table.cpu) env.text(MEDIUM_NAMES[table.match.diff], x, at.y + 88, 12, '#c9b694')
      env.text(tally[side], x, at.y + 119, 30, GOLD)
    }
  }

  function drawRecord() {
    const [{ at }] = SEATS
    const x = at.x + at.w / 2
    textIn(env, at.w, table.recordText, x, 380, 14, '#d8c7a6')
    env.text('all-time', x, 397, 12, '#97876a')
  }

  table.newGame()
  // `draw` follows the spread so that it wins over one of the same name in the table's instance.
  return { ...table.instance, draw }
}

Arcade.register({
  id: 'gomoku',
  title: 'Gomoku',
  category: 'Board & Card',
  icon: '⚪',
  color: '#d4a64a',
  description: 'Five in a row on a 15×15 go board. Three CPU levels or pass-and-play with a friend.',
  controls:
    'Tap an intersection to place a stone (on touch screens tap once to aim, again to place). U = undo, N = new.',
  startScreen: false,
  create,
})
