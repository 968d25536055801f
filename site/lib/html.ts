/** Markup that is safe to place in a page: only `html` and `raw` make it. Another script may take it for a string. */
export type Markup = { readonly markup: string; toString(): string }

type Part = Markup | string | number | false | null | undefined | Part[]

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }

/** A text as it is written in markup, between tags or inside a quoted attribute. */
export const esc = (text: unknown): string => String(text ?? '').replace(/[&<>"']/g, sign => ENTITIES[sign])

/** Takes a string for markup as it stands: for constants and for markup that was escaped before, never for data. */
export const raw = (markup: string): Markup => ({ markup, toString: () => markup })

/**
 * Builds markup from a template: html`<b>${name}</b>`. Texts and numbers are escaped, markup goes in as it is,
 * lists are joined, and false, null and undefined leave nothing, so `${open && html`…`}` reads as it works.
 */
export const html = (texts: TemplateStringsArray, ...parts: Part[]): Markup =>
  raw(texts.reduce((all, text, i) => all + write(parts[i - 1]) + text))

function write(part: Part): string {
  if (part === false || part === null || part === undefined) return ''
  if (Array.isArray(part)) return part.map(write).join('')
  return typeof part === 'object' ? part.markup : esc(part)
}

/** Replaces what an element holds. */
export function fill(element: Element, content: Markup) {
  element.innerHTML = content.markup
}
