import { beforeEach, expect, test, vi } from 'vitest'
import { makeKept } from '../../lib/kept'
import type { User } from '../../lib/sign-in'
import type { Core, Panel, PanelMembers } from '../api'
import { makeAccount } from './account'
import { makeFreezeSwitch } from './freeze'

const ANA = { name: 'Ana', token: 'a1' }
const BEN = { name: 'Ben', token: 'b1' }
const SIBLING = JSON.stringify({ ana: { n: 'Ana', tok: 'a1', level: 3 } })

let texts: Map<string, string>
/** Requests that wait for an answer, in the order in which they were sent. */
let asked: { action: string; body: Record<string, unknown>; answer(reply: object): Promise<void> }[]
let shown: string[]
let timers: { ms: number; act(): void }[]

beforeEach(() => {
  texts = new Map()
})

/** Opens a page of the browser; the storage outlives it. */
function open(test = false) {
  asked = []
  shown = []
  timers = []
  let core: Core
  const account = makeAccount(
    {
      tag: { game: 'arcade', accountPage: false, corner: 'bl', chip: true },
      test,
      kept: makeKept(
        () =>
          ({
            getItem: (key: string) => texts.get(key) ?? null,
            setItem: (key: string, text: string) => texts.set(key, text),
            removeItem: (key: string) => texts.delete(key),
          }) as unknown as Storage,
      ),
      send: (_server, action, body) =>
        new Promise(resolve => {
          const answer = async (reply: object) => {
            resolve({ ok: true, status: 200, ...reply } as never)
            await new Promise(setImmediate)
          }
          asked.push({ action, body: body as Record<string, unknown>, answer })
        }),
      now: () => 1000,
      after(ms, act) {
        const timer = { ms, act }
        timers.push(timer)
        return () => timers.splice(timers.indexOf(timer), 1)
      },
      online: () => true,
      alone: (_key, job) => job(),
      raise() {},
    },
    given => {
      core = given
      const members: Partial<PanelMembers> = {
        toast: text => void shown.push(text),
        open: view => void shown.push(`view ${view}`),
      }
      return { members: members as PanelMembers, start() {}, draw() {}, isOpen: () => false } satisfies Panel
    },
  )
  account.start()
  return { ...account, core: core! }
}

const store = (user: User) => texts.set('tv_acct', JSON.stringify(user))
const last = () => asked[asked.length - 1]
function runTimers() {
  for (const { act } of timers.splice(0)) act()
}

test('takes over the sibling game’s sign-in until the player signs out, for good', async () => {
  texts.set('kz_cloud', SIBLING)
  expect(open(true).tv.user, 'the test area').toBeNull()
  const { tv } = open()
  expect(tv.user).toEqual(ANA)
  tv.setUser(null)
  expect(JSON.parse(texts.get('kz_cloud')!)).toEqual({ ana: { n: 'Ana', level: 3 } })
  expect(open().tv.user).toBeNull()
})

test('a dead token is asked about once, however often it is offered', async () => {
  store(ANA)
  const { tv } = open()
  // Another sign-in of the page that doesn't know yet.
  tv.onChange(({ user }) => user || tv.setUser(ANA))
  await asked[0].answer({ ok: false, status: 403 })
  expect(tv).toMatchObject({ user: null, online: true, ready: true })
  expect(asked.map(({ action }) => action)).toEqual(['me'])
  expect(texts.has('tv_acct')).toBe(false)
  expect(shown, 'the player is told').toEqual([expect.stringContaining('signed out on another device')])
})

test('a late answer leaves whoever is signed in by then alone, and mail goes to its own player', async () => {
  store(ANA)
  const { tv, core } = open()
  tv.setUser(BEN)
  await last().answer({ coins: 5 })
  await asked[0].answer({ coins: 900, owner: true, mail: [{ msg: 'For Ana' }] })
  runTimers()
  expect(tv).toMatchObject({ user: BEN, coins: 5, owner: false })
  expect([core.mail(), shown]).toEqual([[], []])

  const paid = tv.buy(40, 'Fox')
  const buying = last()
  tv.setUser(ANA)
  await buying.answer({ coins: 1, spent: 40 })
  expect([await paid, tv.coins, shown]).toEqual([true, 0, []])
  expect(core.mail()).toEqual([{ msg: 'For Ana' }])
  await asked[0].answer({ ok: false, status: 403 })
  expect(tv.user).toEqual(ANA)
})

test('tabs sign out together, and a new sign-in is not swept away with the old one', async () => {
  store(ANA)
  const { tv, storageChanged } = open()
  // The other tab has signed Ana out and Ben in before this one hears of it.
  store(BEN)
  storageChanged('tv_signout', '1000')
  expect(tv.user).toBeNull()
  storageChanged('tv_acct', texts.get('tv_acct')!)
  expect(tv.user).toEqual(BEN)
  expect(last()).toMatchObject({ action: 'me', body: { name: 'Ben', quiet: false } })
  expect(asked.filter(({ action }) => action === 'logout')).toEqual([])
})

test('listeners hear of every change, at once when the account is ready, and one that fails stops no other', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { tv } = open()
  const heard: string[] = []
  tv.onChange(() => {
    throw new Error('a broken listener')
  })
  tv.onChange(() => heard.push('early'))
  expect(heard).toEqual([])
  await last().answer({})
  tv.onChange(() => heard.push('late'))
  expect(heard).toEqual(['early', 'late'])
  expect(log).toHaveBeenCalledOnce()
})

test('asks for the real name by itself once a page', async () => {
  store(ANA)
  const { tv } = open()
  await last().answer({ needReal: true })
  runTimers()
  tv.earn(12.5)
  expect(last().body).toMatchObject({ coins: 13, why: '', game: 'arcade' })
  await last().answer({ ok: false, status: 428 })
  expect(shown).toEqual(['view real', 'Type your real name in your account to get Lumen Coins'])
})

test('reports the newest amount of money, and each one once', async () => {
  store(ANA)
  const { tv, leave } = open()
  for (const amount of [5, 900, 1250.7]) tv.reportMoney(amount, 'cookies')
  expect(timers.map(({ ms }) => ms)).toEqual([1500])
  runTimers()
  expect(last().body).toMatchObject({ amount: 1250, label: 'cookies' })
  await last().answer({ money: {} })
  const before = asked.length
  tv.reportMoney(1250, 'cookies')
  expect(timers.map(({ ms }) => ms)).toEqual([20_000])
  runTimers()
  expect(asked.length).toBe(before)
  tv.reportMoney(-5)
  leave()
  expect(last().body).toMatchObject({ amount: 0, label: 'coins' })
})

test('freezes after the three keys in order, within three seconds', () => {
  let now = 0
  let frozen = 0
  const press = makeFreezeSwitch(
    () => now,
    () => frozen++,
  )
  const type = (keys: string) => {
    frozen = 0
    for (const key of keys.split(' ')) {
      if (key === 'wait') now += 3001
      else press({ key })
    }
    now += 10_000
    return frozen
  }
  expect(['Alt Alt Meta j', 'Alt Meta x j', 'Meta Alt J', 'Alt Meta wait J'].map(type)).toEqual([1, 0, 0, 0])
})
