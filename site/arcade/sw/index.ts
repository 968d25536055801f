/**
 * The arcade's offline worker: the network comes first, and what it gave last is there when it is away or does not
 * answer. The install kit registers it.
 */

import '../app/manifest'
import { makeLine } from './line'

/** The few members of a worker's page-wide object that are used here; the project's types know pages only. */
type Worker = {
  skipWaiting(): void
  clients: { claim(): Promise<void> }
  addEventListener(type: 'install' | 'activate', listener: (e: Lasting) => void): void
  addEventListener(type: 'fetch', listener: (e: Fetching) => void): void
}
type Lasting = { waitUntil(done: Promise<unknown>): void }
type Fetching = Lasting & { request: Request; respondWith(response: Promise<Response>): void }

const worker = globalThis as unknown as Worker
const CACHE = `arcade-${ARCADE_VERSION}`
const choose = makeLine()
const ANEW: RequestInit = { cache: 'no-cache' }

/** One that is missing holds up no other; a line or a server that breaks leaves what was kept before in force. */
async function load(address: string): Promise<Response | undefined> {
  const response = await fetch(address, ANEW)
  // Also one that is asked for too much at once.
  if (response.status >= 500 || response.status === 429) throw new Error(`${response.status} ${address}`)
  return response.ok ? response : undefined
}

async function keep(cache: Cache, address: string) {
  const response = await load(address)
  if (response) await cache.put(address, response)
}

/** Keeps all that a page or a style sheet names, and then itself. */
async function keepWhole(cache: Cache, address: string): Promise<void> {
  const response = await load(address)
  if (!response) return
  const text = await response.clone().text()
  const named = [...text.matchAll(/(?:src="|href="|@import ")([^"]+\.(js|css)\b[^"]*)"/g)]
  await Promise.all(
    named.map(([, name, kind]) => {
      const { href } = new URL(name, response.url)
      return kind === 'css' ? keepWhole(cache, href) : keep(cache, href)
    }),
  )
  await cache.put(address, response)
}

async function keepArcade() {
  const cache = await caches.open(CACHE)
  const games = ARCADE_MANIFEST.map(id => `games/${id}.js?v=${ARCADE_VERSION}`)
  await Promise.all([keepWhole(cache, './'), ...games.map(game => keep(cache, game))])
}

async function dropOldCaches() {
  const names = await caches.keys()
  await Promise.all(names.filter(name => name.startsWith('arcade-') && name !== CACHE).map(name => caches.delete(name)))
}

async function answer(e: Fetching): Promise<Response> {
  const isPage = e.request.mode === 'navigate'
  // The page is the same one whatever its query says. Anything else is asked for anew: the browser may hold an old one.
  const request = isPage ? e.request : new Request(e.request, ANEW)
  const key = isPage ? e.request.url.split('?')[0] : request
  return choose({
    isPage,
    ask() {
      const asked = fetch(request)
      const stored = asked.then(async response => {
        if (!response.ok) return
        // Copied at once: later the page has read it.
        const copy = response.clone()
        const cache = await caches.open(CACHE)
        await cache.put(key, copy)
      })
      e.waitUntil(stored.catch(() => {}))
      return asked
    },
    // The page may be of a version whose scripts haven't all arrived: those of the last one play too.
    findKept: async () => (await caches.match(key)) ?? caches.match(key, { ignoreSearch: true }),
  })
}

worker.addEventListener('install', e => {
  worker.skipWaiting()
  e.waitUntil(keepArcade())
})
worker.addEventListener('activate', e => e.waitUntil(dropOldCaches().then(() => worker.clients.claim())))
worker.addEventListener('fetch', e => {
  const isOurs = new URL(e.request.url).origin === location.origin
  if (e.request.method === 'GET' && isOurs) e.respondWith(answer(e))
})
