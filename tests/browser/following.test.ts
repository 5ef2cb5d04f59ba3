import type { Locator, Page } from '@playwright/test'
import type { LocalServer } from '../../server/localServer'
import { button, expect, holdReading, openFilm, openScreen, openSeries, read, type Site, test } from './page'

const heading = (page: Page) => page.getByRole('heading', { level: 1 }).last()

/**
 * Opens the record in this row, presses "Next" this many times, and comes back. Returns the title of the last record.
 * `beforeBack` is called before the press on "Back".
 */
async function turnFrom(page: Page, row: Locator, times: number, beforeBack?: () => Promise<void>) {
  await row.click()
  await button(page, 'Next').waitFor()
  for (let count = 0; count < times; count++) {
    const former = await heading(page).innerText()
    await button(page, 'Next').click()
    await expect(heading(page)).not.toHaveText(former)
  }
  const last = await heading(page).innerText()
  await beforeBack?.()
  await button(page, 'Back').click()
  return last
}

/** Adds the characters Cook 10 to Cook 69 to episode 101. Each has a costume item, such as Clogs 10. */
function addCooks({ controls }: LocalServer) {
  const save = (className: string, row: object) => controls.saveRow({ class: className, userId: 1, row })
  for (let number = 10; number < 70; number++) {
    const person = { episodic_id: 1, first_name: `Cook ${number}`, char_num: `${number}`, is_primary: 1 }
    const { id } = save('EpisodicCharacters', person)
    save('Characters', { prod_id: 1, episodic_character_id: id, char_num: `${number}` })
    save('EpisodicItems', { episodic_id: 1, name: `Clogs ${number}`, episodic_character_id: id })
  }
}

/** Scrolls down until the whole row is visible. */
async function scrollDownTo(page: Page, row: Locator) {
  await page.mouse.move(200, 300)
  await expect(async () => {
    await page.mouse.wheel(0, 200)
    await expect(row).toBeInViewport({ ratio: 1, timeout: 200 })
  }).toPass({ intervals: [0] })
}

/** Waits until the row has been at the same place for 20 frames, and returns this place. */
async function placeOf(row: Locator) {
  await row.waitFor()
  return row.evaluate(async (element) => {
    let place = NaN
    for (let frames = 0; frames < 20; frames++) {
      const { top } = element.getBoundingClientRect()
      if (top !== place) frames = 0
      place = top
      await new Promise(requestAnimationFrame)
    }
    return place
  })
}

test('a list shows the record to which the user has turned last', async ({ site, page }) => {
  await openSeries(page, site.address, ['101', '102', '103'])

  await button(page, 'Scenes').click()
  const scene = (number: string) => page.getByRole('link', { name: new RegExp(`^${number} `) }).last()
  await scene('101.1').scrollIntoViewIfNeeded()
  const place = await scene('101.1').boundingBox()
  expect(await turnFrom(page, scene('101.1'), 2)).toContain('101.2A')
  expect(await scene('101.1').boundingBox()).toEqual(place)
  expect(await turnFrom(page, scene('101.1'), 15)).toContain('102.4')
  await expect(scene('102.4')).toBeInViewport({ ratio: 1 })

  // Only the changes of one character are listed. Here the user turns to the changes of another one.
  await button(page, 'Home').click()
  await button(page, 'Changes').click()
  const title = (name: string) => page.getByRole('button', { name, exact: true })
  const change = (name: string) => page.getByRole('button', { name: `${name} - Ep. 103 - Ch. 2` })
  await title('1 ZOË').click()
  await turnFrom(page, change('Zoë'), 10)
  await expect(change('Jean-Luc')).toBeInViewport({ ratio: 1 })

  // When the changes above a character close, its title moves up.
  await page.setViewportSize({ width: 390, height: 560 })
  await title('TBD THE STRANGER').click()
  await change('Jean-Luc').waitFor({ state: 'detached' })
  await expect(title('TBD THE STRANGER')).toBeInViewport({ ratio: 1 })
})

