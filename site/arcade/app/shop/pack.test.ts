import { expect, test } from 'vitest'
import { makeKept } from '../../../lib/kept'
import { buildPack, readPack, replaceProgress } from './pack'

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
  expect(JSON.stringify(buildPack(storage({ ...OTHERS, ...PROGRESS }).kept, 5))).toBe(JSON.stringify(pack))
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
  expect([...old!.progress]).toEqual([['best.snake', '7']])
  for (const save of [null, 'oops', '[]', {}, { v: 2, best: 5 }]) expect(readPack(save)).toBeNull()
})

test('without room for the new progress the old one stays', () => {
  const { kept, texts } = storage(PROGRESS, 4)
  const progress = new Map(Array.from({ length: 5 }, (_, i) => [`save.${i}`, 'x']))
  expect(replaceProgress(kept, progress)).toBe(false)
  expect(texts()).toEqual(PROGRESS)
})
