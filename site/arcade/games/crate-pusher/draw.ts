/*
 * Paints a crate-pushing puzzle on a canvas: the level menu, a level in play and the panel after
 * it. The rules' Game says in which cells things are; a View adds where they are drawn at the
 * moment and how far their animations have run. makeView builds a view for a level, advance moves
 * it on with time, and the functions that makePainter returns only read it. The backdrop and the
 * ground with its walls are painted once on canvases of their own and pasted under the moving
 * things.
 */
import type { Env } from '../../contract'
import {
  boxPath,
  type Ctx,
  disc,
  fillBox,
  line,
  makeCanvas,
  oval,
  type Picture,
  paste,
  ring,
  stroke,
  wash,
} from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import { inside, type Point, type Rect } from '../../kit/basics/geometry'
import { type Grid as Board, centre, corner, fitGrid } from '../../kit/basics/grid'
import { textIn, textWidth } from '../../kit/basics/text'
import type { Best } from '../../kit/levels/records'
import { makeStarLevels } from '../../kit/levels/star-levels'
import type { ButtonColors } from '../../kit/menu/buttons'
import type { Dir } from '../../kit/play/steer'
import { BACK_LOT, LEVELS } from './levels'
import { cornerStuck, type Game, type Grid, starsFor, threeStars, twoStars } from './rules'

const ACCENT = '#f0a35e'
export const GREEN = '#4ade80'
const RED = '#e2584a'
const PALE = '#d9c6b2'

const upper = (x: number): Rect => ({ x, y: 16, w: 118, h: 46 })
export const BTN = { levels: upper(410), undo: upper(538), restart: upper(666) }
const onPanel = (x: number): Rect => ({ x, y: 380, w: 115, h: 50 })
/**
 * The three buttons lie inside the panel that result draws from x = 200 to 600.
 */
export const RES = { levels: onPanel(215), retry: onPanel(342), next: onPanel(469) }
/**
 * Seven tiles to a row, with gaps of 10 across and 14 down. Tile 8 is the second of the second
 * row: x = 22 + 110 = 132, y = 112 + 110 = 222.
 */
export const TILE = (i: number): Rect => ({ x: 22 + 110 * (i % 7), y: 112 + 110 * Math.floor(i / 7), w: 100, h: 96 })

const COLORS: ButtonColors = {
  body: ['#443326', '#2c2018'],
  hot: ['#54402f', '#2c2018'],
  ink: '#f3e3d1',
  active: ['#ffc07a', '#d9792b'],
  activeInk: '#2a1505',
  line: 0.14,
  size: 16,
}

export type Result = Best & { better: boolean; perfect: boolean; time: number }

/** What only the screen knows of an attempt. Places are in cells, times in seconds. */
export type View = {
  /**
   * Runs on from 0 through the whole level and drives the pulse of the targets and the worker's
   * stride.
   */
  t: number
  /** Where the map lies on the canvas. */
  board: Board
  /**
   * Painted for the cell size of `board`, so the two belong together: a new board needs a new
   * ground.
   */
  ground: Picture
  /**
   * Where the player and the crates are drawn, on the way to their cells. A crate glows on reaching a target, is squashed
   * by a push and drops in when the level begins; each of these runs down to 0.
   */
  player: Point
  /**
   * In the same order as the crates of the Game, since advance and the painter pair them by index.
   */
  crates: (Point & { glow: number; squash: number; drop: number })[]
  /** The way the player last went sideways, 1 or −1. */
  facing: number
  /**
   * While these are above 0 the worker is shown pushing, or leaning against an obstacle.
   */
  pushT: number
  bumpT: number
  /** The way of the last bump. */
  bump: Point
  /** The move count that the par meter shows. */
  meter: number
  /**
   * Unlike the other timers this one runs on below 0.
   */
  tipT: number
  time: number
}

/**
 * Cells are numbered row by row from 0: on a grid 8 wide, cell 19 lies in column 3 of row 2.
 */
