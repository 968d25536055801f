import type { Effects } from '../../contract'

const MOST_PARTICLES = 600
const FONT = 'system-ui, sans-serif'
/** Seconds that a floating text lives. */
const TEXT_LIFE = 0.9
/** Pixels a second. */
const RISE = 40
/** How fast a text comes to a new place: all but a third of the way in 1 / GLIDE seconds. */
const GLIDE = 25

type Particle = {
  x: number
  y: number
  vx: number
  vy: number
  gravity: number
  size: number
  left: number
  life: number
  color: string
  shape: 'circle' | 'square' | 'spark'
  angle: number
  spin: number
}

type FloatingText = {
  x: number
  y: number
  str: string
  color: string
  size: number
  left: number
  /** The width that it grows to, once it has found its place. */
  w?: number
  /** Pixels below its place that it is still shown, on its way there: what makes way for another glides. */
  behind: number
}

export type EffectsLayer = {
  /** What games see. */
  fx: Effects
  advance(dt: number): void
  /** How far this frame is shaken. */
  offset(): { x: number; y: number }
  /** Particles and texts, over the game's frame. */
  draw(ctx: CanvasRenderingContext2D): void
  /** Over everything, unshaken. */
  drawFlash(ctx: CanvasRenderingContext2D, w: number, h: number): void
}

/** `width` is the canvas's. */
export function makeEffects(width: number): EffectsLayer {
  let particles: Particle[] = []
  let texts: FloatingText[] = []
  let shakeLeft = 0
  /** Never lowered: after one strong shake, every later one of the run is at least as strong. */
  let amplitude = 0
  let flashLeft = 0
  let flashColor = '#fff'

  const fx: Effects = {
    burst(x, y, color = '#fff', count = 14, speed = 220, options = {}) {
      const colors = typeof color === 'string' ? [color] : color
      const { gravity = 400, size = 4, life = 0.7, shape = 'circle', up = 0 } = options
      const room = MOST_PARTICLES - particles.length
      for (let i = 0; i < Math.min(count || 14, room); i++) {
        const angle = Math.random() * Math.PI * 2
        const pace = (speed || 220) * (0.3 + 0.7 * Math.random())
        const lasts = life * (0.6 + 0.6 * Math.random())
        particles.push({
          x,
          y,
          vx: Math.cos(angle) * pace,
          vy: Math.sin(angle) * pace - up,
          gravity,
          size: size * (0.6 + 0.8 * Math.random()),
          left: lasts,
          life: lasts,
          color: colors[i % colors.length],
          shape,
          angle: 6 * Math.random(),
          spin: (Math.random() - 0.5) * 12,
        })
      }
    },
    text(x, y, str, color = '#fff', size = 22) {
      texts.push({ x, y, str: String(str), color, size, left: TEXT_LIFE, behind: 0 })
    },
    shake(amount = 6, seconds = 0.25) {
      amplitude = Math.max(amplitude, amount)
      shakeLeft = Math.max(shakeLeft, seconds)
    },
    flash(color = '#fff', seconds = 0.12) {
      flashColor = color
      flashLeft = seconds
    },
    clear() {
      particles = []
      texts = []
      shakeLeft = 0
      flashLeft = 0
    },
  }

  return {
    fx,
    advance(dt) {
      for (const particle of particles) {
        particle.left -= dt
        particle.vy += particle.gravity * dt
        particle.x += particle.vx * dt
        particle.y += particle.vy * dt
        particle.vx *= 0.99
        particle.angle += particle.spin * dt
      }
      particles = particles.filter(particle => particle.left > 0)
      for (const text of texts) {
        text.left -= dt
        text.y -= RISE * dt
        text.behind *= Math.exp(-GLIDE * dt)
      }
      texts = texts.filter(text => text.left > 0)
      shakeLeft = Math.max(0, shakeLeft - dt)
      flashLeft = Math.max(0, flashLeft - dt)
    },
    offset() {
      const reach = amplitude * Math.min(1, 4 * shakeLeft)
      const shift = () => (reach > 0 ? (Math.random() * 2 - 1) * reach : 0)
      return { x: shift(), y: shift() }
    },
    draw(ctx) {
      for (const particle of particles) drawParticle(ctx, particle)
      for (const [i, text] of texts.entries()) if (text.w === undefined) place(ctx, width, text, texts.slice(0, i))
      for (const text of texts) drawText(ctx, text)
      ctx.globalAlpha = 1
    },
    drawFlash(ctx, w, h) {
      if (flashLeft <= 0) return
      ctx.save()
      ctx.globalAlpha = Math.min(0.5, 4 * flashLeft)
      ctx.fillStyle = flashColor
      ctx.fillRect(0, 0, w, h)
      ctx.restore()
    },
  }
}

