/**
 * The frame of the card games against one to three computer players (hearts, crazy eights, go fish): seats, hands, paced
 * turns, speech, setup screen, summary and the end of the match. A game describes itself in a `Match` and gives back
 * `match.instance`. While cards move or an action waits, nothing of the rules runs; `play` is called when all is at rest.
 */
import type { Env, GameInstance, KeyInfo, PointerInfo, PointerKind } from '../../contract'
import { disc } from '../basics/draw'
import { inside, nearest, type Rect, rectDistance } from '../basics/geometry'
import { textIn } from '../basics/text'
import { FINGERTIP } from '../play/touches'
import { GOLD, GREEN, GREY, RED } from '../table/colors'
import type { Banner } from '../table/ending'
import { makeUI } from '../table/panel'
import { type Choice, makeSetup } from '../table/setup'
import { makeStats } from '../table/stats'
import { NORMAL_NAMES } from '../table/strengths'
import type { Card } from './deck'
import { makeCards } from './glyph'
import { makeTable, type Sprite } from './table'

/** `opp`: the number of opponents, where it can be chosen; three otherwise. */
export type MatchCfg = { diff: number; opp?: number }
/** The phases of the frame; the others are the game's. In "wait" an action of the table's queue is due. */
export type FramePhase = 'menu' | 'deal' | 'wait' | 'summary' | 'over'
const FRAME_PHASES: readonly string[] = ['menu', 'deal', 'wait', 'summary', 'over'] satisfies FramePhase[]
export type Look = Pick<Sprite, 'lit' | 'sel' | 'dim'>
export type Spot = { x: number; y: number }

export type Summary = {
  panel: Rect
  title: string
  /** A second line, in gold. */
  note?: string
  /** Where the columns stand, and their heads. */
  columns: readonly { x: number; head: string }[]
  headY: number
  /** One a player: the name with what is added to it, and the figures. */
  rows: readonly { name: string; col?: string; figures: readonly { text: string; col?: string }[] }[]
  rowY: number
  buttonY: number
  button: string
}

export type Match<Cfg extends MatchCfg> = {
  felt: string
  back: string
  /** Widest spread of a whole hand at the bottom, at the top and at the sides, in pixels. */
  spread: { bottom: number; top: number; side: number }

  /** The setup screen, with cards fanned over its panel. */
  cfg: Cfg
  setupText: string
  title: string
  rules(cfg: Cfg): string
  fan: readonly Card[]

  /** The order of a sorted hand. */
  order(a: Card, b: Card): number
  /** Seconds that words stay, and whether every speaker keeps words of their own (else there is one message). */
  talk: { time: number; each?: true; at?(p: number): Spot | undefined }

  /** A match begins: `scores` are 0, the seats are set. Deals. */
  start(): void
  /** The dealt cards have come to rest. */
  ready(): void
  /** In a phase of the game's own, with everything at rest: lets a computer player act or tells the human what to do. */
  play(): void
  /** A tap on the table, in a phase of the game's own. */
  tap(x: number, y: number): void
  key?(code: string): void

  /** How a card of the human's hand looks now, and how far it stands up; nothing for the usual look. */
  look(card: Sprite): Look | undefined
  raise?(card: Sprite): number
  plateLine(p: number): string
  /** Is the player whose turn it is shown so? Yes unless given. */
  active?(): boolean
  info(): string
  /** Marks under the cards (also behind the setup screen's fan) and over them; panels over the bubbles. */
  drawUnder?(menu: boolean): void
  drawOver?(): void
  drawPanels?(): void
  summary?(): Summary
  /** The summary was read: deals again or ends the match. */
  next?(): void
  /** Does the match end with the summary that is up? */
  isLast?(): boolean
  /** Does the round play itself to its end, without a say of the human's? */
  settled(): boolean
}

/** Write the type at the variable: the game's functions speak of the table before it is there. */
export type MatchTable<Phase extends string, Cfg extends MatchCfg> = ReturnType<typeof makeMatch<Phase, Cfg>>

