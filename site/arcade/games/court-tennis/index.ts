import type { BurstOptions, Env, GameInstance } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { whole } from '../../kit/basics/saved'
import { makeLadder } from '../../kit/levels/ladder'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { dirOf } from '../../kit/play/steer'
import { makeThumbs } from '../../kit/play/thumbs'
import { H, project, unproj, W } from './draw/camera'
import { drawGame, GREEN, makeView, YELLOW } from './draw/frame'
import { ACCENT, drawMenu, FMTS, menuHit } from './draw/menu'
import { DIFF } from './sim/computer'
import { NET } from './sim/court'
import { type Event, type Hold, newGame } from './sim/game'
import { action, startMatch, step } from './sim/rules'
import { callScore } from './sim/score'

const NAMES = ['You', 'CPU'] as const
/** Seconds within which a thumb that swings lifts again; one that lies for longer steers. */
const TAP = 0.2
const RED = '#ff8a8a'
const SPARKS: BurstOptions = { gravity: 0, size: 2.5, shape: 'spark' }

function create(env: Env): GameInstance {
  const { fx, keys, sfx } = env
  const ladder = makeLadder(env, DIFF.length, { key: 'diff' })
  const fmt = env.load('fmt') === 'set' ? 'set' : 'short'
  const game = newGame(fmt, Math.min(ladder.open() - 1, whole(env.load('lastDiff'), 0, 0)), env.rand)
  const view = makeView()
  /** 0: the format; 1: the opponent; 2: the play button. */
  let menuRow = 1
  const thumbs = makeThumbs(to => to && runTo(to))
  env.setStatus('Choose format and opponent')

  const hold = (): Hold => ({
    left: !!(keys.ArrowLeft || keys.KeyA),
    right: !!(keys.ArrowRight || keys.KeyD),
    up: !!(keys.ArrowUp || keys.KeyW),
    down: !!(keys.ArrowDown || keys.KeyS),
  })

  function runTo({ x, y }: Point) {
    if (y <= 60) return
    const spot = unproj(x, y)
    game.goal = { x: clamp(spot.x, -7, 7), y: clamp(spot.y, -3.2, NET - 0.8) }
  }

  function start() {
    env.save('fmt', game.fmt)
    env.save('lastDiff', game.diff)
    startMatch(game)
    env.pointer.down = false
    view.banner.say(game.fmt === 'short' ? 'First to 3 games' : 'One set · tie-break at 6–6', ACCENT)
    tell()
  }

  function act() {
    action(game, hold())
    tell()
  }

  function tell() {
    for (const event of game.events.splice(0)) tellOne(event)
  }

  function tellOne(event: Event) {
    const { ball, match } = game
    const at = project(ball.x, ball.y, ball.h)
    switch (event.kind) {
      case 'set up': {
        const serve = match.server === 0 ? 'Your serve' : 'CPU serves'
        return env.setStatus(`${callScore(match, NAMES)} · ${serve}${game.serveNo === 2 ? ' (2nd)' : ''}`)
      }
      case 'toss':
        if (match.server === 0) view.hintT = Math.min(view.hintT, 3)
        return sfx('jump')
      case 'toss again':
        return view.banner.say('Let — toss again', '#c8ccd8')
      case 'stroke':
        sfx(event.serve ? 'shoot' : 'hit')
        if (event.deep) fx.shake(2, 0.1)
        return fx.burst(at.x, at.y, ['#f6ffb0', '#ffffff'], event.serve ? 10 : 6, 120, SPARKS)
      case 'bounce':
        view.marks.push({ x: ball.x, y: ball.y, t: view.t })
        return fx.burst(at.x, at.y, '#cfe0ff', 4, 50, { gravity: 0, size: 2 })
      case 'net':
        view.sway = 1
        return sfx('blip')
      case 'out':
        return floatNear(env, at.x, at.y, 'OUT', RED, 18)
      case 'fault':
        sfx('blip')
        return view.banner.say(event.why, '#ffb347')
      case 'point':
        return tellPoint(event)
      case 'done': {
        const [you, cpu] = match.games
        if (event.winner === 0) return env.win(`You won ${you}–${cpu} vs ${DIFF[game.diff].name} CPU!`)
        return env.gameOver(`CPU won ${cpu}–${you}.`)
      }
    }
  }

  function tellPoint({ winner, why, outcome, points }: Extract<Event, { kind: 'point' }>) {
    const { ball, match, diff } = game
    const mine = winner === 0
    const ground = project(ball.x, ball.y)
    const color = mine ? GREEN : RED
    if (mine) env.addScore(points)
    sfx(mine ? 'score' : 'die')
    floatNear(env, ground.x, Math.min(H - 20, ground.y - 30), why, color, 20)
    if (outcome === 'point') return view.banner.say(callScore(match, NAMES))
    if (mine) fx.burst(W / 2, 200, [ACCENT, GREEN, '#ffffff'], 30, 260)
    fx.flash(mine ? ACCENT : RED, 0.15)
    if (outcome === 'game') {
      const [you, cpu] = match.games
      return view.banner.say(`Game ${NAMES[winner]} · ${you}–${cpu}${match.tiebreak ? ' · TIE-BREAK' : ''}`, YELLOW)
    }
    view.banner.say(mine ? 'GAME, SET & MATCH!' : 'CPU wins the match', color)
    // While a pass opens every opponent, only the win over the last one is written down.
    if (mine && diff + 2 > ladder.open()) ladder.reach(diff + 2)
  }

  function menuKey(code: string, repeat: boolean) {
    const dir = dirOf(code)
    if (dir?.y) menuRow = (menuRow + dir.y + 3) % 3
    else if (dir && menuRow === 0) game.fmt = game.fmt === 'set' ? 'short' : 'set'
    else if (dir && menuRow === 1) game.diff = clamp(game.diff + dir.x, 0, ladder.open() - 1)
    else if (!repeat && (code === 'Enter' || (code === 'Space' && menuRow === 2))) start()
  }

  function menuPress(x: number, y: number) {
    const hit = menuHit(x, y)
    if (!hit || (hit.row === 1 && hit.i >= ladder.open())) return
    if (hit.row === 2) return start()
    menuRow = hit.row
    if (hit.row === 0) game.fmt = FMTS[hit.i].id
    else game.diff = hit.i
    sfx('blip')
  }

  return {
    update(dt) {
      thumbs.step(dt)
      inFrames(dt, part => {
        step(game, part, hold())
        tell()
        view.advance(game, part)
      })
    },

    draw() {
      drawGame(env, game, view)
      if (game.phase === 'menu') drawMenu(env, game, menuRow, ladder.open())
    },

    key(code, down, { repeat }) {
      if (!down) return
      if (game.phase === 'menu') menuKey(code, repeat)
      // A held key swings again and again, but never tosses or serves.
      else if ((code === 'Space' || code === 'Enter') && !(repeat && game.phase === 'serve')) act()
    },

    pointer(type, x, y, e) {
      if (game.phase === 'menu') {
        if (type === 'down') menuPress(x, y)
        return
      }
      // A mouse leads the player also while no button is held.
      if (type === 'move' && e.pointerType !== 'touch') runTo({ x, y })
      else thumbs.pointer(type, x, y, e, TAP)
      if (type === 'down') act()
    },

    decided: () => game.phase === 'over',
  }
}

Arcade.register({
  id: 'court-tennis',
  title: 'Court Tennis',
  category: 'Sports',
  icon: '🎾',
  color: '#c6e03a',
  description:
    'Singles tennis against the computer with real scoring: deuce, advantage, games, a full set with tie-break — or a quick first-to-3.',
  controls:
    'Arrows/WASD or mouse to move. Space/click to swing (and to toss + serve). Hold Left/Right while hitting to aim, Up = deep drive, Down = drop shot.',
  touchPad: true,
  create,
})
