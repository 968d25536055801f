/*
 * Checks when Enter deals; bare objects do for `env` and `ui`, as only `show` and `key` run.
 */
import { expect, it } from 'vitest'
import type { Env } from '../../contract'
import type { Ui } from '../../kit/table/panel'
import { makeMenu } from './menu'

it('deals at Enter what was typed, and the deal under way only then', () => {
  const dealt: number[] = []
  const menu = makeMenu({} as Env, {} as Ui, n => void dealt.push(n))
  const type = (...codes: string[]) => codes.forEach(menu.key)
  menu.show(42)
  type('Enter')
  menu.show(42, true)
  type('Enter')
  expect(dealt).toEqual([42])
  // Backspace leaves 4, which differs from 42; typing 42 afresh then counts as a choice.
  type('Backspace', 'Enter', 'Digit4', 'Digit2', 'Enter')
  expect(dealt).toEqual([42, 4, 42])
})
