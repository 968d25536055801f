/** The instruments. They play on any audio context, at the times they are told. */
import { once } from '../../kit/basics/draw'
import { envelope } from '../../kit/play/tones'
import type { Song, Step, Tune } from './songs'

/** The frequency of a MIDI note. */
const mtof = (midi: number) => 440 * 2 ** ((midi - 69) / 12)

const SAMPLES = 24000
/** Half a second of noise for all drums. */
const hiss = once(() => {
  const buffer = new AudioBuffer({ length: SAMPLES, sampleRate: 2 * SAMPLES })
  const samples = buffer.getChannelData(0)
  for (let i = 0; i < SAMPLES; i++) samples[i] = 2 * Math.random() - 1
  return buffer
})

/** How loud the melody is: the fuller the wave, the softer. */
const PEAKS: Partial<Record<OscillatorType, number>> = { triangle: 0.2, sawtooth: 0.14 }
const STRINGS = 0.036

type Voice = { midi: number; seconds: number; wave: OscillatorType; peak: number; cutoff: number; detune?: number }

/** Gives the function that plays a step of the song at an audio time. */
export function makeBand(out: AudioNode, { lead }: Tune, { sd }: Song) {
  const { context } = out
  const echo = makeEcho(out, 3 * sd)

  function filtered(to: AudioNode, type: BiquadFilterType, frequency: number) {
    const filter = new BiquadFilterNode(context, { type, frequency })
    filter.connect(to)
    return filter
  }

  function kick(at: number) {
    const drum = new OscillatorNode(context, { frequency: 150 })
    drum.frequency.setValueAtTime(150, at)
    drum.frequency.exponentialRampToValueAtTime(42, at + 0.13)
    drum.connect(envelope(out, at, 0.9, 0.004, at + 0.3))
    drum.start(at)
    drum.stop(at + 0.32)
  }

  function noise(at: number, over: number, peak: number, seconds: number) {
    const source = new AudioBufferSourceNode(context, { buffer: hiss() })
    source.connect(filtered(envelope(out, at, peak, 0.004, at + seconds), 'highpass', over))
    source.start(at)
    source.stop(at + seconds + 0.02)
  }

  function snare(at: number) {
    noise(at, 1300, 0.45, 0.17)
    const skin = new OscillatorNode(context, { type: 'triangle', frequency: 200 })
    skin.connect(envelope(out, at, 0.3, 0.004, at + 0.09))
    skin.start(at)
    skin.stop(at + 0.1)
  }

  function tone(at: number, { midi, seconds, wave, peak, cutoff, detune = 0 }: Voice, to = out) {
    const string = new OscillatorNode(context, { type: wave, frequency: mtof(midi), detune })
    string.connect(filtered(envelope(to, at, peak, 0.01, at + Math.max(0.06, seconds)), 'lowpass', cutoff))
    string.start(at)
    string.stop(at + seconds + 0.05)
  }

  /** Soft strings that swell, hold the chord for a bar and pass it on to the next. */
  function strings(at: number, chord: number[]) {
    const end = at + 16 * sd
    const swell = new GainNode(context, { gain: 0 })
    swell.gain.setValueAtTime(0, at)
    swell.gain.linearRampToValueAtTime(STRINGS, at + 2 * sd)
    swell.gain.setValueAtTime(STRINGS, end - sd)
    swell.gain.linearRampToValueAtTime(0, end + sd)
    swell.connect(out)
    const soft = filtered(swell, 'lowpass', 900)
    for (const midi of chord) {
      const string = new OscillatorNode(context, { type: 'sawtooth', frequency: mtof(midi) })
      string.connect(soft)
      string.start(at)
      string.stop(end + sd)
    }
  }

  return (step: Step, at: number) => {
    if (step.kick) kick(at)
    if (step.snare) snare(at)
    if (step.hat === 'closed') noise(at, 7000, 0.07, 0.045)
    if (step.hat === 'open') noise(at, 7000, 0.12, 0.18)
    if (step.bass >= 0) tone(at, { midi: step.bass, seconds: 1.8 * sd, wave: 'sawtooth', peak: 0.22, cutoff: 520 })
    if (step.mel >= 0) {
      // Two strings a little out of tune sound like more than one.
      for (const detune of [-6, 6]) {
        tone(
          at,
          { midi: step.mel, seconds: step.dur, wave: lead, peak: PEAKS[lead] ?? 0.09, cutoff: 2600, detune },
          echo,
        )
      }
    }
    if (step.pad.length) strings(at, step.pad)
  }
}

/** What goes in comes out at once, and again in time with the song, ever softer. */
function makeEcho(out: AudioNode, delayTime: number): AudioNode {
  const { context } = out
  const dry = new GainNode(context)
  const delay = new DelayNode(context, { delayTime })
  const soft = new GainNode(context, { gain: 0.28 })
  dry.connect(out)
  dry.connect(delay).connect(soft).connect(out)
  soft.connect(delay)
  return dry
}
