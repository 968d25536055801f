/** The Medium edition of the table kit. A game imports `makeUI` and `DIFF_NAMES` from here or from normal. */
import type { Env } from '../../contract'
import { makePanel } from './panel'

export const DIFF_NAMES = ['Easy', 'Medium', 'Hard']

export const makeUI = (env: Env) => makePanel(env, DIFF_NAMES)
