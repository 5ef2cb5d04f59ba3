import { beforeEach, expect, test } from 'vitest'
import { fillDatabase, readAll } from '../../../tests/database'
import { getPictureTags, type PictureTag, removeEstablishing, removeTag, updatePictureTags } from './'

const [USER, SCENE, ZOE] = [9, 5, 100]
const scene: PictureTag = { type: 'scene', api_id: SCENE }

/** Two photos: the second one comes from an old database and has no local id. Others have tagged the first one. */
beforeEach(async () => {
  const link = { prod_id: 10, picture_id: 'photo' }
  await fillDatabase([
    ['episodics', { api_id: 1, is_feature: 0, shoot_method: 0 }],
    ['productions', { api_id: 10, episodic_id: 1, episode_num: '101' }],
    ['scenes', { id: 'scene', api_id: SCENE, prod_id: 10, name: '1' }],
    ['episodic_characters', { id: 'zoe', api_id: ZOE, episodic_id: 1, first_name: 'Zoë' }],
    ['pictures', { id: 'photo', episodic_id: 1, department: 1 }],
    ['pictures', { api_id: 31, episodic_id: 1, department: 1 }],
    ['picture_scenes', { id: 'a', ...link, scene_id: SCENE, main_photo: 1 }],
    ['picture_scenes', { id: 'b', ...link, scene_id: SCENE }],
    ['cm_change_pictures', { id: 'c', ...link, change_id: 'gone' }],
  ])
})

test('a thing that was tagged twice is one tag, and a tag whose thing is gone can be removed', async () => {
  const [twice, gone] = await getPictureTags('photo')
  expect([twice!.title, gone!.title]).toEqual(['Sc. 101.1', 'Ch. - Ep. 101'])
  await removeTag(gone!, USER, 'photo')
  expect(await getPictureTags('photo')).toEqual([twice])
  await removeTag(twice!, USER, 'photo')
  expect(await readAll('picture_scenes')).toEqual([])
})

test('a set that was tagged twice is shown as an establishing one until neither tag says so', async () => {
  const link = { episodic_id: 1, picture_id: 'photo', set_id: 7 }
  await fillDatabase([
    ['sets', { api_id: 7, episodic_id: 1, name: 'Attic' }],
    ['pictures', { id: 'photo', episodic_id: 1, department: 5 }],
    ['set_pictures', { id: 'd', ...link, establishing: 0 }],
    ['set_pictures', { id: 'e', ...link, establishing: 1 }],
  ])
  const tags = await getPictureTags('photo')
  expect(tags).toMatchObject([{ title: 'Attic', establishing: 1 }])
  await removeEstablishing(tags, USER, 'photo')
  expect(await getPictureTags('photo')).toMatchObject([{ title: 'Attic', establishing: 0 }])
})

test('a photo that is about to be deleted loses all tags', async () => {
  await updatePictureTags({ userId: USER, picture: { id: 'photo' }, tags: [] })
  expect([await readAll('picture_scenes'), await readAll('cm_change_pictures')]).toEqual([[], []])
})

test('what others have removed meanwhile stays away, unless it is chosen again', async () => {
  const tags = await getPictureTags('photo')
  const update = { userId: USER, picture: { id: 'photo' } }
  await updatePictureTags({ ...update, tags: [] })
  await updatePictureTags({ ...update, tags: [...tags, { type: 'character', api_id: ZOE }] })
  expect(await getPictureTags('photo')).toMatchObject([{ title: 'Zoë' }])
  await updatePictureTags({ ...update, tags: [...tags, scene], formerTags: tags })
  expect(await getPictureTags('photo')).toMatchObject([{ title: 'Sc. 101.1' }, { title: 'Zoë' }])
})

test('a photo without a local id can become the main one', async () => {
  const picture = { id: null, api_id: 31 }
  await updatePictureTags({ userId: USER, picture, tags: [{ ...scene, main_photo: 1 }] })
  expect(await getPictureTags(31)).toMatchObject([{ title: 'Sc. 101.1', main_photo: 1 }])
  expect(await getPictureTags('photo')).toMatchObject([{ main_photo: 0 }, {}])
  await updatePictureTags({ userId: USER, picture, tags: [] })
  expect(await getPictureTags(31)).toEqual([])
})
