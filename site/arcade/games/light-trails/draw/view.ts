import type { Best } from '../../../kit/play/hud'

/** What only the screen knows; times in seconds. */
export type View = { t: number; hintT: number; best: Best }
