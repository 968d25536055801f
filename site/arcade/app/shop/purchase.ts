import { readIds } from '../account/read'
import type { Item } from './items'
import { wearTheme } from './theme'

/** Keys of the items whose payment is under way: a second press doesn't pay again. */
const paying = new Set<string>()

export const isBeingBought = (key: string) => paying.has(key)

/** Pays for an item and hands it out; true once the player has it. */
export async function buy(item: Item, free: boolean): Promise<boolean> {
  const { Acc, TV } = globalThis
  if (!TV || paying.has(item.key) || Arcade.owns(item.key)) return false
  paying.add(item.key)
  const paid = free || (await TV.buy(item.price, `Arcade: ${item.label}`))
  paying.delete(item.key)
  if (!paid) return false
  Arcade.store.set('shop.owned', [...readIds(Arcade.store.get('shop.owned')), item.key])
  if (item.theme) wearTheme(item.theme)
  Acc?.applyPerks()
  Arcade.sfx('win')
  Acc?.sync?.push()
  return true
}
