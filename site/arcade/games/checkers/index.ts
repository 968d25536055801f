import type { Env, GameInstance } from '../../contract'
import type { Ctx } from '../../kit/basics/draw'
import { textIn } from '../../kit/basics/text'
import { type BoardTable, makeBoard } from '../../kit/table/board'
import { GOLD } from '../../kit/table/colors'
import { makeUI } from '../../kit/table/panel'
import { MEDIUM_NAMES } from '../../kit/table/strengths'
import { aiPick } from './computer'
import { BOARD, drawBackground, drawBoard, drawPosition, drawSeat, type Journey, middle, squareUnder } from './draw'
import {
  apply,
  BLACK,
  type Board,
  count,
  crowns,
  genMoves,
  isKing,
  type Move,
  other,
  RED,
  type Side,
  startBoard,
} from './rules'

/** Seconds from one square of a move to the next. */
const HOP = 0.22
/** The computer's pause before each of its moves. */
const PAUSE = 0.45
/** So many moves in a row without a capture, both sides' together, are a draw. */
const QUIET_END = 80

const COLORS = { [RED]: '#ff8a80', [BLACK]: '#cfd8ea' }
const SPLINTERS = { [RED]: ['#ff8a78', '#d3362a', '#941a14'], [BLACK]: ['#9a9da5', '#5a5d65', '#33353a'] }
const SEATS = [
  { side: BLACK, at: { x: 6, y: 90, w: 126, h: 150 } },
  { side: RED, at: { x: 668, y: 340, w: 126, h: 150 } },
] as const

type Position = { b: Board; legal: Move[]; quiet: number; lastMove: Move | undefined }

