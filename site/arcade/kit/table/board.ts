/**
 * The frame of the board games with a toolbar: settings, statistics, undo, the computer's turns and the end of the game.
 * A game describes itself in a `BoardGame`, calls `newGame` once everything is in place, tells the frame of its moves
 * (`remember` before one, then `next` or `finish`) and gives back `{ ...table.instance, draw }`.
 */
import type { Env, GameInstance, KeyInfo, PointerInfo, SoundName } from '../../contract'
import { boxPath } from '../basics/draw'
import type { Rect } from '../basics/geometry'
import { loadSettings, type Offered } from './cfg'
import { GOLD } from './colors'
import { makeEnding, VERDICTS } from './ending'
import type { Opponent, Ui } from './panel'
import { makeStats } from './stats'

/** `first` 1: the computer opens. It changes after every game against the computer; without the field nobody alternates. */
export type BoardCfg = Opponent & { first?: number }

/** For whoever sits at the device: "side" is one of two players' win. */
export type Outcome = 'win' | 'loss' | 'draw' | 'side'

export type Words = {
  /** The second line of the banner, and the text the round ends with. */
  sub: string
  text?: string
  title?: string
  col?: string
  /** The status line, where it says more than the title. */
  status?: string
  /** Paid at the round's end, and only against the computer. */
  points?: number
  sound?: SoundName | null
}

export type BoardGame<Side, Position, Cfg extends BoardCfg> = {
  /** The default settings, and the values that fields of the game's own may have. */
  cfg: Cfg
  offered?: Offered<Cfg>
  /** The first side opens between two players and is the human's against the computer. */
  sides: readonly [Side, Side]
  names: readonly [string, string]
  colors: readonly [string, string]
  /** The first side always opens: whoever opens gets it. */
  openerIsFirst?: true
  /** `first` changes after a game between two players, too. */
  alwaysAlternates?: true
  /** Seconds: the computer's pause before it opens, from the last move to the round's end and to the banner. */
  opening: number
  endT: number
  bannerT: number
  /** Where the points of a win rise. */
  plusY: number
  shake?: readonly [amount: number, seconds: number]
  flash?: number
  undoSound?: SoundName
  /** What the statistics keep apart besides opponent and difficulty. */
  setupKey?(match: Readonly<Cfg>): string

  /** Sets up a fresh board and drops selections and moves in the air. */
  reset(match: Readonly<Cfg>): void
  /** All that a move changes, apart from whose turn it is. */
  snapshot(): Position
  restore(position: Position): void
  /**
   * Says that it's a human's turn. Mere words are for the one who plays against the computer; two players read "Red to
   * move". `alert` stands before it and before the computer's ("Check! ").
   */
  turnText: string | (() => string)
  alert?(): string
  /** The computer, whose turn it is, makes its move. */
  think(): void
  /** Moves what is in motion; while it gives true, the computer and the end of the game wait. */
  step?(dt: number): boolean
  /** Is this refused for the moment, because something is in motion? */
  blocks?(what: 'move' | 'undo' | 'new'): boolean
  /** Every pointer position, and every press beside the toolbar. */
  hover?(x: number, y: number): void
  tap(x: number, y: number, e: PointerInfo): void
  /** Presses that the frame has no use for, without repeats. */
  key?(code: string, e: KeyInfo): void
}

/** "thinking" and one to three dots, one more every third of a second. */
export const thinking = (clock: number) => `thinking${'.'.repeat(1 + (Math.floor(3 * clock) % 3))}`

/** Write the type at the variable: the game's functions speak of the table before it is there. */
export type BoardTable<Side, Position, Cfg extends BoardCfg = Required<BoardCfg>> = ReturnType<
  typeof makeBoard<Side, Position, Cfg>
>

