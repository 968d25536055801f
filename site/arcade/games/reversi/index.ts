import type { Env, GameInstance } from '../../contract'
import type { Ctx } from '../../kit/basics/draw'
import { inside } from '../../kit/basics/geometry'
import { textIn } from '../../kit/basics/text'
import { type Queue, runQueue } from '../../kit/basics/time'
import { type BoardTable, makeBoard } from '../../kit/table/board'
import { GOLD, GREEN } from '../../kit/table/colors'
import { makeUI } from '../../kit/table/panel'
import { MEDIUM_NAMES } from '../../kit/table/strengths'
import { aiPick } from './computer'
import {
  drawBackground,
  drawBalance,
  drawBoard,
  drawDisc,
  drawDiscs,
  drawMoves,
  drawNotice,
  type Flip,
  middle,
  squareUnder,
} from './draw'
import { BLACK, type Board, count, flips, isLegal, nextTurn, other, SIZE, type Side, startBoard, WHITE } from './rules'

/** Discs turned over in a second, and seconds that each ring around the new disc waits for the one inside it. */
const FLIP_SPEED = 3.2
const RING_DELAY = 0.07
/** Seconds that the notice of a pass stays. */
const PASS_TIME = 2
const CORNERS = [0, 7, 56, 63]

const HINTS = { x: 4, y: 540, w: 120, h: 40 }
const SEATS = [
  { side: BLACK, at: { x: 4, y: 190, w: 120, h: 170 } },
  { side: WHITE, at: { x: 676, y: 190, w: 120, h: 170 } },
] as const

