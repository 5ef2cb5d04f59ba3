import { GivenUpError } from '../reporting/appErrors'

const MINUTE = 60_000

/** How long a request may have been silent when the user waits for it. */
let patience = MINUTE

/** One for each request that is silent: it is given up after so many milliseconds. */
const silent = new Set<(longest: number) => void>()

/**
 * The user waits for what is under way. What stays silent may have no way back, and is given up. Yet what is only slow must
 * get through, however often they press: the next one may take twice as long.
 */
export function hurry() {
  for (const giveUpAfter of silent) giveUpAfter(patience)
}

/** Nothing is under way any more. */
export function calmDown() {
  patience = MINUTE
}

/** Calls `giveUp` when a request has been silent for too long. Gives what ends its silence. */
export function limitSilence(limit: number, giveUp: (error: Error) => void): () => void {
  const start = Date.now()
  let timer: ReturnType<typeof setTimeout>

  function giveUpAfter(longest: number) {
    if (longest > limit) return
    clearTimeout(timer)
    const onSilence = () => {
      end()
      const isAwaited = longest < limit
      if (isAwaited) patience = 2 * longest
      giveUp(new (isAwaited ? GivenUpError : Error)('The request timed out'))
    }
    // The clock may have been set back since.
    timer = setTimeout(onSilence, Math.min(start + longest - Date.now(), longest))
  }

  function end() {
    clearTimeout(timer)
    silent.delete(giveUpAfter)
  }

  silent.add(giveUpAfter)
  giveUpAfter(limit)
  return end
}
