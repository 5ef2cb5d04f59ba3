import { useRef, useState } from 'react'
import { captureException } from '../../platform/reporting/errorReporting'
import { searchScenes } from '../../repositories/search'
import { useAppDispatch, useSelectedProductionIds } from '../../store/accessors'
import { getScenesFromDb, listFoundScenes } from '../../store/commands/sceneCommands'

const MOST_HITS = 50

/** The scene list's search: every keystroke counts, and the list belongs to the latest text. */
export function useSceneSearch() {
  const dispatch = useAppDispatch()
  const productionIds = useSelectedProductionIds()
  const [query, setQuery] = useState('')
  const newest = useRef('')
  const found = useRef(new Map<string, number[]>())

  async function search(text: string) {
    setQuery(text)
    newest.current = text
    if (!text) {
      found.current.clear()
      return dispatch(getScenesFromDb())
    }
    const ids = found.current.get(text) ?? (await find(text))
    if (newest.current === text) dispatch(listFoundScenes(ids))
  }

  async function find(text: string) {
    const scenes = await searchScenes(text, productionIds, MOST_HITS)
    const ids = [...new Set(scenes.map((scene) => scene.api_id))]
    found.current.set(text, ids)
    return ids
  }

  return { query, search: (text: string) => void search(text).catch(captureException) }
}
