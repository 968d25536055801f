import type { AccountRecord, Badge, Banner, Money } from '../site/acct/api'
import { cleanReal, realProblem } from '../site/lib/real-name'
import { type Actions, gameId, list, ok, type PlayerCall, refuse, text, whole } from './action'
import { hashToken, isOwner, signOutEverywhere } from './login'
import { saves } from './saves'
import type { Store } from './store'

/** Coins that a game pays at once and in a day. */
const AT_ONCE = 50
const A_DAY = 200
const DAY = 86_400_000
const MOST_COINS = 1_000_000
const GUESSES = 10

const SURVEY = {
  title: 'What do you like?',
  reward: 25,
  qs: [
    { q: 'What do you play most?', type: 'pick', opts: ['Action', 'Puzzles', 'Boards and cards', 'Sports'] },
    { q: 'Which game is missing here?', type: 'text' },
  ],
}
const COLORS = ['cyan', 'pink', 'yellow', 'green', 'orange']
const NO_BANNER: Banner = { on: false, text: '', color: 'yellow' }

const needReal = refuse(428, 'Type your real name first.')

/** Why this account's coins and codes rest, or nothing. */
const barred = ({ me }: PlayerCall) =>
  me.blocked
    ? refuse(423, 'You are blocked by the owner.')
    : me.frozen
      ? refuse(423, 'This account is frozen.')
      : undefined

function moneyOf({ db, me }: PlayerCall): Money {
  const rows = db.all<{ game: string; amount: number; label: string; t: number }>(
    'select game, amount, label, t from money where name = ?',
    me.name,
  )
  return Object.fromEntries(rows.map(row => [row.game, { a: row.amount, l: row.label, t: row.t }]))
}

function accountRecord(call: PlayerCall): AccountRecord {
  const { db, me } = call
  const { coins } = db.one<{ coins: number }>('select coins from accounts where name = ?', me.name)!
  return {
    coins,
    badges: db.all<Badge>('select text, color from badges where name = ?', me.name),
    blocked: me.blocked === 1,
    owner: isOwner(me),
    banner: db.setting('banner', NO_BANNER),
    survey: { ...SURVEY, open: true, done: !!db.one('select 1 from polled where name = ?', me.name) },
    money: moneyOf(call),
    mail: [],
    needReal: me.real === '',
  }
}

/** Adds coins, or takes them when below 0, and gives the new balance. */
function pay(db: Store, name: string, coins: number): number {
  db.run('update accounts set coins = max(0, min(?, coins + ?)) where name = ?', MOST_COINS, coins, name)
  return db.one<{ coins: number }>('select coins from accounts where name = ?', name)!.coins
}

