/**
 * The frame of the games that open with a setup screen (backgammon, ludo, dominoes …): settings, statistics, the way into
 * a game and its end. A game describes itself in a `SetupGame` and gives back `{ ...table.instance, update, draw }`. Its
 * update calls `table.ending.step`; the last thing it draws is the setup screen or the ending.
 */
import type { Env, GameInstance, KeyInfo, PointerInfo } from '../../contract'
import { inside, type Rect } from '../basics/geometry'
import { makeEnding, type Result, VERDICTS } from './ending'
import { makeUI } from './panel'
import { makeSetup, type SetupPlan } from './setup'
import { makeStats, type Tally } from './stats'

export type SetupGame<Cfg> = Omit<SetupPlan<Cfg>, 'record'> & {
  /** What the statistics keep apart, and what they say of the chosen setup. */
  setupKey(cfg: Readonly<Cfg>): string
  record(cfg: Cfg, tally: Tally): string
  /** No setup screen is up. */
  playing(): boolean
  begin(): void
  /** The "New" button, which leads back to the setup screen. */
  newAt: Rect
  leave(): void
  /** Any other press while a game is on that isn't decided. */
  tap(x: number, y: number, e: PointerInfo): void
  /** Presses while a game is on, with their repeats. */
  key?(code: string, e: KeyInfo): void
}

/** Write the type at the variable: the game's functions speak of the table before it is there. */
export type SetupTable<Cfg extends object> = ReturnType<typeof makeSetupGame<Cfg>>

export function makeSetupGame<Cfg extends object>(env: Env, game: SetupGame<Cfg>) {
  const ui = makeUI(env)
  const stats = makeStats(env)
  const ending = makeEnding(env, ui)
  const setup = makeSetup(env, ui, { ...game, record: cfg => game.record(cfg, stats.get(game.setupKey(cfg))) })

  /** The settings that the running game started with: what is picked later counts from the next game on, or is amended. */
  let match: Readonly<Cfg> = { ...setup.cfg }

  function begin() {
    match = { ...setup.cfg }
    game.begin()
  }

  /** Back to the setup screen, unless that brings a result. */
  function leave() {
    if (env.finish?.() || ending.decided) return
    env.fx.clear()
    game.leave()
  }

  /** Counts the result, and ends the round `pause` seconds later. */
  function finish(outcome: keyof typeof VERDICTS, words: Partial<Result>, pause: number, wait = 0) {
    stats.add(game.setupKey(match), outcome === 'win' ? 'w' : outcome === 'draw' ? 'd' : 'l')
    ending.decide({ ...VERDICTS[outcome], ...words }, pause, wait)
    if (outcome === 'win') {
      env.sfx('win')
      env.fx.flash('#fff', 0.15)
    } else if (outcome === 'loss') env.sfx('die')
  }

  const pointer: GameInstance['pointer'] = (type, x, y, e) => {
    ui.follow(type, x, y, e)
    if (type !== 'down') return
    if (game.playing()) {
      if (inside(game.newAt, x, y)) leave()
      else if (!ending.decided) game.tap(x, y, e)
    } else if (setup.tap(x, y)) {
      env.sfx('score')
      begin()
    }
  }

  function key(code: string, down: boolean, e: KeyInfo) {
    if (!down) return
    if (game.playing()) game.key?.(code, e)
    else if (!e.repeat && (code === 'Enter' || code === 'Space')) {
      setup.save()
      begin()
    }
  }

  return {
    ui,
    cfg: setup.cfg,
    get match() {
      return match
    },
    /** The running game counts under these settings from now on. */
    amend(change: Partial<Cfg>) {
      match = { ...match, ...change }
    },
    /** After a change of `cfg` beside the setup screen. */
    save: setup.save,
    ending,
    leave,
    finish,
    drawSetup: setup.draw,
    instance: { pointer, key, decided: () => ending.decided } satisfies GameInstance,
  }
}
