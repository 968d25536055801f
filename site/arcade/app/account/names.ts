/*
 * Turns a typed name into a game and shows it in a dialog. Both lookups reduce the text to the
 * same key; nameGame searches the names table of the config, while luckyGame hashes the key to
 * pick from the visible games. They return the same kind of result, with the typed text kept for
 * display, and showNameGame draws it.
 */
import { html } from '../../../lib/html'
import type { NameResult } from './api'
import { leaveDialog, openDialog } from './dialog'
import { press } from './dom'
import { state } from './state'

/** A typed name as the names table knows it. */
export function nameKey(text: string): string {
  return text
    .toLowerCase()
    .replace(/[^a-z .'-]/g, '')
    .replace(/ +/g, ' ')
    .trim()
}

export function nameGame(text: string): NameResult | null {
  const key = nameKey(text)
  if (key.length < 2) return null
  const { names } = state.config
  // The whole key goes first, so "kit high" falls back to "kit" if it has no entry of its own.
  // Object.hasOwn keeps words such as "constructor" from matching inherited properties.
  const entry = [key, key.split(' ')[0]].find(name => Object.hasOwn(names, name))
  const game = entry && Arcade.byId[names[entry]]
  return game ? { game, lucky: false, name: text.trim() } : null
}

/** FNV-1a, 32 bits. */
export function hash(text: string): number {
  let value = 2166136261
  // Math.imul keeps the low 32 bits of the product, which plain multiplication would round away.
  for (let i = 0; i < text.length; i++) value = Math.imul(value ^ text.charCodeAt(i), 16777619)
  return value >>> 0
}

export function luckyGame(text: string): NameResult | null {
  const key = nameKey(text)
  if (!/^[a-z][a-z .'-]{2,30}$/.test(key)) return null
  const games = Arcade.games.filter(game => !('url' in game) && !state.config.hidden.includes(game.id))
  // With no games left the index is NaN, the lookup gives undefined and the result is null.
  const game = games[hash(key) % games.length]
  return game ? { game, lucky: true, name: text.trim() } : null
}

/** The typed name with every word's first letter raised, whatever the alphabet. */
export const raised = (name: string) =>
  name.replace(/[\p{L}\p{M}\p{N}_]+/gu, ([first, ...rest]) => first.toUpperCase() + rest.join(''))

export function showNameGame({ game, lucky, name }: NameResult) {
  const shown = html`<b>${raised(name)}</b>`
  const box = openDialog(
    html`<p class="muted">${lucky ? html`🍀 Lucky game for ${shown}` : html`✨ Hi ${shown}! This one is for you:`}</p>
    <span class="tile" style="--c: ${game.color || '#444'}">${game.icon || '🎮'}</span>
    <h2>${game.title}</h2>
    <p>${game.description}</p>
    <button type="button" class="main" autofocus>▶ Play</button>`,
    'gift',
  )
  Arcade.sfx('score')
  press(box, '.main', () => {
    leaveDialog()
    if (!('url' in game)) location.hash = `#/play/${game.id}`
    else if (game.newTab) window.open(game.url, '_blank', 'noopener')
    else location.assign(game.url)
  })
}
