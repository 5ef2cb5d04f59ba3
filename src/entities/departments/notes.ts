import { int, text, varchar } from '../columns'
import { audit, entity, localIds } from '../entity'

// The departments' notes on characters, actors, scenes and sets. Each note holds the server id of what it is about.

export class CmEpisodicCharacter extends entity('cm_episodic_characters', {
  ...localIds,
  episodic_id: int,
  episodic_character_id: int,
  cm_note: varchar,
  ...audit,
  dirty: int,
}) {}

export class HaEpisodicCharacter extends entity('ha_episodic_characters', {
  ...localIds,
  episodic_id: int,
  episodic_character_id: int,
  h_note: varchar,
  ...audit,
  dirty: int,
}) {}

export class MuEpisodicCharacter extends entity('mu_episodic_characters', {
  ...localIds,
  episodic_id: int,
  episodic_character_id: int,
  m_note: varchar,
  ...audit,
  dirty: int,
}) {}

export class PrEpisodicCharacter extends entity('pr_episodic_characters', {
  ...localIds,
  episodic_id: int,
  episodic_character_id: int,
  pr_note: varchar,
  ...audit,
  dirty: int,
}) {}

export class CmEpisodicActor extends entity('cm_episodic_actors', {
  ...localIds,
  episodic_id: int,
  episodic_actor_id: int,
  cm_note: varchar,
  ...audit,
  dirty: int,
}) {}

export class HaEpisodicActor extends entity('ha_episodic_actors', {
  ...localIds,
  episodic_id: int,
  episodic_actor_id: int,
  h_stylist: varchar,
  wig_size: varchar,
  h_note: varchar,
  ...audit,
  dirty: int,
}) {}

export class MuEpisodicActor extends entity('mu_episodic_actors', {
  ...localIds,
  episodic_id: int,
  episodic_actor_id: int,
  m_artist: varchar,
  m_note: varchar,
  ...audit,
  dirty: int,
}) {}

export class PrEpisodicActor extends entity('pr_episodic_actors', {
  ...localIds,
  episodic_id: int,
  episodic_actor_id: int,
  pr_note: text,
  ...audit,
  dirty: int,
}) {}

export class CmSceneNote extends entity('cm_scene_notes', {
  ...localIds,
  prod_id: int,
  scene_id: int,
  cm_note: varchar,
  ...audit,
  dirty: int,
}) {}

export class HaSceneNote extends entity('ha_scene_notes', {
  ...localIds,
  prod_id: int,
  scene_id: int,
  h_note: varchar,
  ...audit,
  dirty: int,
}) {}

export class MuSceneNote extends entity('mu_scene_notes', {
  ...localIds,
  prod_id: int,
  scene_id: int,
  m_note: varchar,
  ...audit,
  dirty: int,
}) {}

export class PrSceneNote extends entity('pr_scene_notes', {
  ...localIds,
  prod_id: int,
  scene_id: int,
  pr_note: text,
  ...audit,
  dirty: int,
}) {}

export class SetNote extends entity('set_notes', {
  ...localIds,
  episodic_id: int,
  set_id: int,
  prod_id: int,
  note: varchar,
  ...audit,
  dirty: int,
}) {}
