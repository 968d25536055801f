import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import type { Env } from '../../site/arcade/contract'
import { openBrowser } from './visit'

const visit = openBrowser(['snake', 'color-flood'])
const text = (page: Page, id: string) => page.locator(`#${id}`).innerText()

it('plays snake with the keyboard alone, and a new best survives a reload', async () => {
  const page = await visit.arcade(await visit.visitor())
  await page.fill('#search', 'snake')
  await page.locator('#grid a', { hasText: 'Snake' }).first().focus()
  await page.keyboard.press('Enter')
  await page.waitForSelector('#startOverlay:not([hidden])')
  await page.keyboard.press('Space')
  expect(await page.locator('#startOverlay').isHidden()).toBe(true)
  expect(await text(page, 'pStatus')).toBe('Stage 1 — eat 10 apples')
  await page.waitForSelector('#overlay:not([hidden])')
  expect(await text(page, 'oTitle')).toContain('You hit the wall!')

  const best = Number(await text(page, 'pBest'))
  await page.keyboard.press('Escape')
  await page.waitForSelector('#home:not([hidden])')
  await page.evaluate(best => Arcade.store.set('best.snake', best + 10), best)
  await page.reload()
  await page.locator('#chips button', { hasText: 'Recent' }).click()
  expect(await text(page, 'grid')).toContain(`★ ${best + 10}`)
})

it('leaves Escape to a game that has a use for it, and else goes home', async () => {
  const page = await visit.arcade(await visit.visitor())
  await page.evaluate(() => {
    location.hash = '#/play/color-flood'
  })
  await page.waitForSelector('#startOverlay:not([hidden])')
  for (const key of ['Space', 'Enter']) await page.keyboard.press(key)
  expect(await text(page, 'pStatus')).toContain('Level 1/20')
  await page.keyboard.press('Escape')
  expect(await text(page, 'pStatus')).toBe('Pick a level')
  await page.keyboard.press('Escape')
  await page.waitForSelector('#home:not([hidden])')
})

it('returns home from routes that name no game, and opens with stored lists of any kind', async () => {
  const visitor = await visit.visitor()
  await visitor.addInitScript(() => {
    localStorage.setItem('arcade.favs', 'null')
    localStorage.setItem('arcade.recent', '{"length":3}')
    localStorage.setItem('arcade.shop.owned', '7')
  })
  const page = await visit.arcade(visitor)
  for (const id of ['constructor', '__proto__', 'toString', 'no-such-game']) {
    await page.evaluate(id => {
      location.hash = `#/play/${id}`
    }, id)
    await page.waitForFunction(() => location.hash === '#/')
    expect(await page.locator('#home').isVisible()).toBe(true)
  }
  await page.evaluate(() => {
    location.hash = '#/play/snake'
  })
  await page.click('#sPlay')
  await page.click('#favBtn')
  expect(await page.evaluate(() => localStorage.getItem('arcade.favs'))).toBe('["snake"]')
})

it('lets a click on the player bar and the next Space do one thing each', async () => {
  const page = await visit.arcade(await visit.visitor(), '#/play/snake')
  await page.click('#sPlay')
  await page.click('#pauseBtn')
  await page.keyboard.press('Space')
  expect(await page.locator('#pauseOverlay').isVisible()).toBe(true)
  await page.keyboard.press('p')
  expect(await page.locator('#pauseOverlay').isHidden()).toBe(true)
})

it('lets go of a key that is released over the search field', async () => {
  const page = await visit.arcade(await visit.visitor())
  await page.evaluate(() => {
    const create = (env: Env) => ({ draw: () => env.setStatus(env.keys.ArrowLeft ? 'held' : 'free') })
    const texts = { title: 'Held', icon: '🎯', color: '#333', description: '', controls: '' }
    Arcade.register({ id: 'held', category: 'Arcade', startScreen: false, ...texts, create })
    location.hash = '#/play/held'
  })
  const status = (wanted: string) =>
    page.waitForFunction(wanted => document.getElementById('pStatus')!.textContent === wanted, wanted)
  await status('free')
  await page.keyboard.down('ArrowLeft')
  await status('held')
  await page.click('#search')
  await page.keyboard.up('ArrowLeft')
  await status('free')
})
