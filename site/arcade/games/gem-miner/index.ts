import type { Env, GameInstance } from '../../contract'
import { makeCanvas } from '../../kit/basics/draw'
import { inside, type Point } from '../../kit/basics/geometry'
import { makeLadder } from '../../kit/levels/ladder'
import { floatNear } from '../../kit/play/hud'
import { type Dir, dirOf, mainAxis } from '../../kit/play/steer'
import { makeRelay } from '../../kit/play/thumbs'
import { drawCave, type View } from './draw/frame'
import { paintCave, px, py, SOILS } from './draw/ground'
import { drawSelect, selectBox } from './draw/select'
import { LEVELS } from './levels'
import { advance, die, type Event, type Game, newGame } from './rules'

/** Pixels from the miner, along both axes, within which the pointer shows no way. */
const NEAR = 18

const GREEN = '#7dff9b'
const GOLD = '#ffd84f'
const SPARKS = ['#e3fcff', '#45c4ff', '#1f7be0']
const DUST = ['#9a97a2', '#c4c1cc']

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const ladder = makeLadder(env, LEVELS.length, { key: 'maxLevel' })
  const view: View = { t: 0, hintT: 0, ground: makeCanvas(env.W, env.H) }
  const ground = view.ground.ctx
  /** Missing while the player picks a cave. */
  let game: Game | undefined
  /** Where the held key leads, and the held pointer. */
  let held: Dir | undefined
  let led: Dir | undefined
  /** The way of the last press, until the miner has taken a step: a short tap counts too. */
  let tapped: Dir | undefined
  const relay = makeRelay(to => {
    led = game && to && wayTo(game, to)
  })

  function tell(game: Game, event: Event) {
    const { miner, cave } = game
    const spot = 'at' in event ? event.at : miner
    const x = px(spot.c)
    const y = py(spot.r)
    const { name, need } = LEVELS[cave]
    switch (event.kind) {
      case 'cave':
        view.hintT = cave ? 3 : 7
        tapped = undefined
        paintCave(ground, game)
        return env.setStatus(`Level ${cave + 1}: ${name} — collect ${need} gems`)
      case 'dug':
        paintCave(ground, game, spot)
        return fx.burst(x, y, [SOILS[cave].earth, SOILS[cave].edge], 5, 90, { size: 3.5, life: 0.35, shape: 'square' })
      case 'gem':
        sfx('score')
        fx.burst(x, y, SPARKS, 8, 140, { gravity: 0, life: 0.35, size: 3, shape: 'spark' })
        return floatNear(env, x, y - 8, `+${event.points}`, GOLD, 17)
      case 'opened':
        sfx('win')
        fx.flash('#bfeaff', 0.12)
        return floatNear(env, x, y - 34, 'Exit open!', GREEN, 24)
      case 'pushed':
        return sfx('hit')
      case 'landed':
        sfx('hit')
        return fx.burst(x, y + 16, DUST, 6, 70, { gravity: 60, size: 3, life: 0.35 })
      case 'exploded':
        sfx('boom')
        paintCave(ground, game)
        fx.shake(10, 0.35)
        for (const dx of [-40, 0, 40])
          for (const dy of [-40, 0, 40]) fx.burst(x + dx, y + dy, SPARKS, 6, 190, { gravity: 0 })
        return
      case 'crawler':
        return floatNear(env, x, y, '+100', GOLD, 22)
      case 'cleared':
        ladder.reach(cave + 2)
        sfx('win')
        fx.burst(x, y, [GREEN, GOLD, '#fff'], 40, 280, { up: 60 })
        return floatNear(env, x, y - 26, `Level clear! +${event.points}`, GREEN, 26)
      case 'died':
        sfx('die')
        fx.shake(12, 0.4)
        fx.flash('#ff4040', 0.2)
        return fx.burst(x, y, ['#ffe25e', '#e8553a', '#3f78d8'], 28, 230)
      case 'won':
        return env.win('All caves cleared! Master miner!')
      case 'over':
        return env.gameOver(event.text)
    }
  }

  function show(game: Game) {
    if (game.score !== env.getScore()) env.setScore(game.score)
    for (const event of game.events.splice(0)) tell(game, event)
  }

  function enter(cave: number) {
    if (cave >= ladder.open()) return
    game = newGame(cave)
    show(game)
  }

  /** The way from the miner to the pointer; undefined when it is close to him. */
  function wayTo({ miner }: Game, pointer: Point): Dir | undefined {
    const dx = pointer.x - px(miner.c)
    const dy = pointer.y - py(miner.r)
    return Math.max(Math.abs(dx), Math.abs(dy)) < NEAR ? undefined : mainAxis(dx, dy)
  }

  return {
    update(dt) {
      view.t += dt
      if (!game) return
      view.hintT -= dt
      // Once the miner has reached the pointer, he goes on the same way.
      const pointer = relay.at()
      if (led && pointer) led = wayTo(game, pointer) ?? led
      if (advance(game, dt, held ?? led ?? tapped)) tapped = undefined
      show(game)
    },
    draw(ctx) {
      if (game) drawCave(ctx, game, view, env)
      else drawSelect(ctx, ladder.open(), view.t, env)
    },
    key(code, down, { repeat }) {
      const dir = dirOf(code)
      if (!game) {
        if (!down || repeat) return
        if (/^Digit[1-6]$/.test(code)) enter(Number(code.slice(5)) - 1)
        if (code === 'Space' || code === 'Enter') enter(ladder.open() - 1)
      } else if (dir && down) {
        held = dir
        if (!repeat) tapped = dir
        view.hintT = Math.min(view.hintT, 1)
      } else if (dir) {
        if (dir === held) held = undefined
      } else if (code === 'KeyR' && down && !repeat) die(game, 'Restarting level…')
    },
    pointer(type, x, y, e) {
      if (!game) {
        const cave = type === 'down' ? LEVELS.findIndex((_, i) => inside(selectBox(i), x, y)) : -1
        if (cave >= 0) enter(cave)
        // The press that picked a cave leads nowhere in it.
        if (game) env.pointer.down = false
        return
      }
      const begins = type === 'down' && !relay.at()
      relay.pointer(type, x, y, e)
      if (begins) tapped = led
    },
    decided: () => !!game && (game.deadT > 0 ? game.lives === 1 : game.clearT > 0 && game.cave === LEVELS.length - 1),
  }
}

Arcade.register({
  id: 'gem-miner',
  title: 'Gem Miner',
  category: 'Arcade',
  icon: '💎',
  color: '#45c4ff',
  description:
    'Tunnel through the earth for sparkling gems while boulders tumble down behind you. Collect enough gems to open the exit — and drop rocks on the cave crawlers.',
  controls:
    'Arrows/WASD dig and move, R restarts the level (costs a life). Mouse/touch: hold toward where you want to go. Pick levels with the mouse or 1-6.',
  touchPad: true,
  create,
})
