import type { Definition } from '../../contract'
import { $, el, link, onClick, redraw, show } from './dom'
import { account, BRAND, config, gamesOf, iconOf, routeOf, storedIds } from './shelf'

const CATEGORIES = ['All', 'Favorites', 'Recent', 'Arcade', 'Puzzle', 'Board & Card', 'Skill', 'Sports']
const FEATURED = ['fling-flock', 'hop-hero']
const NAME_PAUSE = 700

let category = 'All'
let nameTimer: ReturnType<typeof setTimeout> | undefined
/** The search text that last opened the name pop-up. */
let poppedName = ''
/** How far the list was scrolled when a game was opened from it, and how far down the window the game's card was. */
let place = 0
let cardTop: number | undefined

const search = () => $<HTMLInputElement>('search').value
const normal = (text: string) => text.trim().toLowerCase()
const hrefOf = (def: Definition) => ('url' in def ? def.url : routeOf(def))

export const homeShows = () => !$('home').hidden

export function leaveHome(id: string) {
  clearTimeout(nameTimer)
  if (!homeShows()) return
  place = scrollY
  const card = cardNear(id, innerHeight / 2)
  cardTop = card && topOf(card)
}

/** Shows the home page, after a game at the place and the card it was opened from. */
export function showHome(playedId?: string) {
  show('player', false)
  show('home', true)
  document.title = `${BRAND} — Free Classic Games`
  drawShelves()
  if (!playedId) return
  // A search that was begun over the game shows what it finds.
  const searching = document.activeElement === $('search')
  scrollTo(0, searching ? 0 : place)
  const card = !searching && cardTop !== undefined && cardNear(playedId, cardTop)
  if (!card) return
  // What stands above the list may have grown meanwhile.
  scrollBy(0, topOf(card) - cardTop!)
  card.focus({ preventScroll: true })
}

/** How far down the window the card belongs: the page may be sliding in, and the card rise under the mouse. */
function topOf(card: HTMLElement) {
  let top = -scrollY
  for (let part: Element | null = card; part instanceof HTMLElement; part = part.offsetParent) top += part.offsetTop
  return top
}

/** A game may have a feature card too: gives the one nearest to that height of the window. */
function cardNear(id: string, y: number): HTMLElement | undefined {
  const away = (card: HTMLElement) => Math.abs(topOf(card) - y)
  return [...$('home').querySelectorAll<HTMLElement>(`a[href="#/play/${id}"]`)]
    .filter(card => card.offsetHeight > 0)
    .sort((a, b) => away(a) - away(b))[0]
}

/** Featured games, the Game of the Day and the news. */
export function drawHero() {
  const chosen = gamesOf(config().featured)
  const featured = chosen.length ? chosen : gamesOf(FEATURED)
  redraw($('hero'), featured.slice(0, 2).map(featureCard))

  const today = Arcade.byId[config().gotd]
  show('gotd', !!today)
  if (today) {
    $<HTMLAnchorElement>('gotd').href = hrefOf(today)
    const title = el('span', '', `${iconOf(today)} `, el('b', '', today.title))
    $('gotd').replaceChildren(el('span', 'tag', '🌟 Game of the Day'), title, el('span', 'go', 'Play ▶'))
  }

  const news = account()?.news
  show('news', !!news?.text && news.id !== Arcade.store.get('newsSeen', 0))
  $('newsText').textContent = news?.text ?? ''
}

function featureCard(def: Definition) {
  return link(
    routeOf(def),
    'feature',
    el('span', 'icon', iconOf(def)),
    el('span', 'tag', `Featured · ${def.category}`),
    el('h2', '', def.title),
    el('p', '', def.description),
    el('span', 'go', '▶ Play now'),
  )
}

/** Chips and cards. */
export function drawShelves() {
  drawChips()
  drawGrid()
}

/** Every listed game; what the owner has hidden is listed for the owner only. */
function orderedGames(): Definition[] {
  const { hidden } = config()
  const all = gamesOf(ARCADE_MANIFEST)
  return account()?.admin ? all : all.filter(def => !hidden.includes(def.id))
}

