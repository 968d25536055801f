import { html, type Markup } from '../../lib/html'
import { DOMAIN, OWNER_NAME } from '../../settings'
import type { Mail, Survey, TvApi } from '../api'
import { badge, coin, moneyList, whole } from './pieces'

/** What the box can hold: the sign-in forms, the notice that the server is away, or a view of the signed-in player. */
export type Place = 'away' | 'signin' | 'make' | 'real' | 'survey' | 'home'

export type Shown = {
  tv: TvApi
  /** Shown as an error when it begins with "!". */
  message: string
  mail: Mail[]
  /** The panel lies over the page and can be closed. */
  floating: boolean
}

const SHOWN_MAIL = 6
export const PRIVATE = `Only ${OWNER_NAME} can see your real name. Other players never see it.`

/** Buttons name what they do in `data-do`; forms name it in `data-send`. */
const VIEWS: Record<Place, (shown: Shown) => Markup> = { away, signin, make, real, survey, home }

export const viewOf = (place: Place, shown: Shown): Markup => html`
  ${shown.floating && html`<button type="button" class="tv-x" data-do="close" aria-label="Close">×</button>`}
  ${VIEWS[place](shown)}
  ${place !== 'real' && place !== 'survey' && links()}`

const line = (message: string) =>
  message.startsWith('!')
    ? html`<p class="tv-error" role="alert">${message.slice(1)}</p>`
    : message && html`<p class="tv-good" role="status">${message}</p>`

