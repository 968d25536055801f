/**
 * What the caves are made of: # stone wall, . dirt, * gem, o boulder, w brick wall, X exit; blank is open ground.
 * P and B are where the miner and the crawlers start.
 */
export type Tile = '#' | '.' | '*' | 'o' | 'w' | 'X' | ' '

/** `need`: gems that open the exit. `time`: seconds. */
export type Cave = { name: string; need: number; time: number; map: string[] }

export const COLS = 20
export const ROWS = 14

const cave = (name: string, need: number, time: number, map: string): Cave => {
  return { name, need, time, map: map.slice(1).split('\n') }
}

export const LEVELS: Cave[] = [
  cave(
    'First Dig',
    8,
    120,
    `
####################
#P....o..*....o...*#
#.....o.....*......#
#..*..........oo...#
#.......wwwww......#
#.o..*.......*..o..#
#....o.............#
#.*.....o..*....*..#
#.......o..........#
#..wwwww.....wwww..#
#.*.....*.o.....*..#
#....o.......o.....#
#..*.....*.....*..X#
####################`,
  ),
  cave(
    'Rockfall',
    12,
    130,
    `
####################
#P.o.o.o*o.o.o.o.o.#
#..................#
#.*.o*.o..o.*o..*..#
#..o....o*...o..o..#
#.....*....o...*...#
#oo.www..o*o..www..#
#*........o........#
#..o.*..o...o.*..o.#
#..o.o......*.o....#
#.*...*.ooo...*..*.#
#...o...o*o..o...o.#
#X...*.......*....*#
####################`,
  ),
  cave(
    'Crawler Caves',
    12,
    150,
    `
####################
#P...*....o....*...#
#.wwwwww....wwwwww.#
#.w  B w.*..w B  w.#
#.w    w..o.w    w.#
#.wwwwww.o..wwwwww.#
#...*....*o....*...#
#.o..o.*.o..o.*..o.#
#..*...wwwwww...*..#
#.o....w B  w....o.#
#..*...wwwwww..*...#
#.*..o...*....o..*.#
#o..*....X.....*..o#
####################`,
  ),
  cave(
    'The Vault',
    15,
    150,
    `
####################
#P..ooooooooooo....#
#...***********....#
#...wwwwwwwwwww....#
#.o.............o..#
#.*.o..*.o.*..o.*..#
#.*.*..o.*.o..*.*..#
#ww.wwww.www.wwww.w#
#.....o.......o....#
#..*..*..o..*..*...#
#.o...o..*..o...o..#
#..*.www.*.www..*..#
#........*........X#
####################`,
  ),
  cave(
    'Twin Shafts',
    16,
    160,
    `
####################
#P....o.....o....*.#
#.www.*.www.*.www..#
#.w*w...w*w...w*w..#
#.w.w.o.w.w.o.w.w..#
#...o...*www..*.o..#
#.o...*.w   w..*...#
#..*..o.w B w.o..*.#
#.o.*...wwwww...*..#
#...wwwwwwwwwwww...#
#.*..o..*..*..o..*.#
#..o..*.o..o.*..o..#
#*...o...*X*...o..*#
####################`,
  ),
  cave(
    'Crawler Nest',
    20,
    180,
    `
####################
#P..o...*o*...o..*.#
#.*.o.o..o..o.o.*..#
#...wwwwwwwwwwww...#
#.o.w  B    B  w...#
#...w          w...#
#.*.wwwwww.wwwww.*.#
#..o..*..o.o..*....#
#.*..o..*...*..o.*.#
#..wwww..*.*..wwww.#
#.*w B w.*.*.w B w*#
#..wwww.......wwww.#
#*..o..*..X..*..o.*#
####################`,
  ),
]
