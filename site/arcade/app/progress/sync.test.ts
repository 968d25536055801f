import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { User } from '../../../lib/sign-in'
import { type Fate, makeWorld, type Page, type World } from './sync.testing'

const MINUTE = 60_000
let world: World
let ana: User
let ben: User

beforeEach(() => {
  world = makeWorld()
  ana = world.join('Ana')
  ben = world.join('Ben')
})
afterEach(() => world.close())

const fail = (fate: Fate, only = '') => {
  world.fate = action => (!only || action === only ? fate : 'fine')
}
const heal = () => fail('fine')
const count = (action: string) => world.arrived.filter(arrived => arrived === action).length

/** What a request gives once its time has passed. */
async function answer<T>(request: Promise<T>) {
  await world.pass(1000)
  return request
}

/** A device where the player's progress has come down and nothing waits. */
async function settled(user: User) {
  const device = world.device()
  device.user = user
  const page = device.open()
  await world.pass(MINUTE)
  return { device, page }
}

for (const fate of ['never', 'error', 'lost'] as const) {
  test(`without the cloud copy nothing goes up, on leaving neither, and what was played joins it (${fate})`, async () => {
    const { device, page: before } = await settled(ana)
    before.kill()
    world.putCopy(ana, { best: { snake: 900 }, rest: { 'save.chess.level': '5' } })
    const sent = count('gsave')
    fail(fate, 'gload')
    const page = device.open()
    await world.pass(1000)
    page.store.set('best.snake', 20)
    page.store.set('save.darts.level', 3)
    await world.pass(MINUTE)
    page.close()
    await world.pass(MINUTE)
    expect(count('gsave')).toBe(sent)

    heal()
    device.open()
    await world.pass(MINUTE)
    const copy = world.copyOf(ana)
    expect(copy?.best).toEqual({ snake: 900 })
    expect(copy?.rest).toMatchObject({ 'save.chess.level': '5', 'save.darts.level': '3' })
  })
}

test('what never reached the server outlives its page, and an older copy', async () => {
  const { device, page } = await settled(ana)
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  page.store.set('save.big', 'x'.repeat(250_000))
  page.store.set('best.snake', 7)
  await world.pass(MINUTE)
  page.kill()
  const next = device.open()
  await world.pass(MINUTE)
  expect(next.store.get('best.snake', 0), 'too large to be sent').toBe(7)

  next.store.set('save.big', '')
  fail('error')
  await world.pass(MINUTE)
  next.kill()
  heal()
  device.open()
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.best, 'after errors and a killed tab').toEqual({ snake: 7 })
})

test('an evening on two devices: a level, a best and an item reached on one are on the other', async () => {
  const { page: laptop } = await settled(ana)
  const { page: phone } = await settled(ana)
  phone.store.set('save.chess.level', 5)
  phone.store.set('best.snake', 90)
  phone.sync.give('slowmo', ana.name)
  await world.pass(MINUTE)
  // The old tab comes to the front, and a game is merely opened.
  laptop.store.set('recent', ['darts'])
  laptop.store.set('best.snake', 40)
  await world.pass(MINUTE)
  laptop.store.set('save.chess.level', 6)
  laptop.close()
  await world.pass(MINUTE)
  phone.sync.meet()
  await world.pass(1000)
  expect(['save.chess.level', 'best.snake', 'shop.owned', 'recent'].map(key => phone.store.get(key))).toEqual([
    6,
    90,
    ['slowmo'],
    ['darts'],
  ])
  expect([...laptop.toasts, ...phone.toasts]).toEqual([])
})

test('a save asked for while another is under way takes the last change along', async () => {
  const { page } = await settled(ana)
  page.store.set('best.snake', 7)
  page.sync.meet()
  // The look at the copy is answered, the save is on its way.
  await world.pass(150)
  page.store.set('best.snake', 8)
  page.sync.meet()
  await world.pass(1000)
  expect(world.copyOf(ana)?.best).toEqual({ snake: 8 })
})

