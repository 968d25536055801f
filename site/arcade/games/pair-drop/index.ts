import type { Env, GameInstance, PointerInfo, PointerKind } from '../../contract'
import { inside, type Point, under } from '../../kit/basics/geometry'
import { makeLadder } from '../../kit/levels/ladder'
import { makeBest } from '../../kit/levels/records'
import { makeScreens } from '../../kit/menu/screens'
import { DOWN, dirOf, UP } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import { CPU_LEVELS, makeComputer } from './computer'
import { advanceView, CELL, COL, LEVEL_BTN, land, MODE_BTN, makePainter, makeView, origin, YELLOW } from './draw'
import * as rules from './rules'

/** Seconds between a full well and the end of the round. */
const END_PAUSE = 1.3
/** Pixels that a finger travels down for a drop, and how near a tap has to be to turn the pair. */
const SWIPE = 50
const NEAR = 0.9 * CELL

function create(env: Env): GameInstance {
  const { fx, sfx, keys } = env
  const paint = makePainter(env)
  const screens = makeScreens<'menu' | 'play'>(env, 'menu')
  const ladder = makeLadder(env, CPU_LEVELS, { key: 'cpu' })
  const bestChain = makeBest(env, 'bestChain')
  /** Where each finger came down; none once it has dropped a pair. */
  const touches = makeTouches<Point | undefined>()
  /** 1 is the duel. */
  let mode = 0
  let cpuLv = ladder.open()
  let view = makeView()
  let round = rules.newRound(1, env, tell)
  let think: ((dt: number) => void) | undefined

  function start(m: number) {
    mode = m
    round = rules.newRound(m + 1, env, tell)
    think = m ? makeComputer(round.wells[1], cpuLv, env.rand) : undefined
    view = { ...makeView(), t: view.t }
    screens.go('play')
    env.setScore(0)
    sfx('blip')
    env.setStatus(m ? `Vs CPU level ${cpuLv}` : 'Endless — speed rises as you pop')
  }

  /** Shows and sounds what happens in a well. */
  function tell(event: rules.Event) {
    const { kind, well } = event
    const { x, y } = origin(round, well)
    if (kind === 'lock') sfx('blip')
    else if (kind === 'dead') sfx('die')
    else if (kind === 'land') land(view, round.wells.indexOf(well), event.cells)
    else if (kind === 'garbage') {
      sfx('hit')
      if (well === round.wells[0]) fx.shake(5, 0.2)
    } else if (kind === 'burst') {
      for (const { cell, color } of event.blobs) {
        const left = x + ((cell % rules.COLS) + 0.5) * CELL
        const top = y + (Math.floor(cell / rules.COLS) + 0.5) * CELL
        fx.burst(left, top, [COL[color][1], COL[color][0]], 6, 160, { gravity: 300, life: 0.5 })
      }
    } else if (kind === 'chain') {
      const { chain } = well
      const at = { x: x + (rules.COLS * CELL) / 2, y: y + (rules.ROWS * CELL) / 2 - 40 }
      sfx(chain > 1 ? 'win' : 'score')
      if (chain < 2) return fx.text(at.x, at.y, `+${event.points}`, '#fff', 20)
      fx.text(at.x, at.y, `${chain} CHAIN!`, YELLOW, 24 + 4 * chain)
      fx.shake(3 + 2 * chain, 0.25)
    }
  }

  /** The first well that is full loses; the player's counts first. */
  function topOut() {
    const [own] = round.wells
    if (own.dead) return fx.shake(10, 0.4)
    own.score += 1000 * cpuLv
    env.setScore(own.score)
    fx.flash(YELLOW, 0.2)
  }

  function end() {
    const [own, foe] = round.wells
    bestChain.beat(own.maxChain)
    if (!own.dead) {
      ladder.reach(cpuLv + 1)
      env.win(`You beat CPU level ${cpuLv}!`)
    } else env.gameOver(foe ? 'The CPU wins this round' : `Stacked out! Best chain ${own.maxChain}`)
  }

  function pickLevel(way: number) {
    mode = 1
    cpuLv = env.clamp(cpuLv + way, 1, ladder.open())
  }

  function menuKey(code: string) {
    const dir = dirOf(code)
    if (dir === UP) mode = 0
    else if (dir === DOWN) mode = 1
    else if (dir && mode) pickLevel(dir.x)
    else if (code === 'Space' || code === 'Enter') start(mode)
  }

  function menuPress(x: number, y: number) {
    const arrow = under(LEVEL_BTN, x, y)
    const card = MODE_BTN.findIndex(at => inside(at, x, y))
    if (arrow) pickLevel(arrow === 'lower' ? -1 : 1)
    else if (card >= 0) start(card)
  }

  function playKey(code: string, repeat: boolean) {
    const [own] = round.wells
    const dir = dirOf(code)
    if (dir === UP || code === 'KeyX' || code === 'KeyZ') {
      if (rules.rotate(own, code === 'KeyZ' ? -1 : 1)) sfx('blip')
    } else if (dir?.x) rules.move(own, dir.x)
    else if (code === 'Space' && !repeat) rules.hardDrop(round, own)
  }

  /** A swipe down drops the pair at once; a tap turns it, or moves it to the side where the finger was. */
  function gesture(type: PointerKind, x: number, y: number, { pointerId: id = 0, lost }: PointerInfo) {
    const [own] = round.wells
    if (type === 'down') return touches.press(id, { x, y })
    const from = type === 'move' ? touches.of(id) : touches.release(id, lost)
    if (!from) return
    if (type === 'move') {
      if (y - from.y <= SWIPE) return
      touches.turn(id, undefined)
      if (own.piece) rules.hardDrop(round, own)
      return
    }
    if (!own.piece) return
    const way = from.x - (origin(round, own).x + (own.piece.x + 0.5) * CELL)
    if (Math.abs(way) <= NEAR) rules.rotate(own, 1)
    else rules.move(own, Math.sign(way))
  }

  return {
    update(dt) {
      screens.step(dt)
      advanceView(view, dt)
      if (screens.now === 'menu') return
      const { wells } = round
      if (view.overT) {
        view.overT += dt
        if (view.overT >= END_PAUSE) end()
        return
      }
      wells[0].soft = keys.ArrowDown || keys.KeyS
      rules.advance(round, dt, think)
      env.setScore(wells[0].score)
      if (!wells.some(well => well.dead)) return
      view.overT = dt
      topOut()
    },

    draw() {
      if (screens.now === 'play') return paint.play(round, view, cpuLv, bestChain.value)
      const open = ladder.open()
      cpuLv = Math.min(cpuLv, open)
      paint.menu(view.t, mode, cpuLv, open, bestChain.value)
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      if (screens.now === 'play') {
        if (!view.overT) playKey(code, e.repeat)
      } else if (!e.repeat) menuKey(code)
    },

    pointer(type, x, y, e) {
      if (screens.now === 'play') {
        if (!view.overT) gesture(type, x, y, e)
      } else if (type === 'down') menuPress(x, y)
    },

    // Also while no pair is falling: what the last one leads to can't be changed.
    decided: () => screens.now === 'play' && (view.overT > 0 || !round.wells[0].piece),
  }
}

Arcade.register({
  id: 'pair-drop',
  title: 'Pair Drop',
  category: 'Arcade',
  icon: '🫧',
  color: '#ff6fb1',
  touchPad: true,
  description:
    'Stack falling blob pairs, connect 4 of a colour to pop them and set up chain reactions. Play endless or battle the CPU with garbage blobs.',
  controls:
    '←/→ move, ↑/X rotate (Z = other way), ↓ soft drop, Space hard drop. Touch: tap left/right of the pair to move, tap it to rotate, swipe down to drop.',
  create,
})
