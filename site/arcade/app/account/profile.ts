import { makeKept } from '../../../lib/kept'
import { HOLDER } from '../progress/pack'
import { readIds, readProfile } from './read'
import { call } from './server'
import { state } from './state'

/** Another player's progress may still lie here until the cloud copy of the one who signed in has arrived. */
function progressIsMine(): boolean {
  const holder = makeKept(() => localStorage).read(HOLDER)
  return !holder || holder === state.user?.name.toLowerCase()
}

const storedFavs = () => readIds(Arcade.store.get('favs'))

function storedBests(): Record<string, number> {
  const bests = Arcade.games.map(({ id }) => [id, Number(Arcade.store.get(`best.${id}`, 0))] as const)
  return Object.fromEntries(bests.filter(([, best]) => best > 0 && best < Infinity))
}

/** The server's favourites, then those of this device; one that was taken away since `before` stays away. */
function mergeFavs(server: string[], before: string[], now: string[]): string[] {
  const removed = before.filter(id => !now.includes(id))
  return [...new Set([...server, ...now])].filter(id => !removed.includes(id))
}

/** Brings the profile on the server and the bests and favourites of this device together. */
export async function syncProfile() {
  const asked = state.user
  const before = storedFavs()
  const reply = await call<{ profile: unknown }>('me')
  if (!reply.ok || state.user !== asked) return
  const profile = readProfile(reply.profile)
  if (progressIsMine()) {
    const now = storedFavs()
    const favs = mergeFavs(profile.favs ?? [], before, now)
    // Storing an unchanged list would cost a cloud save every two minutes.
    if (favs.join() !== now.join()) Arcade.store.set('favs', favs)
    await call('mesave', { best: storedBests(), favs })
    if (state.user !== asked) return
    profile.favs = storedFavs()
  }
  state.profile = profile
  state.emit()
}

export function pushFavs() {
  if (state.user && progressIsMine()) call('mesave', { favs: storedFavs() })
}
