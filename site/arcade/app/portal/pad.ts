import { $ } from './dom'

/**
 * Each thumb presses the button that lies under it, also one it slides to. Gives what presses the held buttons again,
 * for a round or a pause whose end the runtime has just told: the game lets go of them.
 */
export function wirePad(press: (code: string, down: boolean) => void) {
  const pad = $('touchpad')
  const thumbs = new Map<number, HTMLElement | null>()
  /** Its press is under way. */
  let pressing: HTMLElement | null = null
  let again = false
  const isHeld = (button: HTMLElement) => [...thumbs.values()].includes(button)
  const buttonOf = (target: EventTarget | null) =>
    target instanceof Element ? target.closest<HTMLElement>('#touchpad [data-key]') : null

  function draw(button: HTMLElement, down: boolean) {
    button.classList.toggle('pressed', down)
    pressing = button
    press(button.dataset.key!, down)
    pressing = null
  }

  function move(thumb: number, button: HTMLElement | null) {
    const left = thumbs.get(thumb)
    if (button === left) return
    const pressed = button && !isHeld(button)
    thumbs.set(thumb, button)
    if (left && !isHeld(left)) draw(left, false)
    if (pressed) draw(button, true)
  }

  pad.addEventListener('pointerdown', e => {
    e.preventDefault()
    move(e.pointerId, buttonOf(e.target))
  })
  addEventListener('pointermove', e => {
    if (thumbs.has(e.pointerId)) move(e.pointerId, buttonOf(document.elementFromPoint(e.clientX, e.clientY)))
  })
  for (const type of ['pointerup', 'pointercancel'] as const) {
    addEventListener(type, e => {
      if (!thumbs.has(e.pointerId)) return
      move(e.pointerId, null)
      thumbs.delete(e.pointerId)
    })
  }
  pad.addEventListener('contextmenu', e => e.preventDefault())
  document.addEventListener('fullscreenchange', followStage)
  return () => {
    if (again) return
    again = true
    // The button that started the round has done its work.
    const starter = pressing
    queueMicrotask(() => {
      again = false
      for (const button of new Set(thumbs.values())) if (button && button !== starter) draw(button, true)
    })
  }
}

/** In full screen nothing but the stage is seen. */
function followStage() {
  if (document.fullscreenElement === $('stage')) $('stage').append($('touchpad'))
  else $('stage').after($('touchpad'))
}
