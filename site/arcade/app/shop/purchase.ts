import { makeKept } from '../../../lib/kept'
import type { Item } from './items'
import { wearTheme } from './theme'

/** Keys of the items whose payment is under way: a second press doesn't pay again. */
const paying = new Set<string>()

export const isBeingBought = (key: string) => paying.has(key)

/** Whether the device can still note what was paid for: in a full storage the item would be lost, and the coins with it. */
function hasRoom(): boolean {
  const kept = makeKept(() => localStorage)
  const fits = kept.write('arcade._room', 'x'.repeat(2000))
  kept.remove('arcade._room')
  return fits
}

/** Pays for an item and hands it out; true once the player has it. */
export async function buy({ key, price, label, theme }: Item, free: boolean): Promise<boolean> {
  const { Acc, TV } = globalThis
  const buyer = TV?.user?.name
  if (!Acc?.sync || !TV || !buyer || paying.has(key) || Arcade.owns(key)) return false
  if (!hasRoom()) {
    TV.toast('This device has no room left to keep it. Nothing was paid.')
    return false
  }
  paying.add(key)
  const paid = free || (await TV.buy(price, `Arcade: ${label}`))
  paying.delete(key)
  if (!paid) return false
  Acc.sync.give(key, buyer)
  // Someone else may have signed in while the payment was under way.
  if (!Arcade.owns(key)) return false
  if (theme) wearTheme(theme)
  Acc.applyPerks()
  Arcade.sfx('win')
  Acc.sync.push()
  return true
}
