import type { Env, GameInstance } from '../../contract'
import { inside, type Point, under } from '../../kit/basics/geometry'
import { cellAt, moveCursor } from '../../kit/basics/grid'
import { makeBest, makeBestList } from '../../kit/levels/records'
import { RESULT_WAIT } from '../../kit/levels/star-levels'
import { liftFinger } from '../../kit/menu/buttons'
import { makeScreens } from '../../kit/menu/screens'
import { makeCounter } from '../../kit/play/counter'
import { type Dir, dirOf, mainAxis } from '../../kit/play/steer'
import {
  BTN,
  CLASSIC_CARD,
  COLORS,
  GOLD,
  GREEN,
  GRID,
  MIDDLE,
  makePainter,
  middle,
  PANEL_X,
  RED,
  RES,
  SIX,
  TILE,
} from './draw'
import { dropIn, move as moveGems, stack } from './motion'
import * as rules from './rules'

const { CLASSIC, LEVELS, N } = rules

/** Seconds that a blast shows before gems fall: a line's, and one that a swap set off without a line. */
const CLEAR_PAUSE = 0.24
const SWAP_PAUSE = 0.3
/** Seconds from the last move to the result. */
const END_PAUSE = 0.7
/** Seconds of waiting after which a move is shown. */
const PATIENCE = 7
/** A dragged gem follows this far, and a little further it swaps. */
const LEASH = 0.3 * GRID.size
const PULL = 0.35 * GRID.size

const SPARKS = ['#fff', GOLD, '#ff8c42']
const CHEERS = ['Great!', 'Super!', 'Amazing!', 'Incredible!']
const LABELS = { row: 'Line gem!', column: 'Line gem!', bomb: 'Bomb!', rainbow: 'Rainbow gem!' }

/** A finger on a gem; `again` when that gem was selected before. */
type Hand = { id: number; from: Point; cell: number; shift: Point; again: boolean }

