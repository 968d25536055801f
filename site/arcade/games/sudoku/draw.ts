import type { Env } from '../../contract'
import { boxPath, type Ctx, centreText, fillBox, painted, paste, setShadow, stroke, wash } from '../../kit/basics/draw'
import { back } from '../../kit/basics/ease'
import { inside, type Rect } from '../../kit/basics/geometry'
import { centre, corner, type Grid } from '../../kit/basics/grid'
import { textIn } from '../../kit/basics/text'
import type { makeBestTimes } from '../../kit/levels/times'
import type { makeFlatButtons } from '../../kit/menu/buttons'
import { conflicts, DIFFS, digitDone, type Game, peers } from './rules'

export const BOARD: Grid = { w: 9, h: 9, size: 58, left: 36, top: 39 }
const SIDE = 9 * BOARD.size
export const MIDDLE = { x: BOARD.left + SIDE / 2, y: BOARD.top + SIDE / 2 }
/** The line on which the side panel is centred. */
export const PANEL_X = 689
export const GOLD = '#f5d58a'
export const BLUE = '#7fc3ff'
const ORANGE = '#e59866'

/** Seconds for which a complete unit lights up, and for which a clash shows red. */
const PULSE = 0.8
const CLASH = 0.4

/** What only the screen knows of a puzzle. */
export type View = {
  /** The swelling of fresh digits, 1 to 0. */
  pops: number[]
  /** Complete units, lit up cell after cell. */
  pulses: { cells: readonly number[]; age: number }[]
  /** The cell of the last clash, and the seconds for which it is still red. */
  clash: { cell: number; left: number }
  /** Where the selection box is on its way to the selected cell. */
  box?: { x: number; y: number }
  /** Seconds since the puzzle was solved. */
  partyT: number
}

export const makeView = (): View => ({
  pops: Array(81).fill(0),
  pulses: [],
  clash: { cell: -1, left: 0 },
  partyT: 0,
})

export const markClash = (view: View, cell: number) => {
  view.clash = { cell, left: CLASH }
}

export function advance(view: View, { sel, done }: Game, dt: number) {
  view.pops = view.pops.map(pop => Math.max(0, pop - 4 * dt))
  for (const pulse of view.pulses) pulse.age += dt
  view.pulses = view.pulses.filter(({ age }) => age < PULSE)
  view.clash.left = Math.max(0, view.clash.left - dt)
  if (done) view.partyT += dt
  if (sel < 0) return
  const to = corner(BOARD, sel)
  const { x, y } = view.box ?? to
  const k = 1 - Math.exp(-22 * dt)
  view.box = { x: x + (to.x - x) * k, y: y + (to.y - y) * k }
}

/** Night-blue paper, and the frame in which the board lies. */
const background = painted(800, 600, ctx => {
  wash(ctx, '#182236', '#0b101b')
  setShadow(ctx, 'rgba(0,0,0,0.6)', 24, 8)
  fillBox(ctx, BOARD.left - 5, BOARD.top - 5, SIDE + 10, SIDE + 10, 8, '#8da4c9')
})

export function drawBoard(env: Env, game: Game, view: View, noteMode: boolean) {
  const { ctx, text } = env
  const { grid, given, sel, done } = game
  const { size, left, top } = BOARD
  paste(ctx, background(), 0, 0)
  const wrong = conflicts(grid)
  const near = new Set(sel < 0 ? [] : peers(sel))
  const chosen = sel < 0 ? 0 : grid[sel]
  const light = pulseLight(view)

  for (let i = 0; i < 81; i++) {
    const { x, y } = corner(BOARD, i)
    let fill = near.has(i) ? '#232e42' : '#1c2433'
    if (chosen && grid[i] === chosen) fill = '#2f4a6e'
    if (wrong.has(i)) fill = '#5a2430'
    if (i === sel) fill = noteMode ? '#6b5a2a' : '#3d6fb0'
    ctx.fillStyle = done ? '#1c2433' : fill
    ctx.fillRect(x, y, size, size)
    if (done) {
      const sweep = env.clamp(3 * view.partyT - 0.1 * (Math.floor(i / 9) + (i % 9)), 0, 1)
      ctx.fillStyle = `hsla(${(7 * i + 300 * view.partyT) % 360},60%,40%,${sweep})`
      ctx.fillRect(x, y, size, size)
    }
    if (light[i]) {
      ctx.fillStyle = `rgba(127,195,255,${0.45 * light[i]})`
      ctx.fillRect(x, y, size, size)
    }
  }
  if (view.clash.left > 0) {
    const { x, y } = corner(BOARD, view.clash.cell)
    ctx.fillStyle = `rgba(255,90,100,${view.clash.left})`
    ctx.fillRect(x, y, size, size)
  }

  drawNotes(ctx, game, chosen)
  const complete = Array.from({ length: 10 }, (_, v) => digitDone(game, v))
  grid.forEach((v, i) => {
    if (!v) return
    const { x, y } = centre(BOARD, i)
    const size = view.pops[i] ? 32 * (0.4 + 0.6 * back(1 - view.pops[i])) : 32
    const color = wrong.has(i) ? '#ff7a85' : given[i] ? '#e8edf5' : complete[v] ? '#8fe0b0' : BLUE
    text(v, x, y + 2, size, color)
  })

  for (const thick of [false, true]) {
    ctx.strokeStyle = thick ? '#8da4c9' : '#3b4a66'
    ctx.lineWidth = thick ? 3 : 1
    ctx.beginPath()
    for (let k = 0; k < 10; k++) {
      if ((k % 3 === 0) !== thick) continue
      ctx.moveTo(left + k * size, top)
      ctx.lineTo(left + k * size, top + SIDE)
      ctx.moveTo(left, top + k * size)
      ctx.lineTo(left + SIDE, top + k * size)
    }
    ctx.stroke()
  }
  if (done || sel < 0 || !view.box) return
  boxPath(ctx, view.box.x + 2, view.box.y + 2, size - 4, size - 4, 7)
  stroke(ctx, noteMode ? GOLD : '#cfe6ff', 2.5)
}

