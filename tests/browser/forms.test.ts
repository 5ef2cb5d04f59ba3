import { expect, openExamples, test } from './page'

const countLanterns = () => testHooks.read(`select count(*) as count from episodic_props where name = 'Ship lantern'`)

test('a new prop is checked, and saved once', async ({ page, site }) => {
  await openExamples(page, site.address)
  await page.getByRole('button', { name: 'New prop', exact: true }).click()
  const name = page.getByLabel('Prop Name')
  const quantity = page.getByLabel('Quantity', { exact: true })
  await quantity.fill('1.5')
  await page.getByLabel('Personal?').scrollIntoViewIfNeeded()

  await page.getByRole('button', { name: 'SAVE' }).click()
  await page.getByText(/integer values/).waitFor()
  await expect(name).toBeInViewport()
  await name.fill('Ship lantern')
  await expect(page.getByText('This field is required').first()).toBeHidden()
  await quantity.fill('2')
  await expect(page.getByText(/integer values/)).toBeHidden()

  await page.getByRole('button', { name: 'SAVE' }).dblclick()
  await page.getByRole('heading', { name: 'Examples' }).waitFor()
  expect(await page.evaluate(countLanterns)).toEqual([{ count: 1 }])
})
