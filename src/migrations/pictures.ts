import { auditColumns, indexes, migration } from './migration'

export const pictures = migration(
  'Pictures1554814781338',
  `CREATE TABLE pictures (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int,
    episodic_id int,
    downloaded int,
    needs_upload int,
    upload int,
    file_name varchar(100),
    description varchar(500),
    fitting_research int,
    department int,
    uploaded_not_downloaded int,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('pictures', 'prod_id', 'episodic_id'),
)

export const episodicCharacterPictures = migration(
  'EpisodicCharacterPictures1554821967774',
  `CREATE TABLE episodic_character_pictures (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    picture_id varchar(36) NOT NULL,
    episodic_character_id int NOT NULL,
    main_photo int,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('episodic_character_pictures', 'episodic_id', 'picture_id', 'episodic_character_id'),
)

export const episodicActorPictures = migration(
  'EpisodicActorPictures1554822253666',
  `CREATE TABLE episodic_actor_pictures (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    picture_id varchar(36) NOT NULL,
    episodic_actor_id int NOT NULL,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('episodic_actor_pictures', 'episodic_id', 'picture_id', 'episodic_actor_id'),
)

export const pictureScenes = migration(
  'PictureScenes1554822611744',
  `CREATE TABLE picture_scenes (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    picture_id varchar(36) NOT NULL,
    scene_id int NOT NULL,
    main_photo int,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('picture_scenes', 'prod_id', 'picture_id', 'scene_id'),
)

export const permsLastSync = migration(
  'PermsLastSync1555446704425',
  `CREATE TABLE perms_last_sync (
    id char(36) PRIMARY KEY,
    user_id int NOT NULL,
    type_id int NOT NULL,
    last_sync_time datetime,
    FOREIGN KEY (user_id) REFERENCES users(api_id)
  )`,
  ...indexes('perms_last_sync', 'user_id'),
)
