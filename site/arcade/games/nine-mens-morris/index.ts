import type { Env, GameInstance } from '../../contract'
import { inside, type Point } from '../../kit/basics/geometry'
import { strays } from '../../kit/play/drag'
import { GOLD, GREEN } from '../../kit/table/colors'
import { VERDICTS } from '../../kit/table/ending'
import { makeSetupGame, type SetupTable } from '../../kit/table/setup-game'
import { NORMAL_NAMES } from '../../kit/table/strengths'
import { aiMove } from './computer'
import {
  DIFF,
  DUST,
  drawBar,
  drawPosition,
  drawSetup,
  drawTable,
  drawTurn,
  FLASH_TIME,
  type Flight,
  GHOST_TIME,
  NEW,
  place,
  pointAt,
  pointMeant,
  trayPlace,
  UNDO,
  type View,
} from './draw'
import {
  apply,
  formsMill,
  type Game,
  type Move,
  millAt,
  newGame,
  type Player,
  type Position,
  phase,
  play,
  removable,
  steps,
  total,
  type Verdict,
  verdict,
} from './rules'

/** Seconds that the computer waits: when it opens, and after a move. */
const OPENING = 0.6
const PAUSE = 0.45
/** From the last move to the end of the round. */
const END = 2.2
/** Pixels a man is dragged before he leaves his point. */
const SLACK = 8

