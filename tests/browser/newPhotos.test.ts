import type { Page } from '@playwright/test'
import { expect, isIdle, openShow, test } from './page'

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().click()
const isChecked = (page: Page, count: number) =>
  expect(page.getByRole('checkbox', { checked: true })).toHaveCount(count)

async function takePhotos(page: Page, count: number) {
  await page.getByRole('button', { name: 'Add Photo' }).first().click()
  for (let taken = 1; taken <= count; taken++) {
    await press(page, 'Take photo')
    await isChecked(page, taken)
  }
  await page.getByText('NEXT').click()
}

/** The photos that wait for their upload: how they are tagged, and their files. */
const readNewPhotos = (page: Page) =>
  page.evaluate(async () => {
    const { read, fileSystem } = testHooks
    const photos = await read(
      `SELECT file_name, department, s.name scene, c.first_name character, l.change_num look FROM pictures p
       LEFT JOIN picture_scenes ps ON ps.picture_id = p.id LEFT JOIN scenes s ON s.api_id = ps.scene_id
       LEFT JOIN episodic_character_pictures cp ON cp.picture_id = p.id
       LEFT JOIN episodic_characters c ON c.api_id = cp.episodic_character_id
       LEFT JOIN ha_look_pictures lp ON lp.picture_id = p.id LEFT JOIN ha_changes l ON l.api_id = lp.change_id
       WHERE p.upload = 1`,
    )
    const names = await fileSystem.list(`${fileSystem.documents}/pictures`)
    const files = names.filter((name) => photos.some(({ file_name }) => name.endsWith(String(file_name))))
    return {
      photos: photos.map(({ file_name, ...tags }) => tags),
      files: files.length,
      others: names.length - files.length,
    }
  })

test('photos are taken in the gallery of a scene, and saved with what they show or not at all', async ({
  site,
  page,
}) => {
  await page.goto(site.address)
  await openShow(page, 'Paper Boats')
  await isIdle(page)
  await page.evaluate(() => {
    for (const payload of ['CM', 'MU', 'SET', 'PR']) {
      testHooks.store.dispatch({ type: '[DepartmentPermissions]TOGGLE_DEPARTMENT', payload })
    }
  })
  await press(page, 'Scenes')
  await page
    .getByRole('link', { name: /^1 INT/ })
    .first()
    .click()
  await page.getByRole('tab', { name: 'Gallery' }).click()
  await page.getByRole('heading', { name: 'ZOË' }).waitFor()
  const before = await page.getByRole('button', { name: /^Photo/ }).count()

  await takePhotos(page, 3)
  await press(page, 'Photo 2 of 3')
  await press(page, 'Remove Photo 2 of 3')
  await press(page, 'Save')
  const tags = { department: 2, scene: '1', character: 'Zoë', look: expect.any(String) }
  await expect.poll(() => readNewPhotos(page)).toMatchObject({ photos: [tags, tags], files: 4 })
  await expect(page.getByRole('button', { name: /^Photo/ })).toHaveCount(before + 2)
  const saved = await readNewPhotos(page)

  // The last of the tags can't be stored.
  await page.evaluate(() =>
    testHooks.write(
      "CREATE TRIGGER refuse BEFORE INSERT ON ha_look_pictures BEGIN SELECT RAISE(ABORT, 'The disk is full'); END",
    ),
  )
  await takePhotos(page, 1)
  await press(page, 'Save')
  await expect(page.getByText('Error Adding Pictures')).toBeVisible()
  await press(page, 'OK')
  expect(await readNewPhotos(page)).toEqual({ ...saved, others: saved.others + 2 })
  await page.evaluate(() => testHooks.write('DROP TRIGGER refuse'))
  await press(page, 'Save')
  await expect(page.getByRole('button', { name: /^Photo/ })).toHaveCount(before + 3)
  expect(await readNewPhotos(page)).toMatchObject({ photos: [tags, tags, tags], files: 6, others: saved.others })
})
