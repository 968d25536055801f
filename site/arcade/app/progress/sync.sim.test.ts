import { expect, test } from 'vitest'
import type { Env } from '../../contract'
import { makeProg } from '../../kit/levels/records'
import { makeStats } from '../../kit/table/stats'
import { type Fate, makeWorld, type Page } from './sync.testing'

/** Seeded, so that a failure can be played again. */
function makeRandom(seed: number) {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let x = Math.imul(state ^ (state >>> 15), 1 | state)
    x = (x + Math.imul(x ^ (x >>> 7), 61 | x)) ^ x
    return ((x ^ (x >>> 14)) >>> 0) / 4294967296
  }
}

const STEPS = 60
/** LIVES=5000 searches further. */
const LIVES = Number(process.env.LIVES ?? 40)
/** SEED=5001 begins elsewhere. */
const FIRST = Number(process.env.SEED ?? 1)
const HOUR = 3_600_000
const FATES: Fate[] = ['lost', 'unanswered', 'late', 'error', 'crash', 'never']
const LEVELS = 30

/** Players and their devices act at random times, all at once, and requests fail. Gives what was lost. */
async function live(seed: number, deviceCount: number, names = ['Ana', 'Ben'], clockError = 0) {
  const rand = makeRandom(seed)
  const pick = <T>(list: readonly T[]) => list[Math.floor(rand() * list.length)]
  const world = makeWorld()
  // Two players need a server that joins: what a late old save takes away there may be nowhere else by then.
  world.isPlain = names.length < 2
  const players = names.map(world.join)
  const devices = Array.from({ length: deviceCount }, () => {
    const fast = clockError * Math.round(rand() * 2 - 1)
    return Object.assign(world.device(fast), { pages: [] as Page[] })
  })
  type Device = (typeof devices)[number]
  /** The newest value of every key, and of every game the highest best. */
  const newest = new Map<string, number>()
  const items = new Map<string, string[]>()
  const words: string[] = []
  const log: string[] = []
  let count = 0

  const open = (device: Device) => {
    const page = device.open()
    device.pages.push(page)
    return page
  }
  if (clockError) {
    // A device learns of its wrong clock when it first reaches the server.
    for (const device of devices) open(device).signIn(players[0])
    await world.pass(60_000)
  }

  world.trip = () => 20 + rand() * 400
  world.fate = () => (rand() < 0.3 ? pick(FATES) : 'fine')

  const end = (device: Device, page: Page, how: 'kill' | 'close') => {
    page[how]()
    device.pages = device.pages.filter(other => other !== page)
    words.push(...page.toasts)
  }

  const acts: Record<string, (page: Page, device: Device) => void> = {
    play(page, device) {
      // After a sign-out the progress that lies here is still the player's.
      const name = page.user()?.name.toLowerCase() ?? device.texts.get('arcade._owner')
      if (!name) {
        page.store.set('save.guest.level', ++count)
        // The round is over: nothing of it counts for who signs in.
        return page.sync.beginRound()
      }
      const key = pick([`best.${name}`, `save.${name}.level`, `save.${name}.stats`])
      newest.set(key, ++count)
      page.store.set(key, count)
    },
    buy(page) {
      const player = page.user()
      if (!player) return
      const item = `av.${++count}`
      items.set(player.name, [...(items.get(player.name) ?? []), item])
      page.sync.give(item, player.name)
      page.sync.meet()
    },
    signIn: page => !page.user() && page.signIn(pick(players)),
    change: page => page.signIn(pick(players)),
    signOut: page => rand() < 0.5 && page.signOut(),
    hide: page => page.sync.leave(),
    show: page => page.sync.meet(),
    openTab: (_, device) => device.pages.length < 3 && open(device),
    kill: (page, device) => end(device, page, 'kill'),
    close: (page, device) => end(device, page, 'close'),
    goOffline(_, device) {
      device.online = false
    },
    goOnline: (_, device) => device.goOnline(),
  }
  const likely = [...Object.keys(acts), 'play', 'play', 'play', 'play', 'signIn', 'goOnline']

  for (let i = 0; i < STEPS; i++) {
    const device = pick(devices)
    const page = device.pages.length ? pick(device.pages) : open(device)
    const name = pick(likely)
    acts[name](page, device)
    log.push(`${world.now() % 1e8} d${devices.indexOf(device)} ${page.user()?.name} ${name} ${count}`)
    await world.pass((clockError ? 3000 : 20) + (rand() < 0.5 ? rand() * 300 : rand() * 40_000))
  }

  // In the end every network is good again, and everyone comes back to every device.
  world.fate = () => 'fine'
  for (const device of devices) {
    for (const page of device.pages) end(device, page, 'close')
  }
  await world.pass(100_000)
  const lost: string[] = []
  for (const isLast of [false, true]) {
    for (const device of devices) {
      device.online = true
      for (const { name, token } of players) {
        const page = open(device)
        page.signOut()
        page.signIn({ name, token })
        await world.pass(100_000)
        if (isLast) {
          const own = [...newest].filter(([key]) => key.split('.')[1] === name.toLowerCase())
          for (const [key, value] of own) {
            const here = page.store.get(key, 0)
            if (here !== value) lost.push(`d${devices.indexOf(device)} ${key}: ${here} for ${value}`)
          }
          const owned = page.store.get('shop.owned', []) as string[]
          lost.push(...(items.get(name) ?? []).filter(item => !owned.includes(item)))
        }
        end(device, page, 'close')
        await world.pass(1000)
      }
    }
  }
  world.close()
  return { lost, words, log }
}

