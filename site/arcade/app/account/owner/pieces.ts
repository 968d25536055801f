import { fill, html } from '../../../../lib/html'
import type { Reply } from '../../../../lib/post'
import { find, say } from '../dom'
import { readConfig } from '../read'
import { call } from '../server'
import { state } from '../state'

/** The icon and title of a game, or the bare id of one that is not here. */
export function gameName(id: string): string {
  const game = Arcade.byId[id]
  return game ? `${game.icon} ${game.title}` : id
}

export function gameSelect(name: string, chosen = '') {
  return html`<select name="${name}" aria-label="Game">
    <option value="">(none)</option>
    ${Arcade.games.map(
      ({ id }) => html`<option value="${id}"${id === chosen && html` selected`}>${gameName(id)}</option>`,
    )}
  </select>`
}

export function switchBox(name: string, label: string, on: boolean, value = 'on') {
  return html`<label class="switch"><input type="checkbox" name="${name}" value="${value}"${on && html` checked`}>${label}</label>`
}

/** The line at the end of a tab that tells how an action went. */
export function note(body: HTMLElement, text: string, bad = false) {
  if (!body.querySelector(':scope > .note')) {
    const line = document.createElement('p')
    line.className = 'note'
    line.role = 'status'
    body.append(line)
  }
  say(find(body, ':scope > .note'), text, bad)
}

/** Server times are seconds. */
export function when(seconds: unknown): string {
  const format: Intl.DateTimeFormatOptions = { month: 'short', day: 'numeric', hour: '2-digit', minute: '2-digit' }
  return new Date((Number(seconds) || 0) * 1000).toLocaleString(undefined, format)
}

/** Loads what a tab shows; nothing when the server refuses or is out of reach, which the tab then says. */
export async function load<Fields extends object>(
  body: HTMLElement,
  action: string,
  what: string,
): Promise<Reply<Fields> | null> {
  fill(body, html`<p class="muted">Loading…</p>`)
  const reply = await call<Fields>(action)
  if (reply.ok) return reply
  fill(body, html`<p class="error">Could not load ${what}.</p>`)
  return null
}

export async function saveConfig(body: HTMLElement, change: object) {
  const reply = await call<{ config: unknown }>('cfgset', change)
  if (!reply.ok) return note(body, 'Could not save.', true)
  state.config = readConfig(reply.config, state.config)
  state.emit()
  note(body, 'Saved.')
}
