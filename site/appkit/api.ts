/** The browser's offer to install the page as an app. */
export type InstallOffer = Event & { prompt(): Promise<unknown>; userChoice: Promise<{ outcome: string }> }

/** The page-wide object `TV_APP`. */
export type AppKit = {
  /** The page's folder: the first part of its path, "" at the site's root. */
  readonly game: string
  offer: InstallOffer | null
  /** The page runs as an installed app. */
  installed: boolean
  readonly ios: boolean
  readonly android: boolean
  readonly fns: ((kit: AppKit) => void)[]
  /** The listener is called after every change of `offer` and `installed`, not at once. */
  onChange(fn: (kit: AppKit) => void): void
  /** Shows the browser's install prompt; true when the player accepted it. */
  install(): Promise<boolean>
}
