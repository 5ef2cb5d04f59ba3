/** The page with live reload and test hooks, and the local server that it talks to. */
import { handOver, install, typescript } from './build.mjs'

const { AUTH_URL, PORT } = process.env
Object.assign(process.env, { TEST_HOOKS: '1', AUTH_URL: AUTH_URL || `http://127.0.0.1:${PORT || 4180}/` })

await install()
handOver(`${typescript} server/index.ts`)
handOver('expo start --web')
