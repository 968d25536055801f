/** What only the screen knows; times in seconds. */
export type View = { t: number; hintT: number; bestRound: number }
