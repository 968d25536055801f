import type { Env, GameInstance } from '../../contract'
import type { Ctx } from '../../kit/basics/draw'
import { type BoardTable, makeBoard, thinking } from '../../kit/table/board'
import { GOLD } from '../../kit/table/colors'
import { makeUI } from '../../kit/table/panel'
import { MEDIUM_NAMES } from '../../kit/table/strengths'
import { aiChoose } from './computer'
import {
  drawBackground,
  drawBoard,
  drawPosition,
  drawPromotion,
  type Glide,
  middle,
  PROMO_BOX,
  PROMO_KINDS,
  squareUnder,
} from './draw'
import { san } from './notation'
import { drawMoves, drawRecord, drawSeat, SEATS } from './panels'
import {
  BLACK,
  CASTLE,
  captured,
  EN_PASSANT,
  flag,
  from,
  inCheck,
  insufficient,
  legalMoves,
  type Move,
  make,
  materialOf,
  other,
  posKey,
  promo,
  read,
  rookPath,
  to,
  unmake,
  WHITE,
} from './rules'
import { VAL } from './worth'

/** Seconds that a piece takes to its new square. */
const GLIDE = 0.2
const SPLINTERS: Record<number, string[]> = {
  [WHITE]: ['#fff', '#f3e3c0', '#d9c08f'],
  [BLACK]: ['#8a8d96', '#4b4d55', '#26272c'],
}

