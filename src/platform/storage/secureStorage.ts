import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store'

/** Small secrets by name. */
export const secureStorage = {
  /** Null when there is no such entry. */
  get: (name: string) => getItemAsync(name),
  set: (name: string, value: string) => setItemAsync(name, value),
  async remove(name: string) {
    await deleteItemAsync(name)
    // iOS doesn't tell when it couldn't.
    if ((await getItemAsync(name)) !== null) throw new Error(`${name} can't be removed`)
  },
}
