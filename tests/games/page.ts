import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { inject, vi } from 'vitest'
import type { ArcadeApi, PageCallbacks, Runner } from '../../site/arcade/contract'
import { rng } from '../../site/arcade/kit/basics/random'
import { makeSurface, type Surface } from './surface'

/** What stands under the arcade's keys: nothing at all, or nonsense under every key that a game asks for. */
export type Storage = Map<string, string>

const PREFIX = 'arcade.'

/** A page without a screen: events, storage, frames and clocks in the hands of the test. */
export type Page = {
  canvas: Surface
  stored: Storage
  /** What a read of a missing key finds. */
  missing: (key: string) => string | null
  errors: unknown[]
  /** Runs the game's script. */
  load(id: string): Promise<void>
  open(id: string, callbacks?: PageCallbacks): Runner
  /** Shows the next frame `ms` later. */
  frame(ms: number): void
  key(code: string, down: boolean, repeat?: boolean): void
  /** Another window takes the focus. */
  blur(): void
  /** At a place given in the game's own pixels. */
  pointer(type: 'down' | 'move' | 'up', x: number, y: number, finger?: number): void
  /** From here on chance and the clock run as they did after the last such call. */
  seed(value: number): void
}

const letterOf = (code: string) => (code === 'Space' ? ' ' : code.replace(/^(Key|Digit)/, '').toLowerCase())

async function runScript(name: string) {
  await import(/* @vite-ignore */ pathToFileURL(join(inject('scripts'), `${name}.js`)).href)
}

export async function makePage(): Promise<Page> {
  const events = new EventTarget()
  const canvasEvents = new EventTarget()
  const canvas = makeSurface()
  let frames: FrameRequestCallback[] = []
  let time = 1000
  let clock = 0
  let random = rng(1)

  const page: Page = {
    canvas,
    stored: new Map(),
    missing: () => null,
    errors: [],
    load: id => runScript(`games/${id}`),
    open(id, callbacks) {
      const def = Arcade.byId[id]
      if (!def || 'url' in def) throw new Error(`no game "${id}"`)
      return Arcade.run(def, canvas, callbacks)
    },
    frame(ms) {
      time += ms
      vi.advanceTimersByTime(ms)
      const due = frames
      frames = []
      for (const callback of due) callback(time)
    },
    key(code, down, repeat = false) {
      const event = new Event(down ? 'keydown' : 'keyup', { cancelable: true })
      events.dispatchEvent(Object.assign(event, { code, repeat, key: letterOf(code) }))
    },
    blur: () => void events.dispatchEvent(new Event('blur')),
    pointer(type, x, y, finger) {
      const event = new Event(`pointer${type}`, { cancelable: true })
      const details = {
        clientX: x,
        clientY: y,
        button: 0,
        pointerId: finger ?? 1,
        pointerType: finger ? 'touch' : 'mouse',
      }
      Object.defineProperty(event, 'timeStamp', { value: time })
      canvasEvents.dispatchEvent(Object.assign(event, details))
    },
    seed(value) {
      random = rng(value)
      clock = 0
    },
  }

  Object.assign(canvas, {
    addEventListener: canvasEvents.addEventListener.bind(canvasEvents),
    setPointerCapture() {},
    getBoundingClientRect: () => ({ left: 0, top: 0, width: canvas.width, height: canvas.height }),
  })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  vi.spyOn(console, 'error').mockImplementation((...args) => void page.errors.push(args.at(-1)))
  // Plain functions: a spy would keep a record of every call.
  Math.random = () => random()
  // A clock that moves a little at every look: a search by deadline ends, and ends alike on every machine.
  performance.now = () => (clock += 4)
  vi.stubGlobal('addEventListener', events.addEventListener.bind(events))
  vi.stubGlobal('requestAnimationFrame', (callback: FrameRequestCallback) => frames.push(callback))
  vi.stubGlobal('cancelAnimationFrame', () => {
    frames = []
  })
  class Element {}
  class ResizeObserver {
    observe() {}
    disconnect() {}
  }
  vi.stubGlobal('ResizeObserver', ResizeObserver)
  vi.stubGlobal('devicePixelRatio', 1)
  vi.stubGlobal('Element', Element)
  vi.stubGlobal('HTMLElement', Element)
  vi.stubGlobal('document', { createElement: () => makeSurface(), activeElement: null })
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => page.stored.get(key) ?? page.missing(key.slice(PREFIX.length)),
    setItem: (key: string, text: string) => page.stored.set(key, text),
  })

  await runScript('app/arcade')
  const arcade = (globalThis as unknown as { Arcade: ArcadeApi }).Arcade
  arcade.sfx = () => {}
  return page
}
