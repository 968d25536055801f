import type { Refusal, SentSave, TvApi } from '../../../acct/api'
import { clock } from '../../../lib/clock'
import { makeKept } from '../../../lib/kept'
import { applyTheme } from '../shop/theme'
import { HANDS, makeSync } from './sync'

/** `isOthers`: what lies here was someone else's until now, and so is the open round. */
function show(isOthers: boolean) {
  Arcade._runner?.arrive?.(isOthers)
  applyTheme()
  globalThis.Acc?.applyPerks()
  globalThis.Acc?.emit()
  globalThis.Portal?.refresh()
}

/** Joins the cloud-save sync to the page. */
export function startSync() {
  const sync = makeSync({
    kept: makeKept(() => localStorage),
    store: Arcade.store,
    tv: () => globalThis.TV,
    user: () => (globalThis.TV ?? globalThis.Acc)?.user?.name,
    now: clock.now,
    online: () => navigator.onLine !== false,
    after(ms, act) {
      const timer = setTimeout(act, ms)
      return () => clearTimeout(timer)
    },
    show,
  })

  addEventListener('tv-save-refused', e => sync.refused((e as CustomEvent<Refusal>).detail))
  addEventListener('tv-save-sent', e => sync.sent((e as CustomEvent<SentSave>).detail))
  addEventListener('pagehide', sync.leave)
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'hidden') sync.leave()
    else sync.meet()
  })

  // A page beside another one stays in view while the player is elsewhere; a game that opens reads what lies here.
  for (const type of ['focus', 'hashchange', 'online']) addEventListener(type, sync.meet)
  // Another tab has put someone else's progress here.
  addEventListener('storage', ({ key }) => key === HANDS && show(true))

  const follow = () =>
    globalThis.TV?.onChange((tv: TvApi) => {
      sync.report()
      const coins = document.getElementById('shopCoins')
      if (coins) coins.textContent = tv.user ? String(tv.coins) : ''
    })
  // The site account's script is the last one of the page.
  if (globalThis.TV) follow()
  else addEventListener('DOMContentLoaded', follow, { once: true })

  return { push: sync.meet, pull: sync.meet, give: sync.give, beginRound: sync.beginRound }
}
