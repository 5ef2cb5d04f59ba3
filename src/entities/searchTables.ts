import { character, integer, key, text, varchar } from './columns'
import { entity } from './entity'

// The tables for the full-text search. Each holds a copy of the searchable texts of one kind of record.
// - The key is the record's local id for costume changes, looks and inventory, and its server id for all others.
// - The columns must be in the same order as in the database, since `FullTextTable` uses their positions.

export class ActorsSearch extends entity('actors_search', {
  id: key(integer),
  episodic_character_id: integer,
  char_first_name: text,
  char_last_name: text,
  actor_first_name: text,
  actor_last_name: text,
}) {}

export class ChangesSearch extends entity('changes_search', {
  id: key(character),
  char_num: varchar,
  change_num: varchar,
  prod_num: varchar,
  episodic_character_first_name: varchar,
  description: varchar,
}) {}

export class CharactersSearch extends entity('characters_search', {
  id: integer,
  char_id: key(integer),
  char_num: text,
  char_first_name: text,
  char_last_name: text,
  actor_first_name: text,
  actor_last_name: text,
}) {}

export class HaChangesSearch extends entity('ha_changes_search', {
  id: key(character),
  char_num: varchar,
  change_num: varchar,
  prod_num: varchar,
  episodic_character_first_name: varchar,
  h_description: varchar,
}) {}

export class InventorySearch extends entity('inventory_search', {
  id: key(character),
  department: integer,
  name: varchar,
  brand: varchar,
  color: varchar,
  description: varchar,
  char_num: varchar,
  char_first_name: varchar,
  char_last_name: varchar,
  set_piece_type_name: varchar,
  set_storage_location_name: varchar,
  episodic_char_id: integer,
  sku: varchar,
}) {}

export class MuChangesSearch extends entity('mu_changes_search', {
  id: key(character),
  char_num: varchar,
  change_num: varchar,
  prod_num: varchar,
  episodic_character_first_name: varchar,
  m_description: varchar,
}) {}

export class ScenesSearch extends entity('scenes_search', {
  scene_api_id: key(integer),
  scene_number: varchar,
  scene_intExt: varchar,
  scene_location: varchar,
}) {}

export class SetsSearch extends entity('sets_search', {
  id: key(integer),
  name: text,
  number: text,
}) {}
