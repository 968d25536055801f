import { afterEach, expect, it, vi } from 'vitest'
import { makeTones } from './tones'

afterEach(() => vi.unstubAllGlobals())

const param = { setValueAtTime() {}, exponentialRampToValueAtTime() {} }

/** An audio platform that counts what sounds; `resume` may keep the game waiting. */
function setUp(state: string, resume: () => Promise<void>, muted = false) {
  const counts = { contexts: 0, voices: 0 }
  const arcade = { muted }
  vi.stubGlobal('Arcade', arcade)
  vi.stubGlobal(
    'AudioContext',
    class {
      state = state
      currentTime = 0
      destination = { context: this }
      resume = resume
      constructor() {
        counts.contexts++
      }
      createGain = () => ({ gain: param, connect() {} })
      createOscillator = () => ({ frequency: {}, connect() {}, stop() {}, start: () => counts.voices++ })
    },
  )
  return { counts, arcade }
}
const TONE = { freq: 440, seconds: 0.2 }

it('asks for the mute switch before every tone', async () => {
  const { counts, arcade } = setUp('running', async () => {}, true)
  const tones = makeTones()
  await tones.play(TONE)
  expect(counts).toEqual({ contexts: 0, voices: 0 })
  arcade.muted = false
  await tones.play(TONE)
  await tones.play(TONE)
  expect(counts).toEqual({ contexts: 1, voices: 4 })
})

it('drops tones that waited too long, and those that no platform can play', async () => {
  let time = 0
  vi.spyOn(performance, 'now').mockImplementation(() => time)
  const { counts } = setUp('suspended', async () => {
    time += 500
  })
  await makeTones().play(TONE)
  expect(counts.voices).toBe(0)
  setUp('suspended', () => Promise.reject(new Error('not allowed')))
  await makeTones().play(TONE)
  vi.stubGlobal('AudioContext', undefined)
  await makeTones().play(TONE)
})
