import { auditColumns, indexes, migration } from './migration'

export const haChanges = migration(
  'HaChanges1556897355982',
  `CREATE TABLE ha_changes (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    episodic_ha_change_id int,
    char_id int NOT NULL,
    change_num varchar(50),
    h_description text,
    wig_hp varchar(1000),
    wig_hp_source varchar(1000),
    h_period varchar(1000),
    h_products varchar(1000),
    h_note varchar(1000),
    hair_ornaments varchar(1000),
    hair_color_formula varchar(300),
    maintenance varchar(300),
    tools varchar(300),
    ${auditColumns},
    dirty int
  )`,
  ...indexes('ha_changes', 'prod_id', 'char_id'),
)

export const haChangeFieldNames = migration(
  'HaChangeFieldNames1556898998163',
  `CREATE TABLE ha_change_field_names (
    api_id integer PRIMARY KEY,
    episodic_id int,
    h_description varchar(255),
    wig_hp varchar(255),
    wig_hp_source varchar(255),
    h_period varchar(255),
    h_products varchar(255),
    h_note varchar(255),
    hair_ornaments varchar(255),
    hair_color_formula varchar(255),
    maintenance varchar(255),
    tools varchar(255),
    ${auditColumns},
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id)
  )`,
  ...indexes('ha_change_field_names', 'episodic_id'),
)

export const haChangeScenes = migration(
  'HaChangeScenes1556899116903',
  `CREATE TABLE ha_change_scenes (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    change_id varchar(36) NOT NULL,
    scene_id int NOT NULL,
    h_description varchar(1000),
    ${auditColumns},
    dirty int
  )`,
  ...indexes('ha_change_scenes', 'prod_id', 'scene_id', 'change_id'),
)

export const haLookPictures = migration(
  'HaLookPictures1556899301545',
  `CREATE TABLE ha_look_pictures (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    picture_id varchar(36) NOT NULL,
    change_id varchar(36) NOT NULL,
    main_photo int,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('ha_look_pictures', 'prod_id', 'picture_id', 'change_id'),
)

export const haEpisodicActors = migration(
  'HaEpisodicActors1556899455574',
  `CREATE TABLE ha_episodic_actors (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    episodic_actor_id int NOT NULL,
    h_stylist varchar(500),
    wig_size varchar(1000),
    h_note varchar(500),
    ${auditColumns},
    dirty int,
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id),
    FOREIGN KEY (episodic_actor_id) REFERENCES episodic_actors(api_id)
  )`,
  ...indexes('ha_episodic_actors', 'episodic_id', 'episodic_actor_id'),
)

export const muChanges = migration(
  'MuChanges1556900054559',
  `CREATE TABLE mu_changes (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    episodic_mu_change_id int,
    char_id int NOT NULL,
    change_num varchar(50),
    m_description text,
    wig_hp varchar(1000),
    wig_hp_source varchar(1000),
    m_period varchar(1000),
    m_products varchar(1000),
    m_note varchar(1000),
    spmufx varchar(1000),
    nails varchar(1000),
    body_makeup varchar(1000),
    tattoos varchar(1000),
    wounds_aging varchar(1000),
    ${auditColumns},
    dirty int
  )`,
  ...indexes('mu_changes', 'prod_id', 'char_id'),
)

export const muChangeFieldNames = migration(
  'MuChangeFieldNames1556900422259',
  `CREATE TABLE mu_change_field_names (
    api_id integer PRIMARY KEY,
    episodic_id int NOT NULL,
    m_description varchar(255),
    wig_hp varchar(255),
    wig_hp_source varchar(255),
    m_period varchar(255),
    m_products varchar(255),
    m_note varchar(255),
    spmufx varchar(255),
    nails varchar(255),
    body_makeup varchar(255),
    tattoos varchar(255),
    wounds_aging varchar(255),
    ${auditColumns},
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id)
  )`,
  ...indexes('mu_change_field_names', 'episodic_id'),
)

export const muChangeScenes = migration(
  'MuChangeScenes1556904341428',
  `CREATE TABLE mu_change_scenes (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    change_id varchar(36) NOT NULL,
    scene_id int NOT NULL,
    m_description varchar(1000),
    ${auditColumns},
    dirty int
  )`,
  ...indexes('mu_change_scenes', 'prod_id', 'change_id', 'scene_id'),
)

export const muLookPictures = migration(
  'MuLookPictures1556904499342',
  `CREATE TABLE mu_look_pictures (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    prod_id int NOT NULL,
    picture_id varchar(36) NOT NULL,
    change_id varchar(36) NOT NULL,
    main_photo int,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('mu_look_pictures', 'prod_id', 'picture_id', 'change_id'),
)

export const muEpisodicActors = migration(
  'MuEpisodicActors1556904627340',
  `CREATE TABLE mu_episodic_actors (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    episodic_actor_id int NOT NULL,
    m_artist varchar(500),
    m_note varchar(1000),
    ${auditColumns},
    dirty int,
    FOREIGN KEY (episodic_id) REFERENCES episodics(api_id),
    FOREIGN KEY (episodic_actor_id) REFERENCES episodic_actors(api_id)
  )`,
  ...indexes('mu_episodic_actors', 'episodic_id', 'episodic_actor_id'),
)
