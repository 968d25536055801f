/** Readers for stored values: they may come from an older version, another device or a hand. */

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/** A whole number within the bounds, else the fallback. */
export function whole(value: unknown, fallback: number, min = 0, max = Number.MAX_SAFE_INTEGER): number {
  return Number.isInteger(value) && (value as number) >= min && (value as number) <= max ? (value as number) : fallback
}

/** A finite number within the bounds, else the fallback. */
export function finite(value: unknown, fallback: number, min = -Infinity, max = Infinity): number {
  return typeof value === 'number' && Number.isFinite(value) && value >= min && value <= max ? value : fallback
}

/** A list of exactly `length` entries, each read by `entry`; what is missing is read as undefined. */
export function list<T>(value: unknown, length: number, entry: (value: unknown, index: number) => T): T[] {
  const stored = Array.isArray(value) ? value : []
  return Array.from({ length }, (_, i) => entry(stored[i], i))
}

/**
 * The defaults with the stored record laid over them, field by field. A field whose stored value is of another kind
 * than its default keeps the default.
 */
export function record<T extends object>(value: unknown, defaults: T): T {
  if (!isRecord(value)) return { ...defaults }
  const sameKind = (a: unknown, b: unknown) =>
    typeof a === typeof b && Array.isArray(a) === Array.isArray(b) && (a === null) === (b === null)
  const kept = Object.entries(value).filter(([name, stored]) => {
    const expected = (defaults as Record<string, unknown>)[name]
    return !Object.hasOwn(defaults, name) || (sameKind(stored, expected) && !Number.isNaN(stored))
  })
  return { ...defaults, ...Object.fromEntries(kept) }
}
