import { existsSync, readdirSync } from 'node:fs'
import { afterEach, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest'
import { isJoined } from '../../site/arcade/app/progress/join'
import type { Definition, GameDefinition, Runner } from '../../site/arcade/contract'
import { rng } from '../../site/arcade/kit/basics/random'
import { makePage, type Page } from './page'

const GAMES = new URL('../../site/arcade/games/', import.meta.url)
/** Frames of play in each of the states below. */
const FRAMES = 1800
/** Milliseconds a frame: 30, 60 and 144 a second, two at once, and a page that was hidden. */
const PACES = [1000 / 30, 1000 / 60, 1000 / 144, 0, 5000]
const KEYS = [
  ...['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'ArrowLeft', 'ArrowRight', 'Space', 'Space', 'Enter'],
  ...['Escape', 'Backspace', 'Tab', 'ShiftLeft', 'Digit1', 'Digit2', 'Digit3', 'Digit9', 'Digit0'],
  ...Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ', letter => `Key${letter}`),
]
const NONSENSE = [null, 'x', -7, 1e9, 0.5, true, [], {}, [null], [[]], { a: null }, ['x', -1], '']

/** Replaces values deep inside what a game has saved. */
function spoil(value: unknown, random: () => number): unknown {
  if (random() < 0.25) return NONSENSE[Math.floor(random() * NONSENSE.length)]
  if (Array.isArray(value)) return value.map(entry => spoil(entry, random))
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([name, entry]) => [name, spoil(entry, random)]))
}

/** A pause lets go of every held key, and nothing that was charged with one goes off. */
function pause(runner: Runner) {
  const sound = vi.spyOn(Arcade, 'sfx').mockClear()
  runner.togglePause()
  expect(sound, 'sounds of a pause').not.toHaveBeenCalled()
}

/** Plays with both hands and no plan: held keys, taps, drags, pauses, restarts. */
function play(page: Page, id: string, random: () => number) {
  let over = 0
  const scores: number[] = []
  const runner = page.open(id, {
    onScore: (score, best) => scores.push(score, best),
    onOver: result => {
      over = result ? 1 : 0
    },
  })
  // One that failed would play on beside the next.
  onTestFinished(runner.stop)
  const { width, height } = page.canvas
  const held = new Map<string, number>()
  let x = width / 2
  let y = height / 2
  let pressed = 0
  runner.begin()
  for (let n = 0; n < FRAMES; n++) {
    if (random() < 0.1) {
      const code = KEYS[Math.floor(random() * KEYS.length)]
      page.key(code, true, held.has(code))
      held.set(code, n + Math.floor(random() * 25))
    }
    for (const [code, until] of held) {
      if (until > n) continue
      page.key(code, false)
      held.delete(code)
    }
    if (pressed === 1) page.pointer('up', x, y)
    pressed = Math.max(0, pressed - 1)
    if (pressed || random() < 0.1) {
      x = Math.max(-20, Math.min(width + 20, x + (random() - 0.5) * 120))
      y = Math.max(-20, Math.min(height + 20, y + (random() - 0.5) * 120))
      page.pointer('move', x, y)
    } else if (random() < 0.08) {
      x = random() * width
      y = random() * height
      page.pointer('down', x, y)
      pressed = 1 + Math.floor(random() * 12)
    }
    if (random() < (held.has('Space') ? 0.1 : 0.002)) pause(runner)
    else if (runner.isPaused() && random() < 0.2) runner.togglePause()
    if (over && ++over > 20) runner.restart()

    const painted = page.canvas.painted
    page.frame(PACES[random() < 0.02 ? 4 : random() < 0.02 ? 3 : Math.floor(n / 60) % 3])
    // An `expect` costs more than many a game's frame.
    if (page.errors.length || page.canvas.painted === painted || page.canvas.depth) {
      expect(page.errors).toEqual([])
      expect(page.canvas.painted, 'operations of a frame').toBeGreaterThan(painted)
      expect(page.canvas.depth, 'drawing states left over').toBe(0)
    }
  }
  runner.stop()
  expect(vi.getTimerCount(), 'timers that outlive the game').toBe(0)
  expect(scores.every(Number.isFinite), 'scores are numbers').toBe(true)
  const foreign = [...page.stored.keys()].filter(
    key => !key.startsWith(`arcade.save.${id}.`) && key !== `arcade.best.${id}`,
  )
  expect(foreign).toEqual([])
}

/**
 * Taps, drags, hovers and presses keys with one hand, and gives all that is heard and painted. `bare`: the game is told
 * where the pointer is, whether it is down and which key it is, and nothing else; and the arcade, an older one, keeps
 * no pictures.
 */
