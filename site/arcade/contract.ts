/**
 * What a game and the arcade know of each other. A game's script calls `Arcade.register` with its definition as its
 * last act; the runtime calls `create` for every round and drives the instance that comes back.
 */

export type Category = 'Arcade' | 'Puzzle' | 'Board & Card' | 'Skill' | 'Sports'

type Card = {
  /** Kebab-case; equal to the folder's name and to the entry in the manifest. */
  id: string
  title: string
  category: Category
  /** One emoji. */
  icon: string
  /** The card's background, six hex digits. */
  color: string
  description: string
  controls: string
}

/** A game that the arcade runs. */
export type GameDefinition = Card & {
  /** Logical canvas size in pixels; 800 by 600 when left out. */
  width?: number
  height?: number
  /** Offer four arrows and an action button (Space) on touch devices. */
  touchPad?: true
  /** false: the round runs at once, without the title card. */
  startScreen?: false
  /** The player types letters: P reaches the game instead of pausing it. */
  typing?: true
  create(env: Env): GameInstance
}

/** A card that leads to another page of the site. */
export type LinkCard = Card & { url: string; newTab?: true }

export type Definition = GameDefinition | LinkCard

/**
 * One round. After `destroy` it makes no further call into `env`.
 */
export type GameInstance = {
  /**
   * Moves everything by `dt` seconds: 0 on the first frame, never above 0.05. Not called on the title card, while
   * paused or after the end.
   */
  update?(dt: number): void
  /** Paints the whole frame: the canvas is not cleared for it. Called on every frame, whatever the state. */
  draw?(ctx: CanvasRenderingContext2D): void
  /** A press (with repeats while the key is held) or a release. */
  key?(code: string, down: boolean, e: KeyInfo): void
  /** In logical coordinates; "move" comes also while nothing is pressed. */
  pointer?(type: PointerKind, x: number, y: number, e: PointerInfo): void
  /**
   * Is the round won or lost, and only its last pictures are still to come? Whoever leaves then has finished it: the
   * runtime lets `update` run on while this holds, for up to a minute of play. It may also hold while the move that is
   * under way could turn out to be the last one.
   */
  decided?(): boolean
  destroy?(): void
}

export type PointerKind = 'down' | 'move' | 'up'

export type KeyInfo = {
  code: string
  repeat: boolean
  /** The typed text; missing when the press comes from the touch pad. */
  key?: string
  /** A release that the player didn't make: the game was paused or the window lost the focus. Drop what was charged. */
  lost?: true
  /** A game that uses Escape itself calls this, or the page would leave the game. A press that nobody typed has none. */
  preventDefault?(): void
}

/** The browser's event with two notes of the arcade. */
export type PointerInfo = {
  button: number
  /** The finger, where there are several; every press ends with an "up" of the same one. */
  pointerId?: number
  pointerType: string
  /**
   * An "up" that the player didn't make: the game was paused, the window lost the focus or the system took the finger
   * away. Drop what was charged.
   */
  lost?: true
  /** Not the finger that `env.pointer` follows: it came down while that one lay on the canvas. */
  second?: true
  preventDefault?(): void
}

export type SoundName = 'blip' | 'hit' | 'score' | 'die' | 'jump' | 'win' | 'shoot' | 'boom'

export type Helpers = {
  /** A real number from a up to, not including, b. */
  rand(a: number, b: number): number
  /** A whole number from a to b, both included. */
  randInt(a: number, b: number): number
  clamp(v: number, a: number, b: number): number
  dist(x1: number, y1: number, x2: number, y2: number): number
  /** Shuffles in place and gives the same list back. */
  shuffle<T>(list: T[]): T[]
}

