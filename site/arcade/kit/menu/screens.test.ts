import { expect, it } from 'vitest'
import type { Env, KeyInfo } from '../../contract'
import { makeScreens } from './screens'

const press = { repeat: false } as KeyInfo
const repeat = { repeat: true } as KeyInfo

it('lets go of everything held when the screen changes', () => {
  const env = { keys: {}, pointer: {} } as Env
  const screens = makeScreens<'menu' | 'play'>(env, 'menu')
  screens.hand = { x: 1, y: 1 }
  env.pointer.down = env.keys.ArrowRight = true
  screens.go('play')
  expect(screens.hand).toBeUndefined()
  expect(env.pointer.down || env.keys.ArrowRight).toBe(false)
  // The arcade marks a key as held again with its next repeat.
  env.keys.ArrowRight = true
  expect(screens.hears('ArrowRight', true, repeat)).toBe(false)
  expect(env.keys.ArrowRight).toBe(false)
  expect(screens.hears('ArrowRight', false, press)).toBe(false)
  expect(screens.hears('ArrowRight', true, press)).toBe(true)
  expect(screens.hears('ArrowRight', true, repeat)).toBe(true)
})
