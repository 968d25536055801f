import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { aim, density } from './computer'
import { afloat, fire, fits, MISS, newSide, nextShip, pickUp, put, randomFleet, SIZES, SUNK } from './rules'

describe('sea battle', () => {
  it('keeps ships on the grid and off each other', () => {
    const side = newSide()
    expect(fits(side, 0, 5, true)).toBe(true)
    expect(fits(side, 0, 6, true)).toBe(false)
    expect(fits(side, 0, 69, false)).toBe(false)
    put(side, 0, 5, true)
    expect(fits(side, 1, 9, false)).toBe(false)
    expect(fits(side, 1, 19, false)).toBe(true)
    put(side, 1, 19, false)
    pickUp(side, 0)
    expect(nextShip(side)).toBe(0)
    expect(fits(side, 2, 7, true)).toBe(true)
  })

  it('sinks a ship with its last cell, touching another or not', () => {
    const side = newSide()
    put(side, 4, 0, true)
    put(side, 3, 10, true)
    expect([0, 10, 1, 50].map(cell => fire(side, cell))).toEqual(['hit', 'hit', 'sunk', 'miss'])
    expect([0, 1, 10, 50].map(cell => side.shots[cell])).toEqual([SUNK, SUNK, 2, MISS])
    expect(afloat(side)).toHaveLength(1)
  })

  it('follows up a hit where a ship can lie, and best along a row of hits', () => {
    const side = newSide()
    put(side, 2, 44, true)
    put(side, 4, 90, true)
    fire(side, 44)
    fire(side, 34)
    fire(side, 43)
    const chance = dice(2)
    const places = new Set(Array.from({ length: 50 }, () => aim(side, 2, chance)))
    // Above and to the left there is open water already: the ship goes on to the right or down.
    expect([...places].every(cell => [45, 54].includes(cell))).toBe(true)
    fire(side, 45)
    for (const diff of [1, 2]) expect(aim(side, diff, chance)).toBe(46)
    expect(density(side.shots, [2])[99]).toBe(0)
  })

  it('has computer players of rising strength that never fire twice at a cell', () => {
    const chance = dice(3)
    const shots = [0, 1, 2].map(diff => {
      let total = 0
      for (let game = 0; game < 25; game++) {
        const side = randomFleet(chance)
        expect(side.occ.filter(ship => ship >= 0)).toHaveLength(SIZES.reduce((sum, size) => sum + size))
        while (afloat(side).length) {
          const cell = aim(side, diff, chance)
          expect(side.shots[cell]).toBe(0)
          fire(side, cell)
          total++
        }
      }
      return total / 25
    })
    expect(shots[0] - shots[1]).toBeGreaterThan(8)
    expect(shots[1] - shots[2]).toBeGreaterThan(2)
  })
})
