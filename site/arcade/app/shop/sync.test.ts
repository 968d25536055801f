import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { User } from '../../../lib/sign-in'
import { type Fate, makeWorld, type World } from './sync.world'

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

test("a guest's progress gives way to the account's copy", async () => {
  const { page } = await settled(ana)
  page.store.set('best.snake', 7)
  await world.pass(MINUTE)
  page.signOut()
  page.store.set('best.snake', 99)
  page.signIn(ana)
  await world.pass(MINUTE)
  expect(page.store.get('best.snake', 0)).toBe(7)
})

test('a save whose answer was lost is known again: play goes on from it', async () => {
  const { device, page } = await settled(ana)
  fail('unanswered', 'gsave')
  page.store.set('best.snake', 7)
  await world.pass(16_000)
  device.online = false
  page.store.set('best.snake', 8)
  await world.pass(MINUTE)
  device.online = true
  heal()
  page.saves.flush()
  await world.pass(1000)
  expect(world.copyOf(ana)?.best).toEqual({ snake: 8 })
  expect(page.toasts).toEqual([])
})

test('an older save that arrives late does not take the newer progress away', async () => {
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
  next.kill()
  device.open()
  await world.pass(MINUTE)
  expect(world.copyOf(ana)?.rest['save.chess.level']).toBe('2')
})

test('a save left by a closed page gives way to newer progress, and the player is told', async () => {
  const { device, page } = await settled(ana)
  fail('lost')
  page.store.set('save.chess.level', 1)
  page.close()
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
  expect(next.toasts).toEqual(["That progress didn't count."])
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
  device.online = true
  page.saves.flush()
  other.saves.flush()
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
  page.sync.push()
  await world.pass(MINUTE)
  expect(page.store.get('best.snake', 0)).toBe(7)
})

test('every answer belongs to the player who asked, and nobody takes over the bests of another', async () => {
  world.putCopy(ben, { best: { darts: 3 } })
  const { device, page } = await settled(ana)
  page.store.set('best.snake', 7)
  page.sync.push()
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

test("a new player takes over a guest's progress, but nothing of the player who signed out before", async () => {
  const { page } = await settled(ana)
  page.store.set('best.snake', 500)
  page.store.set('save.chess.level', 7)
  await world.pass(MINUTE)
  page.signOut()
  page.store.set('best.darts', 30)
  page.signIn(ben)
  await world.pass(MINUTE)
  expect(world.copyOf(ben)).toMatchObject({ best: { darts: 30 } })
  expect(JSON.stringify(world.copyOf(ben))).not.toMatch(/snake|chess/)
  page.signIn(ana)
  await world.pass(MINUTE)
  expect(page.store.get('best.snake', 0)).toBe(500)
})

test('a paid item outlives a refused save and a change of players', async () => {
  world.putCopy(ben, {})
  const { page } = await settled(ana)
  world.putCopy(ana, { owned: ['slowmo'] }, true)
  page.sync.give('av.🐉', ana.name)
  page.sync.push()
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
