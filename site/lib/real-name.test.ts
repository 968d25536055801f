import { expect, test } from 'vitest'
import { cleanReal, realProblem } from './real-name'

test('a name is kept in plain letters', () => {
  expect(cleanReal('  Zoë \t O’Brien-Åström 3<b> ')).toBe("Zoe O'Brien-Astrom b")
  expect(cleanReal('ab '.repeat(20))).toHaveLength(40)
})

test.each([
  ['', '', 'first and last name'],
  ['Maya', '', 'first AND last'],
  ['Ann Bea Cleo Dora Eve Finn', '', 'too many names'],
  ['Maya Test', '', 'not look like a real name'],
  ['Maya Brtk', '', 'not look like a real name'],
  ['Maya Looong', '', 'not look like a real name'],
  ['Maya maya', '', 'not look like a real name'],
  ['Qwer Lind', '', 'keyboard mashing'],
  ['Maya Lkjh', '', 'not look like a real name'],
  ['Maya Poiu', '', 'keyboard mashing'],
  ['J. Lind', '', 'whole first name'],
  ['Harry James Potter', '', 'famous'],
  ['Maya Lind', 'xx_Maya.Lind99', 'player name is your real name'],
  ['Bo Li', 'bol', ''],
  ['Maya Lind', 'comet77', ''],
  ['Ng Thi Mai', '', ''],
  ["Siobhan O'Hara-King", 'maya', ''],
])('"%s" played as "%s": %s', (real, player, problem) => {
  const answer = realProblem(real, player)
  if (problem) expect(answer).toContain(problem)
  else expect(answer).toBe('')
})
