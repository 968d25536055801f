/** The colours in which the table games speak to the player. */
export const GOLD = '#ffd54f'
/** Won, lost and drawn. */
export const GREEN = '#7cff9a'
export const RED = '#ff8a80'
export const GREY = '#cfd8ea'
/** What the player has selected. */
export const CYAN = '#38e1ff'
/** Plain words on a dark panel. */
export const SOFT = '#dfe6f5'
