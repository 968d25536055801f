/*
 * Lets the owner unlock all levels and set the game speed, with no save button: each input event
 * stores both values and applies them.
 */
import { fill, html } from '../../../../lib/html'
import { find, inputOf } from '../dom'
import { applyPerks, ownerPerks } from '../perks'
import { switchBox } from './pieces'

const shown = (speed: number) => `${speed.toFixed(2)}x`

export function drawPerks(body: HTMLElement) {
  const { unlockAll, speed } = ownerPerks()
  fill(
    body,
    html`<p class="muted">Only work for you, on this device.</p>
    ${switchBox('unlockAll', 'Unlock every level in every game', unlockAll)}
    <label>Game speed: <b>${shown(speed)}</b>
      <input type="range" name="speed" min="0.25" max="2" step="0.25" value="${speed}"></label>
    <p class="muted">Slow it down to beat hard levels, or speed it up for a challenge. Takes effect right away.</p>`,
  )
  // Input events bubble, so one handler on the body serves the checkbox and the slider. The values
  // are stored before applyPerks, which is handed none.
  body.oninput = () => {
    const speed = Number(inputOf(body, 'speed').value)
    Arcade.store.set('perks', { unlockAll: inputOf(body, 'unlockAll').checked, speed })
    find(body, 'b').textContent = shown(speed)
    applyPerks()
  }
}
