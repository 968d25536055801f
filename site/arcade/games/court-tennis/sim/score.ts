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

export function pointTo(match: Match, side: Side): Outcome {
  if (match.over) return 'over'
  const rival = other(side)
  match.pts[side]++
  const won = match.pts[side] >= (match.tiebreak ? 7 : 4) && match.pts[side] >= match.pts[rival] + 2
  if (!won) {
    // One serve first, then two each.
    if (match.tiebreak)
      match.server = Math.floor((match.pts[0] + match.pts[1] + 1) / 2) % 2 ? other(match.tbFirst) : match.tbFirst
    return 'point'
  }
  match.games[side]++
  if (!match.tiebreak) match.pts = [0, 0]
  const enough =
    match.fmt === 'short'
      ? match.games[side] >= 3
      : match.games[side] >= 6 && match.games[side] >= match.games[rival] + 2
  if (match.tiebreak || enough) {
    match.over = true
    match.winner = side
    return 'match'
  }
  match.server = other(match.server)
  if (match.fmt === 'set' && match.games[0] === 6 && match.games[1] === 6) {
    match.tiebreak = true
    match.tbFirst = match.server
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
