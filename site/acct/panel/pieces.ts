import { html, type Markup, raw } from '../../lib/html'
import type { Badge, Money } from '../api'
import { colorOf } from './look'

/** Games of the site by the first part of their address; a key without a name shows as it is. */
export const GNAME: Record<string, string> = {
  arcade: 'Arcade',
  racing: 'Racing Torvex',
  kestrane: 'Kestrane',
}

/** A whole number of coins, however the server wrote it. */
export const whole = (value: unknown) => Math.floor(Number(value)) || 0

const COIN = raw(
  [
    ['#8a5a00', 'M2 0h4v1h1v1h1v4h-1v1h-1v1h-4v-1h-1v-1h-1v-4h1v-1h1z'], // ring
    ['#ffd23f', 'M2 1h4v1h1v4h-1v1h-4v-1h-1v-4h1z'], // face
    ['#fff6c0', 'M2 2h1v2h-1z'], // highlight
    ['#ff9f1a', 'M6 3h1v3h-2v-1h1z'], // shade
    ['#8a5a00', 'M3 2h1v3h2v1h-3z'], // the L
  ]
    .map(([color, path]) => `<path fill="${color}" d="${path}"/>`)
    .join(''),
)

/** The coin of 8 by 8 square pixels, drawn `px` wide. */
export function coin(px: number): Markup {
  const size = px > 0 && px <= 512 ? Number(px) : 16
  return html`<span class="tv-coin"><svg width="${size}" height="${size}" viewBox="0 0 8 8" role="img" aria-label="Lumen Coins">${COIN}</svg><sup aria-hidden="true">™</sup></span>`
}

export const badge = ({ text, color }: Badge) =>
  html`<span class="tv-badge" style="background:${colorOf(color)}">★ ${text}</span>`

export function moneyList(money: Money | undefined): Markup {
  const entries = Object.entries(money ?? {}).sort(([, a], [, b]) => whole(b.t) - whole(a.t))
  if (!entries.length) return html`<p class="tv-muted">Play a game while signed in and its money shows up here.</p>`
  return html`${entries.map(([game, { a, l }]) => {
    const name = Object.hasOwn(GNAME, game) ? GNAME[game] : game
    return html`<div class="tv-line">${name}: <b>${whole(a).toLocaleString()}</b> ${l}</div>`
  })}`
}
