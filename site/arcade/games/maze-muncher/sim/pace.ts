/** How the game tightens with the levels. Speeds in cells a second, times in seconds. */

export const munchSpeed = (level: number) => Math.min(9.2, 7.6 + 0.2 * (level - 1))
export const robotSpeed = (level: number) => Math.min(8.7, 6.6 * (1 + 0.06 * (level - 1)))
export const frightTime = (level: number) => Math.max(2.6, 7 - 0.7 * (level - 1))
export const frostTime = (level: number) => Math.max(2.5, 4 - 0.15 * (level - 1))
/** What the robots' release times shrink by. */
export const releaseFactor = (level: number) => Math.max(0.35, 1 - 0.15 * (level - 1))

export const gemKind = (level: number) => (level - 1) % 4
export const gemPoints = (level: number) => 100 * (gemKind(level) + 1) * (1 + Math.floor((level - 1) / 4))
