/**
 * What becomes of a value that two devices have changed. Most values make sense only as a whole: a board in play, a
 * setting, a deal. There the later change stays. Records are joined, entry by entry; the patterns tell which keys are
 * records, and which entries are joined otherwise than by the highest number.
 */
import { isRecord } from '../../kit/basics/saved'

const RECORDS = [
  /^best\.|^shop\.owned$/,
  /^save\..*\.\w*best\w*$/i,
  /^save\..*\.(unlocked|reached|furthest|cleared|medals|match|maxLevel|cpu|stars|prog|progress|grades|scores|dex)$/,
  /^save\..*\.(stats|kstats|bjstats|rec|records?|solved|wins|games)$/,
  /^save\.(paper-toss\.level|court-tennis\.diff)$/,
]

// These see the key and the names in the record: "save.crate-pusher.progress.4.moves".

/** Times and tries: the lowest above 0 stays. */
const LOWEST = [
  /\.(time|moves|bestTimes?\d*|bestMs|bestShots|bestTotal|holeBest|prog\.best)(\.|$)/,
  /^save\.(slalom-ski\.bests|(jigsaw|tile-pairs|word-search)\.best)(\.|$)/,
]
/** What happened here is added to what happened there. */
const COUNTS = [
  /stats\..*\b(p|w|l|d|played|won|hands|wins|bj|sessions)$/,
  /\.rec\.(games|yachts|solved|lost)$|\.record\.wins$|\.dex\..*\.n$/,
  /^save\.((jigsaw|word-search)\.solved|tile-pairs\.wins|block-burst\.cleared|pinball\.games)$/,
]
/** A row of wins begins anew with a loss: the later one stays. */
const LATER = [/stats\.streak$/]
/** Lists without places: each has what both have. */
const SETS = [/^shop\.owned$/, /^save\.(freecell\.stats\.solved|yacht-dice\.rec\.best)$/]
/** Letters from the best to the worst. */
const GRADES = 'SABCD'

const fits = (patterns: RegExp[], path: string) => patterns.some(pattern => pattern.test(path))

export const isJoined = (key: string) => fits(RECORDS, key)

export const [GOLF_TOTAL, GOLF_HOLES] = ['save.mini-golf.bestTotal', 'save.mini-golf.bestHoles']

/**
 * Takes out what was a record once. Mini Golf had fewer holes: a total from then would beat every one that counts. The
 * game notes the holes of today's course beside its total.
 */
export function dropOutdated<Value extends { text: string }>(progress: Map<string, Value>): Map<string, Value> {
  if (progress.get(GOLF_HOLES)?.text !== '14') progress.delete(GOLF_TOTAL)
  return progress
}

/** The entries of `list` that `other` doesn't have, or not as often. */
function missingIn(other: unknown[], list: unknown[]): unknown[] {
  const left = [...other]
  return list.filter(entry => {
    const at = left.indexOf(entry)
    if (at >= 0) left.splice(at, 1)
    return at < 0
  })
}

type Way = {
  /** `mine` holds only what has changed: counts are added. */
  adds: boolean
  /** `mine` was changed later. */
  isLater: boolean
}

/** One of two records, with whatever is better in the other. What both have keeps the order that `theirs` has it in. */
export function join(path: string, theirs: unknown, mine: unknown, way: Way): unknown {
  // Null and a missing entry mean the same: told apart, two devices would overwrite each other without end.
  if (mine == null) return theirs
  if (theirs == null) return mine
  if (Array.isArray(theirs) && Array.isArray(mine)) {
    if (fits(SETS, path)) return [...theirs, ...missingIn(theirs, mine)]
    const length = Math.max(theirs.length, mine.length)
    return Array.from({ length }, (_, i) => join(path, theirs[i], mine[i], way))
  }
  if (isRecord(theirs) && isRecord(mine)) {
    const names = Object.keys({ ...theirs, ...mine })
    return Object.fromEntries(names.map(name => [name, join(`${path}.${name}`, theirs[name], mine[name], way)]))
  }
  if (typeof theirs === 'number' && typeof mine === 'number' && !fits(LATER, path)) {
    if (way.adds && fits(COUNTS, path)) return theirs + mine
    return fits(LOWEST, path) ? Math.min(theirs || mine, mine || theirs) : Math.max(theirs, mine)
  }
  const [a, b] = [theirs, mine].map(grade => (typeof grade === 'string' ? GRADES.indexOf(grade) : -1))
  const isBetter = a >= 0 && b >= 0 ? b < a : way.isLater
  return isBetter ? mine : theirs
}

/** The entries of a record that a change has touched, and by how much its counts have risen. */
export function changeOf(path: string, before: unknown, after: unknown): unknown {
  if (Array.isArray(before) && Array.isArray(after)) {
    if (fits(SETS, path)) return missingIn(before, after)
    return after.map((entry, i) => changeOf(path, before[i], entry))
  }
  if (isRecord(before) && isRecord(after)) {
    const entries = Object.entries(after)
    return Object.fromEntries(entries.map(([name, entry]) => [name, changeOf(`${path}.${name}`, before[name], entry)]))
  }
  if (before === after) return undefined
  return typeof before === 'number' && typeof after === 'number' && fits(COUNTS, path) ? after - before : after
}
