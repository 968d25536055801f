import type { Page } from 'playwright-core'

/** On the page, in its own pixels. */
export type Place = { x: number; y: number }

/** What presses the page: a mouse, which has one finger, or fingers on a touch screen. */
export type Hand = {
  down(finger: number, at: Place): Promise<void>
  move(finger: number, to: Place): Promise<void>
  up(finger: number): Promise<void>
}

export function mouse(page: Page): Hand {
  return {
    async down(finger, { x, y }) {
      if (finger > 1) throw new Error('A mouse has no second finger: add "phone".')
      await page.mouse.move(x, y)
      await page.mouse.down()
    },
    move: (_, { x, y }) => page.mouse.move(x, y),
    up: () => page.mouse.up(),
  }
}

/** True touches; each finger comes and goes by itself. */
export async function touches(page: Page): Promise<Hand> {
  const session = await page.context().newCDPSession(page)
  const lying = new Map<number, Place>()
  const send = async (type: 'touchStart' | 'touchMove' | 'touchEnd', finger: number, at: Place) => {
    await session.send('Input.dispatchTouchEvent', { type, touchPoints: [{ id: finger, ...at }] })
  }
  return {
    down(finger, at) {
      lying.set(finger, at)
      return send('touchStart', finger, at)
    },
    move(finger, to) {
      if (!lying.has(finger)) throw new Error(`Finger ${finger} does not lie on the screen.`)
      lying.set(finger, to)
      return send('touchMove', finger, to)
    },
    async up(finger) {
      const at = lying.get(finger)
      lying.delete(finger)
      // The protocol wants to know which finger is lifted, and where.
      if (at) await send('touchEnd', finger, at)
    },
  }
}
