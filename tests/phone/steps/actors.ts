import { isStored, press, see, type } from '../user'

export default async function actors() {
  await press('Home')
  await press('Characters')
  await type('Search Characters', 'finn')
  await see('No results found.')
  await press('Edit Young Finn')
  await press('Back')
  await press('Back')

  await press('Actors')
  await press(/Maren Holm/)
  for (const tab of ['COSTUME SIZES', 'ACTOR INFO', 'DETAILS']) await press(tab, 'tab')
  await press('Edit CONTACT INFO')
  await type('Phone 2', '555-555-0188')
  await press('SAVE')
  await isStored(`SELECT 1 FROM episodic_actors WHERE phone_secondary = '555-555-0188'`)
  await press('Edit COSTUME FITTING')
  await press('Back')
  await press('Add Photo')
  await press('Take photo')
  await press('NEXT')
  await press('Save')
  await press('Photo')
  await press('Back')
  await press('Back')
  await press('Back')
}
