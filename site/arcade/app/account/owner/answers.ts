/*
 * Shows the survey answers to the owner: a summary per question on top, then one article per
 * answer, with buttons that delete one or all. The reply is first read into a fixed shape, and the
 * same array feeds the summaries, the articles and the delete buttons. Summaries follow the
 * questions of the current survey, while an article follows the questions stored with that answer.
 */
import { fill, html } from '../../../../lib/html'
import { isRecord } from '../../../kit/basics/saved'
import type { Question } from '../api'
import { press } from '../dom'
import { readList, readQuestions } from '../read'
import { call } from '../server'
import { state } from '../state'
import { load, when } from './pieces'

type Answer = { id: unknown; n: string; acct: boolean; t: unknown; a: Record<string, unknown>; qs: Question[] }

/** Nothing, an empty text and 0 stars are no answers. */
const given = (value: unknown) => value !== undefined && value !== null && value !== '' && value !== 0

/**
 * A whole number from 0 to 5, as repeat() needs: 4.5 gives 5, -2 gives 0, and text that is no
 * number gives 0.
 */
const stars = (value: unknown) => Math.max(0, Math.min(5, Math.round(Number(value) || 0)))

export async function drawAnswers(body: HTMLElement) {
  const reply = await load<{ answers: unknown }>(body, 'answers', 'answers')
  // load has already put its error line into the tab.
  if (!reply) return
  const answers = readList(
    reply.answers,
    (entry): Answer => ({
      id: entry.id,
      n: String(entry.n ?? ''),
      acct: entry.acct === true,
      t: entry.t,
      a: isRecord(entry.a) ? entry.a : {},
      qs: readQuestions(entry.qs),
    }),
  )
  if (!answers.length) return fill(body, html`<p class="muted">No answers yet.</p>`)

  fill(
    body,
    html`<p><b>${answers.length}</b> answers</p>
    <div class="summary">${state.survey.qs.map(question => summary(question, answers))}</div>
    <div class="row"><button type="button" data-all>🗑 Delete all answers</button></div>
    ${answers.map(
      ({ n, acct, t, a, qs }, i) => html`<article>
        <header class="row">
          <b>${n}</b>${!acct && html`<span class="muted">(guest)</span>`}<small class="muted">${when(t)}</small>
          <button type="button" class="small" data-delete="${i}" aria-label="Delete this answer">🗑</button>
        </header>
        ${qs
          .filter(question => given(a[question.id]))
          .map(
            ({ id, q, type }) =>
              html`<p><span class="muted">${q}</span> ${
                type === 'stars' ? '★'.repeat(stars(a[id])) : String(a[id])
              }</p>`,
          )}
      </article>`,
    )}`,
  )
  press(body, '[data-delete]', async button => {
    // The button holds an index into answers. That array is not shortened after a deletion, so the
    // indexes of the remaining buttons stay right.
    const { ok } = await call('answerdel', { id: answers[Number(button.dataset.delete)].id })
    if (ok) button.closest('article')?.remove()
  })
  press(body, '[data-all]', async () => {
    if (!confirm('Delete ALL survey answers? This cannot be undone.')) return
    const { ok } = await call('answerdel', { all: true })
    if (ok) drawAnswers(body)
  })
}

function summary({ id, type, q }: Question, answers: Answer[]) {
  const values = answers.map(({ a }) => a[id]).filter(given)
  if (type === 'stars') {
    // Dividing by at least 1 gives 0.0 instead of NaN when nobody answered. Ratings of 5, 4 and 4
    // have a mean of 4.33, which lights 4 stars and reads "4.3 (3)".
    const mean = values.reduce((sum: number, value) => sum + (Number(value) || 0), 0) / (values.length || 1)
    const lit = stars(mean)
    return html`<p>${q} <span class="gold">${'★'.repeat(lit)}${'☆'.repeat(5 - lit)}</span> ${mean.toFixed(1)} (${values.length})</p>`
  }
  if (type === 'text') return html`<p>${q} (${values.length} written answers)</p>`
  const votes = new Map<string, number>()
  // Votes are counted by their text, so 1 and '1' are the same choice. Choices with equal counts
  // stay in the order they were first met.
  for (const value of values) votes.set(String(value), (votes.get(String(value)) ?? 0) + 1)
  const pills = [...votes]
    .sort((a, b) => b[1] - a[1])
    .map(([value, count]) => html`<span class="pill">${value} <b>${count}</b></span>`)
  return html`<p>${q} ${pills.length ? pills : html`<span class="muted">no votes</span>`}</p>`
}
