export type Rival = {
  name: string
  /** Tells the rival apart where there is no room for the name. */
  short: string
  /** The line on the rival's card. */
  line: string
  col: string
  /** The paddle's top speed without heat, and what full heat adds, in pixels a second. */
  base: number
  gain: number
  /** How far off the rival aims without heat, in pixels. */
  err: number
  /** From 0 to 1: how far from the paddle's middle the ball is met, and how much it is made to curve. */
  aim: number
  spin: number
  /** Speed of the serve, in pixels a second. */
  serve: number
}

/** The ladder, from the first rival to the last. */
export const RIVALS: Rival[] = [
  {
    name: 'Rookie Ray',
    short: 'Rookie',
    line: 'Easy',
    col: '#7dff8a',
    base: 240,
    gain: 230,
    err: 110,
    aim: 0.3,
    spin: 0,
    serve: 340,
  },
  {
    name: 'Twister',
    short: 'Twister',
    line: 'Curveballs',
    col: '#ffb347',
    base: 330,
    gain: 320,
    err: 70,
    aim: 0.6,
    spin: 0.9,
    serve: 380,
  },
  {
    name: 'The Wall',
    short: 'Wall',
    line: 'Never gives up',
    col: '#b48bff',
    base: 400,
    gain: 260,
    err: 62,
    aim: 0.25,
    spin: 0.2,
    serve: 380,
  },
  {
    name: 'Champion Nova',
    short: 'Champion',
    line: 'Final boss',
    col: '#ff5bd1',
    base: 430,
    gain: 470,
    err: 40,
    aim: 0.9,
    spin: 0.6,
    serve: 420,
  },
]
