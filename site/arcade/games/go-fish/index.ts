import type { Env, GameInstance } from '../../contract'
import { boxPath, type Ctx, stops } from '../../kit/basics/draw'
import { plural, TAU } from '../../kit/basics/number'
import { newDeck, RANKS } from '../../kit/cards/deck'
import { type Look, type MatchCfg, type MatchTable, makeMatch, NAMES, type Spot } from '../../kit/cards/match'
import type { Sprite } from '../../kit/cards/table'
import { GOLD, GREEN } from '../../kit/table/colors'
import { aiChoose, forget, type Memory, remember } from './computer'
import { ask, fish, type Game, give, isOver, makeBooks, newGame, targets, totalBooks } from './rules'

type Cfg = MatchCfg & { opp: number }

const POND = { x: 400, y: 285, rx: 150, ry: 88 }
/** Seconds that a card given to the human glows. */
const GLOW = 1.6
const BLUE = '56,225,255'
const YELLOW = '255,224,102'

const WORDS: Record<number, string> = { 1: 'Ace', 11: 'Jack', 12: 'Queen', 13: 'King' }
const COUNTS = ['no', 'one', 'two', 'three']
/** "Aces", "7s"; for one card "Ace", "7". */
const rankWord = (r: number, count = 2) => (WORDS[r] ?? r) + (count === 1 ? '' : 's')

