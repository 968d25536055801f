import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { makePainter } from './draw/frame'
import { advance, makeView, ring, throwOff } from './draw/view'
import { BH, drop, type Event, height, levelY, newGame, step } from './rules'

const GOLD = '#ffd54a'
const BLUE = '#6ec6ff'

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const game = newGame()
  const best = makeBest(env, 'bestHeight')
  const savedBest = best.value
  const view = makeView(env, savedBest)
  const draw = makePainter(view)
  env.setStatus('Drop blocks with Space or a tap')

  function tell(event: Event) {
    switch (event.kind) {
      case 'perfect':
        return tellPerfect(event)
      case 'cut':
        return tellCut(event)
      case 'net': {
        const { block, i } = event
        const x = block.x + block.w / 2
        const y = levelY(i) + view.cam
        sfx('jump')
        fx.flash(BLUE, 0.15)
        fx.shake(5, 0.2)
        fx.burst(x, y + BH / 2, [BLUE, '#fff'], 20, 220, { gravity: 0, life: 0.5 })
        return floatNear(env, x, y - 20, 'SAFETY NET!', BLUE, 26)
      }
      case 'miss': {
        const { block, i } = event
        throwOff(view, block, levelY(i), 60 * block.dir, 2 * block.dir)
        sfx('die')
        fx.shake(12, 0.5)
        fx.flash('#ff3b4e', 0.2)
        return best.beat(height(game))
      }
      case 'milestone':
        view.banner = `${event.height} FLOORS!`
        view.bannerT = 1.8
        sfx('win')
        return fx.text(env.W / 2, 245, `+${event.points} milestone`, GOLD, 24)
      case 'over':
        return env.gameOver(`Tower height ${height(game)} · best perfect streak ${game.bestStreak}`)
    }
  }

  function tellPerfect({ floor, i, streak, points, net }: Extract<Event, { kind: 'perfect' }>) {
    const { x, w, hue, gold } = floor
    const y = levelY(i) + view.cam
    const color = gold ? GOLD : `hsl(${hue},80%,65%)`
    ring(view, floor, i)
    sfx(streak >= 5 ? 'win' : 'score')
    for (const edge of [x, x + w]) {
      fx.burst(edge, y + BH / 2, ['#fff', color], 8, 160, { gravity: 200, life: 0.5 })
    }
    if (streak >= 3) fx.flash('#fff', 0.08)
    const text = `${gold ? 'GOLDEN ' : ''}PERFECT${streak > 1 ? ` ×${streak}` : ''}  +${points}`
    floatNear(env, x + w / 2, y - 24, text, gold ? GOLD : '#fff6c2', 18 + 2 * Math.min(streak, 8))
    if (net) floatNear(env, x + w / 2, y + 60, '+ SAFETY NET', BLUE, 20)
    thump(i)
  }

  function tellCut({ floor, i, rest, dir, great }: Extract<Event, { kind: 'cut' }>) {
    const { x, w, hue } = floor
    const y = levelY(i) + view.cam
    throwOff(view, rest, levelY(i), 80 * dir, 3 * dir)
    view.wobble = 0.4
    sfx('hit')
    fx.shake(Math.min(8, 2 + rest.w / 20), 0.15)
    const edge = dir > 0 ? x + w : x
    fx.burst(edge, y + BH / 2, `hsl(${hue},70%,60%)`, 10, 140, { shape: 'square', gravity: 500 })
    if (great) floatNear(env, x + w / 2, y - 24, 'Great +15', '#d7ffd0', 18)
    if (w < 25) floatNear(env, x + w / 2, y + 60, 'Careful!', '#ff9d8a', 20)
    thump(i)
  }

  function thump(i: number) {
    view.land = 1
    view.landI = i
    // Beside the line that marks the old record.
    if (savedBest && i === savedBest + 1) fx.text(env.W - 120, levelY(i) + view.cam - 20, 'NEW RECORD!', '#7dff9b', 28)
  }

  function press() {
    const events = drop(game)
    if (game.score !== env.getScore()) env.setScore(game.score)
    for (const event of events) tell(event)
    if (!events.some(({ kind }) => kind === 'perfect' || kind === 'cut')) return
    const { streak } = game
    env.setStatus(`Height ${height(game)}${streak > 1 ? `  •  perfect x${streak}` : ''}`)
  }

  return {
    update(dt) {
      inFrames(dt, frame => {
        for (const event of step(game, frame)) tell(event)
      })
      advance(view, game, dt)
    },
    draw: () => draw(game),
    key(code, down, { repeat }) {
      if (down && !repeat && (code === 'Space' || code === 'Enter')) press()
    },
    pointer(type) {
      if (type === 'down') press()
    },
    decided: () => !game.current,
  }
}

Arcade.register({
  id: 'stacker',
  title: 'Stacker',
  category: 'Skill',
  icon: '🧱',
  color: '#ff9f43',
  description:
    'Drop the sliding block onto the tower. Anything hanging over the edge gets sliced off — nail perfect drops, perfect golden blocks for a safety net!',
  controls: 'Space / Enter / click / tap to drop.',
  create,
})
