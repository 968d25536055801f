import { describe, expect, it } from 'vitest'
import type { Env, KeyInfo, PointerInfo } from '../../contract'
import type { Ui } from '../table/panel'
import { type Card, cardName, newDeck } from './deck'
import type { CardDrawer } from './glyph'
import { type Match, type MatchCfg, type MatchTable, makeMatch } from './match'
import { isMoving, type PileCard, stepCards } from './piles'
import { makeTable } from './table'

const FRAME = 1 / 60

describe('a deck', () => {
  it.each([
    [newDeck(), 52, 52, 'A♠', 'K♣'],
    [newDeck(2), 104, 52, 'A♠', 'K♣'],
    [newDeck(2, [0, 1]), 104, 26, 'A♠', 'K♥'],
    [newDeck(0, [0]), 52, 13, 'A♠', 'K♠'],
  ])('%# has its cards in order', (deck, size, kinds, first, last) => {
    expect(new Set(deck)).toHaveLength(size)
    expect(new Set(deck.map(cardName))).toHaveLength(kinds)
    expect([deck[0], deck.at(-1)!].map(cardName)).toEqual([first, last])
  })
})

describe('the card table', () => {
  const newTable = () => makeTable({ W: 800, H: 600 } as Env, {} as Ui, '#1c6a43')
  const card = (r: number): Card => ({ r, s: 0 })

  it('runs its actions one after the other, once the cards are at rest', () => {
    const table = newTable()
    table.move(table.add(card(1), 0, 0), 300, 0, { delay: 0.2 })
    const ran: number[] = []
    let time = 0
    for (const t of [0.5, 0.7]) table.after(t, () => ran.push(time))
    let rest = 0
    for (; time < 4; time += FRAME) {
      if (table.step(FRAME)) rest = time
      else table.tick(FRAME)
    }
    expect(rest).toBeGreaterThan(0.5)
    expect(ran[0] - rest).toBeCloseTo(0.5, 1)
    expect(ran[1] - rest).toBeCloseTo(1.2, 1)
  })

  it('finds a card where it is going, the upper one first', () => {
    const table = newTable()
    const art = { w: 64, h: 90 } as CardDrawer
    const hand = [1, 2].map(r => table.add(card(r), 0, 0))
    for (const [i, sprite] of hand.entries()) table.move(sprite, 300 + 40 * i, 500)
    expect(table.hit(hand, art, 0, 0)).toBeUndefined()
    expect(table.hit(hand, art, 320, 500)?.r).toBe(2)
    expect(table.hit(hand, art, 280, 500)?.r).toBe(1)
  })
})

it('a dealt card waits face down, then glides and turns; a held one stays in the hand', () => {
  const dealt: PileCard = { r: 1, s: 0, x: 0, y: 0, tx: 200, ty: 100, z: 0, up: true, fl: 0, delay: 0.1 }
  const held: PileCard = { ...dealt, drag: true, x: 50 }
  for (let t = 0; t < 0.09; t += FRAME) expect(stepCards([dealt, held], FRAME)).toBe(true)
  expect(dealt).toMatchObject({ x: 0, fl: 0 })
  for (let t = 0; t < 1.5; t += FRAME) stepCards([dealt, held], FRAME)
  expect(dealt).toMatchObject({ x: 200, y: 100, fl: 1 })
  expect(isMoving(dealt)).toBe(false)
  expect(held.x).toBe(50)
})

describe('a match', () => {
  /** Deals `each` cards a player. `taps` tells what every press in play means, and how the match ends. */
  function newMatch(cfg: MatchCfg, each: number) {
    const env = {
      load: (key: string) => (key === 'cfg' ? { opp: 2 } : undefined),
      save() {},
      setStatus() {},
      sfx() {},
      fx: { shake() {} },
      gameOver: (text: string) => void taps.push(text),
      shuffle: (cards: Card[]) => cards,
    } as unknown as Env
    const taps: string[] = []
    const match: MatchTable<'play', MatchCfg> = makeMatch(env, {
      cfg,
      spread: { bottom: 640, top: 1, side: 1 },
      order: () => 0,
      start: () => {
        rest = match.deal(newDeck(), each, { x: 0, y: 0, scale: 1 }, 0, 0)
      },
      tap(x: number, y: number) {
        const { card, sure } = match.aim(match.hands[0].slice(0, 3), x, y)
        taps.push(card ? `${sure ? 'means' : 'raises'} ${cardName(card)}` : 'nothing')
      },
      isLast: () => true,
      settled: () => false,
      next: () => match.finish('loss', { title: '', text: 'Ada wins' }),
    } as unknown as Match<MatchCfg>)
    let rest: Card[] = []
    match.instance.key('Enter', true, { repeat: false } as KeyInfo)
    return { match, rest, taps }
  }

  it.each([
    ['the whole deck from its first card on, to four players whatever is stored', { diff: 1 }, 13, 'A♠ 2♠ 3♠ 4♠', 0],
    ['from the top of the stock where something is left', { diff: 1, opp: 1 }, 5, 'K♣ Q♣ J♣', 37],
  ])('deals %s', (_, cfg, each, firsts, left) => {
    const { match, rest } = newMatch(cfg, each)
    expect([match.hands.map(hand => cardName(hand[0])).join(' '), rest.length]).toEqual([firsts, left])
  })

  it('plays what the mouse is on; a finger beside other cards raises the nearest first', () => {
    const { match, taps } = newMatch({ diff: 1 }, 5)
    match.phase = 'play'
    const [first, second, , , last] = match.hands[0]
    const press = (card: Card & { tx: number }, pointerType: string) =>
      match.instance.pointer('down', card.tx - 10, 520, { pointerType } as PointerInfo)
    press(second, 'mouse')
    for (const card of [second, first, first, last, first]) press(card, 'touch')
    expect(taps).toEqual(['means 9♣', 'raises 9♣', 'raises K♣', 'means K♣', 'means 10♦', 'raises K♣'])
  })

  it('is finished by a player who leaves its last summary', () => {
    const { match, taps } = newMatch({ diff: 1 }, 5)
    const { decided, update } = match.instance
    match.phase = 'play'
    expect(decided()).toBe(false)
    match.phase = 'summary'
    for (let t = 0; t < 60 && decided() && !taps.length; t += 0.05) update(0.05)
    expect(taps).toEqual(['Ada wins'])
  })
})
