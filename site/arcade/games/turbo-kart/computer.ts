/** How the rivals drive, and the player's kart after its finish. */
import type { Helpers } from '../../contract'
import { angleBetween, clamp } from '../../kit/basics/number'
import type { Control, Kart } from './karts'
import { beside, sampleAt, type Track } from './tracks'

export function think(kart: Kart, track: Track, dt: number, { rand }: Pick<Helpers, 'rand'>): Control {
  const ahead = kart.idx + Math.max(6, Math.floor(Math.abs(kart.speed) / 30))
  const sample = sampleAt(track, ahead)
  const aim = beside(sample, kart.lane)
  const later = sampleAt(track, ahead + 8)
  const bend = Math.abs(angleBetween(Math.atan2(sample.dy, sample.dx), Math.atan2(later.dy, later.dx)))
  if (rand(0, 1) < 0.3 * dt) kart.lane = rand(-40, 40)
  return {
    gas: bend > 0.5 && kart.speed > 230 ? 0.2 : 1,
    steer: clamp(2.5 * angleBetween(kart.a, Math.atan2(aim.y - kart.y, aim.x - kart.x)), -1, 1),
    drift: false,
  }
}

/** Who has fallen behind the player gets faster, who is far ahead slower. */
export function keepUp(rival: Kart, player: Kart, dt: number) {
  const gap = player.prog - rival.prog
  const change = gap > 300 ? 0.02 : gap < -400 ? -0.02 : 0
  if (change) rival.skill = clamp(rival.skill + change * dt, 0.82, 1.12)
}
