import { hasTimes, joinSaves, LONG_AGO, readPack, renewSave } from '../site/arcade/app/progress/pack'
import { type Actions, gameId, ok, type PlayerCall, refuse } from './action'
import { BACKUPS, type Store } from './store'

/** In characters, so that a save in any language may be as long. */
export const MOST_SAVE = 256 * 1024

/** `save` is null after a reset; `t` lives on, so that server times never repeat. */
type Copy = { save: string | null; t: number; gift: number }

const copyOf = (db: Store, name: string, game: string) =>
  db.one<Copy>('select save, t, gift from saves where name = ? and game = ?', name, game)

/** Makes this text the player's copy and gives its server time in milliseconds, later than that of every copy before. */
export function keepCopy(db: Store, name: string, game: string, save: string | null, now: number, gift = false) {
  const old = copyOf(db, name, game)
  const t = Math.max(now, (old?.t ?? 0) + 1)
  db.run('insert or replace into saves values (?, ?, ?, ?, ?)', name, game, save, t, gift ? 1 : 0)
  if (save !== null && save !== old?.save) {
    db.run('insert into backups (name, game, save, t) values (?, ?, ?, ?)', name, game, save, t)
    db.run(
      `delete from backups where name = ?1 and game = ?2 and id not in
       (select id from backups where name = ?1 and game = ?2 order by id desc limit ?3)`,
      name,
      game,
      BACKUPS,
    )
  }
  return t
}

/** The arcade's saves are packs with the best scores in them; every other game's are its own affair. */
export const isSave = (game: string, save: string) => game !== 'arcade' || readPack(save) !== null

const frozen = refuse(423, 'This account is frozen: its saves are not kept.')

/** Every save belongs to a game of the site. */
const ofGame =
  (action: (call: PlayerCall, game: string) => ReturnType<NonNullable<Actions['players']>[string]>) =>
  (call: PlayerCall) => {
    const game = gameId(call.body.game)
    return game ? action(call, game) : refuse(400, 'Unknown game.')
  }

export const saves: Actions['players'] = {
  gsave: ofGame(({ db, me, body, now }, game) => {
    const { save } = body
    if (typeof save !== 'string' || !save) return refuse(400, 'There is no save.')
    // The database would keep the text only up to there.
    if (save.includes('\0')) return refuse(400, 'A save holds no NUL character.')
    if (me.frozen) return frozen
    const old = copyOf(db, me.name, game)
    const refused = (why: string, gift: boolean) =>
      refuse(409, why, { refused: true, save: old?.save ?? null, t: old?.t ?? 0, gift })
    if (old?.gift) {
      // Once is enough: with this answer the device has the owner's copy.
      db.run('update saves set gift = 0 where name = ? and game = ?', me.name, game)
      return refused('The owner changed your save.', true)
    }
    if (!isSave(game, save)) return refused('That is no save of this game.', false)
    // A tab of an older version sends all it has, however outdated: it adds to the copy, then takes it over.
    const isOldTab = game === 'arcade' && !!old && hasTimes(old.save) && !hasTimes(save)
    // Two devices may save at the same time: neither takes anything away from the other.
    const all = game === 'arcade' ? joinSaves(save, isOldTab ? LONG_AGO : now, old) : save
    if (all.length > MOST_SAVE) return refuse(413, 'That save is too big.')
    const t = keepCopy(db, me.name, game, all, now)
    return isOldTab ? refuse(409, 'Newer progress was kept.', { refused: true, save: all, t, gift: false }) : ok({ t })
  }),

  gload: ofGame(({ db, me }, game) => {
    const copy = copyOf(db, me.name, game)
    if (copy?.gift) db.run('update saves set gift = 0 where name = ? and game = ?', me.name, game)
    return ok({ save: copy?.save ?? null, t: copy?.t ?? 0 })
  }),

  gbackups: ofGame(({ db, me }, game) =>
    ok({
      backups: db.all(
        'select id, t, length(save) as size from backups where name = ? and game = ? order by id desc',
        me.name,
        game,
      ),
    }),
  ),

  grestore: ofGame(({ db, me, body, now }, game) => {
    if (me.frozen) return frozen
    const backup = db.one<{ save: string }>(
      'select save from backups where id = ? and name = ? and game = ?',
      Number(body.id) || 0,
      me.name,
      game,
    )
    if (!backup) return refuse(404, 'That backup is gone.')
    // Otherwise the devices would take it for outdated and put their own progress back.
    const save = game === 'arcade' ? renewSave(backup.save) : backup.save
    return ok({ save, t: keepCopy(db, me.name, game, save, now) })
  }),

  /** The old copy stays among the backups. */
  greset: ofGame(({ db, me, now }, game) => {
    if (me.frozen) return frozen
    keepCopy(db, me.name, game, null, now)
    return ok()
  }),
}
