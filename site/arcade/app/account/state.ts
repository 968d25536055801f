import type { AccApi } from './api'

type State = Pick<
  AccApi,
  'user' | 'admin' | 'ownerLocked' | 'profile' | 'config' | 'news' | 'survey' | 'listeners' | 'onChange' | 'emit'
>

/** Who plays and what the server last said. `Acc` is this very record, with the operations laid over it. */
export const state: State = {
  user: null,
  admin: false,
  ownerLocked: false,
  profile: null,
  config: { featured: [], hidden: [], gotd: '', names: { tesmar: 'racing-torvex' } },
  news: { id: 0, text: '' },
  survey: { open: false, qs: [] },
  listeners: [],
  onChange(listener) {
    state.listeners.push(listener)
  },
  emit() {
    for (const listener of state.listeners) {
      try {
        listener()
      } catch (error) {
        console.error('account listener', error)
      }
    }
  },
}
