import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'

export const W = 800
/** The line on which everybody stands. */
export const GROUND = 430
export const LIVES = 3
/** Seconds of the wanted poster, of "READY…", of the result, and that a decoy word shows. */
const INTRO = 1.8
export const READY = 0.9
export const RESULT = 2.2
const CUE = 0.45

export type Look = { shirt: string; hat: string }
export const FOES: readonly (Look & { name: string })[] = [
  { name: 'Slowpoke Sam', shirt: '#8e6e53', hat: '#5b3a1e' },
  { name: 'Dusty Dan', shirt: '#a0522d', hat: '#3e2a14' },
  { name: 'Cactus Kate', shirt: '#2e8b57', hat: '#6b4423' },
  { name: 'Rattler Ray', shirt: '#7a3b69', hat: '#222222' },
  { name: 'Mesa Mae', shirt: '#c0392b', hat: '#4a2c17' },
  { name: 'Coyote Cole', shirt: '#5d6d7e', hat: '#2c2c2c' },
  { name: 'Tumbleweed Ted', shirt: '#b7950b', hat: '#4d3319' },
  { name: 'Silver Sue', shirt: '#95a5a6', hat: '#1c1c1c' },
  { name: 'Midnight Mo', shirt: '#2c3e50', hat: '#0d0d0d' },
  { name: 'The Phantom', shirt: '#1b1b1b', hat: '#000000' },
]
/** Words that look like the signal. */
const FAKES = ['DRAT!', 'DRAWL', 'DRY!', 'DREAM', 'DROP?', 'DRUM!'] as const

/** `at`: seconds until it goes off. */
export type Decoy = { at: number; kind: 'word' | 'bird' | 'tumble'; word: string; done: boolean }
/** `shot`: has been hit. */
export type Pose = 'idle' | 'draw' | 'shot'
export type Result = { win: boolean; text: string; sub: string }

export type Game = {
  /** The outlaw's number from 0; one more than the last once all are beaten. */
  idx: number
  lives: number
  phase: 'intro' | 'ready' | 'wait' | 'draw' | 'result' | 'done'
  /** Seconds left of the poster, of "READY…" or of the result. */
  phaseT: number
  /** Seconds until the signal. */
  waitLeft: number
  fakes: Decoy[]
  /** The decoy word on show, and its seconds left. */
  cue?: { text: string; t: number }
  /** When the signal came, in milliseconds of `now()` in kit/basics/time: it times the player. */
  drawAt: number
  /** Seconds played since the signal: they time the outlaw's own shot. */
  drawClock: number
  oppMs: number
  result?: Result
  lastMs?: number
  playerState: Pose
  foeState: Pose
  /** Whose gun fired last: 1 the player's, -1 the outlaw's. */
  flashSide: -1 | 0 | 1
  bird?: Point
  /** `r`: how far it has turned, in radians. */
  tumble: Point & { r: number; active: boolean }
}

export type Event =
  | { kind: 'duel' | 'ready' | 'signal' | 'false start' | 'shot' | 'advanced' | 'champion' | 'dead' }
  | { kind: 'decoy'; decoy: Decoy }
  | { kind: 'won'; ms: number; points: number; record: boolean }

type Chance = Pick<Helpers, 'rand' | 'randInt'>

/** What an outlaw needs to draw, in milliseconds, give or take a little. */
export const baseMs = (idx: number) => Math.max(200, 560 - 36 * idx)

export function newGame(chance: Chance): Game {
  const game: Game = {
    idx: 0,
    lives: LIVES,
    phase: 'intro',
    phaseT: 0,
    waitLeft: 0,
    fakes: [],
    drawAt: 0,
    drawClock: 0,
    oppMs: 0,
    playerState: 'idle',
    foeState: 'idle',
    flashSide: 0,
    tumble: { x: 0, y: GROUND + 35, r: 0, active: false },
  }
  setupDuel(game, chance)
  return game
}

function setupDuel(game: Game, chance: Chance) {
  const { idx } = game
  const { rand } = chance
  const decoys = idx < 2 ? 0 : Math.min(4, Math.floor((idx - 1) / 2) + (rand(0, 1) < 0.4 ? 1 : 0))
  const waitLeft = rand(1.6, 3.4) + 0.6 * decoys
  Object.assign(game, {
    phase: 'intro',
    phaseT: INTRO,
    playerState: 'idle',
    foeState: 'idle',
    cue: undefined,
    result: undefined,
    bird: undefined,
    oppMs: Math.round(baseMs(idx) + rand(-35, 45)),
    waitLeft,
    fakes: Array.from({ length: decoys }, () => makeDecoy(waitLeft, chance)),
  })
}

