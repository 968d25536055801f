import type { DenseCanvas } from '../../contract'

/** On a dense screen two pixels to each logical one, both ways: a whole number leaves no seams between shapes. */
export const screenDensity = () => (devicePixelRatio > 1 ? 2 : 1)

/** Dense pixels are worth their cost when the screen shows this many of them to each logical one. */
const WORTH = 1.1
/** Frames over which the pace is taken, and the milliseconds a frame above which the painting seems too slow. */
const TRIAL = 90
const SLOW = 20
/** No frame counts for more milliseconds: a hitch or a pause tells nothing of the painting. */
const MOST = 100
/** What the logical size must gain to be kept. */
const GAIN = 0.8

/**
 * Gives the canvas of a game the pixels that the screen can show. Where the painting can't keep up with them it returns
 * to the logical size for the rest of the run; a slow screen (a phone that saves power) is told from that by trying.
 */
export function makeDensity(canvas: DenseCanvas, W: number, H: number) {
  let shown = canvas.clientWidth
  const watching =
    globalThis.ResizeObserver &&
    new ResizeObserver(([entry]) => {
      shown = entry.contentRect.width
    })
  watching?.observe(canvas)

  let trial: 'dense' | 'logical' | 'done' = 'dense'
  let frames = 0
  let spent = 0
  /** Milliseconds a frame with dense pixels. */
  let dense = 0
  let tooSlow = false

  const wanted = () => (tooSlow || shown * devicePixelRatio < WORTH * W ? 1 : screenDensity())

  function resize() {
    const density = wanted()
    canvas.density = density
    canvas.width = W * density
    canvas.height = H * density
  }

  /** Counts a frame of play that came `ms` after the one before. */
  function time(ms: number) {
    if (trial === 'done' || (trial === 'dense' && canvas.density === 1)) return
    spent += Math.min(ms, MOST)
    if (++frames < TRIAL) return
    const pace = spent / frames
    frames = spent = 0
    if (trial === 'dense') {
      if (pace < SLOW) return
      dense = pace
      tooSlow = true
      trial = 'logical'
    } else {
      tooSlow = pace < GAIN * dense
      trial = 'done'
    }
  }

  resize()
  return {
    /** Adapts to another window or screen. A new size blanks the canvas, so ask before a frame is painted. */
    fit() {
      if (wanted() !== canvas.density) resize()
    },
    /** Blanks the canvas and puts its drawing state in order, whatever a game that crashed has left there. */
    reset: resize,
    time,
    stop: () => watching?.disconnect(),
  }
}
