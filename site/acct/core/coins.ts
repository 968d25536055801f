import type { User } from '../../lib/sign-in'
import type { Money, TvApi } from '../api'

/** Milliseconds from a money report to its sending, until the server has accepted one and after that. */
const FIRST_REPORT = 1500
const NEXT_REPORT = 20_000

export type CoinsParts = {
  game: string
  after(ms: number, act: () => void): () => void
  tv(): TvApi
  /** Whether this player is still signed in. */
  isHere(user: User): boolean
  draw(): void
  /** Opens the real-name view unless it is too late for that. */
  offerReal(): boolean
}

const rounded = (coins: number) => Math.round(Number(coins)) || 0

/** Lumen Coins, which the server keeps, and reports of the money that a game has of its own. */
export function makeCoins({ game, after, tv, isHere, draw, offerReal }: CoinsParts) {
  let wanted: { amount: number; label: string } | undefined
  /** The last report that the server took, with its player, as JSON text. */
  let accepted = ''
  let stopTimer: (() => void) | undefined

  function setCoins(owner: User, coins: number | undefined) {
    if (!isHere(owner)) return
    tv().coins = Number(coins) || 0
    draw()
    tv().emit()
  }

  async function earn(coins: number, why = ''): Promise<number> {
    const { user, blocked, call } = tv()
    if (!user || blocked) return 0
    const reply = await call<{ coins: number; got: number }>('earn', { game, coins: rounded(coins), why: String(why) })
    if (reply.status === 428 && isHere(user)) {
      tv().needReal = true
      if (!offerReal()) tv().toast('Type your real name in your account to get Lumen Coins')
    }
    if (!reply.ok) return 0
    setCoins(user, reply.coins)
    const got = Number(reply.got) || 0
    if (got > 0 && isHere(user)) tv().toast(`+${got} Lumen Coins${why && `: ${why}`}`)
    return got
  }

  /** True also when the buyer has left in the meantime: the server took their coins. */
  async function buy(coins: number, what = ''): Promise<boolean> {
    const { user, call, open, toast } = tv()
    if (!user) {
      open()
      return false
    }
    const reply = await call<{ coins: number; spent: number }>('buy', {
      game,
      coins: rounded(coins),
      what: String(what),
    })
    if (!isHere(user)) return reply.ok
    if (reply.ok) {
      setCoins(user, reply.coins)
      toast(`Bought${what && ` ${what}`} for ${Number(reply.spent) || 0} Lumen Coins`)
    } else if (reply.status === 428) open('real')
    else toast(reply.error || 'That did not work.')
    return reply.ok
  }

  function reportMoney(amount: number, label = 'coins') {
    wanted = { amount: Math.max(0, Math.floor(Number(amount)) || 0), label: (String(label) || 'coins').slice(0, 20) }
    stopTimer ??= after(accepted ? NEXT_REPORT : FIRST_REPORT, sendReport)
  }

  async function sendReport() {
    stopTimer = undefined
    const { user, call } = tv()
    const text = JSON.stringify([user?.name, wanted])
    if (!user || !wanted || text === accepted) return
    const reply = await call<{ money: Money }>('money', { game, ...wanted })
    if (!reply.ok || !isHere(user)) return
    accepted = text
    tv().money = reply.money ?? tv().money
  }

  function leave() {
    if (!stopTimer) return
    stopTimer()
    sendReport()
  }

  return { earn, buy, reportMoney, leave }
}
