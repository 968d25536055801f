/*
 * Tests the scripts that pages of the site share, on bare pages: a request for a page gets the
 * given head, scripts and other files come from the local server, and the question about the lock
 * gets a prepared answer. The tests pass the script tags in and mostly wait until TV_APP exists
 * before they look at the result. The last test goes without this setup and loads the built arcade
 * itself, first online and then offline.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openBrowser, origin } from './visit'

const visit = openBrowser()

/** A page of the live site, made of nothing but a head and the site's scripts. */
async function livePage(path: string, head: string, lock = { on: false, me: false }) {
  const page = await (await visit.visitor()).newPage()
  const asked = { kit: 0, lock: 0 }
  await page.route('**/*', route => {
    const url = new URL(route.request().url())
    if (url.pathname === '/appkit.js') asked.kit++
    if (url.pathname !== '/acct.php') {
      // A path without a dot counts as a page, so /arcade/ and /lockdown/ both get this same head.
      const isPage = !url.pathname.includes('.')
      return isPage ? route.fulfill({ contentType: 'text/html', body: `<!doctype html>${head}` }) : route.continue()
    }
    if (url.searchParams.get('a') !== 'lockstate') return route.continue()
    asked.lock++
    // The status is 500 although the body holds a proper answer: the script has to go by the body.
    return route.fulfill({ status: 500, json: lock })
  })
  await page.goto(origin.replace('localhost', 'play.tovimar.localhost') + path)
  return { page, asked }
}

const WATCH = '<script src="/lockwatch.js?v=7"></script>'
const kitReady = (page: Page) => page.waitForFunction(() => globalThis.TV_APP)

it('moves an open page to the lock screen, with the way back, unless the browser was let through', async () => {
  const { page } = await livePage('/arcade/?a=1&b=2#/play/snake', WATCH, { on: true, me: false })
  await page.waitForURL('**/lockdown/**')
  expect(new URL(page.url()).search).toBe('?r=%2Farcade%2F%3Fa%3D1%26b%3D2')
  // The lock page has the same script in its head, and there it must not start a watch.
  expect(await page.evaluate(() => globalThis.__tvLockWatch)).toBeUndefined()

  const letIn = await livePage('/arcade/', WATCH, { on: true, me: true })
  await kitReady(letIn.page)
  expect(new URL(letIn.page.url()).pathname).toBe('/arcade/')
})

it('runs one watch and asks for one install kit, however many scripts want them', async () => {
  const { page, asked } = await livePage('/arcade/', `${WATCH}${WATCH}<script src="/acct.js?v=1"></script>`)
  await kitReady(page)
  expect(asked).toEqual({ kit: 1, lock: 1 })
  expect(await page.locator('script[src="/appkit.js?v=7"]').count()).toBe(1)
})

it('links the app files of a game that has them', async () => {
  const own = '<meta name="theme-color" content="#fff"><link rel="apple-touch-icon" href="old.png">'
  // Missing attributes become empty strings and trim drops the outer blanks, so a meta tag reads
  // as its name and content.
  const linked = (page: Page) =>
    page.$$eval('link, meta', found =>
      found.map(tag =>
        ['rel', 'href', 'name', 'content']
          .map(name => tag.getAttribute(name) ?? '')
          .join(' ')
          .trim(),
      ),
    )
  const { page } = await livePage('/arcade/', own + WATCH)
  await kitReady(page)
  expect(await linked(page)).toEqual([
    'theme-color #fff',
    'manifest /arcade/manifest.json',
    'apple-touch-icon /arcade/icon-180.png',
    'apple-mobile-web-app-capable yes',
    'mobile-web-app-capable yes',
    'apple-mobile-web-app-status-bar-style black-translucent',
    'apple-mobile-web-app-title TV Arcade',
  ])
  // Plain objects inherit a property called constructor, so a lookup by folder name must not take
  // it for a game.
  const other = await livePage('/constructor/', WATCH)
  await kitReady(other.page)
  expect(await linked(other.page)).toEqual([])
})

it('offers the install box, with the button once the browser makes its offer', async () => {
  const { page } = await livePage('/arcade/?install=1', WATCH)
  const box = page.locator('.tv-install')
  await box.waitFor()
  expect(await box.innerText()).toContain('icon at the right end of the address bar')
  expect(await page.evaluate(() => globalThis.TV_APP!.install())).toBe(false)

  const offer = (outcome: string) =>
    page.evaluate(outcome => {
      // Without cancelable, preventDefault would do nothing and defaultPrevented would stay false.
      const event = new Event('beforeinstallprompt', { cancelable: true })
      dispatchEvent(Object.assign(event, { prompt: async () => {}, userChoice: Promise.resolve({ outcome }) }))
      return event.defaultPrevented
    }, outcome)
  expect(await offer('dismissed')).toBe(true)
  await box.getByText('INSTALL', { exact: true }).click()
  await box.getByText('address bar').waitFor()
  // An offer is good for one prompt, so a new one has to come after the refusal.
  await offer('accepted')
  await box.getByText('INSTALL', { exact: true }).click()
  await box.waitFor({ state: 'detached' })
})

it('keeps the whole arcade for a train without a connection after one visit', async () => {
  const visitor = await visit.visitor()
  const page = await visitor.newPage()
  const arcade = `${origin.replace('localhost', 'tovimar.localhost')}/arcade/`
  await page.goto(arcade)
  await page.evaluate(() => navigator.serviceWorker.ready)
  await visitor.setOffline(true)
  // The query differs from the first visit, so this is a full load, and the page must be found all
  // the same.
  await page.goto(`${arcade}?from=home#/play/snake`)
  await page.waitForFunction(() => globalThis.Arcade?._runner && globalThis.TV)
  // Sticky comes from the stylesheet, so this shows that it was kept too.
  expect(await page.locator('.top').evaluate(bar => getComputedStyle(bar).position)).toBe('sticky')
})
