/*
 * Drives the page around a game in a real browser: the layout on five screen sizes, taps and the
 * touch pad, the search for a name, and a score kept when the page goes away. Where a test needs a
 * round with a known end, it registers a small game inside the page and opens it through the hash.
 * Some members of the page's own objects are replaced, so that the leaderboard has known rows and
 * key presses can be read back in order.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import type { Env } from '../../site/arcade/contract'
import { openBrowser, PHONE } from './visit'

const visit = openBrowser(['snake', 'star-shooter'])

/** A game that a key ends, over a leaderboard of ten. */
async function openQuickGame(page: Page) {
  await page.evaluate(() => {
    // Ten rows with scores from 100 down to 91 come without the server, so the result has a full
    // board to find room for.
    Acc!.top = async () => Array.from({ length: 10 }, (_, i) => ({ n: `Player ${i}`, s: 100 - i }))
    const create = (env: Env) => ({ key: () => env.win('You cleared every level there is!') })
    const texts = { title: 'Quick', icon: '🎯', color: '#333', description: '', controls: 'Any key. '.repeat(40) }
    Arcade.register({ id: 'quick', category: 'Arcade', width: 960, height: 540, ...texts, create })
    location.hash = '#/play/quick'
  })
  await page.waitForSelector('#startOverlay:not([hidden])')
}

const inSight = (page: Page, selector: string) =>
  page.locator(selector).evaluate(element => {
    const { left, right, top, bottom } = element.getBoundingClientRect()
    // The topmost element at the middle must be the wanted one or lie inside it. A point off the
    // screen gives null, which contains turns into false.
    const hit = document.elementFromPoint((left + right) / 2, (top + bottom) / 2)
    return top >= 0 && bottom <= innerHeight && element.contains(hit)
  })

it.each([
  { name: 'an upright phone', width: 390, height: 844, touch: true },
  { name: 'a phone held sideways', width: 667, height: 375, touch: true },
  { name: 'a small laptop', width: 1366, height: 650, touch: false },
  { name: 'a page at 300 %', width: 455, height: 217, touch: false },
  { name: 'half a small screen', width: 375, height: 450, touch: false },
])('has room for the game and every button on $name, and stands still', async ({ width, height, touch }) => {
  const page = await visit.arcade(
    await visit.visitor({ viewport: { width, height }, isMobile: touch, hasTouch: touch, reducedMotion: 'reduce' }),
  )
  await openQuickGame(page)
  expect(await inSight(page, '#sPlay')).toBe(true)
  await page.evaluate(() => Arcade._runner!.begin())
  const places = () =>
    page.evaluate(() =>
      ['canvas', 'pauseBtn', 'fsBtn', 'pTitle', 'pScore'].map(id => {
        // The left edge and the width are left out: a longer score may grow to the left but must
        // not push its neighbours.
        const { right, top, height } = document.getElementById(id)!.getBoundingClientRect()
        return [id, right, top, height]
      }),
    )
  const before = await places()
  await page.evaluate(() => {
    for (const id of ['pScore', 'pBest']) document.getElementById(id)!.textContent = '12345678'
  })
  expect(await places()).toEqual(before)
  await page.keyboard.press('KeyA')
  // Without the tenth row, the buttons would be measured before the board has taken its room.
  await page.locator('#oBoard li').nth(9).waitFor({ state: 'attached' })
  for (const button of ['#oRestart', '#oBack']) expect(await inSight(page, button)).toBe(true)

  for (const id of ['snake', 'star-shooter']) {
    await page.evaluate(id => {
      location.hash = `#/play/${id}`
    }, id)
    // Right after the hash changes the previous game's runner could still be there, and begin
    // would start the wrong game.
    await page.waitForFunction(id => document.title.startsWith(Arcade.byId[id]!.title!), id)
    await page.evaluate(() => Arcade._runner!.begin())
    const canvas = (await page.locator('#canvas').boundingBox())!
    // On the 844-pixel phone the bound is 240, since 65 % of the height is 548.6; at 217 pixels it
    // is 141.05.
    expect(canvas.height).toBeGreaterThan(Math.min(240, height * 0.65))
    expect(canvas.y + canvas.height).toBeLessThanOrEqual(height)
    if (touch) for (const key of ['ArrowDown', 'Space']) expect(await inSight(page, `[data-key=${key}]`)).toBe(true)
  }
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(width)
})

