/**
 * The canvases that games paint once and copy in every frame. Some phones refuse a page more canvas beyond a few hundred
 * megabytes and are slow to collect what nobody uses any more, so it is given back by hand.
 */

/** The games opened last: coming back to one of them starts at once. */
const GAMES = 2

type Canvases = WeakRef<HTMLCanvasElement>[]
type Game = { id: string; kept: Map<unknown, unknown>; canvases: Canvases; round: Canvases }

const newGame = (id: string): Game => ({ id, kept: new Map(), canvases: [], round: [] })

let games: Game[] = [newGame('')]
/** What is painted now is kept for further rounds. */
let keeping = false

function giveBack(canvases: Canvases) {
  for (const reference of canvases.splice(0)) {
    const canvas = reference.deref()
    if (canvas) canvas.width = canvas.height = 0
  }
}

export const paintings = {
  openGame(id: string) {
    const game = games.find(game => game.id === id) ?? newGame(id)
    games = [game, ...games.filter(other => other !== game)]
    for (const { canvases, round } of games.splice(GAMES)) for (const list of [canvases, round]) giveBack(list)
  },

  /** No instance of the last round draws any more. */
  beginRound: () => giveBack(games[0].round),

  keep<T>(name: unknown, paint: () => T): T {
    const { kept } = games[0]
    if (!kept.has(name)) {
      const before = keeping
      keeping = true
      try {
        kept.set(name, paint())
      } finally {
        keeping = before
      }
    }
    return kept.get(name) as T
  },

  note(canvas: HTMLCanvasElement) {
    games[0][keeping ? 'canvases' : 'round'].push(new WeakRef(canvas))
  },
}
