/** Half a tile to the right and down that the layer is shifted, and its rows from the top; "#" is a tile. */
type Layer = { shift?: readonly [x: number, y: number]; rows: string[] }
export type Layout = { name: string; layers: Layer[] }

/** Layers from the table up. */
export const LAYOUTS: Layout[] = [
  {
    name: 'Garden',
    layers: [
      { rows: ['..####..', '.######.', '########', '.######.', '..####..'] },
      { rows: ['', '..####..', '..####..', '..####..'] },
      { shift: [1, 1], rows: ['', '...##', '...##'] },
      { shift: [1, 0], rows: ['', '', '....#', '....#'] },
    ],
  },
  {
    name: 'Pagoda',
    layers: [
      { rows: ['##########', '.########.', '..######..', '.########.', '##########', '.########.'] },
      { rows: ['', '..######..', '..######..', '..######..', '..######..'] },
      { rows: ['', '', '...####...', '...####...'] },
      { shift: [1, 1], rows: ['', '', '....##'] },
    ],
  },
  {
    name: 'Twin Bridges',
    layers: [
      { rows: ['###..##..###', '############', '###.####.###', '############', '###..##..###', '############'] },
      { rows: ['', '.##.####.##.', '.##......##.', '.##.####.##.', '', '.##########.'] },
      { shift: [1, 1], rows: ['', '.#..###..#', '', '.#..###..#'] },
      { rows: ['', '', '.#........#.'] },
    ],
  },
]
