/** The player is side 0, the computer side 1. */
export type Side = 0 | 1
export type Format = 'short' | 'set'

export type Match = {
  /** "short": first to three games; "set": one set of six, with a tie-break at 6–6. */
  fmt: Format
  /** Of the current game or tie-break. */
  pts: [number, number]
  games: [number, number]
  tiebreak: boolean
  /** Who served the first point of the tie-break. */
  tbFirst: Side
  /** Who serves the next point. */
  server: Side
  over: boolean
  winner: Side | -1
}

/** What a point has decided; "over" when it came too late to count. */
export type Outcome = 'over' | 'match' | 'game' | 'point'

/** How a count of points is spoken. */
export const CALL = ['0', '15', '30', '40'] as const

export const other = (side: Side): Side => (side ? 0 : 1)

export const newMatch = (fmt: string): Match => ({
  fmt: fmt === 'short' ? 'short' : 'set',
  pts: [0, 0],
  games: [0, 0],
  tiebreak: false,
  tbFirst: 0,
  server: 0,
  over: false,
  winner: -1,
})

export function pointTo(s: Match, w: Side): Outcome {
  if (s.over) return 'over'
  const o = other(w)
  s.pts[w]++
  const won = s.pts[w] >= (s.tiebreak ? 7 : 4) && s.pts[w] >= s.pts[o] + 2
  if (!won) {
    // One serve first, then two each.
    if (s.tiebreak) s.server = Math.floor((s.pts[0] + s.pts[1] + 1) / 2) % 2 ? other(s.tbFirst) : s.tbFirst
    return 'point'
  }
  s.games[w]++
  if (!s.tiebreak) s.pts = [0, 0]
  const enough = s.fmt === 'short' ? s.games[w] >= 3 : s.games[w] >= 6 && s.games[w] >= s.games[o] + 2
  if (s.tiebreak || enough) {
    s.over = true
    s.winner = w
    return 'match'
  }
  s.server = other(s.server)
  if (s.fmt === 'set' && s.games[0] === 6 && s.games[1] === 6) {
    s.tiebreak = true
    s.tbFirst = s.server
  }
  return 'game'
}

export function callScore({ pts: [a, b], tiebreak }: Match, names: readonly [string, string]): string {
  if (tiebreak) return `Tie-break ${a}–${b}`
  if (a >= 3 && b >= 3) return a === b ? 'Deuce' : `Advantage ${names[a > b ? 0 : 1]}`
  return `${CALL[a]}–${CALL[b]}`
}

/** Is the next point served from the right-hand half, as the server sees it? */
export const deuceSide = ({ pts }: Match) => (pts[0] + pts[1]) % 2 === 0
