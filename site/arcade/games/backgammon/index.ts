import type { Env, GameInstance, PointerInfo } from '../../contract'
import { inside, type Point } from '../../kit/basics/geometry'
import { strays } from '../../kit/play/drag'
import { FINGERTIP } from '../../kit/play/touches'
import { GOLD, GREEN } from '../../kit/table/colors'
import { makeSetupGame, type SetupTable } from '../../kit/table/setup-game'
import { NORMAL_NAMES } from '../../kit/table/strengths'
import {
  B_ACC,
  B_DBL,
  B_DEC,
  B_DONE,
  B_ROLL,
  drawMatch,
  drawResult,
  drawSetup,
  drawStart,
  type Selection,
  TB_NEW,
  TB_UNDO,
} from './draw'
import {
  advance,
  answerOffer,
  canDouble,
  done,
  type Event,
  humanDoubles,
  isDecided,
  isRunning,
  type Match,
  type Move,
  mayFinish,
  mayMove,
  mayRoll,
  movePath,
  newMatch,
  nextGame,
  type Result,
  roll,
  type Settings,
  targetsFrom,
  undo,
  usesCube,
} from './match'
import { BARW, BARX, hitLoc, MID, offXY, PW, pointXY, R0 } from './places'
import { BAR, OFF } from './rules'

