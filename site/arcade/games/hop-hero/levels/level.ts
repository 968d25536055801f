/**
 * A world is a list of segments joined left to right. A segment is text, one character a tile, its last line
 * the bottom row of the world; rows left out on top are air.
 *
 *   .  air                       @  the hero's start              b  beetle
 *   #  ground                    C  lantern                       s  snail
 *   =  block                     !  goal                          f  frog
 *   B  brick                     {  wall of the boss's arena      a  bat
 *   G  crate with a coin         X  gate                          p  spike plant
 *   P  crate with a power        o  coin                          K  Thornback, upper left tile
 *   L  crate with a life gem     *  life gem lying on the floor
 *   -  ledge, open from below    mmm   >  mover, and where its right end turns
 *   S  spring                    vvv      lift at its top …
 *   ^  spikes                    _        … and the top's lowest place, under the first v
 *   x  lava                      FF       falling ledge
 */

import type { ThemeName } from './themes'

export type Level = {
  name: string
  theme: ThemeName
  /** Seconds. */
  time: number
  segs: string[]
}
