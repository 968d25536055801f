import { closeOnPressOutside, interruptPage, keepKeysInside } from '../../../lib/dialog'
import { fill, html, type Markup } from '../../../lib/html'
import { find } from './dom'

let open: { layer: HTMLElement; box: HTMLElement; goBack: () => void } | null = null

/** Opens a dialog in place of any open one and gives the box that holds its content. */
export function openDialog(content: Markup, cls = ''): HTMLElement {
  closeDialog()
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
  // The heading may come later, or change: a panel first says that it loads.
  const nameIt = () => {
    dialog.ariaLabel = box.querySelector('h2')?.textContent ?? ''
  }
  nameIt()
  new MutationObserver(nameIt).observe(box, { childList: true })
  find(layer, '.close').addEventListener('click', () => closeDialog(box))
  closeOnPressOutside(layer, () => closeDialog(box))

  open = { layer, box, goBack: interruptPage(() => closeDialog(box)) }
  document.body.append(layer)
  ;(box.querySelector<HTMLElement>('[autofocus]') ?? dialog).focus()
  return box
}

/** Closes the open dialog. A late answer or a timer names its own box, so that it never closes a later dialog. */
export function closeDialog(box?: HTMLElement) {
  if (!open || (box && box !== open.box)) return
  const { layer, goBack } = open
  open = null
  layer.remove()
  goBack()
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
  } else keepKeysInside(e, layer)
}
