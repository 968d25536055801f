import type { BurstOptions, Env, GameInstance } from '../../contract'
import { inside } from '../../kit/basics/geometry'
import { makeLadder } from '../../kit/levels/ladder'
import { makePicker } from '../../kit/levels/picker'
import { inFrames } from '../../kit/play/pace'
import { arrows, FLY_KEYS } from '../../kit/play/steer'
import { makeThumbs } from '../../kit/play/thumbs'
import { updateAI } from './computer'
import { drawGame, makeView } from './draw/frame'
import { BOXES, drawMenu } from './draw/menu'
import { LEVELS } from './rivals'
import { type Event, jump, newGame, rivalOf, startMatch, step } from './rules'

const SAND = ['#f3d58e', '#d9ac5c', '#fff0c4']
const SPARKS: BurstOptions = { gravity: 0, shape: 'spark' }
const PINK = '#ff8fa3'
const GREEN = '#8dffb0'

function create(env: Env): GameInstance {
  const { fx, keys, sfx, W } = env
  const game = newGame(env.rand)
  const view = makeView(env)
  const ladder = makeLadder(env, LEVELS.length)
  /** The place across the sand to which a thumb sends the player. */
  let goal: number | undefined
  const thumbs = makeThumbs(to => {
    goal = to?.x
  })

  const picker = makePicker(env, BOXES, ladder.open, 2, start)
  picker.selIdx = 0

  function start(i: number) {
    startMatch(game, i)
    view.hintT = 6
    env.setScore(0)
    env.setStatus(`vs ${rivalOf(game).name} — first to 15, win by 2`)
    sfx('score')
  }

  function menuPick(x: number, y: number) {
    const i = BOXES.findIndex(box => inside(box, x, y))
    if (i < 0) return
    if (i < ladder.open()) return picker.choose(i)
    const { w, h } = BOXES[i]
    sfx('hit')
    fx.text(BOXES[i].x + w / 2, BOXES[i].y + h / 2, 'Locked', PINK, 20)
  }

  /** The way the player runs. */
  function playerDir(): number {
    const dir = arrows(keys).x
    if (dir || goal === undefined) return dir
    const way = goal - game.pl.x
    return Math.abs(way) < 8 ? 0 : Math.sign(way)
  }

  function tell(event: Event) {
    switch (event.kind) {
      case 'jump':
        return event.side === 0 && sfx('jump')
      case 'landed':
        return fx.burst(event.at.x, event.at.y, SAND, 6, 90, { gravity: 300, size: 3 })
      case 'bounced':
        return sfx('blip')
      case 'touch': {
        const { x, y } = event.at
        sfx(event.spike ? 'shoot' : 'hit')
        if (!event.spike) return fx.burst(x, y, ['#ffffff', '#fff3b0'], 8, 140, SPARKS)
        fx.burst(x, y, ['#ffffff', '#ffd84f', '#ff9f43'], 16, 260, SPARKS)
        fx.shake(5, 0.15)
        return fx.text(x, Math.max(110, y - 24), 'SPIKE!', '#ffd84f', 20)
      }
      case 'sand':
        fx.burst(event.at.x, event.at.y, SAND, 18, 200, { up: 120, size: 3 })
        return fx.shake(4, 0.15)
      case 'point':
        return tellPoint(event)
      case 'decided':
        if (!event.won) return
        env.addScore(event.bonus)
        ladder.reach(game.lv + 2)
        return fx.burst(W / 2, 200, ['#ffd84f', GREEN, '#6ec6ff', '#ffffff'], 60, 360, { up: 150 })
      case 'over': {
        const [you, rival] = game.score
        const { name } = rivalOf(game)
        return event.won ? env.win(`You beat ${name} ${you}:${rival}!`) : env.gameOver(`${name} wins ${rival}:${you}`)
      }
    }
  }

  function tellPoint({ winner, why, points }: Extract<Event, { kind: 'point' }>) {
    const mine = winner === 0
    const { name } = rivalOf(game)
    const [you, rival] = game.score
    env.addScore(points)
    sfx(mine ? 'score' : 'hit')
    fx.flash(mine ? GREEN : '#ff5a5a', 0.12)
    fx.text(mine ? 200 : 600, 150, '+1', mine ? GREEN : PINK, 34)
    view.pop[winner] = 1
    view.banner.say(`${mine ? 'Your point' : `${name} scores`}${why && ` — ${why}`}`)
    const tight = Math.max(you, rival) >= 14 && Math.abs(you - rival) <= 1
    env.setStatus(`${tight ? 'Match point pressure!' : `vs ${name} —`} ${you} : ${rival}`)
  }

  return {
    update(dt) {
      inFrames(dt, part => {
        step(game, part, [playerDir(), updateAI(game, part)])
        for (const event of game.events.splice(0)) tell(event)
        view.advance(game, part)
      })
    },

    draw() {
      drawGame(env, game, view)
      if (game.mode === 'menu') drawMenu(env, picker.selIdx, ladder.open())
    },

    key(code, down, e) {
      if (!down) return
      if (game.mode === 'menu') {
        const digit = Number(/^Digit([1-4])$/.exec(code)?.[1])
        if (!digit) picker.key(code, down, e)
        else if (!e.repeat && digit <= ladder.open()) picker.choose(digit - 1)
      } else if (!e.repeat && game.mode === 'play' && FLY_KEYS.includes(code)) jump(game, game.pl)
    },

    pointer(type, x, y, e) {
      if (game.mode === 'menu') {
        if (type === 'down') menuPick(x, y)
        return
      }
      const high = y < 330
      if (type === 'down' && high && game.mode === 'play') jump(game, game.pl)
      // A thumb in the upper half jumps; it steers only when no other does.
      thumbs.pointer(type, x, y, e, high ? Infinity : 0)
    },

    decided: () => game.mode === 'end',
  }
}

Arcade.register({
  id: 'beach-volley',
  title: 'Beach Volley',
  category: 'Sports',
  icon: '🏐',
  color: '#f5b041',
  description:
    'Blob volleyball on a sunny beach. Bounce the ball over the net, use up to 3 touches, and beat four ever-sharper AI rivals. First to 15, win by 2!',
  controls:
    'Left/Right or A/D to move, Up/W/Space to jump. Touch: hold to move toward your finger, tap the upper half to jump.',
  touchPad: true,
  create,
})
