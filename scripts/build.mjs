/** The steps that the commands share. They run before anything is installed, so they use no package. */
import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))

/** Runs TypeScript in Node. */
export const typescript = 'tsx --require ./scripts/nodeVariants.cjs'

/** Runs a command, which finds those of the packages. */
export function run(command, { env = {}, stdio = 'inherit' } = {}) {
  const PATH = `${join(root, 'node_modules/.bin')}:${process.env.PATH}`
  const child = spawn(command, { cwd: root, env: { ...process.env, ...env, PATH }, shell: true, stdio })
  const output = []
  for (const stream of [child.stdout, child.stderr]) stream?.on('data', (part) => output.push(part))
  return new Promise((resolve, reject) => {
    child.on('exit', (code) => {
      const text = Buffer.concat(output).toString()
      if (code === 0) resolve(text)
      else reject(new Error(`${text}\nThis has failed: ${command}`))
    })
  })
}

/** Runs a command that says something only when it fails. */
export const runQuietly = (command, env) =>
  run(command, { env: { ...offline, ...env }, stdio: ['ignore', 'pipe', 'pipe'] })

const offline = { EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' }

export const install = () =>
  whenChanged({
    what: 'packages',
    output: 'node_modules/.package-lock.json',
    inputs: ['package.json', 'package-lock.json'],
    build: () => runQuietly('npm install'),
  })

export const buildDatabase = () =>
  whenChanged({
    what: 'packaged database',
    output: 'www/mlw-mobile.db',
    inputs: ['package-lock.json', 'scripts', 'src/localDatabase', 'src/migrations', 'src/platform'],
    build: () => runQuietly(`${typescript} scripts/database.ts`),
  })

export const buildPage = (folder = 'dist/page', env = {}) =>
  whenChanged({
    what: `page in ${folder}`,
    output: `${folder}/index.html`,
    inputs: ['.env', 'app.config.ts', 'index.ts', 'metro.config.js', 'package-lock.json', 'public', 'scripts', 'src'],
    env,
    async build() {
      await runQuietly(`expo export --platform web --output-dir ${folder}`, env)
      writeServiceWorker(join(root, folder))
    },
  })

/** Tells the service worker which files to keep. */
export function writeServiceWorker(folder) {
  const index = readFileSync(join(folder, 'index.html'), 'utf8')
  const paths = ['_expo', 'assets'].flatMap((name) => filesIn(join(folder, name)))
  const files = paths.map((path) => path.slice(folder.length))
  const name = createHash('sha1').update(index).update(files.join()).digest('hex')
  const code = readFileSync(join(root, 'scripts/serviceWorker.js'), 'utf8')
  writeFileSync(join(folder, 'serviceWorker.js'), `const build = ${JSON.stringify({ name, index, files })}\n${code}`)
}

/** Builds unless the output was made from the very same inputs. Their hash is kept beside it. */
async function whenChanged({ what, output, inputs, env = {}, build }) {
  const hash = createHash('sha1').update(JSON.stringify(env))
  for (const path of inputs.flatMap((input) => filesIn(join(root, input)))) {
    hash.update(path.slice(root.length)).update(readFileSync(path))
  }
  const current = hash.digest('hex')
  const known = join(root, dirname(output), '.inputs')
  if (existsSync(join(root, output)) && existsSync(known) && readFileSync(known, 'utf8') === current) return
  console.log(`Building the ${what} …`)
  await build()
  writeFileSync(known, current)
}

/** A file itself, all files of a folder, or nothing. */
function filesIn(path) {
  if (!existsSync(path)) return []
  if (!statSync(path).isDirectory()) return [path]
  return readdirSync(path).flatMap((name) => filesIn(join(path, name)))
}
