import type { SoundName } from '../../contract'

type Tone = {
  /** Milliseconds after the call; without it the tone starts within the call. */
  after?: number
  freq: number
  seconds: number
  wave: OscillatorType
  volume: number
  /** The frequency that the tone glides to. */
  slide?: number
}

const chime = (freq: number, after: number): Tone => ({ after, freq, seconds: 0.15, wave: 'triangle', volume: 0.07 })

const SFX: Record<SoundName, Tone[]> = {
  blip: [{ freq: 660, seconds: 0.06, wave: 'square', volume: 0.04 }],
  hit: [{ freq: 220, seconds: 0.08, wave: 'square', volume: 0.06 }],
  score: [
    { freq: 880, seconds: 0.07, wave: 'square', volume: 0.05 },
    { after: 60, freq: 1320, seconds: 0.08, wave: 'square', volume: 0.04 },
  ],
  die: [{ freq: 400, seconds: 0.5, wave: 'sawtooth', volume: 0.06, slide: 60 }],
  jump: [{ freq: 300, seconds: 0.15, wave: 'square', volume: 0.05, slide: 700 }],
  win: [chime(523, 0), chime(659, 110), chime(784, 220), chime(1046, 330)],
  shoot: [{ freq: 900, seconds: 0.1, wave: 'square', volume: 0.03, slide: 200 }],
  boom: [{ freq: 120, seconds: 0.35, wave: 'sawtooth', volume: 0.08, slide: 30 }],
}

/** One for the page; made by the first tone that sounds. */
let audio: AudioContext | undefined

/** Milliseconds after which a tone that waited for the sound to wake up is dropped. */
const LATE = 80

/** Phones suspend the sound of a page that was in the background; it comes back at the next tap or key. */
export function wakeSound() {
  if (audio?.state === 'suspended' || (audio?.state as string) === 'interrupted') audio?.resume().catch(() => {})
}

async function play({ freq, seconds, wave, volume, slide }: Tone) {
  audio ??= new AudioContext()
  if (audio.state !== 'running') {
    const asked = performance.now()
    await audio.resume()
    if (performance.now() - asked > LATE) return
  }
  const start = audio.currentTime
  const end = start + seconds
  const oscillator = audio.createOscillator()
  const gain = audio.createGain()
  oscillator.type = wave
  oscillator.frequency.setValueAtTime(freq, start)
  if (slide) oscillator.frequency.exponentialRampToValueAtTime(Math.max(30, slide), end)
  gain.gain.setValueAtTime(volume, start)
  gain.gain.exponentialRampToValueAtTime(0.0001, end)
  oscillator.connect(gain).connect(audio.destination)
  oscillator.start(start)
  oscillator.stop(end)
}

/** Plays a named sound. Each tone asks `muted` when it is due, so muting stops the ones still to come. */
export function playSound(name: SoundName, muted: () => boolean) {
  for (const tone of SFX[Object.hasOwn(SFX, name) ? name : 'blip']) {
    const due = () => {
      // No audio here: a silent arcade.
      if (!muted()) play(tone).catch(() => {})
    }
    if (tone.after === undefined) due()
    else setTimeout(due, tone.after)
  }
}
