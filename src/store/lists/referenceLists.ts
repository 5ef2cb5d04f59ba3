import { createAction, type UnknownAction } from '@reduxjs/toolkit'
import {
  CmBrand,
  CmCategory,
  CmStatus,
  CmStorageLocation,
  PropCategory,
  PropStatus,
  PropStorageLocation,
  SetPieceStatus,
  SetPieceType,
  SetStorageLocation,
} from '../../entities/departments/lists'
import { PrWrapBox } from '../../entities/departments/wrapBoxes'
import { getEpCharsForEpisodic } from '../../repositories/characters'
import { listAll, type ListClass, listForEpisodic } from '../../repositories/lists'
import { clearEpisodicData } from './episodics'

/** A list of the selected show, as it was read last. */
export interface ReferenceList<Row> {
  apiIds: number[]
  entities: Readonly<Record<number, Row>>
}

interface Options {
  /** It is there at the next start before the database has answered. */
  isPersisted?: boolean
  ofAllShows?: boolean
}

/** Named after the class of the protocol whose rows it holds: when a sync has brought some, it is read again. */
function referenceList<Row extends { api_id: number | null }>(
  className: string,
  read: (episodicId: number) => Promise<Row[]>,
  { isPersisted = false, ofAllShows = false }: Options = {},
) {
  const empty: ReferenceList<Row> = { apiIds: [], entities: {} }
  const complete = createAction<Row[]>(`[${className}] List Complete`)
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
  return {
    className,
    isPersisted,
    ofAllShows,
    read: async (episodicId: number) => complete(await read(episodicId)),
    reducer,
  }
}

const ofShow = <Row extends { api_id: number; episodic_id: number | null }>(
  className: string,
  Entity: ListClass<Row>,
  options?: Options,
) => referenceList(className, (episodicId) => listForEpisodic(Entity, episodicId), options)

/** What the forms offer. An entry here is all that a list needs to be read, kept and read again. */
export const referenceLists = {
  episodicCharacters: referenceList('EpisodicCharacters', getEpCharsForEpisodic, { isPersisted: true }),
  propCategories: ofShow('PropCategories', PropCategory, { isPersisted: true }),
  propStatuses: ofShow('PropStatuses', PropStatus, { isPersisted: true }),
  propStorageLocations: ofShow('PropStorageLocations', PropStorageLocation, { isPersisted: true }),
  prWrapBoxes: ofShow('PrWrapBoxes', PrWrapBox, { isPersisted: true }),
  cmCategories: ofShow('CmCategories', CmCategory),
  cmStatuses: ofShow('CmStatuses', CmStatus),
  cmStorageLocations: ofShow('CmStorageLocations', CmStorageLocation),
  setPieceTypes: ofShow('SetPieceTypes', SetPieceType),
  setPieceStatuses: ofShow('SetPieceStatuses', SetPieceStatus),
  setStorageLocations: ofShow('SetStorageLocations', SetStorageLocation),
  cmBrands: referenceList('CmBrands', () => listAll(CmBrand), { ofAllShows: true }),
}

type Lists = typeof referenceLists

export const referenceListReducers = Object.fromEntries(
  Object.entries(referenceLists).map(([name, { reducer }]) => [name, reducer]),
) as { [Name in keyof Lists]: Lists[Name]['reducer'] }
