import type { Refusal, SentSave, TvApi } from '../../../acct/api'
import { clock } from '../../../lib/clock'
import { makeKept } from '../../../lib/kept'
import { makeSync } from './sync'
import { applyTheme } from './theme'

/** Joins the cloud-save sync to the page. */
export function startSync() {
  const sync = makeSync({
    kept: makeKept(() => localStorage),
    store: Arcade.store,
    tv: () => globalThis.TV,
    user: () => (globalThis.TV ?? globalThis.Acc)?.user?.name,
    now: clock.now,
    after(ms, act) {
      const timer = setTimeout(act, ms)
      return () => clearTimeout(timer)
    },
    show(isOther) {
      Arcade._runner?.arrive(isOther)
      applyTheme()
      globalThis.Acc?.applyPerks()
      globalThis.Acc?.emit()
      globalThis.Portal?.refresh()
    },
  })

  addEventListener('tv-save-refused', e => sync.refused((e as CustomEvent<Refusal>).detail))
  addEventListener('tv-save-sent', e => sync.sent((e as CustomEvent<SentSave>).detail))
  addEventListener('pagehide', sync.leave)
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'hidden') sync.leave()
    else sync.meet()
  })

  // A page beside another one stays in view while the player is elsewhere: look again when they come back to it.
  for (const type of ['focus', 'hashchange']) addEventListener(type, () => sync.meet())

  const follow = () =>
    globalThis.TV?.onChange((tv: TvApi) => {
      sync.report()
      const coins = document.getElementById('shopCoins')
      if (coins) coins.textContent = tv.user ? String(tv.coins) : ''
    })
  // The site account's script is the last one of the page.
  if (globalThis.TV) follow()
  else addEventListener('load', follow, { once: true })

  return { push: sync.meet, pull: sync.meet, give: sync.give }
}
