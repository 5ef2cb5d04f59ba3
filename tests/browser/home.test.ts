import type { Page } from '@playwright/test'
import { expect, openFilm, openShow, test } from './page'

const tile = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first()

test('Home shows only the tiles and recently viewed records that the user may open', async ({ site, page }) => {
  const { controls } = site.server
  await page.goto(site.address)
  await openShow(page, 'Paper Boats')
  const names = await page.evaluate(async () => {
    const { read, store } = testHooks
    const pick = async (columns: string, table: string) =>
      (await read(`SELECT ${columns} FROM ${table} WHERE episodic_id = ?`, [store.getState().selectedEpisodic]))[0]!
    const item = await pick('id, name', 'episodic_items')
    const prop = await pick('id, name', 'episodic_props')
    const set = await pick('api_id, name', 'sets')
    const viewed = [
      { type: 'inventory', id: item.id, department: 1, name: 'As it was' },
      { type: 'inventory', id: prop.id, department: 6, name: 'As it was' },
      { type: 'set', id: set.api_id, name: 'As it was' },
      { type: 'set', id: 999_999, name: 'Deleted since' },
    ]
    for (const entityResult of viewed) {
      const payload = { episodicId: store.getState().selectedEpisodic, entityResult }
      store.dispatch({ type: '[Search] Add Recent Entity Result', payload })
    }
    return { item: String(item.name), prop: String(prop.name), set: String(set.name) }
  })
  const chip = (name: string) => page.getByRole('button').getByText(name)
  for (const name of Object.values(names)) await chip(name).waitFor()
  await expect(page.getByText(/As it was|Deleted since/)).toHaveCount(0)

  for (const { id } of controls.rows().CmPermissions!) controls.deleteRow({ class: 'CmPermissions', id })
  await page.getByRole('button', { name: 'Paper Boats' }).click()
  await page.getByRole('heading', { name: 'Switch Productions' }).waitFor()
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(chip(names.item)).toHaveCount(0)
  await expect(tile(page, 'Changes')).toHaveCount(0)
  await tile(page, 'Inventory').waitFor()

  await chip(names.set).click()
  await page.getByRole('heading', { name: /^SET \d/ }).waitFor()
  await page.getByRole('button', { name: 'Back' }).click()
  await chip(names.prop).waitFor()
})

test('Back returns to the former screen, and a tab that is pressed again shows its first screen', async ({
  site,
  page,
}) => {
  const heading = (name: string) => page.getByRole('heading', { name, exact: true })
  await page.goto(site.address)
  await openShow(page, 'Paper Boats')
  await tile(page, 'Settings').click()
  await tile(page, 'Switch Productions').click()
  await heading('SWITCH PRODUCTIONS').waitFor()
  await page.getByRole('button', { name: 'Back' }).click()
  await heading('SETTINGS').waitFor()
  await tile(page, 'Scenes').click()
  await page.getByRole('searchbox').waitFor()
  await tile(page, 'Home').click()
  await heading('HOME').waitFor()
  await tile(page, 'Settings').click()
  await heading('SETTINGS').waitFor()
  await tile(page, 'Home').click()
  await heading('HOME').waitFor()
})

test('Reset Search builds the search index anew, and nothing else can be pressed meanwhile', async ({ site, page }) => {
  await openFilm(page, site.address)
  await page.evaluate(() => testHooks.write('DELETE FROM characters_search'))

  await tile(page, 'Help').click()
  await page.getByRole('button', { name: 'Reset Search' }).click()
  await page.getByText('The search index has been reset').waitFor()
  await page.getByText('Resetting Search').waitFor()
  await expect(page.getByRole('navigation')).toBeHidden()
  await page.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('Resetting Search')).toHaveCount(0)
  await expect(page.getByRole('navigation')).toBeVisible()
  const found = await page.evaluate(() =>
    testHooks.read("SELECT * FROM characters_search WHERE characters_search MATCH 'char_first_name:zoe'"),
  )
  expect(found).not.toEqual([])
})
