import type { Env, GameInstance } from '../../contract'
import { cardName, isRed, newDeck } from '../../kit/cards/deck'
import type { PileCard } from '../../kit/cards/piles'
import { makeSolitaire, type SolitaireTable } from '../../kit/cards/solitaire'
import { GOLD, GREEN, SOFT } from '../../kit/table/colors'
import { makeSetup } from '../../kit/table/setup'
import { makeCounts } from '../../kit/table/stats'
import { drawFelt, drawInfo, drawPlaces, drawTitle } from './draw'
import { arrange, CARD, dropTarget, placeAt, ROW, STOCK, stockX } from './places'
import {
  allOpen,
  bestDest,
  canDeal,
  canMove,
  clearRun,
  dealRow,
  findJoin,
  findMoves,
  type Game,
  moveRun,
  newGame,
  points,
  RUNS,
  type Run,
  runAt,
  wholeRun,
} from './rules'

/** By the chosen difficulty. */
const SUIT_LABEL = ['1 Suit', '2 Suits', '4 Suits']
const SUIT_SETS = [[0], [0, 1], [0, 1, 2, 3]]
const BONUS = [250, 500, 750]

const VIOLET = '#b39ddb'
/** Seconds between the moves that the game makes by itself. */
const FINISH_PAUSE = 0.14

