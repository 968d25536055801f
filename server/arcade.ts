import { randomBytes } from 'node:crypto'
import type { Config, News, Profile, Question, Survey, TopEntry } from '../site/arcade/app/account/api'
import { type Actions, gameId, gameIds, list, ok, record, refuse, text, whole } from './action'
import { type Account, isOwner } from './login'
import { PLAY_LOG, type Store } from './store'

const BOARD = 10
const MOST_GAMES = 300
/** From one address within five minutes. */
const SURVEYS = 30
const HOUR = 3600

const CONFIG: Config = { featured: [], hidden: [], gotd: '', names: { tesmar: 'racing-torvex' } }
const NO_NEWS: News = { id: 0, text: '' }
const NO_SURVEY: Survey = { open: false, title: '', qs: [] }
const TYPES = ['text', 'stars', 'choice', 'yesno'] as const

const seconds = (now: number) => Math.floor(now / 1000)
const isBanned = (db: Store, name: string) => !!db.one('select 1 from bans where name = ?', name)

const board = (db: Store, game: string) =>
  db.all<TopEntry>(
    `select name as n, score as s from scores where game = ? and name not in (select name from bans)
     order by score desc, t limit ?`,
    game,
    BOARD,
  )

const scoresOf = (value: unknown): [string, number][] =>
  Object.entries(record(value))
    .slice(0, MOST_GAMES)
    .filter(
      (entry): entry is [string, number] => !!gameId(entry[0]) && Number.isFinite(entry[1]) && Number(entry[1]) > 0,
    )

function withBests(account: Account, scores: [string, number][]): string {
  const best: Record<string, number> = JSON.parse(account.best)
  for (const [id, score] of scores) best[id] = Math.max(score, best[id] ?? 0)
  return JSON.stringify(best)
}

/** The answers that fit their questions; a text question may be left empty. */
function answersTo(questions: Question[], given: Record<string, unknown>) {
  const fits = ({ type, opts }: Question, value: unknown) =>
    type === 'stars'
      ? [1, 2, 3, 4, 5].includes(value as number)
      : type === 'choice'
        ? opts?.includes(value as string)
        : type === 'yesno'
          ? value === 'yes' || value === 'no'
          : typeof value === 'string' && value.trim() !== ''
  return Object.fromEntries(
    questions
      .filter(question => Object.hasOwn(given, question.id) && fits(question, given[question.id]))
      .map(({ id }) => [id, typeof given[id] === 'string' ? text(given[id], 500) : given[id]]),
  )
}

function readQuestion(value: unknown, taken: Set<string>): Question {
  const given = record(value)
  const type = TYPES.find(name => name === given.type) ?? 'text'
  let id = text(given.id, 12)
  // By chance, not counted: answers name their question by its id, also long after it was deleted.
  if (!/^q[0-9a-f]+$/.test(id) || taken.has(id)) id = `q${randomBytes(5).toString('hex')}`
  taken.add(id)
  const question: Question = { id, type, q: text(given.q, 200) }
  if (type === 'choice') {
    const opts = list(given.opts, 40).map(option => text(option, 100))
    question.opts = [...new Set(opts.filter(Boolean))]
  }
  return question
}

