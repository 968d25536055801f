/** The tables beside the board. */
import type { Env } from '../../../contract'
import { type Ctx, fillBox, stroke } from '../../../kit/basics/draw'
import { dartsLeft, type Match, OPP, turnTotal, type Who } from '../match'
import { checkout, type Hit } from '../rules'

export const YELLOW = '#ffd84f'
export const GREEN = '#63e28b'
const SIDES = ['#4aa3ff', '#ff5a4f']
const GREY = '#a9a09a'

/** Doubles and trebles stand out. */
export const hitColor = ({ times }: Hit) => (times === 3 ? YELLOW : times === 2 ? GREEN : '#ffffff')

export function panelBox(ctx: Ctx, x: number, y: number, w: number, h: number, color: string) {
  fillBox(ctx, x, y, w, h, 12, color)
  stroke(ctx, 'rgba(255,255,255,0.16)', 1.5)
}

const BACK = 'rgba(16,10,8,0.78)'
const panel = ({ ctx }: Env, y: number, h: number, color = BACK) => panelBox(ctx, 590, y, 198, h, color)

export function drawPanels(env: Env, match: Match) {
  drawSide(env, match, 0, 18)
  drawSide(env, match, 1, 136)
  drawTurn(env, match)
  drawCheckout(env, match)
  drawLadder(env, match)
}

function drawSide(env: Env, { avg, thrower, rival, phase, rem }: Match, who: Who, y: number) {
  const { ctx, text } = env
  panel(env, y, 106, thrower === who && phase !== 'end' ? 'rgba(92,64,40,0.92)' : BACK)
  fillBox(ctx, 590, y + 10, 4, 86, 2, SIDES[who])
  const { name, icon } = who ? OPP[rival] : { name: 'You', icon: '🧑' }
  text(`${icon} ${name}`, 604, y + 20, 15, '#ffffff', 'left')
  text(rem[who], 689, y + 58, 46)
  const { points, darts } = avg[who]
  text(`3-dart avg ${darts ? ((3 * points) / darts).toFixed(1) : '—'}`, 689, y + 92, 12, '#d8cfc6')
}

function drawTurn(env: Env, match: Match) {
  const { ctx, text } = env
  panel(env, 258, 120)
  text(match.thrower ? 'Opponent darts' : 'Your darts', 689, 276, 14, '#e8dfd6')
  for (let i = 0; i < 3; i++) {
    const x = 602 + 60 * i
    const hit = match.turnHits[i]
    fillBox(ctx, x, 292, 54, 38, 8, hit ? 'rgba(255,255,255,0.16)' : 'rgba(255,255,255,0.07)')
    text(hit?.label ?? '·', x + 27, 312, 16, hit ? hitColor(hit) : GREY)
  }
  text(`Turn total: ${turnTotal(match)}`, 689, 352, 15)
}

function drawCheckout(env: Env, match: Match) {
  const { text } = env
  panel(env, 390, 72)
  text('Checkout', 689, 408, 13, '#e8dfd6')
  const rem = match.rem[match.thrower]
  const route = match.phase === 'end' ? undefined : checkout(rem, dartsLeft(match))
  if (route) text(route.map(({ label }) => label).join('  '), 689, 438, 20, GREEN)
  else text(rem > 170 ? 'Score big — T20' : 'No finish this turn', 689, 438, 13, '#d8cfc6')
}

function drawLadder(env: Env, { rival }: Match) {
  panel(env, 474, 108)
  env.text('Ladder', 689, 490, 13, '#e8dfd6')
  OPP.forEach(({ name }, i) => {
    const sign = i < rival ? '✔ ' : i === rival ? '▶ ' : '  '
    const color = i < rival ? GREEN : i === rival ? YELLOW : GREY
    env.text(sign + name, 606, 510 + 15 * i, 12, color, 'left')
  })
}
