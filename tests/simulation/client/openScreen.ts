import { Fault, type Moment, type Picked, type Writer } from './writer'

/** The longest time for which a screen is open, in milliseconds: long enough for a sync. */
const LONGEST = 4000

type Save = (moment: Moment) => Promise<unknown>

/** Somebody chooses and types something on a screen. Gives what saves it, or nothing when there is nothing to choose. */
export type Screen = (moment: Moment) => Promise<Save | undefined>

interface Use {
  moment: Moment
  write: (work: (writer: Writer) => Promise<unknown>) => Promise<void>
  /** The screen is gone when somebody else signs in. */
  isOver: () => boolean
  tell: (what: string) => void
  /** Happens while the screen is open. */
  onOpen: (shown: readonly Picked[]) => Promise<unknown>
}

/**
 * The screen is open for a while, and then its user saves. Others may have changed the same records meanwhile. What can't
 * be saved because something chosen is gone has to be refused: then the screen says so, and keeps all that was typed.
 */
export async function useScreen(open: Screen, { moment, write, isOver, tell, onOpen }: Use): Promise<void> {
  const { random, writer } = moment
  const save = await open(moment)
  if (!save) return
  tell(`opens ${open.name}`)

  async function saveLater(save: Save) {
    await new Promise((resolve) => setTimeout(resolve, random.below(LONGEST)))
    if (isOver()) return
    tell(`saves ${open.name}`)
    let lost: string | undefined
    const work = write((later) =>
      later.record(async (now) => {
        lost = await writer.findLost(now.manager)
        await save(now)
      }),
    )
    await work.catch((error) => {
      if (!lost || error instanceof Fault) throw error
      tell(`${lost} is gone, not saved: ${error.message}`)
    })
  }
  await Promise.all([onOpen(writer.picked), saveLater(save)])
}
