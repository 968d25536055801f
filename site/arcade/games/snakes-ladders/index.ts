/*
 * Runs the race in time: it turns rolls into moves, moves into motion, and hands the die on.
 * `update` drives a cycle in which `roll` starts the tumbling, `dieStops` fills the queue,
 * `advance` plays one move after another, and `endRoll` begins the next turn or ends the race. The
 * phase isn't stored by name but follows from `tumble`, `queue`, `current` and `think`. The rules
 * keep the true positions, while `tokens` holds where the pawns are shown and catches up with
 * them.
 */
import type { Env, GameInstance } from '../../contract'
import { ease, lerp } from '../../kit/basics/ease'
import { inside, type Point } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { closing } from '../../kit/play/pace'
import { GOLD, GREEN, RED } from '../../kit/table/colors'
import { makeSetupGame, type SetupTable } from '../../kit/table/setup-game'
import {
  COLORS,
  drawBoard,
  drawRace,
  drawSetup,
  drawSide,
  NAMES,
  NEW,
  PANEL_X,
  ROLL,
  type Token,
  TRAY,
  type View,
} from './draw'
import { cellXY, posXY, SEGMENTS, SNAKES } from './places'
import {
  apply,
  BOARDS,
  FINISH,
  GOAL,
  type Move,
  newRace,
  passDie,
  type Race,
  rolled,
  type Settings,
  winPoints,
} from './rules'

/** Seconds that a rival thinks, that the die tumbles, and from the last move to the end of the round. */
const THINK = 0.7
const TUMBLE = 0.6
const END = 2.2
const FLASH_TIME = 0.5
/**
 * Seconds for one move of each kind, whatever its distance.
 */
const MOVE_TIME = { hop: 0.17, climb: 0.85, slide: 1.1 }

