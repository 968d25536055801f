/*
 * Opens a game from its card in the arcade's list and leaves it in four ways, then checks that the
 * page is scrolled, the card is back where it was clicked and has the focus. A click listener in
 * the page writes down the card's place, and the test reads it back after leaving.
 */
import { expect, it } from 'vitest'
import { openBrowser } from './visit'

const visit = openBrowser()

it('leads back to the card and the place in the list, and keeps both when the account reports', async () => {
  // Cards that rise under the mouse have no place to compare.
  const page = await visit.arcade(await visit.visitor({ reducedMotion: 'reduce' }))
  const card = page.locator('#grid a[href="#/play/pinball"]')
  /** On the window: what still loads above the list may grow. */
  const top = () => card.evaluate(element => Math.round(element.getBoundingClientRect().top))
  await page.evaluate(() => {
    // Measured at the click, since Playwright may scroll the card into view first. Capturing runs
    // this before the card's own handlers.
    const note = (e: Event) =>
      Object.assign(globalThis, { left: (e.target as Element).closest('a')!.getBoundingClientRect().top })
    document.getElementById('grid')!.addEventListener('click', note, { capture: true })
  })
  const cardHasFocus = () => card.evaluate(element => element === document.activeElement)
  const leaveTwice = async () => {
    await page.goBack()
    await page.waitForSelector('#home:not([hidden])')
    await page.goForward()
    await page.click('#backBtn')
  }
  const ways = [() => page.goBack(), () => page.click('#backBtn'), () => page.keyboard.press('Escape'), leaveTwice]
  for (const leave of ways) {
    await card.click()
    await page.waitForSelector('#player:not([hidden])')
    await leave()
    await page.waitForSelector('#home:not([hidden])')
    const left = await page.evaluate(() => (globalThis as unknown as { left: number }).left)
    expect(await page.evaluate(() => scrollY)).toBeGreaterThan(500)
    expect(Math.abs((await top()) - left)).toBeLessThan(3)
    expect(await cardHasFocus()).toBe(true)
  }
  // A list built anew here would lose the focus together with the old card.
  await page.evaluate(() => Acc!.emit())
  expect(await cardHasFocus()).toBe(true)
})
