import { esc, raw } from '../../../lib/html'
import type { AccApi, ScoreReply, TopEntry } from './api'
import { closeDialog, guardKeys, openDialog } from './dialog'
import { luckyGame, nameGame, showNameGame } from './names'
import { openOwner } from './owner/panel'
import { openPanel } from './panel'
import { applyPerks } from './perks'
import { pushFavs } from './profile'
import { readList } from './read'
import { call, callTop, earn } from './server'
import { hello, linkSite, signIn, signOut } from './session'
import { openSignIn } from './sign-in'
import { state } from './state'
import { loadUser } from './stored-user'
import { openSurvey } from './survey'

/** Milliseconds between two looks at what the server has to say. */
const HELLO_EVERY = 120_000

const readTop = (value: unknown): TopEntry[] => readList(value, row => ({ n: String(row.n), s: Number(row.s) || 0 }))

const operations: Omit<AccApi, keyof typeof state> = {
  call,
  applyPerks,
  pushFavs,
  signIn,
  signOut,
  gameOpened({ id }) {
    call('play', { g: id })
  },
  async top(id) {
    const reply = await callTop<{ top: unknown }>(id)
    return reply.ok ? readTop(reply.top) : null
  },
  async submitScore(id, score, secs): Promise<ScoreReply | null> {
    if (!state.user || !(score > 0)) return null
    const reply = await call<{ top: unknown; rank: unknown }>('score', { g: id, s: score, secs })
    return reply.ok ? { top: readTop(reply.top), rank: Number(reply.rank) || 0 } : null
  },
  earn,
  esc,
  modal: (content, cls) => openDialog(typeof content === 'string' ? raw(content) : content, cls),
  closeModal: closeDialog,
  openSignIn,
  openPanel,
  openSurvey,
  openTesmar: openOwner,
  nameGame,
  luckyGame,
  showNameGame,
}

globalThis.Acc = Object.assign(state, operations)
guardKeys()
state.user = loadUser()
hello()
if (globalThis.TV) linkSite()
else addEventListener('DOMContentLoaded', linkSite)
setInterval(() => {
  if (!document.hidden) hello()
}, HELLO_EVERY)