test('the same game played on both sides goes by the later change, and the player is told', async () => {
  const { device, page: train } = await settled(ana)
  const { page: home } = await settled(ana)
  device.online = false
  train.store.set('save.chess.level', 3)
  train.store.set('save.darts.level', 3)
  await world.pass(MINUTE)
  home.store.set('save.chess.level', 7)
  await world.pass(MINUTE)
  device.online = true
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.rest).toMatchObject({ 'save.chess.level': '7', 'save.darts.level': '3' })
  expect(train.store.get('save.chess.level')).toBe(7)
  expect(train.toasts).toEqual(['Newer progress from another device was kept.'])
})

test("a guest's progress gives way to the account's copy, but not what was played after a sign-out", async () => {
  const { page } = await settled(ana)
  page.store.set('best.snake', 7)
  await world.pass(MINUTE)
  const other = world.device().open()
  other.store.set('best.snake', 99)
  other.sync.beginRound()
  other.signIn(ana)
  await world.pass(MINUTE)
  expect(other.store.get('best.snake', 0)).toBe(7)

  page.signOut()
  page.store.set('best.snake', 8)
  page.signIn(ana)
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.best).toEqual({ snake: 8 })
})

test('a save whose answer was lost is known again: play goes on from it', async () => {
  const { device, page } = await settled(ana)
  fail('unanswered', 'gsave')
  page.store.set('best.snake', 7)
  await world.pass(16_000)
  device.online = false
  page.store.set('best.snake', 8)
  await world.pass(MINUTE)
  heal()
  device.goOnline()
  await world.pass(1000)
  expect(world.copyOf(ana)?.best).toEqual({ snake: 8 })
  expect(page.toasts).toEqual([])
})

test('an older save that arrives late does not take the newer progress away', async () => {
  world.isPlain = true
  const { device, page } = await settled(ana)
  fail('late', 'gsave')
  page.store.set('save.chess.level', 1)
  page.sync.leave()
  await world.pass(10)
  page.kill()
  heal()
  const next = device.open()
  await world.pass(1000)
  next.store.set('save.chess.level', 2)
  await world.pass(2 * MINUTE)
  expect(world.copyOf(ana)?.rest['save.chess.level']).toBe('1')
  next.sync.meet()
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.rest['save.chess.level']).toBe('2')
})

test('a save left by a closed page gives way to newer progress, and the player is told', async () => {
  const { device, page } = await settled(ana)
  fail('lost')
  page.store.set('save.chess.level', 1)
  page.close()
  await world.pass(100)
  heal()
  world.putCopy(ana, { rest: { 'save.chess.level': '9' } })
  device.user = ben
  const next = device.open()
  await world.pass(MINUTE)
  // Ana leaves while the two are being compared: she is told when she is back.
  next.signIn(ana)
  await world.pass(70)
  next.signIn(ben)
  await world.pass(MINUTE)
  expect(next.toasts).toEqual([])
  next.signIn(ana)
  await world.pass(MINUTE)
  expect(next.store.get('save.chess.level', 0)).toBe(9)
  expect(world.copyOf(ana)?.rest['save.chess.level']).toBe('9')
  expect(next.toasts).toEqual(['Newer progress from another device was kept.'])
})

/** A device that an older version has left: level 4 in chess, no times, and no copy in the cloud. */
async function withoutTimes() {
  const { device, page } = await settled(ana)
  page.store.set('save.chess.level', 4)
  await world.pass(MINUTE)
  page.kill()
  for (const key of device.texts.keys()) if (key.startsWith('arcade._at/')) device.texts.delete(key)
  world.dropCopy(ana)
  return device
}

test("an older version's progress, which has no times, goes up whole, and the owner's copy takes its place", async () => {
  const device = await withoutTimes()
  const next = device.open()
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.rest['save.chess.level']).toBe('4')

  next.store.set('save.chess.level', 5)
  await world.pass(MINUTE)
  world.putCopy(ana, { t: 1, rest: { 'save.chess.level': '2' } }, true)
  next.sync.meet()
  await world.pass(1000)
  expect(next.store.get('save.chess.level')).toBe(2)
})

