/** For tests of worlds that are made by chance: is there a way through, for a player with one button? */

type World<Game> = {
  copy(game: Game): Game
  /** Plays on for as long as the button stays as it is; false when the player is lost. */
  play(game: Game, held: boolean): boolean
  /** Games that give the same text go on as one. */
  like(game: Game): string
}

/** Plays all ways side by side. Gives the games that are still alive after each decision; none left means no way. */
export function* ways<Game>(start: Game, { copy, play, like }: World<Game>): Generator<Game[]> {
  let games = [start]
  while (true) {
    const next = new Map<string, Game>()
    for (const from of games) {
      for (const held of [false, true]) {
        const game = copy(from)
        if (play(game, held)) next.set(like(game), game)
      }
    }
    games = [...next.values()]
    yield games
  }
}