/** How brightly the pulses light each cell, 0 to 1. */
function pulseLight({ pulses }: View): number[] {
  const light = Array<number>(81).fill(0)
  for (const { cells, age } of pulses) {
    cells.forEach((cell, k) => {
      light[cell] = Math.max(light[cell], 1 - Math.abs(12 * age - k) / 3)
    })
  }
  return light
}

function drawNotes(ctx: Ctx, { notes }: Game, chosen: number) {
  ctx.save()
  centreText(ctx, 'bold 13px system-ui, sans-serif')
  const third = BOARD.size / 3
  notes.forEach((marks, i) => {
    const { x, y } = corner(BOARD, i)
    for (const v of marks) {
      ctx.fillStyle = v === chosen ? '#ffd36b' : '#9fb2d0'
      ctx.fillText(`${v}`, x + (((v - 1) % 3) + 0.5) * third, y + (Math.floor((v - 1) / 3) + 0.5) * third + 1)
    }
  })
  ctx.restore()
}

export type Actions = Record<'notes' | 'erase' | 'undo' | 'hint' | 'fill', () => void> & {
  choose(diff: number): void
  enter(digit: number): void
}

export function drawPanel(
  env: Env,
  { button }: Pick<ReturnType<typeof makeFlatButtons>, 'button'>,
  game: Game,
  times: ReturnType<typeof makeBestTimes>,
  noteMode: boolean,
  act: Actions,
) {
  const { ctx, text } = env
  const { diff, time, done, mistakes, hints, streak, bestStreak } = game
  text('SUDOKU', PANEL_X, 26, 28, '#e8edf5')
  DIFFS.forEach(({ name, color }, i) => {
    const x = 592 + 50 * i
    button(x, 52, 46, 32, '', () => act.choose(i), i === diff ? color : undefined)
    textIn(env, 43, name, x + 23, 69, 11, i === diff ? '#10151f' : '#cfdaec')
  })
  const best = times.of(diff)
  const late = !done && times.isPast(diff, time)
  text(`⏱ ${Math.floor(time)}s${best ? `   best ${best}s` : ''}`, PANEL_X, 98, 15, late ? ORANGE : '#cfdaec')
  drawProgress(ctx, game)

  for (let v = 1; v <= 9; v++) drawPadKey(env, button, game, v, noteMode, act)
  button(592, 326, 93, 44, `✎ Notes ${noteMode ? 'ON' : 'off'}`, act.notes, noteMode ? '#b8892a' : undefined, 15)
  button(691, 326, 93, 44, '⌫ Erase', act.erase, undefined, 15)
  button(592, 376, 93, 44, '↶ Undo', act.undo, undefined, 15)
  button(691, 376, 93, 44, '💡 Hint', act.hint, undefined, 15)
  button(592, 426, 192, 40, '✎ Fill all notes (F)', act.fill, undefined, 15)

  text(`Mistakes: ${mistakes}   Hints: ${hints}`, PANEL_X, 488, 14, mistakes ? '#ff9aa2' : '#9fb2d0')
  if (streak >= 3) text(`🔥 Streak ${streak}  (best ${bestStreak})`, PANEL_X, 510, 13, ORANGE)
  else text(`Best streak: ${bestStreak}`, PANEL_X, 510, 13, '#9fb2d0')
  text('Red = conflict', PANEL_X, 532, 11, '#7588a8')
  text('tap a number again to clear', PANEL_X, 547, 11, '#7588a8')
}

function drawProgress(ctx: Ctx, { diff, given, grid, sol }: Game) {
  const holes = given.filter(flag => !flag).length
  const right = grid.filter((v, i) => !given[i] && v === sol[i]).length
  fillBox(ctx, 592, 112, 194, 6, 3, 'rgba(255,255,255,0.1)')
  if (!right) return
  fillBox(ctx, 592, 112, Math.max(6, (194 * right) / holes), 6, 3, DIFFS[diff].color)
}

/** A key of the number pad, with how many of its digit are still to place. */
function drawPadKey(
  { text, pointer }: Env,
  button: ReturnType<typeof makeFlatButtons>['button'],
  { grid }: Game,
  v: number,
  noteMode: boolean,
  act: Actions,
) {
  const at: Rect = { x: 592 + 68 * ((v - 1) % 3), y: 128 + 66 * Math.floor((v - 1) / 3), w: 58, h: 58 }
  const left = 9 - grid.filter(digit => digit === v).length
  const isHot = inside(at, pointer.x, pointer.y)
  const fill = isHot ? '#3d6fb0' : left <= 0 ? '#1a2130' : noteMode ? '#3a3420' : '#26324a'
  button(at.x, at.y, at.w, at.h, '', () => act.enter(v), fill)
  const color = left <= 0 ? '#4b5a75' : noteMode ? GOLD : '#e8edf5'
  text(v, at.x + 29, at.y + 31, noteMode ? 20 : 28, color)
  if (left > 0) text(left, at.x + 50, at.y + 10, 10, '#9fb2d0')
}

/** `left`: seconds for which it still shows. */
export function drawHelp({ ctx, text }: Env, left: number) {
  ctx.save()
  ctx.globalAlpha = Math.min(1, left)
  fillBox(ctx, MIDDLE.x - 201, MIDDLE.y - 24, 402, 48, 14, 'rgba(8,12,20,0.88)')
  text('Pick a cell, then a number', MIDDLE.x, MIDDLE.y + 1, 20)
  ctx.restore()
}
