import { fill, html } from '../../../lib/html'
import { finite } from '../../kit/basics/saved'
import type { ShopTab } from '../account/api'
import { find, findAll, inputOf, press, say } from '../account/dom'
import { type Item, LOOKS, levelPasses, PRICE, SLOWMO } from './items'
import { buy, isBeingBought } from './purchase'
import { THEMES, type ThemeKey, wearTheme, wornTheme } from './theme'

const TABS: Record<ShopTab, string> = { look: '✨ Looks', power: '⚡ Powers & unlocks' }

let tab: ShopTab = 'look'

const speedText = (speed: number) => `${speed.toFixed(2)}x`

export function openShop(wanted?: ShopTab) {
  if (wanted && Object.hasOwn(TABS, wanted)) tab = wanted
  const box = globalThis.Acc?.modal(html`<h2>🪙 Lumen Coin Shop</h2><div class="stack shop"></div>`, 'wide')
  if (box) draw(find(box, '.shop'))
}

/** Only an owner on both accounts takes things without paying. */
const isOwner = () => !!globalThis.TV?.owner && !!globalThis.Acc?.admin

function draw(body: HTMLElement) {
  const focused = findAll(body, 'button').indexOf(document.activeElement as HTMLButtonElement)
  const items = tab === 'look' ? Object.values(LOOKS).flat() : [SLOWMO, ...levelPasses()]
  fill(
    body,
    html`${head()}
    <nav class="tabs">${Object.entries(TABS).map(
      ([key, label]) =>
        html`<button type="button" value="${key}" aria-pressed="${String(key === tab)}">${label}</button>`,
    )}</nav>
    ${tab === 'look' ? looks() : powers()}
    <p class="note" role="status"></p>
    <small class="muted">Arcade version ${GAME_VERSION}</small>`,
  )
  findAll(body, 'button')[focused]?.focus({ preventScroll: true })

  press(body, 'nav button', ({ value }) => {
    tab = value as ShopTab
    draw(body)
  })
  press(body, '[data-sign-in]', signIn)
  press(body, '[data-real]', () => {
    globalThis.Acc?.closeModal()
    globalThis.TV?.open('real')
  })
  press(body, '[data-theme]', ({ dataset }) => {
    wearTheme(dataset.theme as ThemeKey | '')
    draw(body)
  })
  press(body, '[data-buy]', button => {
    const item = items.find(({ key }) => key === button.dataset.buy)
    if (item) order(body, item)
  })
  body.querySelector('[name=speed]')?.addEventListener('input', () => {
    const speed = Number(inputOf(body, 'speed').value)
    Arcade.store.set('slowmoSpeed', speed)
    find(body, '.speed b').textContent = speedText(speed)
    globalThis.Acc?.applyPerks()
  })
}

function head() {
  const { TV } = globalThis
  const signedIn = !!TV?.user
  return html`<div class="row purse">
      <span>🪙 <b>${signedIn ? TV.coins : '—'}</b> Lumen Coins</span>
      ${!signedIn && html`<button type="button" class="main" data-sign-in>Sign in to shop</button>`}
    </div>
    ${
      signedIn &&
      TV.needReal &&
      html`<p class="error">Type your real name in your Tovimar Account to earn and spend Lumen Coins.
        <button type="button" class="small" data-real>Type it now</button></p>`
    }
    <p class="muted">Earn coins by beating your best scores, winning games and doing the survey. Your coins work on every Tovimar game.</p>`
}

const heading = (title: string, price: number, rest: string) =>
  html`<h3>${title} <small class="muted">🪙 ${price} ${rest}</small></h3>`

const shelf = (items: Item[]) => html`<div class="shelf">${items.map(card)}</div>`

function card({ key, price, label, picture }: Item) {
  const waiting = isBeingBought(key)
  return html`<article>
    <span class="picture">${picture}</span>
    ${picture.markup !== label && html`<b>${label}</b>`}
    ${
      Arcade.owns(key)
        ? html`<span class="yours">✓ Yours</span>`
        : html`<button type="button" data-buy="${key}" aria-label="Buy ${label} for ${price}"${waiting && html` disabled`}>${
            waiting ? '…' : isOwner() ? 'Take (owner)' : `🪙 ${price}`
          }</button>`
    }
  </article>`
}

function looks() {
  const themes = LOOKS.themes.filter(({ key }) => Arcade.owns(key))
  const worn = wornTheme()
  const choice = (key: ThemeKey | '', name: string) =>
    html`<button type="button" data-theme="${key}" aria-pressed="${String(key === worn)}">${name}</button>`
  return html`${heading('Avatars', PRICE.avatar, 'each · show on your profile')}
    ${shelf(LOOKS.avatars)}
    ${heading('Avatar colors', PRICE.color, 'each')}
    ${shelf(LOOKS.colors)}
    ${heading('Arcade themes', PRICE.theme, 'each · recolor the whole Arcade')}
    ${shelf(LOOKS.themes)}
    ${
      themes.length > 0 &&
      html`<div class="row tabs">Use theme: ${choice('', 'Classic')}${themes.map(({ theme }) => choice(theme!, THEMES[theme!].name))}</div>`
    }`
}

function powers() {
  const speed = finite(Arcade.store.get('slowmoSpeed', 1), 1) || 1
  return html`${heading('Slow-Mo Pass', PRICE.slowmo, '· every game')}
    <p class="muted">Slow any game down (down to half speed) to beat the hard parts.</p>
    ${shelf([SLOWMO])}
    ${
      Arcade.owns(SLOWMO.key) &&
      html`<label class="speed">Game speed: <b>${speedText(speed)}</b>
        <input type="range" name="speed" min="0.5" max="1" step="0.05" value="${speed}"></label>`
    }
    ${heading('Level Passes', PRICE.pass, 'each · unlock every level in one game')}
    ${shelf(levelPasses())}`
}

function signIn() {
  const { Acc, TV } = globalThis
  Acc?.closeModal()
  if (TV) TV.open()
  else Acc?.openSignIn()
}

async function order(body: HTMLElement, item: Item) {
  const line = () => find(body, '.note')
  const { TV } = globalThis
  if (!TV) return say(line(), 'The Tovimar Account is not loaded. Try again in a moment.', true)
  if (!TV.user) return signIn()
  const bought = buy(item, isOwner())
  draw(body)
  const got = await bought
  draw(body)
  if (got) say(line(), `Got it: ${item.label}!`)
}