it('starts at a tap anywhere on the title card, and lets a hasty tap on the result pass', async () => {
  const visitor = await visit.visitor(PHONE)
  const page = await visit.arcade(visitor)
  await page.clock.install()
  await openQuickGame(page)
  await page.tap('#sTitle')
  expect(await page.locator('#startOverlay').isHidden()).toBe(true)
  // Puts the page's clock an hour ahead and stops it, so that no page time passes between the
  // result and the first tap, however slowly the test runs.
  await page.clock.pauseAt(Date.now() + 3_600_000)
  await page.keyboard.press('KeyA')
  const restart = (await page.locator('#oRestart').boundingBox())!
  const tap = () => page.touchscreen.tap(restart.x + restart.width / 2, restart.y + restart.height / 2)
  await tap()
  expect(await page.locator('#overlay').isVisible()).toBe(true)
  await page.clock.runFor(700)
  await tap()
  expect(await page.locator('#overlay').isHidden()).toBe(true)
})

it('presses on the pad what lies under each thumb', async () => {
  const visitor = await visit.visitor(PHONE)
  const page = await visit.arcade(visitor, '#/play/snake')
  await page.tap('#sPlay')
  await page.evaluate(() => {
    const heard: string[] = []
    // Takes the place of the runner's own press, so the presses are written down and do not reach
    // the game.
    Arcade._runner!.press = (code, down) => heard.push(`${code} ${down ? 'down' : 'up'}`)
    Object.assign(globalThis, { heard })
  })
  const at = async (key: string, id: number) => {
    const { x, y, width, height } = (await page.locator(`[data-key=${key}]`).boundingBox())!
    return { x: x + width / 2, y: y + height / 2, id }
  }
  const left = await at('ArrowLeft', 0)
  const right = await at('ArrowRight', 0)
  const action = await at('Space', 1)
  const glass = await visitor.newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: (typeof left)[]) =>
    glass.send('Input.dispatchTouchEvent', { type, touchPoints })
  // Finger 0 slides from left to right while finger 1 holds Space: the old arrow must be let go
  // before the new one goes down, and the empty touchEnd lifts both fingers.
  await touch('touchStart', left)
  await touch('touchStart', left, action)
  await touch('touchMove', right, action)
  await touch('touchEnd')
  expect(await page.evaluate(() => (globalThis as unknown as { heard: string[] }).heard)).toEqual([
    'ArrowLeft down',
    'Space down',
    'ArrowLeft up',
    'ArrowRight down',
    'ArrowRight up',
    'Space up',
  ])
})

it('shows the game of a name at Enter without starting it, and closes the pop-up when Back leaves the page', async () => {
  const page = await visit.arcade(await visit.visitor(), '#/play/snake')
  await page.fill('#search', 'Pippa Lindqvist')
  await page.locator('#empty').waitFor()
  await page.press('#search', 'Enter')
  expect(await page.locator('.dialog.gift').isVisible()).toBe(true)
  await page.goBack()
  await page.waitForSelector('#player:not([hidden])')
  expect(await page.locator('.dialog').count()).toBe(0)
})

it.each(['reloaded', 'hidden'])('counts a decided round when the page is %s', async fate => {
  const page = await visit.arcade(await visit.visitor())
  await page.evaluate(() => {
    // The win comes only after dt has used up the 30, but decided is true from the start. The 7
    // points must therefore be stored when the page goes, before win is called.
    const create = (env: Env) => {
      let left = 30
      env.setScore(7)
      const update = (dt: number) => {
        left -= dt
        if (left < 0) env.win()
      }
      return { update, decided: () => true }
    }
    const texts = { title: 'Won', icon: '🎯', color: '#333', description: '', controls: '' }
    Arcade.register({ id: 'won', category: 'Arcade', startScreen: false, ...texts, create })
    location.hash = '#/play/won'
  })
  await page.waitForFunction(() => Arcade._runner)
  if (fate === 'reloaded') await page.reload()
  else {
    await page.evaluate(() => {
      // An own property on document hides the browser's getter. It has to be set before the event,
      // as listeners may read it when that fires.
      Object.defineProperty(document, 'hidden', { value: true })
      document.dispatchEvent(new Event('visibilitychange'))
    })
  }
  expect(await page.evaluate(() => Arcade.store.get('best.won'))).toBe(7)
})
