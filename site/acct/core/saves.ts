import { type Kept, readJson } from '../../lib/kept'
import type { Reply } from '../../lib/post'
import type { User } from '../../lib/sign-in'
import type { Backup, LoadedCopy, Refusal, SentSave, ServerCopy, TvApi } from '../api'

const NEWER = 'Newer progress from another device was kept.'
/** Sends without an answer that are remembered. */
const MOST_UNANSWERED = 12

/** A save that the server doesn't have yet. There is at most one for a player and a game: the newest. */
type Waiting = {
  /** The save as text. */
  s: string
  /** Tells one save from the next. */
  n: number
  /** The server time of the copy that it was built on; 0 when there was none. */
  b: number
  /** Another device may have saved since: it is compared with the server's copy before it goes up. */
  off: boolean
}

type Outcome =
  | { end: 'sent' | 'refused'; copy: LoadedCopy }
  /** The server will never take it. */
  | { end: 'dropped' }
  /** Still waiting, or replaced by a newer save, or sent by another tab. */
  | { end: 'open' }

export type SavesParts = {
  game: string
  test: boolean
  kept: Kept
  now(): number
  /** False only when the browser knows that there is no connection. */
  online(): boolean
  user(): User | null
  ask<Fields extends object>(user: User, action: string, body: object): Promise<Reply<Fields>>
  /** Runs the job while no other tab runs one under this key. */
  alone<T>(key: string, job: () => Promise<T>): Promise<T>
  onRefused(refusal: Refusal): void
  onSent(save: SentSave): void
}

export type Saves = Pick<
  TvApi,
  'cloudSave' | 'cloudLoad' | 'savesWaiting' | 'cloudBackups' | 'cloudRestore' | 'cloudReset'
> & {
  /** Sends what waits, if anything does. */
  flush(): void
}

/**
 * The cloud saves of one page. A save is kept on the device first and leaves it only when the server has accepted or
 * refused it. Everything acts on the player it was asked for, whoever is signed in by the time of the answer.
 */
