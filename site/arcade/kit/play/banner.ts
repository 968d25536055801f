/** One message at a time over the field: the next replaces it. It fades over its last half second. */
export function makeBanner(seconds: number) {
  let text = ''
  let color = ''
  let left = 0
  return {
    show(str: string, col = '#fff', time = seconds) {
      text = str
      color = col
      left = time
    },
    /** Belongs in every `update`, whatever the phase. */
    run(dt: number) {
      left = Math.max(0, left - dt)
    },
    /** Lets `paint` write the message, faded as it is by now; nothing when none is left. */
    draw(ctx: CanvasRenderingContext2D, paint: (text: string, color: string) => void) {
      if (!left) return
      ctx.save()
      ctx.globalAlpha = Math.min(1, 2 * left)
      paint(text, color)
      ctx.restore()
    },
  }
}
