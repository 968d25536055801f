import { isRecord } from '../../kit/basics/saved'

/** A board that is being played makes sense only as a whole. */
export const isWhole = (key: string) => /(^|\.)game\d*$/.test(key)

/**
 * Puts a change, from `before` to `mine`, on top of what someone else has made of the same value. Of a number that both
 * have moved the same way, the further one stays.
 */
export function joinChange(before: unknown, mine: unknown, theirs: unknown): unknown {
  const same = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)
  if (same(before, mine) || same(mine, theirs)) return theirs
  if (same(before, theirs)) return mine
  if (Array.isArray(mine) && Array.isArray(theirs)) {
    const old = Array.isArray(before) ? before : []
    return Array.from({ length: Math.max(mine.length, theirs.length) }, (_, i) =>
      joinChange(old[i], mine[i], theirs[i]),
    )
  }
  if (isRecord(mine) && isRecord(theirs)) {
    const old = isRecord(before) ? before : {}
    const keys = [...new Set([...Object.keys(theirs), ...Object.keys(mine)])]
    return Object.fromEntries(keys.map(key => [key, joinChange(old[key], mine[key], theirs[key])]))
  }
  if (typeof mine === 'number' && typeof theirs === 'number') {
    const from = typeof before === 'number' ? before : 0
    if (mine > from && theirs > from) return Math.max(mine, theirs)
    if (mine < from && theirs < from) return Math.min(mine, theirs)
    if (!mine) return theirs
  }
  return mine === undefined ? theirs : mine
}
