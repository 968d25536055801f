/*
 * Runs a tennis match as a state machine on one Game, which is changed in place. startMatch must
 * come first, as step does nothing in the menu; then action takes the button and step moves time
 * on according to the phase. Serves and returns of both sides go through stroke, which sends the
 * ball off; stepBall finds nets, bounces and outs, and failed or pointWon settles them. After a
 * pause step sets up the next serve or ends the match. Whatever happens is appended to game.events
 * for the caller to empty.
 */
import { clamp } from '../../../kit/basics/number'
import { chooseShot, DIFF, moveAI, read } from './computer'
import {
  type Ball,
  COURT,
  fly,
  heldBall,
  LENGTH,
  land,
  NET,
  NETH,
  POST,
  REST,
  type Spot,
  serveBox,
  shoot,
  within,
} from './court'
import { figure, type Game, type Hold, inRally, normal } from './game'
import { deuceSide, newMatch, other, pointTo, type Side } from './score'

/** Metres a second. */
const RUN = 7
/** Seconds for which a swing shows, for which it can meet the ball, and from one swing to the next. */
export const SWING = 0.3
/**
 * Counted from the start of the swing. As swing runs down from 0.3 to 0, it can meet the ball
 * while it is above 0.05.
 */
const SWING_HITS = 0.25
const SWING_GAP = 0.45
/** How far from their feet the player and the computer reach, and how high, in metres. */
const REACH = [1.9, 1.45] as const
const REACH_UP = 2.8
/** Seconds from the toss to its top: the moment to hit. */
export const TOP = 0.46
/** Seconds of the pauses. */
const CPU_SERVES = 1.1
const AFTER_FAULT = 1.1
const AFTER_POINT = 1.7
const AFTER_MATCH = 2.6

export function startMatch(game: Game) {
  game.match = newMatch(game.fmt)
  game.player = figure(0, -1)
  game.rival = figure(0, LENGTH + 1)
  setupServe(game, 1)
}

function setupServe(game: Game, serveNo: 1 | 2) {
  const { match, player, rival } = game
  // 1 is the half at positive x. The receiver gets the opposite sign in the computer's case of
  // view, so both stand diagonally: at deuce the player serves from 1.2 and the computer waits at
  // −2.4.
  const side = deuceSide(match) ? 1 : -1
  if (match.server === 0) {
    Object.assign(player, { x: 1.2 * side, y: -0.4 })
    Object.assign(rival, { x: -2.4 * side, y: LENGTH + 1 })
  } else {
    Object.assign(rival, { x: -1.2 * side, y: LENGTH + 0.4 })
    Object.assign(player, { x: 2.4 * side, y: -1 })
  }
  const { x, y } = match.server === 0 ? player : rival
  game.ball = heldBall(x + 0.35, y)
  game.phase = 'serve'
  game.serveNo = serveNo
  game.waitT = match.server === 0 ? 0 : CPU_SERVES
  game.toss = game.aiPlan = game.goal = undefined
  game.rally = 0
  game.events.push({ kind: 'set up' })
}

/** The one button: toss, serve, swing. */
export function action(game: Game, hold: Hold) {
  const { phase, match, player, toss } = game
  if (phase === 'serve' && match.server === 0) {
    if (toss === undefined) throwToss(game)
    else doServe(game, hold.left ? -1 : hold.right ? 1 : 0, 0.18 + 2.6 * Math.abs(toss - TOP))
  } else if ((phase === 'play' || phase === 'serveFly') && player.cooldown <= 0) {
    // Strikes nothing yet: stepRally looks for the ball in each part of a step while the swing
    // lasts.
    player.swing = SWING
    player.cooldown = SWING_GAP
  }
}

// Strokes

function throwToss(game: Game) {
  game.toss = 0
  // From here the ball tops out at 1.2 + 4.5² / 19.6 ≈ 2.23 m after 4.5 / 9.8 ≈ 0.46 s, which is
  // TOP. Change these numbers together.
  game.ball.h = 1.2
  game.ball.vh = 4.5
  game.events.push({ kind: 'toss' })
}

