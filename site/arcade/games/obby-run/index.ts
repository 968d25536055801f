import type { Env, GameInstance } from '../../contract'
import { plural } from '../../kit/basics/number'
import { whole } from '../../kit/basics/saved'
import { makeLadder } from '../../kit/levels/ladder'
import { makeBest } from '../../kit/levels/records'
import { arrows, FLY_KEYS } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import { COLORS } from './draw/avatar'
import { drawHud, isQuit, isSkip } from './draw/hud'
import { buttonAt, drawMenu, type Menu } from './draw/menu'
import { follow, H, makeView, showStage, W } from './draw/view'
import { drawWorld } from './draw/world'
import { advance, die, finishStage, newRun, type Run, stagePoints, timeText } from './sim/run'
import { BODY_H } from './sim/stage'
import { STAGES } from './sim/stages'
import { BODY_W, type Input } from './sim/step'

/** How far a key moves the selection in the menu: rows are ten long. */
const MOVES: Record<string, number> = {
  ArrowLeft: -1,
  KeyA: -1,
  ArrowRight: 1,
  KeyD: 1,
  ArrowUp: -10,
  ArrowDown: 10,
}
const MINT = '#7dffb0'
const GOLD = '#ffd84f'

function create(env: Env): GameInstance {
  const { fx, sfx, keys, perks } = env
  const last = STAGES.length - 1
  const ladder = makeLadder(env, STAGES.length, { key: 'reached' })
  const view = makeView(env, whole(env.load('color'), 0) % COLORS.length)
  const best = makeBest(env, 'bestTime', 'lowest')
  const menu: Menu = {
    // The furthest stage that the player has earned, also while a pass opens them all.
    sel: Math.min(STAGES.length, whole(env.load('reached'), 1, 1)) - 1,
    isOpen: i => i < ladder.open(),
    bestTime: () => best.value,
  }
  /** Missing in the menu. */
  let run: Run | undefined
  let done = false
  /** The way that each finger on the lower half of the screen asks for. */
  const touches = makeTouches<Input['dir']>()

  function startStage(run: Run) {
    showStage(view, run)
    env.setStatus(`Stage ${run.stage + 1}/${STAGES.length}: ${run.course.name}`)
  }

  function begin(i: number) {
    menu.sel = i
    run = newRun(i)
    env.pointer.down = false
    view.hintT = 6
    sfx('score')
    startStage(run)
  }

  function setColor(i: number) {
    view.colorI = i
    env.save('color', i)
    sfx('blip')
  }

  function fall(run: Run) {
    die(run)
    sfx('hit')
    sfx('boom')
    fx.shake(8, 0.3)
    fx.flash('#ff3b2f', 0.15)
    const { x, y } = onScreen(run, BODY_H / 2)
    fx.burst(x, y, [COLORS[view.colorI], GOLD, '#333'], 22, 260, { shape: 'square', size: 7 })
  }

  function finish(run: Run, skipped: boolean) {
    const points = skipped ? 0 : stagePoints(run)
    if (points) {
      env.addScore(points)
      // It rises up to the next stage's banner, not over it.
      fx.text(W / 2, 246, `Stage clear! +${points}`, MINT, 30)
    }
    sfx('win')
    fx.flash(MINT, 0.15)
    fx.burst(W / 2, 180, [GOLD, MINT, '#6fd3ff', '#ff6fb5'], 40, 320, { shape: 'square' })
    ladder.reach(run.stage + 2)
    if (finishStage(run)) return startStage(run)
    if (run.startStage === 0 && !skipped) best.beat(run.time)
    env.addScore(1000)
    done = true
    env.win(`All ${STAGES.length} stages cleared in ${timeText(run.time)} with ${plural(run.deaths, 'fall')}!`)
  }

  function quit({ stage, cleared, deaths, time }: Run) {
    done = true
    const tally = `${cleared} cleared, ${plural(deaths, 'fall')}`
    env.gameOver(`Reached stage ${stage + 1}/${STAGES.length} (${tally}) in ${timeText(time)}`)
  }

  /** A point on the runner's middle line, `down` pixels below the head. */
  function onScreen({ player }: Run, down: number) {
    return { x: player.x + BODY_W / 2 - view.camX, y: player.y + down - view.camY }
  }

  function touchDir(): Input['dir'] {
    if (touches.holds(1) === touches.holds(-1)) return 0
    return touches.holds(1) ? 1 : -1
  }

  function steering(): Input['dir'] {
    return arrows(keys).x || touchDir()
  }

  function menuKey(code: string) {
    if (code === 'Enter' || code === 'Space') return begin(menu.sel)
    if (code === 'KeyC') return setColor((view.colorI + 1) % COLORS.length)
    const target = menu.sel + (Object.hasOwn(MOVES, code) ? MOVES[code] : 0)
    if (target === menu.sel || target < 0 || target > last || !menu.isOpen(target)) return
    menu.sel = target
    sfx('blip')
  }

  function tapMenu(x: number, y: number) {
    const button = buttonAt(x, y)
    if (button?.kind === 'color') setColor(button.i)
    if (button?.kind === 'play') begin(menu.sel)
    if (button?.kind === 'stage' && menu.isOpen(button.i)) begin(button.i)
  }

  return {
    update(dt) {
      view.t += dt
      if (!run || done) return
      view.hintT -= dt
      view.banner -= dt
      const event = advance(run, steering(), dt)
      if (event === 'dead') return fall(run)
      if (event === 'finish') return finish(run, false)
      if (event === 'jump') sfx('jump')
      if (event === 'pad' || event === 'respawn') {
        const { x, y } = onScreen(run, BODY_H)
        if (event === 'respawn') return fx.burst(x, y, [MINT, '#fff'], 12, 120, { gravity: -100 })
        sfx('shoot')
        fx.burst(x, y, [GOLD, '#fff'], 14, 200, { gravity: 300 })
      }
      if (run.deadT <= 0) follow(view, run, dt)
    },
    draw(ctx) {
      if (!run) return drawMenu(ctx, menu, view)
      drawWorld(ctx, run, view)
      drawHud(ctx, run, view, perks.unlockAll)
    },
    key(code, down, { repeat }) {
      if (!down || done) return
      if (!run) return menuKey(code)
      if (FLY_KEYS.includes(code)) run.jumpEdge = true
      if (code === 'KeyQ') return quit(run)
      // A key held a moment too long must not fall or skip again and again.
      if (repeat || run.deadT > 0) return
      if (code === 'KeyR') fall(run)
      if (code === 'KeyN' && perks.unlockAll) finish(run, true)
    },
    pointer(type, x, y, { pointerId = 0, lost }) {
      if (type === 'up') touches.release(pointerId, lost)
      if (type !== 'down' || done) return
      if (!run) return tapMenu(x, y)
      if (isQuit(x, y)) quit(run)
      else if (perks.unlockAll && isSkip(x, y)) {
        if (run.deadT <= 0) finish(run, true)
      } else if (y < H / 2) run.jumpEdge = true
      else touches.press(pointerId, x < W / 2 ? -1 : 1)
    },
  }
}

Arcade.register({
  id: 'obby-run',
  title: 'Vuzo Vez',
  category: 'Arcade',
  icon: '🧱',
  color: '#e8413c',
  description:
    'A blocky obstacle course in the sky: 30 stages of lava bricks, conveyors, jump pads, spinning bars and vanishing tiles. Every stage is a checkpoint.',
  controls: 'Arrows / A-D to run, Space / W / Up to jump, R respawn, Q quit. Touch: on-screen pad + jump button.',
  touchPad: true,
  create,
})
