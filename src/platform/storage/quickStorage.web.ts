import type * as phones from './quickStorage'

/** The only storage of a browser that has taken a text before the page can go. It is small. */
export const quickStorage: typeof phones.quickStorage = {
  get: async (name) => localStorage.getItem(name),
  set: async (name, value) => localStorage.setItem(name, value),
  remove: async (name) => localStorage.removeItem(name),
}