test('what was opened earlier moves no list', async ({ site, page }) => {
  addCooks(site.server)
  await openSeries(page, site.address, ['101'])
  const search = page.getByRole('searchbox').last()
  for (const { list, nameOf, first } of [
    { list: 'Inventory', nameOf: (cook: number) => `Details of Cook ${cook}`, first: 'Details of Zoë' },
    { list: 'Changes', nameOf: (cook: number) => `${cook} COOK ${cook}`, first: '1 ZOË' },
  ]) {
    await button(page, 'Home').click()
    await button(page, list).click()
    await button(page, first).waitFor()
    await scrollDownTo(page, button(page, nameOf(60)))
    await button(page, nameOf(60)).click()
    for (const [text, top] of [
      ['Cook 23', nameOf(23)],
      ['Cook', nameOf(10)],
      ['Cook 24', nameOf(24)],
      ['', first],
    ] as const) {
      await search.fill(text)
      await placeOf(button(page, top))
      await expect(button(page, top), `${list}: ${text}`).toBeInViewport({ ratio: 1 })
    }
  }

  await button(page, 'Home').click()
  await button(page, 'Inventory').click()
  const section = button(page, 'CHARACTER CLOSETS')
  await section.click()
  await button(page, 'Details of Zoë').waitFor({ state: 'detached' })
  await section.click()
  await placeOf(section)
  await expect(section).toBeInViewport({ ratio: 1 })
})

/** Opens the row, and returns the places at which the browser draws it until it rests. A frame without the row counts as NaN. */
async function placesWhileOpening(row: Locator) {
  const watching = row.evaluate(async (element) => {
    const nameOf = (control: HTMLElement) => control.ariaLabel ?? control.innerText
    const name = nameOf(element as HTMLElement)
    const find = () =>
      Array.from(document.querySelectorAll<HTMLElement>('[aria-expanded]')).findLast((each) => nameOf(each) === name)
    const places: number[] = []
    while (find()?.ariaExpanded !== 'true' || new Set(places.slice(-20)).size > 1) {
      places.push(find()?.getBoundingClientRect().top ?? NaN)
      await new Promise(requestAnimationFrame)
    }
    return places
  })
  await row.click()
  return watching
}

test('a row that the user opens keeps its place while one above closes', async ({ site, page }) => {
  addCooks(site.server)
  const { controls } = site.server
  for (const { id, first_name } of controls.rows().EpisodicCharacters!) {
    if (!/Cook [24]0/.test(String(first_name))) continue
    for (let number = 1; number <= 12; number++) {
      const row = { episodic_id: 1, name: `Hat ${number}`, episodic_character_id: id }
      controls.saveRow({ class: 'EpisodicItems', userId: 1, row })
    }
  }
  await openSeries(page, site.address, ['101'])
  for (const { list, nameOf } of [
    { list: 'Inventory', nameOf: (cook: number) => `Details of Cook ${cook}` },
    { list: 'Changes', nameOf: (cook: number) => `${cook} COOK ${cook}` },
  ]) {
    await button(page, 'Home').click()
    await button(page, list).click()
    await button(page, nameOf(10)).waitFor()
    // When Cook 40 opens, the number of rows stays the same. When Cook 41 opens, what closes is partly in sight.
    for (const cook of [20, 40, 41]) {
      const row = button(page, nameOf(cook))
      await scrollDownTo(page, row)
      const place = await placeOf(row)
      const moves = (await placesWhileOpening(row)).map((top) => Math.abs(top - place))
      expect(Math.max(...moves), `${list}: Cook ${cook}`).toBeLessThan(2)
    }
  }
})

/** Opens the list of characters, and scrolls down to this cook. Returns a function that finds the row of any cook. */
async function openCook({ server, address }: Site, page: Page, shown: number) {
  addCooks(server)
  await openSeries(page, address, ['101'])
  await button(page, 'Characters').click()
  const cook = (number: number) => button(page, new RegExp(`^${number} COOK ${number}`))
  await cook(10).waitFor()
  await scrollDownTo(page, cook(shown))
  await placeOf(cook(shown))
  return cook
}

test('a list shows its rows after Back, also if others have changed it right before the user left', async ({
  site,
  page,
}) => {
  const cook = await openCook(site, page, 40)
  // The page itself presses the row, so that no time passes after the change.
  const opening = cook(40).evaluate(async (element) => {
    const row = element.closest<HTMLElement>('[data-index]')!
    const { index } = row.dataset
    await new Promise<void>((resolve) => {
      new MutationObserver(() => row.dataset.index !== index && resolve()).observe(row, { attributes: true })
    })
    ;(element as HTMLElement).click()
  })
  await page.evaluate(() =>
    testHooks.write(`DELETE FROM characters WHERE episodic_character_id IN
      (SELECT api_id FROM episodic_characters WHERE first_name = 'Cook 11')`),
  )
  await opening
  await button(page, 'Next').waitFor()
  await button(page, 'Back').click()
  await scrollDownTo(page, cook(60))
})

