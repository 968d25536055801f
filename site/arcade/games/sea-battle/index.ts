import type { Env, GameInstance, PointerInfo, PointerKind } from '../../contract'
import { inside } from '../../kit/basics/geometry'
import { record, whole } from '../../kit/basics/saved'
import { makeRecord } from '../../kit/levels/records'
import { loadSettings } from '../../kit/table/cfg'
import { GOLD, GREEN, RED } from '../../kit/table/colors'
import { makeEnding } from '../../kit/table/ending'
import { makeUI } from '../../kit/table/panel'
import { makeStats } from '../../kit/table/stats'
import { MEDIUM_NAMES } from '../../kit/table/strengths'
import { aim } from './computer'
import {
  accuracy,
  CLEAR,
  cellUnder,
  DIFF,
  drawTable,
  FLIGHT_TIME,
  type Fleet,
  type Grid,
  MINE,
  middle,
  muzzle,
  NEW,
  nudge,
  RANDOM,
  ROTATE,
  type Shell,
  START,
  THEIRS,
  type View,
} from './draw'
import { afloat, fire, fits, NAMES, newSide, nextShip, pickUp, put, randomFleet, type Shot, type Side } from './rules'

/** Seconds: the computer takes aim, a message stays, and a decided game stays on show. */
const AIMING = 0.6
const MESSAGE_TIME = 2
const END = 2
const BANNER_WAIT = 0.5

