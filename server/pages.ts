import { esc, html, type Markup, raw } from '../site/lib/html'

const STYLE = raw(`<style>
  body { margin: 0; min-height: 100vh; display: grid; place-content: center; justify-items: center; gap: 18px;
    padding: 24px; box-sizing: border-box; background: #140c2a; color: #fff; font: 16px/1.5 system-ui, sans-serif;
    text-align: center }
  h1 { margin: 0; color: #ffd23f } p { margin: 0; max-width: 34em; color: #c9bfe8 } a { color: #37e6ff }
  nav { display: flex; flex-wrap: wrap; gap: 8px 20px; justify-content: center }
  #tv-here { width: min(440px, 92vw); text-align: left }
  form { display: flex; gap: 8px } input, button { font: inherit; padding: 8px 12px; border-radius: 6px; border: 0 }
</style>`)

/** The pages around the arcade, each in a few words: no link of the arcade ends in an error. */
const PAGES: Record<string, { title: string; text: string; more?: Markup }> = {
  '/': { title: 'Local site', text: 'This is a site of your own, with everything that the arcade needs around it.' },
  '/account/': {
    title: 'Your account',
    text: 'One account for every game of the site.',
    more: raw('<div id="tv-here"></div><script src="/acct.js" data-page="1"></script>'),
  },
  '/racing/': { title: 'Racing', text: 'On the live site the racing game starts here.' },
  '/download/': { title: 'Download games', text: 'On the live site the games can be installed as apps from here.' },
  '/recovery/': { title: 'Game files', text: 'On the live site players find their saved games here.' },
}

const page = (title: string, text: string, more?: Markup) =>
  `<!doctype html>${
    html`<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<link rel="icon" href="data:,"><title>${title}</title>${STYLE}
<h1>${title}</h1><p>${text}</p>${more}
<nav><a href="/arcade/">Play in the arcade</a><a href="/account/">Your account</a></nav></html>`.markup
  }`

export function placeholder(path: string): string | undefined {
  const found = Object.hasOwn(PAGES, path) && PAGES[path]
  return found ? page(found.title, found.text, found.more) : undefined
}

export const lockScreen = (back: string, problem = '') =>
  page(
    'The site is closed for now',
    problem || 'Come back later. The owner can let this browser in.',
    raw(`<form method="post" action="/lockdown/?r=${esc(encodeURIComponent(back))}">
<input name="pw" type="password" placeholder="Owner's password" aria-label="Owner's password">
<button>Let this browser in</button></form>`),
  )
