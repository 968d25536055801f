/*
 * Paints the desert at sunset and what passes through it. Sky, mesas, ground and cacti don't
 * depend on the game and are put together as one picture that drawScenery pastes. The tumbleweed
 * and the bird move, so drawVisitors paints them anew from the game's state, on top of that
 * picture. SUN decides more than the disc in the sky: mesas and cacti compare their x with it to
 * choose their bright side.
 */
import { type Ctx, disc, fillBox, oval, painted, paste, stops, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { stamp } from '../../../kit/paint/stamp'
import { type Game, GROUND, W } from '../rules'

const H = 600
const SUN = { x: W / 2, y: 372 }

/**
 * Painted from far to near, since each layer covers the foot of the one before. Sky and ground
 * meet at GROUND and together fill the whole canvas.
 */
const desert = painted(W, H, ctx => {
  paintSky(ctx)
  // Two mesas, the farther one paler.
  mesa(ctx, 170, 300, 130, '#a8466a', '#d0605a')
  mesa(ctx, 640, 268, 165, '#7c2f58', '#b84a50')
  paintGround(ctx)
  cactus(ctx, 60, 1)
  cactus(ctx, 735, 0.84)
})

export function drawScenery(ctx: Ctx) {
  paste(ctx, desert(), 0, 0)
}

function paintSky(ctx: Ctx) {
  ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, 0, GROUND), {
    0: '#2c1a4d',
    0.35: '#8a2f63',
    0.68: '#ee6c45',
    1: '#ffc861',
  })
  ctx.fillRect(0, 0, W, GROUND)
  ctx.fillStyle = stops(ctx.createRadialGradient(SUN.x, SUN.y, 30, SUN.x, SUN.y, 330), {
    0: 'rgba(255,240,170,0.95)',
    0.2: 'rgba(255,205,110,0.55)',
    1: 'rgba(255,170,80,0)',
  })
  ctx.fillRect(0, 0, W, GROUND)
  disc(ctx, SUN.x, SUN.y, 52, '#fff3c4')
  ctx.fillStyle = 'rgba(255,235,220,0.7)'
  // The offsets 40 and 80 give height and size other hash inputs than the position, so the three
  // don't rise and fall together.
  for (let i = 0; i < 26; i++) disc(ctx, W * hash(i), 50 + 110 * hash(i + 40), 0.6 + hash(i + 80))
  // Long clouds, lit from below.
  for (let i = 0; i < 9; i++) {
    const x = W * hash(i + 7)
    // Nine layers from 130 down to 322, alternating between a bright and a dark tint.
    const y = 130 + 24 * i
    const w = 130 + 150 * hash(i + 19)
    fillBox(ctx, x - w / 2, y, w, 5 + 4 * hash(i), 5, i % 2 ? 'rgba(255,190,130,0.28)' : 'rgba(110,35,85,0.22)')
    fillBox(ctx, x - w / 3, y - 5, w / 2, 7, 5)
  }
}

/**
 * The outline is given as offsets from the middle x, scaled by half the width, with heights
 * measured from the top down to GROUND.
 */
function mesa(ctx: Ctx, x: number, top: number, half: number, shadow: string, lit: string) {
  const edge = [
    [-half * 1.22, GROUND],
    [-half * 1.02, top + 70],
    [-half * 0.86, top + 62],
    [-half * 0.8, top + 6],
    [-half * 0.3, top],
    [half * 0.35, top + 4],
    [half * 0.78, top + 2],
    [half * 0.84, top + 58],
    [half * 1.05, top + 68],
    [half * 1.22, GROUND],
  ]
  // The sun stands between the two mesas.
  const sunny = x < SUN.x ? 1 : -1
  // The lit end faces the sun. The mesa at 170 brightens from 40 to 300, the one at 640 from 805
  // back to 475.
  ctx.fillStyle = stops(ctx.createLinearGradient(x - half * sunny, 0, x + half * sunny, 0), { 0: shadow, 1: lit })
  ctx.beginPath()
  // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
  for (const [dx, y] of edge) ctx.lineTo(x + dx, y)
  ctx.fill()
  ctx.save()
  // Clips to the outline just filled. The bands below are twice as wide as the mesa and are cut
  // off at its edge; restore lifts the clip again.
  ctx.clip()
  ctx.fillStyle = 'rgba(60,15,50,0.16)'
  for (let i = 0; i < 6; i++) ctx.fillRect(x - 2 * half, top + 14 + 22 * i, 4 * half, 5 + 4 * hash(i))
  ctx.fillStyle = 'rgba(60,15,50,0.2)'
  for (let i = 0; i < 9; i++) ctx.fillRect(x - half + 2 * half * hash(i + x), top, 3, 40 + 60 * hash(i))
  ctx.restore()
}

