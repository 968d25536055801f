/**
 * A drawing surface that paints nothing and is stricter than a real one: what a canvas refuses throws here too, and so
 * does what a canvas would swallow in silence (a coordinate that isn't finite, a colour that is none).
 */

export type Surface = HTMLCanvasElement & {
  /** Painting operations so far. */
  painted: number
  /** Saved drawing states that have not been restored. */
  depth: number
}

/**
 * Hex colours have 3, 4, 6 or 8 digits. The rgb and hsl forms take one number and then two or
 * three more, so "hsl(200deg 50% 50% / 0.5)" passes. A bare word is matched by its letters, not
 * looked up in a list of names.
 */
const COLOR =
  /^(#([\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})|(rgb|hsl)a?\(\s*[-\d.]+(deg)?%?([\s,/]+[-\d.]+(e-?\d+)?%?){2,3}\s*\)|[a-z]+)$/i

/**
 * These raise the count of painted operations. clearRect is among the quiet ones, so a frame that
 * just clears the canvas counts as having painted nothing.
 */
const PAINTS = ['fill', 'stroke', 'fillRect', 'strokeRect', 'fillText', 'strokeText', 'drawImage', 'putImageData']
const QUIET = [
  ...['beginPath', 'closePath', 'clip', 'moveTo', 'lineTo', 'rect', 'clearRect', 'quadraticCurveTo', 'bezierCurveTo'],
  ...['translate', 'scale', 'rotate', 'transform', 'setTransform', 'resetTransform', 'setLineDash'],
]
/** Index of the arguments that must not be negative. */
const RADII: Record<string, number[]> = { arc: [2], arcTo: [4], ellipse: [2, 3] }

function refuse(what: string, args: unknown[]): never {
  throw new Error(`${what}(${args.map(String).join(', ')})`)
}

/**
 * Looks at numbers and at undefined; strings, pictures and null pass, so one check serves fillText
 * and drawImage too. An argument left out is not in the list, but one handed over as undefined is
 * refused.
 */
function checkNumbers(name: string, args: unknown[]) {
  for (let i = 0; i < args.length; i++) {
    const arg = args[i]
    if (arg === undefined || (typeof arg === 'number' && !Number.isFinite(arg))) refuse(name, args)
  }
}

/** Each colour is judged once. */
const sound = new Set<unknown>()

/**
 * A colour is remembered only after it has passed, so a bad one throws every time. All surfaces
 * share the memory.
 */
function checkColor(name: string, color: unknown) {
  if (sound.has(color)) return
  if (typeof color !== 'string' || !COLOR.test(color.trim())) refuse(name, [color])
  sound.add(color)
}

function gradient(name: string, args: number[]) {
  checkNumbers(name, args)
  // Arguments 2 and 5 are the two radii of x0, y0, r0, x1, y1, r1.
  if (name === 'createRadialGradient' && (args[2] < 0 || args[5] < 0)) refuse(name, args)
  return {
    addColorStop(at: number, color: string) {
      // Asked this way round so that NaN, which fails both comparisons, is refused as well.
      if (!(at >= 0 && at <= 1)) refuse('addColorStop', [at, color])
      checkColor('addColorStop', color)
    },
  }
}

export function makeSurface(width = 300, height = 150): Surface {
  const canvas = { width, height, painted: 0, depth: 0, style: {} } as unknown as Surface
  const pixels = (w: number, h: number) => {
    // A size of zero is refused. A negative one counts by its amount: -2 by 3 gives 24 bytes, all
    // zero.
    if (!(w && h)) refuse('getImageData', [w, h])
    return { width: w, height: h, data: new Uint8ClampedArray(Math.abs(w * h) * 4) }
  }
  const context: Record<string, unknown> = {
    canvas,
    font: '10px sans-serif',
    save: () => canvas.depth++,
    restore: () => {
      // One restore too many does nothing. A depth above zero after a frame means that a save was
      // not undone.
      canvas.depth = Math.max(0, canvas.depth - 1)
    },
    // Apart from the loop below because its radii may be a list, and the shared check does not
    // look into lists.
    roundRect(x: number, y: number, w: number, h: number, radii: number | number[] = 0) {
      const corners = typeof radii === 'number' ? [radii] : radii
      checkNumbers('roundRect', [x, y, w, h])
      checkNumbers('roundRect', corners)
      for (const r of corners) if (r < 0) refuse('roundRect', [x, y, w, h, radii])
    },
    measureText: (text: string) => {
      // Reads the font at the time of the call: five letters at 20px are 5 * 20 * 0.55 = 55 wide.
      // Without a size in px it reckons with 10.
      const width = String(text).length * Number(/([\d.]+)px/.exec(context.font as string)?.[1] ?? 10) * 0.55
      return { width, actualBoundingBoxAscent: 8, actualBoundingBoxDescent: 2 }
    },
    getLineDash: () => [],
    // Stays the identity whatever was translated or scaled before.
    getTransform: () => ({ a: 1, b: 0, c: 0, d: 1, e: 0, f: 0 }),
    isPointInPath: () => false,
    createPattern: () => ({ setTransform() {} }),
    createImageData: pixels,
    getImageData: (_x: number, _y: number, w: number, h: number) => pixels(w, h),
    createLinearGradient: (...args: number[]) => gradient('createLinearGradient', args),
    createRadialGradient: (...args: number[]) => gradient('createRadialGradient', args),
    createConicGradient: (...args: number[]) => gradient('createConicGradient', args),
  }
  for (const name of [...PAINTS, ...QUIET, ...Object.keys(RADII)]) {
    const radii = RADII[name] ?? []
    const paints = PAINTS.includes(name)
    context[name] = (...args: unknown[]) => {
      checkNumbers(name, args)
      for (const i of radii) if ((args[i] as number) < 0) refuse(name, args)
      if (name === 'drawImage') {
        // The size of the picture being drawn, not of this surface.
        const { width, height } = args[0] as Surface
        if (!(width && height)) refuse('drawImage: an empty picture', [width, height])
      }
      // Comes after the checks, so a refused call is not counted.
      if (paints) canvas.painted++
    }
  }
  for (const name of ['fillStyle', 'strokeStyle', 'shadowColor']) {
    let held: unknown = '#000000'
    Object.defineProperty(context, name, {
      get: () => held,
      set(value) {
        // Gradients and patterns are objects and pass unjudged; null goes on to the check and is
        // refused there.
        if (typeof value !== 'object' || value === null) checkColor(name, value)
        held = value
      },
    })
  }
  for (const name of ['globalAlpha', 'lineWidth', 'shadowBlur', 'lineDashOffset', 'shadowOffsetX', 'shadowOffsetY']) {
    let held = name === 'globalAlpha' || name === 'lineWidth' ? 1 : 0
    Object.defineProperty(context, name, {
      get: () => held,
      set(value) {
        // Number.isFinite converts nothing, so the string '2' is refused too.
        if (!Number.isFinite(value)) refuse(name, [value])
        held = value
      },
    })
  }
  canvas.getContext = (() => context) as unknown as Surface['getContext']
  return canvas
}
