import { unreadable } from '../../platform/reporting/appErrors'
import { captureMessage } from '../../platform/reporting/errorReporting'
import { type SyncedType, TYPES, TYPES_BY_CLASS_NAME } from '../../entities/exchangedTypes'
import { receivedColumns } from '../joining/serverColumns'
import type { ServerRow } from './replyReader'

export const isDeletion = ({ className }: SyncedType) => className.startsWith('Deleted')

/**
 * Returns the type of a class in a reply. Returns undefined for a class that only a newer version of the application
 * knows. Throws if the device can't read the class or its rows: the next reply has only newer rows, so whatever the
 * device leaves out of this reply would be missing for good.
 */
export function typeOfRows(className: string | undefined, rows: readonly ServerRow[] | undefined) {
  if (!className) throw unreadable('has rows without "class", or before it')
  if (!Array.isArray(rows)) throw unreadable(`has no list "data" for the class "${className}"`)
  const type = TYPES_BY_CLASS_NAME.get(className)
  if (!type) {
    const meant = TYPES.find((known) => stemOf(known.className) === stemOf(className))
    if (meant) throw unreadable(`has the class "${className}", whose name is "${meant.className}"`)
    if (rows.length > 0) captureMessage('The server sent a class that this version doesn’t know', { className })
    return undefined
  }
  if (rows.length === 0) return type
  for (const name of isDeletion(type) ? ['type_id', 'thing_id'] : ['id']) {
    // Some servers send a few rows without an id. `ServerRows` leaves out these rows.
    const isWrong = (row: ServerRow) => Number.isNaN(Number(row[name] ?? null))
    if (rows.some(isWrong) || !rows.some((row) => name in row))
      throw unreadable(`has rows of the class "${className}" without a number in "${name}"`)
  }
  if (!isDeletion(type)) checkColumns(type, rows[0]!)
  return type
}

/** Throws if the row has a column such as "sceneId" in place of "scene_id". */
function checkColumns({ className, tableName }: SyncedType, row: ServerRow) {
  for (const column of receivedColumns(tableName)) {
    if (column in row) continue
    const name = Object.keys(row).find((key) => plain(key) === plain(column))
    if (name) throw unreadable(`has "${name}" in the class "${className}", in place of "${column}"`)
  }
}

const plain = (name: string) => name.toLowerCase().replace(/[\W_]/g, '')

/** What "CmSceneNotes", "cm_scene_notes" and "CmSceneNote" have in common. */
const stemOf = (className: string) => plain(className).replace(/[eisy]+$/, '')