const LENS = [1, 3, 5]
/** How far beside a point's column a finger may still mean it. */
const SLIP = FINGERTIP - PW / 2
/** Seconds from the last move to the end of the round. */
const END = 2.6
const SPARKS = [
  ['#ff6b4a', GOLD, '#fff'],
  ['#ffffff', GOLD, '#ff8a65'],
]
const SOUNDS = {
  tumble: 'jump',
  dice: 'hit',
  lift: 'blip',
  cube: 'blip',
  undone: 'blip',
  offer: 'score',
} as const

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const table: SetupTable<Settings> = makeSetupGame<Settings>(env, {
    defaults: { diff: 1, len: 3, cube: 1 },
    choices: [
      { key: 'diff', label: 'Difficulty', at: { x: 235, y: 210, w: 330, h: 42 }, names: NORMAL_NAMES },
      {
        key: 'len',
        label: 'Match length',
        at: { x: 235, y: 286, w: 330, h: 42 },
        names: ['1 point', '3 points', '5 points'],
        values: LENS,
      },
      {
        key: 'cube',
        label: 'Doubling cube',
        at: { x: 235, y: 362, w: 330, h: 42 },
        names: ['Off', 'On'],
        off: ({ len }) => len === 1,
      },
    ],
    start: { x: 310, y: 448, w: 180, h: 52 },
    startLabel: () => '▶  Play',
    setupKey: ({ len, diff }) => `m${len}d${diff}`,
    record: ({ len, diff }, { w, l }) => `Matches to ${len} vs ${NORMAL_NAMES[diff]}:  ${w} W · ${l} L`,
    recordAt: { x: 400, y: 422 },

    playing: () => !!match,
    begin() {
      match = newMatch(table.cfg)
      before = env.getScore()
    },
    newAt: TB_NEW,
    leave,
    tap(x, y, e) {
      if (match) tap(match, x, y, e)
    },
    key(code, { repeat }) {
      if (!match) return
      if (code === 'KeyU' || code === 'Backspace') takeBack(match)
      else if (repeat || (code !== 'Space' && code !== 'Enter')) return
      else if (match.result) nextGame(match)
      else if (mayRoll(match)) roll(match, env)
      else done(match)
    },
  })
  const { ui, ending } = table

  /** None while the setup screen is up. */
  let match: Match | undefined
  /** The round's score when the match began. */
  let before = 0
  let sel: Selection | undefined
  /** The press that selected a checker, while it lasts: dragged to a target, it moves the checker there. */
  let press: (Point & { id: number }) | undefined
  /** The status line as the match last had it. */
  let line = ''
  let clock = 0

  function leave() {
    match = sel = undefined
    line = ''
    env.setStatus('Set up a match')
  }

  function update(dt: number) {
    clock += dt
    if (!match) return
    advance(match, dt, env)
    show(match)
    ending.step(dt, match.flights.length > 0)
  }

  /** Passes on what has changed in the match. */
  function show(match: Match) {
    if (!ending.decided) {
      if (match.status !== line) env.setStatus(match.status)
      if (before + match.earned !== env.getScore()) env.setScore(before + match.earned)
      line = match.status
    }
    for (const event of match.events.splice(0)) tell(match, event)
  }

  function tell(match: Match, event: Event) {
    if (event.kind === 'landed') return tellLanded(match, event.move)
    if (event.kind === 'won') return tellWon(match, event.result)
    if (event.kind === 'taken') return fx.text(BARX + BARW / 2, MID, `×${match.cube.value}`, GOLD, 30)
    sfx(SOUNDS[event.kind])
  }

  function tellLanded({ position }: Match, { p, to, hit }: Move) {
    if (to === OFF) {
      const { x, y } = offXY(p, position.off[p] - 1)
      fx.burst(x, y, [GOLD, '#fff'], 10, 140)
    }
    if (!hit) return sfx('hit')
    const { x, y } = pointXY(to, 0, 1)
    fx.burst(x, y, SPARKS[p], 22, 240)
    fx.shake(5, 0.2)
    sfx('boom')
    if (p === 0) fx.text(x, y - 30, 'HIT!', GOLD, 24)
  }

  function tellWon(match: Match, { w, points, label }: Result) {
    if (w === 0) {
      sfx('score')
      fx.text(713, MID, `+${points}`, GOLD, 30)
      fx.burst(753, 450, [GOLD, '#fff', GREEN], 30, 260)
    }
    if (isDecided(match)) return tellMatch(match, label)
    if (w) sfx('die')
  }

  function tellMatch({ rules: { len, diff }, scores }: Match, label: string) {
    const score = scores.join('–')
    const sub = `${label} · ${score}`
    const many = len > 1
    if (scores[0] >= len) {
      const words = { title: many ? 'You win the match!' : 'You win!', sub, text: `${label} — match ${score}` }
      table.finish('win', { ...words, points: 100 * (diff + 1) * len }, END)
    } else {
      fx.shake(7, 0.35)
      table.finish('loss', { title: many ? 'CPU wins the match' : 'CPU wins', sub, text: `CPU wins — ${score}` }, END)
    }
  }

  // Input

  function select(match: Match, at: number): boolean {
    const targets = targetsFrom(match, at)
    sel = targets.size ? { at, targets } : undefined
    if (sel) sfx('blip')
    return !!sel
  }

  /** The place that a press means: a finger beside one that can be played from or to means that one. */
  function placeAt({ legal }: Match, x: number, y: number, { pointerType }: PointerInfo): number | undefined {
    const at = hitLoc(x, y)
    if (pointerType !== 'touch') return at
    const counts = (place?: number) => legal.some(({ from }) => from === place) || sel?.targets.has(place!)
    return [at, hitLoc(x - SLIP, y), hitLoc(x + SLIP, y)].find(counts) ?? at
  }

  /** Plays the selected checker to that place, if it can get there. */
  function moveTo(match: Match, at: number | undefined): boolean {
    const path = at === undefined ? undefined : sel?.targets.get(at)
    if (!path || !mayMove(match)) return false
    sel = undefined
    movePath(match, path)
    return true
  }

  function takeBack(match: Match) {
    sel = undefined
    undo(match)
  }

  function tap(match: Match, x: number, y: number, e: PointerInfo) {
    if (inside(TB_UNDO, x, y)) return takeBack(match)
    if (match.result) return nextGame(match)
    if (match.phase === 'offer') {
      if (inside(B_ACC, x, y)) answerOffer(match, true)
      else if (inside(B_DEC, x, y)) answerOffer(match, false)
    } else if (mayRoll(match)) {
      if (usesCube(match) && canDouble(match, 0) && inside(B_DBL, x, y)) humanDoubles(match, env)
      else if (inside(B_ROLL, x, y) || (x > R0 && x < 684 && Math.abs(y - MID) < 60)) roll(match, env)
    } else if (mayMove(match)) {
      if (mayFinish(match) && inside(B_DONE, x, y)) done(match)
      else {
        const at = placeAt(match, x, y, e)
        if (!moveTo(match, at) && pick(match, at)) press = { x, y, id: e.pointerId ?? 0 }
      }
    }
  }

  /** With a checker on the bar, a tap anywhere picks it: nothing else can move. True when the selection is a new one. */
  function pick(match: Match, at: number | undefined): boolean {
    const source = match.position.bar[0] > 0 ? BAR : at
    const earlier = sel?.at
    if (source === undefined || !select(match, source)) sel = undefined
    return !!sel && source !== earlier
  }

  leave()
  return {
    ...table.instance,
    update,
    // What is under way may win the match, and so may the computer's answer.
    decided: () => ending.decided || (!!match && isRunning(match)),
    draw() {
      if (match) {
        drawMatch(env, ui, match, sel, clock)
        if (!ending.decided) drawResult(env, ui, match, clock)
        ending.draw()
      } else {
        drawStart(env, ui)
        drawSetup(env, ui)
        table.drawSetup()
      }
    },

    pointer(type, x, y, e) {
      if (type === 'down' && press) return
      table.instance.pointer(type, x, y, e)
      if (type !== 'up' || (e.pointerId ?? 0) !== press?.id) return
      if (match && !e.lost && strays(x - press.x, y - press.y, e)) moveTo(match, placeAt(match, x, y, e))
      press = undefined
    },
  }
}

Arcade.register({
  id: 'backgammon',
  title: 'Backgammon',
  category: 'Board & Card',
  icon: '🎲',
  color: '#a0522d',
  description:
    'Race your fifteen checkers home and bear them off before the computer does. Hit blots, build primes, and play a match with an optional doubling cube.',
  controls:
    'Tap Roll. Tap one of your checkers, then a glowing point (or the tray to bear off). Drag works too. U = undo, Space = roll / done.',
  startScreen: false,
  create,
})
