/** The score sheet: everything in it follows from the pins that each ball has knocked down. */

/** The running score at the end of each of the ten frames; null while a frame can't be scored yet. */
export function scoreFrames(rolls: readonly number[]): (number | null)[] {
  const totals: (number | null)[] = []
  let total = 0
  let i = 0
  while (totals.length < 10) {
    const [a, b, c] = rolls.slice(i, i + 3)
    const bonus = a === 10 || a + b === 10
    const scored = b !== undefined && (!bonus || c !== undefined)
    if (!scored) return [...totals, ...Array(10 - totals.length).fill(null)]
    total += a + b + (bonus ? c : 0)
    totals.push(total)
    i += a === 10 ? 1 : 2
  }
  return totals
}

/** What stands in the places for the balls of each frame: two, in the tenth frame three. */
export function marks(rolls: readonly number[]): string[][] {
  const frames: string[][] = []
  let i = 0
  while (frames.length < 9 && i < rolls.length) {
    const [a, b] = rolls.slice(i, i + 2)
    if (a === 10) frames.push(['', 'X'])
    else frames.push(b === undefined ? [count(a)] : [count(a), a + b === 10 ? '/' : count(b)])
    i += a === 10 ? 1 : 2
  }
  if (i >= rolls.length) return frames

  /** Pins that the balls before have left; a cleared deck gets a full rack. */
  let left = 10
  let full = true
  const tenth = rolls.slice(i).map(n => {
    const mark = n < left ? count(n) : full ? 'X' : '/'
    full = n === left
    left = full ? 10 : left - n
    return mark
  })
  return [...frames, tenth]
}

const count = (n: number) => (n ? String(n) : '-')
