import type { Env } from '../../../contract'
import { disc, fillBox, mix, polygon, ring } from '../../../kit/basics/draw'
import { plural, wrap } from '../../../kit/basics/number'
import { textIn } from '../../../kit/basics/text'
import { drawTrail } from '../../../kit/paint/light'
import { fadingText } from '../../../kit/play/hud'
import { type Game, GROUND, MEDALS, medalsFor } from '../rules'
import { makeSky, ZONES } from './sky'
import { drawDblPU, drawPlane, drawRing, drawShieldPU, drawStar, makePillars } from './things'
import { type View, ZONE_TIME } from './view'

const HELP = 'Stars +3 · chain CLOSE skims for combos · S = shield · x2 = double points'
const SHADE = 'rgba(8,14,40,0.7)'
const BLUE = '#a9dcff'

export function makePainter(env: Env) {
  const { ctx, text, W, H } = env
  const drawSky = makeSky(env)
  const drawPillar = makePillars(ctx)

  /** Readable on the bright skies too. */
  function label(words: string | number, x: number, y: number, size: number, color: string, align?: CanvasTextAlign) {
    text(words, x + 1.5, y + 2, size, SHADE, align)
    text(words, x, y, size, color, align)
  }

  function ground(way: number, stripe: string) {
    ctx.fillStyle = '#3b2a3a'
    ctx.fillRect(0, GROUND, W, H - GROUND)
    ctx.fillStyle = '#2c1f2e'
    ctx.fillRect(0, GROUND + 32, W, H - GROUND)
    ctx.fillStyle = stripe
    ctx.fillRect(0, GROUND, W, 13)
    ctx.fillStyle = 'rgba(255,255,255,0.28)'
    ctx.fillRect(0, GROUND, W, 3)
    ctx.fillStyle = 'rgba(0,0,0,0.2)'
    for (let x = -wrap(way, 40); x < W; x += 40) {
      polygon(ctx, x + 12, GROUND + 3, x + 30, GROUND + 3, x + 18, GROUND + 13, x, GROUND + 13)
    }
  }

  function headsUp(game: Game, view: View) {
    label(game.score, W / 2, 46, 52 + 10 * view.pop, '#fff')
    label(plural(game.passed, 'pillar'), W / 2, 86, 17, '#eef3ff')
    if (game.dbl > 0) label(`x2 POINTS · ${game.dbl} left`, 18, 26, 18, '#ffd84f', 'left')
    if (game.closeChain > 1) {
      label(`CLOSE CHAIN x${game.closeChain}`, 18, game.dbl > 0 ? 52 : 26, 18, '#ff9ad6', 'left')
    }
    if (game.shield) label('SHIELD', W - 18, 26, 18, BLUE, 'right')
    const next = MEDALS[medalsFor(game.passed)]
    if (next) label(`Next: ${next.name} at ${next.at}`, W - 16, 582, 16, next.color, 'right')
    fadingText(env, view.zoneT, `— ${ZONES[view.zone].name} skies —`, W / 2 + 1.5, 142, 30, SHADE)
    fadingText(env, view.zoneT, `— ${ZONES[view.zone].name} skies —`, W / 2, 140, 30, '#fff')
  }

  function startCard({ medals }: View) {
    label('TAP GLIDER', W / 2, 118, 62, '#fff')
    label('Tap / Space to flap', W / 2, 178, 25, '#ffe9a8')
    fillBox(ctx, 50, 372, 700, 150, 18, 'rgba(10,14,44,0.66)')
    textIn(env, 676, HELP, W / 2, 398, 16, '#dfe8ff')
    MEDALS.forEach(({ at, color }, i) => {
      const x = 220 + 120 * i
      const earned = i < medals.value
      ctx.globalAlpha = earned ? 1 : 0.3
      ctx.fillStyle = earned ? '#e0555b' : '#8f9ac0'
      for (const side of [-1, 1]) {
        polygon(ctx, x + 3 * side, 440, x + 18 * side, 419, x + 7 * side, 419, x - 5 * side, 440)
      }
      disc(ctx, x, 455, 21, earned ? color : '#8f9ac0')
      ring(ctx, { x, y: 455 }, 16, 'rgba(255,255,255,0.65)', 2.5)
      ctx.globalAlpha = earned ? 1 : 0.65
      text(at, x, 498, 18, earned ? color : '#cdd6f2')
    })
    ctx.globalAlpha = 1
  }

  return (game: Game, view: View) => {
    const { t, zone, zoneT, way } = view
    const before = zoneT > 0 ? (zone + ZONES.length - 1) % ZONES.length : zone
    const turned = 1 - zoneT / ZONE_TIME
    drawSky(view.scenery, before, zone, turned, t)
    for (const pillar of game.pillars) drawPillar(pillar)
    ground(way, mix(ZONES[before].ground, ZONES[zone].ground, turned))
    for (const ring of view.rings) drawRing(ctx, ring)
    for (const pillar of game.stars) drawStar(ctx, pillar, t)
    if (game.shieldPU) drawShieldPU(env, game.shieldPU, t)
    if (game.dblPU) drawDblPU(env, game.dblPU, t)
    ctx.save()
    ctx.translate(-way, 0)
    drawTrail(ctx, view.trail, 11, '#ffffff')
    ctx.restore()
    drawPlane(ctx, game, view)
    if (game.started) headsUp(game, view)
    else startCard(view)
  }
}
