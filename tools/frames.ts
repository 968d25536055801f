import type { Browser, Page } from 'playwright-core'

/** Frames that warm a game up, and frames that count. */
const WARM_UP = 180
const FRAMES = 420

/** The page's frames and timers in the hands of the bench: a game plays ten seconds in less than one. */
type Clock = {
  /** Runs the timers that are due, and gives the work of the next frame. */
  next(): () => void
}

/** Tells what a frame of each game costs its script, while random hands play. */
export async function reportFrames(browser: Browser, origin: string, ids: string[]) {
  console.log('Script time of a frame, ms        middle     95 %')
  const page = await browser.newPage()
  await page.goto(`${origin}/arcade/?test=1`)
  await page.waitForSelector('#grid a')
  await page.evaluate(takeClock)
  for (const id of ids) {
    const result = await frameTimes(page, id)
    if (!result) continue // a card that leads elsewhere
    const note = result.moved ? '' : '   the picture stood still'
    console.log(id.padEnd(30), result.middle.toFixed(2).padStart(9), result.most.toFixed(2).padStart(8), note)
  }
  await page.close()
}

/** In the page. */
function takeClock() {
  const frames = new Map<number, FrameRequestCallback>()
  const timers = new Map<number, { at: number; act: () => void }>()
  let time = 1000
  let count = 0
  const clock: Clock = {
    next() {
      time += 1000 / 60
      for (const [id, { at, act }] of [...timers].sort(([, a], [, b]) => a.at - b.at)) {
        if (at > time || !timers.delete(id)) continue
        act()
      }
      return () => {
        const due = [...frames.values()]
        frames.clear()
        for (const callback of due) callback(time)
      }
    },
  }
  Object.assign(window, {
    clock,
    requestAnimationFrame(callback: FrameRequestCallback) {
      frames.set(++count, callback)
      return count
    },
    cancelAnimationFrame: (id: number) => frames.delete(id),
    setTimeout(act: () => void, ms = 0) {
      timers.set(++count, { at: time + ms, act })
      return count
    },
    clearTimeout: (id: number) => timers.delete(id),
  })
}

function frameTimes(page: Page, id: string) {
  return page.evaluate(
    async ([id, warmUp, frames]) => {
      const def = Arcade.byId[id]
      if (!def || 'url' in def) return undefined
      const before = Arcade._runner
      const opened = new Promise(done => addEventListener('hashchange', done, { once: true }))
      location.hash = `#/play/${id}`
      await opened
      const runner = Arcade._runner
      if (!runner || runner === before) throw new Error(`${id} did not open`)

      const { clock } = window as unknown as { clock: Clock }
      const canvas = document.querySelector<HTMLCanvasElement>('#canvas')!
      const ctx = canvas.getContext('2d')!
      let state = 1
      const random = () => {
        state = (state * 48271) % 2147483647
        return state / 2147483647
      }
      const touch = (type: string, x: number, y: number) => {
        const box = canvas.getBoundingClientRect()
        const at = { clientX: box.left + x * box.width, clientY: box.top + y * box.height, pointerId: 1, bubbles: true }
        canvas.dispatchEvent(new PointerEvent(type, at))
      }
      const look = document.createElement('canvas')
      look.width = look.height = 64
      const small = look.getContext('2d', { willReadFrequently: true })!
      const picture = () => {
        small.drawImage(canvas, 0, 0, 64, 64)
        return small.getImageData(0, 0, 64, 64).data.join()
      }

      /** From the menu into play with the first presses, then drags all over the board, and a key now and then. */
      const keys = ['Enter', 'ArrowLeft', 'Space', 'ArrowUp', 'ArrowRight', 'Space', 'ArrowDown']
      let from = [0.5, 0.5]
      let way = [0, 0]
      const aim = () => {
        from = [0.1 + 0.8 * random(), 0.2 + 0.7 * random()]
        // About as far as from one field of a board to the next, or not at all.
        way = [0.08 * Math.round(2 * random() - 1), 0.1 * Math.round(2 * random() - 1)]
      }
      const drag = (type: string, part: number) => touch(type, from[0] + way[0] * part, from[1] + way[1] * part)
      const play = (n: number) => {
        const key = keys[Math.floor(n / 30) % keys.length]
        if (n % 30 === 10) runner.press(key, true)
        if (n % 30 === 22) runner.press(key, false)
        const held = n % 12
        if (held === 0 && n > 20) aim()
        if (held <= 6) drag(held === 0 ? 'pointerdown' : held < 6 ? 'pointermove' : 'pointerup', held / 6)
      }
      /** A board that waits for a move gets one. */
      const insist = () => {
        for (let i = 0; i < 300; i++) {
          aim()
          drag('pointerdown', 0)
          drag('pointermove', 1)
          drag('pointerup', 1)
        }
      }

      const pictures = new Set<string>()
      const times: number[] = []
      runner.begin()
      for (let n = 0; n < warmUp + frames; n++) {
        play(n)
        if (!document.getElementById('overlay')!.hidden) runner.restart()
        const frame = clock.next()
        const start = performance.now()
        frame()
        if (n >= warmUp) times.push(performance.now() - start)
        if (n % 60 === 59) {
          const now = picture()
          if (pictures.has(now)) insist()
          pictures.add(now)
        }
        // Drawing only piles up until someone wants to see it; a pile too high is worked off in the game's time.
        if (n % 4 === 0) ctx.getImageData(0, 0, 1, 1)
      }
      times.sort((a, b) => a - b)
      const share = (part: number) => times[Math.floor(times.length * part)]
      return { middle: share(0.5), most: share(0.95), moved: pictures.size > 2 }
    },
    [id, WARM_UP, FRAMES] as const,
  )
}
