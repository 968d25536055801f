/** The pieces, row by row: "#" is a cell. */
export const LIB = {
  I3: ['###'],
  L3: ['##', '#.'],
  I4: ['####'],
  O4: ['##', '##'],
  T4: ['###', '.#.'],
  S4: ['.##', '##.'],
  L4: ['###', '#..'],
  F: ['.##', '##.', '.#.'],
  I5: ['#####'],
  L5: ['####', '#...'],
  N: ['##..', '.###'],
  P: ['##', '##', '#.'],
  T5: ['###', '.#.', '.#.'],
  U: ['#.#', '###'],
  V: ['#..', '#..', '###'],
  W: ['#..', '##.', '.##'],
  X: ['.#.', '###', '.#.'],
  Y: ['####', '.#..'],
  Z: ['##.', '.#.', '.##'],
}

export type Level = {
  name: string
  pieces: readonly (keyof typeof LIB)[]
  /** The outline in its solution: "a" is a cell of the first piece, "b" of the second; "." lies outside. */
  rows: readonly string[]
}

export const LEVELS: readonly Level[] = [
  { name: 'Little Box', pieces: ['W', 'L3', 'L4'], rows: ['abb', 'aab', 'caa', 'ccc'] },
  { name: 'Doorway', pieces: ['Y', 'F', 'P', 'L3'], rows: ['aaaab', 'cabbb', 'cc.bd', 'cc.dd'] },
  { name: 'Cross', pieces: ['L3', 'S4', 'P'], rows: ['.aa.', 'bacc', 'bbcc', '.bc.'] },
  { name: 'Cottage', pieces: ['W', 'F', 'N', 'L3'], rows: ['..a..', '.baa.', 'bbbaa', 'bcccd', 'cc.dd'] },
  { name: 'Window', pieces: ['F', 'Y', 'P', 'L4', 'N'], rows: ['abbbb', 'aaabc', 'da.cc', 'deecc', 'ddeee'] },
  {
    name: 'Heart',
    pieces: ['P', 'W', 'O4', 'S4', 'Y', 'T4'],
    rows: ['.ab.cc.', 'aabbccd', 'aaebbdd', '.eeeed.', '..fff..', '...f...'],
  },
  {
    name: 'Arrow',
    pieces: ['N', 'F', 'L3', 'V', 'O4'],
    rows: ['...a...', '..aab..', '.cabbb.', 'ccabddd', '..eed..', '..eed..'],
  },
  {
    name: 'Big Block',
    pieces: ['N', 'V', 'I3', 'Y', 'P', 'L3', 'I4'],
    rows: ['aabbbc', 'daaabc', 'deeebc', 'ddeeff', 'dggggf'],
  },
  {
    name: 'Frame',
    pieces: ['N', 'Y', 'P', 'S4', 'V', 'I5', 'I3'],
    rows: ['aabbbb', 'caaabd', 'cc..dd', 'cc..de', 'fffffe', 'gggeee'],
  },
  {
    name: 'Staircase',
    pieces: ['W', 'N', 'Z', 'L3', 'L5', 'O4'],
    rows: ['a.....', 'aa....', 'baa...', 'bccd..', 'bbcdd.', 'ebccff', 'eeeeff'],
  },
  {
    name: 'Rocket',
    pieces: ['W', 'Y', 'I4', 'P', 'I3', 'T4'],
    rows: ['..aa..', '.aabc.', '.abbc.', '.ddbc.', 'eddbcf', 'ed..ff', 'e....f'],
  },
  {
    name: 'Grand Wall',
    pieces: ['P', 'F', 'N', 'V', 'Y', 'L5', 'L3', 'O4', 'I3'],
    rows: ['aabccddd', 'aabbcccd', 'abbeeeed', 'ffffeghh', 'fiiigghh'],
  },
]
