/** The rink, seen from above: what the puck, the mallets and the drawing agree on. */

/** Lengths in pixels, times in seconds, speeds in pixels a second. The player's goal is on the left. */
export const W = 800
export const H = 600
/** Radius of the puck and of a mallet, and the thickness of the rails. */
export const PR = 18
export const MR = 32
export const WALL = 14
/** The rink's corner radius, and the height of a goal's mouth. */
export const RC = 70
export const GOAL = 190
export const G_TOP = (H - GOAL) / 2
export const G_BOT = (H + GOAL) / 2
/** How far the puck's middle may go. */
export const LEFT = WALL + PR
export const RIGHT = W - WALL - PR
export const TOP = WALL + PR
export const BOT = H - WALL - PR
/** The middles of the rounded corners. */
export const CORNERS = [WALL + RC, W - WALL - RC].flatMap(x => [WALL + RC, H - WALL - RC].map(y => ({ x, y })))
