/*
 * Checks the name helpers against a small stubbed arcade of five games. One game is hidden by the
 * config and one is a link, so the tests can tell the two lookups apart: the names table may
 * answer with the link, the lucky pick may not.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { hash, luckyGame, nameGame, nameKey, raised } from './names'
import { state } from './state'

beforeAll(() => {
  const games = [{ id: 'hidden' }, { id: 'one' }, { id: 'card', url: '/x/' }, { id: 'two' }, { id: 'three' }]
  vi.stubGlobal('Arcade', { games, byId: Object.fromEntries(games.map(game => [game.id, game])) })
  // 'kit low' points to an id that no game has, so that a whole-name entry can be seen to win over
  // 'kit' even when it leads nowhere.
  state.config = { featured: [], hidden: ['hidden'], gotd: '', names: { kit: 'one', 'kit low': 'gone', al: 'card' } }
})

test('names are looked up whole, then by their first word', () => {
  expect(nameKey("  Ab-Cd   E'Fg ")).toBe("ab-cd e'fg")
  expect(nameKey('Abë2')).toBe('ab')
  const found = (text: string) => nameGame(text)?.game.id
  expect(['KIT', 'Kit High', 'Kit Low', 'Al', 'constructor', 'k'].map(found)).toEqual([
    'one',
    'one',
    undefined,
    'card',
    undefined,
    undefined,
  ])
})

test('every word of a name begins with a capital, and nothing else changes', () => {
  const names = ["ab e'fg", 'françois', 'franc\u0327ois', 'élodie McNeil-ørsted', 'o2 7up _x']
  expect(names.map(raised)).toEqual(["Ab E'Fg", 'François', 'Franc\u0327ois', 'Élodie McNeil-Ørsted', 'O2 7up _x'])
})

test('a name that looks like one has its lucky game: always the same, never a hidden one or a link', () => {
  // Published values of the 32-bit FNV-1a hash.
  expect([hash(''), hash('a'), hash('foobar')]).toEqual([0x811c9dc5, 0xe40c292c, 0xbf9cf968])
  const names = ['maria', 'jo-ann', 'sam', 'lee o', 'noor', 'ivan', 'chloe', 'abdul', 'kim k', 'zed']
  const ids = names.map(name => luckyGame(name)?.game.id)
  expect(new Set(ids)).toEqual(new Set(['one', 'two', 'three']))
  expect(luckyGame(' Maria ')?.game.id).toBe(ids[0])
  // These fail the pattern in turn: two letters are too short, a dot cannot come first, and 32
  // characters are one too many.
  expect(['al', '.abc', `a${'b'.repeat(31)}`].map(luckyGame)).toEqual([null, null, null])
})
