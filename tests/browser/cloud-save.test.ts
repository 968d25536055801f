import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openBrowser } from './visit'

const visit = openBrowser(['snake'])

const best = (page: Page, id: string) => page.evaluate(id => Arcade.store.get(`best.${id}`, 0), id)
const setBest = (page: Page, id: string, score: number) =>
  page.evaluate(([id, score]) => Arcade.store.set(`best.${id}`, score), [id, score] as const)
const push = (page: Page) => page.evaluate(() => Acc!.sync!.push())

async function signIn(page: Page, create: boolean) {
  const answer = await page.evaluate(create => Acc!.signIn('milo12', 'blue-kite-5', create), create)
  expect(answer).toEqual({ ok: true })
  await page.waitForFunction(() => localStorage.getItem('arcade._owner') === 'milo12')
}

it('carries progress from one device to another, whatever lay there before', async () => {
  const phone = await visit.arcade(await visit.visitor())
  await signIn(phone, true)
  await setBest(phone, 'snake', 90)
  await push(phone)

  const laptop = await visit.arcade(await visit.visitor())
  await setBest(laptop, 'snake', 5)
  await signIn(laptop, false)
  expect(await best(laptop, 'snake')).toBe(90)
  // Closed at once: the change goes up with the page's last breath, or with the next page.
  await setBest(laptop, 'darts', 8)
  await laptop.close({ runBeforeUnload: true })

  await phone.reload()
  await phone.waitForFunction(() => Arcade.store.get('best.darts', 0) === 8)
})

it('keeps what was played on two devices at once, and after a sign-out on the other one', async () => {
  const [phone, laptop] = [await visit.arcade(await visit.visitor()), await visit.arcade(await visit.visitor())]
  for (const page of [phone, laptop]) await signIn(page, false)
  const keep = (page: Page, key: string, value: unknown) =>
    page.evaluate(([key, value]) => Arcade.store.set(key, value), [key, value] as const)
  const finds = (page: Page, key: string, value: unknown) =>
    page.waitForFunction(([key, value]) => Arcade.store.get(key) === value, [key, value] as const)
  /** The tab comes to the front. */
  const look = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))

  await keep(phone, 'save.chess.level', 5)
  await push(phone)
  await keep(laptop, 'save.darts.level', 2)
  await push(laptop)
  await finds(laptop, 'save.chess.level', 5)
  await look(phone)
  await finds(phone, 'save.darts.level', 2)

  await phone.evaluate(() => TV!.signOut())
  await look(laptop)
  await laptop.getByText('You were signed out on another device.').waitFor()
  await laptop.waitForFunction(() => !Acc!.user)
  await keep(laptop, 'save.darts.level', 3)
  await signIn(laptop, false)
  await laptop.waitForFunction(() => !localStorage.getItem('arcade._unsent'))
  await signIn(phone, false)
  await finds(phone, 'save.darts.level', 3)
})

it('signs every tab out together, and in the arcade too', async () => {
  const visitor = await visit.visitor()
  const [one, two] = [await visit.arcade(visitor), await visit.arcade(visitor)]
  await signIn(one, false)
  await two.waitForFunction(() => TV!.user && Acc!.user)
  await two.evaluate(() => Acc!.signOut())
  await one.waitForFunction(() => !TV!.user && !Acc!.user)
  await one.reload()
  await one.waitForFunction(() => globalThis.TV?.ready)
  expect(await one.evaluate(() => [TV!.user, Acc!.user])).toEqual([null, null])
})
