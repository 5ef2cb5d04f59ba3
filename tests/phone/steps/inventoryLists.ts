import { find, isGone, isStored, press, pressText, see, type } from '../user'

export default async function inventoryLists() {
  await press('Inventory')
  await press('UNASSIGNED INVENTORY')
  await see('Tin mug')
  await press('Details of Zoë')
  await see('Storm lantern')
  await type('Search Inventory', '4006381000005')
  await press('Details of Mr. Whiskers 🐈')
  await press('Delete Silk scarf')
  await press('DELETE')
  await isGone('Delete Silk scarf')
  await press('Back')

  await press('Sets')
  await pressText(/Lamp room/)
  for (const tab of ['SCENES', 'GALLERY', 'SET PIECES']) await press(tab, 'tab')
  await press('ADD EXISTING SET PIECE')
  await press('Iron stove', 'checkbox')
  await press('CONFIRM')
  await find('Edit Iron stove')
  await isStored('SELECT 1 FROM set_piece_sets WHERE api_id IS NULL')
  await press('Back')
  await press('Back')
}
