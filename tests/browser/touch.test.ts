import { expect, it } from 'vitest'
import type { SoundName } from '../../site/arcade/contract'
import { touches } from '../../tools/hands'
import { openBrowser, PHONE } from './visit'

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
  await page.clock.pauseAt(new Date('2026-01-01T12:01:00'))
  await page.evaluate(id => {
    location.hash = `#/play/${id}`
  }, id)
  const hand = await touches(page)
  const canvas = (await page.locator('#canvas').boundingBox())!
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
    Arcade.sfx = name => void heard.push(name)
  })
  for (const step of steps) await touch(step)
  expect(await page.evaluate(() => (globalThis as unknown as { heard: string[] }).heard)).toContain(sound)
  await page.context().close()
})

it('pauses and goes on at a tap beside the thumb that steers, which steers on', async () => {
  const page = await visit.arcade(await visit.visitor(PHONE), '#/play/snake')
  await page.tap('#sPlay')
  const hand = await touches(page)
  const put = async (finger: number, selector: string) => {
    const { x, y, width, height } = (await page.locator(selector).boundingBox())!
    await hand.down(finger, { x: x + width / 2, y: y + height / 2 })
  }
  await put(1, '[data-key=ArrowUp]')
  await put(2, '#pauseBtn')
  await hand.up(2)
  expect(await page.locator('#pauseOverlay').isVisible()).toBe(true)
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
  expect(await page.evaluate(() => (globalThis as unknown as { heard: string[] }).heard)).toEqual(['ArrowUp down'])
})
