/*
 * Posts or takes down the arcade's announcement. Both buttons share one handler, and an empty text
 * is what takes it down.
 */
import { fill, html } from '../../../../lib/html'
import { find, press } from '../dom'
import { readNews } from '../read'
import { call } from '../server'
import { state } from '../state'
import { note } from './pieces'

export function drawNews(body: HTMLElement) {
  fill(
    body,
    html`<p class="muted">Shows at the top of the arcade for everyone. Leave it empty and press Post to take it down.</p>
    <textarea rows="3" maxlength="300" aria-label="Announcement">${state.news.text}</textarea>
    <div class="row">
      <button type="button" class="main" value="post">Post</button>
      <button type="button" value="">Take down</button>
    </div>`,
  )
  const field = find<HTMLTextAreaElement>(body, 'textarea')
  press(body, 'button', async ({ value }) => {
    // "Take down" has an empty value, so text is '' whatever the field holds; "Post" sends the
    // trimmed field.
    const text = value && field.value.trim()
    const reply = await call<{ news: unknown }>('newsset', { text })
    if (!reply.ok) return note(body, 'Could not save.', true)
    // The shared state takes the server's version of the news, and emit follows once it is in
    // place.
    state.news = readNews(reply.news, state.news)
    state.emit()
    if (!text) field.value = ''
    note(body, text ? 'Posted.' : 'Taken down.')
  })
}
