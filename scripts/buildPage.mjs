/** Installs missing packages and builds the page for users. */
import { buildPage, install } from './build.mjs'

await install()
await buildPage()
