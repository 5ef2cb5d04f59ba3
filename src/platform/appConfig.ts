import Constants from 'expo-constants'

/** What `app.config.ts` put into this build. */
export const appConfig: { version?: string; extra?: Record<string, string> } = Constants.expoConfig ?? {}
