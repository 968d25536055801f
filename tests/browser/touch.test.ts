/*
 * Plays with raw fingers, several at a time, on pages set up as a phone. The tests put fingers
 * down and lift them through a hand object, whose finger numbers let one thumb stay on the glass
 * while another taps. What a game or the runner hears is mostly gathered in a list on the page's
 * global object and read back afterwards. The test of sounds stops the page's clock and moves it
 * by hand; the others run in real time.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import type { Env, SoundName } from '../../site/arcade/contract'
import { touches } from '../../tools/hands'
import { openBrowser, PHONE } from './visit'

/**
 * Positions are in a field of 800 by 600, whatever size the canvas has; an up needs none.
 */
type Touch = [finger: number, type: 'down' | 'move' | 'up', x?: number, y?: number]

/** What fingers do in games that nobody could play by hand once, and the sound that shows that it was heard. */
const CASES: { id: string; open?: [x: number, y: number]; does: string; touches: Touch[]; sound: SoundName }[] = [
  {
    id: 'snow-toss',
    open: [175, 270],
    does: 'throws when the finger lifts',
    touches: [
      [1, 'down', 500, 250],
      [1, 'up'],
    ],
    sound: 'jump',
  },
  {
    id: 'light-trails',
    does: 'turns at a tap',
    touches: [
      [1, 'down', 700, 300],
      [1, 'up'],
    ],
    sound: 'blip',
  },
  {
    id: 'beach-volley',
    open: [200, 250],
    does: 'jumps with the other thumb while the first one runs',
    touches: [
      [1, 'down', 100, 500],
      [2, 'down', 700, 200],
      [2, 'up'],
    ],
    sound: 'jump',
  },
]

const visit = openBrowser(['snake', ...CASES.map(({ id }) => id)])

it.each(CASES)('$id $does', async ({ id, open, touches: steps, sound }) => {
  const page = await visit.arcade(await visit.visitor(PHONE))
  await page.clock.install({ time: new Date('2026-01-01T12:00:00') })
  // From here page time moves only through runFor, so each touch gets the same stretch of it.
  await page.clock.pauseAt(new Date('2026-01-01T12:01:00'))
  await page.evaluate(id => {
    location.hash = `#/play/${id}`
  }, id)
  const hand = await touches(page)
  const canvas = (await page.locator('#canvas').boundingBox())!
  // On a canvas 400 pixels wide and 300 high, the point 700, 300 lies 350 pixels right of its
  // corner and 150 below.
  const at = (x: number, y: number) => ({
    x: canvas.x + (x * canvas.width) / 800,
    y: canvas.y + (y * canvas.height) / 600,
  })
  const touch = async ([finger, type, x = 0, y = 0]: Touch) => {
    await (type === 'up' ? hand.up(finger) : hand[type](finger, at(x, y)))
    await page.clock.runFor(300)
  }
  const tap = async (x: number, y: number) => {
    await touch([1, 'down', x, y])
    await touch([1, 'up'])
  }
  // The title card, then the menu.
  await tap(400, 300)
  if (open) await tap(...open)
  await page.clock.runFor(2200)
  await page.evaluate(() => {
    const heard: string[] = []
    Object.assign(globalThis, { heard })
    // Set after the opening taps, so their sounds do not count. The name is noted and nothing is
    // played.
    Arcade.sfx = name => void heard.push(name)
  })
  for (const step of steps) await touch(step)
  expect(await page.evaluate(() => (globalThis as unknown as { heard: string[] }).heard)).toContain(sound)
  await page.context().close()
})