test('a page that closes without a look takes nothing back to an older value', async () => {
  const device = await withoutTimes()
  const laptop = device.open()
  await world.pass(MINUTE)
  const { page: phone } = await settled(ana)
  const closeLaptop = async (page: Page, level: number) => {
    page.store.set('save.darts.level', level)
    await world.pass(1000)
    page.close()
    await world.pass(1000)
  }
  phone.store.set('save.chess.level', 5)
  await world.pass(MINUTE)
  await closeLaptop(laptop, 1)
  expect(world.copyOf(ana)?.rest['save.chess.level'], 'a value from before times were noted').toBe('5')

  const next = device.open()
  await world.pass(MINUTE)
  world.putCopy(ana, { rest: { 'save.chess.level': '9' } })
  await closeLaptop(next, 2)
  expect(world.copyOf(ana)?.rest, 'a copy without times').toMatchObject({
    'save.chess.level': '9',
    'save.darts.level': '2',
  })
})

test('a restored backup stays, whatever the devices have played since', async () => {
  const { page } = await settled(ana)
  for (const level of [3, 9]) {
    page.store.set('save.chess.level', level)
    await world.pass(MINUTE)
  }
  const [, before] = await answer(page.saves.cloudBackups())
  await answer(page.saves.cloudRestore(before.id))
  page.sync.meet()
  await world.pass(MINUTE)
  expect([page.store.get('save.chess.level'), world.copyOf(ana)?.rest['save.chess.level']]).toEqual([3, '3'])
})

test('two tabs that come back online send one save', async () => {
  const { device, page } = await settled(ana)
  const other = device.open()
  await world.pass(MINUTE)
  device.online = false
  page.store.set('best.snake', 7)
  other.store.set('best.darts', 8)
  await world.pass(MINUTE)
  const before = count('gsave')
  device.goOnline()
  await world.pass(1000)
  expect(count('gsave') - before).toBe(1)
  expect(world.copyOf(ana)?.best).toEqual({ snake: 7, darts: 8 })
  expect([...page.toasts, ...other.toasts]).toEqual([])
})

test('a cloud copy that another tab has replaced on its way is not put in place', async () => {
  const { device, page } = await settled(ana)
  world.trip = () => 400
  device.open()
  await world.pass(450)
  world.trip = () => 50
  page.store.set('best.snake', 7)
  page.sync.meet()
  await world.pass(MINUTE)
  expect(page.store.get('best.snake', 0)).toBe(7)
})

test('every answer belongs to the player who asked, and nobody takes over the bests of another', async () => {
  world.putCopy(ben, { best: { darts: 3 } })
  const { device, page } = await settled(ana)
  page.store.set('best.snake', 7)
  page.sync.meet()
  page.store.set('best.chess', 5)
  page.signIn(ben)
  expect(device.texts.get('arcade._owner'), 'until the copy is here').toBe('ana')
  await world.pass(MINUTE)
  page.store.set('best.darts', 4)
  await world.pass(MINUTE)
  expect(world.copyOf(ben)?.best).toEqual({ darts: 4 })
  page.signIn(ana)
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.best).toEqual({ snake: 7, chess: 5 })
})

test('what someone plays before their own progress is here stays out of the progress that lies there', async () => {
  world.putCopy(ben, {})
  const { page } = await settled(ana)
  fail('error', 'gload')
  page.signIn(ben)
  page.store.set('best.snake', 50)
  await world.pass(MINUTE)
  heal()
  page.signIn(ana)
  await world.pass(MINUTE)
  expect(page.store.get('best.snake', 0)).toBe(0)
  page.signIn(ben)
  await world.pass(MINUTE)
  expect([world.copyOf(ana)?.best, world.copyOf(ben)?.best]).toEqual([{}, { snake: 50 }])
})

