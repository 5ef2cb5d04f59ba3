import { buildPage, install, run, typescript } from './build.mjs'

await install()
await buildPage()
await run(`${typescript} server/index.ts`)
