import { $, el, onClick, show } from './dom'
import { isComing, loadGames } from './games'
import { drawHome, drawShelves, homeShows, leaveHome, showHome, wireHome } from './home'
import { awaitGame, closeGame, openGame, playerChanged, wirePlayer } from './player'
import { mendPresses } from './presses'
import { account, BRAND } from './shelf'

/** Milliseconds for which games that arrive gather before the list is drawn again. */
const GATHERING = 150

let gathers = false

const wantedGame = () => location.hash.match(/^#\/play\/([\w-]+)/)?.[1]

function route() {
  const id = wantedGame()
  // The way forward to a game would else scroll the list to its top before it is left.
  history.scrollRestoration = id ? 'manual' : 'auto'
  if (!id) return showHome(closeGame())
  leaveHome(id)
  if (isComing(id)) awaitGame()
  else openGame(id)
}

function gameAnswered(id: string) {
  if (id === wantedGame()) route()
  if (gathers) return
  gathers = true
  setTimeout(() => {
    gathers = false
    if (homeShows()) drawHome()
  }, GATHERING)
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
  playerChanged()
  if (homeShows()) drawHome()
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
mendPresses()
drawUser()
route()
loadGames(wantedGame(), gameAnswered)

globalThis.Portal = {
  refresh() {
    if (homeShows()) drawShelves()
  },
}
for (const label of document.querySelectorAll<HTMLElement>('[data-ver]')) {
  label.textContent = label.dataset.ver + GAME_VERSION
}
