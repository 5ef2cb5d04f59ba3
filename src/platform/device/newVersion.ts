import { getSetting } from '../buildSettings'
import { links } from '../network/links'
import { isIos } from './system'

interface NewVersion {
  source: 'appStore' | 'playStore' | 'page'
  /** Called before `open`. In browsers it downloads the files of the new version. */
  prepare(): Promise<void>
  open(): void
}

export const newVersion: NewVersion = {
  source: isIos ? 'appStore' : 'playStore',
  prepare: async () => {},
  open: () => links.open(getSetting(isIos ? 'APP_STORE_URL' : 'PLAY_STORE_URL')),
}
