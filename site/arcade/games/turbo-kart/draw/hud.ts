import type { Env } from '../../../contract'
import { disc, fillBox } from '../../../kit/basics/draw'
import { clamp } from '../../../kit/basics/number'
import { textIn } from '../../../kit/basics/text'
import { countShown, PLACES, type Race, standing } from '../race'
import { LAPS } from '../tracks'
import type { View } from './view'

const PLACE_COLORS = ['#ffd84f', '#dfe6f0', '#e0a060', '#fff']
const SIGNS = { boost: '⚡', oil: '🛢️', rocket: '🚀' }
const HINT = 'Up = gas · Left/Right steer · hold Space in a turn to drift → turbo · X = item'

export function drawHud(env: Env, race: Race, view: View) {
  const { ctx, W, H, text } = env
  const panel = (x: number, y: number, w: number, h: number) => {
    fillBox(ctx, x, y, w, h, 10, 'rgba(10,10,24,0.68)')
  }
  const [player] = race.karts
  const place = standing(race).indexOf(player)
  panel(8, 8, 270, 64)
  textIn(env, 74, PLACES[place], 22, 41, 36, PLACE_COLORS[place], 'left')
  text(`Lap ${Math.min(LAPS, player.lap + 1)}/${LAPS}`, 104, 29, 17, '#fff', 'left')
  text(`${(player.done?.time ?? race.time).toFixed(1)}s`, 104, 53, 15, '#b9c4d6', 'left')
  textIn(env, 82, `${Math.max(0, Math.trunc(Math.round(player.speed) / 3))} km/h`, 266, 41, 17, '#7dffb0', 'right')

  panel(W - 84, 8, 76, 76)
  text(player.item ? SIGNS[player.item] : '—', W - 46, player.item ? 39 : 46, 32)
  if (player.item) text('X / tap', W - 46, 70, 12, '#ffd84f')

  panel(W - 176, H - 136, 168, 128)
  drawMap(env, race)

  if (race.count > 0) {
    const left = countShown(race.count)
    text(left || 'GO!', W / 2, H / 2 - 60, 80, left ? '#fff' : '#7dffb0')
  }
  if (player.done) {
    panel(W / 2 - 170, H / 2 - 190, 340, 110)
    text(`FINISH — ${PLACES[player.done.place]}`, W / 2, H / 2 - 152, 34, PLACE_COLORS[player.done.place])
    text(`${player.done.time.toFixed(2)} s`, W / 2, H / 2 - 110, 22)
  }
  if (race.count <= 3 && view.hintT > 0) {
    ctx.globalAlpha = Math.min(1, view.hintT)
    panel(8, H - 42, W - 192, 34)
    textIn(env, W - 212, HINT, W / 2 - 88, H - 25, 14, '#fff')
    ctx.globalAlpha = 1
  }
}

function drawMap({ ctx, W, H }: Env, { track: { path }, karts }: Race) {
  const xs = path.map(({ x }) => x)
  const ys = path.map(({ y }) => y)
  const [left, top] = [Math.min(...xs), Math.min(...ys)]
  const scale = Math.min(150 / (Math.max(...xs) - left), 110 / (Math.max(...ys) - top))
  const mapX = (x: number) => W - 167 + scale * (x - left)
  const mapY = (y: number) => H - 127 + scale * (y - top)
  ctx.strokeStyle = 'rgba(255,255,255,0.65)'
  ctx.lineWidth = 5
  ctx.lineJoin = 'round'
  ctx.beginPath()
  for (const { x, y } of path) ctx.lineTo(mapX(x), mapY(y))
  ctx.closePath()
  ctx.stroke()
  // The player's dot lies on top. A kart far off the track shows at the edge of the map.
  for (const { x, y, col, ai } of [...karts].reverse()) {
    disc(ctx, clamp(mapX(x), W - 168, W - 16), clamp(mapY(y), H - 128, H - 16), ai ? 4 : 5, col[0])
  }
}
