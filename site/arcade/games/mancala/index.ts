import type { Env, GameInstance } from '../../contract'
import type { Ctx } from '../../kit/basics/draw'
import { type BoardTable, makeBoard, thinking } from '../../kit/table/board'
import { GOLD, GREEN } from '../../kit/table/colors'
import { makeUI } from '../../kit/table/panel'
import { MEDIUM_NAMES } from '../../kit/table/strengths'
import { aiPick } from './computer'
import {
  drawBackground,
  drawBoard,
  drawFlight,
  drawMessage,
  drawPlayable,
  drawPreview,
  drawSeeds,
  drawSown,
  middle,
  pitUnder,
} from './draw'
import { BOTTOM, type Board, legal, other, type Side, type Sowing, STORE, sow, startBoard, TOP } from './rules'

/** Seconds from one seed to the next. */
const STEP = 0.16
/** Seconds that the news of another turn stays. */
const MESSAGE_TIME = 1.3
const BEADS = ['#f2a33a', '#f4dc5c', '#fff']
const ROW = { [BOTTOM]: 'bottom', [TOP]: 'top' }

/** A sowing on show: its boards one after the other, each with the entry that the newest seed fell into. */
type Show = { pit: number; result: Sowing; frames: { board: Board; entry?: number }[]; i: number; t: number }