function create(env: Env): GameInstance {
  const { ctx, fx } = env
  let game: Game<Sprite> = newGame([], [])
  let mem: Memory = []
  /** The rank that the human wants to ask for; 0 for none. */
  let selRank = 0
  /** What the player who is about to fish has asked for; 0 when fishing without a question. */
  let fishRank = 0

  const match: MatchTable<'turn' | 'fish', Cfg> = makeMatch(env, {
    felt: '#2a6a52',
    back: '#1a6b8f',
    spread: { bottom: 640, top: 260, side: 200 },
    cfg: { diff: 1, opp: 2 },
    setupText: 'Go Fish — pick opponents and deal',
    title: '🐟 Go Fish',
    rules: () => 'Collect books of four · most books wins',
    fan: [0, 1, 2, 3].map(s => ({ r: 7, s })),
    order: (a, b) => a.r - b.r || a.s - b.s,
    talk: {
      time: 2,
      each: true,
      at: p => (p ? undefined : { x: 400, y: 395 }),
    },

    start,
    ready() {
      for (const p of match.hands.keys()) layBooks(p)
      match.phase = 'turn'
    },
    play: takeTurn,
    tap,
    key(code) {
      if (match.phase === 'fish' && match.idle() && (code === 'Enter' || code === 'Space')) goFishing(0)
    },

    look,
    raise: card => (card.r === selRank ? 22 : 0),
    plateLine(p) {
      const books = game.books[p].length
      return `${plural(books, 'book')} · ${plural(match.hands[p].length, 'card')}`
    },
    info: () => `${totalBooks(game)} / 13 books`,
    // Once the pond is empty, the match may end before the human's next turn.
    settled: () => !game.pond.length && !(yourTurn() && match.hands[0].length),
    drawUnder: drawPond,
    drawOver,
  })

  function start() {
    selRank = fishRank = 0
    const each = match.n === 2 ? 7 : 5
    const pond = match.deal(newDeck(), each, { ...POND, scale: 0.8 }, 0.1, 0.06)
    game = newGame(match.hands, pond)
    mem = match.hands.map(() => [])
    for (const [i, card] of pond.entries()) {
      const { x, y } = pondSpot()
      const delay = 0.1 + 0.06 * each * match.n + 0.01 * i
      match.table.move(card, x, y, { scale: 0.8, face: false, rot: env.rand(0, 6.28), z: 10 + i, delay })
    }
    match.turn = 0
  }

  function pondSpot(): Spot {
    const angle = env.rand(0, TAU)
    const far = Math.sqrt(env.rand(0, 1))
    return { x: POND.x + 95 * far * Math.cos(angle), y: POND.y + 50 * far * Math.sin(angle) }
  }

  function takeTurn() {
    if (match.phase === 'fish') return match.table.status('Go fish! Tap the pond to draw')
    if (isOver(game)) return finish()
    const p = match.turn
    if (!match.hands[p].length) {
      if (!draw(p)) return endTurn()
      match.say(p, p ? 'Empty hand — draws' : 'Empty hand — you draw')
      goOn(p, 0.35)
    } else if (!targets(game, p).length) {
      if (game.pond.length) match.wait(0.3, () => goFishing(p))
      else endTurn()
    } else if (p) {
      match.think(0.8, () => {
        const { q, r } = aiChoose(game, mem, p, match.cfg.diff, env)
        question(p, q, r)
      })
    } else {
      match.table.status(
        selRank ? `Tap an opponent to ask for ${rankWord(selRank)}` : 'Your turn — tap a card to choose a rank',
      )
    }
  }

  function endTurn() {
    match.turn = (match.turn + 1) % match.n
    match.phase = 'turn'
  }

  /** Once the table is at rest, p lays down books and has another turn, or the next player has. */
  function goOn(p: number, t: number, again = true) {
    match.wait(t, () => {
      layBooks(p)
      match.layout(p)
      if (again) match.phase = 'turn'
      else endTurn()
    })
  }

  function question(p: number, q: number, r: number) {
    const cards = ask(game, p, q, r)
    remember(mem, game, match.cfg.diff, env)
    match.say(p, `${NAMES[q]}, ${p ? '' : 'got '}any ${rankWord(r)}?`)
    selRank = 0
    match.layout(0)
    match.wait(0.9, () => (cards.length ? handOver(p, q, r, cards) : refuse(p, q, r)))
  }

  function handOver(p: number, q: number, r: number, cards: Sprite[]) {
    give(game, p, q, cards)
    forget(mem, r, q)
    match.layout(p, true)
    match.layout(q)
    for (const card of cards) card.z = 950
    match.say(q, `${q ? 'Yes!' : 'Here —'} ${COUNTS[cards.length]} ${rankWord(r, cards.length)}`)
    if (p === 0) {
      match.glow(cards, GLOW)
      env.addScore(2 * cards.length)
    }
    env.sfx(p ? 'hit' : 'score')
    goOn(p, 0.35)
  }

  function refuse(p: number, q: number, r: number) {
    match.say(q, 'Go fish! 🐟')
    env.sfx('jump')
    if (!game.pond.length) {
      match.wait(0.6, () => {
        match.say(p, 'The pond is empty')
        endTurn()
      })
      return
    }
    fishRank = r
    if (p) match.wait(0.7, () => goFishing(p))
    else match.phase = 'fish'
  }

  /** p's new card, if the pond has one. */
  function draw(p: number): Sprite | undefined {
    const card = fish(game, p, env.randInt)
    if (!card) return undefined
    match.layout(p, true)
    if (p === 0) match.glow([card], GLOW)
    env.sfx('blip')
    return card
  }

  function goFishing(p: number) {
    const card = draw(p)
    const lucky = !!card && card.r === fishRank
    fishRank = 0
    if (lucky) {
      match.say(p, p ? 'Lucky catch!' : `Lucky catch — ${card.r === 1 || card.r === 8 ? 'an' : 'a'} ${RANKS[card.r]}!`)
      fx.burst(card.x, card.y, [GOLD, '#9be7ff', '#fff'], 18, 180)
      if (p === 0) env.addScore(5)
    }
    goOn(p, 0.4, lucky)
  }

  function layBooks(p: number) {
    for (const four of makeBooks(game, p)) {
      const [{ r }] = four
      const count = game.books[p].length
      const { x, y } = bookPos(p, game.books[p].indexOf(r))
      for (const [i, card] of four.entries()) {
        match.table.move(card, x, y - 1.5 * i, {
          face: true,
          scale: 0.48,
          rot: 0,
          z: 700 + 4 * count + i,
          delay: 0.05 * i,
        })
      }
      forget(mem, r)
      fx.burst(x, y, p ? ['#5dade2', '#aed6f1', '#fff'] : [GOLD, GREEN, '#fff'], 24, 200)
      fx.text(x, y - 30, `Book of ${rankWord(r)}!`, '#ffe3b0', 18)
      env.sfx('score')
      if (p === 0) env.addScore(10)
      if (selRank === r) selRank = 0
      match.layout(p)
    }
  }

  function bookPos(p: number, i: number): Spot {
    return {
      bottom: { x: 580 + 15 * i, y: 440 },
      top: { x: 250 + 15 * i, y: 122 },
      left: { x: 125, y: 190 + 15 * i },
      right: { x: 675, y: 190 + 15 * i },
    }[match.seat(p)]
  }

  function finish() {
    const counts = game.books.map(books => books.length)
    const most = Math.max(...counts)
    const winner = counts.indexOf(most)
    if (winner) {
      match.finish('loss', {
        title: `${NAMES[winner]} wins`,
        sub: `${most} books to your ${counts[0]}`,
        text: `${NAMES[winner]} wins with ${most} books`,
        shake: false,
      })
    } else if (counts.lastIndexOf(most)) {
      match.finish('draw', { title: "It's a tie!", sub: `${most} books each`, text: 'Draw' })
    } else {
      match.finish('win', {
        title: 'You win!',
        sub: `${most} books`,
        text: `You win with ${most} books!`,
        points: 100 * (match.cfg.diff + 1) + 20 * (match.n - 2),
      })
    }
  }

  // Input

  /** May the human choose and ask now? */
  const yourTurn = () => match.phase === 'turn' && match.turn === 0 && match.idle()

  function tap(x: number, y: number) {
    if (match.phase === 'fish') {
      if (match.idle() && Math.abs(x - POND.x) <= 130 && Math.abs(y - POND.y) <= 80) goFishing(0)
      return
    }
    if (!yourTurn()) return
    const card = match.table.hit(match.hands[0], match.art, x, y)
    if (card) {
      selRank = selRank === card.r ? 0 : card.r
      env.sfx('blip')
      match.layout(0)
    } else if (selRank) {
      const q = targets(game, 0).find(other => plateHit(other, x, y))
      if (q) question(0, q, selRank)
    }
  }

  /** Is the point on the player's name plate or cards? */
  function plateHit(q: number, x: number, y: number): boolean {
    const plate = match.plateAt(q)
    const near = (px: number, py: number, rx: number, ry: number) => Math.abs(x - px) <= rx && Math.abs(y - py) <= ry
    return near(plate.x, plate.y, 72, 22) || match.hands[q].some(({ tx, ty }) => near(tx, ty, 28, 34))
  }

  // Drawing

  function look(card: Sprite): Look | undefined {
    if (selRank) return { sel: card.r === selRank }
    return yourTurn() ? { lit: true } : undefined
  }

  function pondEllipse(ctx: Ctx, x: number, y: number, rx: number, ry: number) {
    ctx.beginPath()
    ctx.ellipse(x, y, rx, ry, 0, 0, TAU)
  }

  function drawPond() {
    const { x, y, rx, ry } = POND
    match.ui.blit('pond', x - rx, y - ry, 2 * rx, 2 * ry, c => {
      c.scale(1, ry / rx)
      c.fillStyle = stops(c.createRadialGradient(rx, rx, 10, rx, rx, rx), {
        0: 'rgba(70,170,215,0.75)',
        0.75: 'rgba(35,115,165,0.6)',
        1: 'rgba(25,90,140,0)',
      })
      c.fillRect(0, 0, 2 * rx, 2 * rx)
    })
    ctx.lineWidth = 2
    for (let i = 0; i < 3; i++) {
      const t = (match.clock / 4 + i / 3) % 1
      ctx.strokeStyle = `rgba(200,240,255,${(0.4 * (1 - t)).toFixed(3)})`
      pondEllipse(ctx, x, y, 40 + 110 * t, 22 + 64 * t)
      ctx.stroke()
    }
  }

  function drawOver() {
    const pulse = (0.6 + 0.4 * Math.sin(6 * match.clock)).toFixed(2)
    env.text(`${game.pond.length} in the pond`, POND.x, POND.y + 100, 13, 'rgba(255,255,255,0.65)')
    ctx.lineWidth = 4
    if (match.phase === 'fish') {
      ctx.strokeStyle = `rgba(${YELLOW},${pulse})`
      pondEllipse(ctx, POND.x, POND.y, POND.rx, POND.ry)
      ctx.stroke()
      env.text('Tap the pond to fish!', POND.x, POND.y - 100, 18, '#ffe066')
    } else if (selRank && yourTurn()) {
      ctx.strokeStyle = `rgba(${BLUE},${pulse})`
      for (const q of targets(game, 0)) {
        const { x, y } = match.plateAt(q)
        boxPath(ctx, x - 75, y - 23, 150, 46, 12)
        ctx.stroke()
        const top = match.seat(q) === 'top'
        env.text('Ask ▸', top ? x - 45 : x, top ? y + 36 : y - 34, 15, `rgb(${BLUE})`)
      }
    }
  }

  return match.instance
}

Arcade.register({
  id: 'go-fish',
  title: 'Go Fish',
  category: 'Board & Card',
  icon: '🐟',
  color: '#2e86c1',
  description:
    'Ask your opponents for cards to collect books of four. Guess wrong and you go fish in the pond! Most books wins. Play 1–3 computer opponents who remember what you ask for.',
  controls:
    'Tap a card to pick its rank, then tap an opponent to ask for it. When told "Go fish!", tap the pond to draw. ☰ returns to the menu.',
  startScreen: false,
  create,
})
