/*
 * Paints a whole frame of the tower from the game and the view, and changes neither. The backdrop
 * comes first, then floors, critters and climber in tower coordinates moved by the camera, and at
 * last the snow, the warning glow and the score line in screen coordinates. Height grows towards
 * negative y, so higher floors have smaller y.
 */
import type { Env } from '../../../contract'
import { fillBox, upright } from '../../../kit/basics/draw'
import { stamp } from '../../../kit/paint/stamp'
import { helpStrip } from '../../../kit/play/hud'
import { type Game, H } from '../rules'
import { FH, type Floor, W } from '../tower'
import { drawBackdrop, drawSnow } from './backdrop'
import { drawClimber } from './climber'
import { drawBlocks, drawCritter, drawGem } from './things'
import type { View } from './view'

const HELP = 'Jump (Up/Space/tap) to smash the ice above, then hop through the hole!'
/** Half the width of the widest figure. */
const REACH = 30

export function makePainter(env: Env) {
  const { ctx, text } = env

  /** Draws at x, and on the other side as well while a part has gone round the tower. */
  function around(x: number, draw: (x: number) => void) {
    draw(x)
    // A figure at x = 10 is drawn again at W + 10, so the part cut off at the left edge shows at
    // the right.
    if (x < REACH) draw(x + W)
    if (x > W - REACH) draw(x - W)
  }

  function floorSign({ y }: Floor, i: number) {
    fillBox(ctx, 4, y + 2, 40, 20, 6, 'rgba(10,22,56,0.82)')
    text(i, 24, y + 13, 16, '#ffe9a8')
  }

  /** A red glow at the lower edge while the view rises by itself. */
  function danger({ scroll }: Game, t: number) {
    if (!scroll) return
    ctx.globalAlpha = 0.6 + 0.3 * Math.sin(5 * t)
    stamp(
      ctx,
      'danger',
      W,
      60,
      own => {
        // The painter works around its own centre; the last two arguments put that centre 30 above
        // the lower edge.
        own.fillStyle = upright(own, -30, 30, 'rgba(255,50,70,0)', 'rgba(255,50,70,0.75)')
        own.fillRect(-W / 2, -30, W, 60)
      },
      W / 2,
      H - 30,
    )
    ctx.globalAlpha = 1
  }

  function headsUp({ topFloor, lives }: Game, { best, hintT }: View) {
    fillBox(ctx, 8, 8, 330, 30, 9, 'rgba(8,14,36,0.76)')
    fillBox(ctx, W - 118, 8, 110, 30, 9)
    text('TOWER CLIMB', 20, 24, 15, '#a5d8ff', 'left')
    text(`Floor ${topFloor}`, 192, 24, 18, '#fff')
    // Aligned right, so the hearts grow to the left. repeat throws on a negative count: lives must
    // not go below 0.
    text('♥'.repeat(lives), 326, 24, 20, '#ff6b81', 'right')
    text(`Best ${Math.max(best.value, topFloor)}`, W - 63, 24, 17)
    helpStrip(env, hintT, HELP, 67)
  }

  return (game: Game, view: View) => {
    const { camY, floors, climber, dying, respawnInv } = game
    const { t } = view
    drawBackdrop(ctx, camY, view)
    ctx.save()
    ctx.translate(0, -camY)
    // camY + H is the lower edge of the view. One floor more is taken at each end, for things that
    // reach beyond their own floor.
    const first = Math.max(0, Math.floor(-(camY + H) / FH) - 1)
    const last = Math.min(floors.length - 1, Math.floor(-camY / FH) + 1)
    for (let i = first; i <= last; i++) {
      const floor = floors[i]
      drawBlocks(ctx, floor, i)
      if (i && i % 5 === 0) floorSign(floor, i)
      for (const gem of floor.gems) drawGem(ctx, floor, gem, t)
    }
    // A loop of its own, so that no block or gem of a later floor covers a critter.
    for (let i = first; i <= last; i++) {
      for (const critter of floors[i].enemies) {
        around(critter.x, x => drawCritter(ctx, x, floors[i].y, critter))
      }
    }
    // Hidden in every odd step, so the climber flickers: dying at 0.1 gives 1 and hides him, 0.2
    // gives 2 and shows him. With both at 0 he stays visible.
    const hidden = dying > 0 ? Math.floor(12 * dying) % 2 : Math.floor(14 * respawnInv) % 2
    if (!hidden) around(climber.x, x => drawClimber(ctx, x, climber.y, climber, view))
    ctx.restore()
    drawSnow(ctx, camY, t)
    danger(game, t)
    headsUp(game, view)
  }
}
