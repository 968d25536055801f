import { ownedAvatars, ownedColors } from './items'
import { applyTheme } from './theme'
import { openShop } from './window'

if (globalThis.Acc) Object.assign(globalThis.Acc, { shopAvatars: ownedAvatars, shopColors: ownedColors, openShop })
applyTheme()
document.getElementById('shopBtn')?.addEventListener('click', () => openShop())
