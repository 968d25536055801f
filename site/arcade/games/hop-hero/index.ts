import type { Env, GameInstance } from '../../contract'
import { inside } from '../../kit/basics/geometry'
import { makeBest } from '../../kit/levels/records'
import { arrows } from '../../kit/play/steer'
import { drawGame } from './draw'
import { makeView } from './draw/view'
import { show, showDebris, showGlow } from './feedback'
import { LEVELS } from './levels'
import { advance, cardAt, isDecided, menuStart, newGame, select, skipIntro } from './sim/flow'
import type { Event, Game, Pad } from './sim/game'
import { tryThrow } from './sim/shots'

const JUMP = ['Space', 'ArrowUp', 'KeyW', 'KeyZ']
const RUN = ['KeyX', 'ShiftLeft', 'ShiftRight']
const THROW = [...RUN, 'ArrowDown', 'KeyS']
const START = ['Space', 'Enter', 'KeyZ']
/** How far a key moves the menu's selection: by one world, or to the other row. */
const SELECT: Record<string, number> = {
  ArrowLeft: -1,
  KeyA: -1,
  ArrowRight: 1,
  KeyD: 1,
  ArrowUp: 3,
  KeyW: 3,
  ArrowDown: 3,
  KeyS: 3,
}
/** Sparks a second around a fox with an Ember Bloom. */
const GLOW = 9

function create(env: Env): GameInstance {
  const furthest = makeBest(env, 'unlocked')
  const unlocked = () => Math.min(LEVELS.length - 1, Math.floor(furthest.value))
  const game: Game = newGame(unlocked(), () => env.rand(0, 1), hear)
  env.onArrival?.(() => {
    game.unlocked = unlocked()
  })
  const view = makeView(env)

  function hear(event: Event) {
    const { name } = game.world.def
    const number = game.levelIdx + 1
    if (event.kind === 'points') env.addScore(event.points)
    else if (event.kind === 'text') env.fx.text(event.x, event.y, event.text, event.color, event.size)
    else if (event.kind === 'loaded') env.setStatus(`World ${number}/${LEVELS.length} · ${name}`)
    else if (event.kind === 'opened') furthest.beat(game.unlocked)
    else if (event.kind === 'over') env.gameOver(`Out of lives in World ${number}: ${name}`)
    else if (event.kind === 'won') env.win(`Thornback is beaten! Score ${env.getScore()}`)
    else {
      if (event.kind === 'start') env.setScore(0)
      if (event.kind === 'brick') showDebris(env, game.world.theme.block, event.x, event.y)
      show(env, event.kind, event.x, event.y)
    }
  }

  const held = (codes: string[]) => codes.some(code => env.keys[code])
  const readPad = (): Pad => ({
    dir: arrows(env.keys).x,
    run: held(RUN),
    jump: held(JUMP),
  })

  function press(code: string, repeat: boolean) {
    if (game.state === 'menu') {
      if (START.includes(code)) menuStart(game, env.perks.unlockAll)
      else if (Object.hasOwn(SELECT, code)) select(game, SELECT[code])
    } else if (game.state === 'intro') {
      if (!repeat && (code === 'Enter' || JUMP.includes(code))) skipIntro(game)
    } else if (game.state === 'play' && !repeat) {
      if (JUMP.includes(code)) game.jumpQueued = true
      if (THROW.includes(code)) tryThrow(game)
    }
  }

  return {
    update(dt) {
      advance(game, dt, readPad())
      const { cam, hero, state } = game
      if (state === 'play' && hero.power === 2 && env.rand(0, 1) < GLOW * dt) {
        showGlow(env, hero.x + hero.w / 2 - 10 * hero.face - cam.x, hero.y + 0.4 * hero.h)
      }
    },
    draw: ctx => drawGame(ctx, game, view),
    decided: () => isDecided(game),
    key(code, down, e) {
      // A key event without text comes from the on-screen pad, unless it is a release made by a pause.
      if (e.key === undefined && !e.lost) game.touch = true
      if (down) press(code, e.repeat)
    },
    pointer(type, x, y) {
      if (type !== 'down') return
      if (game.state === 'intro') skipIntro(game)
      if (game.state !== 'menu') return
      const touched = LEVELS.findIndex((_, i) => inside(cardAt(i), x, y))
      if (touched < 0) return
      game.sel = touched
      env.pointer.down = false
      menuStart(game, env.perks.unlockAll)
    },
  }
}

Arcade.register({
  id: 'hop-hero',
  title: 'Zor Evud',
  category: 'Arcade',
  icon: '🦊',
  color: '#ff8a3d',
  description:
    'Run, hop and stomp through six worlds as Fen the scarf-wearing fox. Bust Star Crates for berries and Ember Blooms, then topple Thornback!',
  controls:
    'Arrows/WASD move · Space/Up/W/Z jump (hold = higher) · X/Shift run · X/Shift or Down throws ember seeds when powered. Touch: hold a direction to sprint, ● jumps, ▼ throws.',
  width: 800,
  height: 480,
  touchPad: true,
  create,
})
