/*
 * Holds the fixed traits of each kind of puff as plain data: body, colours, power and the strength
 * of its blows by material.
 */
import type { Mat } from './materials'

export type Power = 'dash' | 'split' | 'slam' | 'boom'

/**
 * Without an `ability` a tap does nothing.
 */
export type PuffKind = {
  r: number
  dens: number
  col: string
  dark: string
  belly: string
  ability?: Power
  /** The power's word on the screen. */
  hint: string
  /** What its blows are multiplied by, for each material; 1 where none is given. */
  mul: Partial<Record<Mat, number>>
}

export type PuffType = 'red' | 'gold' | 'blue' | 'heavy' | 'boom'

/**
 * The `Record` type demands an entry for every `PuffType`, so a new type doesn't compile until it
 * is described here. By `mul`, a gold puff's blow counts double on wood but only 0.7 on stone.
 */
export const PUFFS: Record<PuffType, PuffKind> = {
  red: { r: 15, dens: 3, col: '#ff4d5a', dark: '#b3242f', belly: '#ffd6c9', hint: '', mul: {} },
  gold: {
    r: 13,
    dens: 2.8,
    col: '#ffc93c',
    dark: '#c08400',
    belly: '#fff4c8',
    ability: 'dash',
    hint: 'DASH',
    mul: { wood: 2, glass: 1.2, stone: 0.7, boulder: 0.6 },
  },
  blue: {
    r: 10,
    dens: 3,
    col: '#4cb6ff',
    dark: '#1f5f9e',
    belly: '#dcf1ff',
    ability: 'split',
    hint: 'SPLIT',
    mul: { wood: 0.8, glass: 3, stone: 0.5, boulder: 0.5 },
  },
  heavy: {
    r: 20,
    dens: 4,
    col: '#9a5cff',
    dark: '#4d2399',
    belly: '#e4d6ff',
    ability: 'slam',
    hint: 'SLAM',
    mul: { wood: 1.3, glass: 1.2, stone: 2.2, boulder: 1.5 },
  },
  boom: {
    r: 16,
    dens: 3,
    col: '#4a4e5c',
    dark: '#22242c',
    belly: '#9aa0b0',
    ability: 'boom',
    hint: 'BOOM',
    mul: {},
  },
}
