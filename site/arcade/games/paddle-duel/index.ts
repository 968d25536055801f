import type { BurstOptions, Env, GameInstance } from '../../contract'
import { makeLadder } from '../../kit/levels/ladder'
import { makePicker } from '../../kit/levels/picker'
import { arrows } from '../../kit/play/steer'
import { makeRelay, type Thumb } from '../../kit/play/thumbs'
import { CARDS, CYAN, drawGame, GOLD, makeView } from './draw'
import { RIVALS } from './rivals'
import { BOT, type Event, H, newGame, ORBS, playerServes, rivalOf, serve, startMatch, step, TOP, W, WIN } from './rules'

/** How far a finger may slip and still tap. */
const SLIP = 12
const SPARKS: BurstOptions = { gravity: 0, shape: 'spark' }

function create(env: Env): GameInstance {
  const { clamp, fx, keys, rand, sfx } = env
  const game = newGame()
  const view = makeView(env)
  const ladder = makeLadder(env, RIVALS.length)
  const picker = makePicker(env, CARDS, ladder.open, 1, i => {
    startMatch(game, i, rand)
    sfx('score')
  })
  /** The height that the paddle follows; undefined while the keys have it. */
  let pointerY: number | undefined
  /** A finger that came down to serve: it doesn't pull the paddle until it slides. */
  let tap: Thumb | undefined
  const relay = makeRelay(to => {
    if (!to || (to.id === tap?.id && Math.abs(to.y - tap.y) < SLIP)) return
    tap = undefined
    pointerY = to.y
  }, true)

  const status = () => {
    const match = `Match ${game.rival + 1}/${RIVALS.length} vs ${rivalOf(game).name}`
    env.setStatus(`${match} · You ${game.you.score} – ${game.ai.score} · First to ${WIN}`)
  }

  function tell(event: Event) {
    switch (event.kind) {
      case 'match':
        return status()
      case 'served':
        return sfx('shoot')
      case 'rail':
        sfx('blip')
        return fx.burst(event.at.x, event.at.y, '#a8c0ff', 4, 90, { ...SPARKS, size: 2, life: 0.3 })
      case 'hit':
        return tellHit(event)
      case 'orb':
        return tellOrb(event)
      case 'point':
        return tellPoint(event)
      case 'won':
        return tellWon(event)
      case 'lost':
        return env.gameOver(`${rivalOf(game).name} wins ${game.ai.score}–${game.you.score}`)
    }
  }

  function tellHit({ side, at, speed, smash, spin, rally }: Extract<Event, { kind: 'hit' }>) {
    const color = side === 'you' ? CYAN : rivalOf(game).col
    view.flash[side] = 1
    sfx('hit')
    fx.burst(at.x, at.y, [color, '#fff'], 10 + Math.min(14, rally), 180 + 0.2 * speed, { ...SPARKS, size: 3 })
    if (speed > 600) fx.shake(Math.min(6, speed / 160), 0.12)
    if (side === 'you') {
      env.addScore(5 + rally)
      if (smash) {
        fx.text(at.x + 30, at.y - 20, 'SMASH!', GOLD, 20)
        fx.flash(CYAN, 0.06)
      } else if (Math.abs(spin) > 220) fx.text(at.x + 30, at.y - 20, 'SPIN', '#99ffff', 16)
    }
    if (rally % 10) return
    env.addScore(10 * rally)
    fx.text(W / 2, TOP + 120, `Rally ${rally}! +${10 * rally}`, '#fff3b0', 26)
  }

  function tellOrb({ side, orb }: Extract<Event, { kind: 'orb' }>) {
    const { col, label } = ORBS[orb.type]
    sfx('score')
    fx.burst(orb.x, orb.y, [col, '#fff'], 24, 260, SPARKS)
    fx.text(orb.x, orb.y - 24, side === 'you' ? label : `${rivalOf(game).short}: ${label}`, col, 20)
    if (orb.type === 'B') fx.shake(4, 0.15)
    if (side === 'you') env.addScore(50)
  }

  function tellPoint({ side, at, points }: Extract<Event, { kind: 'point' }>) {
    const y = clamp(at.y, TOP, BOT)
    view.scorePop[side] = 1
    fx.shake(8, 0.3)
    status()
    if (side === 'you') {
      env.addScore(points)
      sfx('score')
      fx.text(0.75 * W, H / 2, `+${points}`, CYAN, 30)
      return fx.burst(W - 10, y, [CYAN, '#fff'], 40, 380, { gravity: 0 })
    }
    sfx('die')
    fx.flash('#ff2050', 0.15)
    fx.burst(10, y, [rivalOf(game).col, '#fff'], 40, 380, { gravity: 0 })
  }

  function tellWon({ rival, bonus, shutout }: Extract<Event, { kind: 'won' }>) {
    env.addScore(bonus)
    if (rival + 1 === RIVALS.length) return env.win(`Champion! You beat all ${RIVALS.length} rivals!`)
    ladder.reach(rival + 2)
    sfx('win')
    fx.text(W / 2, H / 2 - 60, `${shutout ? 'SHUTOUT! ' : 'MATCH WON! '}+${bonus}`, '#7dff8a', 30)
    fx.burst(W / 2, H / 2, [CYAN, '#7dff8a', GOLD, RIVALS[rival].col], 60, 420, { gravity: 200 })
  }

  const tellAll = () => {
    for (const event of game.events.splice(0)) tell(event)
  }

  if (ladder.open() === 1) startMatch(game, 0, rand)
  tellAll()

  return {
    update(dt) {
      view.advance(game, dt)
      const dir = arrows(keys).y
      if (dir) pointerY = undefined
      step(game, dt, { dir, y: pointerY }, rand)
      tellAll()
    },
    draw: ctx => drawGame(ctx, game, view, picker.selIdx, ladder.open),
    key(code, down, e) {
      if (game.state === 'select') picker.key(code, down, e)
      else if (down && !e.repeat && (code === 'Space' || code === 'Enter') && playerServes(game)) serve(game, rand)
      tellAll()
    },
    pointer(type, x, y, e) {
      if (game.state === 'select') picker.pointer(type, x, y)
      else {
        if (type === 'down' && !relay.at()) {
          tap = e.pointerType === 'touch' && playerServes(game) ? { id: e.pointerId ?? 0, x, y } : undefined
        }
        relay.pointer(type, x, y, e)
        if (type === 'up' && !e.lost && playerServes(game)) serve(game, rand)
      }
      tellAll()
    },
    // The last point of the match is made: next comes another rival or the end of the round.
    decided: () => game.state === 'scored' && Math.max(game.you.score, game.ai.score) >= WIN,
  }
}

Arcade.register({
  id: 'paddle-duel',
  title: 'Paddle Duel',
  category: 'Arcade',
  icon: '🏓',
  color: '#4dd2ff',
  description:
    'Neon table tennis. Climb a ladder of four AI rivals, each with its own style. Swipe your paddle to add spin, smash fast rallies for big points, and hit the power orbs for a giant paddle or a blazing shot.',
  controls:
    'Move the mouse / drag to move your paddle, or W S / ↑ ↓. Space or tap to serve. Moving while you hit adds spin.',
  create,
})
