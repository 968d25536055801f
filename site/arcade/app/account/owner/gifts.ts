/*
 * Draws the form that gives coins or a badge to one player or to everyone, and sends it through
 * the site's own TV object instead of the arcade's server calls. The players tab can leave a name
 * in the store under 'giftTo', which fills the player field.
 */
import { fill, html } from '../../../../lib/html'
import { OWNER } from '../../../../settings'
import { find, inputOf, onSubmit } from '../dom'
import { state } from '../state'
import { note, switchBox } from './pieces'

const COLORS = ['yellow', 'cyan', 'pink', 'green', 'orange']

export function drawGifts(body: HTMLElement) {
  // Both sign-ins count: the site account must be the owner and the arcade state must be admin.
  // Otherwise the form is shown with its button disabled.
  const allowed = !!globalThis.TV?.owner && state.admin
  const to = String(Arcade.store.get('giftTo', ''))
  // The name is cleared as soon as it is read, so it fills the field for one visit and not for
  // later ones.
  Arcade.store.set('giftTo', '')
  fill(
    body,
    html`<p class="muted">Give Lumen Coins or a badge. They work on every Tovimar game, and the player gets a note from you.</p>
    ${
      !allowed &&
      html`<p class="error">The Tovimar account button (in the corner) has to be signed in as ${OWNER} too. Sign in there, then come back.</p>`
    }
    <form class="stack">
      <label>Player <input name="target" maxlength="16" placeholder="name" spellcheck="false" value="${to}"></label>
      ${switchBox('everyone', 'Everyone with an account', false)}
      <label>Lumen Coins (use a minus to take away) <input name="coins" type="number" step="1" value="50"></label>
      <label>Badge (optional) <input name="badge" maxlength="24" placeholder="e.g. Arcade Champ"></label>
      <label>Badge color <select name="color">${COLORS.map(color => html`<option>${color}</option>`)}</select></label>
      <label>Note (optional) <input name="note" maxlength="120" placeholder="Great job!"></label>
      <div class="row">
        <button class="main"${!allowed && html` disabled`}>🎁 Give</button>
        <a href="/account/" target="_blank" rel="noopener">Full Tovimar panel ↗</a>
      </div>
    </form>`,
  )
  const text = (name: string) => inputOf(body, name).value.trim()
  const everyone = inputOf(body, 'everyone')
  everyone.addEventListener('change', () => {
    inputOf(body, 'target').disabled = everyone.checked
  })
  const give = find<HTMLButtonElement>(body, '.main')

  onSubmit(body, 'form', async () => {
    const site = globalThis.TV
    // A disabled button means either that giving is not allowed or that a gift is still on its
    // way.
    if (!site || give.disabled) return
    // Target and toAll are read before the call, so the note names whoever the gift went to, even
    // if the form changes meanwhile.
    const target = text('target')
    const toAll = everyone.checked
    if (!toAll && !target) return note(body, 'Type a player name.', true)
    if (toAll && !confirm('Give this to EVERY player?')) return
    // A second press would give twice.
    give.disabled = true
    // An empty coins field counts as 0, and a negative number is passed on as it is.
    const reply = await site.call('o_give', {
      target,
      everyone: toAll,
      coins: Number(text('coins')) || 0,
      badge: text('badge'),
      color: text('color'),
      note: text('note'),
    })
    give.disabled = false
    if (reply.ok) note(body, `Sent to ${toAll ? 'everyone' : target}!`)
    else note(body, reply.error || 'That did not work.', true)
  })
}
