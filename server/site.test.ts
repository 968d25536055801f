import { beforeEach, expect, test } from 'vitest'
import type { User } from '../site/lib/sign-in'
import { OWNER } from '../site/settings'
import { runCommand } from './commands'
import { type Area, openSite, type ServerName, type Site } from './site'

const DAY = 86_400_000
let site: Site
let now: number

beforeEach(() => {
  now = 400 * DAY
  site = openSite({ now: () => now })
})

const ask = (server: ServerName, action: string, body: Record<string, unknown> = {}, area: Area = 'live') => {
  const { status, body: fields } = site.ask({ server, action, body, area })
  // biome-ignore lint/suspicious/noExplicitAny: replies are looked into as a client would
  return { ...fields, status } as any
}
const join = (name: string): User => {
  const { token } = ask('login', 'areg', { name, pw: 'secret1' })
  ask('account', 'real', { name, token, real: 'Robin Maples' })
  return { name, token }
}
const owner = (): User => {
  runCommand(site, ['owner', 'hunter22'])
  return ask('login', 'alogin', { name: OWNER, pw: 'hunter22' })
}

test('signs in with the right name and password only', () => {
  const mia = ask('login', 'areg', { name: 'Mia', pw: 'secret1' })
  expect(mia).toMatchObject({ status: 200, ok: true, name: 'Mia' })
  expect(ask('login', 'alogin', { name: 'mia', pw: 'secret1' })).toMatchObject({ status: 200, name: 'Mia' })

  for (const [action, name, pw, status, error] of [
    ['areg', 'MIA', 'secret1', 409, 'taken'],
    ['areg', OWNER.toUpperCase(), 'secret1', 409, 'taken'],
    ['areg', 'no', 'secret1', 400, 'bad name or password'],
    ['alogin', 'Zoe', 'secret1', 404, 'no account'],
    ['alogin', 'Mia', 'wrong-one', 403, 'wrong password'],
  ] as const) {
    expect(ask('login', action, { name, pw }), `${action} ${name}`).toMatchObject({ ok: false, status, error })
  }

  expect(ask('account', 'me', { name: 'Mia', token: mia.token }, 'test').status, 'the areas are apart').toBe(403)
  ask('account', 'logout', mia)
  expect(ask('account', 'me', mia).status, 'a sign-out ends every token').toBe(403)
})

test('stops guessing, and forgives after five minutes', () => {
  join('Mia')
  const guess = (pw: string) => ask('login', 'alogin', { name: 'Mia', pw }).status
  const guesses = Array.from({ length: 12 }, () => guess('guess-it'))
  expect(guesses[0]).toBe(403)
  expect(guesses.at(-1)).toBe(429)
  expect(guess('secret1')).toBe(429)
  now += 301_000
  expect(guess('secret1')).toBe(200)
})

test('pays coins within its caps, and takes them once', () => {
  const mia = ask('login', 'areg', { name: 'Mia', pw: 'secret1' })
  const earn = (coins: number, game = 'arcade') => ask('account', 'earn', { ...mia, game, coins })
  expect(earn(10).status, 'the real name comes first').toBe(428)
  expect(ask('account', 'real', { ...mia, real: 'asdf asdf' }).ok).toBe(false)
  expect(ask('account', 'real', { ...mia, real: 'Robin Maples' }).ok).toBe(true)

  expect([80, -5, 50, 50, 49, 50].map(coins => earn(coins).got)).toEqual([50, 0, 50, 50, 49, 1])
  expect(earn(50, 'racing')).toMatchObject({ got: 50, coins: 250 })
  now += DAY
  expect(earn(5)).toMatchObject({ got: 5, coins: 255 })

  const buy = (coins: number, game = 'arcade') => ask('account', 'buy', { ...mia, game, coins, what: 'a theme' })
  expect(buy(200)).toMatchObject({ ok: true, spent: 200, coins: 55 })
  expect(buy(200), 'asked again, after a lost answer').toMatchObject({ ok: true, spent: 200, coins: 55 })
  expect(buy(100)).toMatchObject({ ok: false, status: 402 })
  expect(buy(-100).ok).toBe(false)
  expect([buy(5, 'racing').coins, buy(5, 'racing').coins], 'other games may sell a thing often').toEqual([50, 45])

  runCommand(site, ['code', 'SUMMER', '30'])
  const redeem = () => ask('account', 'redeem', { ...mia, code: 'summer' })
  expect([redeem().coins, redeem().status, ask('account', 'me', mia).coins]).toEqual([75, 409, 75])
})

