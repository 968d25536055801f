import { html } from '../../../lib/html'
import { openDialog } from './dialog'
import { find, inputOf, onSubmit, say } from './dom'
import { openPanel } from './panel'
import { signIn } from './session'

export function openSignIn() {
  const box = openDialog(html`
    <h2>Sign in</h2>
    <p class="muted">Use your <b>Tovimar Account</b> (Kestrane names and passwords work too). New here? Pick a name and
      password and press <b>Create account</b>.</p>
    <form class="stack">
      <label>Name <input name="name" maxlength="16" autocomplete="username" autocapitalize="off" spellcheck="false" autofocus></label>
      <label>Password <input name="pw" type="password" maxlength="100" autocomplete="current-password"></label>
      <p class="note" role="status"></p>
      <div class="row"><button class="main">Sign in</button><button value="create">Create account</button></div>
    </form>`)
  const line = find(box, '.note')
  let busy = false

  onSubmit(box, 'form', async button => {
    if (busy) return
    const name = inputOf(box, 'name').value.trim()
    const pw = inputOf(box, 'pw').value
    if (name.length < 3 || pw.length < 6) return say(line, 'Names need 3+ letters and passwords 6+ characters.', true)
    const create = button?.getAttribute('value') === 'create'
    busy = true
    say(line, create ? 'Creating…' : 'Signing in…')
    const result = await signIn(name, pw, create)
    busy = false
    if ('error' in result) say(line, result.error, true)
    else if (box.isConnected) openPanel()
  })
}
