import { expect, it } from 'vitest'
import { rng } from '../../../kit/basics/random'
import { LEVELS } from '.'
import { findWay, standing } from './bot.testing'

it.each(LEVELS.map((level, i) => [level.name, i] as const))(
  '%s can be finished small, from its start and from its lantern',
  (_, i) => {
    const toLantern = findWay(standing(i, false, rng(i + 1)), game => game.checkpoint === 0)
    const toGoal = findWay(standing(i, true, rng(i + 1)), game => game.state === 'goal')
    expect([toLantern, toGoal]).not.toContain(undefined)
  },
)
