/*
 * Lists the players with their scores and lets the owner ban, unban, remove a score or start a
 * gift. Bans go through one function that reloads the tab, while removing a score just takes its
 * pill away. The gift button hands the name to the gifts tab through the store.
 */
import { fill, html } from '../../../../lib/html'
import { OWNER } from '../../../../settings'
import { inputOf, onSubmit, press } from '../dom'
import { readIds, readList, readScores } from '../read'
import { call } from '../server'
import { openOwner } from './panel'
import { load, when } from './pieces'

export async function drawPlayers(body: HTMLElement) {
  const reply = await load<{ players: unknown; bans: unknown }>(body, 'players', 'players')
  if (!reply) return
  const bans = readIds(reply.bans)
  // Names are compared in lower case, so a ban on "Sam" also marks "sam".
  const banned = new Set(bans.map(name => name.toLowerCase()))
  // A time that is no number becomes 0, which keeps the sort sound and puts that player last,
  // after the most recent ones.
  const players = readList(reply.players, ({ n, t, games }) => ({
    name: String(n),
    t: Number(t) || 0,
    games: Object.entries(readScores(games)),
  })).sort((a, b) => b.t - a.t)

  const banButton = (name: string) => {
    // The button carries what a press will do, not how things stand: "on" for a player who is not
    // banned, an empty text for one who is.
    const on = !banned.has(name.toLowerCase())
    return html`<button type="button" class="small" data-ban="${on ? 'on' : ''}" value="${name}">${on ? 'Ban' : 'Unban'}</button>`
  }
  fill(
    body,
    html`<p class="muted">Everyone on a leaderboard. Banned names are kept off the leaderboards.</p>
    <form class="row"><input name="name" maxlength="16" placeholder="Ban a name" aria-label="Ban a name"><button>Ban</button></form>
    ${
      bans.length > 0 &&
      html`<p class="pills">Banned: ${bans.map(
        name =>
          html`<span class="pill">${name} <button type="button" data-ban="" value="${name}">unban</button></span>`,
      )}</p>`
    }
    <table class="players">
      <thead><tr><th>Player</th><th>Games</th><th></th></tr></thead>
      <tbody>${players.map(
        ({ name, t, games }) => html`<tr>
          <td><b>${name}</b><br><small class="muted">${when(t)}</small></td>
          <td><div class="pills">${games.map(
            ([
              id,
              score,
            ]) => html`<span class="pill" title="${Arcade.byId[id]?.title ?? id}">${Arcade.byId[id]?.icon ?? id} ${score}
              <button type="button" data-score="${id}" value="${name}" title="Remove this score" aria-label="Remove this score">✕</button></span>`,
          )}</div></td>
          <td><div class="row">
            <button type="button" class="small" data-gift value="${name}" title="Give Lumen Coins or a badge">🎁</button>
            ${name.toLowerCase() !== OWNER && banButton(name)}
          </div></td>
        </tr>`,
      )}</tbody>
    </table>`,
  )

  async function ban(target: string, on: boolean) {
    const { ok } = await call('ban', { target, on })
    if (!ok) return
    // A ban also deletes the player's scores; no game is named, unlike in the single-score button
    // below. It is awaited so that the redraw asks for the list after the deletion. Lifting a ban
    // sends no request about scores.
    if (on) await call('scoredel', { target })
    drawPlayers(body)
  }
  onSubmit(body, 'form', () => {
    const name = inputOf(body, 'name').value.trim()
    if (name) ban(name, true)
  })
  press(body, '[data-ban]', ({ value, dataset }) => ban(value, dataset.ban === 'on'))
  press(body, '[data-score]', async button => {
    const { ok } = await call('scoredel', { target: button.value, g: button.dataset.score })
    if (ok) button.closest('.pill')?.remove()
  })
  press(body, '[data-gift]', ({ value }) => {
    // Has to be stored before the tab opens, because drawGifts reads it while drawing.
    Arcade.store.set('giftTo', value)
    openOwner('gifts')
  })
}
