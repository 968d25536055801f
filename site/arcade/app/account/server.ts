import { inTestArea, isLocalCopy } from '../../../lib/live-site'
import { post, type Reply } from '../../../lib/post'
import type { User } from '../../../lib/sign-in'
import { ORIGIN } from '../../../settings'
import { state } from './state'

const local = isLocalCopy()

export const testArea =
  new URLSearchParams(location.search).get('test') === '1' || Arcade.store.get('testServer', false) === true

/** The site account is on this page, and both accounts know the same players. */
export const isLinked = () => !!globalThis.TV && testArea === inTestArea()

const FOLDER = local ? `${ORIGIN}/arcade/` : ''
const AREA = testArea ? '&w=test' : ''

/** One action of the arcade server, with the player's name and token; a guest's are empty. */
export function call<Fields extends object = object>(action: string, body: object = {}): Promise<Reply<Fields>> {
  const { name = '', token = '' } = state.user ?? {}
  return post<Fields>(`${FOLDER}api.php?a=${action}${AREA}`, { name, token, ...body })
}

/** Leaderboards are the same for everyone: the request names no player. */
export function callTop<Fields extends object>(id: string): Promise<Reply<Fields>> {
  return post<Fields>(`${FOLDER}api.php?a=top${AREA}&g=${encodeURIComponent(id)}`)
}

export function callLogin(action: 'areg' | 'alogin', name: string, pw: string): Promise<Reply<User>> {
  return post<User>(`${FOLDER}../kzworld.php?a=${action}${AREA}`, { name, pw })
}

/** Coins lie with the site account; without its player there is nobody to pay. */
export async function earn(coins: number, why: string): Promise<number> {
  return globalThis.TV?.user ? globalThis.TV.earn(coins, why) : 0
}
