/** What the dialogs of the site account and of the arcade have in common. */

const FOCUSABLE = 'button, a[href], input, select, textarea'

/**
 * Leaves full screen, where only the game would be seen, and pauses a running game; gives what takes the page back.
 * The dialog is closed when the browser's Back leaves what lies under it.
 */
export function interruptPage(close: () => void): () => void {
  if (document.fullscreenElement) document.exitFullscreen().catch(() => {})
  // A button that was clicked doesn't get the focus back: the game's next Space would press it again.
  const focused = document.querySelector<HTMLElement>(':focus-visible')
  const runner = globalThis.Arcade?._runner
  const wasPlaying = runner && !runner.isPaused()
  if (wasPlaying) runner.togglePause()
  addEventListener('hashchange', close)
  return () => {
    removeEventListener('hashchange', close)
    if (wasPlaying && runner === Arcade._runner && runner.isPaused()) runner.togglePause()
    else if (document.activeElement === document.body) focused?.focus()
  }
}

/** A press that began inside, to mark some text, may end outside: it closes nothing. */
export function closeOnPressOutside(layer: HTMLElement, close: () => void) {
  let pressedOutside = false
  layer.addEventListener('pointerdown', e => {
    pressedOutside = e.target === layer
  })
  layer.addEventListener('click', e => {
    if (pressedOutside && e.target === layer) close()
  })
}

/** Makes Tab go round inside the box; and an Enter held since before it opened presses none of its buttons. */
export function keepKeysInside(e: KeyboardEvent, box: HTMLElement) {
  if (e.key === 'Enter' && e.repeat && (e.target as Element).matches('button, a')) e.preventDefault()
  if (e.key !== 'Tab') return
  const stops = [...box.querySelectorAll<HTMLButtonElement>(FOCUSABLE)].filter(
    stop => !stop.disabled && stop.offsetParent,
  )
  const at = stops.indexOf(document.activeElement as HTMLButtonElement)
  if (at >= 0 && stops[at + (e.shiftKey ? -1 : 1)]) return
  e.preventDefault()
  stops.at(e.shiftKey ? -1 : 0)?.focus()
}
