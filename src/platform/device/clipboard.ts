import { setStringAsync } from 'expo-clipboard'

export const clipboard = {
  write: async (text: string): Promise<void> => void (await setStringAsync(text)),
}
