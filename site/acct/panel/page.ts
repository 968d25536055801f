/*
 * Draws what the account shows outside its panel: short messages, the corner button, the banner,
 * and the counts and labels in elements that a page marks with data attributes. The function that
 * makePageDisplays returns reads the current state from `tv` at each call and brings the page in
 * line with it, so it can be called after any change and as often as needed. Between calls it
 * remembers the button, the banner, the banner's last text and the text that the player hid. The
 * sizes of button and banner go to root variables, which the stylesheet and the page can use to
 * leave room.
 */
import { fill, html } from '../../lib/html'
import type { PageTag, TvApi } from '../api'
import { colorOf } from './look'
import { coin, whole } from './pieces'

/** Milliseconds that a message stays: at least, and for each character of a long one. */
const TOAST_MS = 2400
const READ_MS = 60

/** Over a page in full screen only what lies in its element is seen. */
export function toast(text: string) {
  const box = document.createElement('div')
  box.className = 'tv-toast'
  box.role = 'status'
  // Set as plain text, so markup in a message is shown as characters and not parsed.
  box.textContent = text
  // The two limits meet at 40 characters: 20 characters stay 2400 ms, 100 characters stay 6000 ms.
  const stay = Math.max(TOAST_MS, READ_MS * text.length)
  // The stylesheet starts the fade 0.2 s before this time is up, so it ends just as the timer
  // below removes the box. For 2400 ms the fade begins at 2.2 s.
  box.style.setProperty('--stay', `${stay}ms`)
  ;(document.fullscreenElement ?? document.body).append(box)
  setTimeout(() => box.remove(), stay)
}

/** Keeps a root variable at an element's size, so that the page can leave room for what lies over it. */
function publishSize(name: string, element: HTMLElement, size: () => number) {
  // An observer also reports once when it starts to observe, so the variable is set without
  // waiting for a first change of size.
  const observer = new ResizeObserver(() => document.documentElement.style.setProperty(name, `${size()}px`))
  // The measured sizes include padding and border, so a change in those alone has to be noticed
  // too.
  observer.observe(element, { box: 'border-box' })
}

/** What the account shows on the page itself: the corner button, the banner and the displays that pages carry. */
export function makePageDisplays(tv: TvApi, tag: PageTag, open: () => void) {
  let chip: HTMLButtonElement | null = null
  let banner: HTMLElement | null = null
  let bannerText = ''
  // Kept in memory only: after a reload a hidden banner shows again.
  let hiddenText = ''

  // Runs once for a page, at the first draw that wants the button; it needs document.body to exist
  // by then.
  function makeChip() {
    const button = document.createElement('button')
    button.type = 'button'
    button.dataset.corner = tag.corner
    button.ariaLabel = 'Your Tovimar account'
    // The browser passes the click event along. The caller hands in a wrapper without parameters,
    // so the event is never taken for the view to open.
    button.onclick = open
    document.body.append(button)
    publishSize('--tv-chip', button, () => button.offsetWidth)
    return button
  }

  function drawChip() {
    // Later draws change the same button, which keeps its click handler and its size observer.
    chip ??= makeChip()
    const { user, owner } = tv
    const coins = whole(tv.coins)
    chip.className = owner ? 'tv-chip tv-owner' : 'tv-chip'
    chip.title = user ? `${user.name} · ${coins} Lumen Coins` : 'Sign in to Tovimar'
    fill(
      chip,
      user
        ? html`<span class="tv-face">${owner ? '♛' : '☺'}</span><span class="tv-name">${user.name}</span>${coin(16)}<b>${coins}</b>`
        : html`<span class="tv-face">☺</span><span>SIGN IN</span>`,
    )
  }

  // Looks the elements up anew at each draw, so those that a page adds later are filled by the
  // next one. A page without them is left as it is.
  function drawDisplays() {
    const { user, owner, badges } = tv
    // Signed out counts as 0, whatever `tv.coins` still holds.
    const coins = user ? whole(tv.coins) : 0
    const each = (selector: string, show: (element: HTMLElement) => void) =>
      document.querySelectorAll<HTMLElement>(selector).forEach(show)

    each('[data-tv-coin-icon]', element => {
      // The icon doesn't depend on the player, so it is drawn once; an element that already has
      // content keeps it.
      if (!element.childNodes.length) fill(element, coin(Number(element.dataset.tvCoinIcon)))
    })
    each('[data-tv-coins]', element => {
      element.textContent = String(coins)
    })
    each('[data-tv-who]', element => {
      // No badges add nothing, one gives " · 1 badge", three give " · 3 badges".
      const count = badges.length ? ` · ${badges.length} badge${badges.length > 1 ? 's' : ''}` : ''
      element.textContent = user
        ? `${owner ? '♛ ' : ''}${user.name}${count}. Earn coins in every game and spend them on game money.`
        : 'Sign in to see your coins. Earn them in every game and spend them on game money.'
    })
    each('[data-tv-btn]', element => {
      element.textContent = user ? 'MY ACCOUNT' : 'SIGN IN'
    })
    each('a.btn.acct', link => {
      // The count of the last draw goes first: otherwise each draw would add another, and a
      // signed-out player would still see one. The link's own text is untouched.
      link.querySelector('.tv-menu-coins')?.remove()
      if (!user) return
      const count = document.createElement('span')
      count.className = 'tv-menu-coins'
      fill(count, html`${coin(14)} ${coins}`)
      link.append(count)
    })
  }

  // Works from the difference between the wanted text and the last drawn one. A banner that is
  // switched off counts as an empty text.
  function drawBanner() {
    const text = (tv.banner?.on && tv.banner.text) || ''
    // `bannerText` still holds the text of the previous draw here, which is why it is updated only
    // after both steps. An unchanged text keeps its element, so screen readers aren't given a new
    // one at every draw.
    if (banner && text !== bannerText) {
      banner.remove()
      banner = null
    }
    // Hiding applies to one text. After "A" is hidden, "B" still appears, and "A" stays away if it
    // returns, unless "B" was hidden in between, since only the last hidden text is remembered.
    if (text && !banner && text !== hiddenText) {
      banner = document.createElement('div')
      banner.className = 'tv-banner'
      banner.role = 'status'
      fill(banner, html`${text}<button type="button" aria-label="Hide">×</button>`)
      banner.querySelector('button')!.onclick = () => {
        hiddenText = text
        banner?.remove()
        banner = null
      }
      document.body.append(banner)
      // A removed banner is 0 high, and the observer says so.
      const shown = banner
      // Measures this very element and not `banner`, which is null after a press on the hide
      // button and another element after a change of text.
      publishSize('--tv-banner', shown, () => shown.offsetHeight)
    }
    bannerText = text
    // Outside the step that creates the banner, so that a new colour with the same text reaches
    // the one already showing.
    if (banner) banner.style.background = colorOf(tv.banner?.color)
  }

  // The account page gets only the marked displays. A tag that turns the button off still leaves
  // the banner on.
  return function draw() {
    if (!tag.accountPage && tag.chip) drawChip()
    drawDisplays()
    if (!tag.accountPage) drawBanner()
  }
}
