import { DOMAIN } from '../settings'
import { clock } from './clock'

/**
 * What every server action resolves with. `ok` needs both the body's word and a 2xx status; status 0 means that no
 * answer came. The other fields are a server's word: read them as foreign data.
 */
export type Reply<Fields = object> = { ok: boolean; status: number; error?: string } & Partial<Fields>

/** Milliseconds after which a request that got no answer counts as unanswered. */
const TIME_LIMIT = 30_000
/** Characters up to which a request outlives its page; browsers allow 64 KB in all, and a character takes up to 3 bytes. */
const OUTLIVES_PAGE = 20_000

/** Posts a record as JSON text and never throws. No header of its own: one would cost cross-origin pages a preflight. */
export async function post<Fields extends object>(url: string, body: object = {}): Promise<Reply<Fields>> {
  const patience = new AbortController()
  const timer = setTimeout(() => patience.abort(), TIME_LIMIT)
  try {
    const text = JSON.stringify(body)
    const response = await fetch(url, {
      method: 'POST',
      body: text,
      cache: 'no-store',
      credentials: 'same-origin',
      keepalive: text.length <= OUTLIVES_PAGE,
      signal: patience.signal,
    })
    clock.hear(response.headers.get('Date'))
    return readReply<Fields>(response.status, await response.text())
  } catch {
    return { ok: false, status: 0, error: `Could not reach ${DOMAIN}.` } as Reply<Fields>
  } finally {
    clearTimeout(timer)
  }
}

/** A body that is no JSON record counts as an empty one. */
export function readReply<Fields extends object>(status: number, text: string): Reply<Fields> {
  let body: { ok?: unknown } = {}
  try {
    const read: unknown = JSON.parse(text)
    if (typeof read === 'object' && read !== null && !Array.isArray(read)) body = read
  } catch {}
  return { ...body, ok: body.ok === true && status >= 200 && status < 300, status } as Reply<Fields>
}
