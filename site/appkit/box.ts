import { fill, html, raw } from '../lib/html'
import type { AppKit } from './api'

const STYLE = `
.tv-install {
  position: fixed; z-index: 2147483000; top: 14px; left: 50%; box-sizing: border-box; width: 380px; max-width: 92%;
  padding: 16px 40px; border: 3px solid #ffd23f; background: #140c2a; color: #fff; font: 14px/1.5 system-ui, sans-serif;
  text-align: center; transform: translateX(-50%); box-shadow: 6px 6px 0 #000a;
}
.tv-install p { margin: 8px 0 0 }
.tv-install h2 { margin: 0; color: #ffd23f; font: bold 16px/1.3 system-ui, sans-serif }
.tv-install small { color: #b9a9e8; font-size: 12px }
.tv-install button { border: 0; font: bold 15px system-ui, sans-serif; cursor: pointer }
.tv-install [data-do='install'] { min-height: 42px; padding: 8px 26px; background: #ffd23f; color: #000 }
.tv-install [data-do='close'] {
  position: absolute; top: 0; right: 0; width: 40px; height: 40px; background: none; color: #fff; font-size: 22px;
}
.tv-install button:focus-visible { outline: 3px solid #fff; outline-offset: 2px }
`

function howTo({ ios, android }: AppKit) {
  if (ios) return html`Tap <b>Share</b> ⬆ then <b>Add to Home Screen</b>.`
  if (android) return html`Tap the browser menu <b>⋮</b> then <b>Install app</b> (or <b>Add to Home screen</b>).`
  return html`Click the <b>install</b> icon at the right end of the address bar, or the browser menu then <b>Install</b>.`
}

/** The box that offers the game as an app: with a button when the browser made an offer, else with the way to do it. */
export function makeInstallBox(kit: AppKit) {
  const box = document.createElement('div')
  box.className = 'tv-install'
  box.role = 'dialog'
  box.ariaLabel = 'Download this game'
  box.onclick = async e => {
    const action = (e.target as Element).closest<HTMLElement>('[data-do]')?.dataset.do
    if (action === 'close') box.remove()
    if (action !== 'install') return
    if (await kit.install()) box.remove()
    else show()
  }

  /** Shows the box, or brings the shown one up to date. */
  function show() {
    fill(
      box,
      html`${raw(`<style>${STYLE}</style>`)}
        <h2>DOWNLOAD THIS GAME</h2>
        <p>${kit.offer ? html`<button type="button" data-do="install">INSTALL</button>` : howTo(kit)}</p>
        <p><small>It gets its own icon and plays with no internet too.</small></p>
        <button type="button" data-do="close" aria-label="Close">×</button>`,
    )
    document.body.append(box)
  }

  return { show, remove: () => box.remove() }
}