test('keeps the last ten saves, each later than the one before', () => {
  const mia = join('Mia')
  const call = (action: string, body: object = {}) => ask('account', action, { ...mia, game: 'racing', ...body })
  const times = Array.from({ length: 12 }, (_, i) => call('gsave', { save: `lap ${i}` }).t)
  now -= 1000 // a clock set back
  times.push(call('gsave', { save: 'last lap' }).t)
  expect(times).toEqual([...new Set(times)].sort((a, b) => a - b))

  const { backups } = call('gbackups')
  expect(backups).toHaveLength(10)
  expect(call('grestore', { id: backups[9].id })).toMatchObject({ save: 'lap 3' })
  expect(call('gload')).toMatchObject({ save: 'lap 3' })
  expect(call('greset').ok).toBe(true)
  expect(call('gload')).toMatchObject({ ok: true, save: null })
  expect(call('gbackups').backups, 'the old copy stays').toHaveLength(10)

  expect(call('gsave', { save: 'x'.repeat(256 * 1024) }).ok).toBe(true)
  expect(call('gsave', { save: 'x'.repeat(256 * 1024 + 1) }).status).toBe(413)
  expect(call('gsave', { save: 'lap 13\0and more' }).status, 'kept whole or not at all').toBe(400)
  expect(ask('account', 'grestore', { ...join('Zoe'), game: 'racing', id: backups[0].id }).status).toBe(404)
})

test("guards the arcade's saves", () => {
  const mia = join('Mia')
  const pack = (best: Record<string, number>, theme = '""') =>
    JSON.stringify({ v: 2, t: 1, best, owned: [], rest: { theme, times: '{}' } })
  const save = (text: string) => ask('account', 'gsave', { ...mia, game: 'arcade', save: text })
  const load = () => JSON.parse(ask('account', 'gload', { ...mia, game: 'arcade' }).save)

  const { t } = save(pack({ snake: 40, darts: 5 }))
  save(pack({ snake: 10, chess: 3 }, '"ocean"'))
  expect(load(), 'the last device wins, but no best score falls').toMatchObject({
    best: { snake: 40, darts: 5, chess: 3 },
    rest: { theme: '"ocean"' },
  })
  expect(save('{"hello":1}')).toMatchObject({ status: 409, refused: true, gift: false, t: t + 1 })

  const old = save(JSON.stringify({ v: 2, best: { golf: 7 }, rest: { theme: '""', favs: '[]' } }))
  expect(old, 'a tab of an older version takes over what is newer').toMatchObject({
    status: 409,
    save: ask('account', 'gload', { ...mia, game: 'arcade' }).save,
  })
  expect(load()).toMatchObject({ best: { snake: 40, golf: 7 }, rest: { theme: '"ocean"', favs: '[]' } })

  const large = (key: string) =>
    save(JSON.stringify({ v: 2, best: {}, rest: { [key]: 'x'.repeat(200_000), times: '{}' } })).status
  expect([large('a'), large('b')], 'what several saves hold together has the same limit').toEqual([200, 413])

  site.areas.live.run('update saves set gift = 1')
  expect(save(pack({ snake: 50 }))).toMatchObject({ status: 409, refused: true, gift: true })
  expect(save(pack({ snake: 50 })).ok).toBe(true)

  ask('account', 'freeze', mia)
  expect(save(pack({ snake: 60 })), 'a frozen account hears it').toMatchObject({ ok: false, status: 423 })
  runCommand(site, ['thaw', 'mia'])
  expect(save(pack({ snake: 60 })).ok).toBe(true)
})

test("keeps the owner's actions for the owner", () => {
  const mia = join('Mia')
  const boss = owner()
  const actions = ['newsset', 'cfgset', 'surveyget', 'surveyset', 'answers', 'answerdel', 'plays', 'players', 'ban']
  for (const action of [...actions, 'scoredel']) {
    expect(ask('arcade', action, mia).status, action).toBe(403)
    expect(ask('arcade', action, { name: OWNER, token: mia.token }).status, action).toBe(403)
  }
  expect(ask('account', 'o_give', { ...mia, target: 'Mia', coins: 50 }).status).toBe(403)
  expect(ask('arcade', 'hello', mia).me).toEqual({ admin: false, locked: false })
  expect(ask('arcade', 'hello', boss).me.admin).toBe(true)
  expect(ask('arcade', 'hello')).not.toHaveProperty('me')

  ask('account', 'o_give', { ...boss, target: 'mia', coins: 50, badge: 'Champ', color: 'pink', note: 'Well done' })
  ask('account', 'o_give', { ...boss, everyone: true, coins: -20 })
  const read = ask('account', 'me', { ...mia, readMail: true })
  expect(read).toMatchObject({ coins: 30, badges: [{ text: 'Champ', color: 'pink' }] })
  expect(read.mail).toHaveLength(2)
  expect(ask('account', 'me', { ...mia, readMail: true }).mail, 'mail comes once').toEqual([])
})

