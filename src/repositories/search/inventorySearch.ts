import { type ExpressionBuilder, sql } from 'kysely'
import type { DepartmentAbbrev } from '../../entities/departments/departmentList'
import { InventorySearch } from '../../entities/searchTables'
import type { EntityManager, Tables } from '../../database'
import { getCharNumSelectByEpChar } from '../sql/characterNumbers'
import { inventoryOrder } from '../sql/inventoryOrder'
import { itemsInChange, piecesOnSet, propsInScene, propsOfCharInScene } from '../sql/inventoryUses'
import { FullTextTable } from './fullTextTable'
import { isOneOf, type RowIds } from './rowIds'

type Belongings = 'episodic_items' | 'episodic_props'
type InventoryTable = Belongings | 'set_pieces'
type Column = keyof typeof InventorySearch.columns

const DEPARTMENT_IDS = { episodic_items: 1, episodic_props: 6, set_pieces: 5 }
const TABLES: { [D in DepartmentAbbrev]?: InventoryTable } = {
  CM: 'episodic_items',
  PR: 'episodic_props',
  SET: 'set_pieces',
}

const TEXTS: Column[] = ['name', 'brand', 'color', 'description', 'sku']
const CHARACTER: Column[] = ['episodic_char_id', 'char_num', 'char_first_name']
/** What follows when a row is changed. The last name of the character stays what it was. */
const REFRESHED: Record<InventoryTable, Column[]> = {
  episodic_items: [...TEXTS, ...CHARACTER],
  episodic_props: [...TEXTS, ...CHARACTER],
  set_pieces: [...TEXTS, 'set_piece_type_name', 'set_storage_location_name'],
}

/** Finds costume items, props and set pieces. */
export class InventorySearchRepository {
  private readonly searchTable: FullTextTable<Column>

  constructor(readonly manager: EntityManager) {
    this.searchTable = new FullTextTable(manager, InventorySearch)
  }

  hooksOf(table: InventoryTable) {
    return {
      afterInsert: (rows: RowIds) => this.searchTable.insert(this.getDataQuery(table, rows)),
      afterUpdate: (rows: RowIds) => this.searchTable.update('id', this.getDataQuery(table, rows), REFRESHED[table]),
      afterDelete: (rows: RowIds) => {
        const inventory = this.manager.db.selectFrom(`${table as 'set_pieces'} as i`)
        return this.searchTable.delete(
          'id',
          inventory.select('i.id').where((eb) => isOneOf(eb, 'i', rows)),
        )
      },
    }
  }

  afterEpCharUpdate = async ({ apiIds }: RowIds) => {
    for (const table of ['episodic_items', 'episodic_props'] as const) {
      await this.searchTable.replace('id', this.belongings(table).where('ec.api_id', 'in', apiIds))
    }
  }

  afterSetPieceTypeUpdate = ({ apiIds }: RowIds) =>
    this.searchTable.replace('id', this.setPieces().where('type.api_id', 'in', apiIds))

  afterSetStorageLocationUpdate = ({ apiIds }: RowIds) =>
    this.searchTable.replace('id', this.setPieces().where('location.api_id', 'in', apiIds))

  /** Old databases have search rows without a character, and a set piece is found by its server id only after this. */
  async repair(table: InventoryTable, id: string) {
    const row = this.getDataQuery(table, { ids: [id], apiIds: [] })
    await this.searchTable.update('id', row, [...TEXTS, ...CHARACTER])
  }

  getDataQuery(table: InventoryTable, rows: RowIds) {
    return table === 'set_pieces'
      ? this.setPieces().where((eb) => isOneOf(eb, 'i', rows))
      : this.belongings(table).where((eb) => isOneOf(eb, 'i', rows))
  }

  private belongings(table: Belongings) {
    return this.manager.db
      .selectFrom(`${table as 'episodic_items'} as i`)
      .leftJoin('episodic_characters as ec', 'ec.api_id', 'i.episodic_character_id')
      .select((eb) => [
        'i.id',
        eb.lit(DEPARTMENT_IDS[table]).as('department'),
        'i.name',
        'i.brand',
        'i.color',
        'i.description',
        'i.sku',
        'ec.api_id as episodic_char_id',
        getCharNumSelectByEpChar(eb, 'ec').as('char_num'),
        'ec.first_name as char_first_name',
        'ec.last_name as char_last_name',
        eb.lit(null).as('set_piece_type_name'),
        eb.lit(null).as('set_storage_location_name'),
      ])
  }

