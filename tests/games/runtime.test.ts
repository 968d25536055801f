import { beforeAll, beforeEach, describe, expect, it } from 'vitest'
import type { Env, GameDefinition, GameInstance, RoundResult, Runner } from '../../site/arcade/contract'
import { kept, makeCanvas, type Picture } from '../../site/arcade/kit/basics/draw'
import { makePage, type Page } from './page'

/** Milliseconds after which a result may be answered. */
const REST = 600

let page: Page
let env: Env
let instance: GameInstance
/** What the game was told: steps in seconds, keys with their direction. */
let steps: number[]
let keys: string[]
let results: (RoundResult | undefined)[]
let runner: Runner

beforeAll(async () => {
  page = await makePage()
  const card = { category: 'Arcade', icon: '', color: '', description: '', controls: '' } as const
  const create = (given: Env) => {
    env = given
    return instance
  }
  Arcade.register({ ...card, id: 'probe', title: 'Probe', create })
  Arcade.register({ ...card, id: 'typed', title: 'Typed', create, typing: true })
  Arcade.register({ ...card, id: 'broken', title: 'Broken', create: () => broken() })
})
let broken: () => GameInstance

beforeEach(() => {
  page.stored.clear()
  page.errors = []
  Arcade.perks.speed = 1
  steps = []
  keys = []
  results = []
  instance = {
    update: dt => void steps.push(dt),
    key: (code, down) => void keys.push(`${code} ${down ? 'down' : 'up'}`),
  }
})

function open(id = 'probe', begin = true) {
  runner?.stop()
  runner = page.open(id, { onOver: result => results.push(result) })
  if (begin) runner.begin()
}

describe('a round', () => {
  it('hands out steps of 0.05 seconds at most, the first of them 0, at any speed', () => {
    Arcade.perks.speed = 2
    open()
    page.frame(16)
    page.frame(1000)
    page.frame(10)
    expect(steps).toEqual([0, 0.05, 0.05, 0.02])
  })

  it('ends once, and stores a best only when it is one', () => {
    page.stored.set('arcade.best.probe', '10')
    open()
    env.setScore(10.5)
    env.gameOver()
    env.win()
    runner.restart()
    env.setScore(5)
    env.win('')
    expect(results).toEqual([
      { won: false, text: 'Game over', score: 11, best: 11, isBest: true },
      undefined,
      { won: true, text: 'You win!', score: 5, best: 11, isBest: false },
    ])
  })

  it.each(['restart', 'finish', 'stop'] as const)('that is decided comes to its result first (%s)', way => {
    open()
    env.setScore(7)
    let left = 1
    instance.decided = () => left > 0
    instance.update = dt => {
      left -= dt
      if (left <= 0) env.win()
    }
    runner[way]!()
    expect(results).toMatchObject([{ won: true, isBest: true }])
    expect(page.stored.get('arcade.best.probe')).toBe('7')
  })

  it("begins anew when its saved data is another player's, and on the title card for any news", () => {
    let ended = 0
    instance.destroy = () => {
      ended++
      env.win()
    }
    instance.decided = () => true
    const news: string[] = []
    const follow = () => env.onArrival?.(() => news.push('read'))
    open('probe', false)
    runner.arrive!()
    expect(ended).toBe(1)
    runner.begin()
    follow()
    runner.arrive!()
    expect([ended, news]).toEqual([1, ['read']])
    runner.arrive!(true)
    runner.arrive!()
    expect([ended, news, results]).toEqual([2, ['read'], []])
    instance.destroy = undefined
  })

  it('knows of a pass that was bought under its title card', () => {
    const offered: boolean[] = []
    const create = (env: Env) => {
      offered.push(env.perks.unlockAll)
      return {}
    }
    const def = { ...(Arcade.byId.probe as GameDefinition), create }
    runner.stop()
    runner = Arcade.run(def, page.canvas)
    page.stored.set('arcade.shop.owned', '["pass.probe"]')
    runner.begin()
    expect(offered).toEqual([false, true])
  })

  it('leaves the pictures of the last two games, but none of its own', () => {
    const painted: Record<string, Picture[]> = {}
    const play = (id: string) => {
      runner.stop()
      const create = () => {
        painted[id] = [kept('board', () => makeCanvas(8, 6)), makeCanvas(8, 6)]
        return {}
      }
      runner = Arcade.run({ ...(Arcade.byId.probe as GameDefinition), id, create }, page.canvas)
    }
    const widths = (pictures: Picture[]) => pictures.map(({ canvas }) => canvas.width)
    play('one')
    const [board, own] = painted.one
    runner.restart()
    expect([painted.one[0], widths([board, own])]).toEqual([board, [8, 0]])
    play('two')
    play('one')
    expect(painted.one[0]).toBe(board)
    play('three')
    expect([widths(painted.one), widths(painted.two)]).toEqual([
      [8, 8],
      [0, 0],
    ])
  })

  it('is over for good once the run is stopped', () => {
    open()
    runner.stop()
    env.setScore(99)
    env.win()
    expect(results).toEqual([])
    expect(page.stored.size).toBe(0)
  })
})