test('ranks players, and keeps the banned off the leaderboards', () => {
  const [mia, zoe, ben] = ['Mia', 'Zoe', 'Ben'].map(join)
  const boss = owner()
  const score = (user: User, s: number) => ask('arcade', 'score', { ...user, g: 'snake', s, secs: 30 })
  const names = () => ask('arcade', 'top', { g: 'snake' }).top.map(({ n }: { n: string }) => n)
  score(mia, 10)
  score(zoe, 30)
  expect(score(ben, 20)).toMatchObject({ rank: 2, top: [{ n: 'Zoe', s: 30 }, { n: 'Ben' }, { n: 'Mia' }] })
  expect(score(ben, 5).rank, 'a lower score takes nothing away').toBe(2)

  ask('arcade', 'ban', { ...boss, target: 'zoe', on: true })
  expect(names()).toEqual(['Ben', 'Mia'])
  expect(score(zoe, 90).rank).toBe(0)
  expect(ask('arcade', 'me', zoe)).toMatchObject({ banned: true, profile: { best: { snake: 90 }, games: 2, time: 60 } })
  ask('arcade', 'scoredel', { ...boss, target: 'Ben', g: 'snake' })
  expect(names()).toEqual(['Mia'])
})

test('changes only the fields of a profile that were sent', () => {
  const mia = join('Mia')
  ask('arcade', 'mesave', { ...mia, best: { snake: 9, '../x': 4, chess: 'a' }, favs: ['chess', 'snake', 'chess'] })
  ask('arcade', 'mesave', { ...mia, color: '#00ffd5' })
  ask('arcade', 'mesave', { ...mia, avatar: '🦈', color: 'url(x)', best: { snake: 3 } })
  expect(ask('arcade', 'me', mia).profile).toMatchObject({
    best: { snake: 9 },
    favs: ['chess', 'snake'],
    avatar: '🦈',
    color: '#00ffd5',
  })
})

test('runs a survey from its questions to its answers', () => {
  const boss = owner()
  const guest = (answers: object) => ask('arcade', 'survey', { guest: 'Kim', answers }).status
  expect(guest({ q1: 5 })).toBe(403)
  const qs = [
    { id: '', type: 'stars', q: 'How is it?' },
    { id: '', type: 'text', q: 'Why?' },
  ]
  const { survey } = ask('arcade', 'surveyset', { ...boss, open: true, title: 'Say', qs })
  const [stars, why] = survey.qs.map(({ id }: { id: string }) => id)
  expect(guest({ [stars]: 9, [why]: ' ' })).toBe(400)
  expect(guest({ [stars]: 4, [why]: ' fun ' })).toBe(200)
  expect(guest({ [stars]: 4 })).toBe(429)
  const { answers } = ask('arcade', 'answers', boss)
  expect(answers).toMatchObject([{ n: 'Kim', acct: false, a: { [stars]: 4, [why]: 'fun' }, qs: survey.qs }])
  now += 3_601_000
  expect(guest({ [stars]: 4 })).toBe(200)
})

test("a survey's questions keep their ids, and no id comes a second time", () => {
  const boss = owner()
  const save = (...qs: [id: string, q: string][]): string[] => {
    const questions = qs.map(([id, q]) => ({ id, type: 'text', q }))
    return ask('arcade', 'surveyset', { ...boss, open: true, qs: questions }).survey.qs.map(
      ({ id }: { id: string }) => id,
    )
  }
  const [first, second] = save(['', 'One?'], ['', 'Two?'])
  const [added, , moved] = save(['', 'New?'], [second, 'Two?'], [first, 'One?'])
  expect(moved, 'a question before it takes nothing away').toBe(first)
  save([second, 'Two?'])
  const later = save([second, 'Two?'], ['', 'Later?'], [second, 'Copied?'])
  expect(later[0]).toBe(second)
  expect(new Set([first, added, ...later]).size).toBe(5)
})

test("the owner's commands refuse what would lock out or spoil", () => {
  const boss = owner()
  expect(runCommand(site, ['owner', 'abc'])).toContain('6 to 100')
  expect(ask('account', 'me', boss).status, 'the old password and its sign-ins hold').toBe(200)

  const mia = join('Mia')
  for (const file of ['no-such-file.json', 'package.json']) {
    expect(runCommand(site, ['save', 'Mia', file])).toContain(file)
    expect(ask('account', 'gload', { ...mia, game: 'arcade' }).save).toBe(null)
  }
})
