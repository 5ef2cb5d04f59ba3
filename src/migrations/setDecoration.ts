import { auditColumns, indexes, migration } from './migration'

export const setStorageLocations = migration(
  'SetStorageLocations1556919661070',
  `CREATE TABLE set_storage_locations (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    name varchar(50),
    ${auditColumns}
  )`,
  ...indexes('set_storage_locations', 'episodic_id'),
)

export const setWrapBoxes = migration(
  'SetWrapBoxes1556919747408',
  `CREATE TABLE set_wrap_boxes (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    name varchar(50),
    storage_location_id int,
    description varchar(255),
    ${auditColumns},
    FOREIGN KEY (storage_location_id) REFERENCES set_storage_locations(api_id)
  )`,
  ...indexes('set_wrap_boxes', 'episodic_id', 'storage_location_id'),
)

export const setPieceTypes = migration(
  'SetPieceTypes1556919919022',
  `CREATE TABLE set_piece_types (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    name varchar(50),
    description varchar(1000),
    ${auditColumns}
  )`,
  ...indexes('set_piece_types', 'episodic_id'),
)

export const setPieceStatuses = migration(
  'SetPieceStatuses1556919991446',
  `CREATE TABLE set_piece_statuses (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    status_color_id int,
    name varchar(255),
    ${auditColumns},
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id),
    FOREIGN KEY (status_color_id) REFERENCES prop_status_colors(api_id)
  )`,
  ...indexes('set_piece_statuses', 'episodic_id'),
)

export const setPieces = migration(
  'SetPieces1556920648385',
  `CREATE TABLE set_pieces (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    name varchar(50),
    description varchar(250),
    brand varchar(50),
    dimensions varchar(50),
    actual_cost decimal(10,2),
    asset_num varchar(20),
    purchase_type int,
    disposition int,
    set_vendor_id int,
    asset_hub_exported int,
    status_id int,
    color varchar(255),
    size varchar(255),
    unit_price decimal(8,2),
    quantity int,
    total_cost decimal(8,2),
    vendor_id varchar(36),
    sku varchar(255),
    hero int,
    start_date datetime,
    end_date datetime,
    storage_location_id int,
    category_id int,
    disposition_notes varchar(255),
    ${auditColumns},
    dirty int,
    FOREIGN KEY (status_id) REFERENCES set_piece_statuses(api_id),
    FOREIGN KEY (storage_location_id) REFERENCES set_storage_locations(api_id),
    FOREIGN KEY (category_id) REFERENCES set_piece_types(api_id)
  )`,
  ...indexes('set_pieces', 'episodic_id', 'status_id', 'vendor_id', 'storage_location_id', 'category_id'),
)

export const setWrapBoxSetPieces = migration(
  'SetWrapBoxSetPieces1556921068018',
  `CREATE TABLE set_wrap_box_set_pieces (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    set_piece_wrap_box_id int NOT NULL,
    set_piece_id varchar(36) NOT NULL,
    ${auditColumns},
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id),
    FOREIGN KEY (set_piece_wrap_box_id) REFERENCES set_wrap_boxes(api_id)
  )`,
  ...indexes('set_wrap_box_set_pieces', 'episodic_id', 'set_piece_wrap_box_id'),
)

export const sets = migration(
  'Sets1556921219117',
  `CREATE TABLE sets (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    number varchar(10),
    int_ext int,
    name varchar(1000),
    description varchar(1000),
    type_id int,
    ${auditColumns}
  )`,
  ...indexes('sets', 'episodic_id'),
)

export const setProds = migration(
  'SetProds1556921299964',
  `CREATE TABLE set_prods (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    set_id int NOT NULL,
    prod_id int NOT NULL,
    ${auditColumns}
  )`,
  ...indexes('set_prods', 'episodic_id', 'set_id', 'prod_id'),
)

export const setNotes = migration(
  'SetNotes1556921474692',
  `CREATE TABLE set_notes (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    set_id int NOT NULL,
    prod_id int NOT NULL,
    note varchar(250),
    ${auditColumns},
    dirty int
  )`,
  ...indexes('set_notes', 'episodic_id', 'set_id', 'prod_id'),
)

export const setPieceSets = migration(
  'SetPieceSets1556921571231',
  `CREATE TABLE set_piece_sets (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    set_id int NOT NULL,
    set_piece_id varchar(36) NOT NULL,
    description varchar(1000),
    ${auditColumns},
    dirty int
  )`,
  ...indexes('set_piece_sets', 'episodic_id', 'set_id', 'set_piece_id'),
)

export const setDates = migration(
  'SetDates1556921710096',
  `CREATE TABLE set_dates (
    api_id integer PRIMARY KEY,
    prod_id int NOT NULL,
    set_id int NOT NULL,
    start_date date,
    end_date date,
    type int,
    ${auditColumns}
  )`,
  ...indexes('set_dates', 'prod_id', 'set_id'),
)

export const setPictures = migration(
  'SetPictures1556921966155',
  `CREATE TABLE set_pictures (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    picture_id varchar(36) NOT NULL,
    set_id int NOT NULL,
    main_photo int,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('set_pictures', 'episodic_id', 'picture_id', 'set_id'),
)

export const setPiecePictures = migration(
  'SetPiecePictures1556922091666',
  `CREATE TABLE set_piece_pictures (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    picture_id varchar(36) NOT NULL,
    set_piece_id varchar(36) NOT NULL,
    main_photo int,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('set_piece_pictures', 'episodic_id', 'picture_id', 'set_piece_id'),
)

export const setScenes = migration(
  'SetScenes1556922230892',
  `CREATE TABLE set_scenes (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    set_id int NOT NULL,
    scene_id int NOT NULL,
    ${auditColumns}
  )`,
  ...indexes('set_scenes', 'episodic_id', 'set_id', 'scene_id'),
)