function gamesIn(name: string): Definition[] {
  if (name === 'Favorites') return gamesOf(storedIds('favs'))
  if (name === 'Recent') return gamesOf(storedIds('recent'))
  return orderedGames().filter(def => name === 'All' || def.category === name)
}

function drawChips() {
  const chips = CATEGORIES.flatMap(name => {
    const count = gamesIn(name).length
    if (!count && (name === 'Favorites' || name === 'Recent')) return []
    const chip = el('button', 'chip', name, el('small', '', String(count))) as HTMLButtonElement
    chip.type = 'button'
    chip.value = name
    chip.ariaPressed = String(name === category)
    return chip
  })
  redraw($('chips'), chips)
}

function chooseCategory(e: Event) {
  const chip = (e.target as Element).closest<HTMLButtonElement>('.chip')
  if (!chip) return
  category = chip.value
  const focused = document.activeElement === chip
  drawShelves()
  if (focused) $('chips').querySelector<HTMLElement>('[aria-pressed=true]')?.focus()
}

function drawGrid() {
  const wanted = normal(search())
  const games = gamesIn(category).filter(def =>
    `${def.title} ${def.description} ${def.category}`.toLowerCase().includes(wanted),
  )
  const favs = new Set(storedIds('favs'))
  redraw(
    $('grid'),
    games.map(def => gameCard(def, favs.has(def.id))),
  )
  show('empty', !games.length && Arcade.games.length > 0)
  if (!games.length) drawEmpty()
  show('hero', !wanted && category === 'All')
}

function gameCard(def: Definition, favourite: boolean) {
  const today = config().gotd === def.id
  const hidden = config().hidden.includes(def.id)
  const best = Arcade.store.get(`best.${def.id}`, 0)
  const card = link(
    hrefOf(def),
    `card${today ? ' today' : ''}${hidden ? ' faded' : ''}`,
    el(
      'span',
      'pic',
      el('span', 'icon', iconOf(def)),
      favourite && el('span', 'star', '★'),
      today && el('span', 'badge', '🌟 Today'),
      hidden && el('span', 'badge grey', 'hidden'),
    ),
    el('b', '', def.title),
    el('small', '', def.category, typeof best === 'number' && best !== 0 && el('i', '', `★ ${best}`)),
  )
  card.title = def.description
  card.style.setProperty('--c', def.color || '#444')
  if ('url' in def && def.newTab) {
    card.target = '_blank'
    card.rel = 'noopener'
  }
  return card
}

function drawEmpty() {
  const lucky = account()?.luckyGame(search())
  if (!lucky) {
    $('empty').textContent = 'No games match that search.'
    return
  }
  const offer = el('button', 'link', 'See your lucky game 🍀')
  offer.addEventListener('click', () => account()?.showNameGame(lucky))
  $('empty').replaceChildren('No games match that. Is that your name? ', offer)
}

function onSearch() {
  if (location.hash.startsWith('#/play/')) location.hash = '#/'
  drawGrid()
  clearTimeout(nameTimer)
  const text = search()
  nameTimer = setTimeout(() => {
    const match = account()?.nameGame(text)
    if (match && normal(text) !== poppedName) popName(text, match)
  }, NAME_PAUSE)
}

function onSearchEnter(e: Event) {
  const text = search()
  const match = account()?.nameGame(text) ?? ($('empty').hidden ? null : account()?.luckyGame(text))
  if (!match) return
  // The pop-up takes the focus at once, and the rest of this press would reach its button.
  e.preventDefault()
  clearTimeout(nameTimer)
  popName(text, match)
}

function popName(text: string, match: Parameters<NonNullable<typeof Acc>['showNameGame']>[0]) {
  poppedName = normal(text)
  account()?.showNameGame(match)
}

export function wireHome() {
  $('search').addEventListener('input', onSearch)
  $('search').addEventListener('keydown', e => {
    if (e.key === 'Enter' && !e.isComposing) onSearchEnter(e)
  })
  $('chips').addEventListener('click', chooseCategory)
  onClick('newsX', () => {
    Arcade.store.set('newsSeen', account()?.news.id)
    show('news', false)
  })
}
