import { readFileSync } from 'node:fs'
import { renewSave } from '../site/arcade/app/progress/pack'
import { OWNER } from '../site/settings'
import { isPassword, newToken, setPassword } from './login'
import { isSave, keepCopy, MOST_SAVE } from './saves'
import { AREAS, type Site } from './site'
import type { Store } from './store'

type Command = { usage: string; does: string; run(db: Store, args: string[]): string | undefined }

const mark =
  (column: 'blocked' | 'frozen', value: 0 | 1, done: string) =>
  (db: Store, [name]: string[]) =>
    name && db.run(`update accounts set ${column} = ? where name = ?`, value, name) ? `${name} is ${done}.` : undefined

const lock = (on: boolean, done: string) => (db: Store) => {
  db.set('locked', on)
  return done
}

function readSave(file: string): string | undefined {
  try {
    return readFileSync(file, 'utf8')
  } catch {
    return undefined
  }
}

/** What only someone at the server's machine may do. A command gives its result, or nothing when it found nothing to do. */
const COMMANDS: Record<string, Command> = {
  owner: {
    usage: 'owner [password]',
    does: "makes the owner's account, or gives it a new password",
    run(db, [pw]) {
      if (!isPassword(pw)) return 'Nothing done: a password has 6 to 100 characters.'
      setPassword(db, OWNER, pw)
      db.run("update accounts set real = 'The owner' where name = ?", OWNER)
      return `The owner's account: ${OWNER}, password ${pw}`
    },
  },
  code: {
    usage: 'code <code> <coins>',
    does: 'makes a gift code',
    run(db, [code, coins]) {
      if (!code || !(Number(coins) > 0)) return undefined
      db.run('insert or replace into codes values (?, ?)', code.slice(0, 16), Math.floor(Number(coins)))
      return `${code.slice(0, 16)} gives ${Math.floor(Number(coins))} coins, once to each player.`
    },
  },
  banner: {
    usage: 'banner [text]',
    does: "shows a message on the site's pages, or takes it down",
    run(db, words) {
      const text = words.join(' ')
      db.set('banner', { on: text !== '', text, color: 'yellow' })
      return text ? 'The banner is up.' : 'The banner is down.'
    },
  },
  block: { usage: 'block <player>', does: 'no coins, survey or codes', run: mark('blocked', 1, 'blocked') },
  unblock: { usage: 'unblock <player>', does: 'undoes it', run: mark('blocked', 0, 'no longer blocked') },
  thaw: { usage: 'thaw <player>', does: 'undoes the freeze switch', run: mark('frozen', 0, 'no longer frozen') },
  save: {
    usage: 'save <player> <file>',
    does: "makes a save pack the player's arcade progress",
    run(db, [player, file]) {
      if (!file || !db.one('select 1 from accounts where name = ?', player)) return undefined
      const save = readSave(file)
      if (save === undefined) return `Nothing done: ${file} can't be read.`
      if (save.length > MOST_SAVE || !isSave('arcade', save)) return `Nothing done: ${file} is no save pack.`
      keepCopy(db, player, 'arcade', renewSave(save), Date.now(), true)
      return `${player} gets that progress.`
    },
  },
  lock: { usage: 'lock', does: 'closes the whole site', run: lock(true, 'The site is locked.') },
  unlock: { usage: 'unlock', does: 'opens it again', run: lock(false, 'The site is open.') },
}

/** Runs a command in both areas and gives the line to print. */
export function runCommand(site: Site, [name, ...args]: string[]): string {
  const command = Object.hasOwn(COMMANDS, name) && COMMANDS[name]
  if (!command) {
    const lines = Object.values(COMMANDS).map(({ usage, does }) => `  npm start -- ${usage.padEnd(22)} ${does}`)
    return ['The commands:', ...lines].join('\n')
  }
  if (name === 'owner') args[0] ??= newToken().slice(0, 12)
  const results = AREAS.map(area => site.areas[area].atomic(() => command.run(site.areas[area], args)))
  return results.find(Boolean) ?? `Nothing done. npm start -- ${command.usage}`
}
