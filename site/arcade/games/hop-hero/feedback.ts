/** How each moment of the game sounds and looks. */

import type { BurstOptions, Env, SoundName } from '../../contract'
import type { Moment } from './sim/game'

type Burst = { colors: string[]; count: number; speed?: number; options?: BurstOptions; times?: number }

type Feedback = {
  sound?: SoundName
  burst?: Burst
  /** Pixels, seconds. */
  shake?: [number, number]
  flash?: [string, number]
  /** Text, colour, size, and how far above the place. */
  text?: [string, string, number, number]
}

const EMBERS = ['#ff9a2e', '#ff5a2a', '#ffd84f']
const SPARKS: BurstOptions = { shape: 'spark', gravity: 300 }
const DUST = ['#cbb9a8', '#9a8a7c', '#e8dccf']

const FEEDBACK: Record<Moment, Feedback> = {
  start: { sound: 'score' },
  locked: { sound: 'hit' },
  hurry: { sound: 'score', text: ['Hurry!', '#ff7a5a', 30, 0] },
  jump: { sound: 'jump' },
  spring: { sound: 'jump', burst: { colors: ['#fff', '#ff8a8a'], count: 8, speed: 160, options: { size: 3 } } },
  bonk: { sound: 'hit' },
  brick: { sound: 'boom', shake: [3, 0.12] },
  crate: { burst: { colors: ['#ffd84f', '#fff'], count: 10, speed: 180, options: SPARKS } },
  release: { sound: 'score' },
  coin: { sound: 'blip', burst: { colors: ['#ffd23f', '#fff6c0'], count: 7, speed: 130, options: SPARKS } },
  life: {
    sound: 'win',
    text: ['1UP', '#6dff9c', 26, 10],
    burst: { colors: ['#6dff9c', '#fff'], count: 18, speed: 200 },
  },
  berry: { sound: 'score', burst: { colors: ['#8a4fd0', '#c9a2f5', '#fff'], count: 16, speed: 190 } },
  bloom: { sound: 'score', flash: ['#ffb347', 0.1], burst: { colors: EMBERS, count: 18, speed: 220 } },
  lava: { burst: { colors: EMBERS, count: 20, speed: 200, options: { up: 220 } } },
  die: { sound: 'die', shake: [7, 0.35] },
  hurt: { sound: 'hit', shake: [6, 0.25], flash: ['#ff4d4d', 0.12] },
  stomp: { sound: 'hit', burst: { colors: ['#fff', '#ffe9a8'], count: 12, speed: 170, options: { size: 3 } } },
  kick: { sound: 'shoot', shake: [2, 0.1] },
  knock: { sound: 'hit', burst: { colors: ['#fff', '#ffd84f'], count: 10, speed: 200, options: SPARKS } },
  shellWall: { sound: 'blip' },
  throw: { sound: 'shoot' },
  seedWall: { burst: { colors: EMBERS, count: 6, speed: 120, options: { size: 3 } } },
  seedHit: { burst: { colors: EMBERS, count: 10, speed: 180 } },
  emberLands: { burst: { colors: EMBERS, count: 10, speed: 150, options: { up: 80, size: 3 } } },
  bossWakes: { sound: 'boom', shake: [6, 0.4] },
  bossJumps: { sound: 'jump' },
  bossLands: {
    sound: 'boom',
    shake: [8, 0.3],
    burst: { colors: DUST, count: 20, speed: 260, options: { gravity: 250, up: 40 } },
  },
  bossThrows: { sound: 'shoot' },
  bossStomped: {
    sound: 'hit',
    shake: [8, 0.3],
    burst: { colors: ['#fff', '#ff8fa6'], count: 18, speed: 260, options: SPARKS },
  },
  bossBurnt: {
    sound: 'hit',
    shake: [3, 0.3],
    burst: { colors: ['#fff', '#ff9a2e'], count: 18, speed: 220, options: SPARKS },
  },
  bossDies: {
    sound: 'boom',
    shake: [14, 0.8],
    flash: ['#fff', 0.3],
    burst: {
      colors: ['#b3203c', '#ffd84f', '#fff', '#ff8fa6'],
      count: 24,
      speed: 340,
      options: { life: 1.1 },
      times: 4,
    },
  },
  checkpoint: {
    sound: 'score',
    text: ['Checkpoint!', '#ffe9a8', 20, 28],
    burst: { colors: ['#ffd27a', '#ff8a2a'], count: 20, speed: 180, options: { gravity: 120 } },
  },
  goal: { sound: 'win', burst: { colors: ['#ffd84f', '#ff7a2e', '#fff'], count: 24, speed: 260 } },
  tally: { sound: 'blip' },
}

export function show({ fx, sfx }: Env, kind: Moment, x: number, y: number) {
  const { burst, flash, shake, sound, text } = FEEDBACK[kind]
  if (sound) sfx(sound)
  if (shake) fx.shake(...shake)
  if (flash) fx.flash(...flash)
  if (text) fx.text(x, y - text[3], text[0], text[1], text[2])
  for (let i = 0; burst && i < (burst.times ?? 1); i++) {
    fx.burst(x, y, burst.colors, burst.count, burst.speed, burst.options)
  }
}

/** The pieces of a broken brick, in the colour of the world's blocks. */
export function showDebris({ fx }: Env, color: string, x: number, y: number) {
  fx.burst(x, y, color, 14, 190, { shape: 'square', gravity: 900, size: 8, up: 200, life: 0.9 })
}

/** The glow that rises from a fox with an Ember Bloom. */
export function showGlow({ fx, rand }: Env, x: number, y: number) {
  fx.burst(x, y, rand(0, 1) < 0.5 ? '#ffb347' : '#ff5a2a', 1, 30, { gravity: -60, size: 2, life: 0.4 })
}