/** The site account server: coins, codes, mail, real names and, from their own file, the cloud saves. */
export const account: Actions = {
  anyone: {
    info: ({ db }) => ok({ banner: db.setting('banner', NO_BANNER), survey: { ...SURVEY, open: true, done: false } }),

    lockstate: ({ db, pass }) =>
      ok({ on: db.setting('locked', false), me: !!db.one('select 1 from passes where hash = ?', hashToken(pass)) }),

    // Also for a token that has ended already: signing out twice is no mistake.
    logout({ db, me }) {
      if (me) signOutEverywhere(db, me.name)
      return ok()
    },
  },

  players: {
    me(call) {
      const mail = call.db.all<{ msg: string }>('select msg from mail where name = ? order by id desc', call.me.name)
      if (call.body.readMail !== true) return ok(accountRecord(call))
      call.db.run('delete from mail where name = ?', call.me.name)
      return ok({ ...accountRecord(call), mail })
    },

    real({ db, me, body }) {
      const real = cleanReal(text(body.real, 100))
      const problem = realProblem(real)
      if (problem) return refuse(400, problem)
      db.run('update accounts set real = ? where name = ?', real, me.name)
      return ok()
    },

    earn(call) {
      const { db, me, body, now } = call
      const game = gameId(body.game)
      if (!game) return refuse(400, 'Unknown game.')
      if (!me.real) return needReal
      const no = barred(call)
      if (no) return no
      const day = Math.floor(now / DAY)
      const paid = db.one<{ coins: number }>(
        'select coins from earned where name = ? and game = ? and day = ?',
        me.name,
        game,
        day,
      )
      const got = Math.min(whole(body.coins, 0, AT_ONCE), A_DAY - (paid?.coins ?? 0))
      db.run(
        `insert into earned values (?, ?, ?, ?)
         on conflict (name, game, day) do update set coins = coins + excluded.coins`,
        me.name,
        game,
        day,
        got,
      )
      return ok({ coins: pay(db, me.name, got), got })
    },

    buy(call) {
      const { db, me, body } = call
      const price = whole(body.coins, 0, MOST_COINS)
      if (!me.real) return needReal
      const no = barred(call)
      if (no) return no
      if (price === 0) return refuse(400, 'That has no price.')
      // The arcade sells every item once: who asks again has never heard that it is paid.
      const what = body.game === 'arcade' && text(body.what, 100)
      const receipt = what && `${what} ${price}`
      if (receipt && db.one('select 1 from bought where name = ? and what = ?', me.name, receipt))
        return ok({ coins: me.coins, spent: price })
      if (me.coins < price) return refuse(402, 'Not enough Lumen Coins.')
      if (receipt) db.run('insert into bought values (?, ?)', me.name, receipt)
      return ok({ coins: pay(db, me.name, -price), spent: price })
    },

    redeem(call) {
      const { db, me, body } = call
      if (!me.real) return needReal
      const no = barred(call)
      if (no) return no
      if (call.tooMany('code', GUESSES)) return refuse(429, 'Too many tries. Wait 5 minutes.')
      const code = text(body.code, 16)
      const gift = db.one<{ coins: number }>('select coins from codes where code = ?', code)
      if (!gift) return refuse(404, 'That code does not work.')
      if (!db.run('insert or ignore into redeemed values (?, ?)', me.name, code))
        return refuse(409, 'You used that code already.')
      pay(db, me.name, gift.coins)
      return ok(accountRecord(call))
    },

    answer(call) {
      const { db, me, body } = call
      if (!me.real) return needReal
      const no = barred(call)
      if (no) return no
      const answers = list(body.answers, SURVEY.qs.length).map(answer => text(answer, 300))
      if (answers.filter(Boolean).length < SURVEY.qs.length) return refuse(400, 'Answer every question.')
      if (!db.run('insert or ignore into polled values (?, ?)', me.name, JSON.stringify(answers)))
        return refuse(409, 'You did the survey already.')
      pay(db, me.name, SURVEY.reward)
      return ok(accountRecord(call))
    },

    money(call) {
      const { db, me, body, now } = call
      const game = gameId(body.game)
      if (!game) return refuse(400, 'Unknown game.')
      db.run(
        'insert or replace into money values (?, ?, ?, ?, ?)',
        me.name,
        game,
        whole(body.amount, 0, Number.MAX_SAFE_INTEGER),
        text(body.label, 20) || 'coins',
        Math.floor(now / 1000),
      )
      return ok({ money: moneyOf(call) })
    },

    /** Only a command on the server's machine undoes it. */
    freeze({ db, me }) {
      db.run('update accounts set frozen = 1 where name = ?', me.name)
      return ok()
    },

    ...saves,
  },

  owner: {
    o_give({ db, me, body }) {
      const coins = whole(body.coins, -MOST_COINS, MOST_COINS)
      const badge = text(body.badge, 24)
      const note = text(body.note, 120)
      if (!coins && !badge && !note) return refuse(400, 'There is nothing to give.')
      const names = body.everyone
        ? db.all<{ name: string }>('select name from accounts')
        : db.all<{ name: string }>('select name from accounts where name = ?', text(body.target, 16))
      if (!names.length) return refuse(404, 'No player has that name.')

      const color = COLORS.find(name => name === body.color) ?? 'yellow'
      const parts = [coins && `${coins > 0 ? '+' : ''}${coins} Lumen Coins`, badge && `the badge "${badge}"`, note]
      const msg = `♛ ${me.name}: ${parts.filter(Boolean).join(' · ')}`
      for (const { name } of names) {
        pay(db, name, coins)
        if (badge) db.run('insert into badges values (?, ?, ?)', name, badge, color)
        db.run('insert into mail (name, msg) values (?, ?)', name, msg)
      }
      return ok()
    },
  },
}
