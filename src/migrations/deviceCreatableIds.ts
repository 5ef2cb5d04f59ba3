import type { Migration } from './migration'

// These migrations let devices create scenes, characters and the rows that belong to them, which once came from the
// server only. A row that a device has created has a local `id`, and gets its `api_id` when the server has stored it.
// Older rows have no `id`.
// SQLite's ADD COLUMN can't add a unique column, so `id` is added first and declared unique afterwards.

export const itemCategoryOptional: Migration = {
  name: 'EpisodicItemsCategoryIdNotNull1658844275719',
  up: (schema) => schema.changeColumns('episodic_items', { category_id: 'int' }),
}

export const charSceneId: Migration = {
  name: 'AddIdAndDirtyColumnsToCharScenes1664198924144',
  async up(schema) {
    await schema.run('ALTER TABLE char_scenes ADD COLUMN id char(36)')
    await schema.run('ALTER TABLE char_scenes ADD COLUMN dirty int')
    await schema.changeColumns('char_scenes', { id: 'char(36) UNIQUE', api_id: 'integer UNIQUE' })
  },
}

export const propSceneCharSceneReference: Migration = {
  name: 'AlterTableAndColumnsAndForeignKeyPropSceneCharScenes1664199036665',
  async up(schema) {
    await schema.changeColumns('prop_scene_char_scenes', { char_scene_id: 'varchar(36) NOT NULL' })
    await schema.dropForeignKey('prop_scene_char_scenes', 'char_scene_id')
  },
}

export const sceneId: Migration = {
  name: 'AddIdAndDirtyColumnsToScenesTable1667331655081',
  async up(schema) {
    await schema.run('ALTER TABLE scenes ADD COLUMN id char(36)')
    await schema.run('ALTER TABLE scenes ADD COLUMN dirty int')
    await schema.changeColumns('scenes', { id: 'char(36) UNIQUE' })
  },
}

export const scriptLocationId: Migration = {
  name: 'AddIdAndDirtyColumnsToScriptLocationsTable1667331677748',
  async up(schema) {
    await schema.run('ALTER TABLE script_locations ADD COLUMN id char(36)')
    await schema.run('ALTER TABLE script_locations ADD COLUMN dirty int')
    await schema.changeColumns('script_locations', { id: 'char(36) UNIQUE' })
  },
}

export const scriptLocationWithoutPrimaryKey: Migration = {
  name: 'UpdateApiIdColumnForScriptLocation1668664987663',
  up: (schema) => schema.changeColumns('script_locations', { api_id: 'integer' }),
}

export const sceneWithoutPrimaryKey: Migration = {
  name: 'AlterIdColumnForScenesTable1680089372336',
  up: (schema) => schema.changeColumns('scenes', { id: 'varchar(36) UNIQUE', api_id: 'integer' }),
}

export const scriptLocationIdType: Migration = {
  name: 'AlterIdColumnForScriptLocationsTable1680089381224',
  up: (schema) => schema.changeColumns('script_locations', { id: 'varchar(36) UNIQUE', api_id: 'integer' }),
}

export const characterId: Migration = {
  name: 'AddIdAndDirtyColumnsToCharactersTable1680089467518',
  async up(schema) {
    await schema.run('ALTER TABLE characters ADD COLUMN id varchar(36)')
    await schema.run('ALTER TABLE characters ADD COLUMN dirty int')
    await schema.changeColumns('characters', { id: 'varchar(36) UNIQUE', api_id: 'integer' })
  },
}

export const charSceneCharacterReference: Migration = {
  name: 'AlterCharIdColumnInCharScenesTable1681304759977',
  up: (schema) => schema.changeColumns('char_scenes', { char_id: 'varchar(36) NOT NULL' }),
}

export const episodicCharacterId: Migration = {
  name: 'AddIdAndDirtyColumnToEpisodicCharacters1680795538130',
  async up(schema) {
    await schema.run('ALTER TABLE episodic_characters ADD COLUMN id varchar(36)')
    await schema.run('ALTER TABLE episodic_characters ADD COLUMN dirty int')
    await schema.changeColumns('episodic_characters', { id: 'varchar(36) UNIQUE', api_id: 'integer UNIQUE' })
  },
}

export const itemCategoryCascade: Migration = {
  name: 'UpdateCategoryIdForeignKeyWithOnDeleteCascadeInEpisodicItems1690998549876',
  async up(schema) {
    await schema.dropForeignKey('episodic_items', 'category_id')
    await schema.addForeignKey('episodic_items', 'category_id', 'REFERENCES cm_categories(api_id) ON DELETE CASCADE')
  },
}

export const propCategoryCascade: Migration = {
  name: 'UpdateCategoryIdForeignKeyWithOnDeleteCascadeInEpisodicProps1690998617527',
  async up(schema) {
    await schema.dropForeignKey('episodic_props', 'category_id')
    await schema.addForeignKey('episodic_props', 'category_id', 'REFERENCES prop_categories(api_id) ON DELETE CASCADE')
  },
}
