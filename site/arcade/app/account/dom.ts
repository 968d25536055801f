/** The first match inside a box; the caller knows that it is there. */
export const find = <T extends HTMLElement = HTMLElement>(box: ParentNode, selector: string) =>
  box.querySelector<T>(selector)!

export const findAll = <T extends HTMLElement = HTMLElement>(box: ParentNode, selector: string) => [
  ...box.querySelectorAll<T>(selector),
]

export const inputOf = (box: ParentNode, name: string) => find<HTMLInputElement>(box, `[name="${name}"]`)

/** Wires what the box holds now: fill it first. */
export function press(box: ParentNode, selector: string, action: (pressed: HTMLButtonElement) => void) {
  for (const button of findAll<HTMLButtonElement>(box, selector)) {
    button.addEventListener('click', () => action(button))
  }
}

/** Enter in a field and the form's button both send it. */
export function onSubmit(box: ParentNode, selector: string, action: (pressed: HTMLElement | null) => void) {
  find(box, selector).addEventListener('submit', e => {
    e.preventDefault()
    action((e as SubmitEvent).submitter)
  })
}

/** Marks one button of a group as the chosen one. */
export function choose(group: HTMLElement[], chosen: HTMLElement | undefined) {
  for (const button of group) button.ariaPressed = String(button === chosen)
}

/** A line that tells how an action went. */
export function say(line: HTMLElement, text: string, bad = false) {
  line.textContent = text
  line.classList.toggle('error', bad)
  line.scrollIntoView({ block: 'nearest' })
}