export const NAMES = ['You', 'Ada', 'Bix', 'Cleo']
const COLS = ['#5dade2', '#f5b041', '#af7ac5', '#58d68d']
const CW = 64
const CH = 90
const MENU = { x: 24, y: 22, w: 80, h: 32 }
/** The setup screen without and with the choice of opponents. The cards of the fan turn by `step`, `rise` below them. */
const SCREENS = [
  {
    fan: { step: 0.2, y: 210, rise: 60 },
    panel: { y: 250, h: 250, a: 0.78 },
    diff: { x: 250, y: 318, w: 300, h: 44 },
    deal: { x: 320, y: 420, w: 160, h: 50 },
    recordY: 392,
  },
  {
    fan: { step: 0.22, y: 200, rise: 50 },
    panel: { y: 230, h: 290, a: 0.8 },
    diff: { x: 250, y: 300, w: 300, h: 42 },
    deal: { x: 320, y: 440, w: 160, h: 48 },
    recordY: 420,
  },
]
const OPPONENTS = { x: 250, y: 356, w: 300, h: 42 }
/** How far a card stands up that a finger has picked and not yet played. */
const RAISED = 18
/** Seconds that a summary stays up before a press may clear it. */
const READ_TIME = 0.5
/** Seconds after which a match's last summary makes way for the result by itself. */
const LAST_TIME = 30
/** Seconds from the decision to the end of the round. */
const END_TIME = 2.2

type Seat = 'bottom' | 'left' | 'top' | 'right'
const SEATS: Record<number, readonly Seat[]> = {
  2: ['bottom', 'top'],
  3: ['bottom', 'left', 'right'],
  4: ['bottom', 'left', 'top', 'right'],
}
/** The middle of each seat's name plate. */
const PLATE: Record<Seat, Spot> = {
  bottom: { x: 100, y: 440 },
  left: { x: 100, y: 128 },
  top: { x: 615, y: 58 },
  right: { x: 700, y: 128 },
}

/** What the statistics keep apart. */
const setupKey = ({ diff, opp }: MatchCfg) => (opp ? `${opp + 1}p${diff}` : `d${diff}`)

