/** Sounds that a game makes itself. Without audio, with a context that doesn't run, or muted, it just plays on. */
import { now } from '../basics/time'

const SILENCE = 0.0001
/** Milliseconds after which a tone that waited for the sound to wake up is dropped. */
const LATE = 80

/** A gain that leads to `out`: it swells from `at` to its peak within `rise` seconds and is silent again at `end`. */
export function envelope(out: AudioNode, at: number, peak: number, rise: number, end: number): GainNode {
  const node = out.context.createGain()
  node.gain.setValueAtTime(SILENCE, at)
  node.gain.exponentialRampToValueAtTime(peak, at + rise)
  node.gain.exponentialRampToValueAtTime(SILENCE, end)
  node.connect(out)
  return node
}

export type Tone = { freq: number; seconds: number; wave?: OscillatorType; volume?: number }

/** A voice of two oscillators, the second a soft octave above. `stop` belongs in `destroy`. */
export function makeTones() {
  let audio: AudioContext | undefined

  function sound(context: AudioContext, { freq, seconds, wave = 'triangle', volume = 0.12 }: Tone) {
    const at = context.currentTime
    const swell = envelope(context.destination, at, volume, 0.02, at + seconds)
    for (const [type, pitch] of [
      [wave, freq],
      ['sine', 2 * freq],
    ] as const) {
      const oscillator = context.createOscillator()
      oscillator.type = type
      oscillator.frequency.value = pitch
      oscillator.connect(swell)
      oscillator.start(at)
      oscillator.stop(at + seconds + 0.05)
    }
  }

  /** Phones let sound begin in a press only, and suspend it with the page: call this when the player presses. */
  async function wake() {
    if (Arcade.muted) return undefined
    try {
      audio ??= new AudioContext()
      if (audio.state !== 'running') await audio.resume()
      return audio
    } catch {
      return undefined
    }
  }

  return {
    wake,
    async play(tone: Tone) {
      const due = now()
      const context = await wake()
      if (!context || now() - due > LATE) return
      try {
        sound(context, tone)
      } catch {} // the game plays on in silence
    },
    stop() {
      audio?.close().catch(() => {})
    },
  }
}
