import { isSecondHalf } from '../../../lib/double-tap'
import type {
  ArcadeApi,
  Env,
  GameDefinition,
  GameInstance,
  KeyInfo,
  PageCallbacks,
  PointerInfo,
  PointerKind,
  Runner,
} from '../../contract'
import { makeDensity } from './density'
import { makeEffects } from './effects'
import { paintings } from './paintings'

/** The longest step, in seconds, that a game is ever asked to take at once. */
const MAX_STEP = 0.05
const FONT = 'system-ui, sans-serif'
/** The keys that would scroll the page. */
const PAGE_KEYS = new Set(['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'Space'])
const START_KEYS = new Set(['Space', 'Enter'])
/** Milliseconds after an end in which no key starts the next round: it was meant for the last one. */
const REST = 600
/** The longest time, in seconds, between a game's last move and the end of the round: a won deal plays itself out. */
const LAST_LOOK = 60

/** Plays one game on one canvas until `stop`; every start and restart makes a new instance in the same environment. */
export function run(arcade: ArcadeApi, def: GameDefinition, canvas: HTMLCanvasElement, page: PageCallbacks): Runner {
  const W = def.width!
  const H = def.height!
  const ctx = canvas.getContext('2d')!
  paintings.openGame(def.id)
  const density = makeDensity(canvas, W, H)
  const effects = makeEffects(W)
  const keys: Env['keys'] = {}
  const pointer = { x: 0, y: 0, down: false, fingers: 0 }
  /** The finger that the pointer follows, or followed last. */
  let first = 0
  /** What lies on the canvas and was reported to the game: fingers, or the pressed mouse. */
  const fingers = new Map<number, Finger>()
  /** A press that has just led to another screen of the game. */
  let opener: PointerEvent | undefined
  /** Held keys whose press the arcade took for itself: their repeats are no new presses and no game input. */
  const taken = new Set<string>()

  let instance: GameInstance = {}
  let score = 0
  let status = ''
  let over = false
  /** Runs while a result is too fresh to be answered. */
  let resting: ReturnType<typeof setTimeout> | undefined
  let paused = false
  /** Were all levels open to the instance when it was made? */
  let unlocked = false
  /** The title card is up. Once cleared it never comes back in this run. */
  let waiting = def.startScreen !== false
  /** What the instance does when its saved data has changed under it. */
  let readers: (() => void)[] = []
  /** What nobody sees makes no sound. */
  let leaping = false
  let looping = true
  let stopped = false
  let pendingFrame = 0
  /** Milliseconds; 0 when the next frame is the first one after a start. */
  let lastFrame = 0

  const bestKey = `best.${def.id}`
  const best = () => {
    const stored = arcade.store.get(bestKey, 0)
    return typeof stored === 'number' && Number.isFinite(stored) ? stored : 0
  }

  const env: Env = {
    W,
    H,
    ctx,
    canvas,
    keys,
    pointer,
    setScore(n) {
      score = Math.round(n)
      if (!stopped) page.onScore?.(score, Math.max(best(), score))
    },
    addScore: n => env.setScore(score + n),
    getScore: () => score,
    best,
    finish,
    gameOver: text => end(false, text || 'Game over'),
    win: text => end(true, text || 'You win!'),
    setStatus(text) {
      if (stopped || text === status) return
      status = text
      page.onStatus?.(text)
    },
    sfx: name => void (leaping || arcade.sfx(name)),
    ...arcade.helpers,
    text(str, x, y, size, color = '#fff', align = 'center', font = FONT) {
      ctx.save()
      ctx.font = `bold ${size || 20}px ${font}`
      ctx.fillStyle = color
      ctx.textAlign = align
      ctx.textBaseline = 'middle'
      // The system's font may be a wide one: no line ever outgrows the canvas.
      ctx.fillText(String(str), x, y, W)
      ctx.restore()
    },
    roundRect(x, y, w, h, r) {
      ctx.beginPath()
      ctx.roundRect(x, y, w, h, Math.min(r, w / 2, h / 2))
    },
    perks: {
      get tesmar() {
        return arcade.perks.tesmar
      },
      get unlockAll() {
        return arcade.perks.unlockAll || arcade.owns(`pass.${def.id}`)
      },
      get speed() {
        return arcade.perks.speed
      },
    },
    save: (key, value) => arcade.store.set(`save.${def.id}.${key}`, value),
    load: (key, fallback) => arcade.store.get(`save.${def.id}.${key}`, fallback),
    onArrival: read => void readers.push(read),
    fx: effects.fx,
  }

  // Rounds

  /** A decided round counts, also for a player who doesn't watch its last pictures. True when that ended it. */
  function finish(): boolean {
    if (over || leaping) return false
    leaping = true
    tell(() => {
      for (let t = 0; t < LAST_LOOK && !over && instance.decided?.(); t += MAX_STEP) {
        instance.update?.(MAX_STEP)
        effects.advance(MAX_STEP)
      }
    })
    leaping = false
    return over
  }

  /** The same for a press beside the game: what the player still holds in it is let go. */
  function finishFromPage(): boolean {
    releaseAll()
    return finish()
  }

  const destroy = () => tell(() => instance.destroy?.())

  function start() {
    for (const code in keys) keys[code] = false
    fingers.clear()
    Object.assign(pointer, { down: false, fingers: 0 })
    score = 0
    over = false
    clearTimeout(resting)
    resting = undefined
    paused = false
    density.reset()
    page.onScore?.(0, best())
    status = ''
    page.onStatus?.('')
    effects.fx.clear()
    paintings.beginRound()
    instance = {}
    readers = []
    unlocked = env.perks.unlockAll
    try {
      instance = def.create(env) ?? {}
    } catch (error) {
      crash(error)
    }
  }

  /** The round is over, a pause with it. */
  function close() {
    over = true
    resting = setTimeout(() => {
      resting = undefined
    }, REST)
    if (!paused) return
    paused = false
    page.onPause?.(false)
  }

  function end(won: boolean, text: string) {
    if (over || stopped) return
    close()
    const isBest = score > best()
    if (isBest) arcade.store.set(bestKey, score)
    arcade.sfx(won ? 'win' : 'die')
    page.onScore?.(score, best())
    page.onOver?.({ won, text, score, best: best(), isBest: isBest && score > 0 })
  }

  /** The loop ends and the round counts as over, so the restart keys and buttons try again. */
  function crash(error: unknown) {
    console.error(def.id, error)
    looping = false
    begin()
    if (over) return
    close()
    page.onOver?.({ won: false, text: 'Oops — this game crashed', score, best: best() })
  }

  function begin() {
    if (!waiting) return
    waiting = false
    // A pass bought while the title card was up opens the levels of this round.
    if (env.perks.unlockAll !== unlocked) renew()
    page.onBegin?.()
  }

  function restart() {
    if (finishFromPage()) return
    page.onOver?.()
    begin()
    destroy()
    looping = true
    start()
    cancelAnimationFrame(pendingFrame)
    lastFrame = 0
    pendingFrame = requestAnimationFrame(frame)
  }

  /**
   * Other saved data lies here by now. A game on its title card begins anew with it, unseen; so does a round when it is
   * somebody else's: nothing of the open one counts for them.
   */
  function arrive(isOthers = false) {
    if (over) return
    if (waiting || isOthers) return renew()
    readers.forEach(tell)
    // The best may be another one.
    env.setScore(score)
  }

  /** Makes the game anew; a pause stays. */
  function renew() {
    const wasPaused = paused
    over = true
    destroy()
    start()
    paused = wasPaused
  }

  function togglePause() {
    if (over) return
    // The game hears of no release while it is paused; a key still down afterwards counts from its next repeat.
    if (!paused) releaseAll()
    paused = !paused
    page.onPause?.(paused)
  }

  // Frames

  function frame(time: number) {
    if (!looping) return
    pendingFrame = requestAnimationFrame(frame)
    if (lastFrame) density.time(time - lastFrame)
    density.fit()
    const seconds = lastFrame ? Math.min(MAX_STEP, (time - lastFrame) / 1000) : 0
    const dt = seconds * (arcade.perks.speed || 1)
    lastFrame = time
    try {
      advance(dt)
      if (!paused) effects.advance(dt)
      paint()
    } catch (error) {
      crash(error)
    }
  }

  /** A fast game takes more steps, never longer ones: nothing falls through a floor. */
  function advance(dt: number) {
    const steps = Math.max(1, Math.ceil(dt / MAX_STEP - 1e-9))
    const current = instance
    for (let i = 0; i < steps && !over && !paused && !waiting && instance === current; i++) {
      instance.update?.(dt / steps)
    }
  }

  /** Games and effects draw in logical pixels, whatever the canvas has. */
  function paint() {
    const scale = canvas.width / W
    ctx.setTransform(scale, 0, 0, scale, 0, 0)
    const shake = paused ? { x: 0, y: 0 } : effects.offset()
    const shaken = (draw: (ctx: CanvasRenderingContext2D) => void) => {
      ctx.save()
      ctx.translate(shake.x, shake.y)
      draw(ctx)
      ctx.restore()
    }
    shaken(() => instance.draw?.(ctx))
    shaken(effects.draw)
    effects.drawFlash(ctx, W, H)
  }

  // Input

  function pressKey(code: string, down: boolean, e: KeyInfo) {
    // Also at a fresh press: a dialog may have kept the release to itself.
    if (!e.repeat) taken.delete(code)
    else if (taken.has(code)) return
    const pressed = down && !e.repeat
    const take = (action: () => void) => {
      taken.add(code)
      action()
    }
    if (waiting) {
      if (pressed && START_KEYS.has(code)) take(begin)
      return
    }
    if (down && code === 'KeyP' && !def.typing) {
      if (pressed) take(togglePause)
      return
    }
    if (over) {
      if (pressed && START_KEYS.has(code)) take(resting ? () => {} : restart)
      return
    }
    if (paused) return
    if (!(e.repeat && keys[code])) keys[code] = down
    tell(() => instance.key?.(code, down, e))
  }

  function onKey(e: KeyboardEvent) {
    // A Mac tells no release while Command is held.
    if (e.type === 'keyup' && e.key === 'Meta') return loseFocus()
    // What the game holds is let go wherever the focus has gone meanwhile.
    const isRelease = e.type === 'keyup' && keys[e.code]
    const target = isRelease || !(e.target instanceof Element) ? null : e.target
    if (target?.closest('input, textarea')) return
    // A button that has the keyboard's focus is pressed by these keys; one press does one thing.
    if (START_KEYS.has(e.code) && target?.closest('button, a, select')) {
      if (e.type === 'keydown') taken.add(e.code)
      return
    }
    if (PAGE_KEYS.has(e.code)) {
      // Alt or Command and an arrow are the browser's way back.
      if (e.type === 'keydown' && (e.altKey || e.metaKey)) return
      e.preventDefault()
    }
    pressKey(e.code, e.type === 'keydown', e)
  }

  /** What is let go while another window has the focus is never reported. */
  function loseFocus() {
    taken.clear()
    releaseAll()
  }

  function releaseAll() {
    const hears = !waiting && !over && !paused
    for (const [id, { x, y, pointerType }] of fingers) {
      lift(id)
      if (hears) tell(() => instance.pointer?.('up', x, y, lostPress(id, pointerType)))
    }
    for (const code of Object.keys(keys).filter(held => keys[held])) {
      keys[code] = false
      if (hears) tell(() => instance.key?.(code, false, { ...synthesised(code), lost: true }))
    }
  }

  function onPointer(e: PointerEvent) {
    const type = POINTER_KINDS[e.type]
    if (type === 'down') {
      e.preventDefault()
      // A press on the game takes the keyboard away from the search field or a button.
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
      try {
        canvas.setPointerCapture(e.pointerId)
      } catch {}
    }
    if (waiting) {
      if (type === 'down') begin()
      return
    }
    if (type === 'down') {
      const isLeftOver = opener && isSecondHalf(opener, e)
      // Whoever taps on at the same place plays.
      opener = undefined
      if (isLeftOver) return
    }
    const { pointerId: id, pointerType } = e
    const known = fingers.has(id)
    if (type === 'up') lift(id)
    if (over || paused) return
    // The rest of a press that the game never heard of; only a mouse moves without one.
    if (!known && (type === 'up' || (type === 'move' && pointerType === 'touch'))) return
    const shown = canvas.getBoundingClientRect()
    const x = ((e.clientX - shown.left) * W) / shown.width
    const y = ((e.clientY - shown.top) * H) / shown.height
    if (type === 'down' || (known && type === 'move')) fingers.set(id, { x, y, pointerType })
    pointer.fingers = fingers.size
    if (!pointer.down && (type === 'down' || !known)) first = id
    if (id === first) Object.assign(pointer, { x, y, down: type === 'down' || pointer.down })
    // The system takes a finger away: a call, a swipe from the edge of the screen.
    const lost = e.type === 'pointercancel'
    const info: PointerInfo = Object.assign(e, { lost: lost || undefined, second: id !== first || undefined })
    tell(() => instance.pointer?.(type, x, y, info))
    if (type === 'down' && !pointer.down) opener = e
  }

  /** The pointer stays up when another finger still lies there: nothing jumps over to it. */
  function lift(id: number) {
    fingers.delete(id)
    pointer.fingers = fingers.size
    if (id === first) pointer.down = false
  }

  const lostPress = (id: number, pointerType: string): PointerInfo => ({
    button: 0,
    pointerId: id,
    pointerType,
    lost: true,
    second: id !== first || undefined,
    preventDefault() {},
  })

  /** A handler that fails is logged; the game goes on. */
  function tell(handler: () => void) {
    try {
      handler()
    } catch (error) {
      console.error(def.id, error)
    }
  }

  const noMenu = (e: Event) => e.preventDefault()
  const listening = new AbortController()
  const { signal } = listening
  addEventListener('keydown', onKey, { signal })
  addEventListener('keyup', onKey, { signal })
  addEventListener('blur', loseFocus, { signal })
  // Another tab plays the same game.
  addEventListener('storage', e => e.key?.startsWith(`arcade.save.${def.id}.`) && arrive(), { signal })
  for (const type in POINTER_KINDS) canvas.addEventListener(type, onPointer as EventListener, { signal })
  canvas.addEventListener('contextmenu', noMenu, { signal })
  // Nothing scrolls here. A browser that thinks otherwise takes the tap after a flick for the one that stops the page.
  canvas.addEventListener('touchstart', e => e.preventDefault(), { signal, passive: false })

  start()
  if (waiting) page.onWaiting?.(def)
  pendingFrame = requestAnimationFrame(frame)

  return {
    arrive,
    restart,
    finish: finishFromPage,
    togglePause,
    isPaused: () => paused,
    begin,
    press: (code, down) => pressKey(code, down, synthesised(code)),
    stop() {
      finishFromPage()
      destroy()
      stopped = true
      looping = false
      clearTimeout(resting)
      cancelAnimationFrame(pendingFrame)
      listening.abort()
      density.stop()
    },
  }
}

type Finger = { x: number; y: number; pointerType: string }

const POINTER_KINDS: Record<string, PointerKind> = {
  pointerdown: 'down',
  pointermove: 'move',
  pointerup: 'up',
  pointercancel: 'up',
}

const synthesised = (code: string): KeyInfo => ({ code, repeat: false, preventDefault() {} })
