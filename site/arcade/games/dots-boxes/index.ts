/*
 * Joins the rules, the computer's choice and the drawing to a shared board table, which runs
 * turns, undo and results through the hooks it is given. Taps and the computer's choices both end
 * in `drawLine`, which changes the sheet, starts the animations and either passes the turn on or
 * ends the game. The sheet, the last line and the running streak live in the closure of `create`,
 * so hooks, moves and drawing see the same state.
 */
import type { Env, GameInstance } from '../../contract'
import type { Ctx } from '../../kit/basics/draw'
import { textIn } from '../../kit/basics/text'
import { type BoardTable, makeBoard, thinking } from '../../kit/table/board'
import { GOLD } from '../../kit/table/colors'
import { makeUI } from '../../kit/table/panel'
import { MEDIUM_NAMES } from '../../kit/table/strengths'
import { aiPick } from './computer'
import { COLORS, drawBackground, drawPaper, drawSheet, lineAt, middle, place } from './draw'
import { allMoves, BLUE, newSheet, ORANGE, other, play, type Sheet, type Side, tally } from './rules'

/** Boxes a side. */
const SIZES = [4, 5, 6]
const SIZE_NAMES = SIZES.map(n => `${n}×${n}`)
const SIZE_CHOICE = { x: 270, y: 556, w: 260, h: 40 }
/** From so many boxes in a row on, their number is shown: so small that the text before it has risen out of its way. */
const STREAK = 3
const STREAK_SIZE = 18
/** How far from the middle of the screen it rises. In the middle itself the points of a win do. */
const ASIDE = { [BLUE]: -120, [ORANGE]: 120 }
const SEATS = [
  { side: BLUE, at: { x: 12, y: 200, w: 130, h: 150 } },
  { side: ORANGE, at: { x: 658, y: 200, w: 130, h: 150 } },
] as const

/**
 * `size` is an index into `SIZES`, not a number of boxes: 1 means 5 × 5. In mode 1 two people
 * share the screen.
 */
type Cfg = { mode: number; diff: number; size: number; first: number }
/**
 * Holds no grid, so it fits only a sheet of the size it was taken from.
 */
type Position = { drawn: number[]; owner: number[]; last: number | undefined }

