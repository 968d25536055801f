/*
 * Composes each frame from the mode of the game: the menu on its own, or the world with the
 * display over it and, once a level has ended, a card on top. All of it only reads the game. The
 * places of buttons, tiles and card stars are exported, and the drawing here uses the same ones,
 * so a change to them moves the picture and whatever else relies on them together.
 */
import { type Ctx, disc, fillBox, stroke } from '../../../kit/basics/draw'
import type { Rect } from '../../../kit/basics/geometry'
import { plural, TAU } from '../../../kit/basics/number'
import { H, INTRO, W } from '../sim/camera'
import { blobsLeft, type Game, hasPower, isUnlocked, mainPuff, totalStars } from '../sim/game'
import { LEVELS } from '../sim/levels'
import { sum } from '../sim/progress'
import { PUFFS } from '../sim/puffs'
import { drawBackground, drawGround, enterWorld, type Scenery } from './backdrop'
import { type BlobLook, drawBlob } from './bodies'
import { drawPuff } from './puff'
import { drawText, grouped, INK, rimmedStar } from './tools'
import { drawWorld } from './world'

const square = (x: number, size: number): Rect => ({ x, y: 12, w: size, h: size })
const BUTTONS = { restart: square(14, 42), menu: square(62, 42), eye: square(110, 42) }
/** A phone shows them at less than half this size, and one of them takes the level back to its start. */
const THUMB_BUTTONS = { restart: square(14, 76), menu: square(120, 76), eye: square(226, 76) }
/**
 * The size can change during a game, as soon as `touched` does, so ask again each time and don't
 * keep the result.
 */
export const playButtons = ({ touched }: Game) => (touched ? THUMB_BUTTONS : BUTTONS)

/** The levels of the menu stand in two rows of seven. */
export const MENU_COLUMNS = 7
/**
 * Tile 9 is in column 2 of row 1: x = 75 + 236 = 311, y = 165 + 150 = 315.
 */
export const tileRect = (i: number): Rect => ({
  x: 75 + 118 * (i % MENU_COLUMNS),
  y: 165 + 150 * Math.floor(i / MENU_COLUMNS),
  w: 100,
  h: 122,
})

export type CardButton = 'levels' | 'retry' | 'next'

/**
 * There is no way on from a failed level, so that card has two buttons, set around the same
 * middle.
 */
export const cardButtons = (mode: Game['mode']): [CardButton, Rect][] =>
  mode === 'result'
    ? [
        ['levels', { x: 300, y: 368, w: 112, h: 46 }],
        ['retry', { x: 424, y: 368, w: 112, h: 46 }],
        ['next', { x: 548, y: 368, w: 112, h: 46 }],
      ]
    : [
        ['levels', { x: 352, y: 368, w: 110, h: 46 }],
        ['retry', { x: 498, y: 368, w: 110, h: 46 }],
      ]

/** The stars of the result card; sparks greet them there. */
export const CARD_STARS = [390, 480, 570].map(x => ({ x, y: 225 }))

const GOLD = '#ffd84f'
const GOLD_EDGE = '#b8791a'

export function drawGame(ctx: Ctx, game: Game, scenery: Scenery) {
  // Leaves early: the menu paints its own background with a camera of its own.
  if (game.mode === 'menu') return drawMenu(ctx, game, scenery)
  drawBackground(ctx, scenery, game.cam, game.time)
  drawWorld(ctx, game, scenery)
  drawHUD(ctx, game)
  if (game.mode === 'result' || game.mode === 'fail') drawCard(ctx, game)
}

function drawButton(ctx: Ctx, { x, y, w, h }: Rect, label: string, size = 20) {
  fillBox(ctx, x, y, w, h, 10, 'rgba(255,255,255,0.8)')
  stroke(ctx, 'rgba(58,35,82,0.5)', 2)
  drawText(ctx, label, x + w / 2, y + h / 2 + 1, size, INK, { weight: 800, outline: false })
}

// The play field