export function makeSaves({ game, test, kept, now, online, user, ask, alone, onRefused, onSent }: SavesParts): Saves {
  /** Waiting saves that the full storage didn't take. */
  const unstored = new Map<string, Waiting>()
  /** The stamp of the newest save made by this page; any other waiting save was left by a closed page or another tab. */
  let latest = 0
  let running: Promise<unknown> = Promise.resolve()

  const slotOf = (name: string) => `${test ? '_test' : ''}_${game}_${name.toLowerCase()}`
  const isHere = ({ name }: User) => user()?.name.toLowerCase() === name.toLowerCase()

  // What is stored for a player

  function waitingIn(slot: string): Waiting | null {
    const save = (unstored.get(slot) ?? readJson(kept.read(`tv_pend${slot}`))) as Waiting | null
    return typeof save?.s === 'string' ? save : null
  }

  function keep(slot: string, save: Waiting) {
    if (kept.write(`tv_pend${slot}`, JSON.stringify(save))) unstored.delete(slot)
    else unstored.set(slot, save)
  }

  function drop(slot: string) {
    unstored.delete(slot)
    kept.remove(`tv_pend${slot}`)
  }

  const baseOf = (slot: string) => Number(kept.read(`tv_sbase${slot}`)) || 0
  function setBase(slot: string, t: number | undefined) {
    if (t) kept.write(`tv_sbase${slot}`, String(t))
  }

  /** Fingerprints of saves that went out and got no answer, one for each time: the server may have them, or get them yet. */
  function unansweredIn(slot: string): string[] {
    const prints = readJson(kept.read(`tv_sent${slot}`))
    return Array.isArray(prints) ? prints : []
  }
  const isOurs = (slot: string, save: unknown) => typeof save === 'string' && unansweredIn(slot).includes(print(save))
  function setUnanswered(slot: string, prints: string[]) {
    kept.write(`tv_sent${slot}`, JSON.stringify(prints.slice(-MOST_UNANSWERED)))
  }

  // Sending

  /** One job at a time, in the order asked for. */
  function queue<T>(job: () => Promise<T>): Promise<T> {
    const done = running.then(job)
    running = done.catch(() => {})
    return done
  }

  const load = (asker: User) => ask<ServerCopy>(asker, 'gload', { game })

  async function send(asker: User, save: Waiting): Promise<Outcome> {
    const slot = slotOf(asker.name)
    /** As it is stored by now: another tab may have noted a later server time in it. */
    const stored = () => {
      const waiting = waitingIn(slot)
      return waiting?.n === save.n ? waiting : null
    }

    function stay(): Outcome {
      const waiting = stored()
      if (waiting) keep(slot, { ...waiting, off: true })
      return { end: 'open' }
    }

    function accept(t = 0): Outcome {
      // The answers of two tabs may come in the other order.
      setBase(slot, Math.max(t, baseOf(slot)))
      const next = waitingIn(slot)
      if (next?.n === save.n) drop(slot)
      // A save made in the meantime was built on this one.
      else if (next) keep(slot, { ...next, b: Math.max(next.b, t) })
      onSent({ name: asker.name.toLowerCase(), save: save.s, t })
      return { end: 'sent', copy: { save: save.s, t } }
    }

    function refuse(why: string, copy: Partial<ServerCopy>, gift: boolean): Outcome {
      // The player is told, so the player has to be here: until then the save stays.
      if (!isHere(asker)) return stay()
      const { save: theirs = null, t = 0 } = copy
      // Whatever waits by now was built on the refused save.
      const mine = waitingIn(slot)?.s ?? save.s
      drop(slot)
      setBase(slot, t)
      const outdated = !gift && t > save.b
      onRefused({ why, save: theirs, t, gift, name: asker.name.toLowerCase(), mine, outdated })
      return { end: 'refused', copy: { save: theirs, t } }
    }

    if (!online()) return stay()
    if (save.off) {
      const copy = await load(asker)
      const waiting = stored()
      if (!waiting) return { end: 'open' }
      if (!copy.ok) return stay()
      if (copy.save === save.s) return accept(copy.t)
      const isNewer = copy.save != null && (copy.t ?? 0) > (waiting.b || 0)
      if (isNewer && !isOurs(slot, copy.save)) return refuse(NEWER, copy, false)
    }
    const sent = print(save.s)
    // Noted before it goes: the page may be closed before the answer comes.
    setUnanswered(slot, [...unansweredIn(slot), sent])
    const reply = await ask<ServerCopy & { refused: boolean; gift: boolean }>(asker, 'gsave', { game, save: save.s })
    // An error may come from a server that has stored the save.
    if (reply.status && reply.status < 500) {
      const others = unansweredIn(slot)
      const at = others.indexOf(sent)
      setUnanswered(
        slot,
        others.filter((_, i) => i !== at),
      )
    }
    if (reply.ok) return accept(reply.t)
    if (reply.status === 409 && reply.refused) return refuse(reply.error ?? '', reply, reply.gift === true)
    if (!isFinal(reply.status)) return stay()
    if (waitingIn(slot)?.n === save.n) drop(slot)
    return { end: 'dropped' }
  }

  /** Sends what waits for the player, after a look at the server's copy; tabs take turns, so that one of them does it. */
  const sendWaiting = (asker: User): Promise<Outcome> =>
    alone(`tv_pend${slotOf(asker.name)}`, async () => {
      const save = waitingIn(slotOf(asker.name))
      return save ? send(asker, { ...save, off: true }) : { end: 'open' }
    })

  function make(slot: string, data: unknown): Waiting {
    const before = waitingIn(slot)
    const isDoubtful = !!before && (before.off || before.n !== latest)
    const save = {
      s: typeof data === 'string' ? data : JSON.stringify(data),
      n: now() + Math.random(),
      b: isDoubtful ? before.b : baseOf(slot),
      off: isDoubtful || !online(),
    }
    latest = save.n
    keep(slot, save)
    return save
  }

  return {
    async cloudSave(data) {
      const asker = user()
      if (!asker) return false
      const slot = slotOf(asker.name)
      const { n } = make(slot, data)
      if (!online()) return true
      return queue(async () => {
        const save = waitingIn(slot)
        if (save?.n !== n) return true
        const { end } = await (save.off ? sendWaiting(asker) : send(asker, save))
        return end !== 'refused' && end !== 'dropped'
      })
    },

    async cloudLoad() {
      const asker = user()
      if (!asker) return null
      const slot = slotOf(asker.name)
      return queue(async () => {
        const outcome = waitingIn(slot) && (await sendWaiting(asker))
        if (!isHere(asker)) return null
        const left = waitingIn(slot)
        if (left) return { save: left.s, t: left.b || 0, waiting: true }
        if (outcome && 'copy' in outcome) return outcome.copy

        let base: number
        let reply: Reply<ServerCopy>
        do {
          base = baseOf(slot)
          reply = await load(asker)
          // An answer that nobody takes over must not count as known here.
          if (!reply.ok || !isHere(asker)) return null
          // Another tab may have saved while this answer was on its way.
        } while (base !== baseOf(slot))
        const { save = null, t = 0 } = reply
        setBase(slot, t)
        return { save, t }
      })
    },

    savesWaiting() {
      const asker = user()
      return !!asker && !!waitingIn(slotOf(asker.name))
    },

    async cloudBackups() {
      const asker = user()
      const reply = asker && (await ask<{ backups: Backup[] }>(asker, 'gbackups', { game }))
      return (reply?.ok && reply.backups) || []
    },

    async cloudRestore(id) {
      const asker = user()
      const reply = asker && (await ask<ServerCopy>(asker, 'grestore', { game, id }))
      return reply?.ok ? { save: reply.save ?? null, t: reply.t ?? 0 } : null
    },

    async cloudReset() {
      const asker = user()
      if (!asker) return false
      drop(slotOf(asker.name))
      return (await ask(asker, 'greset', { game })).ok
    },

    flush() {
      const asker = user()
      if (asker && waitingIn(slotOf(asker.name))) queue(() => sendWaiting(asker))
    },
  }
}

/** A failed answer that the same save will get again. A new sign-in, patience or a mended server may change the others. */
const isFinal = (status: number) => status >= 400 && status < 500 && ![401, 403, 408, 429].includes(status)

/** A short text that tells saves apart. */
function print(text: string): string {
  let a = 0x811c9dc5
  let b = 0x1b873593
  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i)
    a = Math.imul(a ^ code, 0x01000193)
    b = Math.imul(b ^ code, 0x85ebca6b)
    b ^= b >>> 13
  }
  return `${text.length}.${(a >>> 0).toString(36)}${(b >>> 0).toString(36)}`
}
