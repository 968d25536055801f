/** Where things are on the screen. */
import { ease, lerp } from '../../../kit/basics/ease'
import type { Point } from '../../../kit/basics/geometry'
import type { Game } from '../rules'

export const W = 800
export const H = 600
export const WATER = 330
export const DECK = WATER - 72
export const TIP: Point = { x: 168, y: 196 }

export const bobX = ({ power }: Pick<Game, 'power'>) => 230 + 520 * power

/** The rod bends down under the tension and leans back for a throw, which whips it forward. */
export function rodEnd({ phase, fight, meter, meterOn, st }: Game): Point {
  const whip = phase === 'fly' ? Math.max(0, 1 - st / 0.3) : 0
  const bend = phase === 'reel' ? 30 * fight.tension : 0
  return { x: TIP.x + 26 * whip, y: TIP.y + bend - (meterOn ? 20 * meter : 0) + 24 * whip }
}

/** The hooked fish; in its first moments it pulls away from where the bobber lay. */
export function fishAt(game: Game, { t, hookT }: { t: number; hookT: number }): Point {
  const { dist, running } = game.fight
  const far = Math.max(0, dist)
  const k = ease(hookT / 0.5)
  return {
    x: lerp(bobX(game), 205 + 560 * far + Math.sin(7 * t) * (running ? 14 : 4), k),
    y: lerp(WATER + 24, WATER + 50 + 80 * far + 10 * Math.sin(3 * t), k),
  }
}
