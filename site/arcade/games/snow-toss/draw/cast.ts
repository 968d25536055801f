/*
 * Paints the figures and things of the snow fight: the ball, the throwers behind the mounds, the
 * player and the cocoa. The draw functions turn game state into a pose, place a stamped body and
 * add by hand what moves, such as arms, a held ball or steam. The paint functions draw the still
 * bodies around an origin of their own and know nothing of the game. Many calls in them give no
 * colour and rely on the fill or stroke set just before, so their order matters.
 */
import {
  type Ctx,
  disc,
  fillBox,
  oval,
  polygon,
  roundLine,
  shade,
  stops,
  stroke,
  upright,
} from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { stamp } from '../../../kit/paint/stamp'
import { type Game, GY, type Thrower } from '../rules'

const COATS = ['#e2574c', '#3fa66b', '#8e5fc7', '#e8993a', '#d65a96']
const SKIN = '#ffd2ad'
const BLUE = '#2f7fd6'
const PLAYER_X = 98
/** Seconds before its throw that a thrower begins to wind up. */
const WINDUP = { kid: 0.45, helmet: 0.45, snowman: 0.4 }

export function drawBall(ctx: Ctx, x: number, y: number, r: number) {
  stamp(
    ctx,
    `ball ${r}`,
    2 * r + 4,
    2 * r + 4,
    own => {
      // The bright centre sits up and to the left of the middle, so the ball looks lit from there.
      own.fillStyle = stops(own.createRadialGradient(-0.3 * r, -0.4 * r, 0, 0, 0, r), {
        0: '#ffffff',
        0.6: '#eef6ff',
        1: '#a3c4e6',
      })
      disc(own, 0, 0, r)
      stroke(own, 'rgba(85,125,175,0.7)', 1)
    },
    x,
    y,
  )
}

// The other side, looking to the left. Their feet never show.

/** `top` is where the hat ends. */
export function drawKid(ctx: Ctx, x: number, top: number, enemy: Thrower, flinch: number) {
  const { type, state, timer, color, hp } = enemy
  // Picks one of three poses: winding up with a ball over the head, arm flung forward after a
  // throw, or arm at rest. A helmet in state 'up' with timer 0.3 is winding, as 0.3 is below 0.45.
  // A thrower without hp never shows the flung arm.
  const winding = state === 'up' && timer < WINDUP[type]
  const thrown = state === 'lowering' && hp > 0 && timer > 0
  const dazed = hp <= 0
  ctx.save()
  // A hit shakes the figure by up to 3 pixels. Below a flinch of 0.2 the shake shrinks, to half at
  // 0.1, and at 0 the figure stands still.
  ctx.translate(x + 3 * Math.sin(60 * flinch) * Math.min(1, 5 * flinch), top)
  if (type === 'snowman') {
    // The key holds all that changes the painting, so a new input of paintSnowman belongs in it
    // too. The 60 here undoes the shift by -60 in the painter, which leaves y = 0 at `top`.
    stamp(ctx, `snowman ${dazed}`, 90, 130, own => paintSnowman(own, dazed), 0, 60)
    const hand = winding ? { x: 30, y: 12 } : thrown ? { x: -32, y: 36 } : { x: 27, y: 62 }
    const shoulder = winding || !thrown ? 13 : -13
    // Halfway between the hand and a point near the shoulder, then nudged: a winding arm has its
    // elbow at (20, 37).
    const elbow = { x: (hand.x + 10) / 2, y: (hand.y + 52) / 2 + (winding ? 5 : -2) }
    roundLine(ctx, '#6b4326', 3.5, shoulder, 48, elbow.x, elbow.y, hand.x, hand.y)
    roundLine(ctx, '#6b4326', 2, hand.x - 4, hand.y - 5, hand.x, hand.y, hand.x + 5, hand.y - 4)
    if (winding) drawBall(ctx, hand.x, hand.y - 9, 9)
  } else {
    const coat = COATS[color]
    const helmet = type === 'helmet'
    stamp(ctx, `kid ${coat} ${helmet} ${dazed}`, 70, 130, own => paintKid(own, coat, helmet, dazed), 0, 60)
    const hand = winding ? { x: 21, y: 14 } : thrown ? { x: -27, y: 46 } : { x: 17, y: 68 }
    const elbow = { x: thrown ? -18 : 19, y: winding ? 32 : 52 }
    roundLine(ctx, shade(coat, 18), 9, thrown ? -8 : 11, 47, elbow.x, elbow.y, hand.x, hand.y)
    disc(ctx, hand.x, hand.y, 5.5, '#3b4a63')
    if (winding) drawBall(ctx, hand.x, hand.y - 9, 7)
  }
  ctx.restore()
}

