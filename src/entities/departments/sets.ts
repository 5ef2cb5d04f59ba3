import { date, int, varchar } from '../columns'
import { audit, entity, serverId } from '../entity'

/** Hides JavaScript's own Set where it is imported. */
export class Set extends entity('sets', {
  ...serverId,
  episodic_id: int,
  number: varchar,
  int_ext: int,
  name: varchar,
  description: varchar,
  type_id: int,
  ...audit,
}) {}

/** A set used in a production. */
export class SetProd extends entity('set_prods', {
  ...serverId,
  episodic_id: int,
  set_id: int,
  prod_id: int,
  ...audit,
}) {}

/** A scene that plays on a set. */
export class SetScene extends entity('set_scenes', {
  ...serverId,
  episodic_id: int,
  set_id: int,
  scene_id: int,
  ...audit,
}) {}

/** A range of days of a set in a production. */
export class SetDate extends entity('set_dates', {
  ...serverId,
  prod_id: int,
  set_id: int,
  start_date: date,
  end_date: date,
  type: int,
  ...audit,
}) {}
