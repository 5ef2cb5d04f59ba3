import { buildPage, handOver, install, typescript } from './build.mjs'

await install()
await buildPage()
handOver(`${typescript} server/index.ts`)
