import { existsSync } from 'node:fs'
import './buildPage.mjs'
import { handOver, typescript } from './build.mjs'

// The server has to know `AUTH_URL`, which may be set in this file only.
if (existsSync('.env')) process.loadEnvFile()
handOver(`${typescript} server/index.ts`)
