import { fill, html, type Markup } from '../../../lib/html'
import type { Runner } from '../../contract'
import { find, findAll } from './dom'

type Open = {
  layer: HTMLElement
  box: HTMLElement
  /** The game that this dialog paused. */
  paused: Runner | null
  /** What had the keyboard before. */
  focused: Element | null
}

const FOCUSABLE = 'button, a[href], input, select, textarea'

let open: Open | null = null

/** Opens a dialog in place of any open one and gives the box that holds its content. */
export function openDialog(content: Markup, cls = ''): HTMLElement {
  closeDialog()
  // In full screen only the game would be seen.
  if (document.fullscreenElement) document.exitFullscreen().catch(() => {})

  const layer = document.createElement('div')
  layer.className = 'dialog-layer'
  fill(
    layer,
    html`<section class="dialog ${cls}" role="dialog" aria-modal="true" tabindex="-1">
      <button class="close" type="button" aria-label="Close">✕</button>
      <div class="content">${content}</div>
    </section>`,
  )
  const dialog = find(layer, '.dialog')
  const box = find(layer, '.content')
  dialog.ariaLabel = box.querySelector('h2')?.textContent ?? ''
  find(layer, '.close').addEventListener('click', () => closeDialog(box))
  // A press that began inside, to mark some text, may end outside.
  let pressedOutside = false
  layer.addEventListener('pointerdown', e => {
    pressedOutside = e.target === layer
  })
  layer.addEventListener('click', e => {
    if (pressedOutside && e.target === layer) closeDialog(box)
  })

  open = { layer, box, paused: pauseGame(), focused: document.activeElement }
  document.body.append(layer)
  ;(box.querySelector<HTMLElement>('[autofocus]') ?? dialog).focus()
  return box
}

function pauseGame(): Runner | null {
  const runner = Arcade._runner
  if (!runner || runner.isPaused()) return null
  // The game hears no key releases from now on: it lets go of held keys as when the window loses the keyboard.
  dispatchEvent(new Event('blur'))
  runner.togglePause()
  return runner.isPaused() ? runner : null
}

/** Closes the open dialog. A late answer or a timer names its own box, so that it never closes a later dialog. */
export function closeDialog(box?: HTMLElement) {
  if (!open || (box && box !== open.box)) return
  const { layer, paused, focused } = open
  open = null
  layer.remove()
  if (paused && paused === Arcade._runner && paused.isPaused()) paused.togglePause()
  else if (focused instanceof HTMLElement) focused.focus()
}

/** Closes the dialog on the way to a game: the keyboard is the game's, not the search field's or a button's. */
export function leaveDialog() {
  closeDialog()
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
}

/** Comes before the listeners of the runtime and the page: with a dialog open, no key reaches the game. */
export function guardKeys() {
  for (const type of ['keydown', 'keyup'] as const) addEventListener(type, guard, { capture: true })
}

function guard(e: KeyboardEvent) {
  if (!open) return
  const { layer } = open
  const target = e.target instanceof Element ? e.target : null
  // Another dialog of the page lies above this one and has keys of its own.
  if (target?.closest('[role="dialog"]') && !layer.contains(target)) return
  e.stopPropagation()
  if (e.type === 'keyup') return
  if (e.key === 'Escape') {
    e.preventDefault()
    closeDialog()
  } else if (e.key === 'Tab') keepFocus(e, layer)
}

/** Tab goes round inside the dialog. */
function keepFocus(e: KeyboardEvent, layer: HTMLElement) {
  const stops = findAll<HTMLButtonElement>(layer, FOCUSABLE).filter(stop => !stop.disabled && stop.offsetParent)
  const at = stops.indexOf(document.activeElement as HTMLButtonElement)
  const next = e.shiftKey ? at - 1 : at + 1
  if (at >= 0 && stops[next]) return
  e.preventDefault()
  stops.at(e.shiftKey ? -1 : 0)?.focus()
}
