import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import type { Env } from '../../site/arcade/contract'
import { openBrowser } from './visit'

/** Where a board in play lies, and what tells how far it is. */
const BOARDS = [
  { id: 'sudoku', key: 'game', count: 'hints', keys: ['KeyH'] },
  { id: 'slide-15', key: 'game4', count: 'moves', keys: ['ArrowLeft', 'ArrowUp', 'ArrowRight', 'ArrowDown'] },
  { id: 'tile-merge', key: 'game4', count: 'moves', keys: ['ArrowLeft', 'ArrowUp', 'ArrowRight', 'ArrowDown'] },
]

const visit = openBrowser(['snake', 'crate-pusher', ...BOARDS.map(({ id }) => id)])

const best = (page: Page, id: string) => page.evaluate(id => Arcade.store.get(`best.${id}`, 0), id)
const setBest = (page: Page, id: string, score: number) =>
  page.evaluate(([id, score]) => Arcade.store.set(`best.${id}`, score), [id, score] as const)
const push = (page: Page) => page.evaluate(() => Acc!.sync!.push())

async function signIn(page: Page, create: boolean, name = 'milo12') {
  const answer = await page.evaluate(([name, create]) => Acc!.signIn(name, 'blue-kite-5', create), [
    name,
    create,
  ] as const)
  expect(answer).toEqual({ ok: true })
  await page.waitForFunction(name => localStorage.getItem('arcade._owner') === name, name)
}

/** The server has all that was played here. */
const isSent = (page: Page) =>
  page.waitForFunction(
    () => !TV!.savesWaiting() && !Object.keys(localStorage).some(key => key.startsWith('arcade._new/')),
  )

it('carries progress from one device to another, whatever lay there before', async () => {
  const phone = await visit.arcade(await visit.visitor())
  await signIn(phone, true)
  await setBest(phone, 'snake', 90)
  await push(phone)

  const laptop = await visit.arcade(await visit.visitor())
  await setBest(laptop, 'snake', 5)
  await signIn(laptop, false)
  expect(await best(laptop, 'snake')).toBe(90)
  // Closed at once: the change goes up with the page's last breath, or with the next page.
  await setBest(laptop, 'darts', 8)
  await laptop.close({ runBeforeUnload: true })

  await phone.reload()
  await phone.waitForFunction(() => Arcade.store.get('best.darts', 0) === 8)
})

it('keeps what was played on two devices at once, and after a sign-out on the other one', async () => {
  const [phone, laptop] = [await visit.arcade(await visit.visitor()), await visit.arcade(await visit.visitor())]
  for (const page of [phone, laptop]) await signIn(page, false)
  const keep = (page: Page, key: string, value: unknown) =>
    page.evaluate(([key, value]) => Arcade.store.set(key, value), [key, value] as const)
  const finds = (page: Page, key: string, value: unknown) =>
    page.waitForFunction(([key, value]) => Arcade.store.get(key) === value, [key, value] as const)
  /** The tab comes to the front. */
  const look = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))

  await keep(phone, 'save.chess.level', 5)
  await push(phone)
  await keep(laptop, 'save.darts.level', 2)
  await push(laptop)
  await finds(laptop, 'save.chess.level', 5)
  await look(phone)
  await finds(phone, 'save.darts.level', 2)

  await phone.evaluate(() => TV!.signOut())
  await look(laptop)
  await laptop.getByText('You were signed out on another device.').waitFor()
  await laptop.waitForFunction(() => !Acc!.user)
  await keep(laptop, 'save.darts.level', 3)
  await signIn(laptop, false)
  await isSent(laptop)
  await signIn(phone, false)
  await finds(phone, 'save.darts.level', 3)
})

it('signs every tab out together, and in the arcade too', async () => {
  const visitor = await visit.visitor()
  const [one, two] = [await visit.arcade(visitor), await visit.arcade(visitor)]
  await signIn(one, false)
  await two.waitForFunction(() => TV!.user && Acc!.user)
  await two.evaluate(() => Acc!.signOut())
  await one.waitForFunction(() => !TV!.user && !Acc!.user)
  await one.reload()
  await one.waitForFunction(() => globalThis.TV?.ready)
  expect(await one.evaluate(() => [TV!.user, Acc!.user])).toEqual([null, null])
})

/** The moves that clear the first levels of Crate Pusher. */
const WAYS = ['RR', 'RRLDRR', 'RUULDDL', 'LLUURDDRU']
const ARROWS: Record<string, string> = { L: 'ArrowLeft', R: 'ArrowRight', U: 'ArrowUp', D: 'ArrowDown' }

/** Clears a level from the menu, which offers the first one that isn't cleared, or from the result of the one before. */
async function clear(page: Page, level: number) {
  await page.keyboard.press('Enter')
  await page.locator('#pStatus', { hasText: `Level ${level}/` }).waitFor()
  for (const step of WAYS[level - 1]) await page.keyboard.press(ARROWS[step])
}
const cleared = (page: Page) =>
  page.evaluate(() => Object.keys(Arcade.store.get('save.crate-pusher.progress', {}) as object).map(i => +i + 1))

