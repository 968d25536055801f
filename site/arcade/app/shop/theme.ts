type Theme = {
  name: string
  accent: string
  accent2: string
  /** The two lights behind the page. */
  glows: [string, string]
}

export const THEMES = {
  sunset: { name: 'Sunset', accent: '#ff7a45', accent2: '#ffd84f', glows: ['#4a1a2e', '#4a2a10'] },
  ocean: { name: 'Ocean', accent: '#00c2ff', accent2: '#00ffd5', glows: ['#0b2a4a', '#05384a'] },
  forest: { name: 'Forest', accent: '#4fe08a', accent2: '#b6ff00', glows: ['#10331f', '#203a10'] },
  gold: { name: 'Royal Gold', accent: '#ffb800', accent2: '#ff4fa3', glows: ['#3a2a05', '#3a0f30'] },
} satisfies Record<string, Theme>

export type ThemeKey = keyof typeof THEMES

/** The theme worn; without one, or when it isn't owned, the style sheet's own colours hold. */
export function wornTheme(): ThemeKey | '' {
  const key = Arcade.store.get('theme', '')
  return typeof key === 'string' && Object.hasOwn(THEMES, key) && Arcade.owns(`theme.${key}`) ? (key as ThemeKey) : ''
}

export function applyTheme() {
  const key = wornTheme()
  const theme = key && THEMES[key]
  const { style } = document.documentElement
  style.setProperty('--accent', theme ? theme.accent : '')
  style.setProperty('--accent2', theme ? theme.accent2 : '')
  document.body.style.background = theme
    ? `radial-gradient(1200px 600px at 10% -10%, ${theme.glows[0]}, transparent 60%) fixed,
       radial-gradient(1000px 500px at 110% 10%, ${theme.glows[1]}, transparent 55%) fixed, var(--bg)`
    : ''
}

export function wearTheme(key: ThemeKey | '') {
  Arcade.store.set('theme', key)
  applyTheme()
}