function drawParticle(ctx: CanvasRenderingContext2D, particle: Particle) {
  ctx.globalAlpha = Math.max(0, particle.left / particle.life)
  ctx.fillStyle = particle.color
  if (particle.shape === 'square') {
    ctx.save()
    ctx.translate(particle.x, particle.y)
    ctx.rotate(particle.angle)
    ctx.fillRect(-particle.size / 2, -particle.size / 2, particle.size, particle.size)
    ctx.restore()
  } else if (particle.shape === 'spark') {
    ctx.strokeStyle = particle.color
    ctx.lineWidth = Math.max(1, particle.size / 2)
    ctx.beginPath()
    ctx.moveTo(particle.x, particle.y)
    ctx.lineTo(particle.x - particle.vx * 0.04, particle.y - particle.vy * 0.04)
    ctx.stroke()
  } else {
    ctx.beginPath()
    ctx.arc(particle.x, particle.y, particle.size, 0, Math.PI * 2)
    ctx.fill()
  }
}

/** A new text finds its place within the canvas; older ones that it would lie over go above it, as far as there is room. */
function place(ctx: CanvasRenderingContext2D, width: number, text: FloatingText, older: FloatingText[]) {
  ctx.font = `900 ${text.size}px ${FONT}`
  // It grows by a fifth.
  const w = 1.2 * ctx.measureText(text.str).width
  text.w = w
  if (w < width) text.x = Math.max(w / 2, Math.min(width - w / 2, text.x))
  text.y = Math.max(text.y, highest(text))
  const apart = (a: FloatingText, b: FloatingText) => (a.size + b.size) / 2
  const near = older
    .filter(other => Math.abs(other.x - text.x) < (other.w! + w) / 2 && other.y < text.y + apart(other, text))
    .sort((a, b) => b.y - a.y)
  const pile = [text, ...near]
  const places = pile.map(({ y }) => y)
  for (let i = 1; i < pile.length; i++) places[i] = Math.min(places[i], places[i - 1] - apart(pile[i], pile[i - 1]))
  for (let i = pile.length - 1; i >= 0; i--) {
    const above = i + 1 < pile.length ? places[i + 1] + apart(pile[i], pile[i + 1]) : 0
    if (pile[i].left > TEXT_LIFE / 2) places[i] = Math.max(places[i], above, highest(pile[i]))
  }
  for (const [i, other] of pile.entries()) {
    // What comes in the same frame hasn't been shown anywhere yet.
    if (other.left < text.left) other.behind += other.y - places[i]
    other.y = places[i]
  }
}

/** Where a text still keeps below the top edge until it begins to fade. */
const highest = ({ size, left }: FloatingText) => size / 2 + RISE * Math.max(0, left - TEXT_LIFE / 2)

function drawText(ctx: CanvasRenderingContext2D, text: FloatingText) {
  const left = text.left / TEXT_LIFE
  ctx.globalAlpha = Math.min(1, 2 * left)
  // In half pixels, so that letters once made in a size serve again.
  const size = Math.round(2 * text.size * (1 + 0.2 * (1 - left))) / 2
  ctx.font = `900 ${size}px ${FONT}`
  ctx.textAlign = 'center'
  ctx.textBaseline = 'middle'
  ctx.lineJoin = 'round'
  ctx.lineWidth = 4
  ctx.strokeStyle = 'rgba(0,0,0,.6)'
  const y = text.y + text.behind
  ctx.strokeText(text.str, text.x, y)
  ctx.fillStyle = text.color
  ctx.fillText(text.str, text.x, y)
}