function create(env: Env): GameInstance {
  const ui = makeUI(env)
  let b = startBoard()
  let show: Show | undefined
  /** The pit under the pointer, or −1. */
  let hover = -1
  let message = ''
  let messageT = 0

  const table: BoardTable<Side, Board> = makeBoard(env, ui, {
    cfg: { mode: 0, diff: 1, first: 0 },
    sides: [BOTTOM, TOP],
    names: ['Player 1', 'Player 2'],
    colors: [GOLD, GOLD],
    opening: 0.8,
    endT: 2,
    bannerT: 0.5,
    plusY: 130,
    shake: [5, 0.3],
    flash: 0,
    reset() {
      b = startBoard()
      show = undefined
      messageT = 0
    },
    snapshot: () => b,
    restore(position) {
      b = position
    },
    turnText: () =>
      table.match.mode === 1
        ? `${table.nameOf(table.turn)} to move (${ROW[table.turn]} row)`
        : 'Your move — you own the bottom row',
    think: () => start(aiPick(b, table.match.diff, env)),
    step(dt) {
      messageT -= dt
      if (show) advance(show, dt)
      return !!show
    },
    blocks: () => !!show,
    hover(x, y) {
      hover = pitUnder(x, y)
    },
    tap: () => tryPit(hover),
    key(code) {
      const digit = /^(?:Digit|Numpad)([1-6])$/.exec(code)
      if (digit) tryPit(table.turn === BOTTOM ? Number(digit[1]) - 1 : 13 - Number(digit[1]))
    },
  })

  /** The pits that whoever sits at the device may sow now. */
  const playable = () => (table.humanTurn() ? legal(b, table.turn) : [])

  function tryPit(pit: number) {
    if (playable().includes(pit)) start(pit)
  }

  function start(pit: number) {
    table.remember()
    const frames: Show['frames'] = []
    const result = sow(b, pit, (board, entry) => frames.push({ board: [...board], entry }))
    show = { pit, result, frames, i: 0, t: 0 }
    env.sfx('blip')
  }

  function advance(sowing: Show, dt: number) {
    const { frames, result } = sowing
    sowing.t += dt
    if (sowing.t < STEP) return
    sowing.t -= STEP
    const before = frames[sowing.i]
    const { entry } = frames[++sowing.i]
    if (entry !== undefined) {
      const { x, y } = middle(entry)
      env.sfx('blip')
      env.fx.burst(x, y, BEADS, 4, 90)
    } else if (result.captured && before.entry !== undefined) {
      // The first board without a new seed shows the capture.
      const { x, y } = middle(STORE[table.turn])
      env.sfx('score')
      env.fx.burst(x, y, BEADS, 20, 200)
      env.fx.text(x, y - 110, `Capture +${result.captured}`, GOLD, 22)
    }
    if (sowing.i === frames.length - 1) arrive(result)
  }

  function arrive({ board, again, over }: Sowing) {
    const { turn, match } = table
    show = undefined
    b = board
    if (over) return finish()
    if (again) {
      const name = table.nameOf(turn)
      message = match.mode === 1 ? `${name} goes again!` : turn === TOP ? 'CPU gets another turn' : 'Extra turn!'
      messageT = MESSAGE_TIME
      const { x, y } = middle(STORE[turn])
      env.sfx('score')
      env.fx.text(x, y - 110, 'Again!', GREEN, 22)
    }
    table.next(again ? turn : other(turn), 0.6)
  }

  function finish() {
    messageT = 0
    const me = b[STORE[BOTTOM]]
    const ai = b[STORE[TOP]]
    const { diff } = table.match
    const winner = me > ai ? BOTTOM : me < ai ? TOP : undefined
    const outcome = table.finish(winner, {
      win: {
        sub: `${me} – ${ai} vs ${MEDIUM_NAMES[diff]} CPU`,
        text: `You win ${me}–${ai}!`,
        points: (100 + 5 * (me - ai)) * (diff + 1),
      },
      loss: { sub: `${ai} – ${me}`, text: `Computer wins ${ai}–${me}` },
      draw: { sub: `${me} – ${ai}`, points: 40 },
      side: { sub: `${Math.max(me, ai)} – ${Math.min(me, ai)}` },
    })
    if (outcome !== 'win') return
    const { x, y } = middle(STORE[BOTTOM])
    env.fx.burst(x, y, BEADS, 40, 300)
  }

  function draw(ctx: Ctx) {
    drawBackground(env, ui)
    table.drawToolbar()
    drawBoard(ui)
    if (show) drawSowing(ctx, show)
    else {
      drawSeeds(env, ui, b)
      const pits = playable()
      drawPlayable(ctx, pits, hover)
      if (pits.includes(hover)) drawPreview(env, sow(b, hover))
    }
    drawWords()
    if (messageT > 0) drawMessage(env, message)
    table.drawBanner()
  }

  function drawSowing(ctx: Ctx, { pit, frames, i, t }: Show) {
    const { board, entry = pit } = frames[i]
    const to = frames[i + 1].entry
    drawSown(ctx, pit)
    drawSeeds(env, ui, board)
    const left = frames.slice(i + 2).filter(frame => frame.entry !== undefined).length
    if (to !== undefined) drawFlight(env, ui, board, { from: entry, to, t: t / STEP, left })
  }

  function drawWords() {
    const { match, turn, cpu, record, decided } = table
    const strength = MEDIUM_NAMES[match.diff]
    for (const side of [TOP, BOTTOM] as const) {
      const name = table.nameOf(side) + (side === cpu ? ` · ${strength}` : '')
      env.text(name, middle(STORE[side]).x, 140, 17, side === turn && !decided ? GOLD : '#c9b49c')
    }
    env.text(
      'Seeds travel counter-clockwise ↺  ·  hover a pit to preview where it lands',
      env.W / 2,
      462,
      14,
      '#b59c82',
    )
    if (!decided && !show) {
      const whose =
        match.mode === 1
          ? `${table.nameOf(turn)}’s turn (${ROW[turn]} row)`
          : turn === cpu
            ? `CPU is ${thinking(table.clock)}`
            : 'Your turn'
      env.text(whose, env.W / 2, 496, 20, '#fff')
    }
    const { w, l, d } = record
    const allTime =
      match.mode === 1
        ? `All-time  P1 ${w} · P2 ${l} · Draws ${d}`
        : `All-time vs ${strength}: ${w} W · ${l} L · ${d} D`
    env.text(allTime, env.W / 2, 580, 14, '#a08a74')
  }

  table.newGame()
  return { ...table.instance, draw }
}

Arcade.register({
  id: 'mancala',
  title: 'Mancala',
  category: 'Board & Card',
  icon: '🥜',
  color: '#a0522d',
  description:
    'Kalah rules: sow seeds counter-clockwise, land in your store for an extra turn, capture from empty pits. Three CPU levels or pass-and-play.',
  controls:
    'Tap one of your pits to sow it (bottom row; in 2-player mode the top player uses the top row). U = undo, N = new game.',
  startScreen: false,
  create,
})
