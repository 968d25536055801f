import { expect, it } from 'vitest'
import type { Env, KeyInfo, PointerInfo } from '../../contract'
import type { PileCard } from './piles'
import { makeSolitaire, type SolitaireTable } from './solitaire'

const FAR = { x: 700, y: 500, w: 10, h: 10 }

/** Two piles, at x 0 and x 200; a card may always change piles. The first has three cards. */
function setUp() {
  const heard: string[] = []
  const env = {
    W: 800,
    H: 600,
    keys: {},
    pointer: { x: 0, y: 0, down: false },
    sfx() {},
    setScore() {},
    setStatus: (text: string) => void heard.push(text),
    win: (text: string) => void heard.push(text),
    fx: { flash() {} },
  } as unknown as Env
  let piles: PileCard[][] = [[], []]
  const move = (from: number) => {
    table.remember()
    piles[1 - from].push(piles[from].pop()!)
    table.changed()
    if (!piles[0].length) table.won()
    return true
  }
  const table: SolitaireTable<number, PileCard[][]> = makeSolitaire(env, {
    card: { w: 60, h: 90, back: '#000000' },
    menuButton: FAR,
    cap: 2,
    setupStatus: '',
    resumeStatus: () => '',
    resume: { at: FAR, label: () => '' },
    dialog: { sub: '', buttons: [['close', 'Keep looking']] },
    solved: () => ({ title: 'Solved!', sub: '', text: 'Done', status: 'Solved' }),
    score: () => 0,
    snapshot: () => piles.map(pile => [...pile]),
    restore(position) {
      piles = position
    },
    layout() {
      for (const [i, pile] of piles.entries()) for (const card of pile) card.tx = 200 * i
    },
    hit: x => (x < 100 ? 0 : x < 300 ? 1 : undefined),
    same: (a, b) => a === b,
    take: at => piles[at].slice(-1),
    tap: () => false,
    send: move,
    drop: (from, [card]) => Math.abs(card.x - 200 * (1 - from)) < 50 && move(from),
    targets: () => [],
    findHint: () => ({ cards: [] }),
    stuck: () => piles[0].length === 2,
    drawFelt() {},
    drawMenu() {},
    drawPlaces() {},
    drawInfo() {},
    menuTap() {},
    start: () => table.deal(cards, 'Dealt'),
  })
  const cards = [1, 2, 3].map(r => ({ r, s: 0, x: 0, y: 0, tx: 0, ty: 0, z: 0, up: true }))
  piles[0] = [...cards]
  const { pointer, update, key } = table.instance
  const press = (code: string) => key(code, true, { code, repeat: false } as KeyInfo)
  press('Enter')
  const touch = (type: 'down' | 'move' | 'up', x: number, pointerId = 1, y = 10, lost = false) => {
    if (type !== 'move') env.pointer.down = type === 'down'
    pointer(type, x, y, { pointerId, lost } as PointerInfo)
  }
  return {
    env,
    table,
    heard,
    touch,
    key: press,
    wait(seconds: number) {
      for (let t = 0; t < seconds; t += 0.05) update(0.05)
    },
    sizes: () => piles.map(pile => pile.length),
    held: () => cards.filter((card: PileCard) => card.drag).length,
    doubleTap() {
      for (const type of ['down', 'up', 'down', 'up'] as const) touch(type, 10)
    },
    grab() {
      touch('down', 10)
      touch('move', 150)
    },
  }
}

it('a drag moves the card, and every way of losing the drag lets it glide home', () => {
  const game = setUp()
  game.grab()
  expect(game.held()).toBe(1)
  // A second finger changes nothing.
  for (const type of ['down', 'move', 'up'] as const) game.touch(type, 500, 2)
  game.touch('move', 210)
  game.touch('up', 210)
  expect(game.sizes()).toEqual([2, 1])

  const losses = [() => game.key('KeyU'), () => game.key('KeyH'), () => game.touch('up', 210, 1, 10, true)]
  for (const lose of losses) {
    game.grab()
    expect(game.held()).toBe(1)
    lose()
    expect(game.held()).toBe(0)
    game.touch('up', 210)
  }
  expect(game.sizes()).toEqual([3, 0])
})

it('asks once whether the game is stuck, and again after the next change', () => {
  const game = setUp()
  const asked = () => game.heard.filter(text => text === 'No moves left').length
  game.doubleTap()
  expect(game.sizes()).toEqual([2, 1])
  game.wait(2)
  expect(asked()).toBe(1)
  // "Keep looking"
  game.touch('down', 400, 1, 330)
  game.wait(2)
  expect(asked()).toBe(1)
  game.key('KeyU')
  game.doubleTap()
  game.wait(2)
  expect(asked()).toBe(2)
})

it('ends the round 2.8 seconds after the win, once, and takes nothing back by then', () => {
  const game = setUp()
  for (let i = 0; i < 3; i++) game.doubleTap()
  game.wait(2.6)
  game.key('KeyU')
  expect(game.heard).not.toContain('Done')
  game.wait(1)
  expect(game.heard.filter(text => text === 'Done')).toHaveLength(1)
  expect(game.sizes()).toEqual([0, 3])
})

it('deals at a key on the setup screen, but never over a deal under way', () => {
  const game = setUp()
  game.touch('down', FAR.x + 5, 1, FAR.y + 5)
  for (const code of ['Enter', 'Space']) game.key(code)
  expect(game.heard.filter(text => text === 'Dealt' || text === 'Menu')).toEqual(['Dealt', 'Menu'])
})
