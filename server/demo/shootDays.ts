import type { State } from '../state'
import { typeOf } from '../tables'

/** Yesterday, today, tomorrow and no day. Shoot days are stored as midnight in UTC, whatever the time zone. */
export function listDays(now: number): (string | null)[] {
  const today = new Date(now)
  const days = [-1, 0, 1].map((offset) => {
    return new Date(Date.UTC(today.getFullYear(), today.getMonth(), today.getDate() + offset)).toISOString()
  })
  return [...days, null]
}

/** Something is always shot today: the demo's scenes move on with the calendar, until somebody changes their day. */
export function moveShootDays({ clock, store }: State) {
  const days = listDays(clock.now())
  for (const thing of store.list(typeOf('Scenes'))) {
    const { deleted, demoDay, row } = thing
    if (deleted || !demoDay || row.shoot_day !== demoDay.given) continue
    const day = days[demoDay.index]!
    if (day === demoDay.given) continue
    demoDay.given = day
    store.save(thing, { shoot_day: day }, clock.tick())
  }
}
