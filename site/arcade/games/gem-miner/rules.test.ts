import { expect, it } from 'vitest'
import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'
import { LEVELS, type Tile } from './levels'
import { advance, die, type Event, type Game, newGame, tick } from './rules'

const FRAME = 1 / 60
const WAYS: Record<string, Dir | undefined> = { R: RIGHT, D: DOWN, L: LEFT, U: UP }

/** A run through every cave, a letter for each step. */
const RUN = [
  'DDDDDDRDDDDDRRRRRRRULUURUURRRRRRRDRDDLDDRR',
  'DDRURRRDDRDRDDLLDRDDLDDRRRRUDRRRRRUULLULULLURUUULDLLLLLLDDLLDDDDD',
  'RRRRRRRDDRRRDDDRRDRURRDDLDDDDLLULLLLLLLDLLUULLDRUUUDDDRRRDRRR',
  'DRRRRRRRRRRRRRRDDDRDRDDLLDDDRDRR',
  'RRRRDRRURRRRDRDRDDRDRDDRDDRLLDLLULLLLLLLDLLULUUUDDLDLDDUURRRRRRRRDDUURRRDDLL',
  'DDDDDRDDRRURRDRRDRDRRUURURRRRDRRDDDDUUUUUULULUUUURLDDDDDDLLLLDDDDDRULUUULLLLULLLLLLDDDLDDUUUURRRRRRRDDD.LDRRR',
]

/** The top left corner of a cave as drawn, in the letters of the maps; all else is stone wall. */
function scene(...rows: string[]): Game {
  const game = newGame(0)
  game.events.splice(0)
  game.grid = game.grid.map((row, r) =>
    row.map((_, c) => {
      const k = rows[r]?.[c] ?? '#'
      if (k === 'P') game.miner = { c, r }
      if (k === 'B') game.crawlers.push({ c, r, d: 0, alive: true })
      return { k: (k === 'P' || k === 'B' ? ' ' : k) as Tile, fall: false, moved: false }
    }),
  )
  return game
}

/** Takes the steps and shows the corner of the world that the scene has drawn. */
function after(game: Game, moves: string, w: number, h: number): string[] {
  for (const move of moves) tick(game, WAYS[move])
  const at = (c: number, r: number) => {
    if (game.miner.c === c && game.miner.r === r) return 'P'
    if (game.crawlers.some(crawler => crawler.alive && crawler.c === c && crawler.r === r)) return 'B'
    return game.grid[r][c].k
  }
  return Array.from({ length: h }, (_, r) => Array.from({ length: w }, (_, c) => at(c, r)).join(''))
}

const kinds = (events: Event[]) => events.map(({ kind }) => kind)

it('has six caves that can be cleared one after the other', () => {
  const game = newGame(0)
  const events: Event[] = []
  for (const [cave, moves] of RUN.entries()) {
    expect(game.cave).toBe(cave)
    for (let i = 0; !game.clearT; ) {
      if (advance(game, FRAME, WAYS[moves[i]])) i++
      expect(i).toBeLessThanOrEqual(moves.length)
    }
    expect(game.gems).toBeGreaterThanOrEqual(LEVELS[cave].need)
    for (let t = 0; t < 1.9; t += FRAME) if (!kinds(game.events).includes('won')) advance(game, FRAME)
    events.push(...game.events.splice(0))
  }
  expect(events.at(-1)).toEqual({ kind: 'won' })
  expect(game.lives).toBe(3)
})

it.each([
  [
    'a boulder rests on the head and follows the miner down',
    'D',
    ['#o#', '#P#', '#.#', '#.#'],
    ['# #', '#o#', '#P#', '#.#'],
  ],
  ['who keeps digging stays ahead of it', 'DD', ['#o#', '#P#', '#.#', '#.#'], ['# #', '# #', '#o#', '#P#']],
  ['a falling gem can be caught', '.R', ['#*#', 'P #', '###'], ['# #', ' P#', '###']],
  ['pushes one boulder', 'RR', ['Po  #', '#####'], ['  Po#', '#####']],
  ['never two', 'R', ['Poo #', '#####'], ['Poo #', '#####']],
  ['rolls off a brick, to the left first', '.', ['# o #', '# w #', 'P####'], ['#o  #', '# w #', 'P####']],
  ['and then to the right', '..', ['##o #', '##w #', 'P####'], ['##  #', '##wo#', 'P####']],
  ['but not off stone', '..', ['# o #', '# # #', 'P####'], ['# o #', '# # #', 'P####']],
  ['a crawler keeps a wall on its left', '....', ['P###', '#B #', '#  #', '####'], ['P###', '#B #', '#  #', '####']],
])('%s', (_, moves, before, then) => {
  const game = scene(...before)
  expect(after(game, moves, before[0].length, before.length)).toEqual(then)
  expect(game.deadT).toBe(0)
})

it.each([
  ['Flattened by a boulder!', 'D.', ['#o#', '#P#', '#.#', '###']],
  ['Bonked by a gem!', '..', ['#*#', '# #', '#P#', '###']],
  ['A crawler got you!', '.', ['P B#', '####']],
  ['Caught in the blast!', '...', ['#o##', '# ##', '#B##', '##P#']],
])('%s', (cause, moves, rows) => {
  const game = scene(...rows)
  after(game, moves, 1, 1)
  expect(game.cause).toBe(cause)
})

it('turns a crawler that is hit, and all around it but stone and exit, into gems', () => {
  const game = scene('#######', '# o.X##', '#.B..##', '#w.o.##', '#####P#')
  game.grid[1][2].fall = true
  const [, ...rows] = after(game, '.', 7, 4)
  expect(rows).toEqual(['#***X##', '#***.##', '#***.##'])
  expect(kinds(game.events.splice(0))).toEqual(['exploded', 'crawler'])
  expect(game.score).toBe(100)
})

it('starts the cave anew after a death, and ends with the last life', () => {
  const game = newGame(1)
  for (const [i, cause] of ['Out of time!', 'A crawler got you!', 'Restarting level…'].entries()) {
    game.gems = 5
    if (i === 0) game.time = FRAME / 2
    else die(game, cause)
    for (let t = 0; t < 1.6; t += FRAME) if (game.lives > 2 - i) advance(game, FRAME)
    expect(game).toMatchObject({ lives: 2 - i, cause })
    if (game.lives) expect(game).toMatchObject({ gems: 0, deadT: 0, time: 130 })
  }
  expect(game.events.splice(0).at(-1)).toEqual({ kind: 'over', text: 'Restarting level… Out of lives on level 2.' })
})
