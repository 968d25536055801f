/** A board in play that is kept: it makes sense only as a whole, so of two devices' boards the later one stays. */
import type { Env } from '../../contract'

/**
 * Save a board only when the player has changed it: one that is merely looked at, or left open, would count as newer than
 * the one played on elsewhere. `reopen` puts the kept board on the table when that comes from another device or tab.
 */
export function makeKeptBoard(env: Pick<Env, 'load' | 'save' | 'onArrival'>, reopen: () => void) {
  let key = ''
  let seen = ''
  const look = () => {
    const board = env.load(key) ?? null
    const text = JSON.stringify(board)
    const isNew = text !== seen
    seen = text
    return { board, isNew }
  }
  env.onArrival?.(() => {
    const { board, isNew } = look()
    // One that was solved or given up elsewhere leaves the table as it is.
    if (isNew && board) reopen()
  })
  return {
    /** What is kept under this key, which is the one in play from now on. */
    open(next: string): unknown {
      key = next
      return look().board
    },
    /** `null`: there is nothing to come back to. */
    save(board: object | null) {
      env.save(key, board)
      look()
    },
  }
}