const GREETING = 'Choose players and a board, then Start'

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  // Callbacks such as `playing` and `begin` use variables declared further down, so they must not
  // be called until `create` has passed those declarations.
  const table: SetupTable<Settings> = makeSetupGame<Settings>(env, {
    defaults: { players: 2, board: 1, finish: 0 },
    choices: [
      { key: 'players', at: { x: 330, y: 186, w: 270, h: 40 }, names: ['2', '3', '4'], values: [2, 3, 4] },
      { key: 'board', at: { x: 330, y: 240, w: 270, h: 40 }, names: BOARDS.map(({ name }) => name) },
      { key: 'finish', at: { x: 330, y: 294, w: 270, h: 40 }, names: FINISH },
    ],
    start: { x: 310, y: 420, w: 180, h: 54 },
    startLabel: () => '▶ Start',
    startSize: 22,
    startCol: GREEN,
    // The finish rule is left out: two players on board 1 give `p2b1` under all three rules.
    setupKey: ({ players, board }) => `p${players}b${board}`,
    record: (_, { w, l }) => `Record on this setup: ${plural(w, 'win')} · ${plural(l, 'loss', 'losses')}`,
    recordAt: { x: 400, y: 380, col: '#ffe9b0' },

    playing: () => !!race,
    begin() {
      race = newRace(cfg.players)
      tokens = race.players.map((_, seat) => ({ ...posXY(0, seat), lift: 0 }))
      flash = { square: 0, t: 0 }
      beginTurn(race)
    },
    newAt: NEW,
    leave,
    tap(x, y) {
      // Only whose turn it is gets checked here; `roll` itself ignores a tap while the die or a
      // token is moving.
      if (race?.turn === 0 && (inside(ROLL, x, y) || inside(TRAY, x, y))) roll(race)
    },
    key(code, { repeat }) {
      // Key repeats are dropped, so holding the key down doesn't roll again and again.
      if (!repeat && race?.turn === 0 && (code === 'Space' || code === 'Enter')) roll(race)
    },
  })
  const { ui, cfg, ending } = table

  /** None while the setup screen is up. */
  let race: Race | undefined
  // Indexed by seat; the objects are changed in place as the pawns move.
  let tokens: Token[] = []
  /** Seconds until the die lies still; 0 when it does. */
  let tumble = 0
  /** Seconds until a rival rolls. */
  let think = 0
  /** The moves of the roll still to play, and the one under way. */
  let queue: Move[] = []
  // `from` is the spot where the pawn was shown at the start, which is off the square's middle if
  // it shared that square.
  let current: { move: Move; t: number; from: Point } | undefined
  let flash: View['flash'] = { square: 0, t: 0 }
  let clock = 0

  const moving = () => !!current || queue.length > 0
  // Guards rolls of the human and the rivals alike, and tells the drawing code when the button is
  // live.
  const canRoll = () => !!race && !tumble && !moving() && !ending.decided

  function status({ turn, sixes }: Race) {
    const name = NAMES[turn]
    // The order counts: tumbling and moving come first, because whose turn it is says nothing
    // about the phase.
    if (tumble) env.setStatus(turn ? `${name} is rolling…` : 'Rolling…')
    else if (moving()) env.setStatus(turn ? `${name} is moving` : 'Moving…')
    else if (turn) env.setStatus(`${name} is thinking…`)
    else env.setStatus(sixes ? 'Rolled a 6 — roll again!' : 'Your turn — tap Roll')
  }

  function leave() {
    race = current = undefined
    // A leftover move would make `moving` true and block the first roll of the next race.
    // `tokens`, `flash` and `think` can stay, since a new race sets them.
    queue = []
    tumble = 0
    env.setStatus(GREETING)
  }

  // A turn: roll, then move by move

  function beginTurn(race: Race) {
    // Set for the human too, but `update` counts it down only for rivals.
    think = THINK
    status(race)
  }

  function roll(race: Race) {
    if (!canRoll()) return
    // Starts the tumbling only; the number is drawn when the die stops.
    tumble = TUMBLE
    sfx('blip')
    status(race)
  }

  function dieStops(race: Race) {
    sfx('hit')
    // An empty queue means that the roll can't be used. The player then sees the distance to the
    // goal, 3 from square 97, and the turn ends without a move.
    queue = rolled(race, env.randInt(1, 6), cfg)
    if (queue.length) return status(race)
    fx.text(PANEL_X, 300, `Need exactly ${GOAL - race.players[race.turn].pos}`, GOLD, 18)
    endRoll(race)
  }

  function endRoll(race: Race) {
    const next = passDie(race)
    // A won race must return here, or `beginTurn` would overwrite its status and start another
    // turn.
    if (next === 'won') return finish(race)
    if (next === 'again') sfx('score')
    beginTurn(race)
  }

  function begin(move: Move, { x, y }: Token) {
    if (move.kind === 'climb') sfx('jump')
    if (move.kind === 'slide') {
      sfx('die')
      fx.shake(5, 0.3)
    }
    // Copies the coordinates: the token itself changes during the move, and a shared object would
    // shift the starting point along with it.
    return { move, t: 0, from: { x, y } }
  }

  function advance(race: Race, dt: number) {
    const token = tokens[race.turn]
    // Takes the next move only if none is under way. The caller has checked `moving`, so the queue
    // can't be empty here.
    current ??= begin(queue.shift()!, token)
    current.t += dt
    const { move, t, from } = current
    // Capped at 1, so that a long frame still lands the token exactly on its end point.
    const k = Math.min(1, t / MOVE_TIME[move.kind])
    Object.assign(token, placeOn(move, from, k))
    if (k < 1) return
    // Cleared before `endRoll`, whose status text and roll check both depend on `moving`.
    current = undefined
    token.lift = 0
    flash = { square: move.to, t: FLASH_TIME }
    // The rules learn of the move only on landing. `tell` must follow before `endRoll`, while
    // `race.turn` still names the player who moved.
    apply(race, move)
    tell(race.turn, move, token)
    if (!queue.length) endRoll(race)
  }

  /** Where a token is after the part k of a move. */
  function placeOn({ kind, from, to }: Move, start: Point, k: number): Token {
    if (kind === 'slide') {
      const body = SNAKES[cfg.board].get(from)!
      // Fast at first, then slowing: halfway through the time, three quarters of the body are
      // behind the token.
      const along = (1 - (1 - k) ** 2) * SEGMENTS
      // At the very end `along` equals `SEGMENTS`; the cap keeps `i + 1` within the body, and the
      // remainder of 1 then gives the last point.
      const i = Math.min(SEGMENTS - 1, Math.floor(along))
      const [a, b] = [body[i], body[i + 1]]
      return { x: lerp(a.x, b.x, along - i), y: lerp(a.y, b.y, along - i), lift: 0 }
    }
    const end = cellXY(to)
    const part = kind === 'climb' ? ease(k) : k
    // A climb makes six small bounces of 5 units, a hop a single arc that peaks at 16 halfway.
    const lift = kind === 'climb' ? 5 * Math.abs(Math.sin(6 * Math.PI * k)) : 16 * Math.sin(Math.PI * k)
    return { x: lerp(start.x, end.x, part), y: lerp(start.y, end.y, part), lift }
  }

  function tell(seat: number, { kind }: Move, { x, y }: Point) {
    if (kind === 'hop') sfx('blip')
    else if (kind === 'slide') {
      fx.burst(x, y, [RED, '#8d6e63'], 16, 160)
      fx.text(x, y - 26, 'Sss…', RED, 20)
    } else {
      fx.burst(x, y, ['#a5d6a7', GOLD, '#fff'], 22, 200)
      fx.text(x, y - 26, seat ? 'Ladder!' : '+10 Ladder!', '#b9f6ca', 20)
      // Only the human collects points for ladders.
      if (seat === 0) env.addScore(10)
    }
  }

  /** Tokens that share a square make room for each other. */
  function settle({ players, turn }: Race, dt: number) {
    const way = closing(18, dt)
    for (const [seat, token] of tokens.entries()) {
      // `advance` places the moving token. Pulling it here as well would drag it back towards the
      // square it is leaving.
      if (seat === turn && moving()) continue
      const { pos } = players[seat]
      const target = posXY(pos, seat)
      const group = [...players.keys()].filter(other => players[other].pos === pos)
      // Position 0 is skipped, as tokens at the start get their places by seat alone.
      if (pos > 0 && group.length > 1) {
        const k = group.indexOf(seat)
        // Spreads the group evenly around the middle: two tokens go to -6 and +6, three to -12, 0
        // and +12. The alternating height below keeps them from forming a flat row.
        target.x += 12 * (k - (group.length - 1) / 2)
        target.y += k % 2 ? 6 : -4
      }
      token.x = lerp(token.x, target.x, way)
      token.y = lerp(token.y, target.y, way)
    }
  }

  function finish({ turn, turns, players }: Race) {
    const { x, y } = cellXY(GOAL)
    const [main, light] = COLORS[turn]
    const name = NAMES[turn]
    fx.burst(x, y, [main, light, '#fff', GOLD], 40, 300)
    if (turn === 0) {
      // `turn` still names the winner here, and points are worked out only when that is the human.
      const points = winPoints(turns, cfg)
      fx.text(x, y + 30, `+${points}`, GOLD, 30)
      table.finish('win', { sub: `Reached 100 in ${turns} turns`, text: 'You reached 100 first!', points }, END)
    } else {
      const words = { title: `${name} wins`, sub: `You were on square ${players[0].pos}`, col: light }
      fx.shake(6, 0.3)
      table.finish('loss', { ...words, text: `${name} reached 100 first` }, END)
    }
  }

  function update(dt: number) {
    clock += dt
    flash.t -= dt
    // The ending is stepped first and, once it takes over, holds back the die, the rivals and the
    // tokens.
    if (ending.step(dt) || !race) return
    if (tumble) {
      // Clamped to exactly 0, because the rest of the code reads any other value as still
      // tumbling.
      tumble = Math.max(0, tumble - dt)
      if (!tumble) dieStops(race)
      return
    }
    if (moving()) advance(race, dt)
    else if (race.turn && (think -= dt) <= 0) roll(race)
    // Runs while a token moves too, so that the others close up when one leaves their square.
    settle(race, dt)
  }

  // Shows the greeting at the outset. It has to come after the declarations above, since it
  // assigns to them.
  leave()
  return {
    ...table.instance,
    update,
    // Whatever is thrown before the human is asked may end the race.
    decided: () => !!race && !(race.turn === 0 && canRoll()),

    draw() {
      drawBoard(env, ui, cfg.board)
      if (race) {
        // Built anew for each frame, so the drawing code gets the current phase and not a stored
        // copy.
        const view = { race, tokens, ready: canRoll(), moving: moving(), tumble, over: ending.decided, flash, clock }
        drawRace(env, view)
        drawSide(env, ui, view, cfg)
        ending.draw()
      } else {
        // Lays down the panel first; the choices are then drawn on top of it.
        drawSetup(env, ui, cfg)
        table.drawSetup()
      }
    },
  }
}

// Registers the game as soon as the module loads; `create` runs only when the arcade calls it.
Arcade.register({
  id: 'snakes-ladders',
  title: 'Snakes & Ladders',
  category: 'Board & Card',
  icon: '🪜',
  color: '#27ae60',
  description:
    'Race to square 100: climb the ladders and dodge the snakes. 2–4 players with computer opponents, three boards and three finish rules.',
  controls: 'Tap Roll (or press Space / Enter) to roll. Choose players, board and finish rule on the setup screen.',
  startScreen: false,
  create,
})
