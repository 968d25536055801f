import { clamp } from '../../../kit/basics/number'
import { type Ball, fly, HALF_WIDTH, LENGTH, land, NET, type Spot } from './court'
import { type Game, normal } from './game'

/**
 * `spd`: metres a second; `err`: scale of its errors in metres; `react`: seconds it stands after a stroke of the
 * player; `pace`: factor on its balls' time of flight; `smart`: chance to aim away from the player; `miss`: chance of
 * an unforced error.
 */
export type Rival = {
  name: string
  spd: number
  err: number
  react: number
  pace: number
  smart: number
  miss: number
}

export const DIFF: readonly Rival[] = [
  { name: 'Easy', spd: 3.8, err: 1, react: 0.38, pace: 1.05, smart: 0.2, miss: 0.16 },
  { name: 'Medium', spd: 4.6, err: 0.75, react: 0.28, pace: 0.97, smart: 0.45, miss: 0.1 },
  { name: 'Hard', spd: 5.4, err: 0.5, react: 0.2, pace: 0.9, smart: 0.7, miss: 0.065 },
  { name: 'Pro', spd: 6.2, err: 0.34, react: 0.13, pace: 0.84, smart: 0.9, miss: 0.04 },
]

/** Where the ball can be met after its bounce, as if there were no net. */
function predict(flying: Ball): Spot {
  const ball = { ...flying }
  let bounced = false
  for (let i = 0; i < 300 && ball.y <= LENGTH + 3; i++) {
    fly(ball, 1 / 60)
    if (land(ball)) {
      if (bounced) break
      bounced = true
    } else if (bounced && ball.vh < 0 && ball.h < 1.1) break
  }
  return { x: ball.x, y: ball.y }
}

/** Reads the player's stroke, not without error, and decides where to run. */
export function read(game: Game) {
  const { err, react } = DIFF[game.diff]
  const { x, y } = predict(game.ball)
  game.aiPlan = {
    x: clamp(x + normal(game) * 0.3 * err, -7, 7),
    y: clamp(y + 0.5, NET + 1, LENGTH + 3),
  }
  game.aiDelay = react
}

export function moveAI(game: Game, dt: number) {
  const { rival, aiPlan, ball } = game
  if (aiPlan && game.aiDelay > 0) {
    game.aiDelay -= dt
    return
  }
  const home = { x: ball.last === 1 ? 0.25 * ball.x : 0, y: LENGTH + 1.4 }
  const { x, y } = aiPlan ?? home
  const way = Math.hypot(x - rival.x, y - rival.y)
  if (way <= 0.08) return
  const share = Math.min(1, (DIFF[game.diff].spd * dt) / way)
  rival.x += (x - rival.x) * share
  rival.y = clamp(rival.y + (y - rival.y) * share, NET + 0.8, LENGTH + 3.5)
  rival.run += 12 * dt
}

/** Where the computer's next ball goes, and how long it flies: away from the player, short, or by mistake out. */
export function chooseShot(game: Game): Spot & { tf: number } {
  const { rand, player } = game
  const { err, pace, smart, miss } = DIFF[game.diff]
  const chance = (q: number) => rand(0, 1) < q
  const sideOf = (x: number) => (x < 0 ? -1 : 1)
  let x = chance(smart) ? -sideOf(player.x) * rand(1.8, 3.6) : rand(-3, 3)
  let y = chance(0.12 * smart) ? rand(7.5, 9.5) : rand(2.4, 6.2)
  const error = chance(miss) && (chance(0.5) ? 'wide' : 'long')
  if (error === 'wide') x = sideOf(x) * (HALF_WIDTH + rand(0.3, 1.2))
  else x += normal(game) * 0.6 * err
  if (error === 'long') y = -rand(0.4, 1.6)
  return { x, y: y + normal(game) * 0.5 * err, tf: rand(1, 1.25) * pace }
}
