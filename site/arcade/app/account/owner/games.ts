/*
 * Lets the owner pick the Game of the Day and two big features, and hide games. The form is filled
 * from state.config, and Save reads it back into one change for saveConfig.
 */
import { fill, html } from '../../../../lib/html'
import { find, findAll, press } from '../dom'
import { state } from '../state'
import { gameName, gameSelect, saveConfig, switchBox } from './pieces'

export function drawGames(body: HTMLElement) {
  const { featured, hidden, gotd } = state.config
  fill(
    body,
    html`<label>🌟 Game of the Day ${gameSelect('gotd', gotd)}</label>
    <label>Big feature 1 ${gameSelect('feature', featured[0])}</label>
    <label>Big feature 2 ${gameSelect('feature', featured[1])}</label>
    <h3>Hide games</h3>
    <p class="muted">Hidden games disappear for everyone else (you still see them, faded).</p>
    <div class="switches">${Arcade.games.map(({ id }) =>
      switchBox('hidden', gameName(id), hidden.includes(id), id),
    )}</div>
    <div class="row"><button type="button" class="main">Save</button></div>`,
  )
  const values = (selector: string) => findAll<HTMLInputElement>(body, selector).map(({ value }) => value)
  // An empty pick is dropped, so (none) followed by 'two' is sent as ['two'], which puts 'two' in
  // first place.
  press(body, '.main', () =>
    saveConfig(body, {
      featured: values('[name=feature]').filter(Boolean),
      hidden: values('[name=hidden]:checked'),
      gotd: find<HTMLSelectElement>(body, '[name=gotd]').value,
    }),
  )
}
