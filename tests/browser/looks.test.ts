import type { Page } from '@playwright/test'
import type { DepartmentAbbrev } from '../../src/entities/departments/departmentList'
import { expect, openSeries, read, test, toggleDepartments } from './page'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).last()
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).last().click()

async function openPrincipals(page: Page, scene: string) {
  await button(page, 'Scenes').click()
  await page
    .getByRole('link', { name: new RegExp(`^${scene} `) })
    .last()
    .click()
  await openTab(page, 'Principals')
}

async function choose(page: Page, field: string, option: string) {
  await page.getByRole('button', { name: new RegExp(`^${field}`) }).click()
  await page.getByRole('dialog').getByLabel(option, { exact: true }).click()
}

async function takePhotos(page: Page, count: number) {
  await button(page, 'Add Photo').click()
  for (let taken = 1; taken <= count; taken++) {
    await button(page, 'Take photo').click()
    await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(taken)
  }
  await page.getByText('NEXT').click()
  await button(page, 'Save').click()
}

const LONG_NAME = 'Wet from the rain, half dry behind the ears, salt in the lashes'

const KINDS = [
  {
    department: 'CM',
    add: 'Add Change',
    fields: { choice: 'Select Existing Change', name: 'Create New Change', notes: 'Scene Wear Notes' },
    worn: 'Change 1',
    other: 'Change 2',
    added: '12A',
    taken: '12a',
    refusal: 'Change 12A exists for Zoë in production 101. Please choose a different name and try again',
    titleOf: (name: string) => `Change ${name}`,
    created: 'Change 12A was created',
    tables: { looks: 'changes', worn: 'change_scenes', tags: 'cm_change_pictures', notes: 'description' },
    deletedType: 4,
  },
  {
    department: 'HA',
    add: 'Add Hair Look',
    fields: { choice: 'Select Existing Look', name: 'Look Name', notes: 'Scene Look Notes' },
    worn: 'Everyday',
    other: 'After the storm',
    added: LONG_NAME,
    taken: 'everyday',
    refusal: 'Everyday Look exists for Zoë in production 101. Please choose a different name and try again',
    titleOf: (name: string) => `${name} Look`,
    created: `${LONG_NAME} Look was created`,
    tables: { looks: 'ha_changes', worn: 'ha_change_scenes', tags: 'ha_look_pictures', notes: 'h_description' },
    deletedType: 16,
  },
  {
    department: 'MU',
    add: 'Add Makeup Look',
    fields: { choice: 'Select Existing Look', name: 'Look Name', notes: 'Scene Look Notes' },
    worn: 'Everyday',
    other: 'After the storm',
    added: LONG_NAME,
    taken: 'everyday',
    refusal: 'Everyday Look exists for Zoë in production 101. Please choose a different name and try again',
    titleOf: (name: string) => `${name} Look`,
    created: `${LONG_NAME} Look was created`,
    tables: { looks: 'mu_changes', worn: 'mu_change_scenes', tags: 'mu_look_pictures', notes: 'm_description' },
    deletedType: 25,
  },
] as const