/** The arcade server: profiles, leaderboards, the play log, and what the owner arranges for everyone. */
export const arcade: Actions = {
  anyone: {
    hello: ({ db, me }) =>
      ok({
        config: db.setting('config', CONFIG),
        news: db.setting('news', NO_NEWS),
        survey: db.setting('survey', NO_SURVEY),
        // No owner PIN here: the owner's rights are never locked.
        ...(me && { me: { admin: isOwner(me), locked: false } }),
      }),

    play({ db, me, body, now }) {
      const game = gameId(body.g)
      if (!game) return refuse(400, 'Unknown game.')
      db.run('insert into counts values (?, 1) on conflict (game) do update set plays = plays + 1', game)
      db.run('insert into plays (t, name, game) values (?, ?, ?)', seconds(now), me?.name ?? 'guest', game)
      db.run('delete from plays where id <= (select max(id) from plays) - ?', PLAY_LOG)
      return ok()
    },

    top: ({ db, body }) => ok({ top: board(db, gameId(body.g)) }),

    survey(call) {
      const { db, me, body, now } = call
      const survey = db.setting('survey', NO_SURVEY)
      if (!survey.open) return refuse(403, 'The survey is closed.')
      const name = me?.name ?? text(body.guest, 16)
      const answers = answersTo(survey.qs, record(body.answers))
      if (!name || !Object.keys(answers).length) return refuse(400, 'Answer at least one question.')
      const account = me ? 1 : 0
      const lately = db.one(
        'select 1 from answers where name = ? and account = ? and t > ?',
        name,
        account,
        seconds(now) - HOUR,
      )
      if (lately || call.tooMany('survey', SURVEYS)) return refuse(429, 'You answered already.')
      db.run(
        'insert into answers (name, account, t, answers, questions) values (?, ?, ?, ?, ?)',
        name,
        account,
        seconds(now),
        JSON.stringify(answers),
        JSON.stringify(survey.qs),
      )
      return ok()
    },
  },

  players: {
    me({ db, me }) {
      const { time, games, avatar, color } = me
      const profile: Profile = { best: JSON.parse(me.best), favs: JSON.parse(me.favs), time, games, avatar, color }
      return ok({ profile, banned: isBanned(db, me.name) })
    },

    /** Changes the fields that were sent and leaves the others as they are. */
    mesave({ db, me, body }) {
      const best = withBests(me, scoresOf(body.best))
      const favs = Array.isArray(body.favs) ? JSON.stringify(gameIds(body.favs, MOST_GAMES)) : me.favs
      const avatar = text(body.avatar, 16) || me.avatar
      const color = /^#[0-9a-f]{6}$/i.test(text(body.color, 9)) ? text(body.color, 9) : me.color
      db.run(
        'update accounts set best = ?, favs = ?, avatar = ?, color = ? where name = ?',
        best,
        favs,
        avatar,
        color,
        me.name,
      )
      return ok()
    },

    score({ db, me, body, now }) {
      const game = gameId(body.g)
      const [entry] = scoresOf({ [game]: body.s })
      if (!entry) return refuse(400, 'That is no score.')
      db.run(
        'update accounts set best = ?, time = time + ?, games = games + 1 where name = ?',
        withBests(me, [entry]),
        whole(body.secs, 0, 86_400),
        me.name,
      )
      if (isBanned(db, me.name)) return ok({ top: board(db, game), rank: 0 })
      db.run(
        `insert into scores values (?, ?, ?, ?) on conflict (name, game) do update
         set score = excluded.score, t = excluded.t where excluded.score > score`,
        me.name,
        game,
        entry[1],
        seconds(now),
      )
      const { rank } = db.one<{ rank: number }>(
        `select count(*) as rank from scores s join scores mine on mine.game = s.game and mine.name = ?
         where s.game = ? and s.name not in (select name from bans)
         and (s.score > mine.score or (s.score = mine.score and s.t < mine.t) or s.name = mine.name)`,
        me.name,
        game,
      )!
      return ok({ top: board(db, game), rank })
    },
  },

  owner: {
    newsset({ db, body, now }) {
      const id = Math.max(seconds(now), db.setting('news', NO_NEWS).id + 1)
      return ok({ news: db.set<News>('news', { id, text: text(body.text, 300) }) })
    },

    cfgset({ db, body }) {
      const config = { ...db.setting('config', CONFIG) }
      if (body.featured) config.featured = gameIds(body.featured, 2)
      if (body.hidden) config.hidden = gameIds(body.hidden, MOST_GAMES)
      if (typeof body.gotd === 'string') config.gotd = gameId(body.gotd)
      if (body.names) {
        const names = Object.entries(record(body.names)).slice(0, 2000)
        config.names = Object.fromEntries(
          names.map(([name, id]) => [text(name, 40), gameId(id)]).filter(([name, id]) => name && id),
        )
      }
      return ok({ config: db.set('config', config) })
    },

    surveyget: ({ db }) => ok({ survey: db.setting('survey', NO_SURVEY) }),

    surveyset({ db, body }) {
      const taken = new Set<string>()
      const qs = list(body.qs, 50).map(question => readQuestion(question, taken))
      const empty = qs.findIndex(({ q, opts }) => !q || opts?.length === 0)
      if (empty >= 0) return refuse(400, `Question ${empty + 1} is not finished.`)
      return ok({ survey: db.set<Survey>('survey', { open: body.open === true, title: text(body.title, 60), qs }) })
    },

    answers({ db }) {
      type Row = { id: number; name: string; account: number; t: number; answers: string; questions: string }
      const rows = db.all<Row>('select * from answers order by id desc')
      return ok({
        answers: rows.map(row => ({
          id: row.id,
          n: row.name,
          acct: row.account === 1,
          t: row.t,
          a: JSON.parse(row.answers),
          qs: JSON.parse(row.questions),
        })),
      })
    },

    answerdel({ db, body }) {
      if (body.all === true) db.run('delete from answers')
      else db.run('delete from answers where id = ?', Number(body.id) || 0)
      return ok()
    },

    plays({ db }) {
      const counts = db.all<{ game: string; plays: number }>('select game, plays from counts')
      return ok({
        counts: Object.fromEntries(counts.map(({ game, plays }) => [game, plays])),
        log: db.all('select t, name as n, game as g from plays order by id desc'),
      })
    },

    players({ db }) {
      const players = new Map<string, { n: string; t: number; games: Record<string, number> }>()
      const rows = db.all<{ name: string; game: string; score: number; t: number }>('select * from scores order by t')
      for (const { name, game, score, t } of rows) {
        players.set(name, { n: name, t, games: { ...players.get(name)?.games, [game]: score } })
      }
      const bans = db.all<{ name: string }>('select name from bans')
      return ok({ players: [...players.values()], bans: bans.map(({ name }) => name) })
    },

    ban({ db, body }) {
      const name = text(body.target, 16)
      if (!name) return refuse(400, 'Type a name.')
      db.run(body.on === true ? 'insert or ignore into bans values (?)' : 'delete from bans where name = ?', name)
      return ok()
    },

    scoredel({ db, body }) {
      const name = text(body.target, 16)
      if (body.g === undefined) db.run('delete from scores where name = ?', name)
      else db.run('delete from scores where name = ? and game = ?', name, gameId(body.g))
      return ok()
    },
  },
}
