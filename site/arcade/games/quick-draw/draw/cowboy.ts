/** A gunslinger, feet at (0, 0), looking to the right. */
import { type Ctx, disc, fillBox, line, oval, polygon, roundLine, shade, stops, stroke } from '../../../kit/basics/draw'
import { ease } from '../../../kit/basics/ease'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { GROUND, type Look, type Pose } from '../rules'

/** Everybody is drawn a little smaller, so that the hats stay below the messages. */
const SIZE = 0.93
/**
 * Size of the stamps for legs and body, which share one origin so that they line up.
 */
const ROOM = { w: 110, h: 220 }
const SKIN = '#e0ab7c'
const SHOULDER = { x: 4, y: -132 }
const HIP = { x: 12, y: -84 }
/** The revolver's muzzle, once it points at the opponent. */
const MUZZLE = { x: 62, y: -112 }

/**
 * What changes from frame to frame, as opposed to the colours in Look. The figure keeps no state
 * of its own; frame.ts builds a new stance for each side whenever it draws.
 */
export type Stance = {
  pose: Pose
  /** Seconds since the last shot of the duel. */
  since: number
  /** This one's gun has just gone off. */
  firing: boolean
  /** How nervous the fingers are, from 0 to 1. */
  nerves: number
  /**
   * Running clock for breath, blinking, trembling fingers and the flicker at the muzzle.
   */
  t: number
}

/**
 * Paints from back to front: shadow, legs, body, eye, hat, then the near arm. Everything is drawn
 * looking right, and a facing of -1 mirrors it, so offsets and rotations below need no second
 * version.
 */
export function drawCowboy(ctx: Ctx, x: number, facing: 1 | -1, look: Look, stance: Stance) {
  const { pose, since, t } = stance
  // Both colours are part of the stamp names, so different looks don't share a name.
  const name = `${look.shirt} ${look.hat}`
  ctx.save()
  ctx.translate(x, GROUND)
  ctx.scale(SIZE * facing, SIZE)
  stamp(ctx, 'cowboy shadow', 150, 20, paintShadow, -6, 3)
  // Leans back around the feet, reaching the full 0.12 radians after a sixth of a second. The
  // shadow is already painted and stays flat on the ground.
  if (pose === 'shot') ctx.rotate(-0.12 * Math.min(1, 6 * since))
  stamp(ctx, `cowboy legs ${name}`, ROOM.w, ROOM.h, own => paintLegs(own), 0, -95)
  // Breath moves everything above the belt.
  ctx.translate(0, pose === 'idle' ? 0.9 * Math.sin(2.1 * t + x) : 0)
  // The legs come before the breathing offset and so stand still. Adding x to the clock puts the
  // two figures out of step.
  stamp(ctx, `cowboy ${name}`, ROOM.w, ROOM.h, own => paintBody(own, look), 0, -95)
  drawEye(ctx, pose, t + x)
  // Rises from 0 to 1 at 0.275 seconds and is back at 0 after 0.55, so the hat jumps 26 up, tilts
  // and lands again.
  const startled = pose === 'shot' ? Math.max(0, Math.sin(Math.PI * Math.min(1, since / 0.55))) : 0
  ctx.save()
  ctx.translate(-6 * startled, -172 - 26 * startled)
  ctx.rotate(-0.5 * startled)
  stamp(ctx, `cowboy hat ${name}`, 90, 60, own => paintHat(own, look.hat))
  ctx.restore()
  if (pose === 'draw') drawAim(ctx, look, stance)
  else drawHangingArm(ctx, look, stance)
  ctx.restore()
}

function paintShadow(ctx: Ctx) {
  oval(ctx, 0, 0, 62, 7, 'rgba(60,20,20,0.35)')
}

/** Evening light on the side that faces the sun; only where something is painted already. */
function light(ctx: Ctx) {
  // With source-atop the tint lands on existing pixels, so this belongs at the end of a painter
  // working on a stamp's own canvas. On the scene itself it would colour the background too. The
  // bright end is the side the figure faces, which mirroring turns towards the middle for the
  // right-hand one.
  ctx.globalCompositeOperation = 'source-atop'
  ctx.fillStyle = stops(ctx.createLinearGradient(-24, 0, 26, 0), {
    0: 'rgba(50,10,50,0.3)',
    0.5: 'rgba(50,10,50,0)',
    0.7: 'rgba(255,170,80,0)',
    1: 'rgba(255,180,90,0.55)',
  })
  ctx.fillRect(-60, -240, 120, 300)
  // Back to the default, or later painting would be limited to what is already there.
  ctx.globalCompositeOperation = 'source-over'
}

