import { expect, it } from 'vitest'
import type { Env, KeyInfo } from '../../contract'
import { makeSetupGame } from './setup-game'

it('counts a game under the settings it was started with, or those amended since', () => {
  const saved: Record<string, unknown> = {}
  const env = {
    load: () => undefined,
    save: (key: string, value: unknown) => {
      saved[key] = structuredClone(value)
    },
    setStatus() {},
    sfx() {},
    fx: { flash() {} },
  } as unknown as Env
  const at = { x: 0, y: 0, w: 1, h: 1 }
  const table = makeSetupGame(env, {
    defaults: { diff: 1 },
    choices: [{ key: 'diff', at, names: ['Easy', 'Normal', 'Hard'] }],
    start: at,
    startLabel: () => '',
    record: () => '',
    recordAt: at,
    setupKey: ({ diff }) => `d${diff}`,
    playing: () => false,
    begin() {},
    newAt: at,
    leave() {},
    tap() {},
  })
  const start = () => table.instance.key('Enter', true, { repeat: false } as KeyInfo)

  table.cfg.diff = 0
  start()
  table.cfg.diff = 2
  table.finish('win', {}, 1)
  start()
  table.finish('loss', {}, 1)
  start()
  table.amend({ diff: 1 })
  table.finish('draw', {}, 1)
  expect(saved.stats).toEqual({ d0: { w: 1, l: 0, d: 0 }, d2: { w: 0, l: 1, d: 0 }, d1: { w: 0, l: 0, d: 1 } })
})
