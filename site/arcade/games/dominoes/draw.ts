/*
 * Paints the dominoes screen from a Game: the background, the setup panel, and the table with its
 * seats, hands, boneyard and chain. For the table, the chain's layout and the set of tiles in the
 * air are worked out once per frame and handed on, so that a flying tile is left out of its
 * resting place and painted later, above the table. Nothing here changes the Game; whoever owns it
 * moves its flights and its clocks. All drawing shares one canvas context, so a helper that lowers
 * the alpha puts it back.
 */
import type { Env } from '../../contract'
import { boxPath, type Ctx, fillBox, stroke } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import type { Point, Rect } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { CYAN, GOLD, GREEN, RED, SOFT } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { NORMAL_NAMES } from '../../kit/table/strengths'
import { feltTexture, woodGrain } from '../../kit/table/textures'
import { BONE, ghost, handPos, handRect, layout, type Placed, seatPanel, TB_NEW, TB_PASS, tileAt } from './places'
import { ends, isDecided, type Match, playsNow, stuckMove, type Tile } from './rules'
import { drawBack, drawTile } from './tile'

/**
 * Indexed by seat, as COLS is. Seat 0 is the human, and four entries allow for three opponents at
 * most.
 */
export const NAMES = ['You', 'Ada', 'Bruno', 'Cleo']
const COLS = [GREEN, '#ffb86b', '#7cc8ff', '#ff8ad8']
const yellow = (a: number) => `rgba(255,224,102,${a})`

/** A tile in the air, after `delay` seconds. It lies in a hand or in the chain already, but isn't shown there. */
type Flight = {
  /**
   * Must be the very object that the match holds, not a copy: hands, chain and flights are matched
   * by identity.
   */
  tile: Tile
  from: Point
  delay: number
  time: number
  /**
   * Counts from the launch, delay included. With delay 0.2 and time 0.22 the tile sets off at 0.2
   * and is there at 0.42.
   */
  t: number
  /** The hand it comes to; none on the way to the chain. */
  seat?: number
  /** The number that was on its upper half in the hand. */
  top: number
}

/** A match, and what the screen shows of it. */
export type Game = {
  match: Match
  flights: Flight[]
  /** The selected tile of the human's hand, or −1. */
  sel: number
  /** Seconds during which nothing goes on. */
  busy: number
  /** Who passed last, while that shows. */
  passed?: { seat: number; t: number }
  /** Seconds for which the result of the round has been up. */
  shown: number
  clock: number
}

/**
 * False while `busy` runs, so that highlights, ghosts and input wait until the tiles have landed.
 */
export const isHumanTurn = ({ match, busy }: Game) => !match.result && match.turn === 0 && busy <= 0
/**
 * Swings between 0 and 1 about once a second: a full cycle takes 2π / 6 ≈ 1.05 seconds.
 */
const pulse = (clock: number) => 0.5 + 0.5 * Math.sin(6 * clock)
const around = ({ x, y }: Point, w: number, h: number): Rect => ({ x: x - w / 2, y: y - h / 2, w, h })
export const scoreLine = ({ scores }: Match, between: string) =>
  scores.map((score, seat) => `${NAMES[seat]} ${score}`).join(between)

export function drawBackground(ui: Ui, W: number, H: number) {
  ui.blit('bg', 0, 0, W, H, c => {
    woodGrain(c, 0, 0, W, H, '#6b4423', 23)
    // The shadow is the felt's box moved 2 pixels right and 4 down, so it has to be painted before
    // the felt.
    fillBox(c, 14, 120, 772, 362, 22, 'rgba(0,0,0,0.35)')
    c.save()
    boxPath(c, 12, 116, 776, 362, 22)
    // Keeps the texture inside the rounded corners. The restore must lift the clip before the rims
    // are stroked, or what lies outside the felt would be cut off.
    c.clip()
    feltTexture(c, 12, 116, 776, 362, '#1e6b45', 4)
    c.restore()
    boxPath(c, 12, 116, 776, 362, 22)
    stroke(c, 'rgba(255,230,180,0.25)', 2)
    boxPath(c, 8, 112, 784, 370, 25)
    stroke(c, 'rgba(0,0,0,0.4)', 4)
  })
}

/** The setup screen's panel and heads; the choices follow from the kit. */
export function drawSetup({ ctx, W, H, text }: Env, ui: Ui) {
  ctx.fillStyle = 'rgba(5,8,12,0.45)'
  ctx.fillRect(0, 0, W, H)
  ui.panel(180, 70, 440, 450, 0.88)
  text('Dominoes', 400, 112, 36, '#ffe3b0', 'center', 'Georgia, serif')
  const flat = [
    [6, 6],
    [6, 3],
    [3, 5],
    [5, 1],
  ]
  // Neighbours touch with equal numbers, as in a real chain, and the upright double 1 closes it on
  // the right.
  flat.forEach(([a, b], i) => {
    drawTile(ctx, { x: 296 + 44 * i, y: 140, w: 40, h: 20 }, a, b)
  })
  drawTile(ctx, { x: 472, y: 136, w: 20, h: 40 }, 1, 1)
}

