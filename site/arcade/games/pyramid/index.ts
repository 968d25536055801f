import type { Env, GameInstance } from '../../contract'
import { apart, nearest } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { isRed, newDeck, RANKS } from '../../kit/cards/deck'
import type { PileCard } from '../../kit/cards/piles'
import { makeSolitaire, type SolitaireTable } from '../../kit/cards/solitaire'
import { GOLD, GREEN } from '../../kit/table/colors'
import { makeSetup } from '../../kit/table/setup'
import { makeCounts } from '../../kit/table/stats'
import { drawFelt, drawTitle, lightStock } from './draw'
import { arrange, CARD, PILES, placeAt, rowTop } from './places'
import {
  available,
  canDraw,
  canRemove,
  cardAt,
  drawCard,
  type Game,
  KING,
  newGame,
  type Place,
  pairs,
  remaining,
  remove,
  solvePyramid,
  winBonus,
} from './rules'

const REDEALS = ['No redeals', '1 redeal', '2 redeals']
/** How near a card must be dropped to its partner, centre to centre. */
const REACH = 1.1 * CARD.w
/** With so few cards left, the game looks for a way to clear them by itself. */
const FINISH_AT = 14
/** Seconds before the first step of that, and between steps. */
const FINISH_WAIT = 0.3
const FINISH_PAUSE = 0.25

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const stats = makeCounts(env, { p: 0, w: 0, best: 0 })
  let now: Game<PileCard> = newGame([], 0)
  /** The redeals this deal was begun with: what is chosen for the next one doesn't touch it. */
  let agreed = 0
  /** Steps that clear the pyramid, while the game plays them. */
  let steps: number[][] | undefined
  let stepT = 0
  /** Cards in the pyramid when a way to clear it was last looked for. */
  let checked = -1

  const table: SolitaireTable<Place, Game<PileCard>> = makeSolitaire(env, {
    card: CARD,
    menuButton: { x: 238, y: 550, w: 104, h: 40 },
    cap: 300,
    setupStatus: 'Choose how many redeals',
    resumeStatus: () => 'Pair cards that total 13',
    resume: { at: { x: 300, y: 462, w: 200, h: 42 }, label: () => 'Resume game' },
    dialog: {
      sub: 'No pairs make 13 and the stock is spent',
      buttons: [
        ['undo', '↶ Undo'],
        ['new', 'New deal'],
        ['quit', 'Give up'],
      ],
    },
    answer: deal,
    solved: () => ({
      title: 'Pyramid cleared!',
      sub: `Score ${now.pts}`,
      text: 'Pyramid cleared!',
      status: 'Pyramid cleared!',
    }),
    gaveUp: saveBest,

    score: () => now.pts,
    snapshot: () => ({
      ...now,
      pyr: [...now.pyr],
      stock: [...now.stock],
      waste: [...now.waste],
      disc: [...now.disc],
    }),
    restore(position) {
      now = position
      turn()
      steps = undefined
      // Or the steps taken back would be played again at once.
      checked = remaining(now)
    },
    layout: () => arrange(now),

    hit: (x, y) => placeAt(now, x, y),
    same: (a, b) => a === b,
    take(place) {
      const card = cardAt(now, place)
      return card ? [card] : []
    },
    tap(place, selected) {
      if (place === 'disc') return false
      if (place === 'stock') draw()
      else if (!cardAt(now, place)) sfx('hit')
      else return clear([place]) || (selected !== undefined && clear([selected, place]))
      return true
    },
    drop(from, [card]) {
      if (card.r === KING) {
        const { x, y } = PILES.disc
        return Math.abs(card.x - x) < CARD.w && Math.abs(card.y - y) < CARD.h && clear([from])
      }
      const partner = nearest(partners(from), place => apart(cardAt(now, place)!, card), REACH)
      return partner !== undefined && clear([from, partner])
    },
    targets: from => partners(from).map(place => cardAt(now, place)!),
    findHint() {
      const [best] = pairs(now)
      if (!best) {
        if (!canDraw(now)) return undefined
        env.setStatus(now.stock.length ? 'Hint: draw a card' : 'Hint: redeal the waste')
        return { cards: [], place: 'stock' }
      }
      const cards = best.map(place => cardAt(now, place)!)
      env.setStatus(cards[1] ? `Hint: ${cards.map(({ r }) => RANKS[r]).join(' + ')} = 13` : 'Hint: remove the King')
      return { cards }
    },
    stuck: () => !canDraw(now) && !pairs(now).length,
    auto,
    // With few cards left a way to clear them may be found once the last ones lie still.
    finishing: () => !!steps || (remaining(now) <= FINISH_AT && remaining(now) !== checked),
    closed: () => !!steps,

    drawFelt: () => drawFelt(env, table.ui),
    drawMenu() {
      drawTitle(env, table.ui)
      menu.draw()
    },
    drawPlaces() {
      const { art, hintPlace } = table
      const label = now.left > 0 && now.waste.length ? '↻' : '✕'
      art.slot(PILES.stock.x, PILES.stock.y, label, { lit: hintPlace === 'stock' })
      art.slot(PILES.waste.x, PILES.waste.y)
      art.slot(PILES.disc.x, PILES.disc.y, '13')
    },
    drawInfo() {
      if (table.hintPlace === 'stock') lightStock(env)
      env.text(`Stock ${now.stock.length} · Redeals ${now.left}`, 268, 402, 13, '#f0e2c8')
      env.text(`Score ${now.pts}`, 690, 444, 18)
      env.text(`${remaining(now)} left`, 690, 472, 14, '#cdbfa8')
    },
    menuTap(x, y) {
      if (menu.tap(x, y)) deal()
    },
    start: deal,
    key(code) {
      if (code === 'KeyD' || code === 'Space') draw()
    },
  })
  const menu = makeSetup(env, table.ui, {
    defaults: { redeals: 2 },
    choices: [
      { key: 'redeals', names: REDEALS, at: { x: 220, y: 270, w: 360, h: 46 }, label: 'Passes through the stock' },
    ],
    start: { x: 300, y: 400, w: 200, h: 52 },
    startLabel: () => (table.inGame ? '⟳ New deal' : '▶ Deal'),
    record({ redeals }) {
      const { p, w, best } = stats.get(redeals)
      return `Played ${p}   ·   Won ${w}   ·   Best ${best}`
    },
    recordAt: { x: 400, y: 356, size: 15, col: '#f0dfe2' },
  })

  function deal() {
    const { redeals } = menu.cfg
    const { x, y } = PILES.stock
    const deck = env.shuffle(newDeck()).map((card, k): PileCard => {
      const up = k < 28
      return { ...card, x, y, tx: x, ty: y, z: 0, fl: 0, up, delay: up ? 0.08 + 0.035 * k : 0 }
    })
    now = newGame(deck, redeals)
    agreed = redeals
    steps = undefined
    checked = -1
    menu.save()
    stats.add(agreed, 'p')
    table.deal(deck, `Pair uncovered cards that total 13 · ${REDEALS[redeals]}`)
  }

  const partners = (from: Place) => available(now).filter(place => canRemove(now, [from, place]))

  /** Stock cards lie face down, those of the waste face up. */
  function turn() {
    for (const card of now.stock) card.up = false
    for (const card of now.waste) card.up = true
  }

  function draw() {
    if (!canDraw(now)) return sfx('hit')
    const redeal = !now.stock.length
    table.remember()
    drawCard(now)
    turn()
    table.changed()
    sfx(redeal ? 'jump' : 'blip')
    if (redeal) env.setStatus(`${plural(now.left, 'redeal')} left`)
  }

  /** The one way for cards to go: a king alone, or two that total 13. */
  function clear(places: readonly Place[]): boolean {
    if (!canRemove(now, places)) return false
    table.remember()
    const cards = places.map(place => cardAt(now, place)!)
    const { points, rows } = remove(now, places)
    for (const card of cards) {
      card.delay = now.disc.indexOf(card) % 2 ? 0.05 : 0
      fx.burst(card.x + CARD.w / 2, card.y + CARD.h / 2, [isRed(card.s) ? '#ff5a5a' : '#d5dde8', GOLD], 12, 180)
    }
    fx.text(cards[0].x + CARD.w / 2, cards[0].y, `+${points}`, '#fff', 20)
    for (const { row, bonus } of rows) fx.text(400, rowTop(row) + 30, `Row clear! +${bonus}`, GOLD, 22)
    sfx('score')
    table.changed()
    if (!remaining(now)) win()
    return true
  }

  function auto(dt: number, moving: boolean): boolean {
    if (steps) {
      stepT -= dt
      if (stepT > 0) return true
      stepT = FINISH_PAUSE
      const step = steps.shift()
      if (!step || !clear(step) || !steps.length) steps = undefined
      return true
    }
    const left = remaining(now)
    if (moving || left > FINISH_AT || left === checked) return false
    checked = left
    steps = solvePyramid(now)
    if (!steps) return false
    stepT = FINISH_WAIT
    env.setStatus('Auto-completing…')
    return true
  }

  function saveBest() {
    stats.update(agreed, counts => {
      counts.best = Math.max(counts.best, now.pts)
    })
  }

  function win() {
    const bonus = winBonus(now)
    now.pts += bonus
    env.setScore(now.pts)
    stats.add(agreed, 'w')
    saveBest()
    table.won()
    fx.text(400, 200, `Pyramid cleared! +${bonus}`, GOLD, 30)
    for (let k = 0; k < 6; k++) fx.burst(150 + 100 * k, 120 + 60 * (k % 2), [GOLD, '#ff8a80', GREEN, '#fff'], 26, 300)
  }

  return table.instance
}

Arcade.register({
  id: 'pyramid',
  title: 'Pyramid Solitaire',
  category: 'Board & Card',
  icon: '🔺',
  color: '#d4a017',
  description:
    'Clear the 28-card pyramid by pairing uncovered cards that add up to 13. Kings go alone; the stock and waste help out.',
  controls:
    'Tap two cards that total 13 (or drag one onto the other). Tap a King to remove it. Tap the stock to draw. U = undo, H = hint.',
  startScreen: false,
  create,
})
