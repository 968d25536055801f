/** What the site account, its panel and the pages of the site know of each other. */

import type { Reply } from '../lib/post'
import type { User } from '../lib/sign-in'

/** A colour name of `COL`; any other text shows as yellow. */
export type ColorName = string
export type Badge = { text: string; color: ColorName }
export type Banner = { on: boolean; text: string; color: ColorName }
export type Mail = { msg: string }

export type Question = { q: string; type: string; opts?: string[] }
export type Survey = {
  open: boolean
  /** This player has answered it. */
  done: boolean
  title: string
  /** Coins for answering. */
  reward: number
  qs: Question[]
}

/** Game key to the player's amount of that game's own money, its label and the time of the last report. */
export type Money = Record<string, { a: number; l: string; t: number }>

/** What `me`, `answer` and `redeem` answer; `needReal` comes from `me` alone. */
export type AccountRecord = {
  coins: number
  badges: Badge[]
  blocked: boolean
  owner: boolean
  banner: Banner | null
  survey: Survey | null
  money: Money
  mail: Mail[]
  needReal: boolean
}

/** A server copy of a save: its text (a record from older servers) and its server time. */
export type ServerCopy = { save: unknown; t: number }
export type LoadedCopy = ServerCopy & {
  /** It still waits on this device; `t` is then the server time it was built on. */
  waiting?: true
}
/** The detail of the event `tv-save-sent`: a save that the server has by now. `name` is in lower case. */
export type SentSave = { name: string; save: string; t: number }
/** The detail of the event `tv-save-refused`, and `lastRefused`. */
export type Refusal = {
  why: string
  /** The server's copy, which the game puts back. */
  save: unknown
  t: number
  /** The owner changed the save on the server. */
  gift: boolean
  /** Whose save was refused, in lower case; the signed-in player's where it isn't told. */
  name?: string
  /** The refused save. */
  mine?: string
  /** Nothing speaks against it but that it was built on an older copy: joined with this one it may go up again. */
  outdated?: boolean
}
export type Backup = { id: string | number }

export type View = 'home' | 'make' | 'real' | 'survey'
export type Listener = (tv: TvApi) => void

/** The page-wide object `TV`. */
export type TvApi = {
  /** The page's game key. */
  readonly game: string
  user: User | null
  owner: boolean
  coins: number
  badges: Badge[]
  blocked: boolean
  banner: Banner | null
  survey: Survey | null
  /** The server answered the last check-in. */
  online: boolean
  /** The first check-in has finished, whatever its outcome. */
  ready: boolean
  readonly fns: Listener[]
  money?: Money
  /** The server wants the real name before it pays any coins. */
  needReal?: boolean
  lastRefused?: Refusal

  /** Adds a listener, and calls it at once when `ready`. */
  onChange(fn: Listener): void
  emit(): void
  /** Another sign-in of the page tells the account who is signed in. */
  setUser(user: User | null): void
  /** Signs the player out on every device. */
  signOut(): Promise<void>
  isOwnerName(name: string): boolean

  /** Sends an action with the player's name and token to the account, the home-page and the login server. */
  call<Fields extends object = object>(action: string, body?: object): Promise<Reply<Fields>>
  callSite<Fields extends object = object>(action: string, body?: object): Promise<Reply<Fields>>
  callKZ<Fields extends object = object>(action: string, body?: object): Promise<Reply<Fields>>

  /** Gives the coins that were paid. */
  earn(coins: number, why?: string): Promise<number>
  /** True only when the server took the coins. */
  buy(coins: number, what?: string): Promise<boolean>
  reportMoney(amount: number, label?: string): void

  /** True when the save was accepted or is kept on this device to be sent later. */
  cloudSave(data: unknown): Promise<boolean>
  /** Null when nobody is signed in or the server gave no answer; a `save` of null means that it holds no copy. */
  cloudLoad(): Promise<LoadedCopy | null>
  savesWaiting(): boolean
  cloudBackups(): Promise<Backup[]>
  cloudRestore(id: Backup['id']): Promise<ServerCopy | null>
  cloudReset(): Promise<boolean>
} & PanelMembers

/** The members of `TV` that the panel brings. */
export type PanelMembers = {
  open(view?: View): void
  close(): void
  toast(text: string): void
  /** The message of the first real-name rule that the name breaks, or an empty text. */
  realProblem(real: string, player?: string): string
  esc(text: unknown): string
  COL: Record<string, string>
  coinIcon(px: number): string
  badgeHtml(badge: Badge): string
  moneyHtml(money: Money | undefined): string
  GNAME: Record<string, string>
}

/** What the panel brings: the members of `TV` and what the core alone calls. */
export type Panel = {
  members: PanelMembers
  /** Adds the style text; the page has a body by now. */
  start(): void
  /** Shows the state of `TV`: corner button, coin displays, banner, open panel. Called after every change. */
  draw(): void
  isOpen(): boolean
}

export type Corner = 'bl' | 'br' | 'tl' | 'tr'

/** The page's wishes, from the attributes of the account's script tag. */
export type PageTag = {
  game: string
  /** The site's account page: the panel is part of the page. */
  accountPage: boolean
  corner: Corner
  chip: boolean
}

/** What the panel may do with the account besides what `TV` offers to every page. */
export type Core = {
  tv: TvApi
  tag: PageTag
  /** `areg` and `alogin`: no token goes along. */
  login(action: 'areg' | 'alogin', name: string, pw: string): Promise<Reply<User>>
  /** Makes this the signed-in player and stores the sign-in; the caller checks in when it is ready to. */
  signedIn(user: User): void
  checkIn(): Promise<void>
  /** Takes over the reply to an action that `asker` sent; someone else's state is left alone, their mail kept for them. */
  apply(asker: User, record: Partial<AccountRecord>): void
  /** The signed-in player's stored mail, newest first. */
  mail(): Mail[]
  /** The real-name view opens by itself once a page. */
  realOffered: boolean
}

/** The one call with which the account makes its panel. */
export type MakePanel = (core: Core) => Panel
