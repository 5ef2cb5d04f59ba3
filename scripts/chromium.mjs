import { existsSync } from 'node:fs'
import { join } from 'node:path'

/** The browser of the tests: the one that CHROMIUM names, or the first on the path. */
export function findChromium() {
  const folders = process.env.PATH.split(':')
  const names = ['chromium', 'chromium-browser', 'google-chrome']
  const places = names.flatMap((name) => folders.map((folder) => join(folder, name)))
  return process.env.CHROMIUM ?? places.find((place) => existsSync(place))
}
