import { finite, isRecord } from '../../kit/basics/saved'
import { state } from './state'

/** The stored speed within its bounds; 0 and anything but a number count as 1. */
function speedWithin(stored: unknown, min: number, max: number): number {
  return Math.max(min, Math.min(max, finite(stored, 1) || 1))
}

export type OwnerPerks = { unlockAll: boolean; speed: number }

export function ownerPerks(): OwnerPerks {
  const stored = Arcade.store.get('perks')
  const { unlockAll, speed } = isRecord(stored) ? stored : {}
  return { unlockAll: unlockAll === true, speed: speedWithin(speed, 0.25, 2) }
}

/** The running game follows at once. Level Passes are no matter of this: the runtime adds them per game. */
export function applyPerks() {
  const { perks, store } = Arcade
  const own = ownerPerks()
  perks.tesmar = state.admin
  perks.unlockAll = state.admin && own.unlockAll
  if (state.admin) perks.speed = own.speed
  else perks.speed = Arcade.owns('slowmo') ? speedWithin(store.get('slowmoSpeed'), 0.5, 1) : 1
}
