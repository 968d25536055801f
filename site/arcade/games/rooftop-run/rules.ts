import type { Point } from '../../kit/basics/geometry'
import { drop } from '../../kit/play/pace'
import { fly, GRAVITY, type Jumper, MAX_HOLD, takeOff } from './jump'
import { type Chance, coinsFor, firstRoof, nextRoof, type Roof, SIGN_CLEAR, SIGN_WIDTH } from './roofs'

export const W = 800
export const H = 450
/** The runner's place on the screen. */
export const PX = 170
const TOP_SPEED = 780

/** Half the runner's width, and the height of one who runs and of one who slides. */
const HALF = 10
const STAND = 50
const LOW = 24
/** Seconds for which a press waits for the ground, and for which a runner who ran off an edge may still jump. */
const BUFFER = 0.13
const COYOTE = 0.09
/** Seconds of the shortest slide. */
const SLIDE = 0.42
/** A runner whose feet are no farther below an edge than this still gets over it. */
const STUMBLE = 6

export type Cause = 'Smacked into a wall!' | 'Fell between the buildings!' | 'Bonked a neon sign!'

/** `y` is where the feet are, on the screen as in the city: nothing scrolls up or down. */
export type Game = Jumper & {
  /** Where the view begins. */
  camX: number
  speed: number
  roofs: Roof[]
  coins: Point[]
  /** Coins taken. */
  taken: number
  /** The roof under the feet. */
  ground?: Roof
  jumpHeld: boolean
  slideHeld: boolean
  /** Seconds left. */
  slideT: number
  buffer: number
  coyote: number
  /** The next distance to be announced, in metres. */
  nextMile: number
  score: number
  dead: boolean
  deadT: number
  cause?: Cause
}

export type Event =
  | { kind: 'jump' | 'over' }
  | { kind: 'land'; speed: number }
  | { kind: 'coin'; at: Point }
  | { kind: 'milestone'; metres: number }
  | { kind: 'died'; fell: boolean }

export type Held = { jump: boolean; slide: boolean }

export const newGame = (): Game => ({
  camX: 0,
  speed: 330,
  y: 330,
  vy: 0,
  holdT: MAX_HOLD,
  roofs: [firstRoof()],
  coins: [],
  taken: 0,
  jumpHeld: false,
  slideHeld: false,
  slideT: 0,
  buffer: 0,
  coyote: 0,
  nextMile: 250,
  score: 0,
  dead: false,
  deadT: 0,
})

export const metres = ({ camX }: Game) => Math.floor(camX / 12)
export const sliding = ({ slideHeld, slideT }: Game) => slideHeld || slideT > 0
const height = (game: Game) => (sliding(game) ? LOW : STAND)

export function pressJump(game: Game) {
  if (!game.jumpHeld) game.buffer = BUFFER
  game.jumpHeld = true
}

/** In the air a slide begins with a quick drop. */
export function pressSlide(game: Game) {
  if (!game.slideHeld) game.slideT = SLIDE
  game.slideHeld = true
  if (!game.ground && !game.dead) game.vy = Math.max(300, game.vy)
}

/** Lets `dt` seconds of running, or of the fall after it, pass. */
export function step(game: Game, dt: number, held: Held, chance: Chance): Event[] {
  if (game.dead) return tumble(game, dt)
  game.jumpHeld &&= held.jump
  game.slideHeld &&= held.slide
  game.speed = Math.min(TOP_SPEED, game.speed + dt * (game.speed < 500 ? 7 : 4))
  game.camX += game.speed * dt
  build(game, chance)
  game.buffer = Math.max(0, game.buffer - dt)
  game.slideT = Math.max(0, game.slideT - dt)

  const events = [...jump(game, dt), ...move(game, dt)]
  if (game.dead) return events
  events.push(...collect(game))
  if (metres(game) >= game.nextMile) {
    events.push({ kind: 'milestone', metres: game.nextMile })
    game.nextMile += 250
  }
  game.score = metres(game) + 10 * game.taken
  return events
}

function build(game: Game, chance: Chance) {
  const { roofs, camX, speed } = game
  while (true) {
    const last = roofs[roofs.length - 1]
    if (last.x + last.w >= camX + W + 500) break
    const roof = nextRoof(last, camX / 12, speed, chance)
    roofs.push(roof)
    game.coins.push(...coinsFor(last, roof, speed, chance))
  }
  if (roofs.length > 2 && roofs[0].x + roofs[0].w < camX - 200) roofs.shift()
  game.coins = game.coins.filter(({ x }) => x >= camX - 100)
}

const overlaps = ({ camX }: Game, x: number, w: number) => camX + PX + HALF > x && camX + PX - HALF < x + w

function jump(game: Game, dt: number): Event[] {
  if (game.ground && !overlaps(game, game.ground.x, game.ground.w)) {
    game.ground = undefined
    game.coyote = COYOTE
  } else game.coyote = Math.max(0, game.coyote - dt)
  if (!game.buffer || !(game.ground || game.coyote)) return []
  Object.assign(game, takeOff(game.y), { ground: undefined, coyote: 0, buffer: 0, slideT: 0 })
  return [{ kind: 'jump' }]
}

function move(game: Game, dt: number): Event[] {
  const before = game.y
  if (!game.ground) {
    if (game.slideHeld && game.vy > -200) drop(game, 1.7 * GRAVITY, dt)
    else fly(game, dt, game.jumpHeld)
  }
  const events: Event[] = []
  const roof = game.roofs.find(({ x, w }) => overlaps(game, x, w))
  if (roof && !game.ground) {
    if (game.vy >= 0 && before <= roof.y + 1 && game.y >= roof.y) {
      events.push({ kind: 'land', speed: game.vy })
      Object.assign(game, { y: roof.y, vy: 0, ground: roof })
    } else if (game.y > roof.y + STUMBLE) return [die(game, 'Smacked into a wall!')]
  }
  if (game.y > H + 80) return [die(game, 'Fell between the buildings!')]
  const bonked = game.roofs.some(
    ({ y, sign }) => sign && overlaps(game, sign.x, SIGN_WIDTH) && game.y - height(game) < y - SIGN_CLEAR,
  )
  return bonked ? [...events, die(game, 'Bonked a neon sign!')] : events
}

function collect(game: Game): Event[] {
  const events: Event[] = []
  const middle = game.y - height(game) / 2
  game.coins = game.coins.filter(at => {
    if (Math.hypot(at.x - game.camX - PX, at.y - middle) >= 30) return true
    game.taken++
    events.push({ kind: 'coin', at })
    return false
  })
  return events
}

/** A hit knocks the runner up; after a fall there is little left to see. */
function die(game: Game, cause: Cause): Event {
  const fell = cause === 'Fell between the buildings!'
  Object.assign(game, { dead: true, deadT: fell ? 0.6 : 1.1, cause, ground: undefined })
  if (!fell) game.vy = -420
  return { kind: 'died', fell }
}

/** The view glides on and comes to rest while the runner falls through everything. */
function tumble(game: Game, dt: number): Event[] {
  if (game.deadT <= 0) return []
  game.camX += game.speed * dt * Math.max(0, game.deadT - dt / 2)
  game.deadT -= dt
  drop(game, GRAVITY, dt)
  return game.deadT <= 0 ? [{ kind: 'over' }] : []
}
