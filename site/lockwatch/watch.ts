import { onLiveSite } from '../lib/live-site'

const EVERY = 20_000
/** A request that never answers must not end the watch. */
const TIME_LIMIT = 15_000

let checking = false

/** Moves the page to the lock screen when the site is locked and this browser has not been let through. */
async function check() {
  if (checking) return
  checking = true
  try {
    const response = await fetch('/acct.php?a=lockstate', {
      method: 'POST',
      body: '{}',
      cache: 'no-store',
      credentials: 'same-origin',
      signal: AbortSignal.timeout?.(TIME_LIMIT),
    })
    const { on, me } = await response.json()
    if (on === true && me !== true) {
      location.replace(`/lockdown/?r=${encodeURIComponent(location.pathname + location.search)}`)
    }
  } catch {
    // The next check tries again.
  }
  checking = false
}

/** Starts the page's one watch, whichever script comes first; gives whether this call started it. */
export function startLockWatch(): boolean {
  if (globalThis.__tvLockWatch || !onLiveSite() || location.pathname.startsWith('/lockdown/')) return false
  globalThis.__tvLockWatch = 1
  check()
  setInterval(check, EVERY)
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') check()
  })
  return true
}
