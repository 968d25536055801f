/** Games whose scripts have neither run nor failed yet. */
const coming = new Set(ARCADE_MANIFEST)

export const isComing = (id: string) => coming.has(id)
export const isLoading = () => coming.size > 0

/**
 * Asks for all game scripts at once, for one that is waited for first. They run as they arrive: one that is slow or
 * missing holds up no other.
 */
export function loadGames(awaited: string | undefined, answered: (id: string) => void) {
  const rank = (id: string) => (id === awaited ? -1 : ARCADE_MANIFEST.indexOf(id))
  for (const id of [...ARCADE_MANIFEST].sort((a, b) => rank(a) - rank(b))) {
    const script = document.createElement('script')
    const done = () => {
      coming.delete(id)
      // Registered as they came; everyone finds them in the manifest's order.
      Arcade.games.sort((a, b) => ARCADE_MANIFEST.indexOf(a.id) - ARCADE_MANIFEST.indexOf(b.id))
      answered(id)
    }
    script.src = `games/${id}.js?v=${globalThis.ARCADE_VERSION || 1}`
    script.onload = done
    script.onerror = () => {
      console.warn('Missing game', id)
      done()
    }
    document.body.append(script)
  }
}
