import type { Env } from '../../contract'
import {
  boxPath,
  type Color,
  type Ctx,
  disc,
  fillBox,
  line,
  mix,
  painted,
  paste,
  polygon,
  stops,
  stroke,
  upright,
  wash,
} from '../../kit/basics/draw'
import { back, ease } from '../../kit/basics/ease'
import type { Point, Rect } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { glow } from '../../kit/paint/light'
import { emoji, glowFill, stamp } from '../../kit/paint/stamp'
import { fadingText, helpStrip } from '../../kit/play/hud'
import { type Concert, LEAD_IN } from './concert'
import { accuracy, type Rank, type Run } from './rules'
import { SONGS, type Song, type Tune } from './songs'

export const GOLD = '#ffd84f'
export const GREEN = '#7dffb0'
export const RED = '#ff5d6c'
const SOFT = '#cdbfe8'

export const LANES = [
  { color: '#ff4f8b', letter: 'D', codes: ['KeyD', 'ArrowLeft'] },
  { color: '#ffb13b', letter: 'F', codes: ['KeyF', 'ArrowDown'] },
  { color: '#3bd6ff', letter: 'J', codes: ['KeyJ', 'ArrowUp'] },
  { color: '#8a5cff', letter: 'K', codes: ['KeyK', 'ArrowRight'] },
]

const W = 800
const H = 600
const MIDDLE = W / 2
/** Where notes appear and where they are hit; the width of a lane there. */
const TOP = 40
export const HIT_Y = 500
export const LW = 110

/** How near the highway is at that height: 1 at the hit line. */
const sc = (y: number) => 0.5 + (0.5 * (y - TOP)) / (HIT_Y - TOP)
/** The middle of a lane at that height; its edges lie half a lane aside. */
export const laneX = (lane: number, y: number) => MIDDLE + (lane - 1.5) * LW * sc(y)

export const CARDS = SONGS.map((_, i): Rect => ({ x: 170, y: 150 + 74 * i, w: 460, h: 62 }))

/** The song that is played. */
export type Show = {
  tune: Tune
  song: Song
  run: Run
  concert: Concert
  /** Seconds until the result, once no note is waiting any more. */
  left?: number
  /** Only once the song is over. */
  rank?: Rank
}

/** What only the screen knows. */
export type View = {
  t: number
  stars: (Point & { z: number })[]
  /** From 1 to 0 after each beat. */
  pulse: number
  /** From 1 to 0 after a press in each lane. */
  flash: number[]
  /** Notes that were just hit. */
  hits: { lane: number; perfect: boolean; age: number }[]
  judge?: { text: string; color: string; t: number }
  /** Seconds left of the help. */
  hintT: number
}

const JUDGE_TIME = 0.6
const HIT_TIME = 0.35

export const makeView = ({ rand }: Env): View => ({
  stars: Array.from({ length: 60 }, () => ({ x: rand(0, W), y: rand(0, H), z: rand(0, 1) })),
  t: 0,
  pulse: 0,
  flash: [0, 0, 0, 0],
  hits: [],
  hintT: 0,
})

export function advance(view: View, dt: number, show?: Show) {
  view.t += dt
  for (const star of view.stars) star.y = (star.y + 20 * star.z * dt) % H
  view.flash = view.flash.map(flash => Math.max(0, flash - 5 * dt))
  for (const hit of view.hits) hit.age += dt
  view.hits = view.hits.filter(({ age }) => age < HIT_TIME)
  if (view.judge) view.judge.t += dt
  if (view.judge && view.judge.t >= JUDGE_TIME) view.judge = undefined
  const time = show?.concert.time ?? 0
  view.pulse = show && time > 0 ? (1 - ((time / (4 * show.song.sd)) % 1)) ** 3 : 0
}

const night = painted(W, H, c => {
  wash(c, '#12062b', '#3a0f52')
  c.fillStyle = stops(c.createRadialGradient(MIDDLE, 90, 20, MIDDLE, 90, 430), {
    0: 'rgba(196,88,255,0.32)',
    1: 'rgba(196,88,255,0)',
  })
  c.fillRect(0, 0, W, H)
})

/** Fills the highway down to a height, from one edge to another: whole numbers are the middles of lanes. */
function fillLanes(ctx: Ctx, color: Color, from: number, to: number, bottom: number) {
  const corners = [laneX(from, TOP), TOP, laneX(to, TOP), TOP, laneX(to, bottom), bottom, laneX(from, bottom), bottom]
  polygon(ctx, color, ...corners)
}

