import type { TvApi } from './acct/api'
import type { AppKit } from './appkit/api'
import type { AccApi } from './arcade/app/account/api'
import type { ArcadeApi } from './arcade/contract'

/** The only places where scripts meet: each global is published by one script and read by others. */
declare global {
  /** Published by arcade/app/arcade. */
  var Arcade: ArcadeApi
  var GAME_VERSION: string
  /** Published by arcade/app/manifest. */
  var ARCADE_MANIFEST: string[]
  var ARCADE_VERSION: number
  /** Published by arcade/app/account; the arcade plays without it too. */
  var Acc: AccApi | undefined
  /** Published by arcade/app/portal: draws the home page again after stored values have changed. */
  var Portal: { refresh(): void } | undefined
  /** Published by acct, the last script to run; a page without it plays on. */
  var TV: TvApi | undefined
  /** Published by appkit on the live site. */
  var TV_APP: AppKit | undefined
  /** 1 once the page's lock watch runs. */
  var __tvLockWatch: 1 | undefined
}
