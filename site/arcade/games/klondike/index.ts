import type { Env, GameInstance, PointerInfo } from '../../contract'
import { inside, under } from '../../kit/basics/geometry'
import { isRecord, list, whole } from '../../kit/basics/saved'
import { isRed, newDeck } from '../../kit/cards/deck'
import { makeRecord } from '../../kit/levels/records'
import { asTime } from '../../kit/levels/times'
import { strays } from '../../kit/play/drag'
import { loadSettings } from '../../kit/table/cfg'
import { GOLD } from '../../kit/table/colors'
import { makeUI } from '../../kit/table/panel'
import { type Cascade, makeCascade } from './cascade'
import { BAR, makePainter, STUCK, WIGGLE } from './draw'
import { arrange, CARD, dropTarget, inOrder, placeAt, STEP, spot, type Table, type TableCard } from './places'
import {
  allOpen,
  cardsAt,
  drawStock,
  findMove,
  homeMove,
  legalDest,
  type Move,
  moveCards,
  newGame,
  type Place,
  STOCK,
  smartDest,
  solved,
  timeBonus,
  undo,
} from './rules'

/** How many times the way it still has to go a card covers in a second. */
const GLIDE = 16
/** Turns a second; a turn is done at 1. */
const FLIP = 4
const DEAL_TIME = 1.4
const HINT_TIME = 1.6
/** Seconds between cards that go home by themselves. */
const AUTO_PAUSE = 0.09
/** The round ends this long after the win, or with a press once the first second is over. */
const WON_TIME = 6.5

/** Each holds a number for drawing one and one for drawing three. `bestTime` is 0 until a deal has been won. */
const COUNTS = ['played', 'won', 'bestTime', 'bestScore', 'streak'] as const

type Drag = {
  id: number
  from: Place
  cards: TableCard[]
  x0: number
  y0: number
  dx: number
  dy: number
  moved: boolean
}

