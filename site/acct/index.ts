import { requestKit, versionOf } from '../appkit/request'
import { makeKept } from '../lib/kept'
import { inTestArea, isLocalCopy, onLiveSite } from '../lib/live-site'
import { post } from '../lib/post'
import { startLockWatch } from '../lockwatch/watch'
import { ORIGIN } from '../settings'
import { makeAccount } from './core/account'
import { makeFreezeSwitch } from './core/freeze'
import { readTag } from './core/tag'
import { makePanel } from './panel/panel'

/** Milliseconds from the page's load to the first look for a save that still waits, and from one look to the next. */
const FIRST_LOOK = 3000
const NEXT_LOOK = 30_000
/** A frozen tab must not keep the others from saving for longer than this. */
const LONGEST_TURN = 65_000

// Readable only while the script first runs.
const script = document.currentScript
const version = versionOf(script)
if (!globalThis.TV) start()
startLockWatch()

function start() {
  const local = isLocalCopy()
  const test = inTestArea()
  const account = makeAccount(
    {
      tag: readTag(script),
      test,
      kept: makeKept(() => localStorage),
      send: (server, action, body) =>
        post(`${local ? ORIGIN : ''}/${server}.php?a=${action}${test ? '&w=test' : ''}`, body),
      now: Date.now,
      after(ms, act) {
        const timer = setTimeout(act, ms)
        return () => clearTimeout(timer)
      },
      online: () => navigator.onLine !== false,
      alone,
      raise: (event, detail) => dispatchEvent(new CustomEvent(event, { detail })),
    },
    makePanel,
  )
  const { tv, flushSaves } = account
  globalThis.TV = tv

  addEventListener('storage', ({ key, newValue }) => account.storageChanged(key, newValue))
  addEventListener(
    'keydown',
    makeFreezeSwitch(Date.now, () => tv.user && tv.call('freeze')),
    true,
  )
  addEventListener('online', flushSaves)
  setTimeout(flushSaves, FIRST_LOOK)
  setInterval(flushSaves, NEXT_LOOK)
  addEventListener('pagehide', account.leave)

  if (onLiveSite()) requestKit(version)
  if (document.body) account.start()
  else addEventListener('DOMContentLoaded', account.start, { once: true })
}

/** Tabs take turns where the browser offers locks; where it doesn't, a save may go up twice, which does no harm. */
async function alone<T>(key: string, job: () => Promise<T>): Promise<T> {
  if (!navigator.locks) return job()
  const patience = new AbortController()
  const timer = setTimeout(() => patience.abort(), LONGEST_TURN)
  let begun: Promise<T> | undefined
  try {
    return await navigator.locks.request(key, { signal: patience.signal }, () => {
      clearTimeout(timer)
      begun = job()
      return begun
    })
  } catch {
    return begun ?? job()
  }
}
