/** Plays the days that the parent process asks for. */
import { playDay } from './day'
import { prepareDevices } from './device'

const ready = prepareDevices()

process.on('message', async (seed: number) => {
  await ready
  process.send!(await playDay(seed))
})