function create(env: Env): GameInstance {
  const ui = makeUI(env)
  let b = startBoard()
  /** The square of the newest disc, or −1, and when it was placed. */
  let last = -1
  let placedT = 0
  let turning: Flip[] = []
  let passMsg = ''
  /** Seconds that the notice is still on show. */
  let passT = 0
  const sounds: Queue = []

  const table: BoardTable<Side, { b: Board; last: number }, { mode: number; diff: number; hints: boolean }> = makeBoard(
    env,
    ui,
    {
      cfg: { mode: 0, diff: 1, hints: true as boolean },
      sides: [BLACK, WHITE],
      names: ['Black', 'White'],
      colors: [GOLD, GOLD],
      opening: 0,
      endT: 2.2,
      bannerT: 0.6,
      plusY: 110,
      shake: [5, 0.3],
      flash: 0,
      reset() {
        show({ b: startBoard(), last: -1 })
      },
      snapshot: () => ({ b: [...b], last }),
      restore: show,
      turnText: 'Your move (black)',
      think: () => place(aiPick(b, table.turn, table.match.diff, env)),
      step(dt) {
        for (const flip of turning) flip.t += FLIP_SPEED * dt
        if (turning.every(flip => flip.t >= 1)) turning = []
        passT = Math.max(0, passT - dt)
        runQueue(sounds, dt)
        // The computer waits until all discs have turned over, the end of the game doesn't.
        return turning.length > 0 && !table.decided
      },
      tap(x, y) {
        const sq = squareUnder(x, y)
        if (inside(HINTS, x, y)) {
          toggleHints()
          env.sfx('blip')
        } else if (sq >= 0 && table.humanTurn()) {
          if (isLegal(b, sq, table.turn)) place(sq)
          else env.sfx('hit')
        }
      },
      key(code) {
        if (code === 'KeyH') toggleHints()
      },
    },
  )

  function show(position: { b: Board; last: number }) {
    ;({ b, last } = position)
    turning = []
    passT = 0
  }

  function toggleHints() {
    table.cfg.hints = !table.cfg.hints
    env.save('cfg', table.cfg)
  }

  function place(sq: number) {
    const side = table.turn
    const turned = flips(b, sq, side)
    const { x, y } = middle(sq)
    table.remember()
    for (const disc of [sq, ...turned]) b[disc] = side
    last = sq
    placedT = table.clock
    turning = turned.map(disc => ({ sq: disc, t: -RING_DELAY * FLIP_SPEED * steps(sq, disc), to: side }))

    env.sfx(side === BLACK ? 'blip' : 'hit')
    if (turned.length >= 4) env.fx.text(x, y - 20, `+${turned.length}`, side === BLACK ? '#bbb' : '#fff', 20)
    if (CORNERS.includes(sq)) {
      env.fx.burst(x, y, [GOLD, '#fff'], 16, 200)
      env.sfx('score')
    }

    const next = nextTurn(b, side)
    if (!next) return finish()
    if (next === side) {
      const name = table.nameOf(other(side))
      passMsg = `${name} ${name === 'You' ? 'have' : 'has'} no moves — pass`
      passT = PASS_TIME
    }
    table.next(next, 0.45 + env.rand(0, 0.2))
  }

  function finish() {
    passT = 0
    const { diff } = table.match
    const black = count(b, BLACK)
    const white = count(b, WHITE)
    const [more, fewer] = black > white ? [black, white] : [white, black]
    const winner = black === white ? undefined : black > white ? BLACK : WHITE
    const outcome = table.finish(winner, {
      win: {
        sub: `${more} – ${fewer} vs ${MEDIUM_NAMES[diff]} CPU`,
        text: `You win ${more}–${fewer}!`,
        points: (100 + 10 * (more - fewer)) * (diff + 1),
        sound: null,
      },
      loss: { sub: `${more} – ${fewer}`, text: `Computer wins ${more}–${fewer}` },
      draw: { sub: `${more} – ${fewer}`, text: `Draw ${more}–${fewer}`, points: 50 },
      side: { sub: `${more} – ${fewer}`, text: `${winner === BLACK ? 'Black' : 'White'} wins ${more}–${fewer}` },
    })
    // After the sound of the last disc.
    if (outcome === 'win') sounds.push({ t: 0.5, fn: () => env.sfx('win') })
  }

  function draw(ctx: Ctx) {
    drawBackground(env, ui)
    table.drawToolbar()
    drawBoard(ui)
    drawDiscs(ctx, ui, b, turning, last, table.clock - placedT)
    if (table.humanTurn() && !turning.length) drawMoves(ctx, ui, b, table.turn, table.cfg.hints, table.clock)
    drawSeats(ctx)
    const { hints } = table.cfg
    ui.button(HINTS, `Hints: ${hints ? 'on' : 'off'}`, { on: hints, col: GREEN })
    drawRecord()
    if (passT > 0) drawNotice(env, passMsg)
    table.drawBanner()
  }

  function drawSeats(ctx: Ctx) {
    const black = count(b, BLACK)
    const balance = black / (black + count(b, WHITE))
    for (const { side, at } of SEATS) {
      const x = at.x + at.w / 2
      table.drawSeat(at, side, GREEN)
      drawDisc(ctx, ui, side, x, at.y + 36, { r: 22 })
      env.text(table.nameOf(side), x, at.y + 78, 17)
      if (side === table.cpu) env.text(MEDIUM_NAMES[table.match.diff], x, at.y + 97, 12, '#a9c4b4')
      env.text(count(b, side), x, at.y + 134, 38)
      drawBalance(ctx, at.x, 370, balance)
    }
  }

  function drawRecord() {
    env.text('All-time', 736, 548, 11, '#7f9b8b')
    textIn(env, 120, table.recordText, 736, 565, 12, '#9db8a8')
  }

  table.newGame()
  return { ...table.instance, draw }
}

/** How many rings of squares lie between the two. */
function steps(a: number, z: number): number {
  const rows = Math.floor(a / SIZE) - Math.floor(z / SIZE)
  return Math.max(Math.abs(rows), Math.abs((a % SIZE) - (z % SIZE)))
}

Arcade.register({
  id: 'reversi',
  title: 'Reversi',
  category: 'Board & Card',
  icon: '⚫',
  color: '#27ae60',
  description: "Outflank and flip your opponent's discs. Three CPU levels or pass-and-play; most discs wins.",
  controls: 'Tap a hinted square to place a disc. Black moves first. U = undo, N = new game.',
  startScreen: false,
  create,
})
