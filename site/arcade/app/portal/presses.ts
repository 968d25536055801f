/** Clicks that browsers make and nobody meant, and some that are meant and not made. */
import { isSecondHalf, isSoonAfter } from '../../../lib/double-tap'

/** The last click that counted. */
let first: MouseEvent | undefined
/** The latest press is the second half of a double tap, and what it was meant for has gone from under it. */
let dropped = false
/** Fingers on the screen, and whether another one lay there at any time meanwhile. */
const fingers = new Map<number, boolean>()

/** The first half has taken away what both were meant for. */
function isLeftOver(e: PointerEvent): boolean {
  if (!first || !isSecondHalf(first, e)) return false
  return !(first.target as Element).contains(document.elementFromPoint(first.clientX, first.clientY))
}

function onDown(e: PointerEvent) {
  dropped = isLeftOver(e)
  if (dropped) {
    e.stopPropagation()
    // Whoever taps on at the same place plays.
    first = undefined
  }
  if (e.pointerType !== 'touch') return
  if (e.isPrimary) fingers.clear()
  fingers.set(e.pointerId, false)
  if (fingers.size > 1) for (const id of fingers.keys()) fingers.set(id, true)
}

/**
 * Two halves on one button would pause and go on at once. A browser that makes a click of a tap beside a thumb after all
 * presses twice too.
 */
function isSecondOnSame(e: MouseEvent): boolean {
  if (!first || !isSoonAfter(first, e)) return false
  const button = (e.target as Element).closest('.top button, #bar button')
  return (e.detail > 1 || first.isTrusted < e.isTrusted) && !!button?.contains(first.target as Element)
}

function onClick(e: MouseEvent) {
  // A key's click has no halves.
  if (!e.detail) return
  if (dropped || isSecondOnSame(e)) {
    e.preventDefault()
    e.stopPropagation()
  } else first = e
}

/** Browsers make a click of a tap only when no other finger touches the screen meanwhile: the player's thumbs do. */
function onUp(e: PointerEvent) {
  const wasCrowded = fingers.get(e.pointerId)
  fingers.delete(e.pointerId)
  if (!wasCrowded || e.type !== 'pointerup') return
  const { clientX, clientY } = e
  const button = (e.target as Element).closest('#bar button, .over button')
  if (!button?.contains(document.elementFromPoint(clientX, clientY))) return
  button.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1, clientX, clientY }))
}

export function mendPresses() {
  addEventListener('pointerdown', onDown, { capture: true })
  for (const type of ['pointerup', 'pointercancel'] as const) addEventListener(type, onUp)
  addEventListener('click', onClick, { capture: true })
}