/** Scrolls the list until the lower half of the row is cut off. Returns the height of that half. */
const cutOff = (row: Locator) =>
  row.evaluate((element) => {
    let list = element.closest('[data-index]')!
    while (!/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement!
    const { top, height } = element.getBoundingClientRect()
    list.scrollTop += top + height / 2 - list.getBoundingClientRect().bottom
    return height / 2
  })

test('after Back a list moves no further than it must, and arrives also while others delete rows above', async ({
  site,
  page,
}) => {
  const cook = await openCook(site, page, 30)
  const hidden = await cutOff(cook(30))
  const place = await placeOf(cook(30))
  expect(await turnFrom(page, cook(29), 1)).toMatch(/cook 30/i)
  expect(place - (await placeOf(cook(30)))).toBeCloseTo(hidden, -0.5)

  // The list reads that Cook 11 to Cook 26 are gone just when it has shown Cook 46.
  let release = async () => 0
  const deleteCooks = async () => {
    await page.evaluate(() =>
      testHooks.write(`DELETE FROM characters WHERE episodic_character_id IN
        (SELECT api_id FROM episodic_characters WHERE first_name BETWEEN 'Cook 11' AND 'Cook 26')`),
    )
    release = await holdReading(page, /episodic_characters/)
  }
  expect(await turnFrom(page, cook(30), 16, deleteCooks)).toMatch(/cook 46/i)
  await cook(46).waitFor()
  expect(await release()).toBeGreaterThan(0)
  await cook(24).waitFor({ state: 'detached' })
  await placeOf(cook(46))
  await expect(cook(46)).toBeInViewport({ ratio: 1 })
})

test('a gallery shows the photo to which the user has turned last', async ({ site, page }) => {
  await openFilm(page, site.address)
  await page.evaluate(async () => {
    const { store, write } = testHooks
    for (let number = 10; number < 70; number++) {
      await write(
        `INSERT INTO pictures (id, episodic_id, description, department, fitting_research, date_created)
         VALUES (?, ?, ?, 1, 0, '2000-01-01T00:00:00.000Z')`,
        [`photo ${number}`, store.getState().selectedEpisodic, `Coat ${number}`],
      )
    }
  })
  await page.getByRole('button', { name: 'Untagged Photos' }).first().click()
  const photo = (number: number) => page.getByRole('button', { name: `Coat ${number}`, exact: true })
  await photo(12).click()
  const next = button(page, 'Next photo')
  for (let count = 0; count < 40; count++) await next.click()
  await page.getByRole('button', { name: 'Back' }).last().click()
  await expect(photo(52)).toBeInViewport({ ratio: 1 })

  // Both characters of a scene are on the same photos, and The Stranger alone on the last one. The user opens that one, turns to
  // the first, and comes back to the card from which the last one was opened.
  await page.evaluate(async () => {
    const { write } = testHooks
    await write('DELETE FROM picture_scenes')
    await write(`INSERT INTO picture_scenes (id, prod_id, scene_id, picture_id)
                 SELECT id, 4, 40, id FROM pictures WHERE id BETWEEN 'photo 10' AND 'photo 30'`)
    await write(`INSERT INTO episodic_character_pictures (id, episodic_id, episodic_character_id, picture_id)
                 SELECT photo.id || first_name, photo.episodic_id, person.api_id, photo.id
                 FROM pictures photo, episodic_characters person
                 WHERE photo.id LIKE 'photo %'
                   AND (first_name = 'The Stranger' OR first_name = 'Ada' AND photo.id <> 'photo 30')`)
  })
  // The window is so low that the first photo of the second card is out of sight when the last one is visible.
  await page.setViewportSize({ width: 390, height: 700 })
  await openScreen(page, 'SceneView', { sceneId: 40 })
  await page.getByRole('tab', { name: 'Gallery' }).click()
  await photo(10).first().hover()
  await expect(async () => {
    await page.mouse.wheel(0, 5000)
    await expect(photo(30)).toBeInViewport({ ratio: 1, timeout: 500 })
  }).toPass()
  await photo(30).click()
  for (let count = 0; count < 20; count++) await button(page, 'Previous photo').click()
  await page.getByRole('button', { name: 'Back' }).last().click()
  await expect(page.getByRole('heading', { name: 'THE STRANGER' })).toBeInViewport({ ratio: 1 })
})

test('a list shows what was added to it', async ({ site, page }) => {
  await openFilm(page, site.address)
  const add = async (tab: string, form: string, row: string | RegExp) => {
    await page.getByRole('tab', { name: tab }).last().click()
    await button(page, form).click()
    await page.getByRole('checkbox', { name: row }).first().click()
    await button(page, 'CONFIRM').click()
  }

  await openScreen(page, 'SceneView', { sceneId: 40 })
  await add('Principals', 'ADD EXISTING CHARACTERS TO SCENE', 'JEAN-LUC')
  const character = page.getByRole('link', { name: 'Jean-Luc' })
  await expect(character).toBeInViewport({ ratio: 1 })

  await character.click()
  await add('Scenes', 'ADD CHARACTER TO SCENES', /^10 /)
  await expect(page.getByRole('link', { name: '10', exact: true })).toBeInViewport({ ratio: 1 })

  await page.evaluate(async () => {
    const { store, write } = testHooks
    for (let number = 10; number < 30; number++) {
      const owner =
        number < 29
          ? `(SELECT api_id FROM episodic_characters WHERE first_name = 'Jean-Luc' AND episodic_id = ?1)`
          : 'null'
      await write(
        `INSERT INTO episodic_items (id, episodic_id, name, episodic_character_id) VALUES (?2, ?1, ?3, ${owner})`,
        [store.getState().selectedEpisodic, `item ${number}`, `Apron ${number}`],
      )
    }
  })
  await add('Costume closet', 'ADD EXISTING ITEM', 'Apron 29')
  await expect(button(page, 'Apron 29')).toBeInViewport({ ratio: 1 })

  const create = async (tab: string, form: string, field: string, name: string, row = name) => {
    await page.getByRole('tab', { name: tab }).last().click()
    await button(page, form).click()
    await page.getByRole('textbox', { name: field }).fill(name)
    await button(page, 'SAVE').click()
    await expect(button(page, `Edit ${row}`)).toBeInViewport({ ratio: 1 })
  }
  await create('Costume closet', 'ADD NEW ITEM', 'Create New Costume Item', 'Yellow raincoat')
  await page.setViewportSize({ width: 390, height: 480 })
  await create('Changes', 'ADD CHANGE', 'Create New Change', '9', 'Change 9')
})

test('the Tab key goes on at the row to which the user has turned, or after the one that was removed', async ({
  site,
  page,
}) => {
  // The window is so low that the last scene is out of sight at first.
  await page.setViewportSize({ width: 390, height: 500 })
  await openSeries(page, site.address, ['101', '102', '103'])
  const press = async (control: Locator) => {
    await control.focus()
    await page.keyboard.press('Enter')
  }
  const goesTo = async (row: Locator) => {
    await page.waitForFunction(() => document.activeElement!.matches('[data-index]'))
    await page.keyboard.press('Tab')
    await expect(row).toBeFocused()
    await expect(row).toBeInViewport({ ratio: 1 })
  }

  await button(page, 'Scenes').click()
  const scene = (number: string) => page.getByRole('link', { name: new RegExp(`^${number}\\b`) }).first()
  await press(scene('101.1'))
  for (const number of ['101.2', '101.2A', '101.3', '101.4', '101.5', '101.6', '101.7']) {
    await press(button(page, 'Next'))
    await expect(heading(page)).toContainText(number)
  }
  await press(button(page, 'Back'))
  await goesTo(scene('101.7'))

  const [ada] = await read(page, "SELECT api_id FROM episodic_characters WHERE first_name = 'Ada'")
  await openScreen(page, 'CharacterView', { episodicCharacterId: ada!.api_id })
  await page.getByRole('tab', { name: 'Scenes' }).click()
  await press(button(page, /^Remove .* 101\.3$/))
  await press(button(page, 'REMOVE'))
  await goesTo(scene('101.5'))
})
