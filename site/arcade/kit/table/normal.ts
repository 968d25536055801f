/** The Normal edition of the table kit. A game imports `makeUI` and `DIFF_NAMES` from here or from medium. */
import type { Env } from '../../contract'
import { makePanel } from './panel'

export const DIFF_NAMES = ['Easy', 'Normal', 'Hard']

export const makeUI = (env: Env) => makePanel(env, DIFF_NAMES)