function create(env: Env): GameInstance {
  const ui = makeUI(env)
  let sheet: Sheet = newSheet(SIZES[1])
  let last: number | undefined
  /** Boxes taken since the turn last passed. */
  let streak = 0
  /** When each line was drawn and each box taken, for their animations. */
  const lineT: number[] = []
  // Old times may remain after a new game or an undo. They do no harm, as a time is read only for
  // a taken box, and taking one sets it anew.
  const boxT: number[] = []

  const table: BoardTable<Side, Position, Cfg> = makeBoard(env, ui, {
    cfg: { mode: 0, diff: 1, size: 1, first: 0 },
    offered: { size: [0, 1, 2] },
    sides: [BLUE, ORANGE],
    names: ['Blue', 'Orange'],
    colors: [COLORS[BLUE], COLORS[ORANGE]],
    opening: 0.7,
    endT: 1.8,
    bannerT: 0.5,
    plusY: 84,
    shake: [5, 0.3],
    flash: 0.12,
    setupKey: ({ mode, size }) => (mode === 1 ? '' : `s${size}`),
    reset({ size }) {
      sheet = newSheet(SIZES[size])
      last = undefined
      streak = 0
    },
    // Copies, because `play` writes into the arrays of the sheet in place.
    snapshot: () => ({ drawn: [...sheet.drawn], owner: [...sheet.owner], last }),
    restore({ drawn, owner, ...position }) {
      sheet = { ...sheet, drawn, owner }
      last = position.last
      streak = 0
    },
    turnText() {
      if (table.match.mode === 0) return streak ? 'Box! Go again' : 'Your move'
      return table.nameOf(table.turn) + (streak ? ' scores — go again!' : ' to move')
    },
    think: () => drawLine(aiPick(sheet, table.match.diff, env)),
    tap(x, y) {
      const size = ui.segHit(SIZE_CHOICE, SIZES.length, x, y)
      if (size >= 0) {
        if (size !== table.cfg.size && table.restart({ size })) env.sfx('blip')
        return
      }
      // Outside a person's turn a press draws nothing, though the size choice above still answers.
      const line = table.humanTurn() ? lineAt(sheet, x, y) : undefined
      if (line !== undefined) drawLine(line)
    },
  })

  // Expects an open line; `lineAt` and `aiPick` both choose from those.
  function drawLine(line: number) {
    const { turn, clock } = table
    const color = COLORS[turn]
    // Must come before `play`, or the remembered position would already contain this line.
    table.remember()
    const taken = play(sheet, line, turn)
    last = line
    lineT[line] = clock
    // Counts boxes, not lines: two boxes from one line and then one more make 3. A line that takes
    // nothing sets it back to 0.
    streak = taken.length ? streak + taken.length : 0
    env.sfx(taken.length ? 'score' : 'blip')
    for (const box of taken) {
      const { x, y } = middle(sheet.grid, box)
      boxT[box] = clock
      env.fx.burst(x, y, [color, '#fff'], 12, 160, { gravity: 0, life: 0.5 })
      env.fx.text(x, y, '+1', color, 24)
    }
    if (taken.length && streak >= STREAK) {
      env.fx.text(env.W / 2 + ASIDE[turn], place(sheet.grid).y - 12, `${streak} in a row!`, color, STREAK_SIZE)
    }
    // Checked first, because the last line closes a box and its side would otherwise be told to go
    // again with nothing left to draw.
    if (!allMoves(sheet).length) finish()
    else if (taken.length) table.next(turn, 0.35)
    else table.next(other(turn), 0.55)
  }

  // Against the computer Blue is the person, so `a` earns the points: 15–10 at `diff` 1 gives (50
  // + 150) × 2 = 400. A draw needs an even number of boxes, so 5 × 5 can't end in one.
  function finish() {
    const a = tally(sheet, BLUE)
    const z = tally(sheet, ORANGE)
    const { diff } = table.match
    table.finish(a > z ? BLUE : a < z ? ORANGE : undefined, {
      win: {
        sub: `${a} – ${z} vs ${MEDIUM_NAMES[diff]} CPU`,
        text: `You win ${a}–${z}!`,
        points: (50 + 10 * a) * (diff + 1),
      },
      loss: { sub: `${z} – ${a}`, text: `Computer wins ${z}–${a}` },
      draw: { sub: `${a} – ${z}`, points: 5 * a },
      side: { sub: `${Math.max(a, z)} – ${Math.min(a, z)}` },
    })
  }

  function draw(ctx: Ctx) {
    const { clock, turn, match, cfg } = table
    drawBackground(env, ui)
    table.drawToolbar()
    drawPaper(ui, sheet.grid)
    // The hover uses the same test as `tap`, so the line shown is the one that a press draws.
    drawSheet(ctx, {
      sheet,
      last,
      lineT,
      boxT,
      clock,
      labels: match.mode === 1 ? { [BLUE]: 'B', [ORANGE]: 'O' } : { [BLUE]: 'YOU', [ORANGE]: 'CPU' },
      hover: table.humanTurn() ? lineAt(sheet, ui.pointerX, ui.pointerY) : undefined,
      ink: COLORS[turn],
    })
    drawSeats()
    ui.seg(SIZE_CHOICE, SIZE_NAMES, cfg.size)
    table.drawBanner()
  }

  function drawSeats() {
    const { match, turn, cpu, clock, decided } = table
    for (const { side, at } of SEATS) {
      const x = at.x + at.w / 2
      table.drawSeat(at, side)
      env.text(table.nameOf(side), x, at.y + 26, 18, COLORS[side])
      if (side === cpu) env.text(MEDIUM_NAMES[match.diff], x, at.y + 46, 12, '#aab6d0')
      env.text(tally(sheet, side), x, at.y + 86, 46)
      if (side === cpu && side === turn && !decided) {
        env.text(thinking(clock), x - 30, at.y + 132, 12, GOLD, 'left')
      }
    }
    // Centred below the left seat: 12 + 130 / 2 = 77.
    textIn(env, 136, table.recordText, 77, 374, 14, '#cfd8ea')
    env.text('all-time', 77, 393, 12, '#8790a6')
  }

  // Comes after `table` is assigned, since the hooks read it.
  table.newGame()
  return { ...table.instance, draw }
}

Arcade.register({
  id: 'dots-boxes',
  title: 'Dots and Boxes',
  category: 'Board & Card',
  icon: '🔲',
  color: '#f39c12',
  description:
    'Take turns drawing lines. Close a box to claim it and move again. Three CPU levels, three board sizes, or pass-and-play.',
  controls: 'Tap between two dots to draw a line. U = undo, N = new game.',
  startScreen: false,
  create,
})
