import { auditColumns, indexes, migration } from './migration'

export const propStorageLocations = migration(
  'PropStorageLocations1556905483418',
  `CREATE TABLE prop_storage_locations (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    name varchar(255),
    ${auditColumns},
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id)
  )`,
  ...indexes('prop_storage_locations', 'episodic_id'),
)

export const prWrapBoxes = migration(
  'PrWrapBoxes1556905593232',
  `CREATE TABLE pr_wrap_boxes (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    name varchar(100),
    storage_location_id int,
    picture_id int,
    description varchar(255),
    ${auditColumns},
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id),
    FOREIGN KEY (storage_location_id) REFERENCES prop_storage_locations(api_id)
  )`,
  ...indexes('pr_wrap_boxes', 'episodic_id', 'storage_location_id'),
)

export const propCategories = migration(
  'PropCategories1556909401118',
  `CREATE TABLE prop_categories (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    name varchar(255),
    ${auditColumns}
  )`,
  ...indexes('prop_categories', 'episodic_id'),
)

export const propStatuses = migration(
  'PropStatuses1556909497076',
  `CREATE TABLE prop_statuses (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    prop_status_color_id int,
    name varchar(255),
    ${auditColumns}
  )`,
  ...indexes('prop_statuses', 'episodic_id', 'prop_status_color_id'),
)

export const episodicProps = migration(
  'EpisodicProps1556911603782',
  `CREATE TABLE episodic_props (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    episodic_character_id int,
    name text,
    brand text,
    color text,
    material text,
    description text,
    is_personal int,
    is_asset int,
    size text,
    dimensions text,
    actual_price decimal(10,2),
    unit_price decimal(10,2),
    purchase_type int,
    purchase_source text,
    sku text,
    rental_check_out datetime,
    rental_check_in datetime,
    mto_start datetime,
    mto_end datetime,
    item_count text,
    wrap_box int,
    storage_location text,
    disposition int,
    asset_hub_exported int,
    vendor_id varchar(36),
    asset_num varchar(20),
    quantity int,
    total_cost decimal(8,2),
    hero int,
    start_date datetime,
    end_date datetime,
    storage_location_id int,
    category_id int,
    status_id int,
    disposition_notes varchar(255),
    quantity_notes text,
    ${auditColumns},
    dirty int,
    FOREIGN KEY (storage_location_id) REFERENCES prop_storage_locations(api_id),
    FOREIGN KEY (category_id) REFERENCES prop_categories(api_id),
    FOREIGN KEY (status_id) REFERENCES prop_statuses(api_id)
  )`,
  ...indexes(
    'episodic_props',
    'episodic_id',
    'episodic_character_id',
    'vendor_id',
    'storage_location_id',
    'category_id',
    'status_id',
  ),
)

export const prEpisodicPropPictures = migration(
  'PrEpisodicPropPictures1556911991987',
  `CREATE TABLE pr_episodic_prop_pictures (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    picture_id varchar(36) NOT NULL,
    episodic_prop_id varchar(36) NOT NULL,
    main_photo int,
    ${auditColumns},
    dirty int,
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id)
  )`,
  ...indexes('pr_episodic_prop_pictures', 'episodic_id', 'picture_id', 'episodic_prop_id'),
)

export const prEpisodicActors = migration(
  'PrEpisodicActors1556912161564',
  `CREATE TABLE pr_episodic_actors (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    episodic_actor_id int NOT NULL,
    pr_note text,
    ${auditColumns},
    dirty int,
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id),
    FOREIGN KEY (episodic_actor_id) REFERENCES episodic_actors(api_id)
  )`,
  ...indexes('pr_episodic_actors', 'episodic_id', 'episodic_actor_id'),
)

export const prWrapBoxEpisodicProps = migration(
  'PrWrapBoxEpisodicProps1556912287531',
  `CREATE TABLE pr_wrap_box_episodic_props (
    api_id int PRIMARY KEY,
    episodic_id int NOT NULL,
    pr_wrap_box_id int NOT NULL,
    episodic_prop_id varchar(36) NOT NULL,
    ${auditColumns},
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id),
    FOREIGN KEY (pr_wrap_box_id) REFERENCES pr_wrap_boxes(api_id)
  )`,
  ...indexes('pr_wrap_box_episodic_props', 'episodic_id', 'pr_wrap_box_id', 'episodic_prop_id'),
)

export const propScenes = migration(
  'PropScenes1556912481345',
  `CREATE TABLE prop_scenes (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    scene_id int NOT NULL,
    episodic_prop_id varchar(36) NOT NULL,
    description text,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('prop_scenes', 'prod_id', 'scene_id', 'episodic_prop_id'),
)

export const propSceneCharScenes = migration(
  'PropSceneCharScenes1556912663721',
  `CREATE TABLE prop_scene_char_scenes (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    prop_scene_id varchar(36) NOT NULL,
    char_scene_id int NOT NULL,
    ${auditColumns},
    dirty int,
    FOREIGN KEY (prod_id) REFERENCES productions(api_id),
    FOREIGN KEY (char_scene_id) REFERENCES char_scenes(api_id)
  )`,
  ...indexes('prop_scene_char_scenes', 'prod_id', 'prop_scene_id', 'char_scene_id'),
)
