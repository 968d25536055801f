/*
 * Plays numbered FreeCell deals on top of the shared solitaire table, which calls back for hits,
 * legal targets, hints and drawing. The menu hands a number to `start`, which lays out a fresh
 * `now`; from then on cards change piles through `move`, whether tapped, dragged, sent or going
 * home by themselves. After each move it looks for a win, or for columns so well ordered that the
 * rest can finish alone. Statistics are changed inside `change`.
 */
import type { Env, GameInstance } from '../../contract'
import { plural } from '../../kit/basics/number'
import { record, whole } from '../../kit/basics/saved'
import { textIn } from '../../kit/basics/text'
import { isRed } from '../../kit/cards/deck'
import type { PileCard } from '../../kit/cards/piles'
import { makeSolitaire, type SolitaireTable } from '../../kit/cards/solitaire'
import { makeRecord } from '../../kit/levels/records'
import { GOLD, GREEN } from '../../kit/table/colors'
import { drawFelt, drawPlaces } from './draw'
import { makeMenu, RESUME } from './menu'
import { arrange, CARD, COLS, FOUND, nearest, placeAt, spot } from './places'
import {
  allMoves,
  bestFor,
  cardsAt,
  dealNumbered,
  findHome,
  inOrder,
  legal,
  maxMove,
  moveCards,
  type Piles,
  type Place,
  randomDeal,
  same,
  solved,
  stacks,
} from './rules'

/** Deals played and won, wins in a row, and the numbers of the last deals won. */
const NO_STATS = { p: 0, w: 0, streak: 0, bestStreak: 0, solved: [] as unknown[] }
const SOLVED_KEPT = 300
/** Seconds between cards that go home by themselves: in play, and once nothing can go wrong any more. */
const HOME_PAUSE = 0.12
const FINISH_PAUSE = 0.07

type Position = Piles<PileCard> & { moves: number; pts: number }

