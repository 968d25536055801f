import { expect, it } from 'vitest'
import { letterOf } from './letters'

it.each([
  ['a letter, whatever its case', 'KeyA', 'a', 'A'],
  ['the letter of another layout', 'KeyQ', 'a', 'A'],
  ['the place of a key that types another script', 'KeyF', 'а', 'F'],
  ['the place of a key without text', 'KeyF', undefined, 'F'],
  ['nothing for a sign on a letter’s place', 'KeyM', ',', undefined],
  ['nothing for a named key', 'Enter', 'Enter', undefined],
])('types %s', (_, code, key, letter) => {
  expect(letterOf({ code, key })).toBe(letter)
})