for (const { department, add, fields, tables, titleOf, ...kind } of KINDS) {
  test(`what Zoë wears in a scene is described, replaced, removed and made anew: ${department}`, async ({
    site,
    page,
  }) => {
    const field = (name: string) => page.getByRole('textbox', { name, exact: true })
    const save = () => button(page, 'SAVE').click()
    const edit = (name: string) => button(page, `Edit ${titleOf(name.replace('Change ', ''))}`).click()
    const isShown = (name: string) => page.getByText(titleOf(name).toUpperCase(), { exact: true }).waitFor()
    const readWorn = () =>
      read(
        page,
        `SELECT worn.id, worn.api_id, look.change_num name, worn.${tables.notes} notes FROM ${tables.worn} worn
         JOIN ${tables.looks} look ON worn.change_id IN (look.id, look.api_id)
         JOIN characters c ON c.api_id = look.char_id JOIN episodic_characters ec ON ec.api_id = c.episodic_character_id
         JOIN scenes s ON s.api_id = worn.scene_id JOIN productions p ON p.api_id = s.prod_id
         WHERE ec.first_name = 'Zoë' AND p.episode_num = '101' AND s.name IN ('2A', '5') ORDER BY s.name`,
      )
    /** The new photos with what they are tagged to. */
    const readPhotos = () =>
      read(
        page,
        `SELECT look.change_num look, s.name scene, ec.first_name FROM pictures p
         JOIN picture_scenes ps ON ps.picture_id = p.id JOIN scenes s ON s.api_id = ps.scene_id
         JOIN episodic_character_pictures cp ON cp.picture_id = p.id
         JOIN episodic_characters ec ON ec.api_id = cp.episodic_character_id
         LEFT JOIN ${tables.tags} tag ON tag.picture_id = p.id LEFT JOIN ${tables.looks} look ON look.id = tag.change_id
         WHERE p.upload = 1 ORDER BY p.date_created`,
      )

    await openSeries(page, site.address, ['101'])
    const others: DepartmentAbbrev[] = ['CM', 'HA', 'MU', 'SET', 'PR']
    await toggleDepartments(page, ...others.filter((other) => other !== department))
    // She is alone there.
    await page.evaluate(() =>
      testHooks.write(
        `DELETE FROM char_scenes WHERE char_id NOT IN (SELECT c.api_id FROM characters c
         JOIN episodic_characters ec ON ec.api_id = c.episodic_character_id WHERE ec.first_name = 'Zoë')`,
      ),
    )
    await openPrincipals(page, '101.2A')
    const [link, later] = await readWorn()

    await edit(kind.worn)
    await field(fields.notes).fill('Collar down')
    await save()
    await expect.poll(readWorn).toEqual([{ ...link, notes: 'Collar down' }, later])

    await edit(kind.worn)
    await choose(page, fields.choice, kind.other)
    await save()
    await edit(kind.other)
    expect(await readWorn()).toMatchObject([{ name: kind.other.replace('Change ', ''), notes: 'Collar down' }, {}])
    await choose(page, fields.choice, 'None')
    await save()
    await button(page, add).click()
    expect(await readWorn()).toHaveLength(1)
    expect(await read(page, 'SELECT type_id FROM deleted')).toEqual([{ type_id: kind.deletedType }])

    await save()
    await expect(page.getByText('is required')).toHaveCount(3)
    await field(fields.name).fill(` ${kind.added} `)
    await takePhotos(page, 2)
    await field(fields.notes).fill('Collar up')
    await save()
    await page.getByText(kind.created).waitFor()
    await isShown(kind.added)
    await page.getByText('Collar up').waitFor()
    // The place for a first photo is taken.
    await expect(page.getByText('ADD PHOTO')).toHaveCount(0)
    const photo = { look: kind.added, scene: '2A', first_name: 'Zoë' }
    expect(await readPhotos()).toEqual([photo, photo])
    expect(await readWorn()).toMatchObject([{ name: kind.added, notes: 'Collar up' }, later])
    const waiting = await page.evaluate(() => testHooks.store.getState().pictures.uuidsToBeTagged)
    expect(Object.values(waiting).flat()).toEqual([])

    await button(page, 'Back').click()
    await openPrincipals(page, '101.5')
    await edit(kind.other)
    await field(fields.name).fill(kind.taken)
    await takePhotos(page, 1)
    await save()
    await expect(page.getByText(kind.refusal)).toHaveCount(2)
    expect(await readWorn()).toMatchObject([{}, later])
    await field(fields.name).fill('12B')
    await save()
    await isShown('12B')
    expect(await readPhotos()).toEqual([photo, photo, { ...photo, look: '12B', scene: '5' }])
  })
}
