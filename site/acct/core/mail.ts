import { type Kept, readJson } from '../../lib/kept'
import type { Mail } from '../api'

const MOST = 30

const keyOf = (name: string) => `tv_mail_${name.toLowerCase()}`
const readMail = (value: unknown): Mail[] =>
  Array.isArray(value) ? value.filter(mail => typeof mail?.msg === 'string') : []

export const storedMail = (kept: Kept, name: string): Mail[] => readMail(readJson(kept.read(keyOf(name))))

/** Puts new mail on top of the player's old mail and gives the new one: the server hands out each mail once. */
export function addMail(kept: Kept, name: string, received: unknown): Mail[] {
  const mail = readMail(received)
  if (mail.length) kept.write(keyOf(name), JSON.stringify([...mail, ...storedMail(kept, name)].slice(0, MOST)))
  return mail
}
