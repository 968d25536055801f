/** For games of speed: the same play however many frames a second the screen shows. */

/** Seconds of a frame at 60 a second: no shot flies farther between two tests for a hit. */
const FRAME = 1 / 60

/** Cuts a long step into equal ones of at most a sixtieth of a second. A decided game lets the last of them pass. */
export function inFrames(dt: number, step: (dt: number) => void) {
  const count = Math.max(1, Math.ceil(dt / FRAME - 0.01))
  for (let i = 0; i < count; i++) step(dt / count)
}

/** The share of a gap to close in `dt`: `rate / 60` in a frame at 60 a second, and the same motion at any other rate. */
export function closing(rate: number, dt: number): number {
  return 1 - (1 - rate * FRAME) ** (dt / FRAME)
}

/** Lets a body fall for `dt`. With the mean speed of the step a jump is equally high at any frame rate. */
export function drop(body: { y: number; vy: number }, gravity: number, dt: number) {
  body.y += (body.vy + (gravity * dt) / 2) * dt
  body.vy += gravity * dt
}
