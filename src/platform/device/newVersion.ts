import { getSetting } from '../buildSettings'
import { links } from '../network/links'
import { isIos } from './system'

interface NewVersion {
  /** Where the user gets it. */
  source: 'appStore' | 'playStore' | 'page'
  /** Fetches what the device needs before `open`. */
  prepare(): Promise<void>
  open(): void
}

export const newVersion: NewVersion = {
  source: isIos ? 'appStore' : 'playStore',
  prepare: async () => {},
  open: () => links.open(getSetting(isIos ? 'APP_STORE_URL' : 'PLAY_STORE_URL')),
}
