import { GivenUpError } from '../reporting/appErrors'

const MINUTE = 60_000

/** A request may be silent for so many times as long as usual. */
let patience = 1
let hasGivenUp = false

/** One for each request that is silent: it is given up after so many milliseconds. */
const silent = new Set<(longest: number) => void>()

/**
 * The user waits for what is under way, or an automatic sync, which has more time. What stays silent may have no way back, and
 * is given up. Yet what is only slow must get through, however often they come: the next one may take twice as long.
 */
export function hurry(auto = false) {
  for (const giveUpAfter of silent) giveUpAfter(patience * (auto ? 3 * MINUTE : MINUTE))
}

/** A run has come to its end. What was given up during it, such as a photo, has still to get through. */
export function calmDown() {
  if (!hasGivenUp) patience = 1
  hasGivenUp = false
}

/** Calls `giveUp` when a request has been silent for too long. Gives what ends its silence. */
export function limitSilence(limit: number, giveUp: (error: Error) => void): () => void {
  const start = Date.now()
  const nextPatience = 2 * patience
  let shortest = Infinity
  let timer: ReturnType<typeof setTimeout>

  function giveUpAfter(longest: number) {
    if (longest >= shortest) return
    shortest = longest
    clearTimeout(timer)
    const onSilence = () => {
      end()
      const isAwaited = longest < limit
      if (isAwaited) {
        patience = Math.max(patience, nextPatience)
        hasGivenUp = true
      }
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
