import storage from 'expo-sqlite/kv-store'

/** Texts by name, of any length. */
export const keyValueStorage = {
  /** Null when there is no such entry. */
  get: (name: string) => storage.getItemAsync(name),
  set: (name: string, value: string) => storage.setItemAsync(name, value),
  async remove(name: string) {
    await storage.removeItemAsync(name)
  },
}
