import { setTimeout } from 'node:timers/promises'
import { TYPES_BY_CLASS_NAME } from '../src/entities/exchangedTypes'
import { type SentRow, withServerIds } from './changeSet'
import type { LocalServer } from './localServer'
import { ConnectionCut, text } from './messages'
import type { Settings } from './state'
import type { Row } from './store'
import { typeOf } from './tables'

/** What happens to the next calls of a route. */
export interface PlannedAnswer {
  route: string
  /** Only a sync that sends changes counts. */
  withChanges?: boolean
  /** The call is answered with this and not handled. */
  status?: number
  text?: string
  /** How long the answer is held, in milliseconds. */
  delay?: number
  /** The connection is cut before the call is handled, or after. */
  cut?: 'before' | 'after'
  /** 1 unless given */
  times?: number
}

/** What tests do with the server. Over the network each is a POST to /test/ and its name, its argument as JSON. */
export const createControls = (server: LocalServer) => ({
  reset() {
    server.reset()
  },

  answerNext(plan: PlannedAnswer) {
    server.state.planned.push({ times: 1, ...plan })
  },

  set(settings: Partial<Settings>) {
    Object.assign(server.state.settings, settings)
  },

  /** The clock goes on from this time. It gives no moment twice, so it can't be set back. */
  setClock({ time }: { time: string }) {
    const { clock } = server.state
    clock.offset += Date.parse(time) - clock.now()
  },

  /** With `refresh` people must sign in again. */
  expireTokens({ refresh = false }: { refresh?: boolean } = {}) {
    server.state.sessions.expire(refresh)
  },

  /** Adds a row, or changes the one with this `id`, as if another device had sent it. */
  saveRow({ class: className, userId, row }: { class: string; userId: number; row: Partial<Row> }): Row {
    const { clock, store } = server.state
    const type = typeOf(className)
    const moment = clock.tick()
    const thing = (row.id && store.get(type, row.id)) || store.create(type, null, row.id)
    const stamps = { last_updated_user: userId, last_updated_time: new Date(moment).toISOString() }
    store.save(thing, withServerIds(store, thing, { ...stamps, ...row } as SentRow), moment)
    return thing.row
  },

  deleteRow({ class: className, id }: { class: string; id: number }) {
    const { clock, store } = server.state
    store.remove([store.get(typeOf(className), id)!], clock.tick())
  },

  /** The stored rows by class. */
  rows(): Record<string, Row[]> {
    const classes = [...TYPES_BY_CLASS_NAME.keys()]
    return Object.fromEntries(classes.map((className) => [className, server.state.store.rows(className)]))
  },

  /** What devices have sent, by picture id, in Base64. */
  files(): Record<string, string> {
    const files = [...server.state.files].map(([id, file]) => [id, Buffer.from(file).toString('base64')])
    return Object.fromEntries(files)
  },

  /** All calls since the start. */
  requests: () => server.state.requests,
})

/** Whether a sync sends any. */
export const hasChanges = (question: string) => question.includes('"json":[{')

interface Call {
  route: string
  question: string
}

export async function answerAsPlanned(
  planned: PlannedAnswer[],
  { route, question }: Call,
  answer: () => Promise<Response>,
) {
  const plan = planned.find(
    ({ withChanges, times, ...other }) =>
      other.route === route && times !== 0 && (!withChanges || hasChanges(question)),
  )
  if (!plan) return answer()
  plan.times!--
  if (plan.cut === 'before') throw new ConnectionCut()
  const reply = plan.status ? text(plan.text ?? '', plan.status) : await answer()
  if (plan.delay) await setTimeout(plan.delay)
  if (plan.cut === 'after') throw new ConnectionCut()
  return reply
}