const highway = painted(W, H, c => {
  fillLanes(c, upright(c, TOP, H, 'rgba(10,4,28,0.35)', 'rgba(10,4,28,0.9)'), -0.5, 3.5, H)
  LANES.forEach(({ color }, lane) => {
    fillLanes(c, upright(c, TOP, H, `${color}05`, `${color}22`), lane - 0.5, lane + 0.5, H)
  })
  for (let edge = 0; edge < 5; edge++) {
    const outer = edge % 4 === 0
    const paint = upright(c, TOP, H, 'rgba(214,170,255,0.05)', outer ? '#d9a8ff' : 'rgba(214,170,255,0.4)')
    line(c, paint, outer ? 3 : 1.5, laneX(edge - 0.5, TOP), TOP, laneX(edge - 0.5, H), H)
  }
})

/** A glossy bar, 84 by 32 pixels at the hit line. */
function paintNote(ctx: Ctx, color: string) {
  boxPath(ctx, -42, -16, 84, 32, 13)
  glowFill(ctx, upright(ctx, -16, 16, mix(color, '#ffffff', 0.12), mix(color, '#1a0638', 0.35)), color, 8)
  stroke(ctx, mix(color, '#ffffff', 0.75), 2.5)
  fillBox(ctx, -33, -12, 66, 7, 3.5, 'rgba(255,255,255,0.45)')
  fillBox(ctx, -14, -1, 28, 6, 3, '#fff')
}

