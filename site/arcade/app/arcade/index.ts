import type { ArcadeApi, Definition } from '../../contract'
import { screenDensity } from './density'
import { helpers } from './helpers'
import { paintings } from './paintings'
import { run } from './runner'
import { playSound, wakeSound } from './sounds'
import { store } from './store'

const VERSION = '2.9'

function register(def: Definition) {
  if (!def?.id || def.id in arcade.byId) return
  if (!('url' in def)) {
    def.width ||= 800
    def.height ||= 600
  }
  arcade.games.push(def)
  arcade.byId[def.id] = def
}

const arcade: ArcadeApi = {
  games: [],
  byId: Object.create(null),
  register,
  store,
  perks: { tesmar: false, unlockAll: false, speed: 1 },
  owns(key) {
    const owned = store.get('shop.owned', [])
    return Array.isArray(owned) && owned.includes(key)
  },
  muted: store.get('muted', false) === true,
  get density() {
    return screenDensity()
  },
  paintings,
  sfx: name => playSound(name, () => arcade.muted),
  helpers,
  run: (def, canvas, page = {}) => run(arcade, def, canvas, page),
  version: VERSION,
}

globalThis.Arcade = arcade
globalThis.GAME_VERSION = VERSION

// A finger may wake the sound when it lifts, not when it comes down.
for (const type of ['keydown', 'pointerdown', 'pointerup']) addEventListener(type, wakeSound, { capture: true })