const column = ({ w }: Grid, cell: number) => cell % w
const row = ({ w }: Grid, cell: number) => Math.floor(cell / w)
const place = (grid: Grid, cell: number): Point => ({ x: column(grid, cell), y: row(grid, cell) })

/**
 * Crates drop in one after another. A crate stays hidden until its drop falls below 1, and advance
 * takes off 3 a second, so the crate with index 3 starts at 1.24 and appears after 0.08 s. Each
 * then needs a third of a second to land.
 */
export function makeView({ grid, player, crates }: Game, level: number, { W, H }: Env): View {
  // Leaves 76 pixels above the map for the score and buttons, and 34 below it for the count of
  // crates.
  const board = fitGrid(grid.w, grid.h, { x: 30, y: 76, w: W - 60, h: H - 110 }, 68)
  return {
    t: 0,
    board,
    ground: paintGround(grid, board.size),
    player: place(grid, player),
    crates: crates.map((cell, i) => ({ ...place(grid, cell), glow: 0, squash: 0, drop: 1 + 0.08 * i })),
    facing: 1,
    pushT: 0,
    bumpT: 0,
    bump: { x: 0, y: 0 },
    meter: 0,
    tipT: level < 2 ? 6 : 3,
    time: 0,
  }
}

/**
 * Call it once a frame, after the rules have moved: it draws the shown places towards the cells
 * that the Game holds now. The Game itself is not changed.
 */
export function advance(view: View, { grid, player, crates, moves }: Game, dt: number) {
  view.t += dt
  glide(view.player, place(grid, player), dt)
  view.crates.forEach((crate, i) => {
    glide(crate, place(grid, crates[i]), dt)
    // From 1, the glow lasts two thirds of a second and the squash below a fifth.
    crate.glow = Math.max(0, crate.glow - 1.5 * dt)
    crate.squash = Math.max(0, crate.squash - 5 * dt)
    crate.drop = Math.max(0, crate.drop - 3 * dt)
  })
  view.pushT = Math.max(0, view.pushT - dt)
  view.bumpT = Math.max(0, view.bumpT - dt)
  // At 60 frames a second this covers a quarter of the remaining way each time. The limit of 1
  // keeps a long frame from overshooting.
  view.meter = lerp(view.meter, moves, Math.min(1, 15 * dt))
  view.tipT -= dt
}

/** Undo and restart may take a thing far away: it jumps there. */
function glide(at: Point, to: Point, dt: number) {
  // Beyond two cells, counted along both axes, k is 1 and the thing lands on its cell at once.
  // Nearer by, it covers a third of the rest in a frame of 1/60 s.
  const k = Math.abs(to.x - at.x) + Math.abs(to.y - at.y) > 2 ? 1 : Math.min(1, 20 * dt)
  at.x = lerp(at.x, to.x, k)
  at.y = lerp(at.y, to.y, k)
}

/** The player leans towards what doesn't give way. */
export function bump(view: View, dir: Dir) {
  view.bump = dir
  // worker divides by the same 0.15 to shape the lean, so the two must stay equal.
  view.bumpT = 0.15
}

/** Where something is on the canvas, also on its way between two cells. */
const onCanvas = ({ left, top, size }: Board, { x, y }: Point): Point => ({
  x: left + (x + 0.5) * size,
  y: top + (y + 0.5) * size,
})

