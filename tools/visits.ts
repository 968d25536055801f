import type { Browser } from 'playwright-core'

/** Megabits a second: a phone on an ordinary day, and on a bad one. */
const LINES = [4, 1.6]
/** Milliseconds from a request to its answer. */
const TRIP = 50

/** Tells how long the arcade takes to show all its games on a phone's line: at first, and once the browser knows it. */
export async function reportVisits(browser: Browser, origin: string) {
  console.log('\nTo the full grid, ms         first visit   second visit')
  for (const line of LINES) {
    const visitor = await browser.newContext()
    const times: number[] = []
    for (let visit = 0; visit < 2; visit++) {
      const page = await visitor.newPage()
      const devtools = await visitor.newCDPSession(page)
      const bytes = (line * 1e6) / 8
      await devtools.send('Network.emulateNetworkConditions', {
        offline: false,
        latency: TRIP,
        downloadThroughput: bytes,
        uploadThroughput: bytes,
      })
      await page.goto(`${origin}/arcade/?test=1`, { waitUntil: 'commit' })
      const shown = await page.waitForFunction(() => {
        const cards = document.querySelectorAll('#grid a').length
        return cards > 0 && cards === globalThis.ARCADE_MANIFEST?.length && performance.now()
      })
      times.push(Number(await shown.jsonValue()))
      await page.close()
    }
    const [first, second] = times.map(time => String(Math.round(time)).padStart(14))
    console.log(`${line} Mbit/s`.padEnd(26) + first + second)
    await visitor.close()
  }
}
