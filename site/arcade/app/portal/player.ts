import type { GameDefinition, PageCallbacks, RoundResult, Runner } from '../../contract'
import { claimBoard, drawBoard, loadBoard, signInNote } from './board'
import { $, onClick, show } from './dom'
import { wirePad } from './pad'
import { account, BRAND, iconOf, storedIds, storeFirst } from './shelf'

const RECENT = 12
/** Milliseconds for which a result takes no press: the last ones were meant for the game. Its buttons fade in meanwhile. */
const CALM = 600
const TOUCH = matchMedia('(pointer: coarse)').matches || 'ontouchstart' in window

let runner: Runner | null = null
/** The score on the card of a guest's round: it counts for the player who signs in there. */
let unsent: (() => void) | undefined
let open: GameDefinition | null = null
/** Wall clock, in milliseconds. */
let roundStart = 0
/** Times of `performance.now`: from when on a card over the game takes presses, and when the latest press began. */
let calmUntil = 0
let pressedAt = 0
let pressPadAgain = () => {}

const goHome = () => {
  location.hash = '#/'
}

export function openGame(id: string) {
  const def = Arcade.byId[id]
  // An address without a game of its own leaves no trace: Back would only lead to it again.
  if (!def) return location.replace('#/')
  if ('url' in def) {
    if (!def.newTab) return location.replace(def.url)
    window.open(def.url, '_blank', 'noopener')
    return location.replace('#/')
  }
  closeGame()
  open = def
  fillPage(def)
  storeFirst('recent', id, RECENT)
  beginRound()
  account()?.gameOpened(def)
  loadBoard($('pBoard'), id)
  runner = Arcade.run(def, $<HTMLCanvasElement>('canvas'), callbacks)
  Arcade._runner = runner
}

/** The page of a game whose script is still on its way. */
export function awaitGame() {
  closeGame()
  show('home', false)
  show('player', true)
  $('player').ariaBusy = 'true'
}

function beginRound() {
  roundStart = Date.now()
  unsent = undefined
  account()?.sync?.beginRound?.()
}

/** Stops the running game and gives its id. */
export function closeGame(): string | undefined {
  const id = open?.id
  runner?.stop()
  runner = Arcade._runner = null
  open = null
  beginRound()
  for (const box of ['pBoard', 'oBoard']) claimBoard($(box))
  if (document.fullscreenElement) document.exitFullscreen().catch(() => {})
  return id
}

function fillPage(def: GameDefinition) {
  show('home', false)
  show('player', true)
  $('player').ariaBusy = 'false'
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
  frameStage()
}

/** From the top of the page, or from the player bar on where the window is too low to show the stage below both. */
function frameStage() {
  scrollTo(0, 0)
  if ($('play').getBoundingClientRect().bottom > innerHeight) scrollTo(0, $('player').offsetTop)
}

function drawPause(paused: boolean) {
  $('pauseBtn').textContent = paused ? '▶' : '⏸'
  $('pauseBtn').ariaLabel = paused ? 'Resume' : 'Pause'
  show('pauseOverlay', paused)
  // A finger that plays on while the other one pauses lifts over the card: that is no press of its button.
  if (paused) calmUntil = performance.now()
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
    pressPadAgain()
    roundStart = Date.now()
  },
  onPause(paused) {
    drawPause(paused)
    if (!paused) pressPadAgain()
  },
  onOver(result) {
    show('overlay', !!result)
    if (result) roundOver(result)
    else {
      drawPause(false)
      pressPadAgain()
      beginRound()
    }
  },
}

async function roundOver(result: RoundResult) {
  const { won, score, best, isBest } = result
  calmUntil = performance.now() + CALM
  const box = $('oBoard')
  claimBoard(box)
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
  if (score <= 0) return loadBoard(box, id, acc.user ? undefined : signInNote())
  if (acc.user) return sendScore(id, score, seconds)
  unsent = async () => {
    const { user } = acc
    sendScore(id, score, seconds)
    await acc.sync?.pull()
    // What was no best here, or became that of the player before, may still be this one's. A crashed round has none.
    if (acc.user !== user || isBest === undefined) return
    if (score > Number(Arcade.store.get(`best.${id}`, 0))) Arcade.store.set(`best.${id}`, score)
  }
  return loadBoard(box, id, signInNote())
}

/** Sends the score of the round whose card is up, and shows its place there. */
async function sendScore(id: string, score: number, seconds: number) {
  const box = $('oBoard')
  const current = claimBoard(box)
  box.textContent = 'Saving your score…'
  const reply = await account()!.submitScore(id, score, seconds)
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

/** Also a press that began in the calm and ends after it does nothing. Without a pointer, a click is all there is. */
function keepCalm(e: MouseEvent) {
  const began = e.detail ? pressedAt : performance.now()
  if (began >= calmUntil) return
  e.preventDefault()
  e.stopPropagation()
}

/** Someone has signed in or out. */
export function playerChanged() {
  if (!unsent || !account()?.user) return
  unsent()
  unsent = undefined
}

export function wirePlayer() {
  const restart = () => runner?.restart()
  const togglePause = () => runner?.togglePause()
  onClick('backBtn', goHome)
  onClick('oBack', goHome)
  onClick('restartBtn', restart)
  onClick('oRestart', restart)
  onClick('startOverlay', () => runner?.begin())
  onClick('pauseBtn', togglePause)
  onClick('resumeBtn', togglePause)
  onClick('favBtn', toggleFavourite)
  onClick('fsBtn', toggleFullScreen)
  // Some phones have no full screen but for films.
  show('fsBtn', document.fullscreenEnabled)
  // The keyboard goes back to the game, or its next Space would press the button again.
  addEventListener('click', e => {
    if (open) (e.target as Element).closest<HTMLElement>('.top button, #player button')?.blur()
  })
  const notePress = () => {
    pressedAt = performance.now()
  }
  addEventListener('pointerdown', notePress, { capture: true })
  for (const card of ['overlay', 'pauseOverlay']) $(card).addEventListener('click', keepCalm, { capture: true })
  pressPadAgain = wirePad((code, down) => runner?.press(code, down))
  // Nobody may come back to a page that is hidden: a decided round counts now, before the sync sends what is saved.
  document.addEventListener('visibilitychange', () => document.hidden && runner?.finish?.())
  addEventListener('pagehide', e => (e.persisted ? runner?.finish?.() : closeGame()))
  matchMedia('(orientation: landscape)').addEventListener('change', () => open && frameStage())
  addEventListener('keydown', e => {
    if (e.key !== 'Escape' || e.repeat || $('player').hidden || document.fullscreenElement) return
    // The game hears of the key after this listener, and may have a use for it.
    setTimeout(() => !e.defaultPrevented && goHome())
  })
}
