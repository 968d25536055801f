import { beforeEach, expect, test, vi } from 'vitest'
import type { User } from '../../../lib/sign-in'

/** A page with an arcade and a site account; the servers' answers are given by hand. */
const page = { stored: new Map<string, string>(), asked: [] as Request[], bests: {} as Record<string, number> }
type Request = { action: string; body: Record<string, unknown>; answer(reply: object): Promise<void> }

const settle = () => new Promise<void>(done => setImmediate(done))
const KIT = { name: 'Kit', token: 'k1' }
const ANN = { name: 'Ann', token: 'a1' }

const siteListeners: ((site: { user: User | null }) => void)[] = []
const site = {
  user: null as User | null,
  checkIns: 0,
  onChange: (listener: (typeof siteListeners)[number]) => siteListeners.push(listener),
  report(user: User | null) {
    site.user = user
    for (const listener of siteListeners) listener(site)
  },
  setUser(user: User | null) {
    site.checkIns++
    site.report(user)
  },
}

beforeEach(() => {
  vi.resetModules()
  page.stored.clear()
  page.asked = []
  siteListeners.length = 0
  Object.assign(site, { user: null, checkIns: 0 })
  const localStorage = {
    getItem: (key: string) => page.stored.get(key) ?? null,
    setItem: (key: string, text: string) => page.stored.set(key, text),
  }
  const store = {
    get(key: string, fallback?: unknown) {
      const text = page.stored.get(`arcade.${key}`)
      return text === undefined ? fallback : JSON.parse(text)
    },
    set: vi.fn((key: string, value: unknown) => page.stored.set(`arcade.${key}`, JSON.stringify(value))),
  }
  vi.stubGlobal('localStorage', localStorage)
  vi.stubGlobal('location', { protocol: 'https:', hostname: 'tovimar.example', search: '' })
  vi.stubGlobal('Arcade', { store, perks: {}, owns: () => false, games: [{ id: 'snake' }], byId: {} })
  vi.stubGlobal('TV', site)
  vi.stubGlobal('fetch', (url: string, { body }: { body: string }) => {
    return new Promise(resolve => {
      const action = new URL(url, 'https://tovimar.example/arcade/').searchParams.get('a')!
      page.asked.push({
        action,
        body: JSON.parse(body),
        answer(reply) {
          resolve(new Response(JSON.stringify({ ok: true, ...reply })))
          return settle()
        },
      })
    })
  })
})

async function open() {
  const session = await import('./session')
  const { state } = await import('./state')
  const { loadUser } = await import('./stored-user')
  state.user = loadUser()
  return { ...session, state, loadUser }
}

const asked = (action: string) => page.asked.filter(request => request.action === action)

test("a guest's late hello leaves the player who signed in meanwhile alone", async () => {
  const { hello, signIn, state } = await open()
  hello()
  signIn('kit', 'secret', false)
  await asked('alogin')[0].answer(KIT)
  await asked('hello')[0].answer({ news: { id: 3, text: 'New' } })
  expect([state.user, state.news.text, site.user]).toEqual([KIT, 'New', KIT])
})

test('a dead token is dropped once and never handed round between the two accounts', async () => {
  page.stored.set('arcade.acct', JSON.stringify(KIT))
  const { hello, linkSite, state } = await open()
  linkSite()
  site.report(null)
  expect(site.user).toEqual(KIT)
  hello()
  await asked('hello')[0].answer({})
  expect(state.user).toBeNull()
  site.report(KIT)
  site.report(null)
  site.report(null)
  await settle()
  expect([state.user, site.checkIns, asked('hello').length]).toEqual([null, 1, 1])
})

test("a sign-out lasts, though the sibling game's sign-in is still stored", async () => {
  page.stored.set('kz_user', 'Kit')
  page.stored.set('kz_cloud', JSON.stringify({ ann: { n: 'Ann', tok: 'a1' }, kit: { n: 'Kit', tok: 'k1' } }))
  const { signOut, state, loadUser } = await open()
  expect(state.user).toEqual(KIT)
  signOut()
  expect(loadUser()).toBeNull()
})

test('the arcade follows a switch of the site account and its sign-out', async () => {
  page.stored.set('arcade.acct', JSON.stringify(KIT))
  const { linkSite, state } = await open()
  linkSite()
  site.report(ANN)
  expect(state.user).toEqual(ANN)
  site.report({ name: 'ANN', token: 'other' })
  expect(state.user).toEqual(ANN)
  site.report(null)
  expect([state.user, site.checkIns]).toEqual([null, 0])
})

test('favourites changed during the profile sync stay as the player left them; an unchanged list is not stored', async () => {
  page.stored.set('arcade.acct', JSON.stringify(KIT))
  page.stored.set('arcade.favs', '["a","b"]')
  await open()
  const { syncProfile } = await import('./profile')
  syncProfile()
  page.stored.set('arcade.favs', '["c","a"]')
  await asked('me')[0].answer({ profile: { favs: ['b', 'x'] } })
  expect(page.stored.get('arcade.favs')).toBe('["x","c","a"]')
  expect(asked('mesave')[0].body.favs).toEqual(['x', 'c', 'a'])
  await asked('mesave')[0].answer({})

  vi.mocked(Arcade.store.set).mockClear()
  syncProfile()
  await asked('me')[1].answer({ profile: { favs: ['x', 'c', 'a'] } })
  expect(Arcade.store.set).not.toHaveBeenCalled()
})

test("another player's progress on this device never reaches the profile", async () => {
  page.stored.set('arcade.acct', JSON.stringify(KIT))
  page.stored.set('arcade._owner', 'ann')
  page.stored.set('arcade.best.snake', '90')
  await open()
  const { syncProfile } = await import('./profile')
  syncProfile()
  await asked('me')[0].answer({ profile: {} })
  expect(asked('mesave')).toEqual([])
  page.stored.set('arcade._owner', 'kit')
  syncProfile()
  await asked('me')[1].answer({ profile: {} })
  expect(asked('mesave')[0].body).toMatchObject({ best: { snake: 90 } })
})
