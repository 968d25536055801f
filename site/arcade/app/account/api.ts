import type { Markup } from '../../../lib/html'
import type { Reply } from '../../../lib/post'
import type { User } from '../../../lib/sign-in'
import type { Definition } from '../../contract'

export type Profile = {
  /** Game id to best score. */
  best?: Record<string, number>
  favs?: string[]
  /** Seconds played. */
  time?: number
  /** Games finished. */
  games?: number
  /** One emoji. */
  avatar?: string
  /** "#" and six hex digits. */
  color?: string
}

export type Config = {
  /** Up to two game ids for the big cards. */
  featured: string[]
  /** Games that only the owner sees. */
  hidden: string[]
  /** The Game of the Day's id, or "". */
  gotd: string
  /** Normalised real name to game id. */
  names: Record<string, string>
}

/** Every new text carries a new id, so that a closed news line stays closed and the next one shows. */
export type News = { id: number; text: string }

export type Question = {
  /** Given by the server; "" while it is new. */
  id: string
  type: 'text' | 'stars' | 'choice' | 'yesno'
  q: string
  /** Of a "choice". */
  opts?: string[]
}

export type Survey = { open: boolean; title?: string; qs: Question[] }

/** One row of a leaderboard: player name and score. Rows come best first. */
export type TopEntry = { n: string; s: number }

export type ScoreReply = { top?: TopEntry[] /** 1 for the first; absent or 0 when there is none. */; rank?: number }

export type NameResult = { game: Definition /** Chosen by chance, not by the owner. */; lucky: boolean; name: string }

export type OwnerTab = 'perks' | 'news' | 'games' | 'names' | 'survey' | 'answers' | 'log' | 'players' | 'gifts'
export type ShopTab = 'look' | 'power'

/** The page-wide object `Acc`: the arcade's own account layer. */
export type AccApi = {
  user: User | null
  /** The arcade server grants the owner's rights. */
  admin: boolean
  /** The owner is signed in, but the owner PIN is not confirmed yet. */
  ownerLocked: boolean
  profile: Profile | null
  config: Config
  news: News
  survey: Survey

  listeners: (() => void)[]
  /** Unlike that of `TV`, this one never calls the listener at once. */
  onChange(listener: () => void): void
  emit(): void

  /** One action of the arcade server, sent with the player's name and token. */
  call<Fields extends object = object>(action: string, body?: object): Promise<Reply<Fields>>
  applyPerks(): void
  pushFavs(): void
  signIn(name: string, pw: string, create: boolean): Promise<{ ok: true } | { error: string }>
  /** `true` when the site account signed out first and needs no word of it. */
  signOut(fromSite?: boolean): void

  gameOpened(def: Definition): void
  /** Nothing when the request failed. */
  top(id: string): Promise<TopEntry[] | null>
  /** Nothing for a guest, for a score not above 0 and after a failure. */
  submitScore(id: string, score: number, secs: number): Promise<ScoreReply | null>
  /** Gives the coins that were paid. */
  earn(coins: number, why: string): Promise<number>

  esc(text: unknown): string
  /** Opens a dialog in place of any open one, pauses a running game and gives the dialog's box. */
  modal(content: Markup | string, cls?: string): HTMLElement
  /** Closes the open dialog; with a box, only when the dialog is still that one. */
  closeModal(box?: HTMLElement): void
  openSignIn(): void
  openPanel(): void
  openSurvey(): void
  /** Opens only with the owner's rights. */
  openTesmar(tab?: OwnerTab): void

  /** The game that the owner's names table gives to a real name. */
  nameGame(text: string): NameResult | null
  /** Always the same game for the same name. */
  luckyGame(text: string): NameResult | null
  showNameGame(result: NameResult): void

  /** The coin shop's script adds these. */
  shopAvatars?(): string[]
  shopColors?(): string[]
  openShop?(tab?: ShopTab): void
  sync?: {
    /** Both look at the cloud copy, join it with this device's progress and send what it lacks. */
    push(): Promise<void>
    pull(): Promise<void>
    /** Hands out a shop item to its buyer, though someone else may be signed in by now. */
    give(item: string, buyer: string): void
    /** A guest who signs in takes along what was changed since then. */
    beginRound?(): void
  }
}