function paintLegs(ctx: Ctx) {
  // Cancels the -95 at which drawCowboy places the stamp, so heights here count from the feet.
  ctx.translate(0, 95)
  // The darker leg comes first. The hips are 14 apart and the feet 30, which gives the wide stand.
  for (const [hip, foot, cloth] of [
    [-7, -17, '#39415a'],
    [7, 13, '#475072'],
  ] as const) {
    polygon(ctx, cloth, hip - 8, -84, hip + 8, -84, foot + 8, -26, foot - 7, -26)
    // A boot with its heel and spur.
    fillBox(ctx, foot - 8, -32, 16, 30, 3, '#4a2a16')
    fillBox(ctx, foot - 8, -10, 27, 9, 5)
    ctx.fillStyle = '#2a160b'
    ctx.fillRect(foot - 8, -2, 7, 3)
    ctx.fillRect(foot + 2, -2, 16, 2)
    ctx.fillStyle = '#6b4126'
    ctx.fillRect(foot - 9, -33, 18, 4)
    line(ctx, '#d8c07a', 1.5, foot - 8, -9, foot - 14, -10)
    disc(ctx, foot - 15, -10, 2.6, '#d8c07a')
  }
  light(ctx)
}

function paintBody(ctx: Ctx, { shirt }: Look) {
  ctx.translate(0, 95)
  // The far arm, with the fist at the belt.
  roundLine(ctx, shade(shirt, -25), 11, -13, -130, -25, -108, -17, -88)
  disc(ctx, -16, -86, 6, SKIN)
  polygon(ctx, shirt, -17, -141, 17, -141, 20, -130, 15, -80, -15, -80, -20, -130)
  const vest = shade(shirt, -42)
  for (const side of [-1, 1]) {
    polygon(ctx, vest, side * 10, -141, side * 19, -137, side * 16, -82, side * 4, -78, side * 7, -112)
  }
  ctx.strokeStyle = 'rgba(255,235,200,0.35)'
  ctx.lineWidth = 1.2
  ctx.beginPath()
  for (const side of [-1, 1]) {
    ctx.moveTo(side * 10, -141)
    ctx.lineTo(side * 7, -112)
    ctx.lineTo(side * 4, -79)
  }
  ctx.stroke()
  ctx.fillStyle = '#f3e6c8'
  for (const y of [-120, -108, -96]) disc(ctx, 0, y, 1.4)

  fillBox(ctx, -17, -86, 34, 9, 2, '#3a2010')
  fillBox(ctx, -5, -87, 11, 11, 2, '#ffd35a')
  ctx.fillStyle = '#8a5a10'
  ctx.fillRect(-2, -84, 5, 5)
  ctx.fillStyle = '#d9a84a'
  // Runs for x = -15, -12 and -9, which stays clear of the buckle starting at -5.
  for (let x = -15; x < -6; x += 3) ctx.fillRect(x, -84, 1.6, 5)

  // The neck goes under both the face, which overlaps its top, and the neckerchief, which hides
  // its lower end.
  ctx.fillStyle = shade(SKIN, -22)
  ctx.fillRect(-6, -150, 12, 12)
  fillBox(ctx, -13, -175, 27, 31, 11, SKIN)
  disc(ctx, 15, -158, 3.6)
  disc(ctx, -6, -158, 3.4, shade(SKIN, -35))
  fillBox(ctx, -2, -152, 16, 8, 4, 'rgba(70,40,25,0.35)')
  line(ctx, '#5a2c1a', 1.8, 6, -150, 13, -151)

  polygon(ctx, '#d5312b', -14, -146, 14, -146, 6, -131, 1, -126, -6, -133)
  polygon(ctx, '#a81f22', -13, -146, -24, -139, -20, -134, -11, -141)
  light(ctx)
}

/**
 * Drawn around its own origin, so that drawCowboy can lift and tilt it apart from the head.
 */
function paintHat(ctx: Ctx, color: string) {
  // Black hats need an edge against their own brim.
  const top = shade(color, 28)
  ctx.fillStyle = top
  ctx.beginPath()
  ctx.moveTo(-17, 1)
  ctx.bezierCurveTo(-18, -18, -13, -27, -6, -25)
  ctx.quadraticCurveTo(1, -20, 7, -25)
  ctx.bezierCurveTo(15, -26, 18, -16, 18, 1)
  ctx.fill()
  ctx.fillStyle = '#c99a3f'
  ctx.fillRect(-17, -5, 35, 4)
  ctx.fillStyle = shade(color, 12)
  ctx.beginPath()
  ctx.moveTo(-35, -6)
  ctx.quadraticCurveTo(0, 6, 37, -5)
  ctx.quadraticCurveTo(22, 7, 0, 7)
  ctx.quadraticCurveTo(-24, 7, -35, -6)
  ctx.fill()
  light(ctx)
}

