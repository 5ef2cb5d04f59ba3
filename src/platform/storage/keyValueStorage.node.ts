import type * as phones from './keyValueStorage'

/** For tests to fill and to look into. */
export const entries = new Map<string, string>()

export const keyValueStorage: typeof phones.keyValueStorage = {
  get: async (name) => entries.get(name) ?? null,
  set: async (name, value) => void entries.set(name, value),
  remove: async (name) => void entries.delete(name),
}
