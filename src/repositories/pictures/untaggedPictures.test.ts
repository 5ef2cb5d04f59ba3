import { beforeAll, expect, test } from 'vitest'
import type { DepartmentAbbrev } from '../../entities/departments/departmentList'
import { Picture, PictureScene } from '../../entities/pictures'
import { Episodic, Production } from '../../entities/shows'
import { CmEpisodicItemPicture } from '../../entities/departments/pictureLinks'
import { startTransaction } from '../../database'
import { getUntaggedPicturesCount } from './untaggedPictures'

const [CM, HA] = [1, 2]
const photo = { episodic_id: 1, department: HA, fitting_research: 0 }

beforeAll(() =>
  startTransaction(async (manager) => {
    const rows = [
      new Episodic({ api_id: 1 }),
      new Episodic({ api_id: 2 }),
      new Production({ api_id: 10, episodic_id: 1 }),
      new Production({ api_id: 20, episodic_id: 2 }),

      new Picture({ ...photo, id: 'not yet sent, in a scene' }),
      new PictureScene({ prod_id: 10, scene_id: 5, picture_id: 'not yet sent, in a scene' }),
      new Picture({ ...photo, api_id: 102 }),
      new PictureScene({ prod_id: 10, scene_id: 5, picture_id: '102' }),
      new Picture({ ...photo, api_id: 103 }),
      new PictureScene({ prod_id: 20, scene_id: 6, picture_id: '103' }),
      new Picture({ ...photo, api_id: 104 }),
      new CmEpisodicItemPicture({ episodic_id: 1, episodic_item_id: '7', picture_id: '104' }),

      new Picture({ ...photo, department: CM }),
      new Picture({ ...photo, fitting_research: 1 }),
      new Picture({ ...photo, episodic_id: 2 }),
    ]
    for (const row of rows) await manager.save(row)
  }),
)

test.each<[DepartmentAbbrev[], 'fitting_research' | undefined, number]>([
  // counts photo 103, whose scene is in another show, and photo 104, which is tagged with a costume item only
  [['HA'], undefined, 2],
  // with costume selected, photo 104 counts as tagged, and the photo of the costume department is counted instead
  [['CM', 'HA'], undefined, 2],
  [['HA'], 'fitting_research', 1],
  [['SET', 'PR', 'MU'], undefined, 0],
  [[], undefined, 0],
])('untagged photos of %j, %s: %i', async (departments, filter, count) => {
  expect(await getUntaggedPicturesCount(1, departments, filter)).toBe(count)
})
