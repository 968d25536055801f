/** The settings record `cfg` of a game, saved under "cfg". */
import type { Env } from '../../contract'
import { record } from '../basics/saved'

/** For each field with a fixed choice, the values it may have. */
export type Offered<Cfg> = { [Field in keyof Cfg]?: readonly Cfg[Field][] }

/** The stored settings over the defaults; a stored choice that isn't offered (any more) gives way to the default. */
export function loadSettings<Cfg extends object>(env: Env, defaults: Cfg, offered: Offered<Cfg>): Cfg {
  const cfg = record(env.load('cfg'), defaults)
  for (const field in offered) if (!offered[field]!.includes(cfg[field])) cfg[field] = defaults[field]
  return cfg
}
