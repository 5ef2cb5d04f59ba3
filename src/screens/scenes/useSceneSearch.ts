import { useEffect, useState } from 'react'
import { searchScenes } from '../../repositories/search'
import { useAppDispatch, useSelectedProductionIds } from '../../store/accessors'
import { listFoundScenes } from '../../store/commands/sceneCommands'
import { useReading } from '../../store/useReading'

const MOST_HITS = 50

/** The scene list's search: every keystroke counts, and the list belongs to the latest text. */
export function useSceneSearch() {
  const dispatch = useAppDispatch()
  const productionIds = useSelectedProductionIds()
  const [query, setQuery] = useState('')
  const { answer: found } = useReading(async () => (query ? find(query, productionIds) : null), [query, productionIds])

  useEffect(() => {
    if (found !== undefined) dispatch(listFoundScenes(found))
  }, [dispatch, found])

  return { query, search: setQuery }
}

async function find(text: string, productionIds: number[]) {
  const scenes = await searchScenes(text, productionIds, MOST_HITS)
  return [...new Set(scenes.map((scene) => scene.api_id))]
}
