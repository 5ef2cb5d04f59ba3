import { auditColumns, indexes, migration, type Migration } from './migration'

export const refCountries = migration(
  'RefCountries1556828390453',
  `CREATE TABLE ref_countries (
    api_id integer PRIMARY KEY,
    iso char(2),
    name varchar(80),
    nicename varchar(80),
    iso3 char(3),
    numcode int,
    phonecode int,
    frequent int,
    last_updated_time datetime
  )`,
)

export const contactAddresses = migration(
  'ContactAddresses1556828548830',
  `CREATE TABLE contact_addresses (
    api_id int PRIMARY KEY,
    user_id int,
    episodic_id int,
    department int,
    description varchar(50),
    line1 varchar(250),
    line2 varchar(250),
    city varchar(250),
    state varchar(250),
    zip varchar(16),
    country_ref_id int,
    ${auditColumns}
  )`,
  ...indexes('contact_addresses', 'user_id', 'episodic_id'),
)

export const vendors = migration(
  'Vendors1556828991402',
  `CREATE TABLE vendors (
    id char(36) UNIQUE,
    api_id int UNIQUE,
    episodic_id int NOT NULL,
    name varchar(255),
    contact_address_id int,
    contact_first_name varchar(255),
    contact_last_name varchar(255),
    phone_num varchar(50),
    email varchar(255),
    notes text,
    cm int,
    pr int,
    "set" int,
    ${auditColumns},
    dirty int
  )`,
  ...indexes('vendors', 'episodic_id', 'contact_address_id'),
)

export const contactAddressesIntegerKey: Migration = {
  name: 'ContactAddressesIntegerPrimaryKey1559764863991',
  up: (schema) => schema.changeColumns('contact_addresses', { api_id: 'integer PRIMARY KEY NOT NULL' }),
}

export const refCountryCodes: Migration = {
  name: 'RefCountryCharToCharacter1559765647320',
  up: (schema) => schema.changeColumns('ref_countries', { iso: 'character(2)', iso3: 'character(3)' }),
}