test('one device: whatever fails, all progress reaches its player, and nobody is told otherwise', async () => {
  for (let seed = FIRST; seed < FIRST + LIVES; seed++) {
    // Where two share a device, each may hold an older copy of what the other has played since.
    const isShared = seed % 2 > 0
    const { lost, words, log } = await live(seed, 1, isShared ? ['Ana', 'Ben'] : ['Ana'])
    expect({ seed, lost, words: isShared ? [] : words }, log.join('\n')).toEqual({ seed, lost: [], words: [] })
  }
})

test('devices at once: all end with the newest change of every key', async () => {
  for (let seed = FIRST; seed < FIRST + LIVES; seed++) {
    const { lost, log } = await live(seed, 2 + (seed % 2))
    expect({ seed, lost }, log.join('\n')).toEqual({ seed, lost: [] })
  }
})

test('so they do where the server keeps every save as it came, as long as no device forgets its player', async () => {
  for (let seed = FIRST; seed < FIRST + LIVES; seed++) {
    const { lost, log } = await live(seed, 2 + (seed % 2), ['Ana'])
    expect({ seed, lost }, log.join('\n')).toEqual({ seed, lost: [] })
  }
})

test('so they do with clocks that are an hour wrong', async () => {
  for (let seed = FIRST; seed < FIRST + LIVES; seed++) {
    const { lost, log } = await live(seed, 2 + (seed % 2), ['Ana', 'Ben'], HOUR)
    expect({ seed, lost }, log.join('\n')).toEqual({ seed, lost: [] })
  }
})

/** A player clears level after level, here and there, in games that may stand open since long ago. Gives what was lost. */
async function climb(seed: number, isPatchy: boolean) {
  const rand = makeRandom(seed)
  const pick = <T>(list: readonly T[]) => list[Math.floor(rand() * list.length)]
  const world = makeWorld()
  world.isPlain = seed % 4 < 2
  world.trip = () => 20 + rand() * 400
  const user = world.join('Ana')
  const devices = Array.from({ length: 2 + (seed % 2) }, () => Object.assign(world.device(), { user }))
  type Device = (typeof devices)[number]
  const pages = new Map<Device, Page>()
  const openGame = ({ store }: Page) => {
    const env = {
      load: (key: string) => store.get(`save.crate-pusher.${key}`),
      save: (key: string, value: unknown) => store.set(`save.crate-pusher.${key}`, value),
    } as Env
    return { prog: makeProg(env, LEVELS), stats: makeStats(env) }
  }
  const games = new Map<Page, ReturnType<typeof openGame>>()
  const stars: number[] = Array(LEVELS).fill(0)
  const log: string[] = []

  const close = (device: Device) => {
    pages.get(device)?.close()
    pages.delete(device)
  }
  for (let i = 0; i < LEVELS; i++) {
    const device = pick(devices)
    if (isPatchy && rand() < 0.3) device.online = false
    else if (!device.online) device.goOnline()
    if (isPatchy) world.fate = () => (rand() < 0.1 ? pick(FATES) : 'fine')
    if (rand() < 0.2) close(device)
    const page = pages.get(device) ?? device.open()
    pages.set(device, page)
    // The window gets the focus.
    page.sync.meet()
    await world.pass(rand() * 3000)
    if (!games.has(page) || rand() < 0.3) games.set(page, openGame(page))
    const level = rand() < 0.7 ? i : Math.floor(rand() * i)
    const won = 1 + Math.floor(rand() * 3)
    games.get(page)!.prog.win(level, won)
    games.get(page)!.stats.add('d1', 'w')
    stars[level] = Math.max(stars[level], won)
    log.push(`${world.now() % 1e8} d${devices.indexOf(device)} ${device.online ? '' : 'offline '}${level} ${won}`)
    await world.pass(rand() * 30_000)
    if (rand() < 0.2) close(device)
  }

  world.fate = () => 'fine'
  const lost: string[] = []
  for (const isLast of [false, true]) {
    for (const device of devices) {
      close(device)
      device.online = true
      const page = device.open()
      await world.pass(100_000)
      const { prog, stats } = openGame(page)
      const wrong = stars.flatMap((n, i) => (prog.of(i) === n ? [] : [`level ${i}: ${prog.of(i)} for ${n}`]))
      if (stats.get('d1').w > LEVELS) wrong.push(`${stats.get('d1').w} wins for ${LEVELS}`)
      if (isLast) lost.push(...wrong)
      page.close()
      await world.pass(1000)
    }
  }
  world.close()
  return { lost, log }
}

for (const isPatchy of [false, true]) {
  test(`levels cleared in turn on two or three devices stay won${isPatchy ? ', now and then without a connection' : ''}`, async () => {
    for (let seed = FIRST; seed < FIRST + LIVES; seed++) {
      const { lost, log } = await climb(seed, isPatchy)
      expect({ seed, lost }, log.join('\n')).toEqual({ seed, lost: [] })
    }
  })
}
