import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { makeLine } from './line'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const kept = async () => new Response('kept')
const nothing = async () => undefined
const never = new Promise<never>(() => {})
const halfway = () => new Response(new ReadableStream({ start: body => body.enqueue(new Uint8Array(9)) }))
const after = (ms: number, response: Response) => new Promise<Response>(done => setTimeout(done, ms, response))

/** What the page gets, and after how many milliseconds. */
async function outcome(chosen: Promise<Response>) {
  const start = Date.now()
  let text: string | undefined
  chosen.then(async response => {
    text = await response.text()
  })
  while (text === undefined && Date.now() - start < 60_000) await vi.advanceTimersByTimeAsync(100)
  return [text, Date.now() - start]
}

test.each([
  ['an answer in time', () => after(2000, new Response('new')), kept, 'new', 2000],
  ['no answer', () => never, kept, 'kept', 3000],
  ['half an answer', async () => halfway(), kept, 'kept', 3000],
  ['a broken server', async () => new Response('sorry', { status: 502 }), kept, 'kept', 100],
  ['no line', () => Promise.reject(new TypeError()), kept, 'kept', 100],
  ['a page that is gone', async () => new Response('gone', { status: 404 }), kept, 'gone', 100],
  ['a slow answer, and nothing kept', () => after(9000, new Response('new')), nothing, 'new', 9000],
  ['a broken server, and nothing kept', async () => new Response('sorry', { status: 500 }), nothing, 'sorry', 100],
])('%s', async (_case, ask, findKept, text, ms) => {
  const [got, waited] = await outcome(makeLine()({ isPage: true, ask, findKept }))
  expect(got).toBe(text)
  expect(Math.abs(Number(waited) - ms)).toBeLessThanOrEqual(100)
})

test('waits once for a whole page, and tries the line again with the next one', async () => {
  const choose = makeLine()
  const dead = vi.fn(() => never)
  const slow = () => after(1000, new Response('new'))
  expect(await outcome(choose({ isPage: true, ask: dead, findKept: kept }))).toEqual(['kept', 3000])
  expect(await outcome(choose({ isPage: false, ask: dead, findKept: kept }))).toEqual(['kept', 100])
  expect(dead).toHaveBeenCalledTimes(1)
  expect(await outcome(choose({ isPage: false, ask: slow, findKept: nothing }))).toEqual(['new', 1000])
  expect(await outcome(choose({ isPage: false, ask: slow, findKept: kept }))).toEqual(['new', 1000])
})