const FIRE = ['#fff2a8', '#ffa820', '#ff5a14', '#5a5f66']
const SPRAY = ['#ffffff', '#bfe4ff']
const READY = 'Fleet ready — press Start battle'
const YOUR_SHOT = 'Your shot — tap the enemy waters'

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const ui = makeUI(env)
  const stats = makeStats(env)
  const ending = makeEnding(env, ui)
  const cfg = loadSettings(env, { diff: 1 }, { diff: [0, 1, 2] })
  /** By difficulty ("d1"), the fewest shots of a won game. */
  const { value: bestShots, change: changeBest } = makeRecord(env, 'bestShots', stored =>
    record<Record<string, unknown>>(stored, {}),
  )

  let phase: View['phase'] = 'place'
  let mine: Fleet
  let theirs: Fleet
  let horiz = true
  /** The player may fire, the computer takes aim, or a shell is in the air. */
  let turn: 'player' | 'computer' | 'shell' = 'player'
  let aiT = 0
  let shell: (Shell & { land(): void }) | undefined
  let myShots = 0
  let myHits = 0
  /** The finger that chooses a cell: it acts where it lifts. */
  let finger: { id: number; grid: Grid; since: number } | undefined
  let message: { text: string; t: number } | undefined
  let clock = 0

  const setupKey = () => `d${cfg.diff}`
  const bestOf = () => whole(bestShots[setupKey()], 0)
  const fleet = (side: Side): Fleet => ({ side, shotT: side.shots.map(() => -9) })

  function newGame() {
    mine = fleet(newSide())
    theirs = fleet(randomFleet(env))
    phase = 'place'
    horiz = true
    turn = 'player'
    shell = message = undefined
    myShots = myHits = 0
    env.setScore(0)
    env.setStatus('Place your ships — tap your grid')
  }

  // Placing

  function place(cell: number) {
    const { side } = mine
    const held = side.occ[cell]
    if (held >= 0) {
      horiz = side.ships[held]!.hz
      pickUp(side, held)
      return sfx('blip')
    }
    const ship = nextShip(side)
    if (ship < 0) return
    const way = [horiz, !horiz].find(hz => fits(side, ship, cell, hz))
    if (way !== undefined) put(side, ship, cell, way)
    sfx(way === undefined ? 'hit' : 'blip')
    const next = nextShip(side)
    env.setStatus(next < 0 ? READY : `Place your ${NAMES[next]}`)
  }

  function startBattle() {
    phase = 'battle'
    turn = 'player'
    env.setStatus(YOUR_SHOT)
    sfx('score')
  }

  // Firing

  function launch(from: Grid, to: Grid, cell: number, land: () => void) {
    turn = 'shell'
    shell = { from: muzzle(from), to: middle(to, cell), t: 0, land }
    sfx('shoot')
  }

  function shoot(cell: number) {
    if (theirs.side.shots[cell]) return sfx('hit')
    launch(MINE, THEIRS, cell, () => {
      const shot = strike(THEIRS, theirs, cell)
      myShots++
      if (shot !== 'miss') {
        const points = shot === 'sunk' ? 40 : 10
        const { x, y } = middle(THEIRS, cell)
        myHits++
        env.addScore(points)
        fx.text(x, y - 18, `+${points}`, GOLD)
      }
      if (endIfSunk()) return
      turn = 'computer'
      aiT = AIMING
      env.setStatus('Enemy is aiming…')
    })
  }

  function answer() {
    const cell = aim(mine.side, cfg.diff, env)
    launch(THEIRS, MINE, cell, () => {
      strike(MINE, mine, cell)
      if (endIfSunk()) return
      turn = 'player'
      env.setStatus(YOUR_SHOT)
    })
  }

  function strike(grid: Grid, target: Fleet, cell: number): Shot {
    const { side } = target
    const { x, y } = middle(grid, cell)
    const shot = fire(side, cell)
    target.shotT[cell] = clock
    if (shot === 'miss') {
      sfx('blip')
      fx.burst(x, y, SPRAY, 10, 90, { gravity: 200, life: 0.5, size: 3 })
    } else if (shot === 'hit') {
      sfx('hit')
      fx.burst(x, y, FIRE, 18, 170)
      fx.shake(4, 0.15)
    } else {
      const ship = side.occ[cell]
      sfx('boom')
      fx.burst(x, y, FIRE, 34, 260)
      fx.shake(8, 0.35)
      for (const at of side.ships[ship]!.cells) fx.burst(middle(grid, at).x, middle(grid, at).y, FIRE, 8)
      const text = grid === THEIRS ? `You sank the ${NAMES[ship]}!` : `The enemy sank your ${NAMES[ship]}!`
      message = { text, t: 0 }
    }
    return shot
  }

  /** Ends the game when a fleet is gone; gives whether it did. */
  function endIfSunk(): boolean {
    const left = afloat(mine.side).length
    const won = !afloat(theirs.side).length
    if (!won && left) return false
    phase = 'end'
    stats.add(setupKey(), won ? 'w' : 'l')
    if (won) celebrate(left)
    else {
      sfx('die')
      const sub = 'Your fleet was sunk'
      ending.decide({ won, title: 'Defeat', sub, col: RED, text: sub }, END, BANNER_WAIT)
    }
    return true
  }

  function celebrate(left: number) {
    const share = accuracy(myShots, myHits)
    const bonus = (100 + 40 * left + 2 * share) * (cfg.diff + 1)
    changeBest(() => {
      bestShots[setupKey()] = Math.min(myShots, bestOf() || myShots)
    })
    sfx('win')
    // It rises towards the message of the ship just sunk, and ends below it.
    fx.text(env.W / 2, 142, `+${bonus}`, GOLD, 30)
    const sub = `Enemy fleet sunk in ${myShots} shots (${share}% accuracy)`
    const result = { won: true, title: 'Victory!', sub, col: GREEN, text: 'Enemy fleet sunk!', points: bonus }
    ending.decide(result, END, BANNER_WAIT)
  }

  function update(dt: number) {
    clock += dt
    if (message && (message.t += dt) >= MESSAGE_TIME) message = undefined
    if (shell) {
      shell.t += dt / FLIGHT_TIME
      if (shell.t < 1) return
      const { land } = shell
      shell = undefined
      land()
    } else if (!ending.step(dt) && phase === 'battle' && turn === 'computer') {
      aiT -= dt
      if (aiT <= 0) answer()
    }
  }

  // Input

  function tapPlacing(x: number, y: number) {
    const diff = ui.segHit(DIFF, MEDIUM_NAMES.length, x, y)
    if (diff >= 0) {
      cfg.diff = diff
      env.save('cfg', cfg)
      sfx('blip')
    } else if (inside(RANDOM, x, y)) {
      mine = fleet(randomFleet(env))
      sfx('blip')
      env.setStatus(READY)
    } else if (inside(ROTATE, x, y)) {
      horiz = !horiz
      sfx('blip')
    } else if (inside(CLEAR, x, y)) mine = fleet(newSide())
    else if (inside(START, x, y)) {
      if (nextShip(mine.side) >= 0) return
      startBattle()
      env.pointer.down = false
    } else tapGrid(x, y)
  }

  /** Who leaves a battle has lost it. */
  function startOver() {
    if (env.finish?.() || ending.decided) return
    if (phase === 'battle') stats.add(setupKey(), 'l')
    newGame()
  }

  function tapGrid(x: number, y: number) {
    const cell = cellUnder(phase === 'place' ? MINE : THEIRS, x, y)
    if (cell < 0) return
    if (phase === 'place') place(cell)
    else if (phase === 'battle' && turn === 'player') shoot(cell)
  }

  function tap(x: number, y: number) {
    if (inside(NEW, x, y)) startOver()
    else if (phase === 'place') tapPlacing(x, y)
    else tapGrid(x, y)
  }

  /** A shot can't be taken back: the cell shows under the finger, sliding corrects it, and letting go acts. */
  function touch(type: PointerKind, px: number, py: number, { pointerId: id = 0, lost }: PointerInfo) {
    if (finger && finger.id !== id) return
    const grid = finger?.grid ?? (phase === 'place' ? MINE : THEIRS)
    const { x, y } = nudge(grid, px, py)
    ui.move(x, y)
    if (type === 'down') {
      if (inside(grid, x, y)) finger = { id, grid, since: clock }
      else tap(x, y)
    } else if (type === 'up') {
      if (finger && !lost) tapGrid(x, y)
      finger = undefined
      ui.move(-1, -1)
    }
  }

  function draw() {
    const { w, l } = stats.get(setupKey())
    const best = bestOf()
    drawTable(env, ui, {
      phase,
      mine,
      theirs,
      horiz,
      // A quick tap needs no loupe.
      touched: finger && clock - finger.since > 0.08 ? finger.grid : undefined,
      ready: phase === 'battle' && turn === 'player',
      shell,
      diff: cfg.diff,
      myShots,
      myHits,
      record: `${w} W · ${l} L${best ? ` · best win in ${best} shots` : ''}`,
      message: message?.text,
      clock,
    })
    ending.draw()
  }

  newGame()
  return {
    update,
    draw,

    pointer(type, x, y, e) {
      if (e.pointerType === 'touch') return touch(type, x, y, e)
      ui.move(x, y)
      if (type !== 'down') return
      if (phase === 'place' && e.button === 2) horiz = !horiz
      else tap(x, y)
    },

    key(code, down, { repeat }) {
      if (code === 'KeyR' && down && !repeat && phase === 'place') horiz = !horiz
    },
    // The shot in the air may be the last one, and so may the answer to it.
    decided: () => ending.decided || (phase === 'battle' && turn !== 'player'),
  }
}

Arcade.register({
  id: 'sea-battle',
  title: 'Sea Battle',
  category: 'Board & Card',
  icon: '🚢',
  color: '#2980b9',
  description:
    'Place your fleet, then trade shots with the computer admiral. Three difficulty levels — Hard hunts with probability maps.',
  controls:
    'Placement: tap your grid to place the next ship, tap a placed ship to pick it up, R / Rotate to turn, or Random. Battle: tap enemy waters to fire.',
  startScreen: false,
  create,
})
