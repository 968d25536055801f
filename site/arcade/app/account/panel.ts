/*
 * Shows the signed-in player's profile: figures, looks, best scores and ways to the other dialogs.
 * openPanel loads the profile and merges it into the shared state, then drawPanel fills the dialog
 * and wires its buttons. A new avatar or color shows at once and goes through wear, which updates
 * the state and tells the server. Someone who is not signed in gets the sign-in dialog instead.
 */
import { fill, html } from '../../../lib/html'
import { OWNER_NAME } from '../../../settings'
import type { Definition } from '../../contract'
import type { Profile } from './api'
import { closeDialog, leaveDialog, openDialog } from './dialog'
import { choose, find, findAll, press } from './dom'
import { openOwner } from './owner/panel'
import { readProfile } from './read'
import { call } from './server'
import { signOut } from './session'
import { openSignIn } from './sign-in'
import { state } from './state'
import { openSurvey } from './survey'

/**
 * Spreading splits the text by code points, so an emoji made of several, such as a family or one
 * with a skin tone, would fall apart here. The first avatar and the first color are the defaults.
 */
const AVATARS = [...'🙂😎🤖👾🦊🐱🐶🐸🦖🐲🦄🐧🐼🦁🐙👻🧙🥷🦸👑⚡🔥⭐💎']
const COLORS = ['#ff4fa3', '#4fd1ff', '#7dffb0', '#ffd84f', '#ff7a45', '#b44fff', '#ff4f4f', '#ffffff']

/** "1h 5m", or "59m" below an hour. */
function playTime(seconds: number): string {
  // Rounding to minutes comes before the split into hours, so 3599 seconds read "1h 0m" and not
  // "60m".
  const minutes = Math.round(seconds / 60)
  return minutes >= 60 ? `${Math.floor(minutes / 60)}h ${minutes % 60}m` : `${minutes}m`
}

/** The registered games with a best score, highest first. */
function bestGames(best: Profile['best'] = {}): [Definition, number][] {
  const games = Object.entries(best).flatMap(([id, score]): [Definition, number][] => {
    const game = Arcade.byId[id]
    // A score whose game is not registered is left out, so it does not count in "games with a best
    // score" either.
    return game ? [[game, score]] : []
  })
  return games.sort((a, b) => b[1] - a[1])
}

export async function openPanel() {
  const { user } = state
  if (!user) return openSignIn()
  const box = openDialog(html`<h2>Loading…</h2>`, 'wide')
  const reply = await call<{ profile: unknown; banned: unknown }>('me')
  // The dialog may have been closed while the server was answering.
  if (!box.isConnected) return
  // Compares the user object itself: after a sign-out or a switch of account during the wait, this
  // reply belongs to someone else and must not enter the state.
  if (!reply.ok || state.user !== user) {
    fill(
      box,
      html`<h2>Can't load your profile</h2><p class="muted">The website did not answer. Try again in a moment.</p>`,
    )
    return
  }
  // Fields read from the reply win over those in the state, and fields missing from the reply
  // stay.
  state.profile = { ...state.profile, ...readProfile(reply.profile) }
  drawPanel(box, user.name, state.profile, reply.banned === true)
}

function drawPanel(box: HTMLElement, name: string, profile: Profile, banned: boolean) {
  const bests = bestGames(profile.best)
  const site = globalThis.TV
  const figure = (value: string | number, caption: string) => html`<li><b>${value}</b>${caption}</li>`
  const { avatar = AVATARS[0], color = COLORS[0] } = profile
  // The shop's extra avatars and colors are added if its script is there; without it the built-in
  // ones stand alone.
  const avatars = [...AVATARS, ...(globalThis.Acc?.shopAvatars?.() ?? [])]
  const colors = [...COLORS, ...(globalThis.Acc?.shopColors?.() ?? [])]

  fill(
    box,
    html`<header class="who">
      <span class="face" style="--c: ${color}">${avatar}</span>
      <div>
        <h2>${name}</h2>
        <p class="muted">${state.admin && '👑 Arcade boss · '}Tovimar Account${site?.user && html` · 🪙 <span data-tv-coins>${site.coins}</span> Lumen Coins`}${
          banned && html` · <b class="error">kept off the leaderboards</b>`
        }</p>
      </div>
    </header>
    <ul class="figures">
      ${figure(profile.games ?? 0, 'games finished')}
      ${figure(playTime(profile.time ?? 0), 'time played')}
      ${figure(bests.length, 'games with a best score')}
      ${figure(profile.favs?.length ?? 0, 'favorites')}
    </ul>
    <h3>Avatar</h3>
    <div class="picks">${avatars.map(
      face =>
        html`<button type="button" data-avatar="${face}" aria-pressed="${String(face === avatar)}">${face}</button>`,
    )}</div>
    <div class="picks">${colors.map(
      hex =>
        html`<button type="button" class="swatch" data-color="${hex}" aria-label="Color ${hex}" aria-pressed="${String(hex === color)}" style="--c: ${hex}"></button>`,
    )}</div>
    <h3>My best scores</h3>
    ${
      bests.length
        ? html`<div class="bests">${bests.map(
            ([game, score]) =>
              html`<a href="#/play/${game.id}"><span>${game.icon} ${game.title}</span><b>${score}</b></a>`,
          )}</div>`
        : html`<p class="muted">Finish a game to get your first score.</p>`
    }
    <div class="row end">
      ${state.survey.open && html`<button type="button" data-go="survey">📝 Take the survey</button>`}
      ${state.admin && html`<button type="button" data-go="owner">👑 ${OWNER_NAME}'s Options</button>`}
      ${
        state.ownerLocked &&
        html`<a class="button" href="/account/" target="_blank" rel="noopener" title="Type your secret Owner PIN there, then come back">🔒 Unlock in ${OWNER_NAME}'s Options</a>`
      }
      <button type="button" data-go="shop">🪙 Lumen Coin Shop</button>
      <button type="button" data-go="out">Sign out</button>
    </div>`,
  )

  const face = find(box, '.face')
  press(box, '[data-avatar]', button => {
    // The dataset holds the picked value, which goes to the big face first, then into the profile,
    // and last the pressed mark moves to this button.
    const { avatar } = button.dataset
    face.textContent = avatar!
    wear({ avatar })
    choose(findAll(box, '[data-avatar]'), button)
  })
  press(box, '[data-color]', button => {
    const { color } = button.dataset
    face.style.setProperty('--c', color!)
    wear({ color })
    choose(findAll(box, '[data-color]'), button)
  })
  for (const link of findAll(box, '.bests a')) link.addEventListener('click', leaveDialog)
  // GO is declared further down, which works because it is read on a press, long after the module
  // has loaded. A data-go value needs an entry of that name there.
  press(box, '[data-go]', button => GO[button.dataset.go!]())
}

const GO: Record<string, () => void> = {
  survey: openSurvey,
  // No tab is passed, so openOwner goes to the last one used.
  owner: () => openOwner(),
  shop: () => globalThis.Acc?.openShop?.(),
  out() {
    signOut()
    closeDialog()
  },
}

/**
 * Takes just the field that changed and lays it over the profile. The server call is not awaited,
 * so emit runs without waiting for the reply.
 */
function wear(change: Pick<Profile, 'avatar' | 'color'>) {
  state.profile = { ...state.profile, ...change }
  call('mesave', change)
  state.emit()
}
