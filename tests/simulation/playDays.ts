import { fork } from 'node:child_process'
import { availableParallelism } from 'node:os'
import { join } from 'node:path'
import type { Result } from './day'

const worker = join(__dirname, 'worker.ts')
const options = {
  execArgv: ['--require', 'tsx/cjs', '--require', './scripts/nodeVariants.cjs'],
  // The same wherever a day is played again, and far from UTC.
  env: { ...process.env, TZ: 'America/St_Johns' },
}

/** Plays the days of some seeds, spread over all cores. It begins no other one when that isn't wanted any more. */
export async function playDays(
  first: number,
  count: number,
  tell: (result: Result) => void,
  isWanted = () => true,
): Promise<void> {
  let next = first
  const play = () =>
    new Promise<void>((resolve, reject) => {
      const player = fork(worker, options)
      const playNext = () => (next < first + count && isWanted() ? player.send(next++) : player.disconnect())
      player.on('message', (result: Result) => {
        tell(result)
        playNext()
      })
      player.on('exit', (code) => (code === 0 ? resolve() : reject(new Error(`A player ended with ${code}`))))
      playNext()
    })
  await Promise.all(Array.from({ length: Math.min(count, availableParallelism()) }, play))
}