test('a new account takes over all progress that lies here, but no items and no theme', async () => {
  const { page } = await settled(ana)
  page.store.set('best.snake', 500)
  page.store.set('theme', 'ocean')
  page.sync.give('theme.ocean', ana.name)
  await world.pass(MINUTE)
  page.signOut()
  page.store.set('best.darts', 30)
  page.signIn(ben)
  await world.pass(MINUTE)
  expect(world.copyOf(ben)).toMatchObject({ best: { snake: 500, darts: 30 }, owned: [], rest: { theme: '""' } })
  page.signIn(ana)
  await world.pass(MINUTE)
  expect(world.copyOf(ana)).toMatchObject({ owned: ['theme.ocean'], rest: { theme: '"ocean"' } })
})

test('a save that the server refuses for good is not sent again and again', async () => {
  const { page } = await settled(ana)
  world.freeze(ana)
  page.store.set('best.snake', 7)
  await world.pass(MINUTE)
  const before = count('gsave')
  await world.pass(10 * MINUTE)
  expect([count('gsave') - before, page.saves.savesWaiting()]).toEqual([0, false])
  expect(page.store.get('best.snake', 0)).toBe(7)
})

test('a refusal that tells only the copy of the server puts that in place', async () => {
  const { page } = await settled(ana)
  page.store.set('best.snake', 70)
  page.sync.refused({ why: 'Too good.', save: '{"v":2,"t":5,"best":{"snake":7},"rest":{}}', t: 5, gift: false })
  expect(page.store.get('best.snake')).toBe(7)
  expect(page.toasts).toEqual(["That progress didn't count."])
})

test('a paid item outlives a refused save and a change of players', async () => {
  world.putCopy(ben, {})
  const { page } = await settled(ana)
  world.putCopy(ana, { owned: ['slowmo'] }, true)
  page.sync.give('av.🐉', ana.name)
  page.sync.meet()
  await world.pass(MINUTE)
  page.signIn(ben)
  page.sync.give('av.🚀', ana.name)
  await world.pass(MINUTE)
  expect(page.store.get('shop.owned', [])).toEqual([])
  page.signIn(ana)
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.owned).toEqual(['slowmo', 'av.🐉', 'av.🚀'])
})

test('a save goes up although the storage has no room to keep it', async () => {
  const { device, page } = await settled(ana)
  page.store.set('best.snake', 7)
  device.room = [...device.texts].reduce((sum, [key, text]) => sum + key.length + text.length, 20)
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.best).toEqual({ snake: 7 })
})

test('a copy that the storage has no room for is not asked for again and again', async () => {
  world.putCopy(ana, { rest: { 'save.chess.log': JSON.stringify('x'.repeat(5000)) } })
  const device = world.device()
  device.user = ana
  device.room = 3000
  const page = device.open()
  await world.pass(MINUTE)
  const before = count('gload')
  await world.pass(10 * MINUTE)
  expect(count('gload')).toBe(before)
  device.room = Infinity
  page.sync.meet()
  await world.pass(MINUTE)
  expect(page.store.get('save.chess.log', '')).toHaveLength(5000)
})

test('an unchanged value causes no save', async () => {
  const { page } = await settled(ana)
  page.store.set('favs', ['snake'])
  await world.pass(MINUTE)
  const before = count('gsave')
  page.store.set('favs', ['snake'])
  page.store.set('perks', { speed: 2 })
  await world.pass(MINUTE)
  expect(count('gsave')).toBe(before)
})

test('a round begins anew when the progress changes hands, and only then', async () => {
  const { device, page } = await settled(ana)
  world.putCopy(ben, { best: { darts: 3 } })
  const seen = async (act: () => unknown) => {
    page.shown.length = 0
    act()
    page.sync.meet()
    await world.pass(MINUTE)
    return page.shown
  }
  expect(await seen(() => page.store.set('best.snake', 7)), 'a change of its own').toEqual([])
  expect(await seen(() => world.putCopy(ana, { best: { snake: 9 } })), 'news from another device').toEqual([false])
  expect(await seen(page.signOut)).toEqual([])
  expect(await seen(() => page.signIn(ana)), 'the same player').toEqual([])
  expect(await seen(() => page.signIn(ben)), 'another player').toEqual([true])
  expect(await seen(() => page.signIn(world.join('Eve'))), 'a new account goes on with it').not.toContain(true)
  expect(device.texts.get('arcade._owner')).toBe('eve')

  const guest = world.device().open()
  guest.store.set('best.darts', 1)
  guest.signIn(ben)
  await world.pass(MINUTE)
  expect(guest.shown, 'a guest plays on').toEqual([false])
})

