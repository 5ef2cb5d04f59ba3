import { int, varchar } from './columns'
import { audit, entity, localIds, mobileCreatable } from './entity'

export class Picture extends mobileCreatable('pictures', {
  prod_id: int,
  episodic_id: int,
  downloaded: int,
  needs_upload: int,
  upload: int,
  file_name: varchar,
  mobile_file_name: varchar,
  description: varchar,
  fitting_research: int,
  department: int,
  uploaded_not_downloaded: int,
  download_attempts: int,
  upload_attempts: int,
  ...audit,
  dirty: int,
}) {}

export class PictureScene extends entity('picture_scenes', {
  ...localIds,
  prod_id: int,
  picture_id: varchar,
  scene_id: int,
  main_photo: int,
  ...audit,
  dirty: int,
}) {}

export class EpisodicActorPicture extends entity('episodic_actor_pictures', {
  ...localIds,
  episodic_id: int,
  picture_id: varchar,
  episodic_actor_id: int,
  ...audit,
  dirty: int,
}) {}

export class EpisodicCharacterPicture extends entity('episodic_character_pictures', {
  ...localIds,
  episodic_id: int,
  picture_id: varchar,
  episodic_character_id: int,
  main_photo: int,
  ...audit,
  dirty: int,
}) {}
