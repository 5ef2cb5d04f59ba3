import type { Column } from '../../entities/columns'
import { entitiesByTable } from '../../database'

const LOCAL_COLUMNS = ['id', 'api_id', 'dirty']
const LOCAL_PICTURE_COLUMNS = [
  'downloaded',
  'upload',
  'uploaded_not_downloaded',
  'download_attempts',
  'upload_attempts',
  'mobile_file_name',
  'needs_upload',
]

/** The columns whose values the server stores: the others are the device's own. */
export function serverColumns(table: string): string[] {
  const local = table === 'pictures' ? [...LOCAL_COLUMNS, ...LOCAL_PICTURE_COLUMNS] : LOCAL_COLUMNS
  return Object.keys(columnsOf(table)).filter((name) => !local.includes(name))
}

/** The table's columns as its entity declares them, relations left out. */
export function columnsOf(table: string): Record<string, Column> {
  const columns = Object.entries(entitiesByTable.get(table)!.columns)
  return Object.fromEntries(columns.filter(([, column]) => column.kind !== 'relation')) as Record<string, Column>
}
