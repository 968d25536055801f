import { LEVELS, searchRoot } from './computer'
import { legal, startBoard, TOP } from './rules'

export const benches = {
  'positions searched, and the turns that Hard looks ahead at the start'() {
    const b = startBoard()
    const { nodes, depth } = searchRoot(b, legal(b, TOP), LEVELS[2])
    if (!depth) throw new Error('no depth was finished')
    return `${(nodes / LEVELS[2].ms / 1000).toFixed(1)} million a second; ${depth}`
  },
}
