import { isGone, isStored, press, see, type } from '../user'

const TABS = ['HAIR LOOKS', 'MAKEUP LOOKS', 'CHANGES', 'COSTUME CLOSET', 'PROPS CLOSET', 'GALLERY', 'DETAILS', 'SCENES']

export default async function characters() {
  await press('Home')
  await press('Characters')
  await type('Search Characters', 'marchand')
  await press(/ZOË/)
  for (const tab of TABS) await press(tab, 'tab')
  await press('ADD CHARACTER TO SCENES')
  await press(/^2 /, 'checkbox')
  await press('CONFIRM')
  await isStored('SELECT 1 FROM char_scenes WHERE api_id IS NULL')
  await press('Remove Zoë Marchand from scene 2')
  await press('REMOVE')
  await isGone('Remove Zoë Marchand from scene 2')

  await press('DETAILS', 'tab')
  await press('Edit Zoë Marchand')
  await type('Age', '35')
  await press('SAVE')
  await see('35 YEARS OLD, FEMALE')

  await press('CHANGES', 'tab')
  await press('Add photo of Change 2')
  await press('Take photo')
  await press('NEXT')
  await press('Save')
  await press('Back')
  await press('Back')
}
