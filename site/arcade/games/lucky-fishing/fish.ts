/** What swims in the lake. */

export type Tier = {
  name: string
  color: string
  /** Its share in the draw, before a far cast adds to it. */
  weight: number
  points: number
  /** Seconds in which a bite can be answered. */
  window: number
}

export const TIERS: readonly Tier[] = [
  { name: 'Common', color: '#c8d6e5', weight: 55, points: 10, window: 0.8 },
  { name: 'Uncommon', color: '#7bed9f', weight: 28, points: 25, window: 0.7 },
  { name: 'Rare', color: '#70a1ff', weight: 12, points: 60, window: 0.6 },
  { name: 'Epic', color: '#c56cf0', weight: 4, points: 150, window: 0.5 },
  { name: 'Legendary', color: '#ffd32a', weight: 1.2, points: 400, window: 0.42 },
]

export type Pattern = 'plain' | 'stripes' | 'spots' | 'scales' | 'glow' | 'whisk'

export type Species = {
  name: string
  tier: number
  /** Centimetres. */
  min: number
  max: number
  body: string
  belly: string
  fin: string
  pattern: Pattern
  /** Height of the body as a share of its length. */
  h: number
  /** Strength against the line. */
  pull: number
}

type Row = [string, number, number, number, string, string, string, Pattern, number, number]

const ROWS: readonly Row[] = [
  ['Mud Minnow', 0, 6, 14, '#8395a7', '#dfe4ea', '#576574', 'plain', 0.26, 0.5],
  ['Pond Perch', 0, 14, 30, '#a3cb38', '#f6e58d', '#e55039', 'stripes', 0.36, 0.7],
  ['Silver Dart', 0, 12, 26, '#c7ecee', '#ffffff', '#95afc0', 'plain', 0.22, 0.8],
  ['Bluefin Sunny', 0, 10, 22, '#3c6382', '#f8c291', '#0a3d62', 'spots', 0.46, 0.7],
  ['Speckled Trout', 1, 25, 50, '#78a46b', '#fbe7c6', '#4b6b3c', 'spots', 0.27, 1],
  ['River Chub', 1, 20, 40, '#a68a64', '#efe3c8', '#6d5a3f', 'plain', 0.32, 0.9],
  ['Striped Bass', 1, 30, 60, '#95a5a6', '#ecf0f1', '#596275', 'stripes', 0.3, 1.1],
  ['Copper Carp', 1, 35, 70, '#cd6133', '#f8b195', '#a0401a', 'scales', 0.4, 1],
  ['Whisker Cat', 2, 50, 100, '#57606f', '#ced6e0', '#2f3542', 'whisk', 0.3, 1.3],
  ['Rosy Salmon', 2, 50, 90, '#e77f67', '#ffdac1', '#c44569', 'spots', 0.28, 1.4],
  ['Needle Pike', 2, 60, 110, '#6a8d3a', '#e8f5c8', '#3d5a1e', 'stripes', 0.18, 1.5],
  ['Golden Koi', 3, 40, 80, '#f9a825', '#fff3c4', '#ff6f00', 'scales', 0.38, 1.5],
  ['Ember Eel', 3, 70, 130, '#d63031', '#fab1a0', '#6d0f0f', 'glow', 0.13, 1.8],
  ['Ghost Gar', 3, 90, 150, '#dfe6e9', '#ffffff', '#a4b0be', 'glow', 0.17, 1.7],
  ['Moonscale', 4, 100, 160, '#a29bfe', '#dfe6fd', '#6c5ce7', 'glow', 0.34, 2],
  ['Old Ironjaw', 4, 150, 240, '#2d3436', '#636e72', '#000000', 'whisk', 0.33, 2.3],
]

/** In the order of the Fishdex. */
export const FISH: readonly Species[] = ROWS.map(([name, tier, min, max, body, belly, fin, pattern, h, pull]) => ({
  name,
  tier,
  min,
  max,
  body,
  belly,
  fin,
  pattern,
  h,
  pull,
}))
