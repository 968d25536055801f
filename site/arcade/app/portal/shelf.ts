import type { Definition } from '../../contract'
import { isComing } from './games'

/** The arcade account; undefined where the page runs without one. */
export const account = () => globalThis.Acc
export const config = () => account()?.config ?? { featured: [], hidden: [], gotd: '', names: {} }

export const BRAND = location.hostname.toLowerCase().includes('tovimar') ? 'Tovimar Arcade' : 'Arcade'
export const iconOf = (def: Definition) => def.icon || '🎮'
export const routeOf = (id: string) => `#/play/${id}`

/** The games of some ids, in the order of the ids, with a gap for each one that is still on its way. */
export function expectedOf(ids: string[]): (Definition | undefined)[] {
  return ids.filter(id => Arcade.byId[id] || isComing(id)).map(id => Arcade.byId[id])
}

/** Stored lists come from older versions and other devices; anything but a list of ids counts as empty. */
export function storedIds(key: 'favs' | 'recent'): string[] {
  const stored = Arcade.store.get(key, [])
  return Array.isArray(stored) ? stored.filter(id => typeof id === 'string') : []
}

/** Puts an id first in a stored list. */
export function storeFirst(key: 'favs' | 'recent', id: string, most = Infinity) {
  Arcade.store.set(key, [id, ...storedIds(key).filter(other => other !== id)].slice(0, most))
}