function makeDecoy(waitLeft: number, { rand, randInt }: Chance): Decoy {
  const draw = rand(0, 1)
  return {
    at: rand(0.5, waitLeft - 0.5),
    kind: draw < 0.55 ? 'word' : draw < 0.8 ? 'bird' : 'tumble',
    word: FAKES[randInt(0, FAKES.length - 1)],
    done: false,
  }
}

/** Lets `dt` seconds pass; `now` is the time from kit/basics/time. */
export function step(game: Game, dt: number, now: number, chance: Chance): Event[] {
  moveVisitors(game, dt)
  switch (game.phase) {
    case 'intro':
      game.phaseT -= dt
      if (game.phaseT > 0) return []
      Object.assign(game, { phase: 'ready', phaseT: READY })
      return [{ kind: 'ready' }]
    case 'ready':
      game.phaseT -= dt
      if (game.phaseT <= 0) game.phase = 'wait'
      return []
    case 'wait':
      return wait(game, dt, now)
    case 'draw':
      game.drawClock += dt
      return game.drawClock * 1000 >= game.oppMs ? foeFires(game) : []
    case 'result':
      game.phaseT -= dt
      return game.phaseT > 0 ? [] : nextStep(game, chance)
    case 'done':
      return []
  }
}

function moveVisitors(game: Game, dt: number) {
  const { bird, tumble } = game
  if (bird) {
    bird.x -= 320 * dt
    if (bird.x < -60) game.bird = undefined
  }
  if (!tumble.active) return
  tumble.x += 260 * dt
  tumble.r += 8 * dt
  tumble.active = tumble.x <= W + 80
}

function wait(game: Game, dt: number, now: number): Event[] {
  game.waitLeft -= dt
  if (game.cue) {
    game.cue.t -= dt
    if (game.cue.t <= 0) game.cue = undefined
  }
  const events: Event[] = []
  for (const decoy of game.fakes) {
    if (decoy.done) continue
    decoy.at -= dt
    if (decoy.at > 0) continue
    decoy.done = true
    if (decoy.kind === 'word') game.cue = { text: decoy.word, t: CUE }
    else if (decoy.kind === 'bird') game.bird = { x: W + 40, y: 120 }
    else Object.assign(game.tumble, { x: -60, active: true })
    events.push({ kind: 'decoy', decoy })
  }
  if (game.waitLeft > 0) return events
  Object.assign(game, { phase: 'draw', drawAt: now, drawClock: 0, cue: undefined, lastMs: undefined })
  return [...events, { kind: 'signal' }]
}

/** The player fires. `bestMs`: the fastest win ever, 0 when there is none. */
export function press(game: Game, now: number, bestMs: number): Event[] {
  if (game.phase === 'ready' || game.phase === 'wait') {
    game.playerState = 'draw'
    loseLife(game, 'TOO EARLY!', 'You jumped the gun')
    return [{ kind: 'false start' }]
  }
  if (game.phase !== 'draw') return []
  const ms = Math.max(1, Math.round(now - game.drawAt))
  game.lastMs = ms
  if (ms >= game.oppMs) return foeFires(game)

  const record = !bestMs || ms < bestMs
  const grade = ms < 200 ? 'LIGHTNING!' : ms < 260 ? 'Blazing' : ms < 330 ? 'Quick' : 'Steady'
  const sub = `${grade}${record ? ' — NEW BEST' : ''} (${FOES[game.idx].name}: ${game.oppMs} ms)`
  Object.assign(game, { playerState: 'draw', foeState: 'shot', flashSide: 1 })
  showResult(game, { win: true, text: `${ms} ms`, sub })
  return [{ kind: 'won', ms, points: 100 * (game.idx + 1) + Math.max(0, 600 - ms), record }]
}

function foeFires(game: Game): Event[] {
  Object.assign(game, { playerState: 'shot', foeState: 'draw', flashSide: -1 })
  loseLife(game, 'TOO SLOW', `${FOES[game.idx].name} drew in ${game.oppMs} ms`)
  return [{ kind: 'shot' }]
}

function loseLife(game: Game, text: string, sub: string) {
  game.lives--
  game.cue = undefined
  showResult(game, { win: false, text, sub })
}

function showResult(game: Game, result: Result) {
  Object.assign(game, { phase: 'result', phaseT: RESULT, result })
}

/** Is the last life lost, or the last outlaw beaten? */
export const decided = ({ lives, idx, result }: Game) => !lives || (idx === FOES.length - 1 && !!result?.win)

/** The next outlaw after a win, the same one again after a loss. */
function nextStep(game: Game, chance: Chance): Event[] {
  const events: Event[] = []
  if (game.result?.win) {
    game.idx++
    events.push({ kind: 'advanced' })
  }
  if (game.idx < FOES.length && game.lives > 0) {
    setupDuel(game, chance)
    return [...events, { kind: 'duel' }]
  }
  game.phase = 'done'
  return [...events, { kind: game.lives > 0 ? 'champion' : 'dead' }]
}