function paintKid(ctx: Ctx, coat: string, helmet: boolean, dazed: boolean) {
  ctx.translate(0, -60)
  fillBox(ctx, -17, 38, 34, 80, 12, upright(ctx, 38, 118, shade(coat, 12), shade(coat, -45)))
  stroke(ctx, 'rgba(30,30,60,0.35)', 1.5)
  ctx.fillStyle = '#fff2d0'
  for (const y of [56, 68, 80]) disc(ctx, -5, y, 1.8)
  disc(ctx, 0, 22, 14.5, SKIN)
  // Outlines the head, whose path disc has just left, in the style of the coat's outline.
  ctx.stroke()
  // The face lies left of the head's middle, which turns the kid towards the player.
  paintFace(ctx, -5, 22, dazed)
  fillBox(ctx, -14, 34, 28, 8, 4, '#fff2d0')
  fillBox(ctx, 6, 37, 8, 19, 3)
  ctx.strokeStyle = 'rgba(90,70,40,0.35)'
  ctx.stroke()
  if (helmet) paintHelmet(ctx)
  else paintWool(ctx, shade(coat, -35), 0, 17, 15)
}

/** A wool hat with a pompom, its brim in the middle of (x, y). */
function paintWool(ctx: Ctx, color: string, x: number, y: number, r: number) {
  ctx.fillStyle = color
  ctx.beginPath()
  // From PI to TAU is the upper half of the circle, as y grows downwards.
  ctx.arc(x, y, r, Math.PI, TAU)
  ctx.fill()
  ctx.strokeStyle = 'rgba(255,255,255,0.22)'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  for (const k of [-0.5, 0, 0.5]) {
    // The ribs draw together towards the top: with r = 15 the outer ones start 9.75 from the
    // middle and end 2.25 from it.
    ctx.moveTo(x + k * r * 1.3, y)
    ctx.quadraticCurveTo(x + k * r, y - 0.7 * r, x + 0.3 * k * r, y - r)
  }
  ctx.stroke()
  fillBox(ctx, x - r - 2, y - 4, 2 * r + 4, 7, 3.5, '#ffffff')
  disc(ctx, x, y - r, 0.3 * r)
}

function paintHelmet(ctx: Ctx) {
  ctx.fillStyle = upright(ctx, 0, 20, '#cfd8e2', '#74808f')
  ctx.strokeStyle = '#46505e'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  ctx.arc(0, 17, 17, Math.PI, TAU)
  // Adds the flat lower edge, so that the outline runs all the way round.
  ctx.closePath()
  ctx.fill()
  ctx.stroke()
  fillBox(ctx, -20, 14, 40, 5, 2.5)
  ctx.stroke()
  ctx.strokeStyle = 'rgba(255,255,255,0.75)'
  ctx.lineWidth = 2.5
  ctx.beginPath()
  ctx.arc(0, 17, 12.5, 3.6, 4.4)
  ctx.stroke()
  ctx.strokeStyle = '#46505e'
  ctx.lineWidth = 2
  // The strap, from the rim down to the chin.
  ctx.beginPath()
  ctx.moveTo(12, 18)
  ctx.quadraticCurveTo(11, 33, 1, 36)
  ctx.stroke()
}

