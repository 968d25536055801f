import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openBrowser, PHONE } from './visit'

const visit = openBrowser(['snake'])
const press = (page: Page, name: string) => page.locator('.tv-panel').getByRole('button', { name, exact: true }).click()
const headed = (page: Page, title: string) => page.locator('.tv-panel h2', { hasText: title }).waitFor()

it('makes an account over a game that waits and hears nothing, and keeps what is being typed when coins arrive', async () => {
  const page = await visit.arcade(await visit.visitor(), '#/play/snake')
  await page.waitForFunction(() => Arcade._runner)
  await page.keyboard.press('Space')
  await page.locator('.tv-chip').focus()
  await page.keyboard.press('Enter')
  await page.waitForFunction(() => document.activeElement?.getAttribute('name') === 'name')
  await page.keyboard.type('Pip 7')
  expect(await page.inputValue('[name=name]')).toBe('Pip 7')
  expect(await page.evaluate(() => Arcade._runner!.isPaused())).toBe(true)

  await press(page, 'MAKE AN ACCOUNT')
  await page.fill('[name=name]', 'pippa7')
  await page.fill('[name=password]', 'green-tea-7')
  await page.fill('[name=real]', 'Pippa Qwerty')
  await page.locator('#tv-check', { hasText: 'keyboard mashing' }).waitFor()
  await page.fill('[name=real]', 'Pippa Lindqvist')
  await page.keyboard.press('Enter')
  await headed(page, 'pippa7')
  expect(await page.locator('.tv-panel').innerText()).toContain('Welcome to Tovimar!')

  await page.fill('[name=code]', 'half-ty')
  await page.evaluate(() => TV!.earn(3, 'Test'))
  await page.locator('.tv-coins', { hasText: '3' }).waitFor()
  await page.keyboard.type('ped')
  expect(await page.inputValue('[name=code]')).toBe('half-typed')

  await page.keyboard.press('Escape')
  expect(await page.locator('.tv-panel').count()).toBe(0)
  expect(await page.evaluate(() => [Arcade._runner!.isPaused(), location.hash])).toEqual([false, '#/play/snake'])
})

it('keeps a late answer away from the view that is open by then', async () => {
  const page = await visit.arcade(await visit.visitor(PHONE))
  let answer = () => {}
  const due = new Promise<void>(resolve => {
    answer = resolve
  })
  await page.route('**/kzworld.php**', async route => {
    await due
    await route.fulfill({ status: 403, json: { ok: false, error: 'wrong password' } })
  })
  await page.locator('.tv-chip').click()
  await page.fill('[name=name]', 'pippa7')
  await page.fill('[name=password]', 'not-this-one')
  await press(page, 'SIGN IN')
  await press(page, 'MAKE AN ACCOUNT')
  await page.fill('[name=real]', 'Pippa')
  const answered = page.waitForResponse('**/kzworld.php**')
  answer()
  await answered
  // One more answer, so that the page has dealt with that one.
  await page.evaluate(() => TV!.call('info'))
  expect(await page.inputValue('[name=real]')).toBe('Pippa')
  expect(await page.locator('.tv-panel [role=alert]').count()).toBe(0)
})

it('writes texts from a server as texts and takes no colour but its own', async () => {
  const page = await visit.arcade(await visit.visitor())
  const trick = '"><img src=x onerror=alert(1)>'
  const markup = await page.evaluate(
    trick =>
      TV!.badgeHtml({ text: trick, color: 'red;position:fixed' }) +
      TV!.moneyHtml({ [trick]: { a: 1e3, l: trick, t: 1 } }),
    trick,
  )
  expect(markup).not.toContain('<img')
  expect(markup).toContain('background:#ffd23f"')
  expect(await page.evaluate(() => TV!.coinIcon('9" onload="alert(1)' as unknown as number))).toContain('width="16"')
})