function create(env: Env): GameInstance {
  const { value: stats, change } = makeRecord(env, 'stats', stored => record(stored, NO_STATS))
  // A 0 means that no deal number is stored, and a random one takes its place.
  let dealNo = whole(env.load('deal'), 0, 1) || randomDeal(env.randInt, 32000)
  let now: Position = { cols: [], cells: [], found: [], moves: 0, pts: 0 }
  /** All columns are in order: every card goes home by itself. */
  let finishing = false
  // Seconds left until the next card may go home by itself; at 0 or below it may go at once.
  let autoT = 0

  const table: SolitaireTable<Place, Position> = makeSolitaire(env, {
    card: CARD,
    menuButton: { x: 210, y: 558, w: 96, h: 38 },
    cap: 400,
    setupStatus: 'Pick a deal number',
    resumeStatus: () => `Deal #${dealNo}`,
    resume: { at: RESUME, label: () => `Resume #${dealNo}` },
    dialog: {
      sub: 'Undo, restart this deal, or give up',
      buttons: [
        ['undo', '↶ Undo'],
        ['replay', 'Restart deal'],
        ['quit', 'Give up'],
        ['close', 'Keep looking'],
      ],
    },
    // Restarting counts as a lost game and, through `start`, as one more played.
    answer(id) {
      if (id !== 'replay') return
      loseStreak()
      start(dealNo)
    },
    solved: () => ({
      title: 'Solved!',
      sub: `Deal #${dealNo} in ${now.moves} moves`,
      text: `Deal #${dealNo} solved!`,
      status: `Deal #${dealNo} solved in ${now.moves} moves`,
    }),
    gaveUp: loseStreak,

    score: () => now.pts,
    // The piles are copied but the card objects are shared, so a restored position holds the very
    // same cards, wherever they are on the screen.
    snapshot: () => ({
      ...now,
      cols: now.cols.map(col => [...col]),
      cells: [...now.cells],
      found: now.found.map(pile => [...pile]),
    }),
    // Undo must stop the automatic finish; `move` starts it again once the columns are in order.
    restore(position) {
      now = position
      finishing = false
    },
    layout: () => arrange(now),

    hit: (x, y) => placeAt(now, x, y),
    same,
    take: place => cardsAt(now, place),
    tap,
    send(from) {
      const to = bestFor(now, from)
      return !!to && move(from, to)
    },
    // The place is picked by where the first card of the run was let go. The message about the
    // limit appears only when no legal place is near and the run itself is too long.
    drop(from, cards) {
      const to = nearest(now, cards[0], place => legal(now, from, place))
      const most = maxMove(now)
      if (!to && cards.length > most) env.setStatus(`Only ${plural(most, 'card')} can move at once right now`)
      return !!to && move(from, to)
    },
    // Marks the cards that could be built on: empty columns and foundations have none to give, and
    // cells are left out.
    targets: from => [...COLS, ...FOUND].filter(to => legal(now, from, to)).flatMap(topCard),
    findHint() {
      const [best] = allMoves(now)
      return best && { cards: [...cardsAt(now, best.from), ...topCard(best.to)], place: best.to }
    },
    stuck: () => !allMoves(now).length,
    // Returns true while a pause runs or a card has just been sent, false when none can go. In
    // normal play it waits until cards stop moving; when finishing it sends the next one while
    // others are still on their way.
    auto(dt, moving) {
      autoT -= dt
      if (autoT > 0) return true
      const home = (finishing || !moving) && findHome(now, finishing)
      if (!home) return false
      move(home.from, home.to, true)
      autoT = finishing ? FINISH_PAUSE : HOME_PAUSE
      return true
    },
    finishing: () => finishing || !!findHome(now, false),

    drawFelt: () => drawFelt(env, table.ui),
    drawMenu() {
      const { p, w, streak, bestStreak } = stats
      const line = `Played ${p} · Won ${w} · Streak ${streak} (best ${bestStreak})`
      menu.draw(table.clock, table.inGame, line)
    },
    drawPlaces() {
      // A place lights up if the selected cards may go there, or if the hint points to it.
      const from = table.source()
      const { hintPlace } = table
      drawPlaces(table.art, now, to => (!!from && legal(now, from, to)) || (!!hintPlace && same(hintPlace, to)))
    },
    drawInfo() {
      // Between the cells and the foundations.
      textIn(env, 108, `Deal #${dealNo}`, 400, 46, 20)
      env.text(`Moves ${now.moves}`, 400, 74, 14, '#e8dcc4')
      // A run goes down by rank, so it never has more than 13 cards, however much room there is.
      env.text(`Max run ${Math.min(13, maxMove(now))}`, 400, 96, 13, 'rgba(255,255,255,0.55)')
      env.text(`Score ${now.pts}`, 600, 577, 15)
    },
    menuOpened: () => menu.show(dealNo, true),
    menuTap: (x, y) => menu.tap(x, y),
    menuKey: code => menu.key(code),
  })
  // The menu needs the table's `ui`, while the table's callbacks use `menu` and `topCard`; they
  // work only once `create` has got past these lines.
  const menu = makeMenu(env, table.ui, start)
  menu.show(dealNo)

  /** The card on top of a column or foundation; none on an empty one. */
  const topCard = ({ t, i }: Place) => (t === 'cell' ? [] : now[t === 'col' ? 'cols' : 'found'][i].slice(-1))

  function loseStreak() {
    change(() => {
      stats.streak = 0
    })
  }

  // A deal counts as played as soon as it is laid out, and its number is saved so that the next
  // visit offers it again.
  function start(n: number) {
    dealNo = n
    env.save('deal', n)
    change(() => stats.p++)
    // Every card starts below the middle of the bottom edge. Delays run row by row: the last of
    // the 52, row 6 in column 3, leaves after 0.05 + 0.018 · 51 ≈ 0.97 s.
    const below = { x: (env.W - CARD.w) / 2, y: env.H + 20, tx: 0, ty: 0, z: 0, up: true, fl: 0 }
    const cols = dealNumbered(n).map((col, i) =>
      col.map((card, row): PileCard => ({ ...card, ...below, delay: 0.05 + 0.018 * (8 * row + i) })),
    )
    now = { cols, cells: Array(4).fill(undefined), found: [[], [], [], []], moves: 0, pts: 0 }
    finishing = false
    autoT = 0
    table.deal(cols.flat(), `Deal #${n} · move every card to the foundations`)
  }

  /** The one way for cards to move; what moves by itself is taken back with the player's move before it. */
  function move(from: Place, to: Place, auto = false): boolean {
    // An illegal move returns false before anything is remembered or changed, so callers may
    // simply try one.
    if (!legal(now, from, to)) return false
    if (!auto) table.remember()
    // The cards of a run set off one after another: the fourth waits 0.105 s.
    for (const [k, card] of moveCards(now, from, to).entries()) card.delay = 0.035 * k
    now.moves++
    if (to.t === 'found') {
      const { x, y } = spot(to)
      now.pts += 10
      env.sfx('score')
      env.fx.burst(x + CARD.w / 2, y + CARD.h / 2, [isRed(to.i) ? '#ff5a5a' : '#d5dde8', GOLD], 10, 150)
    } else env.sfx('blip')
    table.changed()
    // The win is tested first, so the last card home does not set off the automatic finish.
    if (solved(now)) win()
    else if (!finishing && inOrder(now)) {
      finishing = true
      env.setStatus('Auto-completing…')
    }
    return true
  }

  function win() {
    // A win in 90 moves brings 500 + 120 = 620; from 150 moves on it stays at 500.
    const bonus = 500 + Math.max(0, 300 - 2 * now.moves)
    now.pts += bonus
    env.setScore(now.pts)
    change(() => {
      stats.w++
      stats.streak++
      stats.bestStreak = Math.max(stats.bestStreak, stats.streak)
      // A deal won again is not listed twice and keeps its old place; beyond 300 the oldest
      // numbers drop out.
      if (!stats.solved.includes(dealNo)) stats.solved = [...stats.solved, dealNo].slice(-SOLVED_KEPT)
    })
    table.won()
    env.fx.text(env.W / 2, 110, `+${bonus}`, GOLD, 32)
    for (const { x, y } of FOUND.map(spot)) {
      env.fx.burst(x + CARD.w / 2, y + CARD.h / 2, [GOLD, GREEN, '#fff', '#ff8a80'], 30, 320)
    }
  }

  /** A tap on where the selected cards could go. */
  function tap(at: Place, from: Place | undefined): boolean {
    if (!from || same(from, at)) return false
    // Leaves out `idx`: a tap anywhere on a column means the column as a whole.
    const to: Place = { t: at.t, i: at.i }
    if (move(from, to)) return true
    if (from.t !== 'col' || to.t !== 'col' || from.i === to.i) return false
    const cards = cardsAt(now, from)
    const [top] = topCard(to)
    // An empty target column is reported to `maxMove`, as it cannot help in passing cards along
    // when it is the goal itself.
    const most = maxMove(now, !top)
    // The message is only for runs that would fit by rank and colour but are too long; other
    // refusals stay silent.
    if (cards.length <= most || (top && !stacks(top, cards[0]))) return false
    env.setStatus(`Not enough free cells to move ${cards.length} cards (max ${most})`)
    env.sfx('hit')
    table.select()
    return true
  }

  return table.instance
}

Arcade.register({
  id: 'freecell',
  title: 'FreeCell',
  category: 'Board & Card',
  icon: '🃏',
  color: '#00897b',
  description:
    'The classic numbered deals: use four free cells to sort all 52 cards onto the foundations. Supermoves carry whole runs.',
  controls:
    'Drag cards or runs, or tap a card then tap where it goes. Double-tap sends a card home. U = undo, H = hint.',
  startScreen: false,
  create,
})
