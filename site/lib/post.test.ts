import { afterEach, expect, test, vi } from 'vitest'
import { post, readReply } from './post'

afterEach(() => vi.unstubAllGlobals())

test.each([
  [200, '{"ok":true,"t":5}', { ok: true, status: 200, t: 5 }],
  [500, '{"ok":true}', { ok: false, status: 500 }],
  [200, '{"ok":1,"status":7}', { ok: false, status: 200 }],
  [200, '<html>', { ok: false, status: 200 }],
  [200, '[true]', { ok: false, status: 200 }],
])('a reply needs the word of its body and a good status: %i %s', (status, text, reply) => {
  expect(readReply(status, text)).toEqual(reply)
})

test('a request that is never answered ends', async () => {
  vi.useFakeTimers()
  vi.stubGlobal(
    'fetch',
    (_url: string, { signal }: RequestInit) =>
      new Promise((_, reject) => signal!.addEventListener('abort', () => reject(signal!.reason))),
  )
  const reply = post('/acct.php')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await reply).toMatchObject({ ok: false, status: 0, error: expect.stringContaining('Could not reach') })
  vi.useRealTimers()
})
