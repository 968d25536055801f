import { fill, html, type Markup } from '../../../lib/html'
import type { Question } from './api'
import { closeDialog, openDialog } from './dialog'
import { choose, find, findAll, inputOf, onSubmit, press, say } from './dom'
import { call, earn } from './server'
import { state } from './state'

const COINS = 25
/** Milliseconds that the thanks stay. */
const THANKS = 1600

const ERRORS: Record<number, string> = {
  400: 'Answer at least one question.',
  403: 'The survey just closed.',
  429: 'You already answered in the last hour.',
}

const ANSWERS: Record<Question['type'], (question: Question) => Markup | Markup[]> = {
  stars: () => [1, 2, 3, 4, 5].map(n => html`<button type="button" value="${n}" aria-label="${n} of 5">★</button>`),
  choice: ({ opts = [] }) => opts.map(opt => html`<button type="button" value="${opt}">${opt}</button>`),
  yesno: () => html`<button type="button" value="yes">👍 Yes</button><button type="button" value="no">👎 No</button>`,
  text: ({ q }) => html`<textarea rows="2" maxlength="500" aria-label="${q}"></textarea>`,
}

export function openSurvey() {
  const { open, title, qs } = state.survey
  if (!open || !qs.length) {
    openDialog(html`<h2>Survey</h2><p class="muted">There is no survey open right now.</p>`)
    return
  }
  const guest = !state.user
  const box = openDialog(
    html`<h2>📝 ${title || 'Survey'}</h2>
    <form class="stack">
      ${guest && html`<label>Your name <input name="guest" maxlength="16"></label>`}
      ${qs.map(
        (question, i) => html`<fieldset data-type="${question.type}">
          <legend>${i + 1}. ${question.q}</legend>
          <div class="answers">${ANSWERS[question.type](question)}</div>
        </fieldset>`,
      )}
      <p class="note" role="status"></p>
      <div class="row"><button class="main">Send answers</button></div>
    </form>`,
    'wide',
  )
  /** Question id to the chosen value; an untouched question has none. */
  const answers: Record<string, string | number> = {}
  const fields = findAll(box, 'fieldset')
  qs.forEach(({ id, type }, i) => {
    const buttons = findAll<HTMLButtonElement>(fields[i], 'button')
    press(fields[i], 'button', button => {
      answers[id] = type === 'stars' ? Number(button.value) : button.value
      choose(buttons, button)
    })
  })

  const line = find(box, '.note')
  let busy = false
  onSubmit(box, 'form', async () => {
    if (busy) return
    const name = guest ? inputOf(box, 'guest').value.trim() : ''
    if (guest && !name) return say(line, 'Type your name first.', true)
    qs.forEach(({ id, type }, i) => {
      if (type === 'text') answers[id] = find<HTMLTextAreaElement>(fields[i], 'textarea').value.trim()
    })
    busy = true
    say(line, 'Sending…')
    const { ok, status } = await call('survey', { guest: name, answers })
    busy = false
    if (!ok) return say(line, ERRORS[status] ?? "Couldn't send. Try again.", true)
    fill(box, html`<div class="thanks"><h2>Thank you! 🎉</h2><p class="muted">Your answers were sent.</p></div>`)
    Arcade.sfx('win')
    setTimeout(() => closeDialog(box), THANKS)
    earn(COINS, 'Arcade survey')
  })
}
