/** Installs what is missing, then runs a command, or a TypeScript file in Node. */
import { install, run, typescript } from './build.mjs'

const command = process.argv.slice(2).join(' ')

await install()
await run(command.endsWith('.ts') ? `${typescript} ${command}` : command)
