import { expect, test } from 'vitest'
import { groupByScene } from './picturesByScene'

const place = { shoot_time: null, script_day: null, int_ext: 3, intExt: 'INT/EXT' }
const sceneOf = (api_id: number, name: string, prod_id = 10) => {
  const production = { prod_episode_num: String(prod_id), prod_name: null }
  return { ...place, ...production, api_id, name, scene_number: name, prod_id }
}

const file = { api_id: null, file_name: null, downloaded: 1, upload: 0, needs_upload: 0 }
function photoOf(id: string, scene: ReturnType<typeof sceneOf> | null, establishing = 0) {
  const { api_id = null, name = null, prod_id = null, ...details } = scene ?? { ...sceneOf(0, ''), api_id: null }
  const shown = { ...details, scene_api_id: api_id, scene_name: scene && name, scene_prod_id: scene && prod_id }
  return {
    ...file,
    ...shown,
    int_ext: 'INT/EXT',
    id,
    department: 5,
    uploaded_not_downloaded: 0,
    description: null,
    establishing,
  }
}

test('scenes with and without photos stand in the order of the show, establishing photos first', () => {
  const [second, tenth, other] = [sceneOf(7, '2'), sceneOf(3, '10'), sceneOf(1, '1', 11)]
  const photos = [
    photoOf('a', tenth),
    photoOf('b', null),
    photoOf('c', null, 1),
    photoOf('a', other),
    photoOf('d', null, 1),
  ]
  const { untagged, scenes } = groupByScene(photos, [tenth, second], undefined)
  expect(untagged.map(({ id }) => id)).toEqual(['c', 'd', 'b'])
  expect(scenes.map(({ api_id, int_ext, pictures }) => [api_id, int_ext, pictures.map(({ id }) => id)])).toEqual([
    [7, 'INT/EXT', []],
    [3, 'INT/EXT', ['a']],
    [1, 'INT/EXT', ['a']],
  ])
})