test('what a guest has changed in the open round counts for who signs in, and nothing from before', async () => {
  const key = 'save.chess.stats'
  world.putCopy(ana, { best: { chess: 20 }, rest: { [key]: '{"d1":{"w":10,"l":2}}', 'save.chess.cfg': '{"diff":2}' } })
  const page = world.device().open()
  page.store.set(key, { d1: { w: 5, l: 0 } })
  page.store.set('save.chess.cfg', { diff: 0 })
  page.store.set('best.snake', 99)
  page.sync.beginRound()
  page.store.set(key, { d1: { w: 6, l: 0 } })
  page.store.set(key, { d1: { w: 7, l: 0 } })
  page.store.set('best.chess', 50)
  page.signIn(ana)
  await world.pass(MINUTE)
  expect(world.copyOf(ana)).toMatchObject({ best: { chess: 50 }, rest: { 'save.chess.cfg': '{"diff":2}' } })
  expect(world.copyOf(ana)?.best).not.toHaveProperty('snake')
  expect(page.store.get(key)).toEqual({ d1: { w: 12, l: 2 } })
})

test('wins without a connection are added to those of another device, also when the page is closed meanwhile', async () => {
  const key = 'save.block-burst.cleared'
  const [{ device, page: train }, { page: home }] = [await settled(ana), await settled(ana)]
  train.store.set(key, [10])
  await world.pass(MINUTE)
  await answer(home.sync.meet())
  device.online = false
  train.store.set(key, [13])
  train.close()
  await world.pass(1000)
  home.store.set(key, [12])
  await world.pass(MINUTE)
  device.online = true
  device.open()
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.rest[key]).toBe('[15]')
})

test("a win in a round that began with someone else's levels brings this win, and none of their levels", async () => {
  const key = 'save.pipe-flow.prog'
  world.putCopy(ben, { rest: { [key]: '{"done":1,"stars":[2,0,0,0]}' } })
  const { page } = await settled(ana)
  page.store.set(key, { done: 3, stars: [3, 3, 3, 0] })
  await world.pass(MINUTE)
  page.signIn(ben)
  page.store.set(key, { done: 4, stars: [3, 3, 3, 1] })
  await world.pass(MINUTE)
  expect(page.store.get(key)).toEqual({ done: 4, stars: [2, 0, 0, 1] })
  page.signIn(ana)
  await world.pass(MINUTE)
  expect(page.store.get(key)).toEqual({ done: 3, stars: [3, 3, 3, 0] })
})

test('a save that the server refuses for what is missing in it is joined, also within one of its seconds', async () => {
  world.isPlain = true
  const [{ page: phone }, { page: laptop }] = [await settled(ana), await settled(ana)]
  await answer(laptop.sync.meet())
  const before = count('gsave')
  phone.store.set('best.snake', 9)
  phone.store.set('save.gem-swap.stars', [3, 0])
  phone.sync.meet()
  await world.pass(200)
  laptop.store.set('save.gem-swap.stars', [0, 2])
  laptop.sync.leave()
  await world.pass(700)
  expect(count('gsave') - before, 'one of them refused').toBe(3)
  expect(world.copyOf(ana)).toMatchObject({ best: { snake: 9 }, rest: { 'save.gem-swap.stars': '[3,2]' } })
  expect([...phone.toasts, ...laptop.toasts]).toEqual([])
})

test('in a full storage a change is kept with the note that it is unsent, or not at all', async () => {
  const { device, page } = await settled(ana)
  const before = new Map(device.texts)
  const used = [...before].reduce((sum, [key, text]) => sum + key.length + text.length, 0)
  for (let free = 0; free < 300; free += 10) {
    device.room = used + free
    page.store.set('save.chess.cfg', { diff: 2 })
    const notes = [...device.texts.keys()].filter(key => !before.has(key) && key.endsWith('save.chess.cfg'))
    expect([0, 3], `${free} characters free`).toContain(notes.length)
    if (notes.length) return
    expect(device.texts).toEqual(before)
  }
  expect.unreachable()
})

