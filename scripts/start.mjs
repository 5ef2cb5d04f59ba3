import './buildPage.mjs'
import { handOver, typescript } from './build.mjs'

handOver(`${typescript} server/index.ts`)
