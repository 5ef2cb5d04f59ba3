import { createAction, type UnknownAction } from '@reduxjs/toolkit'
import type {
  CmBrand,
  CmCategory,
  CmStatus,
  CmStorageLocation,
  PropCategory,
  PropStatus,
  PropStorageLocation,
} from '../../entities/departments/lists'
import type { PrWrapBox } from '../../entities/departments/wrapBoxes'
import type { ListedCharacter } from '../../repositories/characters'
import { clearEpisodicData } from './episodics'

/** A list of the selected show, as it was read last. */
interface ReferenceList<Row> {
  apiIds: number[]
  entities: Readonly<Record<number, Row>>
}

function referenceList<Row extends { api_id: number | null }>(type: string, { ofAllShows = false } = {}) {
  const empty: ReferenceList<Row> = { apiIds: [], entities: {} }
  const complete = createAction<Row[]>(`[${type}] List Complete`)
  function reducer(state = empty, action: UnknownAction): ReferenceList<Row> {
    if (complete.match(action)) {
      const rows = action.payload
      return {
        apiIds: rows.map((row) => row.api_id!),
        entities: Object.fromEntries(rows.map((row) => [row.api_id, row])),
      }
    }
    return clearEpisodicData.match(action) && !ofAllShows ? empty : state
  }
  return { complete, reducer }
}

/** What the inventory forms offer. */
export const referenceLists = {
  episodicCharacters: referenceList<ListedCharacter>('EpisodicCharacters'),
  propCategories: referenceList<PropCategory>('PropCategories'),
  propStatuses: referenceList<PropStatus>('PropStatuses'),
  prWrapBoxes: referenceList<PrWrapBox>('PrWrapBoxes'),
  propStorageLocations: referenceList<PropStorageLocation>('PropStorageLocations'),
  cmCategories: referenceList<CmCategory>('CmCategories'),
  cmStatuses: referenceList<CmStatus>('CmStatuses'),
  cmStorageLocations: referenceList<CmStorageLocation>('CmStorageLocations'),
  cmBrands: referenceList<CmBrand>('CmBrands', { ofAllShows: true }),
}
