/** The pictures, drawn by hand: a dot is an empty cell, a letter a cell of that colour. */

export const PAL: Record<string, string> = {
  r: '#e74c3c',
  w: '#f2f4f8',
  b: '#3498db',
  y: '#f4d03f',
  k: '#7f8fb0',
  o: '#e67e22',
  g: '#2ecc71',
  n: '#a0522d',
  p: '#e84393',
}

export type Picture = { name: string; rows: string[] }
export type Pack = { name: string; list: Picture[] }

const pack = (name: string, drawings: Record<string, string>): Pack => ({
  name,
  list: Object.entries(drawings).map(([name, drawing]) => ({ name, rows: drawing.trim().split(/\s+/) })),
})

export const PACKS: readonly Pack[] = [
  pack('Small 5×5', {
    Heart: `
      .r.r.
      rrrrr
      rrrrr
      .rrr.
      ..r..`,
    Mushroom: `
      .rrr.
      rwrwr
      rrrrr
      .www.
      .w.w.`,
    Sailboat: `
      ..w..
      ..ww.
      .www.
      bbbbb
      .bbb.`,
    Smiley: `
      .yyy.
      y.y.y
      yyyyy
      y...y
      .yyy.`,
    Gift: `
      .y.y.
      ..y..
      rrrrr
      rrrrr
      rr.rr`,
  }),
  pack('Medium 8×8', {
    Cat: `
      k......k
      kk....kk
      kkkkkkkk
      k.kkkk.k
      kkkkkkkk
      kkk..kkk
      .kkkkkk.
      ..kkkk..`,
    Rocket: `
      ...rr...
      ..wwww..
      ..wbbw..
      ..wwww..
      ..wwww..
      .rwwwwr.
      rr.ww.rr
      ...oo...`,
    Apple: `
      ....ng..
      ...n.gg.
      .rrrrrr.
      rrrrrrrr
      rrrrrrrr
      rrrrrrrr
      .rrrrrr.
      ..rrrr..`,
    Umbrella: `
      ..pppp..
      .pppppp.
      pppppppp
      p..n..p.
      ...n....
      ...n....
      .n.n....
      ..n.....`,
    Ghost: `
      ..wwww..
      .wwwwww.
      w..ww..w
      wwwwwwww
      wwwwwwww
      wwwwwwww
      wwwwwwww
      w.ww.w.w`,
  }),
  pack('Large 10×10', {
    'Pine Tree': `
      ....gg....
      ...gggg...
      ..gggggg..
      ...gggg...
      ..gggggg..
      .gggggggg.
      gggggggggg
      ....nn....
      ....nn....
      ...nnnn...`,
    Cactus: `
      ....g.....
      ...ggg....
      ...ggg.g..
      .g.ggg.g..
      .g.ggg.g..
      .gggggggg.
      ...ggg....
      ...ggg....
      .oooooooo.
      ..oooooo..`,
    Snail: `
      ..........
      ...oooo...
      ..oooooo..
      .oo....oo.
      .o..oo..o.
      .o.o..o.o.
      .o..o..oo.
      g.oooooo.g
      .ggggggggg
      ..........`,
    Anchor: `
      ....bb....
      ...b..b...
      ....bb....
      ..bbbbbb..
      ....bb....
      ....bb....
      b...bb...b
      bb..bb..bb
      .bb.bb.bb.
      ..bbbbbb..`,
    Teapot: `
      ....rr....
      ...rrrr...
      ..........
      .rrrrrrr..
      r.rrrrrrrr
      r.rrrrrr.r
      .rrrrrrr.r
      ..rrrrrrr.
      ..rrrrr...
      .rrrrrrr..`,
    Fish: `
      ..........
      ...bbb....
      ..bbbbb..b
      .bkbbbbbbb
      bbbbbbbbb.
      .bbbbbbbbb
      ..bbbbb..b
      ...bbb....
      ..........
      ..........`,
  }),
]
