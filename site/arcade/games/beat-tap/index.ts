import type { Env, GameInstance } from '../../contract'
import { clamp } from '../../kit/basics/number'
import { isRecord, whole } from '../../kit/basics/saved'
import { makeLadder } from '../../kit/levels/ladder'
import { makePicker } from '../../kit/levels/picker'
import { byLevel, makeRecord } from '../../kit/levels/records'
import { makeScreens } from '../../kit/menu/screens'
import { startConcert } from './concert'
import { advance, CARDS, GOLD, GREEN, HIT_Y, LANES, LW, laneX, makePainter, makeView, RED, type Show } from './draw'
import { accuracy, type Event, grade, isOver, newRun, pass, press, RANKS, type Rank } from './rules'
import { generate, SONGS } from './songs'

/** Seconds that the result and a failure stay before the round ends. */
const RESULT = 3
const FAILURE = 1.6
/** Seconds from the end of a song to its result. */
const SILENCE = 0.8

function create(env: Env): GameInstance {
  const { fx, keys, sfx } = env
  const ladder = makeLadder(env, SONGS.length)
  const screens = makeScreens<'menu' | 'play' | 'fail' | 'result'>(env, 'menu')
  const paint = makePainter(env)
  const view = makeView(env)
  const bySong = <T>(key: string, read: (value: unknown) => T) =>
    makeRecord(env, key, stored => SONGS.map((_, i) => read(isRecord(stored) && stored[i])), byLevel)
  const grades = bySong('grades', value => RANKS.find(rank => rank === value))
  const scores = bySong('scores', value => whole(value, 0))
  const picker = makePicker(env, CARDS, ladder.open, 1, start, i => {
    sfx('hit')
    fx.text(400, CARDS[i].y + 20, 'Pass the previous song first', '#ffb0b0', 18)
  })
  let show: Show | undefined

  function start(i: number) {
    const tune = SONGS[i]
    const song = generate(tune)
    const concert = startConcert(tune, song)
    show = { tune, song, concert, run: newRun(song.notes, i ? 8 : 6) }
    view.hintT = 5
    env.setScore(0)
    env.setStatus(`${tune.name} — ${tune.bpm} BPM, ${song.notes.length} notes${concert.silent ? ' (silent mode)' : ''}`)
    screens.go('play')
  }

  // What the player sees and hears of the rules

  function judge(text: string, color: string) {
    view.judge = { text, color, t: 0 }
  }

  function tell({ tune, run, concert }: Show, events: Event[]) {
    for (const event of events) {
      if (event.kind === 'hit') tellHit(event, run.combo, tune.color)
      else if (event.kind === 'miss') {
        judge('MISS', RED)
        sfx('hit')
      } else {
        concert.stop()
        fx.shake(10, 0.4)
        fx.flash(RED, 0.25)
        screens.go('fail')
      }
    }
  }

  function tellHit({ lane, perfect, points }: Extract<Event, { kind: 'hit' }>, combo: number, color: string) {
    const { color: own } = LANES[lane]
    env.addScore(points)
    view.hits.push({ lane, perfect, age: 0 })
    if (perfect) judge('PERFECT', GOLD)
    else judge('GOOD', GREEN)
    const sparks = perfect ? [own, '#fff', GOLD] : [own, '#fff']
    fx.burst(laneX(lane, HIT_Y), HIT_Y, sparks, perfect ? 16 : 8, perfect ? 240 : 150, { gravity: 200 })
    if (combo % 50) return
    fx.text(400, 300, `${combo} COMBO!`, GOLD, 34)
    fx.flash(color, 0.12)
    sfx('score')
  }

  function finish(show: Show) {
    const { tune, run, concert } = show
    const i = SONGS.indexOf(tune)
    const rank = grade(accuracy(run))
    concert.stop()
    screens.go('result')
    show.rank = rank
    grades.change(() => {
      if (RANKS.indexOf(rank) > RANKS.indexOf(grades.value[i] as Rank)) grades.value[i] = rank
    })
    scores.change(() => {
      scores.value[i] = Math.max(scores.value[i], env.getScore())
    })
    if (rank === 'D') return
    ladder.reach(i + 2)
    sfx('win')
    fx.burst(400, 220, [tune.color, '#fff', GOLD], 60, 360, { up: 100 })
  }

  function end({ tune: { name }, run, rank }: Show) {
    const combo = `max combo ${run.maxCombo}`
    const percent = `${(100 * accuracy(run)).toFixed(1)}%`
    if (!rank) env.gameOver(`Out of energy in ${name} — ${run.perfects} perfect, ${combo}`)
    else if (rank === 'D') env.gameOver(`${name}: rank D (${percent}) — need C to pass`)
    else env.win(`${name}: rank ${rank} (${percent}), ${combo}`)
  }

  function hit(lane: number) {
    if (!show || screens.now !== 'play' || show.concert.waiting) return
    view.flash[lane] = 1
    view.hintT = Math.min(view.hintT, 1.5)
    tell(show, press(show.run, lane, show.concert.now()))
  }

  return {
    update(dt) {
      screens.step(dt)
      show?.concert.step(dt)
      advance(view, dt, show)
      if (!show) return
      const { run, song, concert } = show
      if (screens.now === 'play') {
        view.hintT -= dt
        tell(show, pass(run, concert.time))
        if (screens.now !== 'play' || !isOver(run)) return
        // Counted by `dt`, not by the song: for a player who leaves now, the rest passes in a moment.
        show.left = (show.left ?? song.length + SILENCE - concert.time) - dt
        if (show.left <= 0) finish(show)
      } else if (screens.t >= (screens.now === 'fail' ? FAILURE : RESULT)) end(show)
    },

    draw() {
      if (show) paint.show(show, view, env.getScore(), screens)
      else paint.menu(view, picker.selIdx, ladder.open(), grades.value)
    },

    key(code, down, e) {
      show?.concert.wake()
      if (!screens.hears(code, down, e)) return
      if (screens.now === 'menu') return picker.key(code, down, e)
      const lane = LANES.findIndex(({ codes }) => codes.includes(code))
      if (lane < 0 || !down || e.repeat) return
      // The other key of the lane may still be down.
      if (!LANES[lane].codes.some(other => other !== code && keys[other])) hit(lane)
    },

    pointer(type, x, y) {
      show?.concert.wake()
      if (screens.now === 'menu') picker.pointer(type, x, y)
      else if (type === 'down') hit(clamp(Math.floor((x - laneX(-0.5, HIT_Y)) / LW), 0, 3))
    },

    decided: () => !!show && (screens.now !== 'play' || isOver(show.run)),
    destroy: () => show?.concert.stop(),
  }
}

Arcade.register({
  id: 'beat-tap',
  title: 'Beat Tap',
  category: 'Skill',
  icon: '🥁',
  color: '#ff4f8b',
  description:
    'A rhythm game with procedurally composed beats. Hit the falling notes in time with the music across five songs — chase Perfects, keep the combo and earn an S rank.',
  controls: 'D F J K or ←↓↑→ to hit the four lanes. Touch/click a lane. Menu: arrows + Space or click a song.',
  touchPad: true,
  create,
})