describe('a game that fails', () => {
  const crash = 'Oops — this game crashed'

  it('in a frame ends the round, and Space tries again', () => {
    instance.draw = () => {
      throw new Error('draw')
    }
    open()
    page.frame(16)
    instance = { draw() {} }
    page.frame(REST)
    page.key('Space', true)
    page.frame(16)
    expect(results.map(result => result?.text)).toEqual([crash, undefined])
  })

  it('after its end reports the round once', () => {
    instance.update = () => {
      env.win()
      throw new Error('late')
    }
    open()
    page.frame(16)
    expect(results).toHaveLength(1)
    expect(page.errors).toHaveLength(1)
  })

  it('while it is made leaves a handle that tries again', () => {
    broken = () => {
      throw new Error('create')
    }
    open('broken', false)
    expect(results[0]?.text).toBe(crash)
    broken = () => instance
    runner.restart()
    page.frame(16)
    expect(steps).toEqual([0])
  })
})

describe('keys', () => {
  it('that start or pause a round are no moves, however long they are held', () => {
    open('probe', false)
    page.key('Space', true)
    page.key('Space', true, true)
    page.key('KeyP', true)
    page.key('KeyP', true, true)
    expect(runner.isPaused()).toBe(true)
    page.key('KeyP', false)
    page.key('KeyP', true)
    page.key('ArrowUp', true)
    page.key('ArrowUp', true, true)
    expect(keys).toEqual(['ArrowUp down', 'ArrowUp down'])
  })

  it('held or hit in a hurry at the end of a round do not start the next one', () => {
    open()
    page.key('Space', true)
    env.gameOver()
    page.key('Space', true, true)
    page.key('Space', false)
    page.key('Space', true)
    page.frame(REST)
    page.key('Space', true, true)
    expect(results).toHaveLength(1)
    page.key('Space', false)
    page.key('Space', true)
    expect(results).toHaveLength(2)
  })

  it.each([
    ['the window loses the focus', () => page.blur()],
    ['the game is paused', () => page.key('KeyP', true)],
  ])('count as released when %s', (_when, happens) => {
    open()
    page.key('ArrowLeft', true)
    happens()
    expect(env.keys.ArrowLeft).toBe(false)
    expect(keys).toEqual(['ArrowLeft down', 'ArrowLeft up'])
  })

  it('include P where the player types', () => {
    open('typed')
    page.key('KeyP', true)
    expect(keys).toEqual(['KeyP down'])
    expect(runner.isPaused()).toBe(false)
  })
})

describe('fingers', () => {
  let events: string[]
  beforeEach(() => {
    // It lets go of what the last test held.
    runner.stop()
    events = []
    instance.pointer = (type, x, _y, { pointerId, lost, second }) => {
      const { down, fingers } = env.pointer
      const who = `${second ? 'second' : 'first'} ${pointerId}`
      events.push(`${type} ${who} at ${x}${lost ? ' lost' : ''}, ${down ? 'down' : 'up'} of ${fingers}`)
    }
  })

  it('are led by the first one, until it lifts', () => {
    open()
    page.pointer('down', 10, 0, 2)
    page.pointer('down', 50, 0, 3)
    page.pointer('move', 60, 0, 3)
    expect(env.pointer.x).toBe(10)
    page.pointer('up', 12, 0, 2)
    page.pointer('move', 70, 0, 3)
    expect(env.pointer.x).toBe(12)
    page.pointer('down', 20, 0, 4)
    page.pointer('up', 70, 0, 3)
    expect(events).toEqual([
      'down first 2 at 10, down of 1',
      'down second 3 at 50, down of 2',
      'move second 3 at 60, down of 2',
      'up first 2 at 12, up of 1',
      'move second 3 at 70, up of 1',
      'down first 4 at 20, down of 2',
      'up second 3 at 70, down of 1',
    ])
  })

  it("come with the browser's own event", () => {
    let told: unknown
    instance.pointer = (_type, _x, _y, e) => {
      told = e
    }
    open()
    page.pointer('down', 10, 0, 2)
    expect(told).toBeInstanceOf(Event)
  })

  it('that a pause takes away are lost, and what they do after it is no move of the game', () => {
    open()
    page.pointer('down', 10, 0, 2)
    runner.togglePause()
    runner.togglePause()
    page.pointer('move', 20, 0, 2)
    page.pointer('up', 20, 0, 2)
    expect(events).toEqual(['down first 2 at 10, down of 1', 'up first 2 at 10 lost, up of 0'])
  })
})

it('clears the pause when a round ends in it', () => {
  const pauses: boolean[] = []
  runner?.stop()
  runner = page.open('probe', { onPause: paused => pauses.push(paused) })
  runner.begin()
  runner.togglePause()
  env.win()
  expect(pauses).toEqual([true, false])
})

it('finds only what is registered or stored', () => {
  expect(Arcade.byId.constructor).toBeUndefined()
  for (const value of ['null', '{"0":"pass.x"}', '7', 'not json']) {
    page.stored.set('arcade.shop.owned', value)
    expect(Arcade.owns('pass.x')).toBe(false)
  }
  page.stored.set('arcade.shop.owned', '["pass.x"]')
  expect(Arcade.owns('pass.x')).toBe(true)
})
