import type { Definition } from '../../contract'
import { $, el, link, onClick, redraw, show } from './dom'
import { isComing, isLoading } from './games'
import { account, BRAND, config, expectedOf, iconOf, routeOf, storedIds } from './shelf'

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
const hrefOf = (def: Definition) => ('url' in def ? def.url : routeOf(def.id))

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
  drawHome()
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

export function drawHome() {
  drawHero()
  drawShelves()
}

/** Featured games, the Game of the Day and the news. */
function drawHero() {
  const chosen = expectedOf(config().featured)
  const featured = chosen.length ? chosen : expectedOf(FEATURED)
  redraw($('hero'), featured.slice(0, 2).map(featureCard))

  const { gotd } = config()
  const today = Arcade.byId[gotd]
  show('gotd', !!today || isComing(gotd))
  if (!$('gotd').hidden) {
    $<HTMLAnchorElement>('gotd').href = today ? hrefOf(today) : routeOf(gotd)
    const title = el('span', '', today && `${iconOf(today)} `, el('b', '', today?.title))
    $('gotd').replaceChildren(el('span', 'tag', '🌟 Game of the Day'), title, el('span', 'go', 'Play ▶'))
  }

  const news = account()?.news
  show('news', !!news?.text && news.id !== Arcade.store.get('newsSeen', 0))
  $('newsText').textContent = news?.text ?? ''
}

function featureCard(def?: Definition) {
  const parts = [
    el('span', 'icon', def && iconOf(def)),
    el('span', 'tag', `Featured · ${def?.category}`),
    el('h2', '', def?.title ?? 'Title'),
    // As many lines as most games need: what lies below stays where it is.
    el('p', '', def?.description ?? 'describe '.repeat(15)),
    el('span', 'go', '▶ Play now'),
  ]
  return def ? link(routeOf(def.id), 'feature', ...parts) : el('span', 'feature coming', ...parts)
}

/** Chips and cards. */
export function drawShelves() {
  $('grid').ariaBusy = String(isLoading())
  drawChips()
  drawGrid()
}

/** What the owner has hidden is listed for the owner only. A game on its way keeps its place, unless it may not belong. */
function gamesIn(name: string): (Definition | undefined)[] {
  if (name === 'Favorites') return expectedOf(storedIds('favs'))
  if (name === 'Recent') return expectedOf(storedIds('recent'))
  const { hidden } = config()
  const listed = expectedOf(account()?.admin ? ARCADE_MANIFEST : ARCADE_MANIFEST.filter(id => !hidden.includes(id)))
  return name === 'All' ? listed : listed.filter(def => def?.category === name)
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
  const matches = (def?: Definition) =>
    def ? `${def.title} ${def.description} ${def.category}`.toLowerCase().includes(wanted) : !wanted
  const games = gamesIn(category).filter(matches)
  // Nobody knows yet that there is none.
  if (isLoading() && !games.length) games.push(undefined)
  const favs = new Set(storedIds('favs'))
  redraw(
    $('grid'),
    games.map(def => (def ? gameCard(def, favs.has(def.id)) : comingCard())),
  )
  show('empty', !games.length)
  if (!games.length) drawEmpty()
  show('hero', !wanted && category === 'All')
}

/** As high as any other card. */
const comingCard = () => el('span', 'card coming', el('span', 'pic'), el('b', '', 'Title'), el('small', '', 'Category'))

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
