import type { GameDefinition, PageCallbacks, RoundResult, Runner } from '../../contract'
import { claimBoard, drawBoard, loadBoard, signInNote } from './board'
import { $, onClick, show } from './dom'
import { account, BRAND, iconOf, storedIds, storeFirst } from './shelf'

const RECENT = 12
const TOUCH = matchMedia('(pointer: coarse)').matches || 'ontouchstart' in window

let runner: Runner | null = null
let open: GameDefinition | null = null
/** Wall clock, in milliseconds. */
let roundStart = 0

const goHome = () => {
  location.hash = '#/'
}

export function openGame(id: string) {
  const def = Arcade.byId[id]
  if (!def) return goHome()
  if ('url' in def) {
    if (!def.newTab) return location.assign(def.url)
    window.open(def.url, '_blank', 'noopener')
    return goHome()
  }
  closeGame()
  open = def
  fillPage(def)
  storeFirst('recent', id, RECENT)
  roundStart = Date.now()
  account()?.gameOpened(def)
  loadBoard($('pBoard'), id)
  runner = Arcade.run(def, $<HTMLCanvasElement>('canvas'), callbacks)
  Arcade._runner = runner
}

export function closeGame() {
  runner?.stop()
  runner = Arcade._runner = null
  open = null
  for (const box of ['pBoard', 'oBoard']) claimBoard($(box))
  if (document.fullscreenElement) document.exitFullscreen().catch(() => {})
}

function fillPage(def: GameDefinition) {
  show('home', false)
  show('player', true)
  $('pIcon').textContent = iconOf(def)
  $('pTitle').textContent = def.title
  $('pDesc').textContent = def.description ?? ''
  $('pControls').textContent = def.controls || 'Mouse / touch'
  for (const card of ['overlay', 'pauseOverlay', 'startOverlay']) show(card, false)
  drawPause(false)
  show('touchpad', TOUCH && !!def.touchPad)
  $('player').style.setProperty('--ratio', String(def.width! / def.height!))
  drawFavourite()
  document.title = `${def.title} — ${BRAND}`
  scrollTo(0, 0)
}

function drawPause(paused: boolean) {
  $('pauseBtn').textContent = paused ? '▶' : '⏸'
  show('pauseOverlay', paused)
}

function drawFavourite() {
  const favourite = !!open && storedIds('favs').includes(open.id)
  $('favBtn').textContent = favourite ? '★' : '☆'
  $('favBtn').style.color = favourite ? '#ffd84f' : ''
  $('favBtn').ariaPressed = String(favourite)
}

const callbacks: PageCallbacks = {
  onScore(score, best) {
    $('pScore').textContent = String(score)
    $('pBest').textContent = String(best)
  },
  onStatus(text) {
    $('pStatus').textContent = text
  },
  onWaiting(def) {
    $('sIcon').textContent = iconOf(def)
    $('sTitle').textContent = def.title
    $('sControls').textContent = def.controls ?? ''
    show('startOverlay', true)
  },
  onBegin() {
    show('startOverlay', false)
    roundStart = Date.now()
  },
  onPause: drawPause,
  onOver(result) {
    show('overlay', !!result)
    if (result) roundOver(result)
    else {
      drawPause(false)
      roundStart = Date.now()
    }
  },
}

async function roundOver(result: RoundResult) {
  const { won, score, best, isBest } = result
  const box = $('oBoard')
  const current = claimBoard(box)
  $('oTitle').textContent = result.text
  $('oScore').textContent = `Score: ${score}   ·   Best: ${best}`
  show('oBest', !!isBest)
  box.replaceChildren()
  const acc = account()
  if (!acc || !open) return

  const { id, title } = open
  const seconds = Math.round((Date.now() - roundStart) / 1000)
  if (score > 0 && (isBest || won)) {
    const coins = isBest ? (won ? 20 : 10) : 5
    acc.earn(coins, `${isBest ? 'New best in' : 'You won'} ${title}`)
  }
  if (!acc.user) return loadBoard(box, id, signInNote())
  if (score <= 0) return loadBoard(box, id)

  box.textContent = 'Saving your score…'
  const reply = await acc.submitScore(id, score, seconds)
  if (!current()) return
  if (!reply) return loadBoard(box, id)
  drawBoard(box, reply.top, reply.rank ? `You are #${reply.rank} on the leaderboard!` : undefined)
  claimBoard($('pBoard'))
  drawBoard($('pBoard'), reply.top)
}

function toggleFavourite() {
  if (!open) return
  const { id } = open
  const favs = storedIds('favs')
  if (favs.includes(id)) {
    Arcade.store.set(
      'favs',
      favs.filter(other => other !== id),
    )
  } else storeFirst('favs', id)
  drawFavourite()
  account()?.pushFavs()
}

function toggleFullScreen() {
  const change = document.fullscreenElement ? document.exitFullscreen() : fillScreen()
  change.catch(() => {})
}

/** A phone held upright turns with the game, where the browser lets it: most games are wide. */
async function fillScreen() {
  await $('stage').requestFullscreen()
  const orientation = screen.orientation as ScreenOrientation & { lock?(to: string): Promise<void> }
  await orientation.lock?.(open!.width! > open!.height! ? 'landscape' : 'portrait')
}

/** The pad follows the stage into full screen, where nothing else of the page is seen. */
function movePad() {
  if (document.fullscreenElement === $('stage')) $('stage').append($('touchpad'))
  else $('stage').after($('touchpad'))
}

function wirePad() {
  for (const button of $('touchpad').querySelectorAll<HTMLElement>('[data-key]')) {
    const press = (down: boolean) => (e: Event) => {
      e.preventDefault()
      button.classList.toggle('pressed', down)
      runner?.press(button.dataset.key!, down)
    }
    button.addEventListener('pointerdown', press(true))
    for (const type of ['pointerup', 'pointerleave', 'pointercancel']) button.addEventListener(type, press(false))
    button.addEventListener('contextmenu', e => e.preventDefault())
  }
}

export function wirePlayer() {
  const restart = () => runner?.restart()
  const togglePause = () => runner?.togglePause()
  onClick('backBtn', goHome)
  onClick('oBack', goHome)
  onClick('restartBtn', restart)
  onClick('oRestart', restart)
  onClick('sPlay', () => runner?.begin())
  onClick('pauseBtn', togglePause)
  onClick('resumeBtn', togglePause)
  onClick('favBtn', toggleFavourite)
  onClick('fsBtn', toggleFullScreen)
  // The keyboard goes back to the game, or its next Space would press the button again.
  $('player').addEventListener('click', e => (e.target as Element).closest<HTMLElement>('button')?.blur())
  wirePad()
  document.addEventListener('fullscreenchange', movePad)
  addEventListener('keydown', e => {
    if (e.key !== 'Escape' || e.repeat || !open || document.fullscreenElement) return
    // The game hears of the key after this listener, and may have a use for it.
    setTimeout(() => !e.defaultPrevented && goHome())
  })
}
