/** Where cells lie on the screen, and the colours that everything shares. */

export const W = 600
export const H = 600
/** Pixels a cell, and the height of the band above the maze. */
export const CELL = 24
export const TOP = 48

/** The middle of a cell in pixels. */
export const px = (x: number) => CELL * x + CELL / 2
export const py = (y: number) => TOP + CELL * y + CELL / 2

export const MINT = '#3ef0c8'
export const GOLD = '#ffd34d'
export const ICE = '#9ff0ff'
export const NIGHT = '#03040b'