export function makeMatch<Phase extends string, Cfg extends MatchCfg>(env: Env, game: Match<Cfg>) {
  const { ctx } = env
  const ui = makeUI(env)
  const art = makeCards(env, { w: CW, h: CH, back: game.back })
  const table = makeTable(env, ui, game.felt)
  const stats = makeStats(env)
  const screen = SCREENS['opp' in game.cfg ? 1 : 0]
  const choices: Choice<Cfg>[] = [{ key: 'diff', at: screen.diff, names: NORMAL_NAMES }]
  if ('opp' in game.cfg) {
    choices.push({ key: 'opp', at: OPPONENTS, names: ['1 opponent', '2', '3'], values: [1, 2, 3], col: '#5dade2' })
  }
  const setup = makeSetup(env, ui, {
    defaults: game.cfg,
    choices,
    start: screen.deal,
    startLabel: () => 'Deal ▶',
    startSize: 19,
    record(cfg) {
      const { w, l, d } = stats.get(setupKey(cfg))
      const diff = NORMAL_NAMES[cfg.diff]
      const rivals = cfg.opp ? `${diff}, ${cfg.opp} AI` : `vs ${diff}`
      return `${rivals}:  ${w} won · ${l} lost${d ? ` · ${d} tied` : ''}`
    },
    recordAt: { x: 400, y: screen.recordY },
  })

  // Left by a hand or another version: without that choice there are always three.
  if (!('opp' in game.cfg)) delete setup.cfg.opp

  let messages: { t: number; p: number; words: string }[] = []
  let banner: (Banner & { t: number }) | undefined
  /** Until when a card that the human was given glows. */
  let fresh = new Map<Sprite, number>()
  /** Was the last press a finger's? */
  let touched = false
  let raised: Sprite | undefined
  /** Seconds since the summary came up. */
  let shown = 0

  const match = {
    ui,
    art,
    table,
    cfg: setup.cfg,
    phase: 'menu' as Phase | FramePhase,
    /** Number of players; 0 is the human. */
    n: 4,
    turn: 0,
    scores: [] as number[],
    hands: [] as Sprite[][],
    clock: 0,

    plateAt: (p: number) => PLATE[seat(p)],
    seat,
    /** Is the table at rest, so that a tap may play? */
    idle: () => !table.busy && !table.queue.length,

    /**
     * Shuffles the deck, puts it on the table at `from` and deals `each` cards to every player in turn, one every `step`
     * seconds. Gives back the rest, whose last card is its top. A deck without a rest is dealt from its first card on.
     */
    deal(deck: Card[], each: number, from: Spot & { scale: number }, base: number, step: number): Sprite[] {
      table.clear()
      messages = []
      fresh = new Map()
      const pile = env.shuffle(deck).map(card => table.add(card, from.x, from.y, { scale: from.scale }))
      const dealt = pile.splice(-each * match.n)
      if (pile.length) dealt.reverse()
      match.hands = Array.from({ length: match.n }, (_, p) => dealt.filter((_, k) => k % match.n === p))
      for (let p = 0; p < match.n; p++) match.layout(p, true)
      for (const [k, card] of dealt.entries()) card.delay = base + step * k
      match.phase = 'deal'
      env.sfx('blip')
      table.status('Dealing…')
      return pile
    },

    /** Lets the cards of a hand glide to their places; after every change of the hand. */
    layout(p: number, sorted = false) {
      const hand = match.hands[p]
      const side = seat(p)
      if (p === 0) raised = undefined
      if (sorted) hand.sort(game.order)
      const { bottom, top, side: upright } = game.spread
      const gap = (widest: number, all: number) => Math.min(widest, all / Math.max(1, hand.length - 1))
      for (const [i, card] of hand.entries()) {
        const at = i - (hand.length - 1) / 2
        if (side === 'bottom') {
          const y = 520 - (game.raise?.(card) ?? 0)
          table.move(card, 400 + at * gap(46, bottom), y, { scale: 1, rot: 0, face: true, z: 500 + i })
        } else if (side === 'top') {
          table.move(card, 400 + at * gap(17, top), 60, { scale: 0.6, rot: 0, face: false, z: 200 + i })
        } else {
          const left = side === 'left'
          const o = { scale: 0.6, rot: Math.PI / 2, face: false, z: (left ? 100 : 300) + i }
          table.move(card, left ? 58 : 742, 300 + at * gap(15, upright), o)
        }
      }
    },

    /**
     * The card of the human's hand that a press means, where one of the `playable` is played at once and for good. A
     * finger gets the nearest of them. It isn't sure while it lies beside the card or others are as near: then the card
     * is raised, and the next tap plays it.
     */
    aim(playable: readonly Sprite[], x: number, y: number): { card?: Sprite; sure: boolean } {
      const [hand] = match.hands
      const far = (card: Sprite) => rectDistance(x, y, shownPart(hand, card))
      const near = touched && nearest(playable, far, FINGERTIP)
      if (!near) {
        raised = undefined
        return { card: table.hit(hand, art, x, y), sure: true }
      }
      const alone = !playable.some(card => card !== near && far(card) <= FINGERTIP)
      const sure = near === raised || (alone && far(near) === 0)
      if (!sure) env.sfx('blip')
      raised = near
      return { card: near, sure }
    },

    /** Cards that the human was just given glow for some seconds. */
    glow(cards: readonly Sprite[], seconds: number) {
      for (const card of cards) fresh.set(card, match.clock + seconds)
    },

    /** Words of a player, or of the table itself (−1). */
    say(p: number, words: string) {
      messages = game.talk.each ? messages.filter(message => message.p !== p) : []
      messages.push({ t: match.clock, p, words })
    },

    /** Once the table is at rest, `fn` follows after `t` seconds; it sets the next phase. */
    wait(t: number, fn: () => void) {
      match.phase = 'wait'
      table.after(t, fn)
    },

    /** The computer player whose turn it is thinks for `t` seconds and moves, in the phase that holds now. */
    think(t: number, move: () => void) {
      const { phase } = match
      table.status(`${NAMES[match.turn]} is thinking…`)
      match.wait(t, () => {
        match.phase = phase
        move()
      })
    },

    /** The match is decided. `points` are paid for a win, `text` ends the round. */
    finish(
      outcome: 'win' | 'draw' | 'loss',
      { title, sub, text, points = 0, shake = true }: Banner & { text: string; points?: number; shake?: boolean },
    ) {
      match.phase = 'over'
      stats.add(setupKey(match.cfg), outcome === 'win' ? 'w' : outcome === 'draw' ? 'd' : 'l')
      if (outcome === 'win') {
        env.addScore(points)
        env.fx.flash('#fff', 0.15)
        env.fx.burst(400, 300, [GOLD, GREEN, '#fff', '#5dade2'], 80, 380)
        env.sfx('win')
      } else if (outcome === 'loss') {
        env.sfx('die')
        if (shake) env.fx.shake(6, 0.3)
      }
      banner = { title, sub, col: { win: GREEN, draw: GREY, loss: RED }[outcome], t: match.clock }
      table.status(title)
      table.after(END_TIME, () => (outcome === 'win' ? env.win(text) : env.gameOver(text)))
    },

    instance: { update, draw, pointer, key, decided } satisfies GameInstance,
  }

  function seat(p: number): Seat {
    return SEATS[match.n][p]
  }

  function read() {
    if (shown > READ_TIME) game.next?.()
  }

  function decided(): boolean {
    const { phase } = match
    if (phase === 'summary') return !!game.isLast?.()
    return phase === 'over' || (phase !== 'menu' && phase !== 'deal' && game.settled())
  }

  /** What the next card of the hand leaves free. */
  function shownPart(hand: readonly Sprite[], card: Sprite): Rect {
    const next = hand[hand.indexOf(card) + 1]
    return { x: card.tx - CW / 2, y: card.ty - CH / 2, w: next ? next.tx - card.tx : CW, h: CH }
  }

  /** Is it a phase of the game's own? */
  const inPlay = () => !FRAME_PHASES.includes(match.phase)

  function start() {
    setup.save()
    match.n = (match.cfg.opp ?? 3) + 1
    match.scores = Array(match.n).fill(0)
    banner = undefined
    game.start()
  }

  function update(dt: number) {
    match.clock += dt
    shown = match.phase === 'summary' ? shown + dt : 0
    if (match.phase === 'menu') table.status(game.setupText)
    else if (table.step(dt) || table.tick(dt)) return
    else if (match.phase === 'deal') game.ready()
    else if (inPlay()) game.play()
    else if (shown > LAST_TIME && decided()) game.next?.()
  }

  function pointer(type: PointerKind, x: number, y: number, e: PointerInfo) {
    ui.follow(type, x, y, e)
    touched = e.pointerType === 'touch'
    if (type !== 'down') return
    if (match.phase === 'menu') {
      if (!setup.tap(x, y)) return
      env.sfx('score')
      start()
    } else if (inside(MENU, x, y)) {
      if (env.finish?.() || match.phase === 'over') return
      table.clear()
      match.phase = 'menu'
    } else if (match.phase === 'summary') read()
    else if (inPlay()) game.tap(x, y)
  }

  function key(code: string, down: boolean, e: KeyInfo) {
    if (!down || e.repeat || match.phase === 'over') return
    const go = code === 'Enter' || code === 'Space'
    if (match.phase === 'menu') {
      if (go) start()
    } else if (match.phase === 'summary') {
      if (go) read()
    } else if (inPlay()) game.key?.(code)
  }

  // Drawing

  function draw() {
    table.bg()
    game.drawUnder?.(match.phase === 'menu')
    if (match.phase === 'menu') return drawMenu()
    drawPlates()
    markCards()
    table.draw(art)
    game.drawOver?.()
    ui.button(MENU, '☰ Menu', { size: 13 })
    env.text(game.info(), 118, 38, 13, 'rgba(255,255,255,0.55)', 'left')
    drawMessages()
    game.drawPanels?.()
    if (match.phase === 'summary' && game.summary) drawSummary(game.summary())
    if (banner) ui.banner(banner.title, banner.sub, banner.col, match.clock - banner.t)
  }

  function drawMenu() {
    const { title, rules } = game
    const { fan, panel } = screen
    for (const [i, card] of game.fan.entries()) {
      ctx.save()
      ctx.translate(400, fan.y)
      ctx.rotate((i - (game.fan.length - 1) / 2) * fan.step)
      art.draw(-CW / 2, -fan.rise - CH / 2, card)
      ctx.restore()
    }
    ui.panel(200, panel.y, 400, panel.h, panel.a)
    env.text(title, 400, panel.y + 26, 26, '#ffe3b0')
    textIn(env, 376, rules(match.cfg), 400, panel.y + 52, 13, '#cfd8ea')
    setup.draw()
  }

  function drawPlates() {
    const playing =
      match.phase !== 'deal' && match.phase !== 'summary' && match.phase !== 'over' && (game.active?.() ?? true)
    for (let p = 0; p < match.n; p++) {
      const { x, y } = match.plateAt(p)
      table.plate(x, y, NAMES[p], game.plateLine(p), playing && p === match.turn, COLS[p], match.clock)
    }
  }

  function markCards() {
    for (const card of table.list) card.lit = card.sel = card.dim = card.lift = undefined
    for (const card of match.hands[0]) {
      Object.assign(card, game.look(card) ?? { lit: (fresh.get(card) ?? 0) > match.clock && GREEN })
    }
    if (raised) Object.assign(raised, { sel: true, lift: RAISED })
  }

  function drawMessages() {
    const { time, at } = game.talk
    messages = messages.filter(({ t }) => match.clock - t < time)
    for (const { t, p, words } of messages) {
      const { x, y } = at?.(p) ?? bubbleAt(p)
      table.bubble(x, y, words, Math.min(1, 3 * (time - match.clock + t)))
    }
  }

  function bubbleAt(p: number): Spot {
    if (p < 0) return { x: 400, y: 190 }
    const { x, y } = match.plateAt(p)
    // At the top it keeps clear of the right player's plate.
    if (seat(p) === 'top') return { x: x - 75, y: 110 }
    return { x, y: seat(p) === 'bottom' ? 395 : y + 44 }
  }

  function drawSummary({ panel, title, note, columns, headY, rows, rowY, buttonY, button }: Summary) {
    const middle = panel.x + panel.w / 2
    ui.panel(panel.x, panel.y, panel.w, panel.h, 0.92)
    env.text(title, middle, panel.y + 30, 20, '#ffe3b0')
    if (note) env.text(note, middle, panel.y + 54, 15, GOLD)
    for (const { x, head } of columns) env.text(head, x, headY, 12, '#93a0b8')
    for (const [p, { name, col = '#fff', figures }] of rows.entries()) {
      const y = rowY + 34 * p
      disc(ctx, panel.x + 24, y, 7, COLS[p])
      env.text(name, panel.x + 40, y, 15, col, 'left')
      for (const [i, figure] of figures.entries()) env.text(figure.text, columns[i].x, y, 16, figure.col ?? '#fff')
    }
    ui.button({ x: 330, y: buttonY, w: 140, h: 42 }, button, { on: true })
  }

  env.setStatus(game.setupText)
  return match
}