/** What the arcade offers to a game; one record for all rounds of a run. */
export type Env = Helpers & {
  W: number
  H: number
  ctx: CanvasRenderingContext2D
  canvas: HTMLCanvasElement
  /** Key code to true while held. */
  keys: Record<string, boolean>
  /**
   * Follows the mouse, or the finger that came down first, until that one lifts. `fingers` tells how many lie on the
   * canvas. A game that opens another screen at a press sets `down` to false, as kit/menu/screens does: the press ends
   * there, and the second half of a double tap does nothing on the new screen.
   */
  pointer: { x: number; y: number; down: boolean; fingers: number }
  /** Scores are kept rounded. */
  setScore(n: number): void
  addScore(n: number): void
  getScore(): number
  /** The stored best; the running round is not in it. */
  best(): number
  /**
   * For every press that begins something else, such as "New game": `if (env.finish?.()) return`. A decided round ends
   * at once with its result, and that is all the press does.
   */
  finish?(): boolean
  /** End the round; only the first end counts. */
  gameOver(text?: string): void
  win(text?: string): void
  /** The line under the canvas; it may be told in every frame. */
  setStatus(text: string): void
  sfx(name: SoundName): void
  /** One line of bold text, centred on the point unless aligned otherwise. */
  text(
    str: string | number,
    x: number,
    y: number,
    size?: number,
    color?: string,
    align?: CanvasTextAlign,
    font?: string,
  ): void
  /** Begins a path that holds one rounded rectangle. */
  roundRect(x: number, y: number, w: number, h: number, r: number): void
  perks: Readonly<Perks>
  /** This game's own saved data. What comes back may be of any kind: read it through kit/basics/saved. */
  save(key: string, value: unknown): void
  load(key: string, fallback?: unknown): unknown
  /** `read` is called when another device or tab has changed what is saved; kit/levels/records does the rest. */
  onArrival?(read: () => void): void
  fx: Effects
}

export type Perks = {
  /** The owner is signed in with the owner's rights. */
  tesmar: boolean
  /** Treat every level as unlocked. */
  unlockAll: boolean
  /** Game speed; the runtime has already applied it to `dt`. */
  speed: number
}

/** Drawn over the game's frame, in canvas coordinates. */
export type Effects = {
  /** Particles in all directions: 14 of them at 220 pixels a second unless told otherwise. */
  burst(
    x: number,
    y: number,
    color?: string | readonly string[],
    count?: number,
    speed?: number,
    options?: BurstOptions,
  ): void
  /** A text that rises and fades within 0.9 seconds. It keeps within the canvas, and older ones make way for it. */
  text(x: number, y: number, str: string | number, color?: string, size?: number): void
  shake(amount?: number, seconds?: number): void
  flash(color?: string, seconds?: number): void
  clear(): void
}

export type BurstOptions = {
  /** Pixels a second, squared; 400. */
  gravity?: number
  size?: number
  /** Seconds; 0.7. */
  life?: number
  shape?: 'circle' | 'square' | 'spark'
  /** Extra speed upwards. */
  up?: number
}

export type Store = {
  get(key: string, fallback?: unknown): unknown
  set(key: string, value: unknown): void
}

/** What the player page hears of a run. */
export type PageCallbacks = {
  onScore?(score: number, best: number): void
  onStatus?(text: string): void
  onWaiting?(def: GameDefinition): void
  onBegin?(): void
  onPause?(paused: boolean): void
  /** With a result when a round ends, without one when the next begins. */
  onOver?(result?: RoundResult): void
}

export type RoundResult = { won: boolean; text: string; score: number; best: number; isBest?: boolean }

export type Runner = {
  /** A decided round shows its result first: then the next press restarts. */
  restart(): void
  /** The game's saved data has been changed from elsewhere, or is another player's by now. */
  arrive?(isOthers?: boolean): void
  /** Ends a round that is decided and still shows its last pictures; true when there was one. */
  finish?(): boolean
  togglePause(): void
  isPaused(): boolean
  /** Clears the title card. */
  begin(): void
  /** A key of the touch pad. */
  press(code: string, down: boolean): void
  stop(): void
}

/** A canvas with more pixels than it is drawn in: `density` of them to each logical one, both ways. */
export type DenseCanvas = HTMLCanvasElement & { density?: number }

/** The page-wide object `Arcade`. A browser may hold an older one, without what is optional here. */
export type ArcadeApi = {
  /** In the order of the manifest. */
  games: Definition[]
  /** Has no prototype: only registered ids are found. */
  byId: Record<string, Definition | undefined>
  register(def: Definition): void
  store: Store
  perks: Perks
  /** Is the item in the player's list of shop items? */
  owns(key: string): boolean
  muted: boolean
  /** Of what is painted now for this screen: 1 on an ordinary one, or 2. */
  readonly density?: number
  /** The canvases that the last games have painted: kit/basics/draw keeps them here. */
  paintings?: {
    /** Gives what is kept under that name; at first `paint` makes it. */
    keep<T>(name: unknown, paint: () => T): T
    /** A new canvas: unless it is kept, its pixels go with the round. */
    note(canvas: HTMLCanvasElement): void
  }
  sfx(name: SoundName): void
  helpers: Helpers
  run(def: GameDefinition, canvas: HTMLCanvasElement, page?: PageCallbacks): Runner
  version: string
  /** The running game, while the player page shows one. */
  _runner?: Runner | null
}
