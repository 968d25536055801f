/*
 * Paints one whole frame of the duel from the game's state and changes nothing in that state. The
 * layers go from back to front: scenery, visitors, both gunslingers, the bullet, the closing dark,
 * then status bar and messages. The phase and its countdown phaseT decide what shows and how far a
 * fade or movement has come. From them sinceShot derives the one clock that poses, bullet and
 * result board share.
 */
import type { Env } from '../../../contract'
import { type Ctx, centreText, fillBox, line, painted, paste, stops, stroke } from '../../../kit/basics/draw'
import { back } from '../../../kit/basics/ease'
import { helpStrip } from '../../../kit/play/hud'
import { baseMs, FOES, type Game, GROUND, LIVES, type Look, READY, RESULT, W } from '../rules'
import { drawCowboy, type Stance } from './cowboy'
import { drawScenery, drawVisitors } from './scenery'

const H = 600
const PLAYER: Look = { shirt: '#2e86c1', hat: '#f5deb3' }
const PLAYER_X = 200
const FOE_X = 600
/** The height on which messages are centred. */
const MESSAGE_Y = 200
const SERIF = 'Rockwell, Georgia, "DejaVu Serif", serif'
const GOLD = '#ffd35a'
const HELP = 'Wait for the red DRAW! — then press Space / click / tap. Too early and you lose the round.'

/** `hintT`: seconds that the help still shows. */
export function drawGame(ctx: Ctx, env: Env, game: Game, t: number, hintT: number, bestMs: number) {
  const { idx, phase } = game
  drawScenery(ctx)
  drawVisitors(ctx, game, t)
  drawCowboy(ctx, PLAYER_X, 1, PLAYER, stance(game, 1, t))
  // An idx past the last foe still shows the last one.
  drawCowboy(ctx, FOE_X, -1, FOES[Math.min(idx, FOES.length - 1)], stance(game, -1, t))
  drawBullet(ctx, game)
  if (phase === 'wait' || phase === 'ready') {
    // phaseT counts down, so the dark grows from 0 at READY to 1 at 0 and passes into the wait
    // phase without a jump.
    ctx.globalAlpha = phase === 'wait' ? 1 : 1 - game.phaseT / READY
    paste(ctx, vignette(), 0, 0, W, H)
    // Reset before the status bar and messages, which must not fade along.
    ctx.globalAlpha = 1
  }
  drawHud(ctx, env, game, bestMs)
  drawMessage(ctx, env, game, t)
  if (idx === 0) helpStrip(env, hintT, HELP, H - 24, 15)
}

/** Seconds since the duel was decided; `RESULT` while it isn't. */
const sinceShot = ({ phase, phaseT }: Game) => (phase === 'result' ? RESULT - phaseT : RESULT)

/**
 * Side 1 is the player and -1 the foe, the same values that flashSide holds and drawCowboy takes
 * as facing.
 */
function stance(game: Game, side: 1 | -1, t: number): Stance {
  const { phase, flashSide } = game
  return {
    pose: side > 0 ? game.playerState : game.foeState,
    since: sinceShot(game),
    firing: flashSide === side && sinceShot(game) < 0.3,
    nerves: phase === 'wait' ? 1 : 0,
    t,
  }
}

/** The dark that closes in before the signal. */
const vignette = painted(W / 4, H / 4, ctx => {
  // Painted at a quarter of the size in full-size coordinates, then stretched by paste. So soft a
  // gradient loses nothing by it.
  ctx.scale(0.25, 0.25)
  ctx.fillStyle = stops(ctx.createRadialGradient(W / 2, 320, 230, W / 2, 320, 560), {
    0: 'rgba(20,5,25,0)',
    1: 'rgba(20,5,25,0.75)',
  })
  ctx.fillRect(0, 0, W, H)
})

function drawBullet(ctx: Ctx, game: Game) {
  const { phase, foeState, flashSide } = game
  // Goes from 0 to 1 within 0.09 seconds of the shot.
  const k = sinceShot(game) / 0.09
  // After a false start nobody has fired.
  if (phase !== 'result' || k >= 1 || foeState === 'idle') return
  // The player's shot runs from 270 to 580, the foe's from 530 to 220. The height of 104 is the
  // muzzle's 112 times the figures' scale of 0.93.
  const from = flashSide > 0 ? PLAYER_X + 70 : FOE_X - 70
  const way = flashSide * (FOE_X - PLAYER_X - 90)
  // The near end catches up with the far one while the line fades, so the streak shrinks towards
  // its target.
  line(ctx, `rgba(255,246,200,${1 - k})`, 3, from + way * k, GROUND - 104, from + way, GROUND - 104)
}

