import { type Expression, sql } from 'kysely'
import { ChangesSearch, HaChangesSearch, MuChangesSearch } from '../../database/searchTables'
import type { EntityManager } from '../../localDatabase'
import i18n from '../../text/i18n'
import { getCharNumSelect, getCharNumSelectByEpChar, getEpisodicCharNumSelect } from '../sql/characterNumbers'
import { changeSort } from '../sql/orderings'
import { getProdNumSelect } from '../sql/sceneNumbers'
import { FullTextTable } from './fullTextTable'
import { isOneOf, type RowIds } from './rowIds'

interface Kind<Type extends string> {
  readonly type: Type
  readonly table: 'changes' | 'ha_changes' | 'mu_changes'
  readonly search: typeof ChangesSearch | typeof HaChangesSearch | typeof MuChangesSearch
  readonly description: 'description' | 'h_description' | 'm_description'
  /** the search columns that follow when a row is changed */
  readonly refreshed: readonly string[]
}

/** Finds costume changes, or the looks of hair or makeup, which are kept and searched alike. */
class ChangeSearch<Type extends string> {
  private readonly searchTable: FullTextTable<string>

  constructor(
    readonly manager: EntityManager,
    private readonly kind: Kind<Type>,
  ) {
    this.searchTable = new FullTextTable<string>(manager, kind.search)
  }

  afterInsert = (rows: RowIds) =>
    this.searchTable.insert(this.getDataQuery().where((eb) => isOneOf(eb, 'ch', rows)))

  afterUpdate = (rows: RowIds) =>
    this.searchTable.update('id', this.getDataQuery().where((eb) => isOneOf(eb, 'ch', rows)), this.kind.refreshed)

  /** Before the rows go: they tell the keys. */
  afterDelete = (rows: RowIds) =>
    this.searchTable.delete('id', this.changes().select('ch.id').where((eb) => isOneOf(eb, 'ch', rows)))

  /** Only characters numbered by production have a number of their own in the search rows. */
  afterCharUpdate = ({ apiIds = [] }: RowIds) =>
    this.searchTable.replace(
      'id',
      this.getDataQuery().where('c.api_id', 'in', apiIds).where('ec.char_num_by_prod', '=', 1),
    )

  afterEpCharUpdate = ({ apiIds = [] }: RowIds) =>
    this.searchTable.replace('id', this.getDataQuery().where('ec.api_id', 'in', apiIds))

  getDataQuery() {
    return this.changesOfCharacters().select((eb) => [
      'ch.id',
      getCharNumSelect(eb, 'ec', 'c').as('char_num'),
      'ch.change_num',
      getProdNumSelect(eb, 'e', 'p').as('prod_num'),
      'ec.first_name as episodic_character_first_name',
      this.description.as(this.kind.description),
    ])
  }

  search(text: string, productionIds: readonly number[], limit = -1) {
    return this.results()
      .where('ch.id', 'in', this.searchTable.matching('id', text))
      .where('ch.prod_id', 'in', productionIds)
      .limit(limit)
      .execute()
  }

  async searchById(id: string) {
    const row = await this.results()
      .select((eb) => getCharNumSelectByEpChar(eb, 'ec').as('char_num'))
      .where('ch.id', '=', id)
      .executeTakeFirst()
    return row ?? null
  }

  async getAllForProductions(productionIds: readonly number[]) {
    const rows = await this.results().where('ch.prod_id', 'in', productionIds).execute()
    return rows.sort(changeSort).map((row) => ({ ...row, char_num: row.char_num || i18n.t('nouns.tbd') }))
  }

  private results() {
    return this.changesOfCharacters().select((eb) => [
      eb.val(this.kind.type).as('type'),
      'ch.id',
      'ch.api_id',
      'ch.change_num',
      getProdNumSelect(eb, 'e', 'p').as('prod_num'),
      this.description.as('description'),
      'ec.api_id as episodic_character_id',
      getEpisodicCharNumSelect(eb, 'ec').as('char_num'),
      'ec.char_num_by_prod',
      'ec.first_name',
      'ec.last_name',
      'ec.is_primary',
    ])
  }

  private changesOfCharacters() {
    return this.changes()
      .innerJoin('characters as c', 'c.api_id', 'ch.char_id')
      .innerJoin('productions as p', 'p.api_id', 'ch.prod_id')
      .innerJoin('episodics as e', 'e.api_id', 'p.episodic_id')
      .innerJoin('episodic_characters as ec', 'ec.api_id', 'c.episodic_character_id')
  }

  /** The three tables share the columns used here, but for the description: so the compiler may take them for one. */
  private changes() {
    return this.manager.db.selectFrom(`${this.kind.table as 'changes'} as ch`)
  }

  private get description() {
    return sql.ref<string | null>(`ch.${this.kind.description}`)
  }
}

const REFRESHED = ['char_num', 'change_num', 'episodic_character_first_name']

export class ChangesSearchRepository extends ChangeSearch<'change'> {
  constructor(manager: EntityManager) {
    const refreshed = [...REFRESHED, 'prod_num', 'description']
    super(manager, { type: 'change', table: 'changes', search: ChangesSearch, description: 'description', refreshed })
  }
}
