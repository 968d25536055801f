import type { User } from '../../../lib/sign-in'
import { applyPerks } from './perks'
import { syncProfile } from './profile'
import { readConfig, readNews, readSurvey } from './read'
import { call, callLogin, isLinked } from './server'
import { state } from './state'
import { storeUser } from './stored-user'

type Hello = { config: unknown; news: unknown; survey: unknown; me: { admin?: unknown; locked?: unknown } }

/** Tokens that the server no longer knows. Neither account may hand one to the other, or they would do so for ever. */
const deadTokens = new Set<string>()

const sameName = (a: string, b: string) => a.toLowerCase() === b.toLowerCase()

function become(user: User | null) {
  state.user = user
  state.profile = null
  state.admin = false
  state.ownerLocked = false
  storeUser(user)
}

/** Asks for the arcade's settings and the player's rights. */
export async function hello() {
  const asked = state.user
  const reply = await call<Hello>('hello')
  // Rights are those of the player who asked; by now someone else may be signed in.
  const stillAsked = state.user === asked
  if (reply.ok) {
    state.config = readConfig(reply.config, state.config)
    state.news = readNews(reply.news, state.news)
    state.survey = readSurvey(reply.survey, state.survey)
    if (stillAsked) takeRights(reply.me)
  }
  applyPerks()
  state.emit()
  if (reply.ok && stillAsked && state.user) syncProfile()
}

function takeRights(me: Hello['me'] | undefined) {
  if (state.user && !me) {
    deadTokens.add(state.user.token)
    become(null)
    // The site account hears of it with the next look at the cloud copy, and tells the player.
    globalThis.Acc?.sync?.pull()
  }
  state.admin = me?.admin === true
  state.ownerLocked = me?.locked === true
}

const LOGIN_ERRORS: Record<number, string> = {
  0: "Can't reach the website right now.",
  400: 'Names need 3+ letters and passwords 6+ characters.',
  403: 'Wrong password.',
  409: 'That name is taken. Pick another name.',
  429: 'Too many tries. Wait a few minutes.',
}

export async function signIn(name: string, pw: string, create: boolean): Promise<{ ok: true } | { error: string }> {
  const { ok, status, error, ...user } = await callLogin(create ? 'areg' : 'alogin', name, pw)
  if (ok && user.token) {
    become({ name: user.name || name, token: user.token })
    tellSite(state.user)
    await hello()
    return { ok: true }
  }
  if (status === 404 && !create) {
    return { error: 'No account with that name. Press "Create account" to make one.' }
  }
  return { error: LOGIN_ERRORS[status] ?? `Could not sign in (${error || status}).` }
}

export function signOut(fromSite?: boolean) {
  become(null)
  applyPerks()
  state.emit()
  if (fromSite !== true) tellSite(null)
}

function tellSite(user: User | null) {
  const site = globalThis.TV
  if (!site || !isLinked()) return
  const known = site.user
  if (user && known ? sameName(user.name, known.name) : !user && !known) return
  site.setUser(user && { name: user.name, token: user.token })
}

/** From now on a sign-in or sign-out of the site account is one of the arcade too. */
export function linkSite() {
  if (!isLinked()) return
  /** The site account's user at its last report. */
  let last = ''
  globalThis.TV?.onChange(({ user }) => {
    const before = last
    // Noted first: `setUser` below reports again before it returns.
    last = user?.name ?? ''
    const mine = state.user
    if (user) {
      if ((mine && sameName(user.name, mine.name)) || deadTokens.has(user.token)) return
      become({ name: user.name, token: user.token })
      hello()
    } else if (mine) {
      if (!before) tellSite(mine)
      else if (sameName(before, mine.name)) signOut(true)
    }
  })
}
