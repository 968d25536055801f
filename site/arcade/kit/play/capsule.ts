/** Power-up capsules: what an enemy or a brick drops, and the player catches. */
import type { Env } from '../../contract'
import { fillBox } from '../basics/draw'
import type { Point } from '../basics/geometry'
import { glow } from '../paint/light'

/** For each letter on a capsule its colour and the text that a catch shows. */
export type PowerUps<Type extends string> = Record<Type, { col: string; label: string }>
export type Capsule<Type extends string> = Point & { type: Type }

/** Lets all capsules fall by `way` pixels. Gives back those that were caught; they and the ones below `floor` are gone. */
export function fall<Type extends string>(
  capsules: Capsule<Type>[],
  way: number,
  floor: number,
  catches: (capsule: Capsule<Type>) => boolean,
): Capsule<Type>[] {
  const caught: Capsule<Type>[] = []
  for (let i = capsules.length - 1; i >= 0; i--) {
    const capsule = capsules[i]
    capsule.y += way
    const taken = catches(capsule)
    if (taken) caught.push(capsule)
    if (taken || capsule.y > floor) capsules.splice(i, 1)
  }
  return caught
}

/** A glowing pill with its letter. */
export function drawCapsule<Type extends string>(
  env: Pick<Env, 'ctx' | 'text'>,
  { x, y, type }: Capsule<Type>,
  kinds: PowerUps<Type>,
  { w = 26, r = 8, size = 12 } = {},
) {
  const { ctx } = env
  glow(ctx, x, y, 0.85 * w, kinds[type].col)
  fillBox(ctx, x - w / 2, y - 9, w, 18, r, kinds[type].col)
  env.text(type, x, y + 1, size, '#111')
}
