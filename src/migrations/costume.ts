import { auditColumns, indexes, migration, type Migration } from './migration'

export const changes = migration(
  'Changes1556825013847',
  `CREATE TABLE changes (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    episodic_change_id int NOT NULL,
    char_id int NOT NULL,
    change_num varchar(50),
    description varchar(1000),
    budget decimal(10,2),
    other_costs_total decimal(10,2),
    wrap_box int,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('changes', 'prod_id', 'char_id'),
)

export const cmStorageLocations = migration(
  'CmStorageLocations1556825412784',
  `CREATE TABLE cm_storage_locations (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    name varchar(255),
    ${auditColumns},
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id)
  )`,
  ...indexes('cm_storage_locations', 'episodic_id'),
)

export const cmWrapBoxes = migration(
  'CmWrapBoxes1556825503982',
  `CREATE TABLE cm_wrap_boxes (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    name varchar(100),
    storage_location_id int,
    description varchar(255),
    ${auditColumns},
    FOREIGN KEY (storage_location_id) REFERENCES cm_storage_locations(api_id)
  )`,
  ...indexes('cm_wrap_boxes', 'episodic_id', 'storage_location_id'),
)

export const cmCategories = migration(
  'CmCategories1556826037571',
  `CREATE TABLE cm_categories (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    name varchar(255),
    ${auditColumns},
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id)
  )`,
  ...indexes('cm_categories', 'episodic_id'),
)

export const propStatusColors = migration(
  'PropStatusColors1556826162155',
  `CREATE TABLE prop_status_colors (
    api_id integer PRIMARY KEY,
    value varchar(255),
    last_updated_time datetime
  )`,
)

export const cmStatuses = migration(
  'CmStatuses1556826318477',
  `CREATE TABLE cm_statuses (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    status_color_id int NOT NULL,
    name varchar(255),
    ${auditColumns},
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id),
    FOREIGN KEY (status_color_id) REFERENCES prop_status_colors(api_id)
  )`,
  ...indexes('cm_statuses', 'episodic_id', 'status_color_id'),
)

export const episodicItems = migration(
  'EpisodicItems1556830896209',
  `CREATE TABLE episodic_items (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    episodic_character_id int,
    name varchar(1000),
    brand varchar(1000),
    type_name int,
    color varchar(500),
    description varchar(1000),
    size varchar(300),
    actual_price decimal(10,2),
    purchase_source varchar(300),
    purchase_type int,
    purchase_sku varchar(100),
    rental_house varchar(100),
    rental_barcode varchar(100),
    vendor varchar(100),
    vendor_contact varchar(100),
    promo_source varchar(100),
    promo_contact varchar(100),
    item_count varchar(1000),
    asset_id int,
    asset_hub_exported int,
    quantity int,
    wrap_quantity varchar(1000),
    category_id int,
    status_id int,
    vendor_id varchar(36),
    asset_num varchar(20),
    unit_price decimal(8,2),
    total_cost decimal(8,2),
    sku varchar(255),
    hero int,
    start_date datetime,
    end_date datetime,
    disposition int,
    storage_location_id int,
    disposition_notes varchar(255),
    quantity_notes varchar(1000),
    ${auditColumns},
    dirty int,
    FOREIGN KEY (category_id) REFERENCES cm_categories(api_id),
    FOREIGN KEY (status_id) REFERENCES cm_statuses(api_id),
    FOREIGN KEY (storage_location_id) REFERENCES cm_storage_locations(api_id)
  )`,
  ...indexes(
    'episodic_items',
    'episodic_id',
    'episodic_character_id',
    'category_id',
    'status_id',
    'storage_location_id',
    'vendor_id',
  ),
)

export const changeScenes = migration(
  'ChangeScenes1556831549647',
  `CREATE TABLE change_scenes (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    change_id varchar(36) NOT NULL,
    scene_id int NOT NULL,
    description varchar(1000),
    ${auditColumns},
    dirty int
  )`,
  ...indexes('change_scenes', 'prod_id', 'change_id', 'scene_id'),
)

export const changeEpisodicItems = migration(
  'ChangeEpisodicItems1556831763403',
  `CREATE TABLE change_episodic_items (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    episodic_item_id varchar(36) NOT NULL,
    change_id varchar(36) NOT NULL,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('change_episodic_items', 'prod_id', 'episodic_item_id', 'change_id'),
)

export const cmChangePictures = migration(
  'CmChangePictures1556831941081',
  `CREATE TABLE cm_change_pictures (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    picture_id varchar(36) NOT NULL,
    change_id varchar(36) NOT NULL,
    main_photo int,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('cm_change_pictures', 'prod_id', 'picture_id', 'change_id'),
)

export const cmEpisodicItemPictures = migration(
  'CmEpisodicItemPictures1556832452467',
  `CREATE TABLE cm_episodic_item_pictures (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    picture_id varchar(36) NOT NULL,
    episodic_item_id varchar(36) NOT NULL,
    main_photo int,
    ${auditColumns},
    dirty int,
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id)
  )`,
  ...indexes('cm_episodic_item_pictures', 'episodic_id', 'picture_id', 'episodic_item_id'),
)

export const cmBrands = migration(
  'CmBrands1556832637442',
  `CREATE TABLE cm_brands (
    api_id integer PRIMARY KEY,
    name varchar(100),
    frequency int,
    ${auditColumns}
  )`,
)

export const cmEpisodicActors = migration(
  'CmEpisodicActors1556832702371',
  `CREATE TABLE cm_episodic_actors (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    episodic_actor_id int NOT NULL,
    cm_note varchar(1000),
    ${auditColumns},
    dirty int,
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id),
    FOREIGN KEY (episodic_actor_id) REFERENCES episodic_actors(api_id)
  )`,
  ...indexes('cm_episodic_actors', 'episodic_id', 'episodic_actor_id'),
)

export const cmWrapBoxEpisodicItems = migration(
  'CmWrapBoxEpisodicItems1556832840769',
  `CREATE TABLE cm_wrap_box_episodic_items (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    cm_wrap_box_id int NOT NULL,
    episodic_item_id varchar(36) NOT NULL,
    ${auditColumns},
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id),
    FOREIGN KEY (cm_wrap_box_id) REFERENCES cm_wrap_boxes(api_id)
  )`,
  ...indexes('cm_wrap_box_episodic_items', 'episodic_id', 'cm_wrap_box_id', 'episodic_item_id'),
)

export const episodicChangeIdOptional: Migration = {
  name: 'ChangesEpisodicChangeIdNull1556897791983',
  up: (schema) => schema.changeColumns('changes', { episodic_change_id: 'int' }),
}