/** Floor and walls never change: painted once a level. */
function paintGround(grid: Grid, cs: number): Picture {
  // The 6 extra pixels hold the shadow below the lowest row of walls.
  return makeCanvas(grid.w * cs, grid.h * cs + 6, ctx => {
    const at = (cell: number) => [column(grid, cell) * cs, row(grid, cell) * cs]
    for (const cell of grid.floor) {
      const [x, y] = at(cell)
      ctx.fillStyle = (column(grid, cell) + row(grid, cell)) % 2 ? '#4d3b2c' : '#574433'
      ctx.fillRect(x, y, cs, cs)
    }
    // All shadows come before all walls. In a single loop, the shadow of one wall would darken the
    // top of the wall below it whenever that was painted first, and could not be relied on to look
    // the same.
    for (const cell of grid.walls) {
      const [x, y] = at(cell)
      ctx.fillStyle = 'rgba(0,0,0,0.35)'
      ctx.fillRect(x, y + 6, cs, cs)
    }
    const joint = Math.max(1, cs / 34)
    const course = cs / 3
    for (const cell of grid.walls) {
      const [x, y] = at(cell)
      ctx.fillStyle = '#3a2720'
      ctx.fillRect(x, y, cs, cs)
      for (let line = 0; line < 3; line++) {
        // Every other course is set off by half a brick; the halves of neighbouring cells make a whole one.
        const bricks = line % 2 ? [0, cs] : [-cs / 2, cs / 2]
        for (const from of bricks) {
          // A brick starts after a joint, except where it is the second half of one begun in the
          // cell to the left: there it runs from the very edge.
          const left = Math.max(0, from + (from > 0 || line % 2 ? joint : 0))
          const right = Math.min(cs, from + cs)
          // In every other course the second brick begins at the right edge of the cell, so
          // nothing of it is left to paint.
          if (right <= left) continue
          // The tone follows from the cell and the course, not from chance, so a level looks the
          // same each time it is painted.
          ctx.fillStyle = ['#875642', '#7a4b39', '#90604a'][(column(grid, cell) * 5 + row(grid, cell) * 3 + line) % 3]
          ctx.fillRect(x + left, y + line * course + joint, right - left, course - joint)
          ctx.fillStyle = 'rgba(255,225,190,0.14)'
          ctx.fillRect(x + left, y + line * course + joint, right - left, joint)
        }
      }
    }
  })
}

