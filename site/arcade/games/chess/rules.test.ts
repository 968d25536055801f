import { describe, expect, it } from 'vitest'
import { count } from './bench'
import { san, sqName } from './notation'
import { from, insufficient, legalMoves, make, posKey, read, to } from './rules'

/** Plays moves given by their text. */
function play(texts: string, fen?: string) {
  const p = read(fen)
  for (const text of texts.split(' ')) {
    const legal = legalMoves(p)
    const m = legal.find(m => san(m, p, legal) === text)
    if (m === undefined) throw new Error(`no move ${text}`)
    make(p, m)
  }
  return p
}

describe('the rules of chess', () => {
  it.each([
    [undefined, [20, 400, 8902, 197281]],
    ['r3k2r/p1ppqpb1/bn2pnp1/3PN3/1p2P3/2N2Q1p/PPPBBPPP/R3K2R w KQkq -', [48, 2039, 97862]],
    ['8/2p5/3p4/KP5r/1R3p1k/8/4P1P1/8 w - -', [14, 191, 2812, 43238]],
    ['r3k2r/Pppp1ppp/1b3nbN/nP6/BBP1P3/q4N2/Pp1P2PP/R2Q1RK1 w kq -', [6, 264, 9467]],
    ['rnbq1k1r/pp1Pbppp/2p5/8/2B5/8/PPP1NnPP/RNBQK2R w KQ -', [44, 1486, 62379]],
  ])('allow the published numbers of games from %s', (fen, counts) => {
    expect(counts.map((_, i) => count(read(fen), i + 1))).toEqual(counts)
  })

  it('keep every count of a position right through any game, and take all of it back', () => {
    const p = play('e4 d5 e5 f5 exf6 Kf7 fxg7 Qd6 gxh8=Q Be6 Nf3 Nd7 Be2 Ke8 O-O Bf7')
    const same = read('r3kbnQ/pppnpb1p/3q4/3p4/8/5N2/PPPPBPPP/RNBQ1RK1 w - - 7 9')
    expect({ ...p, past: [] }).toEqual(same)
    const before = structuredClone(p)
    count(p, 3)
    expect(p).toEqual(before)
  })

  it('tell positions apart by castling and en passant', () => {
    const start = posKey(read())
    expect(posKey(play('Nf3 Nf6 Ng1 Ng8'))).toBe(start)
    expect(posKey(play('e4 e5 Ke2 Ke7 Ke1 Ke8'))).not.toBe(posKey(play('e4 e5 Nf3 Nf6 Ng1 Ng8')))
    expect(posKey(play('Nf3 Nf6 e4 Ng8 Ng1'))).not.toBe(posKey(play('e4')))
  })

  it.each([
    ['4k3/8/8/8/8/8/8/4K3', true],
    ['4k3/8/8/8/8/8/8/4KB2', true],
    ['4k1n1/8/8/8/8/8/8/4K3', true],
    ['4k3/8/8/8/8/8/8/4KNN1', false],
    ['4kb2/8/8/8/8/8/8/4KB2', false],
    ['4k3/7p/8/8/8/8/8/4K3', false],
  ])('know that %s can bring no mate: %s', (board, verdict) => {
    expect(insufficient(read(`${board} w - -`))).toBe(verdict)
  })

  it.each([
    ['R6R/8/8/8/4k3/8/8/K7 w - -', 'a8d8', 'Rad8'],
    ['4k3/8/8/R7/8/8/8/R3K3 w - -', 'a1a3', 'R1a3'],
    ['4k3/8/8/8/1N6/8/1N3N2/4K3 w - -', 'b2d3', 'N2d3'],
    ['3qk3/4P3/8/8/8/8/8/4K3 w - -', 'e7d8', 'exd8=Q'],
    ['4k3/8/8/3pP3/8/8/8/4K3 w - d6', 'e5d6', 'exd6'],
    ['r3k3/8/8/8/8/8/8/1R2K3 b q -', 'e8c8', 'O-O-O'],
  ])('write the move in %s, %s, as %s', (fen, squares, text) => {
    const p = read(fen)
    const legal = legalMoves(p)
    const m = legal.find(m => sqName(from(m)) + sqName(to(m)) === squares)!
    expect(san(m, p, legal)).toBe(text)
  })
})
