import { afterEach, expect, test, vi } from 'vitest'
import type { Item } from './items'
import { buy } from './purchase'

afterEach(() => vi.unstubAllGlobals())

test('nothing is paid for an item that a full storage could not keep', async () => {
  const pay = vi.fn(async () => true)
  const toast = vi.fn()
  const owned: string[] = []
  let isFull = true
  vi.stubGlobal('localStorage', {
    setItem() {
      if (isFull) throw new Error('full')
    },
    removeItem() {},
  })
  vi.stubGlobal('TV', { user: { name: 'Ana' }, buy: pay, toast })
  vi.stubGlobal('Acc', { sync: { give: (key: string) => owned.push(key), push() {} }, applyPerks() {} })
  vi.stubGlobal('Arcade', { owns: (key: string) => owned.includes(key), sfx() {} })
  const item = { key: 'slowmo', price: 300, label: 'Slow-Mo' } as Item

  expect(await buy(item, false)).toBe(false)
  expect([pay.mock.calls.length, toast.mock.calls.length]).toEqual([0, 1])
  isFull = false
  expect(await buy(item, false)).toBe(true)
  expect(pay).toHaveBeenCalledOnce()
})
