/*
 * Follows one account through the built site: it is created on a laptop, given coins by a code,
 * used for a purchase and a round offline, and then opened on a phone. The laptop's pages share
 * one browser context, so what is stored there outlives a closed page. The phone gets a visitor of
 * its own and learns of the score, the coins and the theme by signing in.
 */
import type { Page } from 'playwright-core'
import { expect, inject, it } from 'vitest'
import { runCommand } from '../../server/commands'
import { openSite } from '../../server/site'
import { openBrowser, PHONE } from './visit'

const visit = openBrowser(['desert-dash', 'highway-dodge'])

async function signIn(page: Page, button: string) {
  await page.click('#userBtn')
  await page.fill('[name=name]', 'juno42')
  await page.fill('[name=pw]', 'red-boat-3')
  await page.getByRole('dialog').getByRole('button', { name: button, exact: true }).click()
  // Being signed in is not enough: the local storage must carry the player's name as well.
  await page.waitForFunction(() => globalThis.TV?.user && localStorage.getItem('arcade._owner') === 'juno42')
}

/** Lets a game run into its first obstacle and gives what the page says then. */
async function play(page: Page, title: string) {
  await page.fill('#search', title)
  await page.locator('#grid a', { hasText: title }).click()
  await page.click('#sPlay')
  await page.waitForSelector('#oBest:not([hidden])')
  return page.locator('#overlay')
}

it('a new player earns, buys and plays on without a connection, and finds everything on another device', async () => {
  // Opens the data folder that the running server uses, so the code exists there before the player
  // types it, in small letters.
  const site = openSite({ folder: inject('data') })
  runCommand(site, ['code', 'SPRING', '95'])
  site.close()
  const train = await visit.visitor()
  const laptop = await visit.arcade(train)
  await signIn(laptop, 'Create account')
  const panel = laptop.locator('.tv-panel')
  await panel.locator('[name=real]').fill('Juno Lindqvist')
  await laptop.keyboard.press('Enter')
  await panel.locator('[name=code]').fill('spring')
  await laptop.keyboard.press('Enter')
  await panel.getByText('Code used!').waitFor()
  for (const layer of ['.tv-layer', '.dialog-layer']) {
    await laptop.keyboard.press('Escape')
    await laptop.waitForSelector(layer, { state: 'detached' })
  }

  const result = await play(laptop, 'Desert Dash')
  await result.getByText('You are #1 on the leaderboard!').waitFor()
  expect(await result.locator('.me').innerText()).toContain('juno42')
  await laptop.locator('#shopCoins', { hasText: '105' }).waitFor()

  await laptop.click('#shopBtn')
  // The second click of the pair must not buy again: the phone finds 5 of the 105 coins at the
  // end.
  await laptop.dblclick('[data-buy="theme.ocean"]')
  await laptop.getByText('Got it: Ocean!').waitFor()
  await laptop.click('.dialog .close')
  await laptop.keyboard.press('Space')
  expect(await result.isHidden(), 'Space plays again and presses no button').toBe(true)

  await train.setOffline(true)
  await play(laptop, 'Highway Dodge')
  const best = await laptop.locator('#pBest').innerText()
  // The page closes while still offline, so the round can survive in the browser's storage and
  // nowhere else.
  await laptop.close()
  await train.setOffline(false)
  const home = await visit.arcade(train)
  // Signing in on the phone any earlier could miss the round, which may still be waiting here to
  // be sent.
  await home.waitForFunction(
    () =>
      globalThis.TV?.ready &&
      !globalThis.TV.savesWaiting() &&
      !Object.keys(localStorage).some(entry => entry.startsWith('arcade._new/')),
  )

  const phone = await visit.arcade(await visit.visitor(PHONE))
  await signIn(phone, 'Sign in')
  await phone.getByRole('dialog', { name: 'juno42' }).getByRole('button', { name: 'Close' }).click()
  await phone.locator('#grid a', { hasText: 'Highway Dodge' }).getByText(`★ ${best}`).waitFor()
  expect(await phone.locator('#shopCoins').innerText()).toBe('5')
  expect(await phone.evaluate(() => document.documentElement.style.getPropertyValue('--accent'))).toBe('#00c2ff')
})
