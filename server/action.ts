import type { Account } from './login'
import type { Store } from './store'

/** What an action knows of the request it answers. */
export type Call = {
  db: Store
  /** The account that the request's name and token belong to. */
  me: Account | undefined
  /** Foreign data: read it through the readers below. */
  body: Record<string, unknown>
  /** Milliseconds since the epoch. */
  now: number
  /** Lets the asking browser through a lock. */
  pass: string
  /** Counts a try; true when there were more than `limit` of this kind within five minutes. */
  tooMany(kind: string, limit: number): boolean
  /** Starts the count of this kind anew. */
  forget(kind: string): void
}
export type Answer = { status: number; body: Record<string, unknown> }
export type Action<Caller = Call> = (call: Caller) => Answer

/** A server's actions by who may ask for them. Whoever may not is refused before the action runs. */
export type Actions = {
  anyone?: Record<string, Action>
  players?: Record<string, Action<PlayerCall>>
  owner?: Record<string, Action<PlayerCall>>
}
export type PlayerCall = Call & { me: Account }

export const ok = (fields: object = {}): Answer => ({ status: 200, body: { ok: true, ...fields } })
export const refuse = (status: number, error: string, fields: object = {}): Answer => ({
  status,
  body: { ok: false, error, ...fields },
})

export const record = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Record<string, unknown>) : {}
export const list = (value: unknown, most: number): unknown[] => (Array.isArray(value) ? value.slice(0, most) : [])
export const text = (value: unknown, most: number): string =>
  typeof value === 'string' ? value.trim().slice(0, most) : ''
/** A whole number within the limits; anything that is no number counts as 0. */
export const whole = (value: unknown, least: number, most: number): number =>
  Math.max(least, Math.min(most, Math.floor(Number.isFinite(value) ? (value as number) : 0)))

const KEY = /^[a-z0-9][a-z0-9-]{0,39}$/
/** The id of a game, or an empty text. */
export const gameId = (value: unknown): string => (typeof value === 'string' && KEY.test(value) ? value : '')
export const gameIds = (value: unknown, most: number): string[] => [
  ...new Set(list(value, most).map(gameId).filter(Boolean)),
]
