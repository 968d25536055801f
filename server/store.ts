import Database from 'libsql'

/** The newest of these are kept. */
export const PLAY_LOG = 500
export const BACKUPS = 10

const SCHEMA = `
create table if not exists accounts (
  name text primary key collate nocase, salt text not null, password text not null,
  real text not null default '', coins integer not null default 0,
  blocked integer not null default 0, frozen integer not null default 0,
  best text not null default '{}', favs text not null default '[]', avatar text not null default '🙂',
  color text not null default '#4fd1ff', time integer not null default 0, games integer not null default 0
);
create table if not exists tokens (hash text primary key, name text not null collate nocase);
create table if not exists badges (name text not null collate nocase, text text not null, color text not null);
create table if not exists mail (id integer primary key, name text not null collate nocase, msg text not null);
create table if not exists earned (
  name text not null collate nocase, game text not null, day integer not null, coins integer not null,
  primary key (name, game, day)
);
create table if not exists money (
  name text not null collate nocase, game text not null, amount integer not null, label text not null,
  t integer not null, primary key (name, game)
);
create table if not exists codes (code text primary key collate nocase, coins integer not null);
create table if not exists redeemed (
  name text not null collate nocase, code text not null collate nocase, primary key (name, code)
);
create table if not exists bought (name text not null collate nocase, what text not null, primary key (name, what));
create table if not exists polled (name text primary key collate nocase, answers text not null);
create table if not exists saves (
  name text not null collate nocase, game text not null, save text, t integer not null, gift integer not null default 0,
  primary key (name, game)
);
create table if not exists backups (
  id integer primary key, name text not null collate nocase, game text not null, save text not null, t integer not null
);
create index if not exists backups_by_save on backups (name, game);
create table if not exists settings (name text primary key, value text not null);
create table if not exists passes (hash text primary key);

create table if not exists scores (
  name text not null collate nocase, game text not null, score real not null, t integer not null,
  primary key (name, game)
);
create index if not exists scores_by_game on scores (game, score desc, t);
create table if not exists bans (name text primary key collate nocase);
create table if not exists counts (game text primary key, plays integer not null);
create table if not exists plays (id integer primary key, t integer not null, name text not null, game text not null);
create table if not exists answers (
  id integer primary key, name text not null collate nocase, account integer not null, t integer not null,
  answers text not null, questions text not null
);
`

type Value = string | number | null
export type Store = ReturnType<typeof openStore>

/** Opens the database of one area, in memory when no file is named. Values reach a statement only by its ?s. */
export function openStore(file = ':memory:') {
  const db = new Database(file)
  db.pragma('journal_mode = wal')
  // Beside that log a power cut can take the last moments, but never spoils the file.
  db.pragma('synchronous = normal')
  // A command of the owner may write while the server runs.
  db.pragma('busy_timeout = 5000')
  db.exec(SCHEMA)

  const all = <Row>(sql: string, ...values: Value[]) => db.prepare(sql).all(...values) as Row[]
  const run = (sql: string, ...values: Value[]): number => db.prepare(sql).run(...values).changes
  return {
    all,
    one: <Row>(sql: string, ...values: Value[]): Row | undefined => all<Row>(sql, ...values)[0],
    /** Gives the number of rows changed. */
    run,
    /** Everything the function writes is kept, or nothing when it throws. */
    atomic: <Result>(work: () => Result): Result => db.transaction(work).immediate(),
    setting<Kind>(name: string, fallback: Kind): Kind {
      const row = all<{ value: string }>('select value from settings where name = ?', name)[0]
      return row ? JSON.parse(row.value) : fallback
    },
    set<Kind>(name: string, value: Kind): Kind {
      run('insert or replace into settings values (?, ?)', name, JSON.stringify(value))
      return value
    },
    close: () => db.close(),
  }
}
