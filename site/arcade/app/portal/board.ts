import type { TopEntry } from '../account/api'
import { el } from './dom'
import { account } from './shelf'

/** For each leaderboard box, its latest request: the answer of an earlier one is dropped. */
const requests = new WeakMap<HTMLElement, object>()

/** Claims the box; the answer tells whether the claim still holds. Clearing or leaving the page is a claim too. */
export function claimBoard(box: HTMLElement): () => boolean {
  const request = {}
  requests.set(box, request)
  return () => requests.get(box) === request
}

export function drawBoard(box: HTMLElement, rows: TopEntry[] | null | undefined, note?: string | Node) {
  const parts: Node[] = []
  if (note) parts.push(el('p', 'note', note))
  if (rows?.length) {
    const me = account()?.user?.name.toLowerCase()
    const row = ({ n, s }: TopEntry) =>
      el('li', String(n).toLowerCase() === me ? 'me' : '', el('span', '', String(n)), el('b', '', String(s)))
    parts.push(el('h3', '', '🏆 Top players'), el('ol', '', ...rows.map(row)))
  } else if (rows) parts.push(el('p', '', 'No scores yet. Be the first!'))
  box.replaceChildren(...parts)
}

/** Asks for a game's leaderboard and draws it, unless the box has been claimed for something else by then. */
export async function loadBoard(box: HTMLElement, id: string, note?: string | Node) {
  const current = claimBoard(box)
  const acc = account()
  if (!acc) return
  drawBoard(box, null, note)
  const rows = await acc.top(id)
  if (current()) drawBoard(box, rows, note)
}

export function signInNote(): Node {
  const button = el('button', 'link', 'Sign in')
  button.addEventListener('click', () => account()?.openSignIn())
  return el('span', '', button, ' to get on the leaderboard.')
}
