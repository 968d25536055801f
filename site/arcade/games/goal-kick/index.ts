import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { arrows, DOWN, dirOf, UP } from '../../kit/play/steer'
import { advance, BANNER, draw, finish, makeView } from './draw/frame'
import { aimAt, canDive, type Event, keeperDive, newGame, shoot, step, TEAMS } from './rules'

const GOLD = '#ffd34d'
const GREEN = '#5dff8a'
/** Where the keys send the hands: to a side, and high or low. */
const SIDE = 150
const HIGH = 150
const LOW = 260
/** Seconds in which a sideways key may still join the up key. */
const JOIN = 0.06

function create(env: Env): GameInstance {
  const { fx, keys, sfx } = env
  const last = TEAMS.length - 1
  /** The furthest match reached. */
  const best = makeBest(env, 'match')
  const game = newGame(env.perks.unlockAll ? 0 : Math.min(last, Math.floor(best.value)), env)
  const view = makeView()
  /** What charges a kick. */
  let charger: 'pointer' | 'Space' | undefined
  /** What is left of JOIN since the up key asked for a high dive. */
  let upT = 0

  const announce = () => env.setStatus(`Match ${game.match + 1}/${TEAMS.length} vs ${TEAMS[game.match].name}`)
  announce()

  function tell(event: Event) {
    switch (event.kind) {
      case 'match':
        best.beat(game.match)
        view.banner = BANNER
        return announce()
      case 'kicked':
        // Out of the way before the result comes up.
        view.banner = Math.min(view.banner, 0.4)
        sfx('shoot')
        return fx.burst(400, 532, ['#6ee07f', '#fff'], 8, 120, { life: 0.4 })
      case 'dived':
        view.hint = Math.min(view.hint, 1)
        return sfx('jump')
      case 'goal':
      case 'saved':
      case 'off':
        finish(view, event)
        return judge(event)
      case 'decided':
        sfx(event.won ? 'win' : 'die')
        if (!event.won) return
        env.addScore(500)
        view.joy = 1
        fx.flash(GOLD, 0.3)
        for (const x of [150, 400, 650]) {
          fx.burst(x, 150, [GOLD, GREEN, '#fff', TEAMS[game.match].color], 40, 340, { shape: 'square', life: 1.3 })
        }
        return
      case 'lost':
        return env.gameOver(event.text)
      case 'champion':
        return env.win('Champions! You won the Penalty Cup!')
    }
  }

  function judge({ kind, mine, at, hands }: Extract<Event, { mine: boolean }>) {
    if (kind === 'goal' && mine) {
      sfx('win')
      fx.burst(at.x, at.y, [GOLD, '#fff', GREEN], 40, 260, { shape: 'square' })
      env.addScore(100)
      fx.shake(6, 0.3)
      fx.text(at.x, at.y - 30, '+100', GOLD, 24)
    } else if (kind === 'goal') {
      sfx('die')
      fx.burst(at.x, at.y, ['#9aa4b5', '#fff'], 14, 220, { shape: 'square' })
    } else if (kind === 'saved') {
      fx.burst(hands.x, hands.y, ['#fff', GOLD], 18, 200, { gravity: 0 })
      sfx(mine ? 'hit' : 'score')
      if (mine) return
      env.addScore(100)
      fx.text(hands.x, hands.y - 30, '+100', GREEN, 24)
      fx.shake(5, 0.2)
    } else {
      sfx(mine ? 'die' : 'score')
      if (!mine) env.addScore(50)
    }
  }

  const tellAll = (events: Event[]) => {
    for (const event of events) tell(event)
  }

  function charge(by: typeof charger) {
    charger = by
    game.chargeT = 0
  }

  /** The end of a charge; without a kick when the press was `lost`. */
  function letGo(by: typeof charger, lost: true | undefined) {
    if (charger !== by) return
    charger = undefined
    if (lost) game.chargeT = undefined
    else tellAll(shoot(game, env))
  }

  const dive = (side: number, y: number) => {
    upT = 0
    tellAll(keeperDive(game, 400 + SIDE * side, y))
  }

  function diveKey(code: string) {
    const dir = dirOf(code)
    if (dir === UP) upT = JOIN
    else if (dir === DOWN) dive(0, 250)
    else if (dir) dive(dir.x, keys.ArrowUp || keys.KeyW ? HIGH : LOW)
  }

  return {
    update(dt) {
      if (game.phase === 'aim') {
        const { x, y } = arrows(keys)
        if (x || y) aimAt(game, game.aim.x + 260 * x * dt, game.aim.y + 200 * y * dt)
      }
      if (upT > 0 && (upT -= dt) <= 0) dive(keys.ArrowLeft || keys.KeyA ? -1 : arrows(keys).x, HIGH)
      tellAll(step(game, dt, env))
      advance(view, game, dt)
    },
    draw: () => draw(env, game, view),
    key(code, isDown, { repeat, lost }) {
      if (repeat) return
      if (canDive(game)) {
        if (isDown) diveKey(code)
      } else if (game.phase === 'aim' && code === 'Space') {
        if (!isDown) letGo('Space', lost)
        else if (!charger) charge('Space')
      }
    },
    pointer(type, x, y, { second, lost }) {
      if (type === 'down' && canDive(game)) tellAll(keeperDive(game, x, y))
      // A second finger neither aims nor kicks.
      if (game.phase !== 'aim' || second) return
      aimAt(game, x, y)
      if (type === 'down') {
        charge('pointer')
        view.hint = Math.min(view.hint, 1.5)
      } else if (type === 'up') letGo('pointer', lost)
    },
    // A kick that the player can no longer change may be the last one.
    decided: () => game.phase !== 'aim' && !canDive(game),
  }
}

Arcade.register({
  id: 'goal-kick',
  title: 'Goal Kick',
  category: 'Sports',
  icon: '⚽',
  color: '#2ecc71',
  description:
    'A penalty shootout cup. Aim and power your kicks past a diving keeper, then pull on the gloves and stop their shots. Win three matches to lift the trophy.',
  controls:
    'Shooting: move the mouse / arrows to aim, hold click / Space to charge, release to kick. Keeping: click/tap where to dive, or Left/Right (+Up for high) the moment they kick.',
  create,
})