function links() {
  const game = location.pathname.match(/^\/([^/]+)\//)?.[1]
  return html`<nav class="tv-links" aria-label="More for your games">
    <a href="/recovery/">💾 GAME FILES &amp; RECOVERY</a>
    <a href="/download/${game && `#${game}`}">📱 DOWNLOAD GAMES (APPS)</a>
  </nav>`
}

function away() {
  return html`<h2>TOVIMAR ACCOUNT</h2>
    <p class="tv-error">Could not reach ${DOMAIN}. You can still play.</p>`
}

const ABOUT = html`<p class="tv-muted">One Tovimar account for every game on Tovimar: coins, badges and saves go with you.
  Already play Kestrane? That name and password work here too.</p>`

const nameField = html`<input name="name" maxlength="16" placeholder="Player name" aria-label="Player name"
  autocomplete="username" autocapitalize="none" spellcheck="false">`

const passwordField = (kind: 'current-password' | 'new-password') => html`<input name="password" type="password"
  maxlength="100" placeholder="Password (6 or more letters)" aria-label="Password, 6 or more letters" autocomplete="${kind}">`

const realField = (hint: string) => html`<input name="real" maxlength="40" placeholder="${hint}" aria-label="${hint}"
  autocomplete="name" spellcheck="false" aria-describedby="tv-check">`

const ADVICE = html`<p class="tv-muted tv-small">Your player name is seen by everyone, so make one up.
  Don't use a password from another site.</p>`

function signin({ message }: Shown) {
  return html`<h2>SIGN IN</h2>
    ${ABOUT}
    <form data-send="signIn">
      ${nameField}${passwordField('current-password')}
      ${line(message)}
      <div class="tv-row">
        <button type="submit">SIGN IN</button>
        <button type="button" class="tv-pink" data-do="make">MAKE AN ACCOUNT</button>
      </div>
    </form>
    ${ADVICE}`
}

function make({ message }: Shown) {
  return html`<h2>MAKE AN ACCOUNT</h2>
    ${ABOUT}
    <form data-send="make">
      ${nameField}${passwordField('new-password')}${realField('Your REAL first and last name')}
      <p class="tv-small tv-muted" id="tv-check" aria-live="polite">${PRIVATE}</p>
      ${line(message)}
      <div class="tv-row">
        <button type="submit">MAKE ACCOUNT</button>
        <button type="button" class="tv-pink" data-do="home">I HAVE AN ACCOUNT</button>
      </div>
    </form>
    ${ADVICE}`
}

function real({ tv, message, floating }: Shown) {
  return html`<h2>WHAT IS YOUR REAL NAME?</h2>
    <p>Every Tovimar account needs your real first and last name before you can get Lumen Coins.</p>
    <p class="tv-muted">Only ${OWNER_NAME} can see it. Other players never see it. Your player name stays <b>${tv.user?.name}</b>.</p>
    <form data-send="real">
      ${realField('First and last name')}
      <p class="tv-small" id="tv-check" aria-live="polite"></p>
      ${line(message)}
      <div class="tv-row">
        <button type="submit" class="tv-gold">SAVE MY NAME</button>
        ${floating && html`<button type="button" class="tv-dim" data-do="close">LATER</button>`}
      </div>
    </form>`
}

function survey({ tv, message }: Shown) {
  const { title, reward, qs = [] } = tv.survey ?? ({} as Partial<Survey>)
  const questions = qs.map(({ q, type, opts = [] }, i) =>
    type === 'pick'
      ? html`<fieldset><legend>${i + 1}. ${q}</legend><div class="tv-row">${opts.map(
          option =>
            html`<label class="tv-pick"><input type="radio" name="q${i}" value="${option}"><span>${option}</span></label>`,
        )}</div></fieldset>`
      : html`<label class="tv-question" for="tv-q${i}">${i + 1}. ${q}</label>
          <textarea id="tv-q${i}" name="q${i}" rows="2" maxlength="300"></textarea>`,
  )
  return html`<h2>${title || 'SURVEY'}</h2>
    <p class="tv-muted">Answer every question to get ${coin(14)} ${whole(reward)} Lumen Coins.</p>
    <form data-send="answers">
      ${questions}
      ${line(message)}
      <div class="tv-row">
        <button type="submit" class="tv-gold">SEND ANSWERS</button>
        <button type="button" class="tv-dim" data-do="home">BACK</button>
      </div>
    </form>`
}

/** Good news stands at the top; the only errors here are those of the gift code, and they stay with it. */
function home({ tv, message, mail }: Shown) {
  const isError = message.startsWith('!')
  return html`<h2>${tv.owner && '♛ '}${tv.user?.name}</h2>
    ${!isError && line(message)}
    ${
      tv.needReal &&
      html`<p class="tv-error">Type your real name to get Lumen Coins.</p>
        <div class="tv-row"><button type="button" class="tv-gold" data-do="real">TYPE MY REAL NAME</button></div>`
    }
    ${tv.blocked && html`<p class="tv-error">You are blocked by ${OWNER_NAME}: no coins, survey or codes for now.</p>`}
    <p class="tv-coins">Lumen Coins ${coin(26)} <b>${whole(tv.coins)}</b></p>
    <h3>MONEY IN YOUR GAMES</h3>
    ${moneyList(tv.money)}
    <h3>BADGES</h3>
    ${tv.badges.length ? html`<div class="tv-badges">${tv.badges.map(badge)}</div>` : html`<p class="tv-muted">No badges yet.</p>`}
    ${surveyOffer(tv)}
    <h3>GIFT CODE</h3>
    <form data-send="code">
      <input name="code" class="tv-code" maxlength="16" placeholder="Type a code" aria-label="Gift code" autocomplete="off" spellcheck="false">
      ${isError && line(message)}
      <div class="tv-row"><button type="submit">USE CODE</button></div>
    </form>
    ${mail.length > 0 && html`<h3>MAIL</h3>${mail.slice(0, SHOWN_MAIL).map(({ msg }) => html`<div class="tv-line tv-mail">${msg}</div>`)}`}
    <div class="tv-row" style="margin-top:20px">
      ${tv.owner && html`<a class="tv-btn" href="/account/#owner">${OWNER_NAME.toUpperCase()}'S OPTIONS</a>`}
      <button type="button" class="tv-dim" data-do="signOut">SIGN OUT</button>
    </div>`
}

function surveyOffer({ survey, blocked }: TvApi) {
  if (!survey?.open) return null
  if (survey.done) return html`<h3>SURVEY</h3><p>You did the survey. Thanks!</p>`
  if (blocked) return null
  return html`<h3>SURVEY</h3>
    <p>${survey.title || 'Survey'}: answer it and get ${coin(14)} ${whole(survey.reward)} coins.</p>
    <div class="tv-row"><button type="button" class="tv-gold" data-do="survey">DO THE SURVEY</button></div>`
}