function drawEye(ctx: Ctx, pose: Pose, t: number) {
  // Sets both colours at once: the crossed eye of someone shot is stroked, the others are filled.
  ctx.strokeStyle = ctx.fillStyle = '#25130a'
  ctx.lineWidth = 2
  ctx.lineCap = 'round'
  if (pose === 'shot') {
    ctx.beginPath()
    ctx.moveTo(4, -165)
    ctx.lineTo(10, -159)
    ctx.moveTo(10, -165)
    ctx.lineTo(4, -159)
    ctx.stroke()
    return
  }
  // Shut for a moment now and then.
  if (t % 3.1 < 0.09) ctx.fillRect(4, -162, 7, 1.5)
  else disc(ctx, 7, -162, 2.2)
}

function drawHangingArm(ctx: Ctx, { shirt }: Look, { pose, nerves, t }: Stance) {
  stamp(ctx, 'holster', 30, 50, paintHolster, HIP.x, HIP.y + 14)
  // A fast tremor multiplied by a slow wave that is cut off below 0. The fingers shake for about
  // 1.2 seconds, then rest as long. The result stays between -1 and 1 while nerves does.
  const twitch = pose === 'idle' ? nerves * Math.sin(19 * t) * Math.max(0, Math.sin(2.7 * t)) : 0
  const hand = { x: 21 + 1.5 * twitch, y: -92 + 2.5 * twitch }
  // Shoulder and elbow are fixed; the forearm follows the twitching hand.
  roundLine(ctx, shade(shirt, 14), 11, SHOULDER.x, SHOULDER.y, 15, -111, hand.x - 1, hand.y - 5)
  disc(ctx, hand.x, hand.y, 6, SKIN)
  roundLine(ctx, SKIN, 3, hand.x + 2, hand.y + 2, hand.x + 3, hand.y + 8 + 2 * twitch)
}

function paintHolster(ctx: Ctx) {
  // The leather is painted second and covers the lower end of this piece.
  fillBox(ctx, -3, -22, 8, 13, 3, '#8a5a34')
  polygon(ctx, '#5c3317', -7, -12, 7, -12, 4, 18, -3, 18)
  stroke(ctx, '#c58a4c', 1.2)
}

/** The arm with the revolver; the recoil throws it up. */
function drawAim(ctx: Ctx, { shirt }: Look, { since, firing, t }: Stance) {
  ctx.save()
  ctx.translate(SHOULDER.x, SHOULDER.y + 8)
  // No recoil while firing, because the flash below is drawn at the unturned muzzle. Afterwards
  // the arm comes down: at 0.3 seconds the value eased is about 0.86, at 0.6 it is 0.
  const recoil = firing ? 0 : ease((0.6 - since) / 0.35) * 0.25
  // A negative angle lifts the gun, around a point 8 below the shoulder.
  ctx.rotate(-recoil)
  ctx.translate(-SHOULDER.x, -SHOULDER.y - 8)
  stamp(ctx, 'revolver', 50, 30, paintRevolver, 46, MUZZLE.y)
  roundLine(ctx, shade(shirt, 14), 11, SHOULDER.x, SHOULDER.y, 20, -117, 31, -112)
  // The fist comes after the revolver and closes over its grip.
  disc(ctx, 37, -110, 6, SKIN)
  ctx.restore()
  if (!firing) return
  glow(ctx, MUZZLE.x + 6, MUZZLE.y, 46, '#ffb347')
  // The radius flickers between 10 and 16.
  disc(ctx, MUZZLE.x + 6, MUZZLE.y, 13 + 3 * Math.sin(70 * t), '#fff6c2')
}

function paintRevolver(ctx: Ctx) {
  polygon(ctx, '#7a4a25', -14, -2, -5, 0, -9, 12, -16, 10)
  ctx.fillStyle = '#9aa4b0'
  // The barrel ends at 16 and the stamp is centred on x = 46, which makes 62, the x of MUZZLE.
  // Moving one means moving the other.
  ctx.fillRect(-8, -4, 24, 5)
  ctx.fillRect(-14, -5, 12, 6)
  fillBox(ctx, -6, -5, 10, 8, 2, '#5d6672')
  ctx.fillStyle = '#e8eef5'
  ctx.fillRect(-8, -4, 24, 1.4)
  ctx.fillRect(13, -6, 2, 2)
}
