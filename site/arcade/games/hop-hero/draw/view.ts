import type { Env } from '../../../contract'
import type { Picture } from '../../../kit/basics/draw'
import type { Strips } from './tiles'

/** What painting needs beside the game, and what it keeps painted. */
export type View = Pick<Env, 'text' | 'getScore' | 'perks'> & { strips: Strips; darkness?: Picture }

export const makeView = ({ text, getScore, perks }: Env): View => ({
  text,
  getScore,
  perks,
  strips: { edits: 0, painted: new Map() },
})