function playByHand(page: Page, def: GameDefinition, bare: boolean) {
  const heard: unknown[] = []
  const create: GameDefinition['create'] = env => {
    const pointer = new Proxy(env.pointer, {
      get: (told, name) => (['x', 'y', 'down'].includes(String(name)) ? Reflect.get(told, name) : undefined),
    })
    const given = { ...env, finish: undefined, onArrival: undefined }
    const instance = def.create(bare ? { ...given, pointer } : given)
    if (!bare) return instance
    return {
      ...instance,
      key: (code, down, { repeat }) => instance.key?.(code, down, { code, repeat }),
      pointer: (type, x, y, { button, pointerType }) => instance.pointer?.(type, x, y, { button, pointerType }),
    }
  }
  const sound = vi.spyOn(Arcade, 'sfx').mockImplementation(name => void heard.push(name))
  const { paintings } = Arcade
  const { ResizeObserver } = globalThis
  if (bare) {
    Object.assign(Arcade, { paintings: undefined })
    vi.stubGlobal('ResizeObserver', undefined)
  }
  const random = rng(7)
  page.stored.clear()
  page.seed(7)
  const runner = Arcade.run({ ...def, create }, page.canvas, { onScore: score => heard.push(score) })
  runner.begin()
  for (let press = 1; press <= 40; press++) {
    // Every touch is a finger of its own.
    const finger = press % 4 ? press + 1 : undefined
    let x = random() * page.canvas.width
    let y = random() * page.canvas.height
    page.pointer('down', x, y, finger)
    for (let n = Math.floor(random() * 12); n > 0; n--) {
      x += (random() - 0.5) * 60
      y += (random() - 0.5) * 60
      page.pointer('move', x, y, finger)
      page.frame(16)
    }
    page.pointer('up', x, y, finger)
    const code = KEYS[Math.floor(random() * KEYS.length)]
    const isPressed = code !== 'KeyP' && press % 2
    if (isPressed) runner.press(code, true)
    for (let n = Math.floor(random() * 20); n > 0; n--) page.frame(16)
    if (isPressed) runner.press(code, false)
    heard.push(page.canvas.painted)
  }
  runner.stop()
  sound.mockRestore()
  Object.assign(Arcade, { paintings })
  vi.stubGlobal('ResizeObserver', ResizeObserver)
  expect(page.errors).toEqual([])
  return heard
}

/** Plays the games whose place in the list leaves `part` when divided by `parts`; each file of tests takes a share. */
export function playGames(part: number, parts: number) {
  const ids = readdirSync(GAMES)
    .filter(id => existsSync(new URL(`${id}/index.ts`, GAMES)))
    .filter((_, i) => i % parts === part)
  let page: Page
  beforeAll(async () => {
    page = await makePage()
  })
  afterEach(() => {
    page.stored.clear()
    page.errors = []
    page.canvas.depth = 0
    page.missing = () => null
    Arcade.perks.unlockAll = false
    vi.clearAllTimers()
  })

  describe.each(ids)('%s', id => {
    let def: Definition
    beforeAll(async () => {
      await page.load(id)
      def = Arcade.byId[id]!
    })
    const round = (seed: number) => {
      if ('url' in def) return
      page.seed(seed)
      play(page, id, rng(seed + 100))
    }

    it('registers under its own name', () => expect(def?.id).toBe(id))

    it('stores nothing but records when it is only opened, and all of them are known to be records', () => {
      if ('url' in def) return
      const game = def
      const readers: (() => void)[] = []
      const followed = new Set<string>()
      const create: GameDefinition['create'] = env =>
        game.create({
          ...env,
          load(key, fallback) {
            followed.add(key)
            return env.load(key, fallback)
          },
          onArrival: read => void readers.push(read),
        })
      const runner = Arcade.run({ ...game, create }, page.canvas)
      const stored = [...page.stored.keys()].map(key => key.replace('arcade.', ''))
      // Records are read again when other devices have added to them; boards in play are too, but only as a whole.
      followed.clear()
      for (const read of readers) read()
      const records = [...followed].filter(key => !/^game\d?$/.test(key)).map(key => `save.${id}.${key}`)
      runner.stop()
      expect(
        [...stored, ...records].filter(key => !isJoined(key)),
        'settings nobody chose, or records missing in app/progress/join.ts',
      ).toEqual([])
    })

    it('plays alike in an arcade that tells and keeps less', () => {
      if ('url' in def) return
      Arcade.perks.unlockAll = true
      const [full, bare] = [false, true].map(bare => {
        page.canvas.painted = 0
        return playByHand(page, def as GameDefinition, bare)
      })
      expect(bare).toEqual(full)
    })

    it('plays for a new player, and again with what that left behind spoiled', () => {
      round(1)
      const random = rng(5)
      for (const [key, text] of page.stored) page.stored.set(key, JSON.stringify(spoil(JSON.parse(text), random)))
      round(2)
    })

    it('plays with every level unlocked, after other games have taken the room of its pictures', () => {
      Arcade.perks.unlockAll = true
      if (!('url' in def))
        for (const id of ['one', 'two']) Arcade.run({ ...def, id, create: () => ({}) }, page.canvas).stop()
      round(3)
    })

    it('plays when every saved value is of the wrong kind', () => {
      for (const turn of [0, 5]) {
        page.stored.clear()
        page.missing = key => JSON.stringify(NONSENSE[(key.length + turn) % NONSENSE.length])
        round(4 + turn)
      }
    })
  })
}
