import { expect, openExamples, test } from './page'

test('a new prop', async ({ page, site }) => {
  await openExamples(page, site.address)
  await page.getByRole('button', { name: 'New prop', exact: true }).click()
  await page.getByLabel('Quantity', { exact: true }).fill('1.5')
  await page.screenshot({ path: '/tmp/form1.png', fullPage: true })
  await page.getByRole('button', { name: 'SAVE' }).click()
  await page.waitForTimeout(500)
  await page.screenshot({ path: '/tmp/form2.png', fullPage: true })
})