/** Two eyes and a mouth around the point; `dazed` crosses the eyes out. */
function paintFace(ctx: Ctx, x: number, y: number, dazed: boolean) {
  // Both styles and the line width stay changed afterwards, so callers set their own colours again
  // before they paint on.
  ctx.strokeStyle = ctx.fillStyle = '#2b2233'
  ctx.lineWidth = 1.8
  for (const eye of [x - 4, x + 5]) {
    if (dazed) {
      ctx.beginPath()
      ctx.moveTo(eye - 2.5, y - 2.5)
      ctx.lineTo(eye + 2.5, y + 2.5)
      ctx.moveTo(eye + 2.5, y - 2.5)
      ctx.lineTo(eye - 2.5, y + 2.5)
      ctx.stroke()
    } else disc(ctx, eye, y, 1.9)
  }
  ctx.beginPath()
  // The upper half of a circle gives a drooping mouth; the arc from 0.3 to 2.8 is a lower part and
  // gives a smile.
  if (dazed) ctx.arc(x, y + 9, 3, Math.PI, TAU)
  else ctx.arc(x, y + 5, 4, 0.3, 2.8)
  ctx.stroke()
  disc(ctx, x + 9, y + 5, 3, 'rgba(255,105,105,0.45)')
}

function paintSnowman(ctx: Ctx, dazed: boolean) {
  ctx.translate(0, -60)
  // From the bottom up, so that each ball overlaps the one below it.
  for (const [y, r] of [
    [92, 25],
    [54, 19],
    [23, 14],
  ]) {
    ctx.fillStyle = stops(ctx.createRadialGradient(-0.4 * r, y - 0.4 * r, 1, 0, y, r), {
      0: '#ffffff',
      0.6: '#edf5fd',
      1: '#a9c7e5',
    })
    disc(ctx, 0, y, r)
    stroke(ctx, 'rgba(85,125,175,0.6)', 1.2)
  }
  ctx.fillStyle = '#29303c'
  for (const y of [48, 57, 66]) disc(ctx, -8, y, 2)
  fillBox(ctx, -16, 9, 32, 4, 2)
  fillBox(ctx, -10, -2, 20, 13, 2)
  ctx.fillStyle = '#e2574c'
  ctx.fillRect(-10, 5, 20, 4)
  fillBox(ctx, -14, 34, 28, 6, 3)
  fillBox(ctx, 5, 36, 7, 17, 3)
  paintFace(ctx, -3, 20, dazed)
  polygon(ctx, '#ff8a2a', -4, 21, -22, 25, -4, 27)
}

// The player

/** `low`: how far the player has ducked, from 0 to 1. */
export function drawPlayer(ctx: Ctx, { charging, power, throwAnim, hurtT }: Game, low: number, t: number) {
  ctx.save()
  ctx.beginPath()
  // Cuts off whatever sinks below the snow, which is how ducking hides the legs.
  ctx.rect(0, 0, 220, GY + 3)
  ctx.clip()
  const shake = hurtT > 0 ? 4 * Math.sin(70 * hurtT) : 0
  // The origin is at the feet. A full duck lowers them by 50, and the slight bobbing stops once
  // the player is halfway down.
  ctx.translate(PLAYER_X + shake, GY + 50 * low + (low < 0.5 ? 0.8 * Math.sin(2.4 * t) : 0))
  // A negative angle tips the body to the left, away from the throw, and further with more power.
  if (charging) ctx.rotate(-0.1 * power)
  const hurt = hurtT > 0
  stamp(ctx, `player ${hurt}`, 90, 150, own => paintPlayer(own, hurt), 0, -65)
  const back = 18 * power
  // Charging wins over a throw that is still shown. The hand goes back with power, from (-18, -92)
  // at 0 to (-36, -97.4) at 1.
  const hand = charging ? { x: -18 - back, y: -92 - 0.3 * back } : throwAnim > 0 ? { x: 32, y: -80 } : { x: 20, y: -46 }
  const elbow = charging ? { x: -14, y: -72 } : throwAnim > 0 ? { x: 18, y: -74 } : { x: 17, y: -60 }
  // The arm lies outside the stamp and misses its red tint, so it takes a redder colour of its
  // own.
  roundLine(ctx, hurt ? '#ff7a6a' : '#4f9bea', 11, 3, -70, elbow.x, elbow.y, hand.x, hand.y)
  disc(ctx, hand.x, hand.y, 6.5, '#d8433c')
  if (charging) {
    // Only a full charge makes the ball tremble.
    const tremble = power === 1 ? 1.2 * Math.sin(50 * t) : 0
    drawBall(ctx, hand.x - 3 + tremble, hand.y - 9, 7)
  }
  // Ends the clip, shift and lean, so the drift below stays put while the player ducks or shakes.
  ctx.restore()
  // The snow in which the player stands, and kneels.
  stamp(
    ctx,
    'drift',
    90,
    24,
    own => {
      oval(own, 0, 2, 38, 7, '#ffffff')
    },
    PLAYER_X - 4,
    GY + 3,
  )
}