function drawHUD(ctx: Ctx, game: Game) {
  const { level, levelScore, thresholds } = game
  const { restart, menu, eye } = playButtons(game)
  const size = game.touched ? 36 : 20
  drawButton(ctx, restart, '↺', size)
  drawButton(ctx, menu, '☰', size)
  drawButton(ctx, eye, game.look ? '◀' : '👁', size)
  drawText(ctx, `${level + 1}. ${LEVELS[level].name}`, W / 2, 30, 22, '#fff')
  drawText(ctx, grouped(levelScore), 940, 28, 26, '#fff', { align: 'right' })
  thresholds.forEach((threshold, i) => {
    // The first star is for clearing all blobs, whatever `thresholds[0]` says; the other two go by
    // the score alone and can light up while blobs are left.
    const earned = i === 0 ? levelScore > 0 && blobsLeft(game) === 0 : levelScore >= threshold
    rimmedStar(ctx, 874 + 26 * i, 60, 10, earned ? GOLD : 'rgba(255,255,255,0.35)', 'rgba(80,48,20,0.6)')
  })
  const goals = `★★ ${grouped(thresholds[1])}  ★★★ ${grouped(thresholds[2])}`
  drawText(ctx, goals, 940, 84, 11, 'rgba(255,255,255,0.85)', { align: 'right', weight: 700 })
  drawHint(ctx, game)
  if (game.mode !== 'intro') return
  const { introT } = game
  // Fades at both ends of the intro: at `introT` 0.1 the first factor is 0.3, and the second does
  // the same towards `INTRO`. The outer `max` matters past the end, since a canvas ignores a
  // negative alpha and would keep the old one.
  ctx.globalAlpha = Math.max(0, Math.min(1, 3 * introT) * Math.min(1, 3 * (INTRO - introT)))
  drawText(ctx, `Level ${level + 1}`, W / 2, 230, 46, '#fff')
  drawText(ctx, LEVELS[level].name, W / 2, 278, 26, GOLD)
  ctx.globalAlpha = 1
}

function drawHint(ctx: Ctx, game: Game) {
  const { mode, aim, loaded, time } = game
  const flying = mode === 'fly' ? mainPuff(game) : undefined
  const kind = flying && PUFFS[flying.puff!.type]
  // `kind` is set only in flight, and the prompt goes away as soon as `hasPower` says no.
  if (flying && kind && hasPower(flying, kind.ability)) {
    ctx.globalAlpha = 0.6 + 0.4 * Math.sin(10 * time)
    drawText(ctx, `TAP: ${kind.hint}!`, W / 2, 70, 24, '#ffe45c')
  }
  // Hidden during a pull, whether by pointer or by keyboard.
  if (mode === 'aim' && loaded && !aim.aiming && !aim.kbAim) {
    const { hint } = PUFFS[loaded]
    ctx.globalAlpha = 0.75 + 0.25 * Math.sin(3 * time)
    const power = hint && ` · tap in flight: ${hint}`
    drawText(ctx, `Drag back & release to fling${power}`, W / 2, 518, 16, '#fff', { weight: 800 })
  }
  // Both hints pulse by way of the alpha; what follows must not inherit it.
  ctx.globalAlpha = 1
}

// The card after a level

function drawCard(ctx: Ctx, game: Game) {
  const k = Math.min(1, 4 * game.cardT)
  // Quick at first, then gentle: halfway, at `k` 0.5, the card is already at 0.6 + 0.4 * 0.875 =
  // 0.95 of its size.
  const size = 0.6 + 0.4 * (1 - (1 - k) ** 3)
  ctx.save()
  ctx.fillStyle = `rgba(45,24,66,${0.45 * k})`
  // The veil comes before the scaling, so it covers the whole screen from the first frame.
  ctx.fillRect(0, 0, W, H)
  // Moves the origin to the middle and back, so the card grows from there and not from the corner.
  // Its buttons match `cardButtons` exactly once the size is 1.
  ctx.translate(W / 2, H / 2)
  ctx.scale(size, size)
  ctx.translate(-W / 2, -H / 2)
  ctx.globalAlpha = k
  fillBox(ctx, 260, 110, 440, 320, 24, '#fff8e6')
  stroke(ctx, '#ffb52e', 5)
  if (game.mode === 'result') drawResult(ctx, game)
  else drawFail(ctx, game)
  const last = game.level === LEVELS.length - 1
  const labels = { levels: '☰ Levels', retry: '↺ Retry', next: last ? 'Finish ★' : 'Next ▶' }
  // `cardButtons` decides which labels are used; on the fail card the one for `next` is left over.
  for (const [name, rect] of cardButtons(game.mode)) drawButton(ctx, rect, labels[name])
  ctx.restore()
}

function drawResult(ctx: Ctx, { cardShown, levelScore, newBest, prog, level }: Game) {
  drawText(ctx, 'Level Clear!', W / 2, 150, 36, '#ff8a2a')
  CARD_STARS.forEach(({ x, y }, i) => {
    const top = i === 1 ? y - 14 : y
    // Stars not yet counted out are pale and a little smaller; each turns gold when `cardShown`
    // passes its index.
    if (i < cardShown) rimmedStar(ctx, x, top, 34, GOLD, GOLD_EDGE)
    else rimmedStar(ctx, x, top, 30, '#f5ead0', '#dccba6')
  })
  drawText(ctx, grouped(levelScore), W / 2, 300, 34, INK, { outline: false })
  const best = newBest ? 'NEW BEST!' : `Best ${grouped(prog.best[level])}`
  drawText(ctx, best, W / 2, 336, 16, newBest ? '#2f9e44' : '#8a7a68', { weight: 800, outline: false })
}