/** `aim` from -1 to 1 across the box; `err` in metres. */
function doServe(game: Game, aim: number, err: number) {
  const { server } = game.match
  const { x0, x1, y0, y1 } = serveBox(server, deuceSide(game.match))
  const x = (x0 + x1) / 2 + 1.2 * aim + normal(game) * err
  // For either server this aims 1.2 m short of the service line, before the error is added.
  const y = (server === 0 ? y1 - 1.2 : y0 + 1.2) + normal(game) * err
  game.toss = undefined
  game.phase = 'serveFly'
  stroke(game, server, { x, y, tf: server === 0 ? 0.95 : 0.95 * DIFF[game.diff].pace }, true)
}

function stroke(game: Game, who: Side, { x, y, tf }: Spot & { tf: number }, serve = false, deep = false) {
  const { ball } = game
  ball.last = who
  ball.serve = serve
  game[who === 0 ? 'player' : 'rival'].swing = SWING
  game.rally++
  game.aiPlan = undefined
  game.events.push({ kind: 'stroke', who, serve, deep })
  shoot(ball, x, y, tf)
  // Has to follow shoot, as the computer predicts the bounce from the new speeds. After its own
  // stroke it has no plan and runs home.
  if (who === 0) read(game)
}

/**
 * Asks for a live ball, last struck by the other side and now on this side of the net, so nobody
 * hits twice running or reaches across. A serve must have bounced; other balls may be volleyed.
 */
function canHit({ ball, player, rival }: Game, who: Side): boolean {
  const { x, y } = who === 0 ? player : rival
  return (
    ball.live &&
    ball.last === other(who) &&
    ball.y < NET === (who === 0) &&
    (!ball.serve || ball.bounces > 0) &&
    ball.h <= REACH_UP &&
    Math.hypot(ball.x - x, ball.y - y) <= REACH[who]
  )
}

/** The player sends the ball to the other side than where it was met, and to where the keys aim. */
function playerStroke(game: Game, { left, right, up, down }: Hold) {
  const { ball, player, rand } = game
  const off = clamp((ball.x - player.x) / REACH[0], -1, 1)
  const aim = Number(right) - Number(left)
  // A ball met 0.95 m to the right gives off = 0.5; with the right key held the target is 2.6 · (1
  // − 0.5) = 1.3. The scatter comes after the clamp and can still carry the ball out.
  const x = clamp(2.6 * (aim - off), -3.9, 3.9) + normal(game) * 0.35
  const [near, far, tf] = down ? [14, 15.5, 1.25] : up ? [21, 22.6, 0.85] : [18.5, 21.5, 0.95]
  game.phase = 'play'
  stroke(game, 0, { x, y: rand(near, far) + normal(game) * 0.3, tf }, false, up)
}

// Judging

function pointWon(game: Game, winner: Side, why: string) {
  // Only the first verdict counts: it ends the rally phase, so a later one can't score again.
  if (!inRally(game)) return
  game.ball.live = false
  const outcome = pointTo(game.match, winner)
  game.phase = outcome === 'match' ? 'over' : 'point'
  game.waitT = outcome === 'match' ? AFTER_MATCH : AFTER_POINT
  let points = 0
  if (winner === 0) {
    // A rally of 6 that wins a short match against opponent 1 gives 10 + 12 + 50 + 800 = 872.
    points = 10 + 2 * Math.min(game.rally, 10)
    if (outcome !== 'point') points += 50
    if (outcome === 'match') points += 400 * (game.diff + 1) * (game.fmt === 'set' ? 2 : 1)
  }
  game.events.push({ kind: 'point', winner, why, outcome, points })
}

/** The stroke of `hitter` was no good: a first serve may be tried again. */
function failed(game: Game, hitter: Side, why: string, faultWhy: string) {
  if (!game.ball.serve) return pointWon(game, other(hitter), why)
  if (game.serveNo === 2) return pointWon(game, other(hitter), 'Double fault')
  game.phase = 'fault'
  game.waitT = AFTER_FAULT
  game.ball.live = false
  game.events.push({ kind: 'fault', why: faultWhy })
}