/** Makes an account with a cloud copy, and tells the real name, or every page would ask for it. */
async function join(name: string) {
  const page = await visit.arcade(await visit.visitor())
  await signIn(page, true, name)
  await page.evaluate(() => TV!.call('real', { real: 'Robin Maples' }))
  await isSent(page)
  await page.close()
}

it('keeps levels that were cleared in turn, also in a game that stood open or was begun by someone else', async () => {
  await join('levi7')
  await join('noor3')
  const begin = async () => {
    const page = await visit.arcade(await visit.visitor(), '#/play/crate-pusher')
    await page.keyboard.press('Enter')
    return page
  }
  const phone = await begin()
  await signIn(phone, false, 'levi7')
  await clear(phone, 1)
  await clear(phone, 2)
  await push(phone)

  // A guest who has cleared a level signs in, in the open game.
  const laptop = await begin()
  await clear(laptop, 1)
  await signIn(laptop, false, 'levi7')
  expect(await cleared(laptop)).toEqual([1, 2])
  // The open game goes on where it was.
  await clear(laptop, 2)
  await clear(laptop, 3)
  await clear(laptop, 4)
  await push(laptop)

  // The game on the phone has stood open all the while, with the result of level 2.
  await clear(phone, 3)
  await push(phone)
  expect(await cleared(phone)).toEqual([1, 2, 3, 4])

  await laptop.evaluate(() => TV!.signOut())
  await signIn(laptop, false, 'noor3')
  await clear(laptop, 1)
  expect(await cleared(laptop)).toEqual([1])
})

it.each(BOARDS)('goes on with the board of $id on the device that is played on', async ({ id, key, count, keys }) => {
  const name = `b${id.replace('-', '')}`
  await join(name)
  const board = (page: Page) =>
    page.evaluate(
      ([key, count]) => (Arcade.store.get(key, {}) as Record<string, number>)[count] ?? 0,
      [`save.${id}.${key}`, count],
    )
  const play = async (page: Page, moves: number) => {
    const wanted = (await board(page)) + moves
    for (let i = 0; (await board(page)) < wanted; i++) await page.keyboard.press(keys[i % keys.length])
    await push(page)
    await isSent(page)
  }
  const device = async () => {
    const page = await visit.arcade(await visit.visitor())
    await signIn(page, false, name)
    return page
  }
  const open = async (page: Page) => {
    await page.evaluate(id => {
      location.hash = `#/play/${id}`
    }, id)
    await page.click('#sPlay')
  }
  /** Looks at what the other device has done, then goes on with it. */
  const follow = async (page: Page, other: Page) => {
    await expect
      .poll(async () => {
        // The last tile may still have been on its way.
        await push(other)
        await push(page)
        return (await board(page)) - (await board(other))
      })
      .toBe(0)
    const before = await board(page)
    await play(page, 1)
    expect(await board(page)).toBeGreaterThan(before)
  }
  const [phone, laptop] = [await device(), await device()]
  await open(phone)
  await play(phone, 5)
  // It doesn't know of the phone's board when it opens the game.
  await open(laptop)
  await follow(laptop, phone)
  // The game on the phone has stood open meanwhile.
  await follow(phone, laptop)
})

/** A guest's round that ends with so many points, on a page that notes the scores it sends. */
async function playQuick(page: Page, points: number) {
  await page.evaluate(points => {
    const create = (env: Env) => {
      env.setScore(points - 5)
      return { key: (code: string, down: boolean) => down && (code === 'KeyA' ? env.addScore(5) : env.win()) }
    }
    const texts = { title: 'Quick', icon: '🎯', color: '#333', description: '', controls: '' }
    Arcade.register({ id: 'quick', category: 'Arcade', startScreen: false, ...texts, create })
    const sent: unknown[] = []
    const { submitScore } = Acc!
    Acc!.submitScore = (...score) => {
      sent.push(score.slice(0, 2))
      return submitScore(...score)
    }
    Object.assign(globalThis, { sent })
    location.hash = '#/play/quick'
  }, points)
  await page.waitForFunction(() => Arcade._runner)
  await page.keyboard.press('KeyA')
  await page.keyboard.press('KeyB')
  await page.locator('#oBoard', { hasText: 'to get on the leaderboard.' }).waitFor()
}

it('counts the open round of a guest who signs in, and the score on the card once', async () => {
  for (const name of ['kaya4', 'lena4']) await join(name)
  const page = await visit.arcade(await visit.visitor())
  const sent = () => page.evaluate(() => (globalThis as unknown as { sent: unknown[] }).sent)
  await playQuick(page, 35)
  await signIn(page, false, 'kaya4')
  await page.locator('#oBoard', { hasText: 'You are #1 on the leaderboard!' }).waitFor()
  expect(await sent()).toEqual([['quick', 35]])
  await push(page)
  await isSent(page)

  const other = await visit.arcade(await visit.visitor())
  await signIn(other, false, 'kaya4')
  expect(await best(other, 'quick')).toBe(35)

  // What is a new best on the device of somebody else is one of the player who signs in, too.
  await other.evaluate(() => Acc!.signOut())
  await playQuick(other, 45)
  await signIn(other, false, 'lena4')
  await other.waitForFunction(() => Arcade.store.get('best.quick', 0) === 45)
})
