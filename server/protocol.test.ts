import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { SyncBy, type SyncedType, TYPES } from '../src/entities/exchangedTypes'
import { audit } from '../src/entities/entity'
import { columnsOf, referencesOf } from './tables'

const PAGE = 'docs/protocol.md'
const HEADER = '| `type_id` | Class | It needs | Other columns |\n| --- | --- | --- | --- |\n'

/** The row of a class in the page's table. */
function describe(type: SyncedType): string {
  const { id, className, syncSave } = type
  const references = referencesOf(type)
  const listReferences = (isRequired: boolean) =>
    references
      .filter(({ required }) => required === isRequired)
      .map(({ column, target }) => `\`${column}\` → ${target.className}`)
  const known = [...Object.keys(audit), ...references.map(({ column }) => column)]
  const others = columnsOf(type).filter((column) => !known.includes(column))
  const optional = listReferences(false).map((reference) => `(${reference})`)
  const needed = [...listReferences(true), ...optional].join(', ')
  return `| ${id} | ${syncSave ? className : `*${className}*`} | ${needed} | ${others.join(', ')} |\n`
}

test('the page about the protocol lists all classes and columns (`npx vitest run server/protocol -u` writes them anew)', async () => {
  const page = await readFile(PAGE, 'utf8')
  const text = page.slice(0, page.indexOf(HEADER))
  const exchanged = TYPES.filter(({ syncBy }) => syncBy !== SyncBy.None)
  await expect(text + HEADER + exchanged.map(describe).join('')).toMatchFileSnapshot(`../${PAGE}`)
})
