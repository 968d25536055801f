/*
 * Plays a round of War against the computer: the imported rules decide who owns which card, while
 * the code here times, animates, scores and draws it. One state variable carries the round from
 * menu through deal, ready, battle and collect, then back to ready or on to over. Each update
 * moves the cards first, and only once they rest does it count down `wait` and take the next step.
 * Taps and keys bypass that countdown by flipping at once or switching the automatic modes. Decks
 * and table share the same sprite objects.
 */
import type { Env, GameInstance, KeyInfo, PointerInfo, PointerKind } from '../../contract'
import { centreText, line } from '../../kit/basics/draw'
import { type Rect, under } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { highDeck } from '../../kit/cards/deck'
import { makeCards } from '../../kit/cards/glyph'
import { makeTable, type Sprite } from '../../kit/cards/table'
import { GOLD, GREEN, RED } from '../../kit/table/colors'
import { makeEnding, VERDICTS } from '../../kit/table/ending'
import { makeUI } from '../../kit/table/panel'
import { makeSetup } from '../../kit/table/setup'
import { makeStats } from '../../kit/table/stats'
import { collect, flip, goToWar, newWar, prize, takeBack, verdict, type War } from './rules'

/**
 * `cfg.len` is an index into this list. Infinity is never reached by the battle count, so such a
 * game ends only when cards run out.
 */
const LENGTHS = [
  { name: 'Quick', battles: 60 },
  { name: 'Standard', battles: 200 },
  { name: 'Full', battles: Infinity },
]
/** Cards face down in a war. */
const WARS = [1, 3]
/** How much quicker the table moves in fast-forward. */
const FAST = 3.5
/** Seconds that the war text shows. */
const WAR_TIME = 1.1
/** Seconds from the last battle to the end of the round. */
const END = 2.2

const CW = 80
const CH = 112
/** Middles of the decks and of the cards that fight, by side. */
const DECKS = [
  { x: 400, y: 520 },
  { x: 400, y: 80 },
]
const SPOTS = [
  { x: 330, y: 370 },
  { x: 330, y: 230 },
]
/**
 * The deck's area reaches 6 pixels past the card on each side: 92 by 124 pixels from (354, 458).
 * `press` treats it just like the flip button.
 */
const BUTTONS = {
  menu: { x: 24, y: 22, w: 80, h: 32 },
  auto: { x: 600, y: 410, w: 72, h: 44 },
  fast: { x: 678, y: 410, w: 72, h: 44 },
  flip: { x: 600, y: 470, w: 150, h: 54 },
  deck: { x: DECKS[0].x - CW / 2 - 6, y: DECKS[0].y - CH / 2 - 6, w: CW + 12, h: CH + 12 },
} satisfies Record<string, Rect>
const SHARE = { x: 600, y: 280, w: 150, h: 14 }
const FAN = [
  { r: 14, s: 0 },
  { r: 13, s: 1 },
  { r: 14, s: 2 },
]
const YOUR_COL = '#5dade2'
const CPU_COL = '#e74c3c'