function create(env: Env): GameInstance {
  const ui = makeUI(env)
  let position = read()
  /** The game so far: its moves, their texts, and the keys of all positions from the first on. */
  let moves: Move[] = []
  let texts: string[] = []
  let seen: string[] = []
  let legal: Move[] = []

  let flip = false
  let glides: Glide[] = []
  /** The square of the selected piece, or 0. */
  let sel = 0
  /** The promotions between which the player is choosing. */
  let promoPick: Move[] = []

  const table: BoardTable<number, number> = makeBoard(env, ui, {
    cfg: { mode: 0, diff: 1, first: 0 },
    sides: [WHITE, BLACK],
    names: ['White', 'Black'],
    colors: [GOLD, GOLD],
    openerIsFirst: true,
    opening: 0.7,
    endT: 2,
    bannerT: 0.5,
    plusY: 106,
    shake: [6, 0.35],
    reset({ mode, first }) {
      position = read()
      moves = []
      texts = []
      seen = [posKey(position)]
      glides = []
      flip = mode === 0 && first === 1
      refresh()
    },
    snapshot: () => moves.length,
    restore(length) {
      while (moves.length > length) unmake(position, moves.pop()!)
      texts.length = length
      seen.length = length + 1
      refresh()
    },
    alert: () => (inCheck(position) ? 'Check! ' : ''),
    turnText() {
      const name = table.nameOf(table.turn)
      return table.match.mode === 1 ? `${name} to move` : `Your move (${table.turn === WHITE ? 'white' : 'black'})`
    },
    think: () => play(aiChoose(position, table.match.diff, seen, env)),
    step(dt) {
      for (const glide of glides) glide.t += dt / GLIDE
      if (glides[0]?.t >= 1) glides = []
      return glides.length > 0
    },
    blocks: what => what !== 'new' && glides.length > 0,
    tap,
  })

  /** Finds the legal moves of a changed position and drops the selection. */
  function refresh() {
    legal = legalMoves(position)
    letGo()
  }

  function letGo() {
    sel = 0
    promoPick = []
  }

  function play(move: Move) {
    const piece = position.b[from(move)]
    const text = san(move, position, legal)
    table.remember()
    make(position, move)
    moves.push(move)
    seen.push(posKey(position))
    refresh()
    const check = inCheck(position)
    texts.push(text + (check ? (legal.length ? '+' : '#') : ''))
    glides = [{ piece, from: from(move), to: to(move), t: 0 }]
    if (flag(move) === CASTLE) {
      const [corner, beside] = rookPath(to(move))
      glides.push({ piece: position.b[beside], from: corner, to: beside, t: 0 })
    }
    showEffects(move, check)

    if (!legal.length) finish(check ? 'Checkmate' : 'Stalemate', check ? other(position.turn) : undefined)
    else if (position.half >= 100) finish('50-move rule')
    else if (insufficient(position)) finish('Insufficient material')
    else if (seen.filter(key => key === seen.at(-1)).length >= 3) finish('Threefold repetition')
    else table.next(position.turn, 0.35)
  }

  function showEffects(move: Move, check: boolean) {
    const worth = VAL[captured(move)]
    env.sfx(worth ? 'hit' : 'blip')
    if (worth) {
      const behind = position.turn === BLACK ? 16 : -16
      const { x, y } = middle(flag(move) === EN_PASSANT ? to(move) + behind : to(move), flip)
      env.fx.burst(x, y, SPLINTERS[position.turn], 14, 180)
      if (worth >= 300) env.fx.text(x, y - 24, `+${worth / 100}`, GOLD, 20)
    }
    if (promo(move)) {
      const { x, y } = middle(to(move), flip)
      env.fx.burst(x, y, [GOLD, '#fff'], 20, 200)
      env.sfx('score')
    }
    if (check) env.fx.shake(3, 0.15)
  }

  function finish(why: string, winner?: number) {
    const { diff } = table.match
    const human = flip ? BLACK : WHITE
    const lead = Math.round((materialOf(position, human) - materialOf(position, other(human))) / 10)
    const side = winner === WHITE ? 'White wins!' : 'Black wins!'
    const outcome = table.finish(winner, {
      win: {
        title: 'Checkmate!',
        sub: `You beat the ${MEDIUM_NAMES[diff]} CPU`,
        status: `Checkmate! — ${why}`,
        text: 'Checkmate — you win!',
        points: (500 + Math.max(0, lead)) * (diff + 1),
      },
      loss: {
        title: 'Checkmate',
        sub: 'The CPU wins',
        status: `Checkmate — ${why}`,
        text: 'Checkmate — the computer wins',
      },
      draw: {
        sub: why,
        status: `Draw — ${why}`,
        text: `Draw — ${why.toLowerCase()}`,
        points: 100 * (diff + 1),
        sound: 'hit',
      },
      side: { sub: why, status: `${side} — ${why}`, text: `${why} — ${side}` },
    })
    if (outcome !== 'win') return
    const { x, y } = middle(position.king[position.turn], flip)
    env.fx.burst(x, y, [GOLD, '#fff', '#ff9800'], 40, 300)
  }

  function tap(x: number, y: number) {
    if (!table.humanTurn()) return
    if (promoPick.length) {
      const kind = PROMO_KINDS[ui.segHit(PROMO_BOX, PROMO_KINDS.length, x, y)]
      const choice = promoPick.find(m => promo(m) === kind)
      promoPick = []
      if (choice !== undefined) play(choice)
      return
    }
    const sq = squareUnder(x, y, flip)
    if (!sq) return
    const found = legal.filter(m => from(m) === sel && to(m) === sq)
    if (found.length > 1) promoPick = found
    else if (found.length) play(found[0])
    else if (legal.some(m => from(m) === sq)) {
      sel = sel === sq ? 0 : sq
      env.sfx('blip')
    } else if (sel) {
      sel = 0
      env.sfx('hit')
    }
  }

  const key: GameInstance['key'] = (code, down, e) => {
    // With a piece in hand, Escape lets go of it; otherwise it leaves the game.
    if (code === 'Escape' && down && sel) {
      e.preventDefault?.()
      letGo()
    } else table.instance.key(code, down, e)
  }

  function draw(ctx: Ctx) {
    drawBackground(env, ui)
    table.drawToolbar()
    drawBoard(ui, flip)
    drawPosition(ctx, ui, { position, legal, last: moves.at(-1), glides, sel, flip, active: table.humanTurn() })
    SEATS.forEach((at, i) => {
      const color = (i === 0) === flip ? WHITE : BLACK
      table.drawSeat(at, color)
      drawSeat(env, ui, position, at, seatOf(color))
    })
    drawMoves(env, ui, texts)
    drawRecord(env, table.record, table.match.mode === 1)
    if (promoPick.length) drawPromotion(env, ui, position.turn)
    table.drawBanner()
  }

  function seatOf(color: number) {
    const { mode, diff } = table.match
    const side = color === WHITE ? 'white' : 'black'
    if (mode === 1) return { color, name: color === WHITE ? 'White' : 'Black', sub: side }
    if (color !== table.cpu) return { color, name: 'You', sub: side }
    const busy = table.turn === color && !table.decided && !glides.length
    return { color, name: 'CPU', sub: MEDIUM_NAMES[diff], thinking: busy ? thinking(table.clock) : undefined }
  }

  table.newGame()
  return { ...table.instance, key, draw }
}

Arcade.register({
  id: 'chess',
  title: 'Chess',
  category: 'Board & Card',
  icon: '♞',
  color: '#8e6e53',
  description:
    'Full chess: castling, en passant, promotion, repetition draws. Three CPU levels (you alternate colours) or pass-and-play.',
  controls: 'Tap a piece to see its legal moves, then tap a highlighted square. U = undo, N = new game.',
  startScreen: false,
  create,
})
