/**
 * The frame of the solitaires (FreeCell, Pyramid, Spider): setup screen, taps and drags, undo, hints, "No moves left" and
 * the win. A game says in a `Solitaire` where its cards lie and what may move; it calls `deal` to start, `remember`
 * before and `changed` after every move, `won` at the end, and gives back `table.instance`.
 */
import type { Env, GameInstance, KeyInfo, PointerInfo } from '../../contract'
import { inside, type Rect } from '../basics/geometry'
import { strays } from '../play/drag'
import { GREEN, RED } from '../table/colors'
import { makeEnding } from '../table/ending'
import { makeUI } from '../table/panel'
import { makeCards } from './glyph'
import { type DialogButton, drawCardList, drawModal, modalBtns, modalHit, type PileCard, stepCards } from './piles'

/** `Place` is whatever the game names a card or pile by; `Position` is what undo brings back. */
export type Solitaire<Place, Position> = {
  card: { w: number; h: number; back: string }
  /** The first of the three buttons in a row. */
  menuButton: Rect
  /** How many moves can be taken back. */
  cap: number
  setupStatus: string
  resumeStatus(): string
  resume: { at: Rect; label(): string }
  /** What "No moves left" offers. "undo" and "quit" are dealt with here; the others close the dialog and reach `answer`. */
  dialog: { sub: string; buttons: readonly (readonly [id: string, label: string])[] }
  answer?(id: string): void
  /** The banner of the win, and the text the round ends with. */
  solved(): { title: string; sub: string; text: string; status: string }
  /** The deal is given up: the statistics may want to know. */
  gaveUp?(): void

  score(): number
  /** Piles and counters; not what a game chose in its menu. */
  snapshot(): Position
  restore(position: Position): void
  /** Sets `tx`, `ty` and `z` of every card. */
  layout(): void

  /** What lies under a point, by where the cards are going. */
  hit(x: number, y: number): Place | undefined
  same(a: Place, b: Place): boolean
  /** The cards that move when this place is grabbed, the lowest first; none when it can't be. */
  take(place: Place): PileCard[]
  /** A tap with a meaning of its own (the stock, or where the selected cards go): true when it is dealt with. */
  tap(place: Place, selected: Place | undefined): boolean
  /** Sends the cards to the best place for them, on a double tap; without it a second tap takes the selection back. */
  send?(from: Place): boolean
  /** The dragged cards are let go where they now lie. Does that make a move? */
  drop(from: Place, cards: readonly PileCard[]): boolean
  /** Cards onto which these may go. */
  targets(from: Place): readonly PileCard[]
  /** The best move: cards to light, and the pile they go to when it has no card. Nothing when no move is left. */
  findHint(): { cards: readonly PileCard[]; place?: Place } | undefined
  /** Is there no move left? Asked once after every change, when the cards are at rest. */
  stuck(): boolean
  /** Moves the game makes by itself; true keeps everything else waiting. */
  auto?(dt: number, moving: boolean): boolean
  /** Are such moves due that may lead to the win? Whoever leaves then has won. */
  finishing?(): boolean
  /** The pointer has no say while this holds, but for the Menu button. */
  closed?(): boolean

  /** From back to front: felt and rails; the setup screen, or the empty places, the cards, and counters. */
  drawFelt(): void
  drawMenu(): void
  drawPlaces(): void
  drawInfo(): void
  /** The Menu button was pressed. */
  menuOpened?(): void
  menuTap(x: number, y: number): void
  /** Enter or Space on the setup screen. While a deal is under way, only a button throws it away. */
  start?(): void
  /** Further keys there. */
  menuKey?(code: string): void
  /** Further keys in play. */
  key?(code: string): void
}

type Phase = 'menu' | 'play' | 'over'

/** Write the type at the variable: the game's functions speak of the table before it is there. */
export type SolitaireTable<Place, Position> = ReturnType<typeof makeSolitaire<Place, Position>>

/** Pixels that make a press a drag, and seconds between the taps of a double tap. */
const DRAG = 7
const DOUBLE_TAP = 0.4
const HINT_TIME = 1.6
const WON_TIME = 2.8

type Press<Place> = {
  id: number
  at: Place | undefined
  x0: number
  y0: number
  /** From the corner of the first card to the pointer. */
  dx: number
  dy: number
  cards: PileCard[]
  drag: boolean
}

