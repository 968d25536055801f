import type { Browser, BrowserContext, BrowserContextOptions, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, inject } from 'vitest'
import { launch } from '../../tools/browser'

export const PHONE: BrowserContextOptions = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }
export const origin = inject('origin')

/** A browser for all tests of the file. Its pages load these games, or the whole list. */
export function openBrowser(games?: string[]) {
  let browser: Browser
  beforeAll(async () => {
    browser = await launch()
  })
  // A page that is left open plays on.
  afterEach(() => Promise.all(browser.contexts().map(visitor => visitor.close())))
  afterAll(() => browser.close())

  return {
    /** A visitor with a browser profile of their own. */
    async visitor(options?: BrowserContextOptions): Promise<BrowserContext> {
      const visitor = await browser.newContext(options)
      await visitor.addInitScript(plainly)
      if (games) await visitor.addInitScript(listOnly, games)
      return visitor
    },
    /** Opens the arcade and waits for its games. */
    async arcade(visitor: BrowserContext, route = ''): Promise<Page> {
      const page = await visitor.newPage()
      await page.goto(`${origin}/arcade/?test=1${route}`)
      await page.waitForFunction(() => document.querySelector('#grid a') || !document.getElementById('player')?.hidden)
      return page
    },
  }
}

/** Without a graphics card the blur behind a card costs more than the game. */
function plainly() {
  const style = new CSSStyleSheet()
  style.replaceSync('* { backdrop-filter: none !important }')
  document.adoptedStyleSheets.push(style)
}

/** Runs before the page writes its list. */
function listOnly(games: string[]) {
  Object.defineProperty(window, 'ARCADE_MANIFEST', { get: () => games, set() {} })
}
