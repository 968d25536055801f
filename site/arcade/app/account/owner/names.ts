/*
 * Edits the table that ties real names to games. Adding and deleting change a local copy and
 * redraw the whole tab, and saving sends that copy as one table through saveConfig.
 */
import { fill, html } from '../../../../lib/html'
import { find, inputOf, onSubmit, press } from '../dom'
import { nameKey } from '../names'
import { state } from '../state'
import { gameName, gameSelect, saveConfig } from './pieces'

/**
 * Compares the "name,id" texts built in draw. A space sorts before a comma, so "kit low,gone"
 * comes before "kit,one".
 */
const byText = ([a]: [string, string], [b]: [string, string]) => (a < b ? -1 : 1)

/** Works on a copy of the names table until "Save names". */
export function drawNames(body: HTMLElement) {
  const names = { ...state.config.names }

  // Replaces all the markup, so the handlers below have to be attached again after every fill.
  function draw() {
    const rows = Object.entries(names).map(([name, id]): [string, string] => [`${name},${id}`, name])
    fill(
      body,
      html`<p class="muted">When someone types a real name in the search box, their game pops up. Names without a game here still get a "lucky game".</p>
      <form class="row">
        <input name="name" maxlength="40" placeholder="Real name, e.g. Maria" aria-label="Real name">
        ${gameSelect('game')}
        <button>Add</button>
      </form>
      <table>
        <thead><tr><th>Name</th><th>Game</th><th></th></tr></thead>
        <tbody>${
          rows.length
            ? rows.sort(byText).map(
                ([, name]) => html`<tr>
                  <td><b>${name}</b></td>
                  <td>${gameName(names[name])}</td>
                  <td><button type="button" class="small" data-delete="${name}" aria-label="Delete ${name}">🗑</button></td>
                </tr>`,
              )
            : html`<tr><td colspan="3" class="muted">No names yet.</td></tr>`
        }</tbody>
      </table>
      <div class="row"><button type="button" class="main">Save names</button></div>`,
    )
    onSubmit(body, 'form', () => {
      // Stored under the same key that nameGame looks up. A name already in the table gets the new
      // game.
      const key = nameKey(inputOf(body, 'name').value)
      const game = find<HTMLSelectElement>(body, 'select').value
      if (!key || !game) return
      names[key] = game
      draw()
      // The old field went away with the redraw, so this finds and focuses the new one.
      inputOf(body, 'name').focus()
    })
    press(body, '[data-delete]', button => {
      delete names[button.dataset.delete!]
      draw()
    })
    press(body, '.main', () => saveConfig(body, { names }))
  }

  draw()
}
