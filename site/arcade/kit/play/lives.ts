/** Another life for every `step` points. Ask with the new score after the points that count; gives the lives earned. */
export function makeLifeMark(step: number) {
  let next = step
  return (score: number): number => {
    const earned = score < next ? 0 : 1 + Math.floor((score - next) / step)
    next += earned * step
    return earned
  }
}
