/** The page with test hooks and the local server that it talks to, both as the code is now. */
import { handOver, install, typescript } from './build.mjs'

const { AUTH_URL, PORT } = process.env
Object.assign(process.env, { TEST_HOOKS: '1', AUTH_URL: AUTH_URL || `http://127.0.0.1:${PORT || 4180}/` })

await install()
// A server that doesn't know a new column yet would drop it.
handOver(`${typescript.replace('tsx', 'tsx watch --clear-screen=false')} server/index.ts`)
handOver('expo start --web')
