/** What a floor holds: blocks, gems and snow critters. */
import { type Ctx, disc, fillBox, oval, polygon, shade, upright } from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { BH, BW, type Critter, type Floor, type Gem, gemAt, ICE } from '../tower'

/**
 * Indexed by the k of a gem, which must stay within this list; the burst for a taken gem uses all
 * three.
 */
export const GEMS = ['#ffd84f', '#ff5ad1', '#7dffb0']
/** Blocks of ice differ in their cracks. */
const KINDS = 3

export function drawBlocks(ctx: Ctx, { cells, y }: Floor, i: number) {
  cells.forEach((cell, col) => {
    if (!cell) return
    const x = BW * (col + 0.5)
    // Depends only on column and floor, so a block keeps its cracks from frame to frame. 31 sets
    // the floors apart.
    const kind = Math.floor(KINDS * hash(col + 31 * i))
    // The name has to tell apart all that the painter draws differently, here the kind.
    if (cell === ICE) stamp(ctx, `ice ${kind}`, BW, BH, own => ice(own, kind), x, y + BH / 2)
    else stamp(ctx, 'steel', BW, BH, steel, x, y + BH / 2)
  })
}

function ice(ctx: Ctx, kind: number) {
  fillBox(ctx, -20, -12, 40, 24, 4, '#5f9fd0')
  fillBox(ctx, -19, -11, 38, 22, 3.5, upright(ctx, -11, 11, '#d9f3ff', '#8ccbf0'))
  ctx.strokeStyle = 'rgba(255,255,255,0.75)'
  ctx.lineWidth = 1.6
  ctx.beginPath()
  // Points as x and y in turn, one list for each kind; KINDS has to match their number.
  const cracks = [
    [-13, 6, -7, 1, -8, -4, 2, 1],
    [4, 8, 8, 2, 14, 3, 9, -3],
    [-4, 8, 1, 3, -2, -1, 11, 6],
  ][kind]
  // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
  for (let n = 0; n < cracks.length; n += 2) ctx.lineTo(cracks[n], cracks[n + 1])
  ctx.stroke()
  fillBox(ctx, 6 - 9 * kind, -5, 9, 3, 1.5, 'rgba(255,255,255,0.55)')
  // Snow has settled on top.
  fillBox(ctx, -20, -12, 40, 5, 2.5, '#fff')
  // No colour is given: both lumps take the white of the snow before them, so they have to follow
  // it directly.
  disc(ctx, -12 + 8 * kind, -8, 3)
  disc(ctx, 14 - 5 * kind, -8.5, 3)
}

function steel(ctx: Ctx) {
  fillBox(ctx, -20, -12, 40, 24, 3, '#2f1d14')
  fillBox(ctx, -18, -10, 36, 20, 2, upright(ctx, -10, 10, '#a87650', '#6d4630'))
  ctx.fillStyle = 'rgba(255,226,190,0.4)'
  ctx.fillRect(-16, -9, 32, 2)
  ctx.fillStyle = 'rgba(40,20,12,0.35)'
  ctx.fillRect(-18, -1, 36, 2)
  for (const x of [-14, 14]) {
    for (const y of [-5, 5.5]) {
      disc(ctx, x, y, 2.3, '#3b2418')
      // A smaller light spot, up and to the left, makes the rivet look raised.
      disc(ctx, x - 0.5, y - 0.6, 1.2, '#d8a67c')
    }
  }
}

export function drawGem(ctx: Ctx, floor: Floor, gem: Gem, t: number) {
  if (gem.got) return
  const color = GEMS[gem.k]
  const { x, y } = gemAt(floor, gem)
  // Adding x to the phase keeps gems side by side from bobbing in step.
  const bob = y + 3 * Math.sin(3 * t + x)
  glow(ctx, x, bob, 24 + 2 * Math.sin(5 * t + x), color)
  stamp(ctx, `gem ${gem.k}`, 28, 32, own => diamond(own, color), x, bob)
}

function diamond(ctx: Ctx, color: string) {
  // Reaches 1.5 further than the coloured diamond on all four points, which leaves a dark rim.
  polygon(ctx, 'rgba(20,20,50,0.6)', 0, -13.5, 11.5, 0, 0, 13.5, -11.5, 0)
  polygon(ctx, color, 0, -12, 10, 0, 0, 12, -10, 0)
  polygon(ctx, shade(color, 90), 0, -12, -10, 0, -3, 0)
  polygon(ctx, shade(color, -60), 10, 0, 0, 12, 3, 0)
  polygon(ctx, shade(color, 45), 0, -12, 3, 0, -3, 0)
}

/** A ball of snow in a bad mood. */
export function drawCritter(ctx: Ctx, x: number, y: number, { dir, ph, alive, yOff, fall }: Critter) {
  // A beaten critter is still drawn until fall has run down to 0.
  if (!alive && fall <= 0) return
  const squash = alive ? 0.09 * Math.sin(9 * ph) : 0
  ctx.save()
  // Alive, the origin is at the feet, so the squash keeps them on the floor. Beaten, it is 14
  // higher, at the middle of the ball, so the critter spins around itself.
  ctx.translate(x, y + yOff - (alive ? 0 : 14))
  if (alive) {
    oval(ctx, 0, -0.5, 14, 2.5, 'rgba(20,50,100,0.3)')
  } else ctx.rotate(9 * (1 - fall) * dir)
  // Width and height change in opposite ways, by up to 0.09. A negative dir also mirrors the
  // critter, which is painted looking right.
  ctx.scale(dir * (1 + squash), 1 - squash)
  // Brings the living one's middle up to the same 14 that the beaten one already has.
  if (alive) ctx.translate(0, -14)
  stamp(ctx, 'critter', 48, 44, paintCritter)
  ctx.restore()
}

function paintCritter(ctx: Ctx) {
  ctx.fillStyle = '#4f7fb4'
  for (const x of [-7, 7]) {
    // The feet end at 14 below the middle, the distance that drawCritter lifts the ball by.
    fillBox(ctx, x - 5, 9, 11, 5, 2.5)
  }
  // Tufts of frozen fur.
  ctx.fillStyle = '#b9dcf5'
  // Base and tip of each tuft: the tips fan outward. They are drawn before the ball, so that it
  // overlaps them.
  for (const [x, tip] of [
    [-8, -13],
    [0, -1],
    [7, 9],
  ]) {
    polygon(ctx, x - 5, -9, tip, -20, x + 5, -9)
  }
  disc(ctx, 0, 0, 14.5, '#5f8fc2')
  disc(ctx, 0, 0, 13.2, upright(ctx, -13, 13, '#ffffff', '#bfe0f7'))
  disc(ctx, 2, -2, 2.6, '#17264a')
  disc(ctx, 9, -2, 2.6)
  disc(ctx, 2.8, -2.9, 0.9, '#fff')
  disc(ctx, 9.8, -2.9, 0.9)
  ctx.strokeStyle = '#17264a'
  ctx.lineWidth = 1.8
  ctx.beginPath()
  ctx.moveTo(-1.5, -7.5)
  ctx.lineTo(4, -5.5)
  ctx.moveTo(12, -7)
  ctx.lineTo(8, -5.5)
  ctx.moveTo(2, 5.5)
  // The middle of the curve is pulled above its ends, so the mouth turns down.
  ctx.quadraticCurveTo(5.5, 3, 9, 5.5)
  ctx.stroke()
}
