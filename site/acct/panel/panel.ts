import { esc, fill } from '../../lib/html'
import { cleanReal, realProblem } from '../../lib/real-name'
import type { User } from '../../lib/sign-in'
import { OWNER_NAME } from '../../settings'
import type { AccountRecord, MakePanel, View } from '../api'
import { type Frame, makeFrame } from './frame'
import { COL, STYLE } from './look'
import { makePageDisplays, toast } from './page'
import { badge, coin, GNAME, moneyList, whole } from './pieces'
import { keepTyped } from './typed'
import { type Place, PRIVATE, viewOf } from './views'

const FAILED = 'That did not work.'

/** What the login server's error words mean to a player. */
const LOGIN_ERRORS: Record<string, string> = {
  taken: 'That name is taken.',
  'no account': 'No account with that name. Make one?',
  'wrong password': 'Wrong password.',
  'too many tries': 'Too many tries. Wait 5 minutes.',
  'bad name or password': 'Names: letters and numbers. Passwords: 6 or more.',
}

/** The places that begin with a field to type in. */
const TYPING: Place[] = ['signin', 'make', 'real']

export const makePanel: MakePanel = core => {
  const { tv, tag } = core
  const drawPage = makePageDisplays(tv, tag, () => open())

  /**
   * One stay of one player at one place. An answer or a timer changes the panel only while the visit that it belongs
   * to lasts.
   */
  type Visit = { place: Place; name?: string; markup: string; busy: boolean }

  let frame: Frame | null = null
  let visit: Visit | null = null
  let view: View = 'home'
  let message = ''

  function open(wanted: View = 'home') {
    frame ??= makeFrame(!tag.accountPage, close)
    frame.box.onclick = onClick
    frame.box.onsubmit = onSubmit
    frame.box.oninput = checkReal
    show(wanted)
    if (tv.ready && !tv.online) core.checkIn()
  }

  function close() {
    if (!frame?.floating) return
    const closing = frame
    frame = visit = null
    closing.remove()
  }

  // What it shows

  function placeNow(): Place {
    if (tv.user) return view === 'make' ? 'home' : view
    if (tv.ready && !tv.online) return 'away'
    return view === 'make' ? 'make' : 'signin'
  }

  /** Goes to a view anew: its fields are empty and the first one has the focus. */
  function show(wanted: View, text = '') {
    view = wanted
    visit = null
    say(text)
  }

  function say(text: string) {
    message = text
    build()
  }

  /** Brings the box up to date. What is being typed stays as long as the visit lasts. */
  function build() {
    if (!frame) return
    const { box, floating } = frame
    const place = placeNow()
    const name = tv.user?.name
    const content = viewOf(place, { tv, message, mail: core.mail(), floating })
    if (visit?.place === place && visit.name === name) {
      if (visit.markup === content.markup) return
      visit.markup = content.markup
      keepTyped(box, () => fill(box, content))
      checkReal()
      return
    }
    const begun: Visit = (visit = { place, name, markup: content.markup, busy: false })
    box.ariaBusy = null
    box.scrollTop = 0
    fill(box, content)
    // A moment later, so that the key press that led here types nothing.
    setTimeout(() => {
      if (visit === begun) takeFocus(frame!, place)
    }, 30)
  }

  function draw() {
    drawPage()
    build()
  }

  // What its controls do

  const buttons: Record<string, () => void> = {
    close,
    make: () => show('make'),
    home: () => show('home'),
    real: () => show('real'),
    survey: () => show('survey'),
    signOut() {
      show('home')
      tv.signOut()
    },
  }

  const forms: Record<string, (typed: (field: string) => string) => void> = {
    signIn: typed => signIn(false, typed('name'), typed('password'), ''),
    make: typed => signIn(true, typed('name'), typed('password'), typed('real')),
    real(typed) {
      const real = cleanReal(typed('real'))
      const problem = realProblem(real)
      if (problem) return say(`!${problem}`)
      send('real', { real }, asker => {
        if (tv.user?.name === asker.name) tv.needReal = false
        return 'Thanks! Now you can get Lumen Coins.'
      })
    },
    code(typed) {
      send('redeem', { code: typed('code') }, (asker, reply) => {
        core.apply(asker, reply)
        return 'Code used!'
      })
    },
    answers(typed) {
      const answers = (tv.survey?.qs ?? []).map((_, i) => typed(`q${i}`))
      send('answer', { answers }, (asker, reply) => {
        core.apply(asker, reply)
        return `Thanks! You got ${whole(reply.survey?.reward)} coins.`
      })
    },
  }

  function onClick(e: Event) {
    const button = (e.target as Element).closest<HTMLElement>('[data-do]')
    if (button) buttons[button.dataset.do!]()
  }

  function onSubmit(e: Event) {
    e.preventDefault()
    if (visit?.busy) return
    const form = e.target as HTMLFormElement
    const fields = new FormData(form)
    forms[form.dataset.send!](field => String(fields.get(field) ?? ''))
  }

  /** The real name is judged while it is typed. */
  function checkReal() {
    const line = frame?.box.querySelector('#tv-check')
    if (!line) return
    const fields = new FormData(line.closest('form')!)
    const real = cleanReal(String(fields.get('real')))
    const judged = real.length > 3
    const problem = judged ? realProblem(real, String(fields.get('name') ?? '')) : ''
    line.className = `tv-small ${problem ? 'tv-error' : judged ? 'tv-good' : 'tv-muted'}`
    line.textContent =
      problem || (judged ? `✓ Looks good. Only ${OWNER_NAME} can see it.` : fields.has('name') ? PRIVATE : '')
  }

  /** Marks the visit as busy until the answer is there; gives whether the panel still is where it was. */
  async function during<T>(request: Promise<T>): Promise<[answer: T, here: boolean]> {
    const asked = visit
    const setBusy = (busy: boolean) => {
      if (!asked || asked !== visit) return
      asked.busy = busy
      frame!.box.ariaBusy = busy ? 'true' : null
    }
    setBusy(true)
    const answer = await request
    setBusy(false)
    return [answer, asked !== null && asked === visit]
  }

  /** Sends one of the player's actions; `accept` takes over its answer and gives the words for the player. */
  async function send(action: string, body: object, accept: (asker: User, reply: Partial<AccountRecord>) => string) {
    const asker = tv.user
    if (!asker) return
    const [reply, here] = await during(tv.call<AccountRecord>(action, body))
    const thanks = reply.ok ? accept(asker, reply) : ''
    if (here) {
      if (reply.ok) show('home', thanks)
      else if (reply.status === 428) show('real')
      else say(`!${reply.error || FAILED}`)
    }
    if (!reply.ok) return
    draw()
    tv.emit()
  }

  async function signIn(making: boolean, typedName: string, password: string, typedReal: string) {
    const name = typedName.trim()
    const real = cleanReal(typedReal)
    const problem =
      (name.length < 3 && 'Names need 3 or more letters.') ||
      (password.length < 6 && 'Passwords need 6 or more letters.') ||
      (making && realProblem(real, name))
    if (problem) return say(`!${problem}`)
    const [reply, here] = await during(core.login(making ? 'areg' : 'alogin', name, password))
    if (!reply.ok || !reply.name || !reply.token) {
      const error = reply.error ?? ''
      if (here) say(`!${Object.hasOwn(LOGIN_ERRORS, error) ? LOGIN_ERRORS[error] : error || FAILED}`)
      return
    }
    // Someone signed in another way in the meantime: they stay.
    if (tv.user) return
    core.signedIn({ name: reply.name, token: reply.token })
    if (here) {
      view = 'home'
      message = making ? 'Welcome to Tovimar!' : ''
    }
    draw()
    if (making && (await tv.call('real', { real, fresh: true })).ok) core.realOffered = true
    await core.checkIn()
  }

  return {
    members: {
      open,
      close,
      toast,
      realProblem,
      esc,
      COL,
      coinIcon: px => coin(px).markup,
      badgeHtml: shown => badge(shown).markup,
      moneyHtml: money => moneyList(money).markup,
      GNAME,
    },
    start() {
      const style = document.createElement('style')
      style.textContent = STYLE
      document.head.append(style)
      if (tag.accountPage) open()
    },
    draw,
    isOpen: () => frame !== null,
  }
}

function takeFocus({ box, floating }: Frame, place: Place) {
  const at = document.activeElement
  // The player was quicker.
  if (at !== box && box.contains(at)) return
  // A panel that is part of the page takes no focus away from another part.
  if (!floating && at && at !== document.body && !box.contains(at)) return
  const target = TYPING.includes(place) ? box.querySelector('input') : box
  target?.focus({ preventScroll: true })
}