function drawHud(ctx: Ctx, { text }: Env, { idx, lives, lastMs }: Game, bestMs: number) {
  ctx.fillStyle = 'rgba(25,10,28,0.78)'
  ctx.fillRect(0, 0, W, 42)
  ctx.fillStyle = 'rgba(255,211,90,0.55)'
  ctx.fillRect(0, 41, W, 2)
  text('QUICK DRAW', 16, 22, 18, GOLD, 'left', SERIF)
  // Clamped like the foe's look, so the count can't pass the number of foes.
  const duel = Math.min(idx, FOES.length - 1)
  text(`Duel ${duel + 1}/${FOES.length} — ${FOES[duel].name}`, W / 2, 22, 16)
  for (let i = 0; i < LIVES; i++) text(i < lives ? '🤠' : '·', W - 86 + 32 * i, 22, 22)
  // A best time of 0 means there is none yet and shows as a dash.
  text(`Best: ${bestMs ? `${bestMs} ms` : '—'}`, 16, 60, 14, '#ffe9c4', 'left')
  if (lastMs) text(`Last: ${lastMs} ms`, 16, 80, 14, '#ffe9c4', 'left')
}

function drawMessage(ctx: Ctx, { text }: Env, game: Game, t: number) {
  const { phase, phaseT, result, cue, idx } = game
  const mid = W / 2
  switch (phase) {
    case 'intro': {
      // Full strength until the last half second of the intro, then a fade to nothing.
      ctx.globalAlpha = Math.min(1, 2 * phaseT)
      board(ctx, 400, 100, GOLD)
      text('WANTED', mid, MESSAGE_Y - 30, 18, GOLD, 'center', SERIF)
      text(FOES[idx].name, mid, MESSAGE_Y, 32, '#fff', 'center', SERIF)
      // Rounded to tens: a base of 437 would show as 440.
      const about = 10 * Math.round(baseMs(idx) / 10)
      text(`draws in about ${about} ms`, mid, MESSAGE_Y + 32, 14, '#f0d9b5', 'center', SERIF)
      ctx.globalAlpha = 1
      return
    }
    case 'ready':
      return shout(ctx, 'READY…', MESSAGE_Y, 44, '#fff')
    case 'wait':
      ctx.globalAlpha = 0.85
      shout(ctx, 'STEADY…', MESSAGE_Y, 40, '#fff')
      // Reset before the cue, which appears at full strength over the paler word.
      ctx.globalAlpha = 1
      if (cue) shout(ctx, cue.text, MESSAGE_Y + 60, 64, '#ffe08a')
      return
    case 'draw':
      return shout(ctx, 'DRAW!', MESSAGE_Y + 40, 84, '#ff2d20', 1 + 0.04 * Math.sin(30 * t))
    case 'result': {
      // Without a result there is no text to show, so the board is left out.
      if (!result) return
      const color = result.win ? '#7dffb0' : '#ff6b5b'
      ctx.save()
      ctx.translate(mid, MESSAGE_Y)
      // Grows for a quarter of a second. Moving the origin to the board's middle and back makes it
      // grow from there instead of from the corner of the canvas.
      const pop = back(Math.min(1, sinceShot(game) / 0.25))
      ctx.scale(pop, pop)
      ctx.translate(-mid, -MESSAGE_Y)
      board(ctx, 460, 90, color)
      text(result.text, mid, MESSAGE_Y - 12, 40, color, 'center', SERIF)
      text(result.sub, mid, MESSAGE_Y + 27, 15)
      ctx.restore()
    }
  }
}

function board(ctx: Ctx, w: number, h: number, edge: string) {
  fillBox(ctx, (W - w) / 2, MESSAGE_Y - h / 2, w, h, 14, 'rgba(35,16,22,0.86)')
  stroke(ctx, edge, 3)
}

/** Large letters with a dark edge, readable before the sunset. */
function shout(ctx: Ctx, words: string, y: number, size: number, color: string, scale = 1) {
  // With the origin at the middle of the words, the pulse of DRAW! scales them in place.
  ctx.save()
  ctx.translate(W / 2, y)
  ctx.scale(scale, scale)
  centreText(ctx, `bold ${size}px ${SERIF}`)
  ctx.lineJoin = 'round'
  ctx.lineWidth = size / 8
  ctx.strokeStyle = 'rgba(30,8,20,0.8)'
  // The outline goes first, so the fill hides its inner half. At size 84 it is 10.5 wide and about
  // 5 shows. Round joins avoid spikes at sharp corners.
  ctx.strokeText(words, 0, 0)
  ctx.fillStyle = color
  ctx.fillText(words, 0, 0)
  ctx.restore()
}