export function makeBoard<Side, Position, Cfg extends BoardCfg>(
  env: Env,
  ui: Ui,
  game: BoardGame<Side, Position, Cfg>,
) {
  const { sides } = game
  const bit = [0, 1]
  const offered = { mode: bit, diff: [0, 1, 2], ...('first' in game.cfg && { first: bit }), ...game.offered }
  const cfg = loadSettings(env, game.cfg, offered as Offered<Cfg>)
  const stats = makeStats(env)
  const ending = makeEnding(env, ui)

  /** The settings that the running game started with: what is picked later counts from the next game on. */
  let match: Readonly<Cfg> = { ...cfg }
  let turn = sides[0]
  /** The computer's side; none between two players. */
  let cpu: Side | undefined
  let history: { turn: Side; position: Position }[] = []
  let clock = 0
  /** Seconds until the computer moves. */
  let aiT = 0

  const setupKey = () => (match.mode === 1 ? '2p' : `d${match.diff}`) + (game.setupKey?.(match) ?? '')

  /** Who plays this side: "You" and "CPU", or the sides' own names between two players. */
  function nameOf(side: Side): string {
    if (cpu === undefined) return game.names[side === sides[0] ? 0 : 1]
    return side === cpu ? 'CPU' : 'You'
  }

  function status() {
    if (ending.decided) return
    const { turnText } = game
    const yours = typeof turnText === 'function' ? turnText() : cpu === undefined ? `${nameOf(turn)} to move` : turnText
    env.setStatus((game.alert?.() ?? '') + (turn === cpu ? 'CPU is thinking…' : yours))
  }

  function newGame() {
    match = { ...cfg }
    const cpuOpens = match.mode === 0 && match.first === 1
    cpu = match.mode === 1 ? undefined : cpuOpens && game.openerIsFirst ? sides[0] : sides[1]
    history = []
    ending.clear()
    game.reset(match)
    next(cpuOpens ? cpu! : sides[0], game.opening)
  }

  /** Starts over with these settings, unless that brings a result or something in motion forbids it. */
  function restart(change: Partial<Cfg> = {}): boolean {
    if (env.finish?.()) return false
    if (ending.decided || game.blocks?.('new')) return false
    Object.assign(cfg, change)
    env.save('cfg', cfg)
    env.fx.clear()
    newGame()
    return true
  }

  /** May whoever sits at the device move now? */
  const humanTurn = () => !ending.decided && turn !== cpu && !game.blocks?.('move')

  /** It's now this side's turn; the computer moves after `pause` seconds. */
  function next(side: Side, pause: number) {
    turn = side
    aiT = pause
    status()
  }

  /** Where in the history a human was last to move; −1 when never. */
  function lastHuman(): number {
    let i = history.length - 1
    while (i >= 0 && history[i].turn === cpu) i--
    return i
  }
  const canUndo = () => !ending.decided && !game.blocks?.('undo') && lastHuman() >= 0

  /** Back to the last position with a human to move; with none, nothing changes. */
  function undo() {
    if (!canUndo()) return
    const [back] = history.splice(lastHuman())
    game.restore(back.position)
    next(back.turn, 0)
    env.sfx(game.undoSound ?? 'blip')
  }

  /** The game is decided; no winner means a draw. Gives back what that is to the player. */
  function finish(winner: Side | undefined, words: Record<Outcome, Words>): Outcome {
    const outcome = winner === undefined ? 'draw' : cpu === undefined ? 'side' : winner === cpu ? 'loss' : 'win'
    const seat = winner === sides[0] ? 0 : 1
    const usual = {
      win: { ...VERDICTS.win, sound: 'win' },
      loss: { ...VERDICTS.loss, sound: 'die' },
      draw: { ...VERDICTS.draw, sound: null },
      side: { won: true, title: `${game.names[seat]} wins!`, col: game.colors[seat], sound: 'win' },
    } as const
    const { sound, status: line, points = 0, ...result } = { ...usual[outcome], ...words[outcome] }
    const paid = cpu === undefined ? 0 : points

    stats.add(
      setupKey(),
      outcome === 'draw' ? 'd' : outcome === 'win' || (outcome === 'side' && seat === 0) ? 'w' : 'l',
    )
    ending.decide({ ...result, points: paid }, game.endT, game.bannerT)
    if (line) env.setStatus(line)
    if ((cpu !== undefined || game.alwaysAlternates) && cfg.first !== undefined) {
      cfg.first = 1 - cfg.first
      env.save('cfg', cfg)
    }

    if (sound) env.sfx(sound)
    if (outcome === 'loss') env.fx.shake(...(game.shake ?? [6, 0.3]))
    if (outcome === 'win') {
      env.fx.flash('#fff', game.flash ?? 0.15)
      env.fx.text(env.W / 2, game.plusY, `+${paid}`, GOLD, 30)
    }
    return outcome
  }

  function update(dt: number) {
    clock += dt
    const held = game.step?.(dt) ?? false
    if (ending.step(dt, held) || held || turn !== cpu) return
    aiT -= dt
    if (aiT > 0) return
    aiT = Infinity
    game.think()
  }

  const pointer: GameInstance['pointer'] = (type, x, y, e) => {
    ui.follow(type, x, y, e)
    game.hover?.(ui.pointerX, ui.pointerY)
    if (type !== 'down') return
    const press = ui.toolbarHit(cfg, x, y)
    if (press === 'undo') undo()
    else if (press === null) game.tap(x, y, e)
    else if (press !== 'none') {
      const change = press === 'new' ? {} : { ...press, ...('first' in cfg && { first: 0 }) }
      if (restart(change as Partial<Cfg>)) env.sfx('blip')
    }
  }

  function key(code: string, down: boolean, e: KeyInfo) {
    if (!down) return
    if (code === 'KeyU' || code === 'Backspace') undo()
    else if (e.repeat) return
    else if (code === 'KeyN') restart()
    else game.key?.(code, e)
  }

  return {
    /** What is picked on the toolbar; the running game goes by `match`. */
    cfg,
    get match() {
      return match
    },
    get turn() {
      return turn
    },
    get cpu() {
      return cpu
    },
    get clock() {
      return clock
    },
    get decided() {
      return ending.decided
    },
    /** The tally of the running game's setup. */
    get record() {
      return stats.get(setupKey())
    },
    /** The same in few words, without the draws between two players. */
    get recordText() {
      const { w, l, d } = stats.get(setupKey())
      return cpu === undefined ? `${game.names[0]} ${w} · ${game.names[1]} ${l}` : `${w}W ${l}L ${d}D`
    },
    nameOf,
    humanTurn,
    newGame,
    restart,
    next,
    finish,
    /** Before every move: makes it possible to take the move back. */
    remember() {
      history.push({ turn, position: game.snapshot() })
    },

    drawToolbar: () => ui.toolbar(cfg, canUndo()),
    drawBanner: ending.draw,
    /** The box of one side beside the board, bright and outlined while it is to move. */
    drawSeat({ x, y, w, h }: Rect, side: Side, col = game.colors[side === sides[0] ? 0 : 1]) {
      const active = !ending.decided && turn === side
      ui.panel(x, y, w, h, active ? 0.75 : 0.4)
      if (!active) return
      env.ctx.strokeStyle = col
      env.ctx.lineWidth = 2.5
      boxPath(env.ctx, x, y, w, h, 12)
      env.ctx.stroke()
    },

    // The move under way may be the last one, and so may the computer's answer: nobody is asked before it.
    instance: { update, pointer, key, decided: () => !humanTurn() } satisfies GameInstance,
  }
}