function stepBall(game: Game, dt: number) {
  const { ball } = game
  const from = ball.y
  fly(ball, dt)
  const hitter = ball.last as Side
  // Compares the sides before and after the move, so a fast ball can't jump over the net unseen.
  // Beyond the posts it passes at any height.
  if (from < NET !== ball.y < NET && ball.h < NETH && Math.abs(ball.x) < POST) {
    ball.y = NET + (from < NET ? -0.05 : 0.05)
    ball.vy *= -0.15
    ball.vx *= 0.2
    game.events.push({ kind: 'net' })
    return failed(game, hitter, 'Into the net', 'Net — fault')
  }
  if (!land(ball)) return
  game.events.push({ kind: 'bounce' })
  // Comes before the checks of place: after a good first bounce the second one decides, wherever
  // it falls.
  if (ball.bounces) return pointWon(game, hitter, hitter === 0 ? 'Winner!' : 'Too slow')
  if (ball.y < NET === (hitter === 0)) return pointWon(game, other(hitter), 'Bad bounce')
  if (!within(ball, ball.serve ? serveBox(hitter, deuceSide(game.match)) : COURT)) {
    game.events.push({ kind: 'out' })
    return failed(game, hitter, 'Out!', 'Fault — out')
  }
  ball.bounces = 1
  game.phase = 'play'
}

/** After the point the ball bounces on without being judged. */
function stepDead(ball: Ball, dt: number) {
  fly(ball, dt)
  if (ball.h >= 0) return
  ball.h = 0
  ball.vh = 0.5 * Math.abs(ball.vh)
  ball.vx *= 0.8
  ball.vy *= 0.8
}

// Each step

/** Steps of at most a sixtieth of a second. */
export function step(game: Game, dt: number, hold: Hold) {
  const { phase, player, rival, ball } = game
  if (phase === 'menu' || phase === 'done') return
  player.swing = Math.max(0, player.swing - dt)
  rival.swing = Math.max(0, rival.swing - dt)
  player.cooldown -= dt
  if (phase === 'serve') return stepServe(game, dt, hold)
  if (inRally(game)) return stepRally(game, dt, hold)
  game.waitT -= dt
  // After a fault the ball stays where it was judged until the second serve is set up.
  if (phase !== 'fault') stepDead(ball, dt)
  if (game.waitT > 0) return
  if (phase === 'over') {
    game.phase = 'done'
    game.events.push({ kind: 'done', winner: game.match.winner as Side })
  } else setupServe(game, phase === 'fault' ? 2 : 1)
}

function stepServe(game: Game, dt: number, hold: Hold) {
  const { ball, match } = game
  // While the computer serves, the player may shift about at half speed; when serving, the player
  // stands still.
  if (match.server === 1) movePlayer(game, dt / 2, hold)
  if (game.toss === undefined) {
    if (match.server === 1 && (game.waitT -= dt) <= 0) throwToss(game)
    return
  }
  game.toss += dt
  fly(ball, dt)
  if (match.server === 1 && game.toss >= 0.44) {
    doServe(game, game.rand(-1, 1), 0.45 * DIFF[game.diff].err)
  } else if (ball.h < 0.9) {
    game.toss = undefined
    Object.assign(ball, { h: REST, vh: 0 })
    game.events.push({ kind: 'toss again' })
  }
}

function stepRally(game: Game, dt: number, hold: Hold) {
  const { ball, player } = game
  movePlayer(game, dt, hold)
  moveAI(game, dt)
  // Moves the ball in thirds of a step, so that at 20 m/s and 60 steps a second it is checked
  // about every 11 cm. The loop ends as soon as a verdict falls.
  for (let i = 0; i < 3 && inRally(game); i++) {
    stepBall(game, dt / 3)
    if (player.swing > SWING - SWING_HITS && canHit(game, 0)) playerStroke(game, hold)
    if (canHit(game, 1)) {
      game.phase = 'play'
      stroke(game, 1, chooseShot(game))
    }
  }
  const gone = Math.abs(ball.x) > 30 || ball.y < -30 || ball.y > LENGTH + 30
  if (ball.live && gone) pointWon(game, ball.bounces ? (ball.last as Side) : other(ball.last as Side), 'Out!')
}

function movePlayer(game: Game, dt: number, { left, right, up, down }: Hold) {
  const { player } = game
  let dx = Number(right) - Number(left)
  let dy = Number(up) - Number(down)
  if (left || right || up || down) game.goal = undefined
  else if (game.goal) {
    dx = game.goal.x - player.x
    dy = game.goal.y - player.y
    if (Math.hypot(dx, dy) <= 0.15) return
  }
  // Dividing by the length keeps diagonal running at the same speed. Opposite keys cancel out to
  // 0, which must not be divided by.
  const way = Math.hypot(dx, dy)
  if (!way) return
  player.x = clamp(player.x + (dx / way) * RUN * dt, -7, 7)
  player.y = clamp(player.y + (dy / way) * RUN * dt, -3.2, NET - 0.8)
  player.run += 12 * dt
}