function readStats(stored: unknown) {
  const read = (name: string) => list(isRecord(stored) ? stored[name] : [], 2, n => whole(n, 0))
  return Object.fromEntries(COUNTS.map(name => [name, read(name)])) as Record<(typeof COUNTS)[number], number[]>
}

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const ui = makeUI(env)
  const paint = makePainter(env, ui)
  const cfg = loadSettings(env, { draw3: 0 }, { draw3: [0, 1] })
  const { value: stats, change } = makeRecord(env, 'kstats', readStats)

  let game: Table
  let clock = 0
  /** Seconds of play; they run from the first move on. */
  let elapsed = 0
  let started = false
  let stuck = false
  /** Cards go home by themselves, the next one in `autoT` seconds. */
  let auto = false
  let autoT = 0
  let dealT = 0
  let hint: { move: Move; t: number } | undefined
  let drag: Drag | undefined
  let cascade: Cascade | undefined
  let winT = 0

  function deal() {
    const { x, y } = spot(STOCK)
    const lying = { up: false, x, y, tx: x, ty: y, delay: 0, flipT: 1, wig: 0 }
    game = newGame(env.shuffle(newDeck().map((card): TableCard => ({ ...card, ...lying }))), cfg.draw3 ? 3 : 1)
    for (const [k, card] of game.tab.flat().entries()) {
      card.delay = 0.15 + 0.035 * k
      // It begins to turn once it has left the stock.
      if (card.up) card.flipT = -FLIP * card.delay - 0.3
    }
    elapsed = winT = 0
    started = stuck = auto = false
    dealT = DEAL_TIME
    drag = hint = cascade = undefined
    arrange(game)
    env.setScore(0)
    env.setStatus(`Draw ${game.draws} — build the foundations from Ace to King`)
  }

  /** Leaves the deal: once begun, it ends the row of wins. */
  function abandon() {
    if (started && !cascade) loseStreak()
  }

  function loseStreak() {
    change(() => {
      stats.streak[cfg.draw3] = 0
    })
  }

  function newDeal() {
    abandon()
    deal()
    sfx('blip')
  }

  function markPlayed() {
    if (started) return
    started = true
    change(() => stats.played[cfg.draw3]++)
  }

  function move({ from, to }: Move, quiet = false) {
    markPlayed()
    const [card] = cardsAt(game, from)
    const turned = moveCards(game, from, to)
    if (turned) turned.flipT = 0
    if (to.type === 'found') cheer(card, to)
    if (!quiet) sfx(to.type === 'found' ? 'score' : 'blip')
    afterMove()
  }

  function cheer({ r, s }: TableCard, to: Place) {
    const at = spot(to)
    const x = at.x + CARD.w / 2
    const king = r === 13
    const colors = [isRed(s) ? '#ff8a80' : '#cfd8dc', '#fff']
    fx.burst(x, at.y + CARD.h / 2, colors, king ? 30 : 8, king ? 260 : 140, { gravity: 200, life: 0.5 })
    if (!king) return
    fx.text(x, at.y + CARD.h + 14, 'Suit complete!', GOLD, 18)
    sfx('score')
  }

  function drawCards() {
    if (cascade || auto) return
    letGo()
    hint = undefined
    const drawn = drawStock(game)
    if (!drawn) return
    markPlayed()
    for (const [k, card] of drawn.entries()) card.flipT = -0.08 * k
    sfx(drawn.length ? 'blip' : 'hit')
    afterMove()
  }

  function show() {
    letGo()
    hint = undefined
    arrange(game)
    env.setScore(game.score)
    env.setStatus(`Moves: ${game.moves}`)
  }

  function afterMove() {
    show()
    stuck = false
    if (solved(game)) return win()
    if (allOpen(game)) {
      if (!auto) startAuto(0.3)
      env.setStatus('Auto-finishing…')
      return
    }
    stuck = !findMove(game)
    if (!stuck) return
    auto = false
    sfx('die')
    env.setStatus('No moves left')
  }

  function startAuto(wait = 0) {
    if (auto || cascade) return
    letGo()
    auto = true
    autoT = wait
  }

  function autoStep() {
    const next = homeMove(game)
    if (next) {
      move(next, true)
      sfx('blip')
      return
    }
    auto = false
    afterMove()
  }

  function takeBack() {
    if (cascade || auto || !undo(game)) return
    stuck = false
    show()
    sfx('blip')
  }

  /** False when there is nothing to show. */
  function showHint(): boolean {
    if (cascade || stuck) return false
    const found = findMove(game)
    hint = found && { move: found, t: HINT_TIME }
    return !!hint
  }

  function giveUp() {
    loseStreak()
    env.gameOver('No moves left')
  }

  function win() {
    const mode = cfg.draw3
    const bonus = timeBonus(elapsed)
    const time = Math.round(elapsed)
    game.score += bonus
    env.setScore(game.score)
    auto = false
    cascade = makeCascade(game.found, env.H, env.rand)
    change(() => {
      stats.won[mode]++
      stats.streak[mode]++
      if (!stats.bestTime[mode] || time < stats.bestTime[mode]) stats.bestTime[mode] = time
      stats.bestScore[mode] = Math.max(stats.bestScore[mode], game.score)
    })
    sfx('win')
    fx.flash('#fff', 0.2)
    fx.text(env.W / 2, 260, `Time bonus +${bonus}`, GOLD)
    env.setStatus(`Solved in ${asTime(elapsed)} and ${game.moves} moves!`)
  }

  const endRound = () => env.win(`Solved in ${asTime(elapsed)}!`)

  /** Ends the open press without a move: held cards glide home. */
  function letGo() {
    drag = undefined
  }

  function press(x: number, y: number, id: number) {
    const mode = ui.segHit(BAR.draw, 2, x, y)
    const begins = inside(BAR.neu, x, y) || (mode >= 0 && mode !== cfg.draw3)
    if (begins && env.finish?.()) return
    if (cascade) {
      if (winT > 1) endRound()
      return
    }
    if (stuck) {
      const button = under(STUCK, x, y)
      if (button) ({ undo: takeBack, neu: newDeal, quit: giveUp })[button]()
      return
    }
    if (mode >= 0) {
      if (mode === cfg.draw3) return
      abandon()
      cfg.draw3 = mode
      env.save('cfg', cfg)
      deal()
      sfx('blip')
    } else if (inside(BAR.undo, x, y)) takeBack()
    else if (inside(BAR.neu, x, y)) newDeal()
    else if (inside(BAR.hint, x, y)) sfx(showHint() ? 'blip' : 'hit')
    else if (inside(BAR.auto, x, y)) startAuto()
    else if (!auto && dealT <= 0) grab(x, y, id)
  }

  function grab(x: number, y: number, id: number) {
    const from = placeAt(game, x, y)
    if (from === STOCK) return drawCards()
    const cards = from ? cardsAt(game, from) : []
    if (!from || !cards.length) return
    drag = { id, from, cards, x0: x, y0: y, dx: x - cards[0].x, dy: y - cards[0].y, moved: false }
  }

  function carry(held: Drag, x: number, y: number, e: PointerInfo) {
    held.moved ||= strays(x - held.x0, y - held.y0, e)
    if (!held.moved) return
    for (const [k, card] of held.cards.entries()) {
      card.x = x - held.dx
      card.y = y - held.dy + STEP * k
    }
  }

  function release({ from, cards, moved }: Drag) {
    const to = moved ? landing() : smartDest(game, from)
    letGo()
    if (to) return move({ from, to })
    if (!moved) cards[0].wig = WIGGLE
    sfx('hit')
  }

  /** Where the cards in the hand would go. */
  function landing(): Place | undefined {
    if (!drag?.moved) return undefined
    const to = dropTarget(game, drag.cards[0])
    return to && legalDest(game, drag.from, to) ? to : undefined
  }

  function moveAll(dt: number) {
    const part = Math.min(1, GLIDE * dt)
    const glide = (at: number, target: number) => (Math.abs(target - at) < 0.5 ? target : at + (target - at) * part)
    for (const card of inOrder(game)) {
      card.delay -= dt
      card.wig -= dt
      card.flipT = Math.min(1, card.flipT + FLIP * dt)
      if (card.delay > 0 || (drag?.moved && drag.cards.includes(card))) continue
      card.x = glide(card.x, card.tx)
      card.y = glide(card.y, card.ty)
    }
  }

  function record(): string {
    const [played, won, best, streak] = [stats.played, stats.won, stats.bestTime, stats.streak].map(n => n[cfg.draw3])
    return `Won ${won}/${played}${best ? ` · best ${asTime(best)}` : ''}${streak ? ` · streak ${streak}` : ''}`
  }

  deal()

  return {
    update(dt) {
      clock += dt
      dealT -= dt
      if (started && !cascade && !stuck) elapsed += dt
      moveAll(dt)
      if (hint && (hint.t -= dt) <= 0) hint = undefined
      if (auto && (autoT -= dt) <= 0) {
        autoT = AUTO_PAUSE
        autoStep()
      }
      if (!cascade) return
      winT += dt
      cascade.step(dt)
      if (winT > WON_TIME) endRound()
    },

    draw() {
      const held = drag?.moved ? drag.cards : []
      const time = asTime(elapsed)
      paint(game, { clock, time, record: record(), stuck, hint: hint?.move, held, landing: landing(), cascade, winT })
    },

    pointer(type, x, y, e) {
      const { pointerId = 0, lost } = e
      ui.follow(type, x, y, e)
      if (type === 'down') {
        // A second finger takes no card out of the first one's hand.
        if (!drag) press(x, y, pointerId)
      } else if (drag?.id === pointerId) {
        carry(drag, x, y, e)
        if (type === 'up') lost ? letGo() : release(drag)
      }
    },

    key(code, down, { repeat }) {
      if (!down) return
      if (code === 'KeyU' || code === 'KeyZ' || code === 'Backspace') takeBack()
      else if (repeat) return
      else if (code === 'Space' || code === 'KeyD') drawCards()
      else if (code === 'KeyH') showHint()
      else if (code === 'KeyA') startAuto()
    },
    decided: () => !!cascade || auto,
  }
}

Arcade.register({
  id: 'klondike',
  title: 'Klondike Solitaire',
  category: 'Board & Card',
  icon: '🂡',
  color: '#16a085',
  description: 'The classic patience game, draw-1 or draw-3. Build all four suits up from Ace to King.',
  controls:
    'Tap a card to send it to the best spot, or drag it. Tap the stock to draw. Hint, Undo and Auto-finish on the top bar.',
  startScreen: false,
  create,
})
