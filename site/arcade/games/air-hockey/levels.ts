export type Level = {
  name: string
  /** The rival's speed in pixels a second. */
  sp: number
  /** Seconds between two looks at the puck, and by how many pixels each may be wrong. */
  react: number
  err: number
  /** A mallet never sends the puck off faster than this, in pixels a second. */
  maxv: number
  col: string
  /** Gets faster while it is behind. */
  pro?: true
}

export const LEVELS: readonly Level[] = [
  { name: 'Easy', sp: 380, react: 0.22, err: 46, maxv: 1000, col: '#5be37d' },
  { name: 'Normal', sp: 540, react: 0.12, err: 22, maxv: 1150, col: '#ffd36b' },
  { name: 'Hard', sp: 780, react: 0.04, err: 6, maxv: 1320, col: '#ff5a8a' },
  { name: 'Pro', sp: 900, react: 0.02, err: 3, maxv: 1450, col: '#c58bff', pro: true },
]
export const HARD = 2
export const PRO = 3
