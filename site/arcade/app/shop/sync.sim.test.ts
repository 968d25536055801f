import { expect, test } from 'vitest'
import type { User } from '../../../lib/sign-in'
import { type Device, type Fate, makeWorld, type Page } from './sync.world'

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
const LIVES = Number(process.env.LIVES ?? 150)

async function live(seed: number, deviceCount: number) {
  const rand = makeRandom(seed)
  const pick = <T>(list: readonly T[]) => list[Math.floor(rand() * list.length)]
  const world = makeWorld()
  const players = ['Ana', 'Ben'].map(world.join)
  const devices = Array.from({ length: deviceCount }, world.device)
  /** The newest value that each player has reached in each game, and where. */
  const played = new Map<string, { value: number; device: Device }>()
  const told = new Map<Device, string[]>()
  const log: string[] = []
  let pages: Page[] = []
  let device = devices[0]
  let count = 0

  const fates: Fate[] = ['lost', 'unanswered', 'error', 'crash', 'never']
  world.trip = () => 20 + rand() * 400
  world.fate = () => (rand() < 0.3 ? pick(fates) : 'fine')

  const open = () => {
    const page = device.open()
    told.set(device, [...(told.get(device) ?? [])])
    pages.push(page)
    return page
  }
  const end = (page: Page, how: 'kill' | 'close') => {
    page[how]()
    pages = pages.filter(other => other !== page)
    told.get(device)!.push(...page.toasts)
  }

  const acts: Record<string, (page: Page) => void> = {
    play(page) {
      const player = page.user()
      if (!player) return page.store.set('save.guest.level', ++count)
      const key = `${player.name}.${pick(['best', 'save'])}`
      played.set(key, { value: ++count, device })
      page.store.set(key.endsWith('best') ? `best.${player.name}` : `save.${player.name}.level`, count)
    },
    buy(page) {
      const player = page.user()
      if (!player) return
      const item = `av.${++count}`
      played.set(`${player.name}.item.${item}`, { value: count, device })
      page.sync.give(item, player.name)
      page.sync.push()
    },
    signIn: page => !page.user() && page.signIn(pick(players)),
    change: page => page.signIn(pick(players)),
    signOut: page => rand() < 0.5 && page.signOut(),
    hide: page => page.sync.leave(),
    openTab: () => pages.length < 3 && open(),
    kill: page => end(page, 'kill'),
    close: page => end(page, 'close'),
    goOffline() {
      device.online = false
    },
    goOnline() {
      device.online = true
      for (const page of pages) page.saves.flush()
    },
    moveOn() {
      for (const page of [...pages]) end(page, pick(['kill', 'close']))
      device = pick(devices)
    },
  }
  const names = [...Object.keys(acts), 'play', 'play', 'play', 'play', 'signIn', 'goOnline']

  for (let i = 0; i < STEPS; i++) {
    const page = pages.length ? pick(pages) : open()
    const name = pick(names)
    log.push(
      `${world.now() % 1e8} d${devices.indexOf(device)} p${pages.indexOf(page)} ${page.user()?.name} ${name} ${count}`,
    )
    acts[name](page)
    await world.pass(rand() < 0.5 ? rand() * 300 : rand() * 40_000)
  }

  // In the end every network is good again, and everyone comes back to every device.
  world.fate = () => 'fine'
  for (const page of [...pages]) end(page, 'close')
  await world.pass(100_000)
  for (device of [...devices, ...devices]) {
    device.online = true
    for (const player of players) {
      const page = open()
      page.signOut()
      page.signIn(player)
      await world.pass(100_000)
      end(page, 'close')
      await world.pass(1000)
    }
  }

  const lost: string[] = []
  for (const [key, { value, device }] of played) {
    const [name, kind, ...item] = key.split('.')
    const copy = world.copyOf({ name } as User)
    const there =
      kind === 'item'
        ? copy?.owned.includes(item.join('.'))
        : (kind === 'best' ? copy?.best[name] : Number(copy?.rest[`save.${name}.level`])) === value
    if (!there && !(deviceCount > 1 && kind !== 'item' && told.get(device)!.length)) lost.push(`${key} ${value}`)
  }
  const words = [...told.values()].flat()
  world.close()
  return { lost, words, log }
}

test('one device: whatever fails, all progress reaches its player, and nobody is told otherwise', async () => {
  for (let seed = 1; seed <= LIVES; seed++) {
    const { lost, words, log } = await live(seed, 1)
    expect({ seed, lost, words }, log.join('\n')).toEqual({ seed, lost: [], words: [] })
  }
})

test('two devices in turn: nothing is lost without a word', async () => {
  for (let seed = 1; seed <= LIVES; seed++) {
    const { lost, log } = await live(seed, 2)
    expect({ seed, lost }, log.join('\n')).toEqual({ seed, lost: [] })
  }
})