function create(env: Env): GameInstance {
  const ui = makeUI(env)
  let b = startBoard()
  /** What the side to move may do. */
  let legal: Move[] = []
  /** The squares tapped for a move, its first one included. */
  let partial: number[] = []
  /** Moves since the last capture. */
  let quiet = 0
  let lastMove: Move | undefined
  let journey: Journey | undefined

  const table: BoardTable<Side, Position> = makeBoard(env, ui, {
    cfg: { mode: 0, diff: 1, first: 0 },
    sides: [RED, BLACK],
    names: ['Red', 'Black'],
    colors: [COLORS[RED], COLORS[BLACK]],
    opening: PAUSE,
    endT: 1.8,
    bannerT: 0.5,
    plusY: BOARD.y + 40,
    flash: 0.12,
    reset({ mode, first }) {
      b = startBoard()
      legal = genMoves(b, mode === 0 && first === 1 ? BLACK : RED)
      partial = []
      quiet = 0
      lastMove = journey = undefined
    },
    snapshot: () => ({ b: [...b], legal, quiet, lastMove }),
    restore(position) {
      ;({ b, legal, quiet, lastMove } = position)
      partial = []
    },
    turnText() {
      const whose = table.match.mode === 1 ? `${table.nameOf(table.turn)} to move` : 'Your move'
      return whose + (mustCapture() ? ' — capture is mandatory!' : '')
    },
    think: () => commit(aiPick(b, table.turn, table.match.diff, env)),
    step(dt) {
      if (journey) travel(journey, dt)
      return !!journey
    },
    blocks: () => !!journey,
    tap(x, y) {
      const sq = squareUnder(x, y)
      if (sq >= 0 && table.humanTurn()) tap(sq)
    },
    key(code, e) {
      // With a piece in hand, Escape lets go of it; otherwise it leaves the game.
      if (code !== 'Escape' || !partial.length) return
      e.preventDefault?.()
      partial = []
    },
  })

  const mustCapture = () => legal.length > 0 && legal[0].caps.length > 0
  const candidates = () => (partial.length ? legal.filter(({ path }) => partial.every((sq, i) => path[i] === sq)) : [])

  function tap(sq: number) {
    const open = candidates()
    const next = open.filter(({ path }) => path[partial.length] === sq)
    const ending = open.filter(({ path }) => path.at(-1) === sq)
    if (next.length) {
      partial.push(sq)
      if (next.length === 1 && next[0].path.length === partial.length) commit(next[0])
      else env.sfx('blip')
    } else if (ending.length === 1) commit(ending[0])
    else if (partial.length > 1) env.sfx('hit')
    else if (legal.some(({ path }) => path[0] === sq)) {
      partial = [sq]
      env.sfx('blip')
    } else {
      partial = []
      if (b[sq] * table.turn > 0) env.sfx('hit')
    }
  }

  /** Plays a legal move. The board has it at once; the journey only shows it. */
  function commit(move: Move) {
    table.remember()
    journey = { move, taken: apply(b, move), t: 0, removed: 0 }
    lastMove = move
    quiet = move.caps.length ? 0 : quiet + 1
    partial = []
    env.sfx('blip')
  }

  function travel(trip: Journey, dt: number) {
    const { move, taken } = trip
    trip.t += dt / HOP
    while (trip.removed < taken.length && trip.removed + 1 <= trip.t) {
      const { x, y } = middle(move.caps[trip.removed])
      env.fx.burst(x, y, SPLINTERS[taken[trip.removed] > 0 ? RED : BLACK], 16, 180)
      env.fx.shake(3, 0.12)
      env.sfx('hit')
      trip.removed++
      if (trip.removed === taken.length && taken.length > 1) {
        env.fx.text(x, y - 20, `${taken.length}× jump!`, GOLD, 22)
      }
    }
    if (trip.t >= move.path.length - 1) arrive(move)
  }

  function arrive({ piece, path }: Move) {
    journey = undefined
    const to = path.at(-1)!
    if (crowns(piece, to)) {
      const { x, y } = middle(to)
      env.fx.burst(x, y, [GOLD, '#fff'], 22, 200)
      env.fx.text(x, y - 31, 'King!', GOLD, 22)
      env.sfx('score')
    }
    startTurn(other(table.turn))
  }

  function startTurn(side: Side) {
    legal = genMoves(b, side)
    if (!legal.length) finish(other(side), count(b, side) ? blockedIn(side) : 'All pieces captured')
    else if (quiet >= QUIET_END) finish(undefined, '40 moves without a capture')
    else table.next(side, PAUSE)
  }

  const blockedIn = (side: Side) => `${table.nameOf(side)} ${table.match.mode === 1 ? 'is' : 'are'} blocked in`

  function finish(winner: Side | undefined, sub: string) {
    table.finish(winner, {
      win: { sub, points: (100 + 10 * count(b, RED)) * (table.match.diff + 1) },
      loss: { sub, text: 'The computer wins' },
      draw: { sub, points: 30 },
      side: { sub },
    })
  }

  function draw(ctx: Ctx) {
    const active = table.humanTurn()
    drawBackground(env, ui)
    table.drawToolbar()
    drawBoard(ui)
    drawPosition(ctx, ui, {
      b,
      lastMove,
      journey,
      active,
      legal,
      partial,
      candidates: candidates(),
      clock: table.clock,
    })
    for (const { side, at } of SEATS) {
      const name = table.nameOf(side) + (side === table.cpu ? ` · ${MEDIUM_NAMES[table.match.diff]}` : '')
      const kings = b.filter(piece => piece * side > 0 && isKing(piece)).length
      table.drawSeat(at, side)
      drawSeat(env, ui, at, { side, color: COLORS[side], name, pieces: count(b, side), kings })
    }
    if (active && mustCapture()) {
      env.text('Capture is', 69, 264, 15, '#ff9a5c')
      env.text('mandatory!', 69, 283, 15, '#ff9a5c')
    }
    drawRecord()
    table.drawBanner()
  }

  function drawRecord() {
    const lines = [table.recordText, ...(table.match.mode === 1 ? [`Draws ${table.record.d}`] : [])]
    lines.forEach((line, i) => {
      textIn(env, 128, line, 69, 318 + 18 * i, 13, '#cfd8ea')
    })
    env.text('all-time', 69, 318 + 18 * lines.length, 12, '#8d9a97')
  }

  table.newGame()
  return { ...table.instance, draw }
}

Arcade.register({
  id: 'checkers',
  title: 'Checkers',
  category: 'Board & Card',
  icon: '⛀',
  color: '#c0392b',
  description:
    'American checkers: captures are mandatory and multi-jumps must be completed. Three CPU levels or pass-and-play.',
  controls:
    'Tap a piece, then tap where it should go (for multi-jumps tap the final square or each landing). U = undo, N = new game.',
  startScreen: false,
  create,
})
