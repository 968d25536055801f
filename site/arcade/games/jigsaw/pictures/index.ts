import { makeCanvas, type Picture } from '../../../kit/basics/draw'
import { paintBalloons } from './balloons'
import { PH, PW, type Rand } from './brush'
import { paintCity } from './city'
import { paintLake } from './lake'
import { paintReef } from './reef'

export const THEMES = [
  { name: 'Mountain Lake', paint: paintLake },
  { name: 'Night City', paint: paintCity },
  { name: 'Coral Reef', paint: paintReef },
  { name: 'Hot-Air Balloons', paint: paintBalloons },
]

/** A new picture of that theme. */
export function paint(theme: number, rand: Rand): Picture {
  return makeCanvas(PW, PH, c => THEMES[theme].paint(c, rand))
}
