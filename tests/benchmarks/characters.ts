import { findGap, goHome, open, openTab, page, slowestLetter, timeAnswer } from './application'
import { quickest } from './measure'
import { LEAD } from './season'

/** Opens the character `LEAD` in a new view at the Details tab. None of the other tabs has been rendered there yet. */
async function openLead() {
  await goHome()
  await page.evaluate(`testHooks.store.dispatch({
    type: '[ViewTabs] Set Tab', payload: { screen: 'characterView', tab: 1 },
  })`)
  await open('Characters')
  await page.getByRole('button', { name: LEAD }).first().click()
  await page.getByRole('textbox', { name: 'COSTUME' }).waitFor()
  await page.waitForTimeout(1000)
}

export async function stepToNext(): Promise<number> {
  await openLead()
  return quickest(async () => {
    await page.waitForTimeout(500)
    const titles = `[...document.querySelectorAll('h1')].map((title) => title.textContent).join()`
    await page.evaluate(`before = ${titles}`)
    const isComplete = `${titles} !== before
      && document.querySelector('textarea[aria-label="COSTUME"]')?.readOnly === false`
    return timeAnswer(isComplete, () => open('Next'))
  })
}

const openTabOfLead = (tab: string, content: string) =>
  quickest(async () => {
    await openLead()
    return timeAnswer(`document.querySelector('${content}')`, () => openTab(tab))
  })

export const openScenes = () => openTabOfLead('SCENES', '[aria-label^="Edit Change"]')
export const openGallery = () => openTabOfLead('GALLERY', '[data-index] [role="checkbox"]')

export const scrollTab = (tab: string) =>
  quickest(async () => {
    await openLead()
    await openTab(tab)
    return findGap()
  })

/** Opens all tabs before typing. Tabs that were opened once stay rendered, which may slow typing down. */
export async function typeNote(): Promise<number> {
  await openLead()
  for (const tab of await page.getByRole('tab').all()) {
    await tab.click()
    await page.waitForTimeout(1000)
  }
  await openTab('DETAILS')
  await page.waitForTimeout(1000)
  const note = page.getByRole('textbox', { name: 'COSTUME' })
  await note.click()
  return slowestLetter(note)
}
