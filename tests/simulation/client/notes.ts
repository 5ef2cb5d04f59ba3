import { Scene } from '../../../src/entities/scenesAndCharacters'
import { getCustomRepository } from '../../../src/database'
import { NoteRepository } from '../../../src/repositories/notes'
import { findRow } from '../../../src/repositories/rows'
import type { Writer } from './writer'

/** Short enough for some words to be stored in the middle of a sync. */
const PAUSE = 300

interface Typing {
  sceneId: number
  words: readonly string[]
  /** The box is gone when somebody else signs in. */
  isOver: () => boolean
  /** Nobody's note was there. */
  onBegun: (word: string) => void
}

/** Somebody types a note word by word, and never looks up: the box shows what was typed, whatever a sync brings. */
export async function typeNote(
  write: (work: (writer: Writer) => Promise<unknown>) => Promise<void>,
  { sceneId, words, isOver, onBegun }: Typing,
): Promise<void> {
  const { HA: shown } = await (await getCustomRepository(NoteRepository)).getNewest('scene', sceneId, ['HA'])
  let former = shown?.h_note ?? ''
  for (const word of words) {
    const text = [former, word].filter(Boolean).join(' ')
    let isStored = false
    if (isOver()) return
    await write((writer) =>
      writer.record(async ({ manager, userId }) => {
        const scene = await findRow(manager, Scene, sceneId)
        if (!scene) return
        const note = { prod_id: scene.prod_id, h_note: text }
        await new NoteRepository(manager).save('scene', 'HA', sceneId, note, userId, former)
        isStored = true
      }),
    )
    if (!isStored) return
    if (!former) onBegun(word)
    former = text
    await new Promise((resolve) => setTimeout(resolve, PAUSE))
  }
}
