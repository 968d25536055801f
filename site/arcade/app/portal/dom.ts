export const $ = <T extends HTMLElement = HTMLElement>(id: string) => document.getElementById(id) as T

export function show(id: string, visible: boolean) {
  $(id).hidden = !visible
}

export function onClick(id: string, action: () => void) {
  $(id).addEventListener('click', action)
}

/** An element with a class and children; texts become text, never markup. */
export function el(tag: string, cls: string, ...children: (Node | string | false | undefined)[]): HTMLElement {
  const element = document.createElement(tag)
  if (cls) element.className = cls
  element.append(...children.filter(child => child !== false && child !== undefined))
  return element
}

export function link(href: string, cls: string, ...children: (Node | string | false | undefined)[]): HTMLAnchorElement {
  const anchor = el('a', cls, ...children) as HTMLAnchorElement
  anchor.href = href
  return anchor
}

/** Makes the children look like the given ones and keeps those that already do, with the focus and the place. */
export function redraw(parent: HTMLElement, children: HTMLElement[]) {
  const old = [...parent.children]
  children.forEach((child, i) => {
    if (!old[i]) parent.append(child)
    else if (!old[i].isEqualNode(child)) old[i].replaceWith(child)
  })
  for (const extra of old.slice(children.length)) extra.remove()
}
