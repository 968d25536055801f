export type Frame = {
  box: HTMLElement
  /** Part of the account page, for good; everywhere else the box floats over the page as a dialog. */
  floating: boolean
  remove(): void
}

/** Puts an empty panel box on the page and keeps its keys to itself: typing never drives a game under it. */
export function makeFrame(floating: boolean, close: () => void): Frame {
  const box = document.createElement('div')
  box.className = 'tv-panel'
  box.tabIndex = -1
  box.role = floating ? 'dialog' : 'region'
  box.ariaLabel = 'Tovimar account'
  for (const type of ['keydown', 'keyup', 'keypress']) box.addEventListener(type, e => e.stopPropagation())
  if (!floating) {
    ;(document.getElementById('tv-here') ?? document.body).append(box)
    return { box, floating, remove() {} }
  }

  const layer = document.createElement('div')
  const goBack = interrupt()
  const listening = new AbortController()
  box.ariaModal = 'true'
  box.addEventListener('keydown', keepTabInside)
  layer.className = 'tv-layer'
  layer.append(box)
  // A press that began inside, to mark some text, may end outside.
  let pressedOutside = false
  layer.addEventListener('pointerdown', e => {
    pressedOutside = e.target === layer
  })
  layer.addEventListener('click', e => {
    if (pressedOutside && e.target === layer) close()
  })
  // Caught before the page sees it, or the page would leave its game.
  const onEscape = (e: KeyboardEvent) => {
    if (e.key !== 'Escape' || e.isComposing) return
    e.preventDefault()
    e.stopImmediatePropagation()
    close()
  }
  addEventListener('keydown', onEscape, { capture: true, signal: listening.signal })
  document.body.append(layer)
  return {
    box,
    floating,
    remove() {
      listening.abort()
      layer.remove()
      goBack()
    },
  }
}

function keepTabInside(e: KeyboardEvent) {
  if (e.key !== 'Tab') return
  const box = e.currentTarget as HTMLElement
  const stops = box.querySelectorAll<HTMLElement>('a, button, input, textarea')
  const [first, last] = [stops[0], stops[stops.length - 1]]
  const at = document.activeElement
  if (e.shiftKey ? at !== first && at !== box : at !== last) return
  e.preventDefault()
  ;(e.shiftKey ? last : first).focus()
}

/** Leaves full screen, pauses a running arcade game and remembers who had the focus; gives what takes the page back. */
function interrupt() {
  if (document.fullscreenElement) document.exitFullscreen().catch(() => {})
  const before = document.activeElement
  const runner = globalThis.Arcade?._runner
  const running = runner && !runner.isPaused()
  if (running) {
    // The game hears no key releases from now on: it lets go of held keys as when the window loses the keyboard.
    dispatchEvent(new Event('blur'))
    runner.togglePause()
  }
  return () => {
    if (running && Arcade._runner === runner && runner.isPaused()) runner.togglePause()
    if (before instanceof HTMLElement) before.focus()
  }
}
