import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Dir, DOWN, LEFT, RIGHT } from '../../kit/play/steer'
import { type Cell, CRATE, DIRS, FLOOR, same, WALL } from './board'
import { cellOf, type Event, free, type Game, inFlame, living, newGame, place, step, uncovered } from './rules'

const FRAME = 1 / 60

function play(game: Game, seconds: number, dir?: Dir, frame = FRAME): Event[] {
  for (let t = 0; t < seconds - frame / 2 && !game.over; t += frame) step(game, frame, dir, dice(1))
  return game.events.splice(0)
}

const kinds = (events: Event[]) => events.map(({ kind }) => kind)

/** Pillars only, one blob asleep in the far corner, and the exit under the one crate beside it. */
function bare(): Game {
  const game = newGame(dice(1))
  game.grid = game.grid.map(row => row.map(k => (k === WALL ? WALL : FLOOR)))
  game.grid[11][13] = CRATE
  Object.assign(game, { items: [], exit: { c: 13, r: 11, open: false } })
  game.blobs = [{ ...game.blobs[0], x: 15, y: 11, tc: 15, tr: 11, sp: 0 }]
  game.player.inv = 0
  game.events.splice(0)
  return game
}

it('deals levels with room to start, blobs afar and the right items', () => {
  const game = newGame(dice(5))
  const dealt = ['']
  for (let level = 1; level <= 10; level++) {
    const { grid, items, exit, blobs } = game
    expect([grid[1][1], grid[1][2], grid[2][1]]).toEqual([FLOOR, FLOOR, FLOOR])
    for (const cell of [exit, ...items]) expect(grid[cell.r][cell.c]).toBe(CRATE)
    expect(new Set([exit, ...items].map(({ c, r }) => `${c},${r}`)).size).toBe(items.length + 1)
    for (const { x, y } of blobs) expect(x + y).toBeGreaterThan(7)
    dealt.push(`${items.map(({ k }) => k[0]).join('')} ${blobs.length} ${blobs.filter(b => b.chaser).length}`)
    game.clearT = FRAME
    play(game, FRAME)
  }
  const table = 'rbsb 3 0|bsb 4 0|sbrr 5 1|brr 6 2|rrbs 7 2|rbs 8 2|bsbr 9 3|sbr 9 3|brrb 9 3|rrb 9 3'
  expect(dealt.slice(1)).toEqual(table.split('|'))
})

it('walks off its own bomb but not back over it, and comes round a corner without exact aim', () => {
  const game = bare()
  place(game)
  place(game)
  expect(game.bombs).toHaveLength(1)
  play(game, 0.6, RIGHT)
  expect(game.player.x).toBeGreaterThan(3)
  play(game, 0.6, LEFT)
  expect(game.player).toMatchObject({ x: 2, y: 1 })
  game.player.x = 3.4
  play(game, 0.5, DOWN)
  expect(game.player.x).toBeCloseTo(3, 1)
  expect(game.player.y).toBeGreaterThan(2)
})

it('covers the same way at every frame rate', () => {
  for (const rate of [30, 144]) {
    const game = bare()
    play(game, 2, RIGHT, 1 / rate)
    expect(Math.abs(game.player.x - 8.2)).toBeLessThan(0.1)
  }
})

it('sets off a chain; each flame stops at a wall, a bomb or the first crate', () => {
  const game = bare()
  game.grid[1][8] = game.grid[1][9] = CRATE
  const item = { c: 8, r: 1, k: 'range', shown: false, burnable: false } as const
  game.items = [{ ...item }]
  game.player.y = 11
  game.bombs = [
    { c: 4, r: 1, t: 0.1, range: 5 },
    { c: 6, r: 1, t: 2, range: 5 },
  ]
  expect(kinds(play(game, 0.3))).toEqual(['exploded', 'crate', 'exploded'])
  expect([5, 6, 7, 8, 9].map(c => inFlame(game, { c, r: 1 }))).toEqual([true, true, true, true, false])
  expect([inFlame(game, { c: 4, r: 2 }), inFlame(game, { c: 1, r: 1 })]).toEqual([false, true])
  // The item outlives the blast that uncovered it, not the next one.
  expect(game.items).toEqual([{ ...item, shown: true, burnable: true }])
  game.bombs = [{ c: 7, r: 1, t: 0, range: 2 }]
  expect(kinds(play(game, FRAME))).toContain('burnt')
})

it('opens the exit with the last blob and clears the level once its crate is gone, even for a dying player', () => {
  const game = bare()
  game.bombs = [{ c: 15, r: 10, t: 0, range: 2 }]
  expect(kinds(play(game, 0.1))).toEqual(['exploded', 'kill', 'opened'])
  Object.assign(game.player, { x: 13, y: 11 })
  expect(play(game, 0.1)).toEqual([])
  game.bombs = [{ c: 13, r: 10, t: 0, range: 2 }]
  expect(kinds(play(game, FRAME))).toEqual(['crate', 'found exit', 'exploded', 'died', 'cleared'])
  expect(kinds(play(game, 1.9))).toEqual(['level'])
  expect(game).toMatchObject({ level: 2, lives: 3, score: 100 + 10 + 300, deadT: 0 })
})