export function drawTable(env: Env, ui: Ui, game: Game) {
  const { match, flights, clock, shown } = game
  const beat = pulse(clock)
  const mine = isHumanTurn(game)
  const inAir = new Set(flights.map(({ tile }) => tile))
  const places = layout(match.chain)

  drawBackground(ui, env.W, env.H)
  for (const place of places) {
    // Skipped until its flight has ended, or it would show twice.
    if (inAir.has(place.tile)) continue
    const last = place.tile === match.last && !match.result
    drawTile(env.ctx, place, place.first, place.second, last && yellow(0.8))
  }
  if (mine) drawGhosts(env, game, beat)
  drawEnds(env, match)
  drawSeats(env, ui, game, inAir)
  drawBar(env, ui, match)
  drawBoneyard(env, ui, game, beat)
  drawHand(env, ui, game, inAir, beat)
  // A flight still in its delay is shown nowhere, which makes a deal appear tile by tile.
  for (const flight of flights) if (flight.t >= flight.delay) drawFlight(env.ctx, match, flight, places)
  // Stands between rounds only. Once the match is decided, the ending that the caller draws takes
  // over.
  if (match.result && !isDecided(match)) drawResult(env, ui, match, shown, beat)
}

/** Where the selected tile can go. */
function drawGhosts({ ctx, text }: Env, { match, sel }: Game, beat: number) {
  const { chain, hands } = match
  if (!chain.center) text('Lead a tile', 400, 300, 18, 'rgba(255,255,255,0.4)')
  ctx.globalAlpha = 0.35 + 0.3 * beat
  // A tile that fits both ends has two plays, so it gets two ghosts. The index counts in
  // `hands[0]` because this runs on the human's turn alone.
  for (const { i, side } of playsNow(match)) {
    if (i !== sel) continue
    const place = ghost(chain, hands[0][i], side)
    drawTile(ctx, place, place.first, place.second, GREEN)
  }
  // The alpha would otherwise carry over to whatever is drawn next.
  ctx.globalAlpha = 1
}

function drawEnds({ ctx, text }: Env, { chain, result }: Match) {
  const open = ends(chain)
  if (!open || result) return
  fillBox(ctx, 22, 446, 150, 28, 8, 'rgba(0,0,0,0.3)')
  text(`Open ends: ${open.L} · ${open.R}`, 97, 460, 13, '#e7f5ea')
}

/** The computer players. Their tiles are open once the round is over. */
function drawSeats({ ctx, text }: Env, ui: Ui, { match, busy, passed }: Game, inAir: Set<Tile>) {
  const { hands, scores, turn, result } = match
  for (let seat = 1; seat < hands.length; seat++) {
    const { x, y, w, h } = seatPanel(seat, hands.length)
    const active = !result && turn === seat
    ui.panel(x, y, w, h, active ? 0.75 : 0.5)
    if (active) {
      boxPath(ctx, x, y, w, h, 12)
      stroke(ctx, COLS[seat], 2)
    }
    text(NAMES[seat], x + 34, y + 18, 15, COLS[seat])
    text(plural(scores[seat], 'pt'), x + 34, y + 40, 13, SOFT)
    // `i` counts the tiles in the air too, so the others keep their places while one is on its
    // way.
    hands[seat].forEach((tile, i) => {
      if (inAir.has(tile)) return
      const at = around(handPos(match, seat, i), 16, 32)
      if (result) drawTile(ctx, at, tile.a, tile.b)
      else drawBack(ctx, at)
    })
    // A recent pass goes before the thinking dots, which also wait for `busy` to run out.
    if (passed?.seat === seat) text('PASS', x + w - 40, y + 29, 16, RED)
    else if (active && busy <= 0) text('…', x + w - 20, y + 29, 20)
  }
}

function drawBar({ text }: Env, ui: Ui, match: Match) {
  const { round, rules } = match
  ui.panel(10, 8, 300, 38, 0.5)
  text(`Round ${round}  ·  first to ${rules.target}  ·  ${NORMAL_NAMES[rules.diff]}`, 160, 27, 14, SOFT)
  ui.button(TB_NEW, '⟳ New', { disabled: isDecided(match) })
}

