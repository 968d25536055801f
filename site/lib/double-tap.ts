/** A double tap or double click: two presses that the player means as one. */

/** Milliseconds and pixels between its two halves. */
const SOON = 350
const NEAR = { finger: 24, mouse: 4 }

type Press = Pick<MouseEvent, 'timeStamp' | 'clientX' | 'clientY'>

export const isSoonAfter = (first: Press, e: Press) => e.timeStamp - first.timeStamp <= SOON

export function isSecondHalf(first: Press, e: Press & { pointerType: string }): boolean {
  const far = Math.hypot(e.clientX - first.clientX, e.clientY - first.clientY)
  return isSoonAfter(first, e) && far < (e.pointerType === 'mouse' ? NEAR.mouse : NEAR.finger)
}
