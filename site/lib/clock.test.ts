import { expect, test } from 'vitest'
import { makeClock } from './clock'
import type { Kept } from './kept'

test("follows the site's time, also when the device's clock is put right later", () => {
  const texts = new Map<string, string>()
  const kept = {
    read: key => texts.get(key) ?? null,
    write: (key, text) => !!texts.set(key, text),
    remove: key => void texts.delete(key),
  } as Kept
  const site = Date.UTC(2030, 0, 1)
  let here = site + 3_600_000
  const clock = makeClock(kept, () => here)
  clock.hear(null)
  expect(clock.now()).toBe(here)
  clock.hear(new Date(site).toUTCString())
  expect(clock.now()).toBe(site)
  here = site + 900
  clock.hear(new Date(site).toUTCString())
  expect(clock.now(), 'a second on the way is no difference').toBe(here)
})