function drawFail(ctx: Ctx, game: Game) {
  const left = blobsLeft(game)
  drawText(ctx, 'Blobs Survived!', W / 2, 160, 36, '#f0483e')
  // Text, height on the screen, size and weight.
  const lines: [string, number, number, number][] = [
    [`${plural(left, 'blob')} still grinning`, 230, 20, 700],
    ['Try a different angle or power', 270, 16, 700],
    [grouped(game.levelScore), 315, 26, 900],
  ]
  for (const [text, y, size, weight] of lines) drawText(ctx, text, W / 2, y, size, INK, { weight, outline: false })
}

// The level menu

const MENU_BLOB: BlobLook = {
  x: 710,
  y: 70,
  r: 22,
  a: 0,
  hp: 1,
  maxHp: 1,
  flash: 0,
  blob: { tier: 1, ph: 0, scared: 0 },
}

function drawMenu(ctx: Ctx, game: Game, scenery: Scenery) {
  const { time, prog } = game
  // The view drifts to the right and starts over at 1200. Without the remainder it would run past
  // the tufts and pebbles, which end at 2600.
  const cam = { x: (25 * time) % 1200, y: 0 }
  drawBackground(ctx, scenery, cam, time)
  // `enterWorld` shifts and scales the context; the titles and tiles below need screen pixels
  // again.
  ctx.save()
  enterWorld(ctx, cam)
  drawGround(ctx, scenery, cam)
  ctx.restore()
  ctx.fillStyle = 'rgba(45,24,66,0.25)'
  ctx.fillRect(0, 0, W, H)

  drawText(ctx, 'DIRIZ OVOZI', W / 2, 70, 54, GOLD)
  const pose = { mood: 'aim', angle: 0.2 * Math.sin(2 * time), scale: 1.6, time } as const
  drawPuff(ctx, 250, 70 + 4 * Math.sin(3 * time), 'red', pose)
  drawBlob(ctx, MENU_BLOB, false, time)
  const stars = `★ ${totalStars(game)} / ${3 * LEVELS.length}`
  drawText(ctx, `${stars}   ·   Total ${grouped(sum(prog.best))}`, W / 2, 125, 18, '#fff', { weight: 800 })
  LEVELS.forEach((_, i) => {
    drawTile(ctx, game, i)
  })
  ctx.globalAlpha = 0.7 + 0.3 * Math.sin(3 * time)
  drawText(ctx, 'Tap a level  ·  arrows + Space', W / 2, 510, 16, '#fff', { weight: 800 })
  ctx.globalAlpha = 1
}

function drawTile(ctx: Ctx, game: Game, i: number) {
  const { x, y, w, h } = tileRect(i)
  const selected = i === game.menuSel
  const open = isUnlocked(game, i)
  fillBox(ctx, x, y, w, h, 14, open ? `rgba(255,248,230,${selected ? 1 : 0.9})` : 'rgba(74,64,92,0.75)')
  stroke(ctx, selected ? '#ff7a1f' : open ? '#ffb52e' : 'rgba(40,30,54,0.6)', selected ? 5 : 3)
  // A locked level shows neither its number nor its name or stars.
  if (!open) return drawPadlock(ctx, x + w / 2, y + 62)
  drawText(ctx, `${i + 1}`, x + w / 2, y + 38, 34, '#ff8a2a', { outline: false })
  drawText(ctx, LEVELS[i].name, x + w / 2, y + 70, 11, INK, { weight: 800, outline: false })
  for (let j = 0; j < 3; j++) {
    // With 2 stars, the places 0 and 1 are gold and the last stays pale.
    const earned = j < game.prog.stars[i]
    rimmedStar(ctx, x + 26 + 24 * j, y + 98, 10, earned ? GOLD : '#ece0c6', earned ? GOLD_EDGE : undefined)
  }
}

function drawPadlock(ctx: Ctx, x: number, y: number) {
  ctx.beginPath()
  // The upper half of a circle; its ends meet the top edge of the box at `y - 10`.
  ctx.arc(x, y - 10, 12, Math.PI, TAU)
  stroke(ctx, '#b9b4c6', 5)
  fillBox(ctx, x - 17, y - 10, 34, 28, 5, '#cfcad9')
  disc(ctx, x, y + 2, 4, '#4a405c')
}
