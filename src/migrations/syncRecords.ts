import { indexes, migration } from './migration'

export const deleted = migration(
  'Deleted1557166197677',
  `CREATE TABLE deleted (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int,
    prod_id int,
    type_id int,
    thing_id int,
    deleted_by int
  )`,
  ...indexes('deleted', 'episodic_id', 'prod_id', 'type_id', 'thing_id'),
)

export const episodicLastSync = migration(
  'EpisodicLastSync1558549200822',
  `CREATE TABLE episodic_last_sync (
    id char(36) PRIMARY KEY,
    episodic_id int NOT NULL,
    type_id int NOT NULL,
    last_sync_time datetime,
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id)
  )`,
  ...indexes('episodic_last_sync', 'episodic_id'),
)

export const permsLastSyncIndex = migration(
  'FixPermsLastSyncUserIdIndex1558549345472',
  'DROP INDEX perms_last_sync_user_id',
  ...indexes('perms_last_sync', 'user_id'),
)

export const refLastSync = migration(
  'RefLastSync1558647325648',
  `CREATE TABLE ref_last_sync (
    id char(36) PRIMARY KEY,
    type_id int NOT NULL,
    last_sync_time datetime
  )`,
)

export const episodicSynced = migration(
  'AddSyncedToEpisodic1559592244837',
  'ALTER TABLE episodics ADD COLUMN synced int DEFAULT 0',
)

export const productionWithoutSynced = migration(
  'DropSyncedFromProduction1559592252882',
  'ALTER TABLE productions DROP COLUMN synced',
)
