import type * as phones from './secureStorage'

/** The entries by name, for tests to look into. */
export const entries = new Map<string, string>()

/** Tests replace single calls to let them fail. */
export const secureStorage: typeof phones.secureStorage = {
  get: async (name) => entries.get(name) ?? null,
  async set(name, value) {
    entries.set(name, value)
  },
  async remove(name) {
    entries.delete(name)
  },
}
