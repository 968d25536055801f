type Field = HTMLInputElement | HTMLTextAreaElement

/** Fields are known by name; the choices of one question by their value too. */
const idOf = (field: Field) => (field.type === 'radio' ? `${field.name}=${field.getAttribute('value')}` : field.name)
const fieldsOf = (box: HTMLElement) => [...box.querySelectorAll<Field>('input, textarea')]

/** Runs `rebuild`, then puts back what was typed and chosen in the box, the focus and the scroll position. */
export function keepTyped(box: HTMLElement, rebuild: () => void) {
  const { scrollTop } = box
  const before = new Map(fieldsOf(box).map(field => [idOf(field), field]))
  const focused = document.activeElement
  const hadFocus = box.contains(focused)
  rebuild()
  for (const field of fieldsOf(box)) {
    const old = before.get(idOf(field))
    if (!old) continue
    if (field.type === 'radio') (field as HTMLInputElement).checked = (old as HTMLInputElement).checked
    else field.value = old.value
    if (old !== focused) continue
    field.focus()
    if (field.type !== 'radio') field.setSelectionRange(old.selectionStart, old.selectionEnd)
  }
  if (hadFocus && !box.contains(document.activeElement)) box.focus()
  box.scrollTop = scrollTop
}
