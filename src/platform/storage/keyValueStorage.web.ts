import { browserStore } from './browserStore'
import type * as phones from './keyValueStorage'

const entries = browserStore('entries')

/** The browser's own key-value storage loses what is above 5 MB without a word. */
export const keyValueStorage: typeof phones.keyValueStorage = {
  get: async (name) => (await entries.run<string | undefined>('readonly', (store) => store.get(name))) ?? null,
  set: (name, value) => entries.run('readwrite', (store) => store.put(value, name)),
  remove: (name) => entries.run('readwrite', (store) => store.delete(name)),
}
