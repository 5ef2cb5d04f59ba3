import { keyValueStorage } from '../platform/keyValueStorage'

type Slices = Record<string, unknown>

/**
 * Where the persisted slices lie: each in an entry of its own, so that a change writes no more than the slice that has
 * changed. The persistence layer hands over all slices each time, the unchanged ones as the same objects.
 */
export function persistedStorage(slices: readonly string[]) {
  const written: Slices = {}
  const entryOf = (key: string, slice: string) => `${key}/${slice}`

  return {
    async getItem(key: string): Promise<Slices> {
      await Promise.all(
        slices.map(async (slice) => {
          const text = await keyValueStorage.get(entryOf(key, slice))
          if (text !== null) written[slice] = JSON.parse(text)
        }),
      )
      return { ...written }
    },
    async setItem(key: string, state: Slices): Promise<void> {
      for (const [slice, value] of Object.entries(state)) {
        if (written[slice] === value) continue
        written[slice] = value
        await keyValueStorage.set(entryOf(key, slice), JSON.stringify(value))
      }
    },
    async removeItem(key: string): Promise<void> {
      for (const slice of slices) {
        delete written[slice]
        await keyValueStorage.remove(entryOf(key, slice))
      }
    },
  }
}
