/** Moles and bombs with their top at (x, y), and what hits them. */
import { type Ctx, centreText, disc, fillBox, oval, stops, stroke, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { emoji, stamp } from '../../../kit/paint/stamp'
import { type Item, type Kind, SINK } from '../rules'

/**
 * The colours in which one kind of mole differs from another; a kind without an entry in COATS,
 * such as mole or helmet, wears BROWN.
 */
type Coat = { light: string; dark: string; belly: string; paw: string }
const BROWN: Coat = { light: '#b07a4a', dark: '#70431f', belly: '#e3b98a', paw: '#f0b8a0' }
const COATS: Partial<Record<Kind, Coat>> = {
  gold: { light: '#ffe06a', dark: '#d18b0c', belly: '#fff3b8', paw: '#ffcf9a' },
  clock: { light: '#8ff0d0', dark: '#2f9f86', belly: '#e2fff5', paw: '#ffc9c0' },
}

const BODY = { w: 84, h: 130 }
/** Room around a body for ears and whiskers. */
const ROOM = { w: 120, h: 160 }

/** `look` is the way from the mole to what it watches, `t` the clock of whatever moves. */
export function drawMole(ctx: Ctx, x: number, y: number, item: Item, t: number, look: Point) {
  const { type, hit, hp, wobble } = item
  const gold = type === 'gold'
  const coat = COATS[type] ?? BROWN
  ctx.save()
  // The origin moves to the middle of the body, since a stamp is painted around its own centre;
  // the wobble therefore turns the mole about that point.
  ctx.translate(x, y + BODY.h / 2)
  // The wobble counts down from 0.3 to 0, so the sine runs back through 18 radians, nearly three
  // swings, and the mole ends upright without a jump.
  if (wobble > 0) ctx.rotate(0.12 * Math.sin(60 * wobble))
  if (hit) squash(ctx, item)
  // The name has to tell apart whatever paintMole varies: coat, dial and dazed face. A helmet mole
  // shares 'mole', because its helmet is drawn on top afterwards.
  const kind = `${COATS[type] ? type : 'mole'}${hit ? ' dazed' : ''}`
  stamp(ctx, kind, ROOM.w, ROOM.h, own => paintMole(own, coat, hit, type === 'clock'))
  // Back to the top of the head, from which the parts below are measured; wobble and squash still
  // apply to them.
  ctx.translate(0, -BODY.h / 2)
  // Adding x shifts the blink by column: for holes at x 200, 400 and 600 the remainders by 2.3 are
  // 2.2, 2.1 and 2.0, so the columns blink one after the other.
  if (!hit) drawEyes(ctx, look, t + x)
  if (type === 'clock') drawHands(ctx, t)
  // The first blow takes hp from 2 to 1, so the helmet vanishes here just as loseHelmet sends one
  // flying.
  if (hp > 1) drawHelmet(ctx, 0, 6, 0)
  if (hit) drawStars(ctx, t)
  ctx.restore()
  // Drawn after the restore because the sparkles take x and y on the canvas, not from the mole's
  // head.
  if (gold && !hit) drawSparkles(ctx, x, y, t)
}

/** Wider and lower, about the line on which the mole is cut off by the ground. */
function squash(ctx: Ctx, { hitT }: Item) {
  // Grows from 0 at the blow to 1 after 0.08 seconds: with hitT at 0.26 it is 0.5, which makes the
  // mole 1.09 times as wide and 0.875 times as high.
  const k = Math.min(1, (SINK - hitT) / 0.08)
  // A struck mole's top lies 100 * hitT / SINK - 10 above the ground, as drawItem places it, so
  // the 100 and the 10 must stay the same in both. Half the body comes off because the origin is
  // in its middle: 25 at the moment of the blow.
  const ground = 100 * (hitT / SINK) - 10 - BODY.h / 2
  ctx.translate(0, ground)
  ctx.scale(1 + 0.18 * k, 1 - 0.25 * k)
  ctx.translate(0, -ground)
}

function paintMole(ctx: Ctx, { light, dark, belly, paw }: Coat, dazed: boolean, clock: boolean) {
  // Moves the origin from the stamp's centre to the top of the head, so that 0 to 130 runs down
  // the body.
  ctx.translate(0, -BODY.h / 2)
  ctx.fillStyle = dark
  for (const side of [-1, 1]) disc(ctx, 34 * side, 16, 9)
  ctx.fillStyle = paw
  for (const side of [-1, 1]) disc(ctx, 35 * side, 16, 5)
  ctx.fillStyle = stops(ctx.createRadialGradient(-14, 22, 6, 0, 50, 85), { 0: light, 1: dark })
  fillBox(ctx, -BODY.w / 2, 0, BODY.w, BODY.h, BODY.w / 2)
  stroke(ctx, 'rgba(50,25,10,0.45)', 2)
  oval(ctx, 0, 88, 27, 31, belly)
  // A lock of hair.
  ctx.strokeStyle = dark
  ctx.lineWidth = 3
  ctx.beginPath()
  for (const lean of [-6, 1, 7]) {
    ctx.moveTo(0, 3)
    ctx.quadraticCurveTo(lean / 2, -5, lean, -7)
  }
  ctx.stroke()
  paintFace(ctx, belly, dazed)
  if (clock) paintDial(ctx)
  ctx.fillStyle = paw
  ctx.strokeStyle = 'rgba(90,40,20,0.5)'
  ctx.lineWidth = 1.5
  for (const side of [-1, 1]) {
    for (const finger of [-6, 0, 6]) {
      oval(ctx, 36 * side + finger, 77 - Math.abs(finger) / 3, 4.5, 8)
      // Strokes the path that oval has just left behind, so it has to follow each finger before
      // the next one replaces the path.
      ctx.stroke()
    }
  }
}

function paintFace(ctx: Ctx, muzzle: string, dazed: boolean) {
  oval(ctx, 0, 44, 20, 13, muzzle)
  fillBox(ctx, -6, 50, 12, 9, 2, '#fff')
  stroke(ctx, '#5a3418', 1.5)
  ctx.beginPath()
  ctx.moveTo(0, 50)
  ctx.lineTo(0, 58)
  ctx.moveTo(-13, 47)
  ctx.quadraticCurveTo(0, 55, 13, 47)
  ctx.stroke()
  oval(ctx, 0, 38, 9, 6.5, '#ff7f8f')
  disc(ctx, -3, 36, 2, 'rgba(255,255,255,0.75)')
  ctx.strokeStyle = 'rgba(60,35,20,0.65)'
  ctx.beginPath()
  for (const side of [-1, 1]) {
    for (const rise of [-4, 0, 4]) {
      ctx.moveTo(15 * side, 44 + rise / 2)
      ctx.lineTo(37 * side, 43 + 1.4 * rise)
    }
  }
  ctx.stroke()
  // Crossed eyes stand still and can be part of the stamp; open ones follow the hammer and blink,
  // so drawEyes adds them on each frame.
  if (!dazed) return
  ctx.strokeStyle = '#2b1608'
  ctx.lineWidth = 3.5
  ctx.beginPath()
  for (const eye of [-16, 16]) {
    ctx.moveTo(eye - 5, 20)
    ctx.lineTo(eye + 5, 30)
    ctx.moveTo(eye + 5, 20)
    ctx.lineTo(eye - 5, 30)
  }
  ctx.stroke()
}

function drawEyes(ctx: Ctx, look: Point, t: number) {
  // With the hammer exactly at the mole's top the distance is 0; dividing by 1 instead leaves the
  // pupils centred rather than NaN.
  const far = Math.hypot(look.x, look.y) || 1
  // Shut for a moment every two seconds or so.
  const open = t % 2.3 < 0.1 ? 0.15 : 1
  for (const eye of [-16, 16]) {
    oval(ctx, eye, 25, 7.5, 9 * open, '#fff')
    // The direction alone counts, not the distance: a look of (30, 40) shifts the pupil by 1.8 and
    // 2.4. A shift of at most 3 keeps an open eye's pupil inside the white.
    oval(ctx, eye + (3 * look.x) / far, 25 + (3 * look.y) / far, 4, 4.8 * open, '#23130a')
  }
}

const DIAL = { y: 76, r: 15 }

function paintDial(ctx: Ctx) {
  disc(ctx, 0, DIAL.y, DIAL.r + 2, '#1f7a68')
  disc(ctx, 0, DIAL.y, DIAL.r - 1, '#fff')
  ctx.fillStyle = '#1f7a68'
  for (let i = 0; i < 12; i++) {
    const angle = (TAU * i) / 12
    // Sine for x and minus cosine for y start at the top and go clockwise; every third mark, where
    // i % 3 is 0, is the larger.
    disc(ctx, 11 * Math.sin(angle), DIAL.y - 11 * Math.cos(angle), i % 3 ? 0.7 : 1.5)
  }
}

function drawHands(ctx: Ctx, t: number) {
  ctx.strokeStyle = '#123c35'
  ctx.lineWidth = 2.2
  ctx.lineCap = 'round'
  ctx.beginPath()
  // Length and radians per second of each hand: the short one goes round in about 9 seconds, the
  // long one in about 1.3. They show haste, not the time left.
  for (const [length, rate] of [
    [6, 0.7],
    [10, 5],
  ]) {
    ctx.moveTo(0, DIAL.y)
    ctx.lineTo(length * Math.sin(rate * t), DIAL.y - length * Math.cos(rate * t))
  }
  ctx.stroke()
}

/** A miner's helmet with a lamp; the point is the middle of its brim's upper edge. */
export function drawHelmet(ctx: Ctx, x: number, y: number, angle: number) {
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(angle)
  stamp(ctx, 'helmet', 110, 80, own => {
    own.fillStyle = upright(own, -26, 6, '#f0f5fa', '#76869a')
    own.strokeStyle = '#48566a'
    own.lineWidth = 2
    own.beginPath()
    own.moveTo(-41, 4)
    own.bezierCurveTo(-41, -36, 41, -36, 41, 4)
    own.closePath()
    own.fill()
    own.stroke()
    fillBox(own, -48, 1, 96, 8, 4)
    own.stroke()
    own.strokeStyle = 'rgba(255,255,255,0.7)'
    own.lineWidth = 3
    own.beginPath()
    own.arc(0, 12, 36, 3.8, 4.4)
    own.stroke()
    disc(own, 0, -9, 11, '#48566a')
    disc(own, 0, -9, 8, '#ffe98a')
    disc(own, -2, -11, 3.5, '#fff')
  })
  ctx.restore()
}

function drawStars(ctx: Ctx, t: number) {
  for (let i = 0; i < 3; i++) {
    // The three stars keep a third of a turn apart on a flat ellipse about the head, one lap
    // taking about 0.9 seconds.
    const angle = 7 * t + (TAU * i) / 3
    stamp(
      ctx,
      'daze',
      24,
      24,
      own => {
        emoji(own, '★', 18)
        // From now on paint lands only where the star already is, so the rectangle turns the glyph
        // yellow whatever its own colour. On the shared canvas this mode would wipe out everything
        // else.
        own.globalCompositeOperation = 'source-in'
        own.fillStyle = '#ffe14a'
        own.fillRect(-12, -12, 24, 24)
      },
      42 * Math.cos(angle),
      -2 + 10 * Math.sin(angle),
    )
  }
}

function drawSparkles(ctx: Ctx, x: number, y: number, t: number) {
  ctx.fillStyle = '#fffbe0'
  centreText(ctx, '18px sans-serif')
  const spots = [
    [-40, 8],
    [38, 30],
    [-30, 62],
    [20, -8],
  ]
  spots.forEach(([dx, dy], i) => {
    // Each spot shows for half of its cycle, out of step with the others. Without the lower bound
    // a negative alpha would be ignored by the canvas, and the spot would keep its predecessor's.
    ctx.globalAlpha = Math.max(0, Math.sin(5 * t + 1.7 * i))
    ctx.fillText('✦', x + dx, y + dy)
  })
  ctx.globalAlpha = 1
}

export function drawBomb(ctx: Ctx, x: number, y: number, t: number) {
  stamp(ctx, 'bomb', 100, 120, paintBomb, x, y + 50)
  // Two unrelated rates make the spark look irregular. The radius stays between 1 and 9, which
  // matters because a canvas arc refuses a negative one.
  const flicker = 5 + 2.5 * Math.sin(37 * t) + 1.5 * Math.sin(61 * t)
  for (const [r, color] of [
    [flicker + 4, 'rgba(255,140,40,0.45)'],
    [flicker, '#ffb13d'],
    [flicker / 2, '#fffbe0'],
  ] as const) {
    // The spark sits on the end of the fuse, which paintBomb draws to (21, 4) below the bomb's
    // top; move both together.
    disc(ctx, x + 21, y + 3, r, color)
  }
}

function paintBomb(ctx: Ctx) {
  ctx.translate(0, -50)
  ctx.strokeStyle = '#d9c39a'
  ctx.lineWidth = 4
  ctx.beginPath()
  ctx.moveTo(4, 18)
  ctx.quadraticCurveTo(8, 2, 21, 4)
  ctx.stroke()
  fillBox(ctx, -9, 12, 20, 12, 3, '#3a3d49')
  ctx.fillStyle = stops(ctx.createRadialGradient(-14, 38, 3, 0, 56, 42), {
    0: '#7d8394',
    0.35: '#33363f',
    1: '#0d0e13',
  })
  disc(ctx, 0, 56, 38)
  ctx.fillStyle = '#ff4545'
  centreText(ctx, '40px "DejaVu Sans", sans-serif')
  // The selector asks for the plain sign, not for the coloured picture.
  ctx.fillText('☠\ufe0e', 0, 57)
}

/** A mallet held at the point; it comes down to the left as the angle grows. */
export function drawHammer(ctx: Ctx, x: number, y: number, angle: number) {
  ctx.save()
  ctx.translate(x, y)
  // At the resting angle of -0.5 the mallet leans 0.1 radians to the right, and at the end of a
  // blow, near 0.6, a full radian to the left.
  ctx.rotate(-angle - 0.4)
  stamp(ctx, 'hammer', 110, 170, own => {
    own.fillStyle = upright(own, -40, 62, '#e2aa62', '#a4662a')
    own.strokeStyle = '#5f3714'
    own.lineWidth = 2
    fillBox(own, -6, -40, 12, 102, 6)
    own.stroke()
    fillBox(own, -40, -72, 80, 40, 10, upright(own, -72, -32, '#ff7a6b', '#b3261e'))
    own.stroke()
    own.fillStyle = '#ffd766'
    own.fillRect(-29, -71, 7, 38)
    own.fillRect(22, -71, 7, 38)
    fillBox(own, -18, -67, 36, 6, 3, 'rgba(255,255,255,0.4)')
  })
  ctx.restore()
}
