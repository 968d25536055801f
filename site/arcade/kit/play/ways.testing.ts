/** For tests of worlds that are made by chance: is there a way through? */

type World<Game, Move> = {
  copy(game: Game): Game
  /** Plays on until the next decision; false when the player is lost. */
  play(game: Game, move: Move): boolean
  /** Games that give the same text go on as one. */
  like(game: Game): string
}

/** Plays all ways side by side. Gives the games that are still alive after each decision; none left means no way. */
export function* ways<Game, Move>(
  start: Game,
  { copy, play, like }: World<Game, Move>,
  moves: readonly Move[],
): Generator<Game[]> {
  let games = [start]
  while (true) {
    const next = new Map<string, Game>()
    for (const from of games) {
      for (const move of moves) {
        const game = copy(from)
        if (play(game, move)) next.set(like(game), game)
      }
    }
    games = [...next.values()]
    yield games
  }
}