function create(env: Env): GameInstance {
  const { ctx, fx } = env
  const ui = makeUI(env)
  const art = makeCards(env, { w: CW, h: CH, back: '#8e1b2b' })
  const table = makeTable(env, ui, '#245c3e')
  const ending = makeEnding(env, ui)
  const stats = makeStats(env)
  const setup = makeSetup(env, ui, {
    defaults: { len: 1, war: 1 },
    choices: [
      {
        key: 'len',
        label: 'Game length',
        at: { x: 230, y: 300, w: 340, h: 42 },
        names: LENGTHS.map(({ name, battles }) => (battles < Infinity ? `${name} (${battles})` : name)),
      },
      {
        key: 'war',
        label: 'Cards face down in a war',
        at: { x: 280, y: 372, w: 240, h: 42 },
        names: ['1 card', '3 cards'],
      },
    ],
    start: { x: 320, y: 450, w: 160, h: 50 },
    startLabel: () => '▶ Deal',
    // Reads `setupKey`, a const declared further down, so it may only be called once `makeSetup`
    // has returned.
    record() {
      const { w, l, d } = stats.get(setupKey())
      return `Record: ${w} W · ${l} L · ${d} D`
    },
    recordAt: { x: 400, y: 524 },
  })
  const { cfg } = setup
  // Results are kept apart for each pair of settings, "w1l1" for the defaults. `record` and
  // `finish` must build the same key, or the menu would show other results than those added.
  const setupKey = () => `w${cfg.war}l${cfg.len}`

  /** In "battle" the cards are laid, in "collect" they go to the winner. */
  let state: 'menu' | 'deal' | 'ready' | 'battle' | 'collect' | 'over' = 'menu'
  let war: War<Sprite> = newWar([])
  /** Seconds until the state moves on, counted while no card moves. */
  let wait = 0
  // The side that took the last battle, -1 before the first. `award` sets it and `endBattle` hands
  // the cards over by it.
  let lastWinner = -1
  let auto = false
  let fast = false
  // Runs in real seconds even in fast-forward, so the glow and the war text keep their pace.
  let clock = 0
  // -Infinity makes the time since the last war infinite, which hides the war text.
  let warAt = -Infinity

  function deal() {
    setup.save()
    table.clear()
    war = newWar(env.shuffle(highDeck()).map(card => table.add(card, env.W / 2, env.H / 2)))
    for (const [side, deck] of war.decks.entries()) {
      for (const [i, card] of deck.entries()) {
        // Four cards share a layer, so the 26th card (i = 25) goes to layer 6 with a delay of 0.5.
        // Only the lowest one casts a shadow.
        const { x, y } = layer(side, Math.floor(i / 4))
        card.shadow = i === 0
        table.move(card, x, y, { delay: 0.02 * i })
      }
    }
    lastWinner = -1
    warAt = -Infinity
    state = 'deal'
    wait = 0.1
    env.sfx('blip')
    table.status('Dealing…')
  }

  function update(dt: number) {
    clock += dt
    // Cards and waits run on the faster time, the ending on `dt`. A battle's wait of 0.15 in
    // fast-forward thus lasts about 0.04 real seconds.
    const t = fast ? FAST * dt : dt
    const moving = table.step(t)
    // `ending.step` has to stay first in this condition: behind `moving` it would stand still
    // while cards fly.
    if (ending.step(dt) || moving || state === 'menu') return
    // Without an automatic mode the state rests here until `press` calls `battle`.
    if (state === 'ready' && !auto && !fast) return
    wait -= t
    if (wait > 0) return
    if (state === 'deal') {
      // From now on `drawDeck` paints the piles, so the dealt sprites leave the table; `war.decks`
      // still holds them.
      table.clear()
      state = 'ready'
      wait = 0.4
      table.status('Your turn — tap your deck to flip')
    } else if (state === 'ready') battle()
    else if (state === 'battle') decide()
    else if (state === 'collect') endBattle()
  }

  /** Sends a card from its deck to the side's place `slot`: 0 fights, the others lie beside it. */
  function send(card: Sprite, side: number, slot: number, face: boolean) {
    const { x, y } = DECKS[side]
    card.shadow = true
    table.add(card, x, y)
    place(card, side, slot, face, slot ? env.rand(-0.06, 0.06) : 0)
    card.delay = (fast ? 0.02 : 0.06) * slot
  }

  function place(card: Sprite, side: number, slot: number, face: boolean, rot: number) {
    const { x, y } = SPOTS[side]
    // Slot 1 of a first war lies at x = 330 + 70 + 26 + 6 = 432. `goToWar` has raised `depth` by
    // then, so each further war in the battle lies 6 pixels more to the right and the earlier
    // cards still show.
    if (slot) table.move(card, x + 70 + 26 * slot + 6 * war.depth, y + (side ? -8 : 8), { face, rot })
    else table.move(card, x, y, { face, rot })
  }

  function battle() {
    // Needs a card in both decks. `endBattle` sees to that by finishing the round as soon as one
    // is empty.
    flip(war)
    for (const [side, card] of war.up.entries()) send(card, side, 0, true)
    env.sfx('blip')
    state = 'battle'
    wait = fast ? 0.15 : 0.55
    table.status(`Battle ${war.battles}`)
  }

  function decide() {
    // Runs again after each war, since `startWar` leaves the state at "battle", until a side wins
    // or neither has a card left.
    const winner = verdict(war)
    if (winner === 'end') finish()
    else if (winner === 'war') startWar()
    else award(winner)
  }

  function startWar() {
    warAt = clock
    fx.shake(6, 0.3)
    fx.flash('#ff3020', 0.12)
    env.sfx('boom')
    for (const [side, { down, tied, up }] of goToWar(war, WARS[cfg.war]).entries()) {
      for (const [i, card] of down.entries()) send(card, side, i + 1, false)
      // The tied card moves past the face-down ones, to slot 4 after three of them, and so frees
      // slot 0 for the new fighter.
      place(tied, side, down.length + 1, true, 0.05)
      send(up, side, 0, true)
    }
    wait = fast ? 0.3 : 1
    table.status('War!')
  }

  function award(winner: number) {
    // Two cards mean a plain battle. One war makes it 6 with one card down a side, or 10 with
    // three.
    const { length } = war.table
    lastWinner = winner
    warAt = -Infinity
    // Must come before `collect`, which empties the table that `prize` counts.
    if (winner === 0) env.addScore(prize(war))
    if (length === 2) env.sfx('hit')
    else if (winner === 0) {
      fx.text(400, 300, `+${length} cards!`, GOLD, 30)
      fx.burst(SPOTS[0].x, SPOTS[0].y, [GOLD, GREEN, '#fff'], 26)
      env.sfx('score')
    } else {
      fx.text(400, 300, `CPU takes ${length}`, RED, 26)
      env.sfx('die')
    }
    const { x, y } = DECKS[winner]
    for (const [i, { c }] of war.table.entries()) {
      table.move(c, x, y, { face: false, rot: 0, delay: (fast ? 0.12 : 0.35) + 0.03 * i })
    }
    state = 'collect'
    // No extra wait is needed: `update` holds back `endBattle` while the cards are still flying.
    wait = 0
  }

  function endBattle() {
    collect(war, lastWinner, env.shuffle)
    table.clear()
    // The limit is tested only between battles, so a war that starts in battle 200 is still fought
    // out.
    if (war.battles >= LENGTHS[cfg.len].battles || war.decks.some(deck => !deck.length)) return finish()
    state = 'ready'
    wait = 0
    prompt()
  }

  const prompt = () => table.status(auto || fast ? 'Auto-flipping…' : 'Your turn — flip!')

  function finish() {
    // After a tie that nobody can fight on, cards still lie on the table and have to be back
    // before the decks are counted. Coming from `endBattle`, the table is empty and this changes
    // nothing.
    takeBack(war)
    state = 'over'
    const [a, b] = war.decks.map(deck => deck.length)
    const after = `after ${plural(war.battles, 'battle')}`
    stats.add(setupKey(), a > b ? 'w' : a < b ? 'l' : 'd')
    if (a > b) {
      // Holding all the cards pays 500, being ahead when the battles run out 250.
      env.addScore(b ? 250 : 500)
      fx.flash('#fff', 0.15)
      fx.burst(400, 300, [GOLD, GREEN, '#fff', YOUR_COL], 60, 380)
      env.sfx('win')
      const title = b ? 'You win!' : 'You win every card!'
      ending.decide({ won: true, title, sub: `${a} cards to ${b} ${after}`, col: GREEN }, END)
    } else if (a < b) {
      fx.shake(6, 0.3)
      ending.decide({ ...VERDICTS.loss, sub: `${b} cards to ${a} ${after}`, text: 'The CPU won the war' }, END)
    } else ending.decide({ ...VERDICTS.draw, sub: '26 cards each' }, END)
  }

  // Input

  function press(name: keyof typeof BUTTONS | undefined) {
    if (name === 'menu') {
      if (env.finish?.() || state === 'over') return
      table.clear()
      table.status('')
      auto = fast = false
      state = 'menu'
    } else if (name === 'auto') {
      auto = !auto
      // `update` flips by itself on either flag, so fast-forward has to go off together with auto
      // here.
      fast &&= auto
      toggled()
    } else if (name === 'fast') {
      fast = !fast
      toggled()
    } else if (name && state === 'ready') battle()
  }

  function toggled() {
    env.sfx('blip')
    // In the other states the message about the battle stays.
    if (state === 'ready') prompt()
  }

  function pointer(type: PointerKind, x: number, y: number, e: PointerInfo) {
    ui.follow(type, x, y, e)
    if (type !== 'down') return
    if (state === 'menu') {
      if (setup.tap(x, y)) deal()
      return
    }
    const name = under(BUTTONS, x, y)
    // Once the round is over, only the menu button gets through.
    if (state !== 'over' || name === 'menu') press(name)
  }

  function key(code: string, down: boolean, e: KeyInfo) {
    // Ignoring repeats means that holding Space flips once.
    if (!down || e.repeat) return
    if (code === 'Enter' || code === 'Space') {
      if (state === 'menu') deal()
      else press('flip')
    } else if (code === 'KeyF') press('fast')
    else if (code === 'KeyA') {
      auto = !auto
      toggled()
    }
  }

  // Drawing

  /** The middle of a deck's i-th layer from the bottom; each stands for four cards. */
  const layer = (side: number, i: number) => ({ x: DECKS[side].x - 0.8 * i, y: DECKS[side].y - 1.6 * i })

  function draw() {
    table.bg()
    if (state === 'menu') return drawMenu()
    ctx.save()
    ctx.setLineDash([10, 10])
    line(ctx, 'rgba(255,255,255,0.14)', 2, 60, 300, 580, 300)
    ctx.restore()
    const canFlip = state === 'ready'
    // During the deal the sprites themselves form the piles, so drawing the decks as well would
    // show them full too early.
    if (state !== 'deal') for (const side of [0, 1]) drawDeck(side, canFlip && side === 0 && !auto)
    table.draw(art)

    const count = (side: number) => plural(war.decks[side].length, 'card')
    table.plate(180, DECKS[1].y, 'CPU', count(1), lastWinner === 1 && !canFlip, CPU_COL, clock)
    table.plate(180, DECKS[0].y, 'You', count(0), canFlip, YOUR_COL, clock)
    drawShare()
    ui.button(BUTTONS.menu, '☰ Menu', { size: 13 })
    const yours = canFlip && !auto && !fast
    ui.button(BUTTONS.flip, 'Flip', { on: yours, disabled: !yours, size: 20 })
    ui.button(BUTTONS.auto, 'Auto', { on: auto })
    ui.button(BUTTONS.fast, '⏩', { on: fast, col: YOUR_COL, size: 20 })
    drawWar()
    ending.draw()
  }

  function drawMenu() {
    ui.panel(200, 212, 400, 332, 0.78)
    for (const [i, card] of FAN.entries()) {
      const [w, h] = [0.8 * CW, 0.8 * CH]
      art.draw(400 + 52 * (i - 1) - w / 2, (i === 1 ? 132 : 140) - h / 2, card, { w, h, rot: 0.2 * (i - 1) })
    }
    env.text('Card War', 400, 246, 32, '#ffe3b0')
    setup.draw()
  }

  function drawDeck(side: number, glows: boolean) {
    // 26 cards give 7 layers. The pile stops growing at 8, that is from 29 cards on.
    const layers = Math.min(8, Math.ceil(war.decks[side].length / 4))
    const corner = (i: number) => {
      const { x, y } = layer(side, i)
      return [x - CW / 2, y - CH / 2] as const
    }
    if (!layers) art.slot(...corner(0))
    for (let i = 0; i < layers; i++) {
      // Only the top layer glows, its alpha swinging between 0.2 and 1.
      const lit = glows && i === layers - 1 && `rgba(255,224,102,${(0.6 + 0.4 * Math.sin(5 * clock)).toFixed(2)})`
      art.draw(...corner(i), undefined, { up: false, shadow: i === 0, lit })
    }
  }

  /** A bar that shows who has how many of the cards; above it the count of battles, below it that of wars. */
  function drawShare() {
    const { x, y, w, h } = SHARE
    const [you, cpu] = war.decks.map(deck => deck.length)
    const { battles } = LENGTHS[cfg.len]
    env.text(`Battle ${war.battles}${battles < Infinity ? ` / ${battles}` : ''}`, x + w / 2, y - 16, 15, '#ffe3b0')
    ctx.fillStyle = CPU_COL
    ctx.fillRect(x, y, w, h)
    ctx.fillStyle = YOUR_COL
    // Cards on the table count for neither side. 39 against 13 fills 112.5 of the 150 pixels; the
    // 1 avoids dividing by zero when both decks are empty.
    ctx.fillRect(x, y, (w * you) / (you + cpu || 1), h)
    ctx.strokeStyle = 'rgba(0,0,0,0.5)'
    ctx.lineWidth = 2
    ctx.strokeRect(x, y, w, h)
    env.text(`Wars: ${war.wars}`, x + w / 2, y + h + 18, 14, '#cfd8ea')
  }

  function drawWar() {
    const t = clock - warAt
    if (t >= WAR_TIME) return
    // Shrinks from 1.6 to 1 within 0.4 seconds, passing 1.3 halfway.
    const scale = 1.6 - 0.6 * Math.min(1, t / 0.4)
    ctx.save()
    // Opaque until the last third of a second, then fading: 0.3 is left at t = 1.
    ctx.globalAlpha = Math.min(1, 3 * (WAR_TIME - t))
    ctx.translate(400, 300)
    ctx.scale(scale, scale)
    centreText(ctx, '900 72px system-ui, sans-serif')
    ctx.lineJoin = 'round'
    ctx.lineWidth = 10
    ctx.strokeStyle = 'rgba(50,0,0,0.85)'
    ctx.strokeText('W A R !', 0, 0)
    ctx.fillStyle = '#ff5a3c'
    ctx.fillText('W A R !', 0, 0)
    ctx.restore()
  }

  env.setStatus('Choose a game length and deal')
  return {
    update,
    draw,
    pointer,
    key,
    // The battle under way may be the last one.
    decided: () => ending.decided || state === 'battle' || state === 'collect',
  }
}

Arcade.register({
  id: 'card-war',
  title: 'Card War',
  category: 'Board & Card',
  icon: '⚔️',
  color: '#c0392b',
  description:
    'The classic quick card battle: flip, the higher card takes both. Ties mean WAR — cards go face down and the next flip takes the whole pile. Fast-forward when you just want to know who wins.',
  controls: 'Tap your deck (or Space) to flip. Auto flips for you, ⏩ fast-forwards. ☰ returns to the menu.',
  startScreen: false,
  create,
})