test("a guest's first moves, or a finished game, take no board of the account away", async () => {
  const [weeks, moves] = ['{"moves":900}', { moves: 4 }]
  world.putCopy(ana, { rest: { 'save.merge.game4': weeks, 'save.merge.game5': weeks, 'save.merge.game3': 'null' } })
  const page = world.device().open()
  page.store.set('save.merge.game4', moves)
  page.store.set('save.merge.game5', null)
  page.store.set('save.merge.game3', moves)
  page.store.set('save.merge.game6', moves)
  page.signIn(ana)
  await world.pass(MINUTE)
  const own = JSON.stringify(moves)
  expect(world.copyOf(ana)?.rest).toMatchObject({
    'save.merge.game4': weeks,
    'save.merge.game5': weeks,
    'save.merge.game3': own,
    'save.merge.game6': own,
  })
  expect(page.toasts).toEqual([])
})

test("a guest's moves take no unsent ones of the player away", async () => {
  const key = 'save.merge.game4'
  world.putCopy(ana, { rest: { [key]: '{"moves":3}' } })
  await world.pass(MINUTE)
  const page = world.device().open()
  fail('lost')
  page.signIn(ana)
  page.store.set(key, { moves: 900 })
  page.signOut()
  page.store.set(key, { moves: 4 })
  heal()
  page.signIn(ana)
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.rest[key]).toBe('{"moves":900}')
})

test('a total from the shorter golf course takes no part: the first one over all holes stays', async () => {
  const old = { 'save.mini-golf.bestTotal': '38' }
  world.putCopy(ana, { rest: old })
  const { page: phone } = await settled(ana)
  const { device, page } = await settled(ana)
  page.kill()
  device.texts.set('arcade.save.mini-golf.bestTotal', '38')
  const laptop = device.open()
  await world.pass(MINUTE)
  phone.store.set('save.mini-golf.bestTotal', 45)
  phone.store.set('save.mini-golf.bestHoles', 14)
  await world.pass(MINUTE)
  laptop.sync.meet()
  await world.pass(MINUTE)
  for (const page of [phone, laptop]) expect(page.store.get('save.mini-golf.bestTotal')).toBe(45)
  phone.store.set('save.mini-golf.bestTotal', 43)
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.rest['save.mini-golf.bestTotal']).toBe('43')
})

test("a guest's second total over all golf holes counts, though the holes were noted with the first", async () => {
  world.putCopy(ana, {})
  const page = world.device().open()
  page.store.set('save.mini-golf.bestTotal', 47)
  page.store.set('save.mini-golf.bestHoles', 14)
  page.sync.beginRound()
  page.store.set('save.mini-golf.bestTotal', 43)
  page.signIn(ana)
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.rest).toMatchObject({ 'save.mini-golf.bestTotal': '43', 'save.mini-golf.bestHoles': '14' })
})

test("a first golf total counts, though another player's progress still lies here, and yet another's comes", async () => {
  world.putCopy(ana, {})
  const cy = world.join('Cy')
  world.putCopy(cy, {})
  const { page } = await settled(ben)
  page.store.set('save.mini-golf.bestTotal', 47)
  page.store.set('save.mini-golf.bestHoles', 14)
  await world.pass(MINUTE)
  fail('lost')
  page.signIn(ana)
  page.store.set('save.mini-golf.bestTotal', 43)
  heal()
  for (const player of [cy, ana]) {
    page.signIn(player)
    await world.pass(MINUTE)
  }
  expect(page.store.get('save.mini-golf.bestTotal')).toBe(43)
  expect(world.copyOf(ana)?.rest).toMatchObject({ 'save.mini-golf.bestTotal': '43', 'save.mini-golf.bestHoles': '14' })
})