function create(env: Env): GameInstance {
  const { fx, sfx, rand, randInt, clamp } = env
  const counter = makeCounter(env, 9)
  const paint = makePainter(env, counter)
  const screens = makeScreens<'menu' | 'play' | 'result', Hand>(env, 'menu')
  const best = makeBestList(env, 'stars', LEVELS.length, 3)
  const stars = best.values
  const classicBest = makeBest(env, 'classicBest')

  let t = 0
  /** −1 is Classic. */
  let level = -1
  let goal = CLASSIC
  let board = rules.makeBoard(goal.colors, randInt)
  let bodies = dropIn(board)
  let phase: 'fall' | 'idle' | 'swap' | 'back' | 'clear' | 'end' = 'fall'
  /** Seconds left of "clear" and "end", and those spent idle. */
  let wait = 0
  let idleT = 0
  let swapping: rules.Move = [0, 1]
  let cleared: number[] = []
  /** The step of the cascade; 0 between moves. */
  let combo = 0
  let movesLeft = 0
  let reached = false
  let warned = false
  let pulse = 0
  let tipT = 0
  /** Cells; −1 for none. */
  let selected = -1
  let cursor = -1
  let hint: rules.Move | undefined
  /** Stars of the last result. */
  let earned = 0
  status()

  function status() {
    if (screens.now === 'menu') return env.setStatus('Pick Classic or a level')
    const mode = level < 0 ? 'Classic' : `Level ${level + 1}`
    env.setStatus(`${mode}   Moves left: ${movesLeft}${goal.target ? `   Target: ${goal.target}` : ''}`)
  }

  function begin(l: number) {
    level = l
    goal = LEVELS[l] ?? CLASSIC
    movesLeft = goal.moves
    reached = warned = false
    pulse = 0
    tipT = l <= 0 ? 6 : 3
    selected = cursor = -1
    env.setScore(0)
    counter.reset()
    screens.go('play')
    dropBoard()
    status()
  }

  /** A new board drops in. */
  function dropBoard() {
    board = rules.makeBoard(goal.colors, randInt)
    bodies = dropIn(board)
    phase = 'fall'
    combo = 0
    hint = undefined
  }

  function toMenu() {
    if (screens.finish()) return
    screens.go('menu')
    status()
  }

  // A move and what follows

  function trySwap(a: number, b: number) {
    if (phase !== 'idle' || !rules.adjacent(a, b)) return
    swapping = [a, b]
    rules.swap(board, swapping)
    phase = 'swap'
    selected = -1
    hint = undefined
    screens.hand = undefined
    idleT = 0
    tipT = Math.min(tipT, 0.5)
    sfx('blip')
  }

  function afterSwap() {
    const withRainbow = swapping.some(cell => board.gems[cell].special === 'rainbow')
    const fired = rules.fireSwap(board, swapping, randInt)
    const blast = fired ?? rules.clearRuns(board, 1, swapping)
    if (!blast) return refuse()
    movesLeft--
    status()
    explode(blast, fired ? SWAP_PAUSE : CLEAR_PAUSE)
    if (!withRainbow) return
    fx.flash('#fff', 0.2)
    fx.shake(12, 0.4)
  }

  function refuse() {
    rules.swap(board, swapping)
    phase = 'back'
    sfx('hit')
    const [a, b] = swapping.map(middle)
    for (const cell of swapping) bodies.get(board.gems[cell])!.wiggle = 0.35
    fx.text((a.x + b.x) / 2, (a.y + b.y) / 2 - 20, 'No match', '#ffb3c7', 16)
  }

  function explode(blast: rules.Blast, pause: number) {
    cleared = blast.cleared
    combo++
    phase = 'clear'
    wait = pause
    for (const cell of cleared) bodies.get(board.gems[cell])!.dying = true
    for (const { cell } of blast.made) bodies.get(board.gems[cell])!.land = 1
    env.addScore(blast.points)
    show(blast)
  }

  function show({ made, fired, points }: rules.Blast) {
    for (const { cell, special } of made) {
      const { x, y } = middle(cell)
      fx.text(x, y - GRID.size / 2, LABELS[special], '#fff', 18)
    }
    const at = cleared.map(middle)
    cleared.forEach((cell, i) => {
      const colors = COLORS[board.gems[cell].color]?.slice(0, 2) ?? '#fff'
      fx.burst(at[i].x, at[i].y, colors, 5, 180, { gravity: 300, life: 0.5, size: 3, shape: 'square' })
    })
    const mean = (axis: 'x' | 'y') => at.reduce((sum, point) => sum + point[axis], 0) / at.length
    fx.text(mean('x'), mean('y'), `+${points}`, combo > 2 ? GOLD : '#fff', 22 + Math.min(14, 3 * combo))
    sfx(combo > 1 ? 'score' : 'hit')
    if (combo >= 3) {
      fx.text(MIDDLE.x, MIDDLE.y - 40, CHEERS[Math.min(combo, 6) - 3], '#ff8fab', 34)
      fx.shake(4 + combo, 0.25)
    }
    if (!fired.length) return
    for (const { cell, special } of fired) spark(cell, special)
    const big = fired.filter(({ special }) => special === 'bomb' || special === 'rainbow').length
    fx.shake(6 + big + fired.length, 0.3)
    sfx('boom')
    if (fired.some(({ special }) => special === 'rainbow')) fx.flash('#ffffff', 0.18)
  }

  function spark(cell: number, special: rules.Special) {
    const { x, y } = middle(cell)
    const look = { shape: 'spark', gravity: 200 } as const
    if (special === 'bomb') return fx.burst(x, y, SPARKS, 24, 300, look)
    if (special === 'rainbow') return fx.burst(x, y, SPARKS, 40, 420, look)
    for (let i = 0; i < N; i++) {
      const along = middle(special === 'row' ? cell - (cell % N) + i : N * i + (cell % N))
      fx.burst(along.x, along.y, ['#fff', '#bff'], 3, 120, { shape: 'spark', gravity: 0, life: 0.35 })
    }
  }

  /** Everything has fallen: the next line of the cascade, or the player's turn. */
  function rest() {
    const blast = rules.clearRuns(board, combo + 1)
    if (blast) return explode(blast, CLEAR_PAUSE)
    phase = 'idle'
    combo = idleT = 0
    if (goal.target && !reached && env.getScore() >= goal.target) {
      reached = true
      fx.text(MIDDLE.x, MIDDLE.y, 'Target reached!', GREEN, 34)
      sfx('win')
    }
    if (movesLeft <= 0) {
      phase = 'end'
      wait = END_PAUSE
    } else if (!rules.findMoves(board).length) reshuffle()
  }

  function reshuffle() {
    if (rules.recolor(board, randInt)) for (const gem of board.gems) bodies.get(gem)!.land = 1
    else dropBoard()
    fx.text(MIDDLE.x, MIDDLE.y, 'Shuffle!', '#fff', 32)
    sfx('jump')
  }

  function endRound() {
    const score = env.getScore()
    if (level < 0) {
      classicBest.beat(score)
      return env.gameOver(`Classic: ${score} points`)
    }
    earned = rules.starsFor(score, goal.target)
    best.beat(level, earned)
    screens.go('result')
    if (!earned) return sfx('die')
    sfx('win')
    fx.flash('#ffe0ec', 0.2)
    for (let i = 0; i < 5; i++) {
      const x = rand(GRID.left, GRID.left + N * GRID.size)
      fx.burst(x, rand(GRID.top, MIDDLE.y), SIX, 20, 300, { life: 1.1, shape: 'square' })
    }
  }

  function step(dt: number, settled: boolean) {
    wait -= dt
    if (phase === 'swap' && settled) afterSwap()
    else if (phase === 'back' && settled) phase = 'idle'
    else if (phase === 'clear' && wait <= 0) {
      stack(bodies, rules.fall(board, cleared, randInt))
      phase = 'fall'
    } else if (phase === 'fall' && settled) rest()
    else if (phase === 'end' && wait <= 0) endRound()
    else if (phase === 'idle') {
      idleT += dt
      if (idleT > PATIENCE) hint ??= rules.findMoves(board)[0]
    }
  }

  function warn() {
    if (warned || movesLeft !== 5) return
    warned = true
    pulse = 1
    fx.text(PANEL_X, 340, '5 moves left!', RED, 20)
  }

  // Input

  const hasNext = () => earned > 0 && level + 1 < LEVELS.length
  const goOn = () => begin(hasNext() ? level + 1 : level)

  function askHint() {
    const moves = phase === 'idle' ? rules.findMoves(board) : []
    if (moves.length) hint = moves[randInt(0, moves.length - 1)]
  }

  function select(cell: number) {
    selected = cell
    if (cell >= 0) sfx('blip')
  }

  function moveOn(dir: Dir) {
    if (cursor < 0) {
      cursor = selected < 0 ? 3 * N + 3 : selected
      return
    }
    cursor = moveCursor(GRID, cursor, dir)
    if (selected >= 0) trySwap(selected, cursor)
  }

  function playKey(code: string, repeat: boolean) {
    const dir = dirOf(code)
    // A held arrow moves the cursor on, but never swaps.
    if (dir && !(repeat && selected >= 0)) moveOn(dir)
    if (repeat) return
    if (code === 'KeyH') askHint()
    if ((code === 'Space' || code === 'Enter') && cursor >= 0 && phase === 'idle') {
      select(cursor === selected ? -1 : cursor)
    }
  }

  function menuPress(x: number, y: number) {
    const i = inside(CLASSIC_CARD, x, y) ? -1 : LEVELS.findIndex((_, tile) => inside(TILE(tile), x, y))
    if (i < 0 && !inside(CLASSIC_CARD, x, y)) return
    if (i >= 0 && !paint.open(i, stars[i - 1])) return paint.refuse(x, y, '🔒 Beat the previous level', '#ffb3c7')
    sfx('score')
    begin(i)
  }

  function press(x: number, y: number, id: number) {
    cursor = -1
    const button = under(BTN, x, y)
    if (button === 'menu') {
      sfx('blip')
      return toMenu()
    }
    if (phase !== 'idle') return
    if (button) {
      sfx('blip')
      return askHint()
    }
    const cell = cellAt(GRID, x, y)
    if (cell < 0) return
    if (selected >= 0 && rules.adjacent(selected, cell)) return trySwap(selected, cell)
    // The gem in the first hand stays there.
    if (screens.hand) return
    screens.hand = { id, from: { x, y }, cell, shift: { x: 0, y: 0 }, again: cell === selected }
    if (cell !== selected) select(cell)
  }

  function drag(hand: Hand, x: number, y: number) {
    const dx = x - hand.from.x
    const dy = y - hand.from.y
    const dir = mainAxis(dx, dy)
    const way = dir.x ? dx : dy
    const follow = clamp(way, -LEASH, LEASH)
    hand.shift = dir.x ? { x: follow, y: 0 } : { x: 0, y: follow }
    if (Math.abs(way) <= PULL) return
    screens.hand = undefined
    const column = (hand.cell % N) + dir.x
    const to = hand.cell + dir.x + N * dir.y
    if (column >= 0 && column < N && to >= 0 && to < N * N) trySwap(hand.cell, to)
  }

  return {
    update(dt) {
      t += dt
      screens.step(dt)
      if (screens.now === 'menu') return
      if (phase === 'idle') tipT -= dt
      const settled = moveGems(bodies, board, dt, phase !== 'swap' && phase !== 'back')
      counter.step(dt)
      pulse = Math.max(0, pulse - 2 * dt)
      if (screens.now !== 'play') return
      warn()
      step(dt, settled)
    },

    draw() {
      if (screens.now === 'menu') return paint.menu(t, stars, classicBest.value)
      const scene = {
        board,
        bodies,
        level,
        rules: goal,
        movesLeft,
        idle: phase === 'idle',
        combo,
        selected,
        cursor,
        hint,
        shift: screens.hand?.shift,
        pulse,
        tipT,
        classicBest: classicBest.value,
      }
      paint.play(scene, t, screens.now === 'play')
      if (screens.now === 'result') paint.result(screens.t, goal, earned, hasNext())
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      if (screens.now !== 'menu' && code === 'Escape') {
        e.preventDefault?.()
        return toMenu()
      }
      if (screens.now === 'play') return playKey(code, e.repeat)
      if (e.repeat || (code !== 'Enter' && code !== 'Space')) return
      if (screens.now === 'menu') begin(-1)
      else goOn()
    },

    pointer(type, x, y, e) {
      const { pointerId = 0, lost } = e
      liftFinger(env, type, e)
      if (screens.now === 'menu') {
        if (type === 'down') menuPress(x, y)
        return
      }
      if (screens.now === 'result') {
        const choice = type === 'down' && screens.t >= RESULT_WAIT && under(RES, x, y)
        if (choice) choice === 'levels' ? toMenu() : goOn()
        return
      }
      if (type === 'down') return press(x, y, pointerId)
      const { hand } = screens
      if (hand?.id !== pointerId) return
      if (type === 'move') return drag(hand, x, y)
      screens.hand = undefined
      if (hand.again && !lost) selected = -1
    },

    /** Also while the last swap is under way, which may yet be refused. */
    decided: () => screens.now === 'play' && movesLeft === (phase === 'swap' ? 1 : 0),
  }
}

Arcade.register({
  id: 'gem-swap',
  title: 'Gem Swap',
  category: 'Puzzle',
  icon: '💎',
  color: '#e91e63',
  description:
    'Swap neighbouring gems to line up three or more. Match 4 for a line gem, L/T shapes for a bomb, 5 for a rainbow gem. 20 levels plus Classic.',
  controls:
    'Drag a gem toward a neighbour, or tap one gem then a neighbour. Keyboard: arrows move the cursor, Space picks / swaps. H = hint, Esc = menu.',
  create,
})
