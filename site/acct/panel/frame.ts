import { closeOnPressOutside, interruptPage, keepKeysInside } from '../../lib/dialog'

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
  const goBack = interruptPage(close)
  const listening = new AbortController()
  box.ariaModal = 'true'
  box.addEventListener('keydown', e => keepKeysInside(e, box))
  layer.className = 'tv-layer'
  layer.append(box)
  closeOnPressOutside(layer, close)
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
