/** Finds texts that leave the canvas or the box they stand in, while a game paints. Runs in the page. */

export type LooseText = {
  text: string
  font: string
  /** What the text leaves ("canvas", "picture" for one that is painted once, "box") or "squeezed" into its width. */
  leaves: string
  /** Pixels beyond each edge, or the percentage that is left of the width. */
  by: string
  /** The middle of the text, in the game's own pixels or those of the picture. */
  x: number
  y: number
  /** At how many places the same text was found; this is the worst one. */
  places: number
}

/** Handed to the page as source text, so it holds all that it needs. */
export function watchTexts() {
  type Ctx = CanvasRenderingContext2D
  type Rect = { x: number; y: number; w: number; h: number }
  type Box = Rect & { kind: 'box'; at: DOMMatrix }
  type Word = Rect & { kind: 'word'; at: DOMMatrix; text: string; font: string; boxed: boolean }
  /** Another canvas, copied with all that was painted on it up to then. */
  type Copy = Rect & { kind: 'copy'; at: DOMMatrix; marks: Mark[]; count: number }
  type Mark = Box | Word | Copy
  type Sheet = { marks: Mark[]; frame: number; path: Rect[]; mixed: boolean }

  const LEAST = 1
  const MOST_MARKS = 4000
  /** Frames in which a text stands still before its box counts: what rises from a hit crosses every edge it meets. */
  const STILL = 8
  const found = new Map<string, LooseText & { worst: number; frames: number }>()
  const sheets = new WeakMap<HTMLCanvasElement, Sheet>()
  const proto = CanvasRenderingContext2D.prototype
  const measure = proto.measureText
  let frame = 0

  const nextFrame = window.requestAnimationFrame
  window.requestAnimationFrame = callback =>
    nextFrame(time => {
      frame++
      callback(time)
    })

  function sheetOf(canvas: HTMLCanvasElement): Sheet {
    let sheet = sheets.get(canvas)
    if (!sheet) {
      sheet = { marks: [], frame, path: [], mixed: false }
      sheets.set(canvas, sheet)
    }
    // What is on the page is painted anew in every frame; what was copied from a list stays in the old one.
    if ((canvas.isConnected && sheet.frame !== frame) || sheet.marks.length > MOST_MARKS) sheet.marks = []
    sheet.frame = frame
    return sheet
  }

  const holds = (r: Rect, x: number, y: number) => x >= r.x && x <= r.x + r.w && y >= r.y && y <= r.y + r.h
  const middle = (r: Rect) => ({ x: r.x + r.w / 2, y: r.y + r.h / 2 })

  /** The rectangle as another drawing state sees it. */
  function seen(r: Rect, from: DOMMatrix, to: DOMMatrix): Rect {
    const way = to.inverse().multiply(from)
    const corners = [0, 1, 2, 3].map(i => way.transformPoint({ x: r.x + (i & 1) * r.w, y: r.y + (i >> 1) * r.h }))
    const xs = corners.map(p => p.x)
    const ys = corners.map(p => p.y)
    const x = Math.min(...xs)
    const y = Math.min(...ys)
    return { x, y, w: Math.max(...xs) - x, h: Math.max(...ys) - y }
  }

  /** All boxes under a point of the canvas, the uppermost first. */
  function boxesUnder(marks: Mark[], count: number, p: { x: number; y: number }, at: DOMMatrix): Box[] {
    const under: Box[] = []
    for (let i = count - 1; i >= 0; i--) {
      const mark = marks[i]
      if (mark.kind === 'word') continue
      const inside = mark.at.inverse().transformPoint(p)
      if (!holds(mark, inside.x, inside.y)) continue
      if (mark.kind === 'box') under.push({ ...mark, at: at.multiply(mark.at) })
      else under.push(...boxesUnder(mark.marks, mark.count, inside, at.multiply(mark.at)))
    }
    return under
  }

  /** The box that the text stands in: no speck behind it, and no gloss or filling of a larger box. */
  function boxOf(word: Word, boxes: Box[]): Box | undefined {
    const big = boxes.filter(box => {
      const ink = seen(word, word.at, box.at)
      return ink.w < box.w * 2 && ink.h < box.h * 2
    })
    let box = big[0]
    for (const under of big.slice(1)) {
      const r = seen(box, box.at, under.at)
      const sides = [r.x - under.x, r.y - under.y, under.x + under.w - r.x - r.w, under.y + under.h - r.y - r.h]
      const close = sides.filter(gap => Math.abs(gap) < 5).length
      if (close === 3 && sides.every(gap => gap > -5)) box = under
    }
    return box
  }

  function tell(word: Word, leaves: string, worst: number, by: string, scale: number, shown = true) {
    const p = word.at.transformPoint(middle(word))
    const x = Math.round(p.x / scale)
    const y = Math.round(p.y / scale)
    const key = `${leaves} ${x} ${y} ${alike(word.text)}`
    const before = found.get(key)
    const frames = shown ? (before?.frames ?? 0) + 1 : STILL
    if (before && before.worst >= worst) before.frames = frames
    else found.set(key, { text: word.text, font: word.font, leaves, by, x, y, worst, frames, places: 1 })
  }
  /** A count that runs is one text. */
  const alike = (text: string) => text.replace(/\d+/g, '0')

  function checkEdges(word: Word, leaves: string, r: Rect, edge: DOMMatrix, scale: number, shown: boolean) {
    const ink = seen(word, word.at, edge)
    const size = Math.hypot(edge.a, edge.b) / scale
    const over = {
      left: (r.x - ink.x) * size,
      right: (ink.x + ink.w - r.x - r.w) * size,
      top: (r.y - ink.y) * size,
      bottom: (ink.y + ink.h - r.y - r.h) * size,
    }
    // Wholly outside: not yet or no longer in sight.
    if (over.left > ink.w * size || over.right > ink.w * size) return
    if (over.top > ink.h * size || over.bottom > ink.h * size) return
    const beyond = Object.entries(over).filter(([, pixels]) => pixels >= LEAST)
    if (!beyond.length) return
    const by = beyond.map(([side, pixels]) => `${side} ${pixels.toFixed(1)}`).join(', ')
    tell(word, leaves, Math.max(...beyond.map(([, pixels]) => pixels)), by, scale, shown)
  }

  /** `marks` is what was painted before the text. */
  function check(word: Word, canvas: HTMLCanvasElement, marks: Mark[]) {
    const shown = canvas.isConnected
    const wide = Number(Arcade?.byId[location.hash.split('/').pop()!]?.['width' as never])
    const scale = shown && wide ? canvas.width / wide : 1
    const whole = { x: 0, y: 0, w: canvas.width, h: canvas.height }
    checkEdges(word, shown ? 'canvas' : 'picture', whole, new DOMMatrix(), scale, shown)
    const box = boxOf(word, boxesUnder(marks, marks.length, word.at.transformPoint(middle(word)), new DOMMatrix()))
    word.boxed = !!box
    if (box) checkEdges(word, 'box', box, box.at, scale, shown)
  }

  /** Texts on a picture find their box where it is copied to, unless they had one on the picture. */
  function checkCopied(copy: Copy, at: DOMMatrix, canvas: HTMLCanvasElement, marks: Mark[]) {
    for (const mark of copy.marks.slice(0, copy.count)) {
      if (mark.kind === 'box' || !holds(copy, ...centreOf(mark))) continue
      const there = at.multiply(mark.at)
      if (mark.kind === 'copy') checkCopied(mark, there, canvas, marks)
      else if (!mark.boxed) check({ ...mark, at: there }, canvas, marks)
    }
  }
  function centreOf(mark: Mark): [number, number] {
    const p = mark.at.transformPoint(middle(mark))
    return [p.x, p.y]
  }

  const seeThrough = (ctx: Ctx, style: unknown) =>
    ctx.globalAlpha < 0.02 || (typeof style === 'string' && /^rgba\(.*, 0(\.0[01]\d*)?\)$/.test(style))

  function before(names: string[], look: (ctx: Ctx, name: string, args: number[]) => void) {
    for (const name of names) {
      const paint = (proto as unknown as Record<string, (...args: unknown[]) => unknown>)[name]
      Object.assign(proto, {
        [name](this: Ctx, ...args: unknown[]) {
          look(this, name, args as number[])
          return paint.apply(this, args)
        },
      })
    }
  }

  before(['fillRect', 'strokeRect'], (ctx, name, [x, y, w, h]) => {
    if (seeThrough(ctx, name === 'fillRect' ? ctx.fillStyle : ctx.strokeStyle)) return
    sheetOf(ctx.canvas).marks.push({ kind: 'box', at: ctx.getTransform(), x, y, w, h })
  })
  before(['beginPath'], ctx => Object.assign(sheetOf(ctx.canvas), { path: [], mixed: false }))
  before(['rect', 'roundRect'], (ctx, _, [x, y, w, h]) => void sheetOf(ctx.canvas).path.push({ x, y, w, h }))
  before(['moveTo', 'lineTo', 'arc', 'arcTo', 'ellipse', 'quadraticCurveTo', 'bezierCurveTo'], ctx => {
    sheetOf(ctx.canvas).mixed = true
  })
  before(['fill', 'stroke'], (ctx, name) => {
    const { path, mixed, marks } = sheetOf(ctx.canvas)
    if (mixed || seeThrough(ctx, name === 'fill' ? ctx.fillStyle : ctx.strokeStyle)) return
    for (const r of path) marks.push({ kind: 'box', at: ctx.getTransform(), ...r })
  })
  before(['clearRect'], (ctx, _, [x, y, w, h]) => {
    const all = seen({ x, y, w, h }, ctx.getTransform(), new DOMMatrix())
    const { width, height } = ctx.canvas
    if (all.x <= 0 && all.y <= 0 && all.x + all.w >= width && all.y + all.h >= height) sheetOf(ctx.canvas).marks = []
  })
  before(['drawImage'], (ctx, _, args) => {
    const [image, ...n] = args as unknown as [HTMLCanvasElement, ...number[]]
    const source = image instanceof HTMLCanvasElement && sheets.get(image)
    if (!source || ctx.globalAlpha < 0.02) return
    const [sx, sy, sw, sh] = n.length === 8 ? n : [0, 0, image.width, image.height]
    const [x, y, w = sw, h = sh] = n.length === 8 ? n.slice(4) : n
    const at = ctx
      .getTransform()
      .translate(x, y)
      .scale(w / sw, h / sh)
      .translate(-sx, -sy)
    const copy: Copy = { kind: 'copy', at, x: sx, y: sy, w: sw, h: sh, marks: source.marks, count: source.marks.length }
    const { marks } = sheetOf(ctx.canvas)
    checkCopied(copy, at, ctx.canvas, marks)
    marks.push(copy)
  })
  before(['fillText', 'strokeText'], (ctx, name, args) => {
    const [text, x, y, room = Number.POSITIVE_INFINITY] = args
    if (seeThrough(ctx, name === 'fillText' ? ctx.fillStyle : ctx.strokeStyle)) return
    const ink = measure.call(ctx, String(text))
    const fit = Math.min(1, room / ink.width)
    const w = (ink.actualBoundingBoxLeft + ink.actualBoundingBoxRight) * fit
    const h = ink.actualBoundingBoxAscent + ink.actualBoundingBoxDescent
    if (!(w > 0 && h > 0)) return
    const { marks } = sheetOf(ctx.canvas)
    const word: Word = {
      kind: 'word',
      at: ctx.getTransform(),
      text: String(text),
      font: ctx.font,
      boxed: false,
      x: x - ink.actualBoundingBoxLeft * fit,
      y: y - ink.actualBoundingBoxAscent,
      w,
      h,
    }
    check(word, ctx.canvas, marks)
    if (fit < 0.95) tell(word, 'squeezed', 1 - fit, `to ${Math.round(fit * 100)} %`, 1)
    marks.push(word)
  })

  Object.assign(window, {
    /** What was found since the last call. */
    looseTexts() {
      const list = [...found.values()].filter(text => text.leaves !== 'box' || text.frames >= STILL)
      found.clear()
      list.sort((a, b) => a.leaves.localeCompare(b.leaves) || b.worst - a.worst)
      const told = new Map<string, LooseText>()
      for (const { worst, frames, ...text } of list) {
        const key = `${text.leaves} ${alike(text.text)}`
        const before = told.get(key)
        if (before) before.places++
        else told.set(key, text)
      }
      return [...told.values()]
    },
  })
}
