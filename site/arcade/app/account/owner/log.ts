/*
 * Shows the owner which games are played most and who played what lately, both from a single
 * server reply.
 */
import { fill, html } from '../../../../lib/html'
import { readList, readScores } from '../read'
import { gameName, load, when } from './pieces'

const MOST_PLAYED = 20
const RECENT = 200

export async function drawLog(body: HTMLElement) {
  const reply = await load<{ counts: unknown; log: unknown }>(body, 'plays', 'the play log')
  if (!reply) return
  // Ids without a registered game go before the cut, so they take none of the 20 places.
  const counts = Object.entries(readScores(reply.counts))
    .filter(([id]) => Arcade.byId[id])
    .sort((a, b) => b[1] - a[1])
    .slice(0, MOST_PLAYED)
  // Takes the first 200 entries in the order the server sent them; nothing is sorted here.
  const recent = readList(reply.log, ({ t, n, g }) => ({ t, n: String(n ?? ''), g: String(g) })).slice(0, RECENT)
  fill(
    body,
    html`<h3>Most played</h3>
    <p class="pills">${
      counts.length
        ? counts.map(([id, count]) => html`<span class="pill">${gameName(id)} <b>${count}</b></span>`)
        : html`<span class="muted">Nothing yet.</span>`
    }</p>
    <h3>Recent</h3>
    <table>
      <thead><tr><th>When</th><th>Player</th><th>Game</th></tr></thead>
      <tbody>${recent.map(
        ({ t, n, g }) => html`<tr><td class="muted">${when(t)}</td><td>${n}</td><td>${gameName(g)}</td></tr>`,
      )}</tbody>
    </table>`,
  )
}
