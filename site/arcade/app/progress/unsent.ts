import { type Kept, readJson } from '../../../lib/kept'
import { changeOf, isJoined, join } from './join'
import { PREFIX, type Value } from './pack'

/** `isChange`: the text holds only what is to be added to a record. */
export type Change = Value & { isChange: boolean }

/**
 * What each player has changed on this device that the server may not have yet, one entry a key: "<time> <text>", or
 * "+<time> <text>" with the change of a record. It outlives the page, and someone else's progress that comes to lie here.
 */
export function makeUnsent(kept: Kept) {
  const startOf = (name: string) => `${PREFIX}_new/${name}/`

  function read(entry: string): Change {
    const [, sign, t, text = 'null'] = kept.read(entry)?.match(/^(\+?)(\S+) (.*)$/s) ?? []
    return { text, t: Number(t) || 0, isChange: !!sign }
  }

  function of(name: string): Map<string, Change> {
    const start = startOf(name)
    const entries = kept.keys().filter(entry => entry.startsWith(start))
    return new Map(entries.map(entry => [entry.slice(start.length), read(entry)]))
  }

  return {
    of,

    /** The entry that notes a change, and its text by now. */
    noteOf(name: string, key: string, t: number, before: string | null, text: string): [entry: string, text: string] {
      const entry = startOf(name) + key
      if (!isJoined(key)) return [entry, `${t} ${text}`]
      const old = read(entry)
      const change = changeOf(key, readJson(before), readJson(text))
      const all = join(key, readJson(old.text), change, { adds: true, isLater: true })
      return [entry, `${old.t && !old.isChange ? '' : '+'}${t} ${JSON.stringify(all ?? null)}`]
    },

    /** Forgets what need not be remembered any more, all unless told otherwise, and gives its keys. */
    settle(name: string, isSettled: (key: string, change: Change) => boolean = () => true): string[] {
      const keys = [...of(name)].filter(([key, change]) => isSettled(key, change)).map(([key]) => key)
      for (const key of keys) kept.remove(startOf(name) + key)
      return keys
    },
  }
}
