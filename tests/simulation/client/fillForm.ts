import type { EntityManager } from '../../../src/database'
import type { Random } from '../random'
import { type Form, FORMS, type Values } from './forms'
import type { Moment, Writer } from './writer'

/** The longest time for which a form is open, in milliseconds: long enough for a sync. */
const LONGEST = 4000

/** Not saved, as it should be. */
const refused = new Error('The record is gone')

/**
 * Somebody opens a form, changes one or two of its fields, and saves it after a while. Others may have changed the same
 * record meanwhile, or deleted it.
 */
export async function fillForm(
  moment: Moment,
  write: (work: (writer: Writer) => Promise<unknown>) => Promise<void>,
  isOver: () => boolean,
): Promise<void> {
  const { manager: reading, random } = moment
  const form = await random.pick(FORMS)(moment)
  const former = await form?.read(reading)
  if (!form || !former) return
  const changes = chooseChanges(random, form, former, (await form.list?.options(reading)) ?? [])
  await new Promise((resolve) => setTimeout(resolve, random.below(LONGEST)))
  if (isOver()) return
  const work = write((writer) => writer.record(({ manager }) => save(manager, form, changes, former)))
  await work.catch((error) => {
    if (error !== refused) throw error
  })
}

function chooseChanges(random: Random, { list, texts }: Form, former: Values, options: readonly number[]): Values {
  const typed = random.happens(0.9) ? { [random.pick(texts)]: `typed ${random.below(1e6)}` } : {}
  if (!list || options.length === 0 || random.happens(0.3)) return typed
  const ticked: number[] = former[list.name]
  const option = random.pick(options)
  if (!ticked.includes(option)) return { ...typed, [list.name]: [...ticked, option] }
  return list.keepsTicked ? typed : { ...typed, [list.name]: ticked.filter((id) => id !== option) }
}

/** What the user has changed counts, and all else stays. Nothing is saved for what is gone. */
async function save(manager: EntityManager, form: Form, changes: Values, former: Values) {
  const before = await form.read(manager)
  try {
    await form.save(manager, changes, former)
  } catch (error) {
    throw before ? error : refused
  }
  if (!before) throw new Error(`What is gone was saved: ${JSON.stringify(former)}`)
  const after = (await form.read(manager))!
  const expected = { ...before, ...changes }
  const { list } = form
  if (list && changes[list.name]) {
    const options = await list.options(manager)
    const isTicked = (id: number) => {
      const isChanged = changes[list.name].includes(id) !== former[list.name].includes(id)
      return (isChanged ? changes : before)[list.name].includes(id)
    }
    expected[list.name] = options.filter(isTicked)
    after[list.name] = options.filter((id) => after[list.name].includes(id))
  }
  for (const name of [...form.texts, ...(list ? [list.name] : [])]) {
    const [text, wanted] = [after, expected].map((values) => String(values[name] ?? ''))
    // Notes of others may stand beside those of the user.
    if (text === wanted || text!.split('\n').includes(wanted!)) continue
    throw new Error(`${name} was saved as ${after[name]}, not ${expected[name]}: ${JSON.stringify(former)}`)
  }
}
