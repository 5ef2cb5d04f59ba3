import { setStringAsync } from 'expo-clipboard'

export const clipboard = {
  /** Takes the place of what was copied before. */
  write: async (text: string): Promise<void> => void (await setStringAsync(text)),
}
