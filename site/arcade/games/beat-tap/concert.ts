/**
 * Plays a song and keeps its time: what is heard, judged and drawn goes by this one clock. Without sound (muted at the
 * start, or no audio) the song runs silently by the page's clock. After a pause it goes on where it stood.
 */
import { now } from '../../kit/basics/time'
import type { Song, Tune } from './songs'
import { makeBand } from './synth'

/** Seconds before the first step. */
export const LEAD_IN = 2.2
/** Steps are handed to the audio this long before they sound; those that are later than `LATE` stay silent. */
const AHEAD = 0.15
const LATE = 0.03
/** A longer time between two frames was a pause: whatever still sounds then falls silent. */
const GAP = 0.25
/** How long the song waits for audio that doesn't run. */
const PATIENCE = 0.8
const VOLUME = 0.7

/** One for all songs: a page may open only a few. */
let shared: AudioContext | undefined

export type Concert = ReturnType<typeof startConcert>

export function startConcert(tune: Tune, song: Song) {
  let audio: AudioContext | undefined
  let master: GainNode | undefined
  let play: ReturnType<typeof makeBand> | undefined
  /** Song time as of the last frame. */
  let time = -LEAD_IN
  /** The clock at song time 0; undefined while the song waits for the audio. */
  let origin: number | undefined
  /** The clock at the last frame. */
  let last = 0
  let nextStep = 0
  let waited = 0
  /** Seconds by which the sound's clock is ahead of the page's. */
  let shift = 0

  if (!Arcade.muted) {
    try {
      audio = shared ??= new AudioContext()
      master = new GainNode(audio, { gain: VOLUME })
      // Kick, snare and bass together would be too loud.
      const limiter = new DynamicsCompressorNode(audio, {
        threshold: -8,
        ratio: 12,
        knee: 6,
        attack: 0.002,
        release: 0.12,
      })
      master.connect(limiter).connect(audio.destination)
      play = makeBand(master, tune, song)
    } catch {
      audio = undefined
    }
  }

  /** Seconds of a clock that stands where the listener is: sound that leaves the audio now is heard a little later. */
  function clock(): number {
    const page = now() / 1000
    if (!audio) return page
    const heard = audio.currentTime - (audio.outputLatency || audio.baseLatency || 0)
    // The audio's time moves in jerks, a buffer at a time. The page's clock is smooth, and follows it gently.
    const off = heard - page - shift
    shift += Math.abs(off) > 0.05 ? off : 0.02 * off
    return page + shift
  }

  function wake() {
    if (audio && audio.state !== 'running') audio.resume().catch(() => {})
  }

  function stop() {
    if (!audio || !master) return
    const gain = master
    master = undefined
    gain.gain.setTargetAtTime(0, audio.currentTime, 0.04)
    const end = new ConstantSourceNode(audio)
    end.onended = () => gain.disconnect()
    end.start()
    end.stop(audio.currentTime + 0.4)
  }

  function schedule() {
    if (!audio || !master || !play || origin === undefined) return
    const { currentTime } = audio
    const { gain } = master
    gain.cancelScheduledValues(currentTime)
    gain.setTargetAtTime(Arcade.muted ? 0 : VOLUME, currentTime, 0.01)
    gain.setTargetAtTime(0, currentTime + GAP, 0.04)
    for (; nextStep < song.steps.length; nextStep++) {
      const at = origin + nextStep * song.sd
      if (at >= currentTime + AHEAD) break
      if (at >= currentTime - LATE && !Arcade.muted) play(song.steps[nextStep], Math.max(at, currentTime))
    }
  }

  wake()
  return {
    silent: !audio,
    /** Phones let sound begin in some presses only: call this in each. */
    wake,
    stop,
    get time() {
      return time
    },
    get waiting() {
      return origin === undefined
    },

    /** Song time at this very moment, finer than the frames. */
    now(): number {
      const reading = clock()
      return origin === undefined || reading - last > GAP ? time : reading - origin
    },

    step(dt: number) {
      if (audio && audio.state !== 'running') {
        origin = undefined
        waited += dt
        if (waited < PATIENCE) return
        stop()
        audio = undefined
      }
      waited = 0
      const reading = clock()
      if (origin === undefined || reading - last > GAP) {
        origin = reading - time - dt
        nextStep = Math.max(0, Math.ceil(time / song.sd))
      }
      last = reading
      time = reading - origin
      schedule()
    },
  }
}
