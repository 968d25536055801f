/*
 * Edits the survey in a form that is redrawn after every change of structure. The local survey
 * object is the source for draw, and readBack copies the typed values into it before anything is
 * moved, added, deleted or saved. A successful save replaces that object with the server's reply
 * and hands a copy to the shared state.
 */
import { fill, html } from '../../../../lib/html'
import type { Question, Survey } from '../api'
import { find, findAll, inputOf, press } from '../dom'
import { readSurvey } from '../read'
import { call } from '../server'
import { state } from '../state'
import { load, note, switchBox } from './pieces'

const TYPES: Record<Question['type'], string> = {
  text: 'Write an answer',
  stars: '1-5 stars',
  choice: 'Pick one',
  yesno: 'Yes / No',
}

const NEW_QUESTION: Question = { id: '', type: 'text', q: '' }

export async function drawSurvey(body: HTMLElement) {
  const reply = await load<{ survey: object }>(body, 'surveyget', 'the survey')
  if (!reply) return
  // Further fields of the server's record go back with it.
  let survey: Survey = { ...reply.survey, ...readSurvey(reply.survey, state.survey) }

  /** What the form says now; every action begins with it. */
  function readBack() {
    survey.open = inputOf(body, 'open').checked
    survey.title = inputOf(body, 'title').value
    // Fieldsets and questions are matched by position, so this must run while the form still shows
    // the questions in their current order.
    findAll(body, 'fieldset').forEach((field, i) => {
      const question = survey.qs[i]
      question.q = inputOf(field, 'q').value
      question.type = find<HTMLSelectElement>(field, 'select').value as Question['type']
      const choices = field.querySelector<HTMLInputElement>('[name=opts]')
      // The choices field exists only if the question was drawn as "Pick one". For other kinds
      // opts stays untouched, so choices come back when the owner switches away and back again.
      if (choices) {
        // "Red, , Blue" becomes ['Red', 'Blue'].
        question.opts = choices.value
          .split(',')
          .map(choice => choice.trim())
          .filter(Boolean)
      }
    })
  }

  function draw() {
    const last = survey.qs.length - 1
    fill(
      body,
      html`${switchBox('open', 'Survey is open (players can answer)', survey.open)}
      <label>Title <input name="title" maxlength="60" value="${survey.title}"></label>
      ${survey.qs.map(
        ({ type, q, opts }, i) => html`<fieldset class="stack">
          <div class="row">
            <b>${i + 1}.</b>
            <select aria-label="Kind of question">${Object.entries(TYPES).map(
              ([key, label]) => html`<option value="${key}"${key === type && html` selected`}>${label}</option>`,
            )}</select>
            <button type="button" class="small" data-move="-1" aria-label="Move up"${i === 0 && html` disabled`}>↑</button>
            <button type="button" class="small" data-move="1" aria-label="Move down"${i === last && html` disabled`}>↓</button>
            <button type="button" class="small" data-delete aria-label="Delete question">🗑</button>
          </div>
          <input name="q" maxlength="200" placeholder="Question" aria-label="Question" value="${q}">
          ${
            type === 'choice' &&
            html`<input name="opts" maxlength="600" placeholder="Choices, separated by commas" aria-label="Choices" value="${(opts ?? []).join(', ')}">`
          }
        </fieldset>`,
      )}
      <div class="row">
        <button type="button" data-add>+ Add question</button>
        <button type="button" class="main">Save survey</button>
      </div>`,
    )

    // Reading first saves what was typed, since draw builds all the fields anew from the survey.
    const change = (edit: () => void) => {
      readBack()
      edit()
      draw()
    }
    findAll(body, 'fieldset').forEach((field, i) => {
      const { qs } = survey
      find(field, 'select').addEventListener('change', () =>
        change(() => {
          // readBack has already stored the new kind, so this sees the choice just made and gives
          // it two options to start from.
          if (qs[i].type === 'choice' && !qs[i].opts?.length) qs[i].opts = ['Yes', 'No']
        }),
      )
      press(field, '[data-move]', button =>
        change(() => {
          // The first question has its up button disabled and the last its down button, so the
          // swap stays within the list.
          const to = i + Number(button.dataset.move)
          ;[qs[i], qs[to]] = [qs[to], qs[i]]
        }),
      )
      press(field, '[data-delete]', () => change(() => qs.splice(i, 1)))
    })
    press(body, '[data-add]', () => {
      // A copy for each new question; readBack writes into the question objects, and a shared one
      // would repeat the same text everywhere.
      change(() => survey.qs.push({ ...NEW_QUESTION }))
      findAll(body, '[name=q]').at(-1)?.focus()
    })
    press(body, '.main', save)
  }

  async function save() {
    readBack()
    const reply = await call<{ survey: object }>('surveyset', survey)
    if (!reply.ok) return note(body, reply.error || 'Could not save.', true)
    survey = { ...reply.survey, ...readSurvey(reply.survey, survey) }
    // The form goes on changing its question objects after a save, and the clone keeps those edits
    // out of state.survey until the next one.
    const { open, title, qs } = structuredClone(survey)
    state.survey = { open, title, qs }
    state.emit()
    draw()
    // Comes after draw, which would otherwise wipe the line away.
    note(body, 'Saved. Players see the new survey right away.')
  }

  draw()
}
