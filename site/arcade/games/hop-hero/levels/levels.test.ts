import { describe, expect, it } from 'vitest'
import { ROWS, solidAt, TS } from '../sim/grid'
import { buildRows, makeWorld, type World } from '../sim/world'
import { LEVELS } from '.'

/** Widths of the runs of columns for which `test` holds. */
function runs(w: number, test: (c: number) => boolean): number[] {
  const found: number[] = []
  for (let c = 0, run = 0; c <= w; c++) {
    if (c < w && test(c)) run++
    else if (run) {
      found.push(run)
      run = 0
    }
  }
  return found
}

const count = (text: string, char: string) => text.split(char).length - 1

/** What a world holds, in one record that reads like its plan. */
function survey(idx: number) {
  const world = makeWorld(idx)
  const { t, w, goal } = world
  const tiles = t.join('\n')
  const spawns = world.spawns.map(({ type }) => type).join('')
  const has = (c: number, char: string) => t.some(row => row[c] === char)
  return {
    w,
    lanterns: world.checkpoints.map(({ x }) => Math.floor(x / TS)),
    goal: [goal!.col, goal!.base - goal!.top],
    creatures: ['b', 's', 'f', 'a', 'p', 'K', '*'].map(type => count(spawns, type)).join(' '),
    crates: ['G', 'P', 'L'].map(crate => count(tiles, crate)).join(' '),
    bricks: count(tiles, 'B'),
    coins: count(tiles, 'o'),
    blocks: count(tiles, '='),
    ledges: count(tiles, '-'),
    springs: count(tiles, 'S'),
    spikes: runs(w, c => has(c, '^')),
    lava: runs(w, c => has(c, 'x')),
    pits: runs(w, c => t[ROWS - 1][c] === '.'),
    platforms: world.plats
      .map(
        platform =>
          `${platform.kind}${platform.w / TS}:${(platform.x1 - platform.x0 + platform.y1 - platform.y0) / TS}`,
      )
      .join(' '),
  }
}

const NONE = { crates: '0 0 0', bricks: 0, blocks: 0, ledges: 0, springs: 0, spikes: [], lava: [], platforms: '' }

const PLANS = [
  {
    ...NONE,
    w: 224,
    lanterns: [98],
    goal: [217, 312],
    creatures: '5 2 2 0 0 0 0',
    crates: '1 1 1',
    bricks: 10,
    coins: 22,
    blocks: 58,
    springs: 2,
    pits: [3, 12, 3, 12],
  },
  {
    ...NONE,
    w: 204,
    lanterns: [78],
    goal: [194, 312],
    creatures: '3 1 0 2 1 0 1',
    crates: '2 1 0',
    bricks: 12,
    coins: 33,
    blocks: 12,
    spikes: [16, 16],
    pits: [18],
    platforms: 'v3:6 h3:13',
  },
  {
    ...NONE,
    w: 200,
    lanterns: [74],
    goal: [186, 312],
    creatures: '1 0 1 2 0 0 0',
    coins: 19,
    ledges: 32,
    springs: 1,
    pits: [3, 16, 18, 5, 16, 34, 18],
    platforms: 'fall3:0 h3:13 h3:13 h3:13',
  },
  {
    ...NONE,
    w: 228,
    lanterns: [74],
    goal: [221, 312],
    creatures: '1 3 3 0 2 0 0',
    crates: '2 1 1',
    bricks: 11,
    coins: 19,
    blocks: 30,
    ledges: 7,
    springs: 1,
    spikes: [18],
    pits: [10, 10],
    platforms: 'fall2:0 fall2:0 fall2:0 fall2:0',
  },
  {
    ...NONE,
    w: 232,
    lanterns: [78],
    goal: [221, 312],
    creatures: '2 1 1 2 0 0 0',
    crates: '1 0 0',
    bricks: 4,
    coins: 25,
    springs: 1,
    pits: [19, 16, 19],
    platforms: 'h3:15 fall3:0 fall3:0 h3:15',
  },
  {
    ...NONE,
    w: 208,
    lanterns: [74],
    goal: [205, 280],
    creatures: '2 0 0 4 1 1 0',
    crates: '1 1 1',
    bricks: 8,
    coins: 14,
    blocks: 20,
    spikes: [15],
    lava: [13, 15, 21, 15],
    pits: [],
    platforms: 'fall2:0 fall2:0 fall2:0 h3:14 fall2:0 fall2:0 fall2:0',
  },
]

/** Rows of rock at the top of every column. */
function ceiling({ t, w }: World): number[] {
  return Array.from({ length: w }, (_, c) => t.findIndex(row => row[c] !== '#'))
}

describe('the six worlds', () => {
  it.each(PLANS.map((plan, i) => [LEVELS[i].name, i, plan] as const))(
    '%s holds what it was planned to',
    (_, i, plan) => {
      expect(survey(i)).toEqual(plan)
      expect(new Set(buildRows(LEVELS[i]).map(row => row.length))).toEqual(new Set([plan.w]))
      const { start } = makeWorld(i)
      expect(start).toEqual({ x: 2 * TS + 5, y: (i === 2 ? 13 : 12) * TS })
    },
  )

  it('are drawn with segments of even lines, in the characters of the legend', () => {
    for (const segment of LEVELS.flatMap(level => level.segs)) {
      const lines = segment.trim().split(/\s+/)
      expect(
        lines.every(line => line.length === lines[0].length),
        segment,
      ).toBe(true)
      expect(segment).toMatch(/^[\s.#=BGPLSX@C!{bsfapKox*m>v_F^-]+$/)
    }
  })

  it('roof the caves and the keep', () => {
    expect(Math.min(...ceiling(makeWorld(1)))).toBe(2)
    const keep = ceiling(makeWorld(5))
    expect([Math.min(...keep), Math.max(...keep)]).toEqual([2, 5])
  })

  it('leave room above every lift for the hero who rides it', () => {
    for (let i = 0; i < LEVELS.length; i++) {
      const world = makeWorld(i)
      for (const { kind, x0, y0, w } of world.plats) {
        if (kind !== 'v') continue
        for (let x = x0; x < x0 + w; x += TS)
          for (const up of [1, 2]) expect(solidAt(world, x / TS, y0 / TS - up)).toBe(false)
      }
    }
  })

  it('keep their landmarks', () => {
    const [meadow, caverns, , , peaks] = LEVELS.map((_, i) => makeWorld(i))
    const heights = Array.from({ length: 6 }, (_, k) => meadow.t.filter(row => row[205 + k] === '=').length)
    expect(heights).toEqual([1, 2, 3, 4, 5, 6])

    const gem = caverns.spawns.find(({ type }) => type === '*')!
    expect(caverns.t[gem.r].slice(gem.c + 1, gem.c + 11)).toBe('o'.repeat(10))
    const lift = caverns.plats.find(({ kind }) => kind === 'v')!
    expect(solidAt(caverns, (lift.x0 + lift.w) / TS, lift.y0 / TS)).toBe(true)

    const spring = peaks.t[11].indexOf('S')
    expect(peaks.t[11].slice(spring, spring + 5)).toBe('S...#')
    expect(peaks.t.findIndex(row => row[spring + 4] === '#')).toBe(12 - 5)
  })

  it('give the boss his arena', () => {
    const world = makeWorld(5)
    expect(world.arenaCol).toBe(172)
    expect(world.spawns.find(({ type }) => type === 'K')).toEqual({ type: 'K', c: 191, r: 10 })
    expect(world.t.map(row => row[203]).join('')).toBe('###XXXXXXXXX###')
  })
})
