import { $, el, onClick, show } from './dom'
import { drawHero, drawShelves, homeShows, leaveHome, showHome, wireHome } from './home'
import { closeGame, openGame, wirePlayer } from './player'
import { account, BRAND } from './shelf'

/** Time of `performance.now` at which the page last changed. */
let shownAt = 0

const wantedGame = () => location.hash.match(/^#\/play\/([\w-]+)/)?.[1]

function route() {
  shownAt = performance.now()
  const id = wantedGame()
  if (id) {
    leaveHome(id)
    return openGame(id)
  }
  showHome(closeGame())
}

/** Asks for all game scripts at once; they run in the order of the manifest. A missing one holds up no other. */
function loadGames() {
  let pending = ARCADE_MANIFEST.length
  const drawing = setInterval(showArrived, 200)
  const finish = () => {
    if (--pending > 0) return
    clearInterval(drawing)
    drawHero()
    // Someone may have found a game before the last one was there, and plays it.
    if (homeShows()) route()
  }
  if (!pending) finish()
  for (const id of ARCADE_MANIFEST) {
    const script = document.createElement('script')
    script.src = `games/${id}.js?v=${globalThis.ARCADE_VERSION || 1}`
    script.async = false
    script.onload = finish
    script.onerror = () => {
      console.warn('Missing game', id)
      finish()
    }
    document.body.append(script)
  }
}

/** On a slow line the first games can be seen and played long before the last one is there. */
function showArrived() {
  if (!homeShows() || !Arcade.games.length) return
  if (Arcade.byId[wantedGame() ?? '']) return route()
  drawHero()
  drawShelves()
}

function drawMute() {
  $('muteBtn').textContent = Arcade.muted ? '🔇' : '🔊'
  $('muteBtn').ariaPressed = String(Arcade.muted)
}

function toggleMute() {
  Arcade.muted = !Arcade.muted
  Arcade.store.set('muted', Arcade.muted)
  drawMute()
}

function drawUser() {
  const acc = account()
  if (!acc) return
  const face = el('span', 'face', acc.user ? acc.profile?.avatar || '🙂' : '👤')
  face.ariaHidden = 'true'
  if (acc.user) face.style.borderColor = acc.profile?.color || '#ff4fa3'
  const name = el('span', 'name', acc.user?.name ?? 'Sign in')
  $('userBtn').replaceChildren(face, name, acc.user && acc.admin ? '👑' : '')
  show('surveyBtn', acc.survey.open && acc.survey.qs.length > 0)
}

function accountChanged() {
  drawUser()
  if (!homeShows()) return
  drawHero()
  drawShelves()
}

for (const id of ['brandName', 'footerBrand']) $(id).textContent = BRAND
document.title = `${BRAND} — Free Classic Games`
wireHome()
wirePlayer()
drawMute()
onClick('muteBtn', toggleMute)
onClick('userBtn', () => account()?.openPanel())
onClick('surveyBtn', () => account()?.openSurvey())
account()?.onChange(accountChanged)
addEventListener('hashchange', route)
// The second half of a double click was meant for the page that is gone.
const dropSecondHalf = (e: MouseEvent) => {
  if (e.detail < 2 || performance.now() - shownAt > 500) return
  e.preventDefault()
  e.stopPropagation()
}
addEventListener('click', dropSecondHalf, { capture: true })
drawUser()
loadGames()

globalThis.Portal = {
  refresh() {
    if (homeShows()) drawShelves()
  },
}
for (const label of document.querySelectorAll<HTMLElement>('[data-ver]')) {
  label.textContent = label.dataset.ver + GAME_VERSION
}