function paintPlayer(ctx: Ctx, hurt: boolean) {
  ctx.translate(0, 65)
  for (const x of [-10, 8]) {
    fillBox(ctx, x - 7, -36, 14, 28, 4, '#34405e')
    fillBox(ctx, x - 8, -13, 20, 13, 5, '#6a4128')
  }
  fillBox(ctx, -21, -82, 40, 56, 13, upright(ctx, -82, -26, '#4f9bea', '#1d5cab'))
  stroke(ctx, 'rgba(20,35,75,0.4)', 1.5)
  fillBox(ctx, -22, -34, 42, 8, 4, 'rgba(255,255,255,0.9)')
  ctx.fillStyle = '#ffd84a'
  for (const y of [-66, -54, -42]) disc(ctx, 6, y, 2)
  disc(ctx, 0, -98, 17, SKIN)
  ctx.stroke()
  // The player looks to the right.
  ctx.save()
  // paintFace draws a face that looks left. Mirrored, its x of -6 lands at 6.
  ctx.scale(-1, 1)
  paintFace(ctx, -6, -99, hurt)
  ctx.restore()
  fillBox(ctx, -16, -86, 32, 9, 4.5, '#d8433c')
  fillBox(ctx, -25, -84, 13, 8, 4)
  fillBox(ctx, -29, -80, 8, 20, 3)
  paintWool(ctx, BLUE, 0, -104, 18)
  if (!hurt) return
  // Tints only pixels that are already painted, so the red keeps to the figure. It needs a canvas
  // that holds nothing else, or the scene behind would turn red as well.
  ctx.globalCompositeOperation = 'source-atop'
  ctx.fillStyle = 'rgba(255,50,50,0.45)'
  ctx.fillRect(-60, -160, 120, 200)
  ctx.globalCompositeOperation = 'source-over'
}

export function drawCocoa(ctx: Ctx, { x, y }: Point, t: number) {
  const bob = 2 * Math.sin(4 * t)
  ctx.strokeStyle = 'rgba(255,255,255,0.8)'
  ctx.lineWidth = 2
  ctx.lineCap = 'round'
  ctx.beginPath()
  for (const dx of [-4, 3]) {
    ctx.moveTo(x + dx, y + bob - 14)
    // The steam changes with t and so stays out of the stamp. Each wisp rises from 14 to 31.5
    // pixels above the cup's middle.
    for (let i = 1; i <= 5; i++) ctx.lineTo(x + dx + 2.5 * Math.sin(i + 5 * t + dx), y + bob - 14 - 3.5 * i)
  }
  ctx.stroke()
  stamp(
    ctx,
    'cocoa',
    44,
    40,
    own => {
      own.strokeStyle = '#b5302c'
      own.lineWidth = 4
      own.beginPath()
      // Drawn before the cup, which then covers the ends of the handle.
      own.arc(10, 0, 5.5, -1.5, 1.6)
      own.stroke()
      fillBox(own, -11, -9, 21, 20, 4, upright(own, -10, 12, '#f2665b', '#b5302c'))
      oval(own, -0.5, -8, 9.5, 3.5, '#6b3d22')
      fillBox(own, -6, -12, 6, 5, 2, '#ffffff')
      fillBox(own, 1, -11, 6, 5, 2)
      own.font = 'bold 11px sans-serif'
      own.textAlign = 'center'
      own.fillText('+', -0.5, 7)
    },
    x,
    y + bob,
  )
}
