/**
 * `speed`: factor on the player's; `err`: how far off a rally's landing points are read, in pixels; `react`: seconds
 * between two looks at the ball; `jump` and `spike`: how eager it is to jump at the ball, and to smash at the net.
 */
export type Rival = {
  name: string
  color: string
  speed: number
  err: number
  react: number
  jump: number
  spike: number
}

export const LEVELS: readonly Rival[] = [
  { name: 'Beach Bum', color: '#e67e22', speed: 0.64, err: 95, react: 0.45, jump: 0.35, spike: 0 },
  { name: 'Club Player', color: '#9b59b6', speed: 0.86, err: 40, react: 0.24, jump: 0.7, spike: 0.2 },
  { name: 'Pro Tour', color: '#e74c3c', speed: 1, err: 18, react: 0.14, jump: 0.9, spike: 0.5 },
  { name: 'Sand King', color: '#2c3e50', speed: 1.12, err: 6, react: 0.07, jump: 1, spike: 0.85 },
]
