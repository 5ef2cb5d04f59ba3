import { expect, test } from 'vitest'
import type { NotingDepartment } from '../../src/repositories/notes'
import { Random } from '../simulation/random'
import { type Device, readStory, startDevice } from './device'

/** What repeats in a list belongs to each of them. */
const LISTS = [
  ['Fringe:\nloose\nNape:\nclip', 'Left side:\nclip\n\nRight side:\nloose'],
  ['Wet:\nTake 12\nTake 13', 'Dry:\nTake 1\nTake 2\n\nTake 3'],
  ['Blood:\nnone', 'Coat open\nMud:\nnone'],
] as const

/** Somebody types a list letter by letter into the box of a note. */
class Typist {
  private text = ''
  /** What the box had when it was stored last. */
  private former = ''
  private own = ''

  constructor(
    private readonly device: Device,
    private readonly sceneId: number,
    private readonly department: NotingDepartment,
    readonly list: string,
  ) {}

  type(count: number) {
    this.put(this.list.slice(0, this.own.length + count))
  }

  correctEnd() {
    this.put(`${this.list}, dry`)
  }

  private put(own: string) {
    expect(this.text).toContain(this.own)
    this.text = this.text.replace(this.own, own)
    this.own = own
  }

  async save() {
    if (this.text === this.former) return
    const userId = this.device.state.user.id!
    const { saveDepartmentNoteForScene } = this.device.client
    await saveDepartmentNoteForScene(this.sceneId, this.department, userId, this.text, this.former)
    this.former = this.text
  }

  /** After a pause the box shows what is stored. */
  async pause() {
    await this.save()
    this.text = this.former = await this.read()
  }

  async read() {
    const { getDepartmentNotesForScene, textOfNote } = this.device.client
    const notes = await getDepartmentNotesForScene(this.sceneId, [this.department])
    return textOfNote(this.department, notes[this.department]) ?? ''
  }
}

const linesOf = (...texts: string[]) =>
  texts
    .flatMap((text) => text.split('\n'))
    .filter(Boolean)
    .sort()

test('two people type lists into one note: each line stands there as often as it was typed', async () => {
  const one = await startDevice()
  const other = await startDevice(one.server)
  const { controls, state } = one.server
  for (const className of ['HaSceneNotes', 'PrSceneNotes']) {
    for (const { id } of state.store.rows(className)) controls.deleteRow({ class: className, id: id as number })
  }
  await one.signIn()
  await other.signIn('hair@example.com')
  const devices = [one, other]
  for (const device of devices) await device.sync()

  const random = new Random(1)
  const scenes = Object.values((await readStory(one)).scenes).slice(0, 9)
  const pairs = (['HA', 'PR'] as const).flatMap((department) =>
    scenes.map((sceneId, index) =>
      devices.map((device, person) => new Typist(device, sceneId, department, LISTS[index % 3]![person]!)),
    ),
  )
  for (let round = 0; round < 12; round++) {
    for (const typist of pairs.flat()) {
      typist.type(random.below(7))
      if (random.happens(0.5)) await typist.save()
      if (random.happens(0.1)) await typist.pause()
    }
    for (const device of devices) if (random.happens(0.4)) await device.sync()
  }
  for (const typist of pairs.flat()) {
    typist.type(Infinity)
    typist.correctEnd()
    await typist.save()
  }
  for (let round = 0; round < 5; round++) for (const device of devices) await device.sync()

  for (const pair of pairs) {
    const [note, same] = await Promise.all(pair.map((typist) => typist.read()))
    expect(same).toBe(note)
    expect(linesOf(note!)).toEqual(linesOf(...pair.map(({ list }) => `${list}, dry`)))
  }
})
