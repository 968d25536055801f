/*
 * Holds each level as data plus a `build` function that places its fort piece by piece through the
 * kit it is handed. A call returns the top of what it placed, and that number goes in as `bot` of
 * the piece above, so a changed size also shifts what stands on it. The order of the calls is part
 * of the level: the engine visits bodies by id, and the fort falls accordingly.
 */
import type { Mat } from './materials'
import type { PuffType } from './puffs'

/**
 * Places a level's pieces: `cx` is the middle's x, `bot` how high above the ground the lowest edge sits. Everything
 * returns how high it reaches, so that the next piece can stand on it.
 */
export type Kit = {
  /**
   * `bot` is a height above the ground, unlike a world y, which grows downwards.
   */
  post(mat: Mat, cx: number, bot: number, h?: number, thickness?: number): number
  plank(mat: Mat, cx: number, bot: number, w?: number, thickness?: number): number
  cube(mat: Mat, cx: number, bot: number, size?: number): number
  tnt(cx: number, bot: number, size?: number): number
  /** Two posts under a roof: `w` over all, the posts `h` high. */
  frame(mat: Mat, cx: number, bot: number, w: number, h: number): number
  /** Never moves and never breaks. */
  rock(cx: number, bot: number, w: number, h: number): number
  boulder(cx: number, bot: number, r: number): number
  blob(cx: number, bot: number, r?: number, tier?: 1 | 2 | 3): number
}

export type Level = {
  name: string
  /** In the order they are flung. */
  puffs: PuffType[]
  /** Width in pixels. */
  w: number
  /** Pieces come into the world in the order they are placed here; another order falls differently. */
  build(kit: Kit): void
}

/**
 * A level's place in this list is its number: `prog.best` and `prog.unlocked` go by it, so a new
 * level put in the middle would shift the progress of those after it.
 */