/** The boneyard, lit when the human has to draw, or the button to pass when it is empty. */
function drawBoneyard({ ctx, text }: Env, ui: Ui, game: Game, beat: number) {
  const { match } = game
  const { x, y, w, h } = BONE
  const count = match.bone.length
  // Falsy unless the human is to move and has no play; then it is 'draw' or 'pass'.
  const stuck = isHumanTurn(game) && !playsNow(match).length && stuckMove(match)
  ui.panel(x, y, w, h, 0.45)
  // Two rows of seven at most; a larger boneyard shows in the count alone. Back 9 lies in column 2
  // of row 1, at x 704, y 534.
  for (let i = 0; i < Math.min(14, count); i++) {
    drawBack(ctx, { x: 676 + 14 * (i % 7), y: 500 + 34 * Math.floor(i / 7), w: 18, h: 30 })
  }
  text(`Boneyard ${count}`, 726, 578, 12, stuck === 'draw' ? '#ffe066' : '#cfd8ea')
  if (stuck === 'draw') {
    boxPath(ctx, x, y, w, h, 12)
    stroke(ctx, yellow(0.5 + 0.5 * beat), 3)
  }
  if (stuck === 'pass') ui.button(TB_PASS, 'Pass', { on: true })
}

function drawHand({ ctx, text }: Env, ui: Ui, game: Game, inAir: Set<Tile>, beat: number) {
  const { match, sel } = game
  const hand = match.hands[0]
  const mine = isHumanTurn(game)
  // Empty off turn, so no tile is marked as playable while others move.
  const playable = new Set(mine ? playsNow(match).map(({ i }) => i) : [])
  const hovered = tileAt(ui.pointerX, ui.pointerY, hand.length)
  text(`You · ${plural(match.scores[0], 'pt')}`, 90, 494, 14, COLS[0])
  hand.forEach((tile, i) => {
    if (inAir.has(tile)) return
    // The lift below changes this rectangle in place, so handRect must return a fresh one for each
    // call.
    const at = handRect(i, hand.length)
    const can = playable.has(i)
    if (i === sel) at.y -= 12
    else if (can && i === hovered) at.y -= 6
    const mark = i === sel ? CYAN : can && `rgba(124,255,154,${0.6 + 0.4 * beat})`
    drawTile(ctx, at, tile.a, tile.b, mark, mine && !can)
  })
}

function drawFlight(ctx: Ctx, match: Match, flight: Flight, places: readonly Placed[]) {
  const { tile, from, seat, t, delay, time, top } = flight
  // The argument stays from 0 to 1: the caller holds flights back during their delay, and finished
  // ones are dropped from the list.
  const k = ease((t - delay) / time)
  const glide = (to: Point) => ({ x: lerp(from.x, to.x, k), y: lerp(from.y, to.y, k) })
  if (seat !== undefined) {
    // Looked up anew each frame, since the place depends on the hand as it stands now.
    const at = glide(handPos(match, seat, match.hands[seat].indexOf(tile)))
    if (seat > 0) drawBack(ctx, around(at, 16, 32))
    else if (k < 0.5) drawBack(ctx, around(at, 34, 68))
    else drawTile(ctx, around(at, 34, 68), tile.a, tile.b)
    return
  }
  const place = places.find(one => one.tile === tile)
  if (!place) return
  const { x, y, w, h, first, second } = place
  const at = glide({ x: x + w / 2, y: y + h / 2 })
  const flat = w > h
  // The short side, going from the 34 pixels used for the human's hand to the size in the chain.
  const size = lerp(34, Math.min(w, h), k)
  // It leaves the hand upright and turns on its way.
  const turn = first === top ? (flat ? 0.5 : 0) : flat ? -0.5 : 1
  ctx.save()
  ctx.translate(at.x, at.y)
  // `turn` counts half turns and fades out as `k` reaches 1. A flat tile whose first number was on
  // top starts a quarter turn clockwise, which puts its left half up; an upright one with the
  // other number on top starts upside down.
  ctx.rotate(turn * Math.PI * (1 - k))
  // Centred on the origin, which translate has put at the middle of the tile, so that it spins in
  // place.
  drawTile(ctx, around({ x: 0, y: 0 }, flat ? 2 * size : size, flat ? size : 2 * size), first, second)
  ctx.restore()
}

/** Between two rounds. */
function drawResult({ ctx, text }: Env, ui: Ui, match: Match, shown: number, beat: number) {
  const { winner, blocked, points } = match.result!
  // A tie is undefined and the human is 0, both falsy, so the tie has to be tested first.
  const title =
    winner === undefined
      ? 'Blocked — tied low count'
      : winner
        ? `${blocked ? 'Blocked — ' : ''}${NAMES[winner]} wins the round`
        : blocked
          ? 'Blocked — you win the round'
          : 'Domino! You win the round'
  // Fades in over a quarter of a second: `shown` 0.1 gives 0.4, and at 0 the panel can't be seen
  // yet.
  ctx.globalAlpha = Math.min(1, 4 * shown)
  ui.panel(200, 190, 400, 160, 0.88)
  text(title, 400, 220, 20, winner === 0 ? GREEN : '#ffd9a0')
  text(winner === undefined ? 'No points scored' : `+${plural(points, 'point')}`, 400, 252, 17, GOLD)
  text(scoreLine(match, '   ·   '), 400, 286, 14, SOFT)
  text('Tap to deal the next round', 400, 322, 13, `rgba(255,255,255,${0.5 + 0.4 * beat})`)
  ctx.globalAlpha = 1
}