/** `down`: the face-down cards of each column. */
type Position = Game<PileCard> & { down: number[] }

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const stats = makeCounts(env, { p: 0, w: 0, best: 0 })
  let now: Game<PileCard> = { cols: [], stock: [], found: [], moves: 0 }
  /** The difficulty of this deal: what is chosen for the next one doesn't touch it. */
  let suits = 0
  /** Everything lies open: runs of one suit join by themselves. */
  let finishing = false
  let finishT = 0

  const table: SolitaireTable<Run, Position> = makeSolitaire(env, {
    card: CARD,
    menuButton: { x: 256, y: 548, w: 92, h: 40 },
    cap: 300,
    setupStatus: 'Choose the number of suits',
    resumeStatus: () => 'Build K→A runs of one suit',
    resume: { at: { x: 300, y: 444, w: 200, h: 44 }, label: () => 'Resume game' },
    dialog: {
      sub: 'Undo, deal again, or give up this game',
      buttons: [
        ['undo', '↶ Undo'],
        ['new', 'New deal'],
        ['quit', 'Give up'],
        ['close', 'Keep looking'],
      ],
    },
    answer(id) {
      if (id === 'new') deal()
      else env.setStatus('Keep looking…')
    },
    solved: () => ({
      title: 'Solved!',
      sub: `All 8 runs cleared · ${SUIT_LABEL[suits]}`,
      text: 'All 8 runs cleared!',
      status: `Solved! ${SUIT_LABEL[suits]}`,
    }),

    score: () => points(now),
    snapshot: () => ({
      cols: now.cols.map(col => [...col]),
      stock: [...now.stock],
      found: [...now.found],
      moves: now.moves,
      down: now.cols.map(col => col.filter(card => !card.up).length),
    }),
    restore({ down, ...position }) {
      // A move taken back still costs its point.
      now = { ...position, moves: position.moves + 1 }
      for (const [i, col] of now.cols.entries()) for (const [k, card] of col.entries()) card.up = k >= down[i]
      for (const card of now.stock) card.up = false
      finishing = false
    },
    layout: () => arrange(now),

    hit: (x, y) => placeAt(now, x, y),
    same: (a, b) => a.i === b.i && a.idx === b.idx,
    take: place => runAt(now, place),
    tap(at, from) {
      if (at !== STOCK) return !!from && move(from, at.i)
      dealNext()
      return true
    },
    send(from) {
      const to = bestDest(now, from)
      return to !== undefined && move(from, to)
    },
    drop(from, [card]) {
      const to = dropTarget(card.x, i => canMove(now, from, i))
      return to !== undefined && move(from, to)
    },
    targets: from => now.cols.flatMap((col, i) => (canMove(now, from, i) ? col.slice(-1) : [])),
    findHint() {
      const [best] = findMoves(now)
      if (best) {
        const run = runAt(now, best)
        env.setStatus(`Hint: move the ${cardName(run[0])}`)
        return { cards: [...run, ...now.cols[best.to].slice(-1)], place: { i: best.to, idx: -1 } }
      }
      if (!now.stock.length) return undefined
      env.setStatus('Hint: deal a new row')
      return { cards: [], place: STOCK }
    },
    stuck: () => !now.stock.length && !findMoves(now).length,
    auto(dt, moving) {
      if (!finishing || moving) return finishing
      finishT -= dt
      if (finishT > 0) return true
      finishT = FINISH_PAUSE
      const join = findJoin(now)
      finishing = !!join
      if (!join) return false
      env.setStatus('Auto-completing…')
      return move(join, join.to)
    },
    finishing: () => finishing,

    drawFelt: () => drawFelt(env, table.ui),
    drawMenu() {
      drawTitle(env, table.ui)
      menu.draw()
    },
    drawPlaces() {
      const from = table.source()
      const hinted = table.hintPlace?.i
      drawPlaces(env, table.art, now, to => hinted === to || (!!from && canMove(now, from, to)))
    },
    drawInfo: () => drawInfo(env, now, table.hintPlace === STOCK),
    menuTap(x, y) {
      if (menu.tap(x, y)) deal()
    },
    start: deal,
    key(code) {
      if (code === 'KeyD') dealNext()
    },
  })
  const menu = makeSetup(env, table.ui, {
    defaults: { suits: 0 },
    choices: [{ key: 'suits', names: SUIT_LABEL, at: { x: 230, y: 250, w: 340, h: 46 }, label: 'Difficulty' }],
    start: { x: 300, y: 380, w: 200, h: 52 },
    startLabel: () => (table.inGame ? '⟳ New deal' : '▶ Deal'),
    startSize: 18,
    record(cfg) {
      const { p, w, best } = stats.get(cfg.suits)
      return `Played ${p}   ·   Won ${w}   ·   Best ${best}`
    },
    recordAt: { x: 400, y: 336, size: 15, col: SOFT },
  })

  function deal() {
    suits = menu.cfg.suits
    const lying = { x: stockX(0), y: ROW, tx: 0, ty: 0, z: 0, up: false, fl: 0 }
    const deck = env.shuffle(newDeck(2, SUIT_SETS[suits]).map((card): PileCard => ({ ...card, ...lying })))
    now = newGame(deck)
    for (const col of now.cols) for (const card of col) card.delay = 0.1 + 0.022 * deck.indexOf(card)
    finishing = false
    menu.save()
    stats.add(suits, 'p')
    table.deal(deck, `Build K→A runs of one suit · ${SUIT_LABEL[suits]}`)
  }

  /** The one way for runs to move. */
  function move(from: Run, to: number): boolean {
    if (!canMove(now, from, to)) return false
    table.remember()
    moveRun(now, from, to)
    sfx('blip')
    settle()
    return true
  }

  function dealNext() {
    if (!now.stock.length) return
    if (!canDeal(now)) {
      env.setStatus('Fill every empty column before dealing')
      sfx('hit')
      fx.shake(3, 0.15)
      return
    }
    table.remember()
    for (const [i, card] of dealRow(now).entries()) card.delay = 0.04 * i
    sfx('jump')
    settle()
  }

  /** Clears whole runs, and sees whether the game is won or can finish by itself. */
  function settle() {
    arrange(now)
    for (const i of now.cols.keys()) {
      const run = wholeRun(now, i)
      if (run) clear(run, i)
    }
    table.changed()
    if (now.found.length === RUNS) win()
    else if (allOpen(now)) finishing = true
  }

  function clear(run: readonly PileCard[], i: number) {
    const { tx, ty, s } = run[run.length - 1]
    const x = tx + CARD.w / 2
    clearRun(now, i)
    for (const [k, card] of now.found.at(-1)!.entries()) card.delay = 0.03 * k
    fx.burst(x, ty + CARD.h / 2, [isRed(s) ? '#ff5a5a' : VIOLET, GOLD, '#fff'], 30, 260)
    fx.text(x, ty, '+100', GOLD, 26)
    sfx('score')
  }

  function win() {
    stats.update(suits, counts => {
      counts.best = Math.max(counts.best, points(now))
      counts.w++
    })
    env.addScore(BONUS[suits])
    finishing = false
    table.won()
    for (let k = 0; k < RUNS; k++) {
      fx.burst(80 + 90 * k, 200 + 120 * (k % 2), [GOLD, '#ff5a5a', VIOLET, GREEN], 26, 300)
    }
  }

  return table.instance
}

Arcade.register({
  id: 'spider-solitaire',
  title: 'Spider Solitaire',
  category: 'Board & Card',
  icon: '🕷️',
  color: '#5e35b1',
  description:
    'Two decks, ten columns. Build King-to-Ace runs of one suit to clear them away. Play with 1, 2 or 4 suits.',
  controls:
    'Drag runs, or tap a card then tap a column. Double-tap sends a run to its best spot. Tap the stock to deal. U = undo, H = hint.',
  startScreen: false,
  create,
})