export function makePainter(env: Env) {
  const { ctx, text, W, H } = env
  const kit = makeStarLevels(env, COLORS)
  const { button } = kit
  // Sized once from W and H and pasted first by both menu and play, which covers the frame before.
  const yard = makeCanvas(W, H, c => paintYard(c, W, H))

  function menu(best: readonly (Best | undefined)[], sel: number) {
    paste(ctx, yard, 0, 0)
    const stars = best.reduce((sum, record) => sum + (record?.stars ?? 0), 0)
    text('📦 CRATE PUSHER', W / 2, 50, 34, ACCENT)
    text(
      `${best.filter(Boolean).length}/${LEVELS.length} levels  ·  ★ ${stars}/${3 * LEVELS.length}`,
      W / 2,
      86,
      16,
      PALE,
    )
    LEVELS.forEach(({ name, par }, i) => {
      const at = TILE(i)
      const record = best[i]
      // Whether a level is open is decided with the record of the level before it; the first has
      // none, so undefined is passed.
      const open = kit.open(i, best[i - 1])
      // The tile chosen by keys and the one under the pointer light up alike; only the chosen one
      // also gets the thick edge.
      const hot = i === sel || inside(at, env.pointer.x, env.pointer.y)
      const green = [hot ? '#3d7549' : '#2f5c39', '#1d3a25'] as const
      const brown = [hot ? '#6b4e36' : '#523b29', '#33251a'] as const
      kit.tile(at, {
        fill: !open ? ['#1d1713', '#15110e'] : record ? green : brown,
        edge: i === sel ? ACCENT : record ? 'rgba(120,230,150,0.4)' : 'rgba(255,255,255,0.1)',
        wide: i === sel ? 3 : 1.5,
      })
      const x = at.x + at.w / 2
      if (open) {
        text(i + 1, x, at.y + 24, 24)
        textIn(env, at.w - 8, name, x, at.y + 48, 12, '#f3e3d1')
        kit.stars(x, at.y + 68, 7, 20, record?.stars ?? 0)
        textIn(env, at.w - 8, record ? `best ${record.moves} / par ${par}` : `par ${par}`, x, at.y + 85, 11, PALE)
      } else text('🔒', x, at.y + at.h / 2, 24)
    })
    const lot = TILE(BACK_LOT)
    text('Back Lot ▸', lot.x - 4, lot.y - 6, 11, ACCENT, 'left')
    text('Arrows + Enter to pick · tap a tile', W / 2, H - 18, 13, PALE)
  }

  function headsUp({ moves, pushes, history }: Game, view: View, level: number, best: Best | undefined) {
    const { name, par } = LEVELS[level]
    const counts = `Moves ${moves}  ·  Pushes ${pushes}`
    text(counts, 396, 25, 14, '#f3e3d1', 'right')
    // The title gets what the counts leave over: 372 pixels lie between 24 and 396, less a gap of
    // 16. It has less room as the numbers grow.
    textIn(env, 356 - textWidth(ctx, counts, 14), 'CRATE PUSHER', 24, 24, 20, ACCENT, 'left')
    const record = best ? `  ·  Best ${best.moves}` : ''
    textIn(env, 372, `${level + 1}. ${name}  ·  Par ${par}${record}`, 24, 49, 13, PALE, 'left')

    // The bar is full at the last move count worth two stars, and the white mark shows where three
    // stars end.
    const whole = twoStars(par)
    fillBox(ctx, 24, 64, 330, 6, 3, 'rgba(255,255,255,0.12)')
    if (moves) {
      // The colour follows the true count at once, while the length below glides after it with
      // view.meter.
      ctx.fillStyle = { 3: GREEN, 2: ACCENT, 1: RED }[starsFor(moves, par)]!
      // At least 6 wide, so that the rounded ends of radius 3 have room.
      fillBox(ctx, 24, 64, Math.max(6, 330 * Math.min(1, view.meter / whole)), 6, 3)
    }
    ctx.fillStyle = '#fff'
    ctx.fillRect(23 + 330 * Math.min(1, threeStars(par) / whole), 62, 2, 10)

    button(BTN.levels, '☰ Levels')
    button(BTN.undo, '↶ Undo', { disabled: !history.length })
    button(BTN.restart, '↺ Restart')
  }

  function target(at: Point, cs: number, pulse: number) {
    // pulse runs from −1 to 1, so the halo swings between 0.33 and 0.39 of a cell.
    disc(ctx, at.x, at.y, cs * (0.36 + 0.03 * pulse), `rgba(74,222,128,${0.14 + 0.06 * pulse})`)
    ring(ctx, at, 0.24 * cs, GREEN, Math.max(2, 0.055 * cs))
    disc(ctx, at.x, at.y, 0.07 * cs, GREEN)
  }

  function crate(at: Point, cs: number, [light, dark, edge]: readonly string[], home: boolean) {
    const half = 0.42 * cs
    const beam = 0.15 * cs
    fillBox(ctx, at.x - half, at.y - half + 0.1 * cs, 2 * half, 2 * half, 0.1 * cs, 'rgba(0,0,0,0.35)')
    fillBox(ctx, at.x - half, at.y - half, 2 * half, 2 * half, 0.1 * cs, dark)
    stroke(ctx, edge, Math.max(1.5, 0.035 * cs))
    // Three planks, a brace across them, and the frame around.
    const inner = half - beam
    ctx.beginPath()
    for (const y of [-inner / 3, inner / 3]) {
      ctx.moveTo(at.x - inner, at.y + y)
      ctx.lineTo(at.x + inner, at.y + y)
    }
    ctx.stroke()
    ctx.lineCap = 'butt'
    line(ctx, light, beam, at.x - inner, at.y + inner, at.x + inner, at.y - inner)
    // Half of a canvas stroke lies outside its path, so the path is set in by half a beam, and by
    // one pixel more to spare the outline.
    ctx.strokeRect(at.x - half + beam / 2 + 1, at.y - half + beam / 2 + 1, 2 * half - beam - 2, 2 * half - beam - 2)
    for (const dx of [-1, 1]) {
      for (const dy of [-1, 1])
        disc(ctx, at.x + dx * (half - beam / 2), at.y + dy * (half - beam / 2), 0.025 * cs, edge)
    }
    if (!home) return
    disc(ctx, at.x, at.y, 0.2 * cs, '#14532d')
    text('✓', at.x, at.y + 1, 0.3 * cs, '#d9ffe5')
  }

  // Each palette is light, dark, edge, in the order in which crate takes it apart.
  const TAN = ['#dfa766', '#b57c41', '#6e4520']
  const HOME = ['#6fd08c', '#3f9c5d', '#1d5a33']
  const STUCK = ['#b8624a', '#8a3f2e', '#4f1d14']

  function crates({ grid, crates: cells }: Game, view: View) {
    const cs = view.board.size
    // Crates lower on the screen are painted later, over the shadows of those above. Indices are
    // sorted instead of the crates, because the index is what links a crate to its cell.
    const order = view.crates.map((_, i) => i).sort((a, b) => view.crates[a].y - view.crates[b].y)
    for (const i of order) {
      const { glow, squash, drop, ...at } = view.crates[i]
      if (drop >= 1) continue
      // Taken from the cell in the Game, not from the drawn place, so a crate changes colour as
      // soon as it is pushed, while still gliding.
      const home = grid.targets.has(cells[i])
      const middle = onCanvas(view.board, at)
      const landed = ease(1 - drop)
      ctx.save()
      ctx.globalAlpha = 1 - drop
      // Starts 0.6 of a cell too high and comes down as it fades in. The origin moves to the
      // crate's middle, so that the squash below scales around it.
      ctx.translate(middle.x, middle.y - 0.6 * cs * (1 - landed))
      ctx.scale(1 + 0.06 * squash, 1 - 0.06 * squash)
      crate({ x: 0, y: 0 }, cs, home ? HOME : cornerStuck(grid, cells[i]) ? STUCK : TAN, home)
      if (glow > 0) {
        // As the glow fades from 1 to 0 the ring widens from 0.5 to 0.85 of a cell.
        ring(ctx, { x: 0, y: 0 }, cs * (0.5 + 0.35 * (1 - glow)), `rgba(150,255,180,${glow})`, 3)
      }
      ctx.restore()
    }
  }

  /** A worker with a yellow helmet, drawn to the right and mirrored. */
  function worker({ grid, player }: Game, view: View) {
    const cs = view.board.size
    const goal = place(grid, player)
    // The way still to go to the real cell. The legs move only while it is above 0.05, so they
    // stop on arrival.
    const lag = Math.abs(goal.x - view.player.x) + Math.abs(goal.y - view.player.y)
    // Half a sine wave: out to 0.12 of a cell after 0.075 s, and back to 0 at the end.
    const lean = view.bumpT > 0 ? 0.12 * Math.sin((Math.PI * view.bumpT) / 0.15) : 0
    const at = onCanvas(view.board, { x: view.player.x + lean * view.bump.x, y: view.player.y + lean * view.bump.y })
    const stride = lag > 0.05 ? Math.sin(22 * view.t) : 0
    const pushing = view.pushT > 0
    ctx.save()
    ctx.translate(at.x, at.y)
    // From here on a cell measures 100 units, whatever its size on the screen, and a facing of −1
    // mirrors the figure.
    ctx.scale((view.facing * cs) / 100, cs / 100)
    oval(ctx, 0, 40, 26, 8, 'rgba(0,0,0,0.35)')
    fillBox(ctx, -16 + 5 * stride, 22, 13, 19, 5, '#26364f')
    fillBox(ctx, 4 - 5 * stride, 22, 13, 19, 5, '#2f4463')
    // Comes after the shadow and the legs, so that only the body bobs with the stride.
    ctx.translate(0, -3 * Math.abs(stride))
    if (pushing) ctx.rotate(0.14)
    fillBox(ctx, -20, -8, 40, 36, 12, '#e8702a')
    fillBox(ctx, -20, 6, 40, 6, 0, '#ffe27a')
    fillBox(ctx, -8, -8, 6, 36, 0, '#ffe27a')
    if (pushing) fillBox(ctx, 8, -2, 32, 11, 5, '#f0b58c')
    else fillBox(ctx, 4, 0, 12, 22, 6, '#cf5f1f')
    disc(ctx, 2, -20, 18, '#f5c39b')
    disc(ctx, 10, -19, 2.6, '#2a1a10')
    ctx.fillStyle = '#ffcf33'
    ctx.beginPath()
    ctx.arc(1, -24, 20, Math.PI, 0)
    ctx.fill()
    fillBox(ctx, -20, -27, 48, 6, 3, '#e6ac12')
    fillBox(ctx, -3, -45, 8, 19, 4, '#ffe27a')
    ctx.restore()
  }

  function play(game: Game, view: View, level: number, best: Best | undefined, goal: number, playing: boolean) {
    const { grid, crates: cells } = game
    const { board } = view
    const cs = board.size
    paste(ctx, yard, 0, 0)
    headsUp(game, view, level, best)
    paste(ctx, view.ground, board.left, board.top)
    for (const cell of grid.targets) {
      // Adding the cell number shifts the phase, so the targets don't all pulse in step.
      target(centre(board, cell), cs, Math.sin(3 * view.t + cell))
    }
    // A negative goal means that no cell is marked. The frame is painted before the crates and the
    // worker, who cover it.
    if (goal >= 0) {
      const { x, y } = corner(board, goal)
      boxPath(ctx, x + 4, y + 4, cs - 8, cs - 8, 8)
      stroke(ctx, 'rgba(255,255,255,0.6)', 2)
    }
    crates(game, view)
    worker(game, view)
    const home = cells.filter(cell => grid.targets.has(cell)).length
    text(`${home} / ${cells.length} crates home`, W / 2, H - 16, 15, home === cells.length ? GREEN : PALE)
    if (!playing) return
    // Over the wall at the foot of the largest maps: the crates stay in sight.
    const help = { x: W / 2 - 260, y: H - 94, w: 520, h: 60 }
    const more = 'Swipe / arrows to move · tap a tile to walk · Z undoes'
    kit.help(help, view.tipT, 'Push every crate onto a green target.', more, ACCENT)
  }

  function result({ pushes }: Game, t: number, { stars, moves, time, better, perfect }: Result, level: number) {
    const content = () => {
      text('Level complete!', W / 2, 196, 32, ACCENT)
      kit.popIn(t, 262, stars)
      text(`${moves} moves · ${pushes} pushes · par ${LEVELS[level].par}`, W / 2, 316, 17)
      const praise = `${perfect ? '  ·  🏅 par matched' : ''}${better ? '  ·  new best!' : ''}`
      text(`${Math.floor(time)}s${praise}`, W / 2, 344, 15, praise ? '#ffd84f' : PALE)
    }
    kit.result(t, { at: { x: 200, y: 150, w: 400, h: 300 }, fill: '#2a1e16', edge: ACCENT }, content, [
      [RES.levels, '☰ Levels'],
      [RES.retry, '↺ Retry'],
      [RES.next, level + 1 === LEVELS.length ? 'Finish ★' : 'Next ▶', { active: true }],
    ])
  }

  return { menu, play, result, open: kit.open, refuse: kit.refuse }
}

function paintYard(ctx: Ctx, W: number, H: number) {
  wash(ctx, '#2b2019', '#140e0a')
  ctx.strokeStyle = 'rgba(255,200,140,0.025)'
  ctx.lineWidth = 22
  ctx.beginPath()
  // Starts at −H because each stripe leans H to the right on its way up; the first one ends in the
  // upper left corner. Starting at 0 would leave a bare triangle there.
  for (let x = -H; x < W; x += 64) {
    ctx.moveTo(x, H)
    ctx.lineTo(x + H, 0)
  }
  ctx.stroke()
}
