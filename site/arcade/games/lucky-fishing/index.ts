import type { Env, GameInstance } from '../../contract'
import { inside } from '../../kit/basics/geometry'
import { makeRecord } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { makeTouches } from '../../kit/play/touches'
import { draw } from './draw/frame'
import { BOOK } from './draw/panels'
import { bobX, fishAt, WATER } from './draw/places'
import { advance, makeView, ripple } from './draw/view'
import { FISH, TIERS } from './fish'
import { decided, dexCount, type Event, enter, letGo, newGame, press, readDex, release, step } from './rules'

const FOAM = ['#ffffff', '#a8e6ff']

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const { value: dex, change } = makeRecord(env, 'dex', readDex)
  const game = newGame(dex)
  const view = makeView()
  const touches = makeTouches<'action' | 'book'>()
  /** Space or Enter is down; `held` when that or a finger is. */
  let keyed = false
  let held = false

  function showCasts() {
    env.setStatus(`Casts left: ${game.castsLeft} — Fishdex ${dexCount(game.dex)}/${FISH.length}`)
  }
  showCasts()

  function tell(event: Event) {
    const x = bobX(game)
    switch (event.kind) {
      case 'cast':
        view.hintT = Math.min(view.hintT, 2.5)
        return sfx('jump')
      case 'splash':
        sfx('blip')
        ripple(view, x, WATER, 4, 1)
        return fx.burst(x, WATER, FOAM, 10, 120, { up: 80 })
      case 'nibble':
        view.dipT = 0.22
        return ripple(view, x, WATER, 3, 0.6)
      case 'early':
        view.dipT = 0.3
        sfx('hit')
        if (game.phase === 'wait') floatNear(env, x, WATER - 40, 'Too soon! Easy…', '#ffb347', 20)
        return
      case 'bite':
        sfx('hit')
        ripple(view, x, WATER, 6, 1)
        return fx.burst(x, WATER, '#fff', 12, 140, { up: 100 })
      case 'hooked':
        view.hookT = 0
        sfx('score')
        fx.burst(x, WATER, FOAM, 18, 200, { up: 150 })
        fx.shake(4, 0.15)
        return floatNear(env, x, WATER - 50, 'HOOKED!', '#ffd84f', 26)
      case 'run':
        sfx('hit')
        return ripple(view, fishAt(game, view).x, WATER, 8, 0.7)
      case 'landed': {
        const { tier } = event.card.fish
        const { color } = TIERS[tier]
        change(() => enter(dex, event.card))
        env.addScore(event.card.points)
        sfx(tier > 2 ? 'win' : 'score')
        fx.burst(200, WATER, [color, ...FOAM], 26 + 8 * tier, 260, { up: 160 })
        if (tier < 3) return
        fx.flash(color, 0.25)
        return fx.shake(6, 0.3)
      }
      case 'lost':
        if (event.snapped) {
          sfx('die')
          fx.shake(8, 0.3)
        }
        return floatNear(env, x, WATER - 40, event.text, event.color, 24)
      case 'next':
        return showCasts()
      case 'end':
        return event.won ? env.win(event.text) : env.gameOver(event.text)
    }
  }

  /**
   * Keys and fingers are one action: it begins with the first of them and ends with the last. `lost`: a pause ended it,
   * not the player.
   */
  function settle(lost?: boolean) {
    const now = keyed || touches.holds('action')
    if (now === held) return
    held = now
    if (lost || view.dexOpen) letGo(game)
    else for (const event of held ? press(game, env) : release(game)) tell(event)
  }

  return {
    update(dt) {
      advance(view, game, dt)
      // The open book stops the game, except after the last cast: then the round ends all the same.
      if (view.dexOpen && !decided(game)) return
      inFrames(dt, part => {
        for (const event of step(game, part, held, env)) tell(event)
      })
    },
    draw: ctx => draw(ctx, env, game, view, held),
    key(code, down, e) {
      if (e.repeat) return
      if (code === 'KeyD') {
        if (down) view.dexOpen = !view.dexOpen
        return
      }
      const action = code === 'Space' || code === 'Enter'
      if (view.dexOpen && down && (action || code === 'Escape')) {
        e.preventDefault?.()
        keyed = false
        settle()
        view.dexOpen = false
      } else if (action) {
        keyed = down
        settle(e.lost)
      }
    },
    pointer(type, x, y, { pointerId = 0, lost }) {
      if (type === 'down') {
        const onBook = inside(BOOK, x, y)
        touches.press(pointerId, onBook || view.dexOpen ? 'book' : 'action')
        if (onBook || view.dexOpen) {
          view.dexOpen = !view.dexOpen
          env.pointer.down = false
        }
      } else if (type === 'up') touches.release(pointerId, lost)
      settle(lost)
    },
    decided: () => decided(game),
  }
}

Arcade.register({
  id: 'lucky-fishing',
  title: 'Lucky Fishing',
  category: 'Skill',
  icon: '🎣',
  color: '#00a8a8',
  description:
    'Cast, wait for the bite, and reel against the line tension. Sixteen species from common minnows to legendary giants — fill your Fishdex!',
  controls:
    'Hold Space / mouse / touch to power the cast, release to throw. Press when the bobber dives. Hold to reel, let go when tension runs red. D or the book button opens the Fishdex.',
  touchPad: true,
  create,
})
