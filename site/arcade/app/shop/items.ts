import { html, type Markup } from '../../../lib/html'
import { THEMES, type ThemeKey } from './theme'

export const PRICE = { avatar: 40, color: 30, theme: 100, slowmo: 400, pass: 150 }

const AVATARS = [...'🐉🚀🛸🏆🎮🍕🌈🪐🦈🐝🎃🤠']

const COLORS = {
  '#00ffd5': 'Mint',
  '#ffb800': 'Gold',
  '#b6ff00': 'Lime',
  '#8a5cff': 'Violet',
  '#00a2ff': 'Sky',
  '#ff006e': 'Hot pink',
}

/** Games whose levels open one after another. */
const LEVEL_GAMES = `fling-flock hop-hero obby-run brick-breaker paddle-duel bubble-pop gem-swap crate-pusher
  picture-cross peg-solitaire tower-hanoi lights-out lunar-lander gem-miner ice-slide dot-link laser-bounce color-flood
  pipe-flow slide-out sum-grid shape-fit pair-drop lily-hop gravity-orbit turbo-kart slalom-ski beat-tap beach-volley
  darts court-tennis goal-kick paper-toss snow-toss`.split(/\s+/)

export type Item = {
  /** As it stands in the list of owned items. */
  key: string
  price: number
  label: string
  picture: Markup
  /** Worn as soon as it is bought. */
  theme?: ThemeKey
}

const AVATAR_ITEMS = AVATARS.map(
  (face): Item => ({ key: `av.${face}`, price: PRICE.avatar, label: face, picture: html`${face}` }),
)

const COLOR_ITEMS = Object.entries(COLORS).map(
  ([hex, name]): Item => ({
    key: `col.${hex}`,
    price: PRICE.color,
    label: name,
    picture: html`<i class="dot" style="--c: ${hex}"></i>`,
  }),
)

const THEME_ITEMS = (Object.keys(THEMES) as ThemeKey[]).map((key): Item => {
  const { name, accent, accent2 } = THEMES[key]
  const picture = html`<i class="duo" style="--c: ${accent}; --c2: ${accent2}"></i>`
  return { key: `theme.${key}`, price: PRICE.theme, label: name, picture, theme: key }
})

export const SLOWMO: Item = { key: 'slowmo', price: PRICE.slowmo, label: 'Slow-Mo Pass', picture: html`🐢` }

export const LOOKS = { avatars: AVATAR_ITEMS, colors: COLOR_ITEMS, themes: THEME_ITEMS }

/** Passes of the games that are here; known once the game scripts have run. */
export function levelPasses(): Item[] {
  return LEVEL_GAMES.flatMap(id => {
    const game = Arcade.byId[id]
    return game ? [{ key: `pass.${id}`, price: PRICE.pass, label: game.title, picture: html`${game.icon}` }] : []
  })
}

export const ownedAvatars = () => AVATARS.filter(face => Arcade.owns(`av.${face}`))
export const ownedColors = () => Object.keys(COLORS).filter(hex => Arcade.owns(`col.${hex}`))
