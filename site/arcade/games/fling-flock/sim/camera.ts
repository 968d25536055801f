import { clamp } from '../../../kit/basics/number'
import type { Point } from './body'
import type { Camera, Game } from './game'

export const W = 960
export const H = 540
/** Screen pixels for each pixel of the world. */
export const ZOOM = 0.8
/** The ground line's height on the screen while the camera is level. */
export const GSY = 492
/** Seconds: the fort is shown, the view pans to the sling, the player aims. */
const SHOW_FORT = 1
const PAN = 1.4
export const INTRO = 2.5
/** Seconds after the clear: the view sets off for the spare puffs, and they turn into points. */
const TO_SPARES = 0.5
export const COUNT_SPARES = 1.2

export const toWorld = (cam: Camera, sx: number, sy: number): Point => ({
  x: sx / ZOOM + cam.x,
  y: (sy - GSY) / ZOOM + cam.y,
})

/** The view's right edge meets the level's right end. */
export const maxCamX = ({ levelW }: Game) => Math.max(0, levelW - W / ZOOM)

export function updateCamera(game: Game, dt: number) {
  const { mode, cam } = game
  if (mode === 'intro') {
    game.introT += dt
    const k = clamp((game.introT - SHOW_FORT) / PAN, 0, 1)
    cam.x = maxCamX(game) * (1 - k * k * (3 - 2 * k))
    cam.y = 0
    if (game.introT >= INTRO) game.mode = 'aim'
    return
  }
  game.camT = findTarget(game)
  const share = 1 - Math.exp((mode === 'fly' ? -6 : -3) * dt)
  cam.x += (game.camT.x - cam.x) * share
  cam.y += (game.camT.y - cam.y) * share
}

/** The sling, the fort, or the puff in the air: held left of the middle and below the top edge. */
function findTarget(game: Game): Camera {
  const { mode, clearT, queue, flyT, camT } = game
  const sling = { x: 0, y: 0 }
  const fort = { x: maxCamX(game), y: 0 }
  if (mode !== 'fly' && mode !== 'clear') return game.look ? fort : sling
  if (mode === 'clear' && clearT > (queue.length ? TO_SPARES : COUNT_SPARES)) return sling
  let first: Point | undefined
  for (const b of game.world.bodies) if (b.puff && !(first && first.x >= b.x)) first = b
  if (!first) return flyT > 0.2 ? fort : camT
  return {
    x: clamp(first.x - (0.38 * W) / ZOOM, 0, fort.x),
    y: Math.min(0, first.y + (GSY - 90) / ZOOM),
  }
}