function paintGround(ctx: Ctx) {
  ctx.fillStyle = upright(ctx, GROUND, H, '#d98a4e', '#7c3f2c')
  ctx.fillRect(0, GROUND, W, H - GROUND)
  ctx.fillStyle = stops(ctx.createRadialGradient(SUN.x, GROUND, 10, SUN.x, GROUND, 260), {
    0: 'rgba(255,225,150,0.65)',
    1: 'rgba(255,200,110,0)',
  })
  ctx.fillRect(0, GROUND, W, H - GROUND)
  ctx.fillStyle = 'rgba(80,30,25,0.22)'
  // Lower streaks are nearer: they get longer with i and thicken from 1.5 to about 3.9.
  for (let i = 0; i < 18; i++) {
    const y = GROUND + 8 + 9 * i
    const w = 60 + 130 * hash(i + 3) + i * 4
    fillBox(ctx, (W + 100) * hash(i + 11) - 50 - w / 2, y, w, 1.5 + i / 7, 2)
  }
  for (let i = 0; i < 60; i++) {
    // One value sets both height and size, so pebbles grow towards the viewer: radius 0.8 near the
    // horizon, up to 3 at the front.
    const depth = hash(i + 500)
    ctx.fillStyle = i % 2 ? 'rgba(70,28,24,0.4)' : 'rgba(255,210,150,0.28)'
    disc(ctx, W * hash(i + 300), GROUND + 6 + 160 * depth, 0.8 + 2.2 * depth)
  }
}

function cactus(ctx: Ctx, x: number, size: number) {
  ctx.save()
  // The origin is the foot of the trunk, a little in front of the horizon, so size scales the
  // plant without lifting it off the ground.
  ctx.translate(x, GROUND + 16)
  ctx.scale(size, size)
  oval(ctx, 0, 0, 44, 6, 'rgba(60,20,20,0.35)')
  ctx.lineCap = ctx.lineJoin = 'round'
  // Trunk and both side arms as one path. Repeating it with other widths, colours and sideways
  // shifts builds up the whole plant.
  const arms = (color: string, width: number, dx: number) => {
    ctx.strokeStyle = color
    ctx.lineWidth = width
    ctx.beginPath()
    ctx.moveTo(dx, -4)
    ctx.lineTo(dx, -128)
    ctx.moveTo(dx, -46)
    ctx.lineTo(dx - 28, -50)
    ctx.lineTo(dx - 29, -88)
    ctx.moveTo(dx, -66)
    ctx.lineTo(dx + 26, -70)
    ctx.lineTo(dx + 27, -104)
    ctx.stroke()
  }
  arms('#1d3b2e', 20, 0)
  // Narrower than the dark pass before it, which leaves 2.5 of outline on each side.
  arms('#2f6144', 15, 0)
  // Ribs, and the sunny edge.
  arms('rgba(15,40,30,0.6)', 1.5, -3)
  // Left of the sun the right edge is lit. On the other side this line is dark, and the next one
  // adds the light on the left.
  arms(x < SUN.x ? 'rgba(255,190,110,0.55)' : 'rgba(15,40,30,0.6)', 1.8, 4)
  if (x > SUN.x) arms('rgba(255,190,110,0.55)', 1.8, -6)
  ctx.fillStyle = '#ff7fa0'
  for (const [fx, fy] of [
    [0, -139],
    [27, -114],
  ]) {
    disc(ctx, fx - 4, fy, 3.5)
    disc(ctx, fx + 4, fy, 3.5)
    disc(ctx, fx, fy - 3, 3.5)
  }
  ctx.restore()
}

export function drawVisitors(ctx: Ctx, { bird, tumble }: Game, t: number) {
  if (tumble.active) {
    const { x, y, r } = tumble
    // The angle drives the hops too: the weed touches the ground twice in each full turn.
    const lift = 14 * Math.abs(Math.sin(r))
    // Stays on the ground while the weed rises. At the full lift of 14 its half width drops from
    // 24 to 17 and its opacity from 0.35 to 0.175.
    oval(ctx, x, y + 4, 24 - lift / 2, 5, `rgba(60,20,20,${0.35 - lift / 80})`)
    ctx.save()
    ctx.translate(x, y - 18 - lift)
    ctx.rotate(r)
    stamp(ctx, 'tumbleweed', 60, 60, paintTumbleweed)
    ctx.restore()
  }
  // Comes after the tumbleweed, which must show with or without a bird.
  if (!bird) return
  const flap = 8 * Math.sin(20 * t)
  ctx.strokeStyle = '#1d0d22'
  ctx.lineWidth = 4.5
  ctx.lineCap = ctx.lineJoin = 'round'
  ctx.beginPath()
  // The wing tips swing by the full flap and the bends by half of it, while the body stays on its
  // point.
  ctx.moveTo(bird.x - 24, bird.y - 6 - flap)
  ctx.quadraticCurveTo(bird.x - 10, bird.y - 10 - flap / 2, bird.x, bird.y)
  ctx.quadraticCurveTo(bird.x + 10, bird.y - 10 - flap / 2, bird.x + 24, bird.y - 6 - flap)
  ctx.stroke()
}

/** Seven bent twigs. */
function paintTumbleweed(ctx: Ctx) {
  for (let i = 0; i < 7; i++) {
    // The turns add up, so the seven twigs spread evenly around the middle.
    ctx.rotate(TAU / 7)
    ctx.strokeStyle = i % 2 ? '#6e4722' : '#96683a'
    ctx.lineWidth = 2.6
    ctx.beginPath()
    // The arc stops short of a full circle and sits 8 off centre, so it reaches 22 from the
    // middle, within the stamp's 30.
    ctx.arc(8, 0, 14, 0.5, 5.2)
    ctx.stroke()
  }
}
