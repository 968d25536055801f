import { expect, test } from 'vitest'
import { makeKept } from '../../../lib/kept'
import { joinSaves, makePack, readPack, readProgress, replaceProgress } from './pack'

const OTHERS = { tv_acct: 'x', 'arcade.acct': '{"name":"Ana"}', 'arcade.perks': '{}', 'arcade._owner': 'ana' }
const PROGRESS = {
  'arcade.best.snake': '12.7',
  'arcade.best.chess': 'oops',
  'arcade.shop.owned': '["slowmo",5]',
  'arcade.save.chess.level': '3',
}

function storage(texts: Record<string, string>, room = Infinity) {
  const map = new Map(Object.entries(texts))
  const kept = makeKept(
    () =>
      ({
        get length() {
          return map.size
        },
        key: (i: number) => [...map.keys()][i],
        getItem: (key: string) => map.get(key) ?? null,
        removeItem: (key: string) => map.delete(key),
        setItem(key: string, text: string) {
          if (map.size >= room && !map.has(key)) throw new Error('full')
          map.set(key, text)
        },
      }) as unknown as Storage,
  )
  return { kept, texts: () => Object.fromEntries(map) }
}

test('packs the progress and nothing else', () => {
  const pack = { v: 2, t: 5, best: { snake: 12 }, owned: ['slowmo'], rest: { 'save.chess.level': '3' } }
  expect(JSON.stringify(makePack(readProgress(storage({ ...OTHERS, ...PROGRESS }).kept), 5))).toBe(JSON.stringify(pack))
})

test('a received pack replaces all progress and reaches no other key', () => {
  const { kept, texts } = storage({ ...OTHERS, ...PROGRESS })
  const rest = { favs: '["darts"]', acct: 'evil', perks: 'evil', _owner: 'evil', level: 3 }
  const pack = readPack(JSON.stringify({ v: 2, t: 9, best: { darts: 4, golf: 'x' }, owned: 'x', rest }))
  expect(replaceProgress(kept, pack!.progress)).toBe(true)
  expect(texts()).toEqual({
    ...OTHERS,
    'arcade.favs': '["darts"]',
    'arcade.best.darts': '4',
    'arcade.best.golf': '0',
    'arcade.shop.owned': '[]',
  })
})

test('reads the older form, and takes nothing else for a pack', () => {
  const old = readPack({ v: 1, data: { 'best.snake': '7', acctTest: 'evil' } })
  expect([...old!.progress]).toEqual([['best.snake', { text: '7', t: 0 }]])
  for (const save of [null, 'oops', '[]', {}, { v: 2, best: 5 }]) expect(readPack(save)).toBeNull()
})

test('without room for the new progress the old one stays', () => {
  const { kept, texts } = storage(PROGRESS, 4)
  const progress = new Map(Array.from({ length: 5 }, (_, i) => [`save.${i}`, { text: 'x', t: 0 }]))
  expect(replaceProgress(kept, progress)).toBe(false)
  expect(texts()).toEqual(PROGRESS)
})

test('a save takes along what is newer in the one before, and no best falls and no item goes', () => {
  const save = (level: number, t: number, more: object = {}) =>
    JSON.stringify({ v: 2, t, best: {}, owned: [], rest: { level: `${level}`, times: `{"level":${t}}` }, ...more })
  const old = save(5, 50, { best: { snake: 9, darts: 1 }, owned: ['slowmo'] })
  const join = (next: string) => JSON.parse(joinSaves(next, 100, { save: old, t: 70 }))
  expect(join(save(3, 40, { best: { snake: 2, darts: 4 }, owned: ['av.🐉'] }))).toMatchObject({
    best: { snake: 9, darts: 4 },
    owned: ['av.🐉', 'slowmo'],
    rest: { level: '5' },
  })
  expect(join(save(3, 60)).rest.level).toBe('3')
  expect(join('{"v":2,"best":{},"rest":{"level":"3"}}').rest.level, 'without times it is the newest').toBe('3')
  expect(join('{"v":2,"best":{}}').rest.level, 'nothing is taken away by a save without it').toBe('5')
})