export const LEVELS: Level[] = [
  {
    name: 'First Flight',
    puffs: ['red', 'red', 'red'],
    w: 1500,
    // The methods are taken off the kit here, so they must work without `this`.
    build({ frame, cube, blob }) {
      const roof = frame('wood', 1000, 0, 130, 80)
      blob(1000, 0)
      blob(1000, roof, 18)
      // Runs from the inside out: a cube on the ground, a second cube on it, then the blob on top.
      blob(1170, cube('glass', 1170, cube('glass', 1170, 0)))
    },
  },
  {
    name: 'Glass Act',
    puffs: ['red', 'gold', 'red'],
    w: 1550,
    build({ frame, cube, blob }) {
      const first = frame('wood', 1000, 0, 150, 80)
      blob(1000, 0, 18)
      const second = frame('glass', 1000, first, 110, 64)
      blob(1000, first, 14)
      blob(1000, second, 18)
      blob(1180, cube('wood', 1180, cube('glass', 1180, 0)))
    },
  },
  {
    name: 'Dash Dash',
    puffs: ['gold', 'gold', 'red'],
    w: 1600,
    build({ post, frame, cube, blob }) {
      post('wood', 930, 0, 150)
      post('wood', 950, 0, 150)
      blob(1010, 0)
      const first = frame('wood', 1120, 0, 110, 100)
      blob(1120, 0)
      const second = frame('wood', 1120, first, 110, 100)
      blob(1120, first)
      blob(1120, second, 18)
      blob(1260, cube('wood', 1260, 0), 15)
    },
  },
  {
    name: 'Shard Shelves',
    puffs: ['blue', 'blue', 'red'],
    w: 1600,
    build({ frame, blob }) {
      const left = frame('glass', 950, 0, 100, 70)
      blob(950, 0, 13)
      blob(950, left, 13)
      const first = frame('glass', 1100, 0, 110, 70)
      blob(1100, 0, 13)
      const second = frame('glass', 1100, first, 90, 70)
      blob(1100, first, 12)
      blob(1100, second, 13)
      const right = frame('glass', 1250, 0, 100, 70)
      blob(1250, 0, 13)
      blob(1250, right, 13)
    },
  },
  {
    name: 'Stone Bunker',
    puffs: ['heavy', 'red', 'red'],
    w: 1600,
    build({ post, frame, cube, blob }) {
      const roof = frame('stone', 1050, 0, 170, 80)
      blob(1050, 0, 18, 2)
      cube('stone', 1000, roof)
      cube('stone', 1100, roof)
      blob(1050, roof)
      post('wood', 1200, 0, 120)
      blob(1250, 0)
      blob(900, cube('wood', 900, 0), 15)
    },
  },
  {
    name: 'Rolling Stone',
    puffs: ['red', 'red', 'gold'],
    w: 1600,
    build({ frame, cube, rock, boulder, blob }) {
      // The pillar is 170 high, so the slab lies from 170 to 196 and spans 1020 to 1260. The
      // boulder at 1228 with radius 26 reaches 1254, 6 px short of the edge; pushed off to the
      // right, it comes down on the wooden frame, which begins at 1245.
      const shelf = rock(1140, rock(1060, 0, 40, 170), 240, 26)
      boulder(1228, shelf, 26)
      blob(1130, cube('wood', 1130, shelf), 14)
      const roof = frame('wood', 1300, 0, 110, 70)
      blob(1300, 0)
      blob(1300, roof)
    },
  },
  {
    name: 'Kaboom',
    puffs: ['red', 'gold'],
    w: 1600,
    build({ frame, tnt, blob }) {
      const first = frame('wood', 1050, 0, 150, 80)
      // Blasts ignore what stands between: the blobs 90 px to either side, outside the frame, are
      // within this charge's 140 px.
      tnt(1050, 0)
      blob(960, 0)
      blob(1140, 0)
      const second = frame('wood', 1050, first, 100, 70)
      blob(1050, first, 14)
      blob(1050, second, 17)
      tnt(1260, tnt(1260, 0))
      blob(1310, 0)
    },
  },
  {
    name: 'Overhang',
    puffs: ['gold', 'red', 'blue'],
    w: 1700,
    build({ frame, tnt, rock, boulder, blob }) {
      const cliff = rock(1350, 0, 420, 220)
      // Hangs free, as rock never moves; its underside at 130 roofs the two blobs and the TNT. It
      // ends at 1160, 20 px inside the cliff, which stirs nothing because the engine skips pairs
      // in which neither body moves.
      rock(1060, 130, 200, 26)
      blob(1010, 0, 15)
      blob(1060, 0, 15)
      tnt(1115, 0)
      boulder(1170, cliff, 24)
      const first = frame('wood', 1330, cliff, 120, 70)
      blob(1330, cliff)
      const second = frame('glass', 1330, first, 90, 60)
      blob(1330, second)
    },
  },
  {
    name: 'Twin Towers',
    puffs: ['red', 'blue', 'gold'],
    w: 1650,
    build({ plank, frame, blob }) {
      let top = 0
      for (const x of [960, 1260]) {
        const first = frame('wood', x, 0, 90, 80)
        const second = frame('glass', x, first, 90, 80)
        blob(x, first, 14)
        // Both towers are built alike, so the height kept from the second also fits the first. The
        // plank below runs from 910 to 1310 and covers both, with 5 px over at either end.
        top = frame('wood', x, second, 90, 60)
      }
      blob(1110, plank('wood', 1110, top, 400), 18, 2)
      blob(1110, 0)
    },
  },
  {
    name: 'Hilltop Fort',
    puffs: ['heavy', 'gold', 'red'],
    w: 1700,
    build({ post, frame, rock, boulder, blob }) {
      const hill = rock(1200, 0, 380, 100)
      const first = frame('stone', 1200, hill, 130, 80)
      blob(1200, hill)
      const second = frame('glass', 1200, first, 90, 60)
      blob(1200, first, 13)
      blob(1200, second, 18)
      post('wood', 1070, hill, 70)
      blob(1040, hill, 14)
      post('wood', 1330, hill, 70)
      blob(1360, hill, 14)
      // Spans 1090 to 1130, which leaves 5 px to the stone frame that begins at 1135.
      boulder(1110, hill, 20)
    },
  },
  {
    name: 'Boom Room',
    puffs: ['boom', 'red', 'boom'],
    w: 1650,
    build({ post, frame, cube, blob }) {
      const first = frame('stone', 1080, 0, 200, 90)
      blob(1040, 0, 16, 2)
      blob(1120, 0, 16, 2)
      cube('wood', 1080, 0)
      const second = frame('stone', 1080, first, 160, 70)
      blob(1080, first, 18)
      post('stone', 1080, second, 50)
      blob(1040, second, 14)
      blob(1120, second, 14)
      post('wood', 1260, 0, 100)
      blob(1300, 0)
    },
  },
  {
    name: 'Glass Spire',
    puffs: ['gold', 'blue', 'heavy'],
    w: 1700,
    build({ frame, cube, rock, blob }) {
      const plinth = rock(1180, 0, 200, 60)
      const first = frame('wood', 1180, plinth, 130, 70)
      blob(1180, plinth, 15)
      const second = frame('glass', 1180, first, 110, 70)
      blob(1180, first, 15)
      const third = frame('wood', 1180, second, 90, 70)
      blob(1180, second, 13)
      blob(1180, frame('glass', 1180, third, 70, 50))
      cube('stone', 960, cube('stone', 960, cube('stone', 960, 0)))
      blob(1010, 0)
    },
  },
  {
    name: 'Domino Row',
    puffs: ['red', 'red', 'gold'],
    w: 1700,
    build({ post, frame, blob }) {
      // The posts are 140 high and 72 px apart, so one that topples can reach the next. The blobs
      // below sit midway, 36 px from the post on either side.
      for (let i = 0; i < 6; i++) post('wood', 920 + 72 * i, 0, 140)
      for (let i = 0; i < 5; i++) blob(956 + 72 * i, 0, 13)
      const roof = frame('glass', 1400, 0, 90, 70)
      blob(1400, 0, 14)
      blob(1400, roof)
    },
  },
  {
    name: 'Grand Keep',
    puffs: ['heavy', 'boom', 'blue', 'gold'],
    w: 1800,
    build({ frame, cube, tnt, boulder, blob }) {
      for (const x of [960, 1360]) {
        const top = frame('wood', x, frame('stone', x, 0, 90, 80), 90, 80)
        blob(x, 0, 14)
        if (x === 960) blob(x, top)
        else boulder(x, top, 20)
      }
      const first = frame('wood', 1160, 0, 180, 100)
      // Takes up 48 of the 100 px under the roof. The two charges stand 50 px to either side, 100
      // px from each other, so each is within the other's blast of 140.
      blob(1160, 0, 24, 3)
      tnt(1110, 0)
      tnt(1210, 0)
      const second = frame('glass', 1160, first, 130, 70)
      blob(1160, first)
      blob(1160, cube('stone', 1160, second), 17, 2)
    },
  },
]