export function makeSolitaire<Place, Position>(env: Env, game: Solitaire<Place, Position>) {
  const ui = makeUI(env)
  const art = makeCards(env, game.card)
  const ending = makeEnding(env, ui)
  const button = (i: number): Rect => ({ ...game.menuButton, x: game.menuButton.x + i * (game.menuButton.w + 6) })
  const buttons = { menu: button(0), undo: button(1), hint: button(2) }

  let phase: Phase = 'menu'
  /** A deal is under way, also behind the setup screen. */
  let inGame = false
  /** Every card of the deal. */
  let all: readonly PileCard[] = []
  let history: Position[] = []
  let clock = 0
  let sel: Place | undefined
  let press: Press<Place> | undefined
  let lastTap: { from: Place; t: number } | undefined
  let hint: { cards: readonly PileCard[]; place?: Place; t: number } | undefined
  let modal: DialogButton[] | undefined
  /** Nothing has changed since the last search for a move found none, or the player wants to keep looking. */
  let searched = false

  /** Ends the open press without a move: held cards glide home. */
  function letGo() {
    for (const card of press?.cards ?? []) card.drag = false
    press = undefined
  }

  function select(place?: Place) {
    sel = place
  }

  function changed() {
    letGo()
    sel = hint = undefined
    searched = false
    game.layout()
    env.setScore(game.score())
  }

  function deal(cards: readonly PileCard[], status: string) {
    letGo()
    all = cards
    history = []
    modal = lastTap = undefined
    ending.clear()
    phase = 'play'
    inGame = true
    changed()
    env.sfx('blip')
    env.setStatus(status)
  }

  function remember() {
    history.push(game.snapshot())
    if (history.length > game.cap) history.shift()
  }

  function undo() {
    const position = phase === 'play' && history.pop()
    if (!position) return
    letGo()
    modal = undefined
    game.restore(position)
    changed()
    env.sfx('blip')
    env.setStatus('Undone')
  }

  function showHint() {
    if (phase !== 'play') return
    letGo()
    const found = game.findHint()
    if (!found) return openDialog()
    hint = { ...found, t: HINT_TIME }
    env.sfx('blip')
  }

  function openDialog() {
    letGo()
    sel = undefined
    searched = true
    modal = modalBtns(env, game.dialog.buttons)
    env.setStatus('No moves left')
    env.sfx('die')
  }

  function answer(id: string) {
    modal = undefined
    if (id === 'undo') undo()
    else if (id === 'quit') giveUp('No moves left')
    else game.answer?.(id)
  }

  function giveUp(text: string) {
    phase = 'over'
    inGame = false
    game.gaveUp?.()
    env.gameOver(text)
  }

  /** Statistics, score and fireworks are the game's. */
  function won() {
    const { title, sub, text, status } = game.solved()
    letGo()
    phase = 'over'
    inGame = false
    ending.decide({ won: true, title, sub, col: GREEN, text }, WON_TIME)
    env.setStatus(status)
    env.sfx('win')
    env.fx.flash('#fff', 0.2)
  }

  function openMenu() {
    if (env.finish?.() || phase !== 'play' || game.closed?.()) return
    letGo()
    sel = undefined
    phase = 'menu'
    env.setStatus('Menu')
    game.menuOpened?.()
  }

  function update(dt: number) {
    clock += dt
    const moving = stepCards(all, dt)
    if (hint && (hint.t -= dt) <= 0) hint = undefined
    if (ending.step(dt) || phase !== 'play' || modal || press || game.auto?.(dt, moving)) return
    if (moving || searched) return
    searched = true
    if (game.stuck()) openDialog()
  }

  const pointer: GameInstance['pointer'] = (type, x, y, e) => {
    const { pointerId = 0, lost } = e
    ui.follow(type, x, y, e)
    if (type === 'down') {
      // A second finger takes no card out of the first one's hand.
      if (!press) pressAt(x, y, pointerId)
    } else if (press?.id === pointerId) {
      if (type === 'move') drag(press, x, y, e)
      else if (lost) letGo()
      else release(press)
    }
  }

  function pressAt(x: number, y: number, id: number) {
    if (phase === 'menu') {
      if (inGame && inside(game.resume.at, x, y)) {
        phase = 'play'
        env.setStatus(game.resumeStatus())
      } else game.menuTap(x, y)
      if (phase !== 'menu') env.pointer.down = false
      return
    }
    if (modal) {
      const chosen = modalHit(modal, x, y)
      if (chosen) answer(chosen)
    } else if (inside(buttons.menu, x, y)) openMenu()
    else if (phase !== 'play' || game.closed?.()) return
    else if (inside(buttons.undo, x, y)) undo()
    else if (inside(buttons.hint, x, y)) showHint()
    else {
      const at = game.hit(x, y)
      const cards = at === undefined ? [] : game.take(at)
      const dx = x - (cards[0]?.x ?? 0)
      const dy = y - (cards[0]?.y ?? 0)
      press = { id, at, x0: x, y0: y, dx, dy, cards, drag: false }
    }
  }

  function drag(held: Press<Place>, x: number, y: number, e: PointerInfo) {
    const { cards, dx, dy } = held
    if (!held.drag) {
      if (!cards.length || !strays(x - held.x0, y - held.y0, e, DRAG)) return
      held.drag = true
      sel = undefined
    }
    for (const card of cards) {
      card.drag = true
      card.delay = 0
      card.x = x - dx
      card.y = y - dy + card.ty - cards[0].ty
    }
  }

  function release({ at, cards, drag: dragged }: Press<Place>) {
    letGo()
    if (!dragged) tap(at, cards.length > 0)
    else if (!game.drop(at!, cards)) env.sfx('hit')
  }

  function tap(at: Place | undefined, movable: boolean) {
    if (at === undefined) return select()
    if (game.tap(at, sel)) return
    if (!movable) return select()
    const twice = lastTap && game.same(lastTap.from, at) && clock - lastTap.t < DOUBLE_TAP
    const selected = sel !== undefined && game.same(sel, at)
    lastTap = { from: at, t: clock }
    if (selected && !game.send) return select()
    if (game.send && (selected || twice)) {
      if (game.send(at)) return
      select()
      env.sfx('hit')
      return
    }
    select(at)
    env.sfx('blip')
  }

  function key(code: string, down: boolean, e: KeyInfo) {
    if (!down) return
    const { ControlLeft, ControlRight, MetaLeft, MetaRight } = env.keys
    if (phase === 'menu') {
      if (e.repeat) return
      if (!inGame && (code === 'Enter' || code === 'Space')) game.start?.()
      game.menuKey?.(code)
    } else if (code === 'KeyU' || (code === 'KeyZ' && (ControlLeft || ControlRight || MetaLeft || MetaRight))) undo()
    else if (e.repeat) return
    else if (code === 'KeyH') showHint()
    else if (code === 'Escape') {
      // With nothing in hand, Escape leaves the game as it does everywhere.
      if (sel !== undefined || press) e.preventDefault?.()
      letGo()
      sel = undefined
    } else if (phase === 'play' && !modal) {
      letGo()
      game.key?.(code)
    }
  }

  /** The cards in hand, else the selected ones. */
  const source = () => (press?.drag ? press.at : sel)

  function draw() {
    game.drawFelt()
    if (phase === 'menu') {
      game.drawMenu()
      if (inGame) ui.button(game.resume.at, game.resume.label())
      return
    }
    game.drawPlaces()
    const from = source()
    const selected = sel === undefined ? [] : game.take(sel)
    const targets = from === undefined ? [] : game.targets(from)
    drawCardList(art, all, card => ({
      sel: selected.includes(card),
      lit: hint?.cards.includes(card) ? GREEN : targets.includes(card),
    }))
    game.drawInfo()
    ui.button(buttons.menu, '☰ Menu', { size: 14 })
    ui.button(buttons.undo, '↶ Undo', { size: 14, disabled: phase !== 'play' || !history.length })
    ui.button(buttons.hint, '💡 Hint', { size: 14, disabled: phase !== 'play' })
    if (modal) drawModal(env, ui, 'No moves left', game.dialog.sub, modal, RED)
    ending.draw()
  }

  env.setStatus(game.setupStatus)

  return {
    ui,
    art,
    get inGame() {
      return inGame
    },
    get clock() {
      return clock
    },
    /** The pile that the shown hint points to. */
    get hintPlace() {
      return hint?.place
    },
    source,
    select,
    deal,
    remember,
    /** After every change of the piles: lays the cards out, reports the score and forgets selection and hint. */
    changed,
    won,
    instance: {
      update,
      draw,
      pointer,
      key,
      decided: () => ending.decided || (phase === 'play' && !!game.finishing?.()),
    } satisfies GameInstance,
  }
}