export function makePainter(env: Env) {
  const { ctx, text } = env
  const bars = upright(ctx, H - 130, H, '#ff4f8b', '#5a2bd0')
  const beams = LANES.map(({ color }) => upright(ctx, TOP, HIT_Y, `${color}00`, color))

  function stage({ t, stars }: View, pulse: number) {
    paste(ctx, night(), 0, 0)
    ctx.fillStyle = '#f0dcff'
    for (const { x, y, z } of stars) {
      ctx.globalAlpha = 0.15 + 0.35 * z + 0.5 * pulse * z
      disc(ctx, x, y, 0.7 + 1.3 * z)
    }
    ctx.globalAlpha = 0.45
    ctx.fillStyle = bars
    ctx.beginPath()
    for (let i = 0; i < 20; i++) {
      const height = 30 + 60 * Math.abs(Math.sin(1.7 * i + 2 * t)) * (0.5 + pulse)
      ctx.roundRect(40 * i + 4, H - height, 32, height + 6, 6)
    }
    ctx.fill()
    ctx.globalAlpha = 1
  }

  // The menu

  function menu(view: View, selected: number, open: number, grades: readonly (Rank | undefined)[]) {
    stage(view, 0.2 + 0.2 * Math.sin(2 * view.t))
    text('🥁 BEAT TAP', MIDDLE, 66, 46)
    text('Choose a song', MIDDLE, 116, 20, SOFT)
    for (const [i, at] of CARDS.entries()) card(at, i, i === selected, i < open, grades[i])
    text('Arrows + Space, 1-5, or click a song', MIDDLE, 542, 17, SOFT)
    const sound = Arcade.muted ? '🔇 Muted — notes still play in time (silent)' : '🔊 Sound on for the full experience'
    text(sound, MIDDLE, 572, 16, SOFT)
  }

  function card({ x, y, w, h }: Rect, i: number, selected: boolean, open: boolean, rank?: Rank) {
    const { name, bpm, color } = SONGS[i]
    const lit = selected && open
    fillBox(ctx, x, y, w, h, 14, lit ? color : open ? 'rgba(46,22,84,0.92)' : 'rgba(16,8,32,0.88)')
    stroke(ctx, lit ? '#fff' : open ? color : selected ? '#8d7bb0' : 'rgba(255,255,255,0.12)', selected ? 3 : 1.5)
    text(`${i + 1}. ${name}`, x + 22, y + 22, 22, lit ? '#1a0830' : open ? '#fff' : '#85789e', 'left')
    const about = open ? `${bpm} BPM · ${'♪'.repeat(i + 1)}` : '🔒 locked'
    text(about, x + 22, y + 46, 15, lit ? '#35164f' : open ? SOFT : '#85789e', 'left')
    if (!rank) return
    // On its own colour the letter would vanish.
    disc(ctx, x + w - 36, y + h / 2, 24, lit ? '#1a0830' : 'rgba(0,0,0,0.25)')
    text(rank, x + w - 36, y + h / 2 + 2, 34, color)
  }

  // The highway

  /** Where something is drawn that crosses the hit line at song time `t`. */
  const yAt = (t: number, { tune, concert }: Show) => HIT_Y - ((t - concert.time) / tune.fall) * (HIT_Y - TOP)

  function beatLines(show: Show) {
    const beat = 4 * show.song.sd
    const { time } = show.concert
    for (let n = Math.ceil((time - 0.3) / beat); n * beat - time < show.tune.fall; n++) {
      const y = yAt(n * beat, show)
      const bar = n % 4 === 0
      const color = `rgba(225,200,255,${bar ? 0.42 : 0.13})`
      line(ctx, color, bar ? 2.5 : 1.5, laneX(-0.5, y), y, laneX(3.5, y), y)
    }
  }

  function receptors({ flash, hits, pulse }: View) {
    LANES.forEach(({ color, letter, codes }, lane) => {
      const x = laneX(lane, HIT_Y)
      const held = codes.some(code => env.keys[code])
      const half = 34 + 6 * flash[lane] + 3 * pulse
      if (flash[lane] || held) {
        ctx.globalAlpha = Math.max(flash[lane], held ? 0.5 : 0)
        glow(ctx, x, HIT_Y, 66, color)
      }
      ctx.globalAlpha = held ? 0.5 : 0.2 + 0.4 * flash[lane]
      fillBox(ctx, x - half, HIT_Y - 0.42 * half, 2 * half, 0.84 * half, 12, color)
      ctx.globalAlpha = 1
      stroke(ctx, flash[lane] > 0.5 ? '#fff' : color, 3.5)
      text(letter, laneX(lane, 537), 537, 20, held ? '#fff' : color)
    })
    for (const { lane, perfect, age } of hits) {
      const k = ease(age / HIT_TIME)
      const half = 42 + (perfect ? 40 : 22) * k
      const x = laneX(lane, HIT_Y)
      ctx.globalAlpha = 1 - k
      boxPath(ctx, x - half, HIT_Y - 0.42 * half, 2 * half, 0.84 * half, 16)
      stroke(ctx, perfect ? '#fff3c0' : LANES[lane].color, 5 * (1 - k) + 1)
    }
    ctx.globalAlpha = 1
  }

  function notes(show: Show) {
    const { run, tune, concert } = show
    let from = run.first
    let end = from
    // Missed notes fall on, out of the picture.
    while (from > 0 && yAt(run.notes[from - 1].t, show) <= H + 20) from--
    while (end < run.notes.length && run.notes[end].t - concert.time < tune.fall) end++
    // The nearest last: it lies before the others.
    for (let i = end - 1; i >= from; i--) {
      const { t, lane, state } = run.notes[i]
      const y = yAt(t, show)
      if (state === 'hit') continue
      const { color } = LANES[lane]
      ctx.save()
      // Out of the distance it fades in.
      ctx.globalAlpha = (state === 'missed' ? 0.3 : 1) * clamp((y - TOP) / 40, 0, 1)
      ctx.translate(laneX(lane, y), y)
      ctx.scale(sc(y), sc(y))
      stamp(ctx, `note ${color}`, 124, 72, c => paintNote(c, color))
      ctx.restore()
    }
  }

  // What is written over it

  function panel({ x, y, w, h }: Rect, edge: string) {
    fillBox(ctx, x, y, w, h, 14, 'rgba(16,7,36,0.82)')
    stroke(ctx, edge, 1.5)
  }

  function meter({ x, y, w, h }: Rect, share: number, color: string, rising = false) {
    fillBox(ctx, x, y, w, h, 9, 'rgba(255,255,255,0.14)')
    if (share <= 0) return
    if (rising) fillBox(ctx, x, y + h * (1 - share), w, h * share, 9, color)
    else fillBox(ctx, x, y, w * share, h, 9, color)
  }

  function hud({ tune, song, run, concert, rank }: Show, score: number) {
    panel({ x: 14, y: 14, w: 210, h: 104 }, `${tune.color}66`)
    text(tune.name, 28, 34, 18, tune.color, 'left')
    text(score, 28, 66, 30, '#fff', 'left')
    text(`${(100 * accuracy(run)).toFixed(1)}%`, 210, 94, 16, SOFT, 'right')
    meter({ x: 28, y: 91, w: 108, h: 6 }, clamp(concert.time / song.length, 0, 1), tune.color)

    const { health } = run
    panel({ x: 754, y: 114, w: 32, h: 312 }, 'rgba(255,255,255,0.16)')
    meter({ x: 760, y: 120, w: 20, h: 300 }, health / 100, health > 50 ? '#5dff9b' : health > 25 ? GOLD : RED, true)
    stamp(ctx, 'energy', 34, 34, c => emoji(c, '⚡', 24), 770, 448)
    const { combo } = run
    if (combo >= 5 && !rank) text(`${combo} combo`, MIDDLE, 226, 26 + Math.min(14, combo / 10), GOLD)
  }

  function judgement({ judge }: View) {
    if (!judge) return
    const left = JUDGE_TIME - judge.t
    ctx.globalAlpha = Math.min(1, 3 * left)
    const size = 38 + 12 * (1 - ease(8 * judge.t))
    const y = 320 - (30 * judge.t) / JUDGE_TIME
    text(judge.text, MIDDLE + 2, y + 3, size, 'rgba(10,0,25,0.7)')
    text(judge.text, MIDDLE, y, size, judge.color)
    ctx.globalAlpha = 1
  }

  function countIn({ concert, tune }: Show) {
    const { time, waiting } = concert
    if (waiting) return text('Starting audio…', MIDDLE, 280, 30, SOFT)
    if (time >= 0) return
    const go = time > -0.8
    const grown = back(Math.min(1, 5 * (time + (go ? 0.8 : LEAD_IN))))
    text(go ? 'GO!' : 'Get ready…', MIDDLE, 280, Math.max(1, (go ? 76 : 38) * grown), go ? tune.color : '#fff')
  }

  function result({ tune, run }: Show, rank: Rank, t: number) {
    const k = ease(4 * t)
    const color = rank === 'S' ? GOLD : tune.color
    ctx.globalAlpha = k
    ctx.fillStyle = 'rgba(8,2,20,0.6)'
    ctx.fillRect(0, 0, W, H)
    panel({ x: 200, y: 116 + 20 * (1 - k), w: 400, h: 344 }, color)
    if (rank === 'D') text('TRY AGAIN', MIDDLE, 158, 34, RED)
    else text('SONG CLEAR', MIDDLE, 158, 34, GREEN)
    const size = 150 * back(clamp(2.5 * (t - 0.2), 0, 1))
    glow(ctx, MIDDLE, 272, Math.max(0, size), color)
    if (size > 1) text(rank, MIDDLE, 278, size, color)
    text(`Perfect ${run.perfects}   Good ${run.goods}   Miss ${run.misses}`, MIDDLE, 386, 20)
    text(`Max combo ${run.maxCombo} · ${(100 * accuracy(run)).toFixed(1)}%`, MIDDLE, 422, 20, SOFT)
    ctx.globalAlpha = 1
  }

  function play(show: Show, view: View, score: number, { now, t }: { now: string; t: number }) {
    stage(view, view.pulse)
    paste(ctx, highway(), 0, 0)
    view.flash.forEach((flash, lane) => {
      if (!flash) return
      ctx.globalAlpha = 0.4 * flash
      fillLanes(ctx, beams[lane], lane - 0.5, lane + 0.5, HIT_Y)
    })
    ctx.globalAlpha = 1
    beatLines(show)
    receptors(view)
    notes(show)
    hud(show, score)
    judgement(view)
    if (now === 'play') {
      countIn(show)
      const help = 'Hit D F J K (or ←↓↑→ / tap lanes) as notes cross the line. Misses drain ⚡'
      helpStrip(env, view.hintT, help, 576, 17)
    }
    if (show.rank) result(show, show.rank, t)
    if (now !== 'fail') return
    ctx.fillStyle = `rgba(120,0,24,${0.55 * ease(3 * t)})`
    ctx.fillRect(0, 0, W, H)
    fadingText(env, 3 * t, 'OUT OF ENERGY', MIDDLE, 290, 52, '#fff')
  }

  return { menu, show: play }
}
