import { startSync } from '../progress/page'
import { ownedAvatars, ownedColors } from './items'
import { applyTheme } from './theme'
import { openShop } from './window'

const sync = startSync()
if (globalThis.Acc) {
  Object.assign(globalThis.Acc, { shopAvatars: ownedAvatars, shopColors: ownedColors, openShop, sync })
}
applyTheme()
document.getElementById('shopBtn')?.addEventListener('click', () => openShop())
