/** Records of the arcade server, read as foreign data: what is of the wrong kind is left out or keeps its old value. */

import { finite, isRecord } from '../../kit/basics/saved'
import type { Config, News, Profile, Question, Survey } from './api'

const TYPES = ['text', 'stars', 'choice', 'yesno'] as const

const text = (value: unknown, fallback = '') => (typeof value === 'string' ? value : fallback)
const isText = (value: unknown): value is string => typeof value === 'string'

export function readList<T>(value: unknown, read: (entry: Record<string, unknown>) => T): T[] {
  return Array.isArray(value) ? value.filter(isRecord).map(read) : []
}

export function readIds(value: unknown, fallback: string[] = []): string[] {
  return Array.isArray(value) ? value.filter(isText) : fallback
}

export function readScores(value: unknown): Record<string, number> {
  if (!isRecord(value)) return {}
  return Object.fromEntries(
    Object.entries(value).filter((entry): entry is [string, number] => Number.isFinite(entry[1])),
  )
}

export function readConfig(value: unknown, old: Config): Config {
  if (!isRecord(value)) return old
  const { names } = value
  return {
    featured: readIds(value.featured, old.featured),
    hidden: readIds(value.hidden, old.hidden),
    gotd: text(value.gotd, old.gotd),
    names: isRecord(names)
      ? Object.fromEntries(Object.entries(names).filter((entry): entry is [string, string] => isText(entry[1])))
      : old.names,
  }
}

export function readNews(value: unknown, old: News): News {
  return isRecord(value) ? { id: finite(value.id, 0), text: text(value.text) } : old
}

export function readQuestions(value: unknown): Question[] {
  return readList(value, entry => ({
    id: String(entry.id ?? ''),
    type: TYPES.find(type => type === entry.type) ?? 'text',
    q: text(entry.q),
    ...(Array.isArray(entry.opts) && { opts: readIds(entry.opts) }),
  }))
}

export function readSurvey(value: unknown, old: Survey): Survey {
  return isRecord(value) ? { open: value.open === true, title: text(value.title), qs: readQuestions(value.qs) } : old
}

/** Colours go into styles: only "#" and six hex digits will do. */
const isColor = (value: unknown): value is string => isText(value) && /^#[\da-f]{6}$/i.test(value)

export function readProfile(value: unknown): Profile {
  if (!isRecord(value)) return {}
  const profile: Profile = {}
  if (isRecord(value.best)) profile.best = readScores(value.best)
  if (Array.isArray(value.favs)) profile.favs = readIds(value.favs)
  if ('time' in value) profile.time = finite(value.time, 0, 0)
  if ('games' in value) profile.games = finite(value.games, 0, 0)
  if (isText(value.avatar) && value.avatar) profile.avatar = value.avatar.slice(0, 12)
  if (isColor(value.color)) profile.color = value.color
  return profile
}