  private setPieces() {
    return this.manager.db
      .selectFrom('set_pieces as i')
      .leftJoin('set_piece_types as type', 'type.api_id', 'i.category_id')
      .leftJoin('set_storage_locations as location', 'location.api_id', 'i.storage_location_id')
      .select((eb) => [
        'i.id',
        eb.lit(DEPARTMENT_IDS.set_pieces).as('department'),
        'i.name',
        'i.brand',
        'i.color',
        'i.description',
        'i.sku',
        'i.api_id as episodic_char_id',
        eb.lit(null).as('char_num'),
        eb.lit(null).as('char_first_name'),
        eb.lit(null).as('char_last_name'),
        'type.name as set_piece_type_name',
        'location.name as set_storage_location_name',
      ])
  }

  async searchInventory(text: string, episodicId: number, departments: readonly DepartmentAbbrev[], limit = -1) {
    return this.ofShow(episodicId, departments).where(this.searchTable.matches(text)).limit(limit).execute()
  }

  async getAllInventoryForEpisodicAndDepartments(episodicId: number, departments: readonly DepartmentAbbrev[]) {
    return this.ofShow(episodicId, departments).execute()
  }

  async getInventoryById(id: string) {
    const [row] = await this.results()
      .where(this.searchTable.has('id', [id]))
      .execute()
    return row ?? null
  }

  // What the forms offer to add: all that the text finds, but for what is there already.

  /** The items of the change's character come first. */
  async searchCmInventoryNotInChange(text: string, episodicId: number, changeId: string, epCharId: number) {
    return this.found('episodic_items', text, episodicId)
      .where('i.id', 'not in', itemsInChange(this.manager.db, changeId))
      .orderBy((eb) => eb('i.episodic_character_id', 'is not', epCharId))
      .orderBy(inOrder)
      .execute()
  }

  async searchCmInventoryNotInCharCloset(text: string, episodicId: number, epCharId: number) {
    return this.foundWithOthers('episodic_items', text, episodicId, epCharId)
  }

  async searchPrInventoryNotInChar(text: string, episodicId: number, epCharId: number) {
    return this.foundWithOthers('episodic_props', text, episodicId, epCharId)
  }

  async searchPrInventoryNotInScene(text: string, episodicId: number, sceneId: number) {
    return this.found('episodic_props', text, episodicId)
      .where('i.id', 'not in', propsInScene(this.manager.db, sceneId))
      .orderBy(inOrder)
      .execute()
  }

  async searchPrInventoryNotUsedByCharInScene(text: string, episodicId: number, charId: number, sceneId: number) {
    return this.found('episodic_props', text, episodicId)
      .where('i.id', 'not in', propsOfCharInScene(this.manager.db, charId, sceneId))
      .orderBy(inOrder)
      .execute()
  }

  async searchSetInventoryNotInSet(text: string, episodicId: number, setId: number) {
    return this.found('set_pieces', text, episodicId)
      .where('i.id', 'not in', piecesOnSet(this.manager.db, setId))
      .orderBy(inOrder)
      .execute()
  }

  /** Things that another character has, or nobody. */
  private foundWithOthers(table: Belongings, text: string, episodicId: number, epCharId: number) {
    return this.found(table, text, episodicId)
      .where('i.episodic_character_id', 'is not', epCharId)
      .orderBy(inOrder)
      .execute()
  }

  /** The cross join has the words looked up once, and not for every piece of the show. */
  private found(table: InventoryTable, text: string, episodicId: number) {
    return this.results()
      .crossJoin(`${table as 'episodic_items'} as i`)
      .select(['i.api_id', 'i.episodic_id'])
      .where(this.searchTable.matches(text))
      .whereRef('i.id', '=', 'inventory_search.id')
      .where('i.episodic_id', '=', episodicId)
  }

  private ofShow(episodicId: number, departments: readonly DepartmentAbbrev[]) {
    const tables = departments.flatMap((department) => TABLES[department] ?? []) as 'set_pieces'[]
    return this.results()
      .where((eb) =>
        eb.or(
          tables.map((table) =>
            eb('inventory_search.id', 'in', eb.selectFrom(table).select('id').where('episodic_id', '=', episodicId)),
          ),
        ),
      )
      .orderBy(inOrder)
  }

  private results() {
    return this.manager.db
      .selectFrom('inventory_search')
      .select((eb) => [
        eb.val('inventory' as const).as('type'),
        'inventory_search.id',
        'inventory_search.department',
        'inventory_search.name',
        'inventory_search.brand',
        'inventory_search.color',
        'inventory_search.description',
        'inventory_search.sku',
        'inventory_search.episodic_char_id as episodic_character_id',
        'inventory_search.char_num',
        'inventory_search.char_first_name',
        'inventory_search.char_last_name',
        'inventory_search.set_piece_type_name',
        'inventory_search.set_storage_location_name',
      ])
  }
}

/** Costume items, props, set pieces; each by its character and name. */
function inOrder(eb: ExpressionBuilder<Tables, 'inventory_search'>) {
  return sql`inventory_search.department = 5, inventory_search.department, ${inventoryOrder(eb, 'inventory_search')}`
}
