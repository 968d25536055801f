import { mkdtempSync, rmSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Browser, BrowserContext, BrowserContextOptions, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll } from 'vitest'
import { makeServer } from '../../server/http'
import { openSite, type Site } from '../../server/site'
import { launch } from '../../tools/browser'
import { buildSite } from '../../tools/site'

export const PHONE: BrowserContextOptions = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }

export type Visit = {
  site: Site
  /** Where the local copy answers, without a slash at the end. */
  origin: string
  /** A visitor with a browser profile of their own. */
  visitor(options?: BrowserContextOptions): Promise<BrowserContext>
  /** Opens the arcade and waits for its games. */
  arcade(visitor: BrowserContext, route?: string): Promise<Page>
}

/** The built site on a server of its own, with empty accounts, and a browser; for all tests of the file. */
export function openArcade(): Visit {
  const visit = {} as Visit
  const folder = mkdtempSync(join(tmpdir(), 'arcade-'))
  const site = openSite()
  const server = makeServer({ folder, site })
  let browser: Browser

  beforeAll(async () => {
    await new Promise<void>(listening => server.listen(0, '127.0.0.1', listening))
    const origin = `http://localhost:${(server.address() as AddressInfo).port}`
    await buildSite(folder, { SITE_ORIGIN: origin, SITE_DOMAIN: 'tovimar.localhost' })
    browser = await launch()
    Object.assign(visit, {
      site,
      origin,
      async visitor(options?: BrowserContextOptions) {
        const visitor = await browser.newContext(options)
        await visitor.addInitScript(plainly)
        return visitor
      },
      async arcade(visitor: BrowserContext, route = '') {
        const page = await visitor.newPage()
        await page.goto(`${origin}/arcade/?test=1${route}`)
        await page.waitForFunction(
          () => document.querySelector('#grid a') || !document.getElementById('player')?.hidden,
        )
        return page
      },
    })
  })
  // A page that is left open plays on.
  afterEach(() => Promise.all(browser.contexts().map(visitor => visitor.close())))
  afterAll(async () => {
    await browser?.close()
    server.closeAllConnections()
    await new Promise(closed => server.close(closed))
    site.close()
    rmSync(folder, { recursive: true, force: true })
  })
  return visit
}

/** Without a graphics card the blur behind a card costs more than the game. */
function plainly() {
  const style = new CSSStyleSheet()
  style.replaceSync('* { backdrop-filter: none !important }')
  document.adoptedStyleSheets.push(style)
}