const centre = async (page: Page, selector: string) => {
  const { x, y, width, height } = (await page.locator(selector).boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

it('takes a double tap for one', async () => {
  const page = await visit.arcade(await visit.visitor({ ...PHONE, reducedMotion: 'reduce' }))
  const hand = await touches(page)
  const tapTwice = async (selector: string) => {
    // Taken once, because the target may be gone after the first tap and the second must hit the
    // same spot.
    const at = await centre(page, selector)
    for (const finger of [1, 1]) {
      await hand.down(finger, at)
      await hand.up(finger)
      // The page that the first tap opens is there before the second one.
      await page.evaluate(() => new Promise(requestAnimationFrame))
    }
  }
  await tapTwice('#grid a[href="#/play/snake"]')
  // The second tap lands on the page that the first one opened and must not start the game.
  expect(await page.locator('#startOverlay').isVisible()).toBe(true)
  await page.tap('#sPlay')
  await tapTwice('#pauseBtn')
  expect(await page.locator('#pauseOverlay').isVisible()).toBe(true)
})

it('hears who taps on at the place of the title card', async () => {
  const page = await visit.arcade(await visit.visitor(PHONE), '#/play/light-trails')
  await page.evaluate(() => {
    document.addEventListener('pointerdown', ({ target }) => {
      document.body.dataset.pressed = (target as Element).id
    })
  })
  const hand = await touches(page)
  const at = await centre(page, '#sPlay')
  for (const finger of [1, 1, 1]) {
    await hand.down(finger, at)
    await hand.up(finger)
  }
  // The latest tap overwrites the ones before, so this is the third in a row, which must reach the
  // game.
  expect(await page.evaluate(() => document.body.dataset.pressed)).toBe('canvas')
})

it('pauses and goes on at a tap beside the thumb that steers, which steers on', async () => {
  const page = await visit.arcade(await visit.visitor(PHONE), '#/play/snake')
  await page.tap('#sPlay')
  const hand = await touches(page)
  const put = async (finger: number, selector: string) => hand.down(finger, await centre(page, selector))
  await put(1, '[data-key=ArrowUp]')
  await put(2, '#pauseBtn')
  await hand.up(2)
  expect(await page.locator('#pauseOverlay').isVisible()).toBe(true)
  // Listening starts after the pause, so the first press of ArrowUp is not in the list. Calls are
  // still passed on to the runner.
  await page.evaluate(() => {
    const heard: string[] = []
    const { press } = Arcade._runner!
    Arcade._runner!.press = (code, down) => {
      heard.push(`${code} ${down ? 'down' : 'up'}`)
      press(code, down)
    }
    Object.assign(globalThis, { heard })
  })
  await put(2, '#resumeBtn')
  await hand.up(2)
  expect(await page.locator('#pauseOverlay').isHidden()).toBe(true)
  // The thumb never left the key, yet going on has to press it anew for the game.
  expect(await page.evaluate(() => (globalThis as unknown as { heard: string[] }).heard)).toEqual(['ArrowUp down'])
})

it('hears the thumb that stays on the pad when another tap begins the next round', async () => {
  const page = await visit.arcade(await visit.visitor(PHONE))
  await page.evaluate(() => {
    const heard: string[] = []
    const create = (env: Env) => ({
      key(code: string, down: boolean) {
        heard.push(`${code} ${down ? 'down' : 'up'}`)
        if (code === 'ArrowUp') env.gameOver()
      },
    })
    const texts = { title: 'Pad', icon: '🎯', color: '#333', description: '', controls: '' }
    Arcade.register({ id: 'pad', category: 'Arcade', touchPad: true, ...texts, create })
    Object.assign(globalThis, { heard })
    location.hash = '#/play/pad'
  })
  // Reading with splice(0) empties the list, so each call gives what came since the one before.
  const heard = () => page.evaluate(() => (globalThis as unknown as { heard: string[] }).heard.splice(0))
  await page.waitForSelector('#startOverlay:not([hidden])')
  const hand = await touches(page)
  const put = async (finger: number, selector: string) => hand.down(finger, await centre(page, selector))
  await put(1, '[data-key=ArrowLeft]')
  await put(2, '[data-key=Space]')
  // The key that starts the round is not passed on, while the one held since before it is.
  expect(await heard(), 'on the title card').toEqual(['ArrowLeft down'])
  await hand.up(2)
  await put(2, '[data-key=ArrowUp]')
  await hand.up(2)
  await heard()
  // At first the result is too fresh to be answered.
  while (await page.locator('#overlay').isVisible()) {
    await put(2, '[data-key=Space]')
    await hand.up(2)
  }
  // The held arrow is pressed anew for the new round; of the tap on Space the game hears the
  // release alone.
  expect(await heard(), 'on the result').toEqual(['ArrowLeft down', 'Space up'])

  await hand.up(1)
  await put(1, '#pauseBtn')
  // Finger 2 lands while finger 1 is still on the pause button, and that tap must count all the
  // same.
  await put(2, '[data-key=ArrowRight]')
  await hand.up(1)
  expect(await page.locator('#pauseOverlay').isVisible(), 'the other thumb came down before the tap was over').toBe(
    true,
  )
})