it('takes a life after the fall, with the bombs, and ends with the third', () => {
  const game = bare()
  for (const lives of [2, 1, 0]) {
    game.player.inv = 0
    game.bombs = [
      { c: 1, r: 1, t: 0, range: 2 },
      { c: 9, r: 9, t: 2, range: 2 },
    ]
    expect(kinds(play(game, 0.1))).toEqual(['exploded', 'died'])
    const events = play(game, 1.5)
    expect(game.lives).toBe(lives)
    if (lives) expect(game.bombs).toEqual([])
    else expect(events).toEqual([{ kind: 'over', text: 'Caught in your own blast! Reached level 1.' }])
  }
})

it('can be played through level after level by a careful player', () => {
  for (const seed of [1, 2]) {
    const game = newGame(dice(seed))
    const chance = dice(seed)
    let deaths = 0
    let dir: Dir | undefined
    for (let frame = 0; frame < 60 * 900 && game.level < 5; frame++) {
      if (frame % 6 === 0) dir = decide(game)
      step(game, FRAME, dir, chance)
      deaths += kinds(game.events.splice(0)).filter(kind => kind === 'died').length
      game.lives = 3
    }
    expect(game.level, `seed ${seed}`).toBe(5)
    expect(deaths, `seed ${seed}`).toBeLessThan(9)
  }
})

// A player that keeps out of every blast to come, and bombs only where there is a way out.

const key = ({ c, r }: Cell) => 100 * r + c

/** What a bomb there would set on fire. */
function reach({ grid }: Game, from: Cell, range: number): Cell[] {
  const cells = [from]
  for (const dir of DIRS) {
    for (let n = 1; n <= range; n++) {
      const cell = { c: from.c + n * dir.x, r: from.r + n * dir.y }
      if (grid[cell.r][cell.c] === WALL) break
      cells.push(cell)
      if (grid[cell.r][cell.c] === CRATE) break
    }
  }
  return cells
}

/** The steps to the nearest cell that will do: none when that is here, undefined without a way. */
function wayTo(game: Game, good: (cell: Cell) => boolean, through: (cell: Cell) => boolean): Dir[] | undefined {
  const queue: { cell: Cell; path: Dir[] }[] = [{ cell: cellOf(game.player), path: [] }]
  const seen = new Set([key(queue[0].cell)])
  for (const { cell, path } of queue) {
    if (good(cell)) return path
    for (const dir of DIRS) {
      const next = { c: cell.c + dir.x, r: cell.r + dir.y }
      if (seen.has(key(next)) || !free(game, next) || inFlame(game, next) || !through(next)) continue
      seen.add(key(next))
      queue.push({ cell: next, path: [...path, dir] })
    }
  }
  return undefined
}

function decide(game: Game): Dir | undefined {
  const here = cellOf(game.player)
  const doomed = new Set(game.bombs.flatMap(bomb => reach(game, bomb, bomb.range)).map(key))
  const blobs = living(game)
  const near = (cell: Cell, cells: number) =>
    blobs.some(({ x, y }) => Math.abs(x - cell.c) + Math.abs(y - cell.r) < cells)
  const safe = (cell: Cell) => !doomed.has(key(cell)) && !near(cell, 2.5)
  if (!safe(here)) {
    const flight = wayTo(game, safe, cell => !near(cell, 1.5))
    return (flight ??
      wayTo(
        game,
        cell => !doomed.has(key(cell)),
        () => true,
      ))?.[0]
  }
  const prizes = [...game.items.filter(({ shown }) => shown), ...(game.exit.open ? [game.exit] : [])]
  const toPrize = wayTo(game, cell => uncovered(game, cell) && prizes.some(prize => same(prize, cell)), safe)
  if (toPrize) return toPrize[0]
  if (game.bombs.length) return undefined
  const pays = (cell: Cell) =>
    reach(game, cell, game.range).some(({ c, r }) => game.grid[r][c] === CRATE || near({ c, r }, 1))
  const toPrey = wayTo(game, pays, safe)
  if (toPrey?.length !== 0) return toPrey?.[0]
  const blast = new Set(reach(game, here, game.range).map(key))
  const out = wayTo(
    game,
    cell => !blast.has(key(cell)) && !near(cell, 3),
    cell => !near(cell, 2),
  )
  if (!out) return wayTo(game, cell => !same(cell, here) && pays(cell), safe)?.[0]
  place(game)
  return out[0]
}
