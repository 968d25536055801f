import { describe, expect, it } from 'vitest'
import type { Env, PointerInfo } from '../../contract'
import { type BoardTable, makeBoard } from './board'
import type { ToolbarPress, Ui } from './panel'

/** A game without a board: the position is the list of moves made. */
function setUp(saved: Record<string, unknown> = {}) {
  const calls: string[] = []
  const log =
    (name: string) =>
    (...args: unknown[]) =>
      void calls.push([name, ...args].join(' '))
  const env = {
    W: 800,
    load: (key: string) => saved[key],
    save: (key: string, value: unknown) => {
      saved[key] = structuredClone(value)
    },
    setStatus() {},
    sfx() {},
    fx: { shake() {}, flash() {}, text() {}, clear() {} },
    addScore: log('add'),
    win: log('win'),
    gameOver: log('over'),
  } as unknown as Env
  let press: ToolbarPress = null
  const ui = {
    follow() {},
    toolbarHit: () => press,
  } as unknown as Ui

  let moves: string[] = []
  const table: BoardTable<string, string[]> = makeBoard(env, ui, {
    cfg: { mode: 0, diff: 1, first: 0 },
    sides: ['me', 'it'],
    names: ['Me', 'It'],
    colors: ['#fff', '#000'],
    opening: 0.5,
    endT: 2,
    bannerT: 0.5,
    plusY: 100,
    reset() {
      moves = []
    },
    snapshot: () => [...moves],
    restore(position) {
      moves = position
    },
    turnText: () => 'Your move',
    think: () => play(),
    tap: () => play(),
  })
  const play = () => {
    table.remember()
    moves.push(table.turn)
    table.next(table.turn === 'me' ? 'it' : 'me', 0.5)
  }
  table.newGame()
  return {
    env,
    table,
    calls,
    saved,
    moves: () => moves.join(' '),
    play,
    wait: (seconds: number) => table.instance.update(seconds),
    toolbar(button: ToolbarPress) {
      press = button
      table.instance.pointer('down', 0, 0, {} as PointerInfo)
      press = null
    },
  }
}

const words = { sub: '', points: 50 }
const all = { win: words, loss: words, draw: words, side: words }

describe('the toolbar games', () => {
  it('take back the move of the human with the answer of the computer, but never its opening', () => {
    const game = setUp({ cfg: { mode: 0, diff: 1, first: 1 } })
    game.wait(0.6)
    expect(game.moves()).toBe('it')
    game.toolbar('undo')
    expect(game.moves()).toBe('it')
    game.play()
    game.wait(0.6)
    game.play()
    game.toolbar('undo')
    expect(game.moves()).toBe('it me it')
    game.toolbar('undo')
    expect(game.moves()).toBe('it')
    expect(game.table.turn).toBe('me')
  })

  it('count a result once, under the setup it was played with, and end the round once', () => {
    const game = setUp()
    game.play()
    expect(game.table.finish('me', all)).toBe('win')
    game.toolbar({ diff: 2 })
    expect(game.table.cfg.diff).toBe(1)
    game.toolbar('new')
    game.toolbar('undo')
    expect(game.moves()).toBe('me')
    for (let i = 0; i < 30; i++) game.wait(0.1)
    expect(game.calls).toEqual(['add 50', 'win You win!'])
    expect(game.saved).toEqual({ stats: { d1: { w: 1, l: 0, d: 0 } }, cfg: { mode: 0, diff: 1, first: 1 } })
  })

  it('end a decided round on a press for another game, and begin none with it', () => {
    const game = setUp()
    game.env.finish = () => {
      while (game.table.instance.decided() && !game.calls.length) game.wait(0.05)
      return game.calls.length > 0
    }
    game.play()
    game.toolbar('new')
    expect(game.moves()).toBe('')
    game.play()
    game.table.finish('me', all)
    game.toolbar({ diff: 2 })
    expect(game.calls).toEqual(['add 50', 'win You win!'])
    expect(game.moves()).toBe('me')
    expect(game.table.cfg.diff).toBe(1)
  })

  it('open with anything in the storage', () => {
    for (const junk of [null, 7, [], { mode: 5, diff: 'x', first: null, d1: null }]) {
      const game = setUp({ cfg: junk, stats: junk })
      expect(game.table.match).toMatchObject({ mode: 0, diff: 1, first: 0 })
      expect(game.table.record).toEqual({ w: 0, l: 0, d: 0 })
    }
  })
})
