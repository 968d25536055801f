import type { Helpers } from '../../contract'
import { allMoves, closes, type Sheet, sides } from './rules'

const HARD = 2
/** How often Easy sees a box to take, and a line that gives none away. */
const EASY = { capture: 0.75, safe: 0.7 }
/** So many boxes must be left for the sacrifice of two to pay. */
const WORTH_TWO = 4

/** Does the line leave no box with three sides? */
const isSafe = (sheet: Sheet, line: number) => sheet.grid.boxes[line].every(box => sides(sheet, box) < 2)

const openEdge = ({ grid, drawn }: Sheet, box: number, except = -1) =>
  grid.edges[box].find(line => !drawn[line] && line !== except)

/** How many boxes the opponent could take in a row after this line. */
export function giveaway({ grid, drawn, owner }: Sheet, line: number): number {
  const trial: Sheet = { grid, drawn: [...drawn], owner }
  trial.drawn[line] = 1
  // A box beside the newest line may have three sides now, and closing it leads on to the next.
  const reached = [...grid.boxes[line]]
  let count = 0
  for (const box of reached) {
    if (sides(trial, box) !== 3) continue
    const last = openEdge(trial, box)!
    count += closes(trial, last).length
    trial.drawn[last] = 1
    reached.push(...grid.boxes[last])
  }
  return count
}

/**
 * For the last two boxes of a chain, of which `capture` would close one: gives the line at the chain's far end instead.
 * The opponent then closes both boxes with one line and must open the next chain. Gives nothing where that can't be
 * done or doesn't pay.
 */
function doubleDeal(sheet: Sheet, capture: number): number | undefined {
  const { grid, owner } = sheet
  const second = grid.boxes[capture].find(box => sides(sheet, box) === 2)
  if (second === undefined || owner.filter(who => !who).length < 2 + WORTH_TWO) return undefined
  const end = openEdge(sheet, second, capture)!
  const beyond = grid.boxes[end].find(box => box !== second)
  return beyond === undefined || owner[beyond] || sides(sheet, beyond) < 2 ? end : undefined
}

/** Takes every box that it can; only the last two of a chain it leaves, if that pays. */
function harvest(sheet: Sheet, captures: number[]): number {
  const deals = captures.map(line => doubleDeal(sheet, line))
  const plain = captures.find((_, i) => deals[i] === undefined)
  // With two chains to leave, the opponent would get both: one is taken first.
  return plain ?? (captures.length > 1 ? captures[0] : deals[0]!)
}

/** The line that the computer draws. */
export function aiPick(sheet: Sheet, diff: number, { rand, shuffle }: Pick<Helpers, 'rand' | 'shuffle'>): number {
  const lines = shuffle(allMoves(sheet))
  const captures = lines.filter(line => closes(sheet, line).length)
  const safe = lines.filter(line => isSafe(sheet, line))
  if (diff === 0) {
    if (captures.length && rand(0, 1) < EASY.capture) return captures[0]
    if (safe.length && rand(0, 1) < EASY.safe) return safe[0]
    return lines[0]
  }
  if (captures.length) return diff === HARD && !safe.length ? harvest(sheet, captures) : captures[0]
  if (safe.length) return safe[0]
  const prices = lines.map(line => giveaway(sheet, line))
  return lines[prices.indexOf(Math.min(...prices))]
}
