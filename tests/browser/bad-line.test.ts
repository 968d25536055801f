import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { BrowserContext } from 'playwright-core'
import { expect, it } from 'vitest'
import { openBrowser, origin } from './visit'

const visit = openBrowser(['snake', 'color-flood', 'desert-dash', 'highway-dodge'])

/** Keeps a game's script back until it is let through, or lost. */
async function hold(visitor: BrowserContext, id: string) {
  let letThrough = (_whole: boolean) => {}
  const decision = new Promise<boolean>(decide => {
    letThrough = decide
  })
  await visitor.route(`**/games/${id}.js*`, async route => ((await decision) ? route.continue() : route.abort()))
  return letThrough
}

/** Doesn't wait for what is held back. */
async function open(visitor: BrowserContext, route = '') {
  const page = await visitor.newPage()
  await page.goto(`${origin}/arcade/?test=1${route}`, { waitUntil: 'domcontentloaded' })
  return page
}

it('lists and plays the games that are here while another one is on its way, and puts that in its place', async () => {
  const visitor = await visit.visitor({ reducedMotion: 'reduce' })
  const letThrough = await hold(visitor, 'color-flood')
  const page = await open(visitor)
  const cards = page.locator('#grid a b')
  await cards.nth(2).waitFor()
  expect(await cards.allInnerTexts()).toEqual(['Snake', 'Desert Dash', 'Highway Dodge'])
  const last = page.locator('#grid a', { hasText: 'Highway Dodge' })
  const place = await last.boundingBox()

  await page.fill('#search', 'color')
  expect(await page.locator('#empty').isHidden(), 'nobody knows yet that there is none').toBe(true)
  await page.fill('#search', '')
  await page.locator('#grid a', { hasText: 'Snake' }).click()
  await page.click('#sPlay')
  await page.evaluate(() => Arcade._runner!.togglePause())
  letThrough(true)
  await page.waitForFunction(() => Arcade.byId['color-flood'])
  expect(await page.locator('#pauseOverlay').isVisible(), 'the round that runs is not touched').toBe(true)

  await page.click('#backBtn')
  await page.waitForSelector('#grid[aria-busy=false]')
  expect(await cards.allInnerTexts()).toEqual(['Snake', 'Color Flood', 'Desert Dash', 'Highway Dodge'])
  expect(await last.boundingBox()).toEqual(place)
  expect(await page.evaluate(() => Arcade.games.map(({ id }) => id))).toEqual(
    await page.evaluate(() => ARCADE_MANIFEST),
  )
})

it.each([
  { outcome: 'opens a linked game as soon as it is here', arrives: true, shown: '#startOverlay' },
  { outcome: 'leads home from a linked game that is lost', arrives: false, shown: '#home' },
])('$outcome', async ({ arrives, shown }) => {
  const visitor = await visit.visitor()
  const letThrough = await hold(visitor, 'color-flood')
  // This one never comes.
  await hold(visitor, 'snake')
  const page = await open(visitor, '#/play/color-flood')
  await page.waitForFunction(() => Arcade.byId['desert-dash'])
  expect(await page.locator('#home').isHidden()).toBe(true)
  letThrough(arrives)
  await page.waitForSelector(`${shown}:not([hidden])`)
})

it('plays on without a connection when the download of an update broke off', async () => {
  let answersLeft = Number.POSITIVE_INFINITY
  let version = 3
  const line = createServer(async ({ url, socket }, response) => {
    if (answersLeft-- <= 0) return void socket.destroy()
    const answer = await fetch(origin + url)
    response.writeHead(answer.status, { 'Content-Type': answer.headers.get('Content-Type') ?? '' })
    response.end((await answer.text()).replace(/ARCADE_VERSION=\d+/, `ARCADE_VERSION=${version}`))
  })
  await new Promise<void>(listening => line.listen(0, '127.0.0.1', listening))
  const arcade = `http://localhost:${(line.address() as AddressInfo).port}/arcade/`
  const page = await (await visit.visitor()).newPage()
  await page.goto(arcade)
  const kept = () => page.evaluate(async () => (await (await caches.open('arcade-3')).keys()).length)
  await page.evaluate(() => navigator.serviceWorker.register('sw.js').then(() => navigator.serviceWorker.ready))
  const whole = await kept()
  expect(whole).toBeGreaterThan(100)

  version = 4
  answersLeft = 20
  const outcome = await page.evaluate(async () => {
    const registration = (await navigator.serviceWorker.getRegistration())!
    await registration.update()
    const next = registration.installing!
    return new Promise(settled => {
      next.onstatechange = () => /activated|redundant/.test(next.state) && settled(next.state)
    })
  })
  expect(outcome).toBe('redundant')
  expect(await kept()).toBe(whole)
  await page.goto(`${arcade}#/play/highway-dodge`)
  await page.reload()
  await page.waitForSelector('#startOverlay:not([hidden])')
  line.closeAllConnections()
  line.close()
})
