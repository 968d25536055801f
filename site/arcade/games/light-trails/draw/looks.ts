/** Names and colours of riders and items, and where a cell lies on the screen. */
import type { Item } from '../rules'

export const CELL = 10
/** The middle of a column or row, in pixels. */
export const px = (cell: number) => CELL * cell + CELL / 2

export const NAMES = ['YOU', 'VIOLA', 'AMBER', 'LIME']
export const COLORS = ['#00e5ff', '#ff3df2', '#ffd23d', '#7dff5a']

export const ITEMS: Record<Item['type'], { color: string; label: string }> = {
  gem: { color: '#7dffea', label: '' },
  phase: { color: '#c38bff', label: 'PHASE' },
  warp: { color: '#ffb347', label: 'TIME WARP' },
}