type Press = Point & { id: number }

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const table: SetupTable<{ diff: number; first: number }> = makeSetupGame(env, {
    defaults: { diff: 1, first: 0 },
    choices: [
      { key: 'diff', label: 'Difficulty', at: { x: 235, y: 250, w: 330, h: 44 }, names: NORMAL_NAMES },
      { key: 'first', label: 'First move', at: { x: 235, y: 325, w: 330, h: 44 }, names: ['You (white)', 'CPU'] },
    ],
    start: { x: 310, y: 400, w: 180, h: 54 },
    startLabel: () => '▶  Play',
    setupKey: ({ diff }) => `d${diff}`,
    record: ({ diff }, { w, l, d }) => `Record vs ${NORMAL_NAMES[diff]}:  ${w} W · ${l} L · ${d} D`,
    recordAt: { x: 400, y: 472 },

    playing: () => mode !== 'setup',
    begin() {
      clear()
      game = newGame(cfg.first ? 2 : 1)
      history = []
      aiT = OPENING
      mode = 'play'
      status()
    },
    newAt: NEW,
    leave() {
      // A man still in the air is dropped, so that the game left behind can't go on.
      clear()
      mode = 'setup'
      env.setStatus('Choose a difficulty')
    },
    tap(x, y, { pointerId = 0, pointerType }) {
      const diff = ui.segHit(DIFF, NORMAL_NAMES.length, x, y)
      if (diff >= 0) {
        // It acts at once. The game counts as played against the weakest: nobody cashes in an easy win.
        cfg.diff = diff
        table.amend({ diff: Math.min(diff, table.match.diff) })
        table.save()
        sfx('blip')
      } else if (inside(UNDO, x, y)) undo()
      else if (myTurn()) {
        const at = pointerType === 'touch' ? pointMeant(answering(), x, y) : pointAt(x, y)
        tapBoard(at, { x, y, id: pointerId })
      }
    },
    key(code, { repeat }) {
      if (code === 'KeyU' || code === 'Backspace') undo()
      else if (code === 'KeyN' && !repeat) table.leave()
    },
  })
  const { ui, cfg, ending } = table

  let mode: 'setup' | 'play' | 'end' = 'setup'
  let game: Game = newGame(1)
  /** The game and the score before each of the human's moves. */
  let history: { game: Game; score: number }[] = []
  /** The human's move that has closed a mill and waits for the man to remove. */
  let pending: Move | undefined
  let anim: Flight | undefined
  /** The selected man's point, or −1; and where the press that is still open took hold of him. */
  let sel = -1
  let press: Press | undefined
  let ghosts: View['ghosts'] = []
  let millFx: View['millFx']
  let aiT = 0
  let clock = 0

  const myTurn = () => mode === 'play' && !anim && game.position.turn === 1
  const canUndo = () => myTurn() && history.length > 0
  /** What is to be seen: a pending move has been made, but nothing removed yet. */
  const shown = (): Position => (pending ? apply(game.position, pending) : game.position)
  const goalsOf = (from: number) => steps(game.position, 1).flatMap(([f, t]) => (f === from ? [t] : []))
  const movable = () => shown().b.flatMap((man, i) => (man === 1 && goalsOf(i).length ? [i] : []))

  function status() {
    if (mode !== 'play') return
    const { position } = game
    const doing = {
      place: `place a man (${position.hand[1]} left)`,
      fly: 'you may fly anywhere',
      move: 'move a man',
    }[phase(position, 1)]
    if (pending) env.setStatus('Mill! Remove one of the black men')
    else env.setStatus(position.turn === 2 ? 'Thinking…' : `Your turn — ${doing}`)
  }

  function clear() {
    ending.clear()
    pending = anim = press = millFx = undefined
    sel = -1
    ghosts = []
  }

  // A move

  function launch(move: Move, from?: Point) {
    const { position } = game
    const p = position.turn
    if (p === 1) history.push({ game, score: env.getScore() })
    sel = -1
    const slides = move.f >= 0 && phase(position, p) === 'move'
    const origin = move.f < 0 ? trayPlace(p, position.hand[p] - 1) : place(move.f)
    anim = { p, move, from: from ?? origin, t: 0, time: slides ? 0.28 : 0.38 }
  }

  function land({ p, move }: Flight) {
    sfx('hit')
    if (formsMill(game.position, p, move.f, move.t)) {
      millFx = { m: millAt(apply(game.position, move).b, move.t)!, t: 0 }
      sfx('score')
      if (p === 1) {
        pending = move
        return status()
      }
    }
    settle(move)
  }

  function settle(move: Move) {
    pending = undefined
    if (move.r >= 0) remove(move.r)
    game = play(game, move)
    const end = verdict(game)
    if (end) return finish(end)
    aiT = PAUSE
    status()
  }

  function remove(at: number) {
    const { x, y } = place(at)
    const p = game.position.b[at] as Player
    ghosts = [...ghosts, { x, y, p, t: 0 }]
    fx.burst(x, y, DUST[p], 22, 230)
    fx.shake(5, 0.2)
    sfx('boom')
    if (p === 1) return
    const points = 5 * (table.match.diff + 1)
    env.addScore(points)
    fx.text(x, y - 20, `+${points}`, GOLD)
  }

  function finish({ winner, reason }: Verdict) {
    const { position } = game
    const outcome = (['draw', 'win', 'loss'] as const)[winner ?? 0]
    const text = { draw: 'Draw', win: `You win! ${reason}`, loss: `CPU wins — ${reason}` }[outcome]
    const points = { draw: 40, win: 150 + 25 * total(position, 1), loss: 0 }[outcome] * (table.match.diff + 1)
    mode = 'end'
    table.finish(outcome, { sub: reason, text, points }, END)
    env.setStatus(`${VERDICTS[outcome].title} — ${reason}`)
    cfg.first = 1 - cfg.first
    table.save()

    if (outcome === 'loss') fx.shake(7, 0.35)
    if (outcome !== 'win') return
    for (const [i, man] of position.b.entries()) {
      if (man === 1) fx.burst(place(i).x, place(i).y, ['#fff', GOLD, GREEN], 12)
    }
  }

  /** Takes back the human's last move with the answer to it, and what it earned. */
  function undo() {
    if (!canUndo()) return
    const back = history.pop()!
    game = back.game
    env.setScore(back.score)
    pending = millFx = undefined
    sel = -1
    sfx('blip')
    status()
  }

  function update(dt: number) {
    clock += dt
    if (millFx && (millFx.t += dt) >= FLASH_TIME) millFx = undefined
    ghosts = ghosts.map(ghost => ({ ...ghost, t: ghost.t + dt })).filter(ghost => ghost.t < GHOST_TIME)
    if (anim) {
      anim.t += dt
      if (anim.t < anim.time) return
      const landed = anim
      anim = undefined
      land(landed)
    } else if (!ending.step(dt) && mode === 'play' && game.position.turn === 2) {
      aiT -= dt
      if (aiT <= 0) launch(aiMove(game.position, cfg.diff, env))
    }
  }

  // Input

  /** The points on which a tap does something now. */
  function answering(): number[] {
    if (pending) return removable(shown().b, 2)
    return phase(game.position, 1) === 'place' ? goalsOf(-1) : [...goalsOf(sel), ...movable()]
  }

  function tapBoard(at: number, pointer: Press) {
    if (pending) {
      if (removable(shown().b, 2).includes(at)) settle({ ...pending, r: at })
      else sfx('hit')
    } else if (phase(game.position, 1) === 'place') {
      if (goalsOf(-1).includes(at)) launch({ f: -1, t: at, r: -1 })
    } else if (game.position.b[at] === 1) {
      const free = goalsOf(at).length > 0
      sel = free ? at : -1
      press = free ? pointer : undefined
      sfx(free ? 'blip' : 'hit')
    } else if (!moveTo(at)) sel = -1
  }

  /** Moves the selected man if he can get there. */
  function moveTo(at: number, from?: Point): boolean {
    if (sel < 0 || !goalsOf(sel).includes(at)) return false
    launch({ f: sel, t: at, r: -1 }, from)
    return true
  }

  /** The selected man follows the pointer. */
  const dragged = () => !!press && sel >= 0 && Math.hypot(ui.pointerX - press.x, ui.pointerY - press.y) > SLACK

  function draw() {
    const position = shown()
    const free = myTurn() && !pending
    drawTable(env, ui)
    drawPosition(env, ui, {
      position,
      last: game.last,
      anim,
      millFx,
      ghosts,
      sel,
      goals: free ? goalsOf(sel) : [],
      movable: free && sel < 0 ? movable() : [],
      prey: pending ? removable(position.b, 2) : [],
      dragged: dragged(),
      clock,
    })
    if (mode === 'setup') {
      drawSetup(env, ui)
      table.drawSetup()
      return
    }
    drawBar(env, ui, position, cfg.diff, canUndo())
    if (mode === 'play')
      drawTurn(env, game.position, !!pending, cfg.diff > table.match.diff ? table.match.diff : undefined)
    ending.draw()
  }

  env.setStatus('Choose a difficulty')
  return {
    ...table.instance,
    update,
    draw,
    // The move in the air may be the last one, and so may the computer's answer.
    decided: () => mode !== 'setup' && !myTurn(),

    pointer(type, x, y, e) {
      // The man hangs on the finger that took him.
      if (press && press.id !== (e.pointerId ?? 0)) return
      if (type === 'down') press = undefined
      table.instance.pointer(type, x, y, e)
      if (type !== 'up') return
      if (press && !e.lost && myTurn() && strays(x - press.x, y - press.y, e)) moveTo(pointAt(x, y), { x, y })
      press = undefined
    },
  }
}

Arcade.register({
  id: 'nine-mens-morris',
  title: "Nine Men's Morris",
  category: 'Board & Card',
  icon: '⚪',
  color: '#b5835a',
  description:
    'The ancient mill game. Place your nine men, slide them along the lines, fly when you are down to three — and form mills to capture.',
  controls:
    'Tap a point to place. Tap one of your men, then a highlighted point to move. After a mill, tap an enemy man to remove it. U = undo.',
  startScreen: false,
  create,
})
