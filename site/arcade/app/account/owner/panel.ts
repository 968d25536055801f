/*
 * Opens the owner's dialog and switches between its tabs. TABS ties each key to a label and a draw
 * function; show gives that function a fresh element to fill and remembers the key for the next
 * opening. The players tab imports openOwner back from here, a cycle that works because neither
 * side calls the other while the modules load.
 */
import { html } from '../../../../lib/html'
import { OWNER_NAME } from '../../../../settings'
import type { OwnerTab } from '../api'
import { openDialog } from '../dialog'
import { choose, find, findAll, press } from '../dom'
import { state } from '../state'
import { drawAnswers } from './answers'
import { drawGames } from './games'
import { drawGifts } from './gifts'
import { drawLog } from './log'
import { drawNames } from './names'
import { drawNews } from './news'
import { drawPerks } from './perks'
import { drawPlayers } from './players'
import { drawSurvey } from './survey'

type Tab = { label: string; draw(body: HTMLElement): void }

/**
 * The Record type asks for an entry per OwnerTab, and the order here is the order of the buttons.
 */
const TABS: Record<OwnerTab, Tab> = {
  perks: { label: '⚡ My perks', draw: drawPerks },
  news: { label: '📣 Announcement', draw: drawNews },
  games: { label: '🎮 Games', draw: drawGames },
  names: { label: '🔎 Names', draw: drawNames },
  survey: { label: '📝 Survey', draw: drawSurvey },
  answers: { label: '📊 Answers', draw: drawAnswers },
  log: { label: '📜 Play log', draw: drawLog },
  players: { label: '👥 Players', draw: drawPlayers },
  gifts: { label: '🎁 Give stuff', draw: drawGifts },
}

/**
 * The stored key could be anything, and Object.hasOwn turns down inherited names such as
 * "toString".
 */
const isTab = (key: unknown): key is OwnerTab => typeof key === 'string' && Object.hasOwn(TABS, key)

export function openOwner(tab?: OwnerTab) {
  if (!state.admin) return
  const box = openDialog(
    html`<h2>👑 ${OWNER_NAME}'s Options</h2>
    <nav class="tabs">${Object.entries(TABS).map(
      ([key, { label }]) => html`<button type="button" value="${key}">${label}</button>`,
    )}</nav>
    <div class="body"></div>`,
    'wide owner',
  )
  const show = (key: OwnerTab) => {
    const buttons = findAll<HTMLButtonElement>(box, '.tabs button')
    const button = buttons.find(({ value }) => value === key)
    choose(buttons, button)
    button?.scrollIntoView({ block: 'nearest', inline: 'center' })
    Arcade.store.set('tesmarTab', key)
    // Every visit has a body of its own: an answer that comes after the tab was left is drawn into nothing.
    const body = document.createElement('div')
    body.className = 'body stack'
    // The new element has the class "body" too, or the next visit would not find what to replace.
    find(box, '.body').replaceWith(body)
    TABS[key].draw(body)
  }
  press(box, '.tabs button', ({ value }) => show(value as OwnerTab))
  const last = Arcade.store.get('tesmarTab')
  // The requested tab wins, then the last one used, then the perks.
  show(isTab(tab) ? tab : isTab(last) ? last : 'perks')
}
