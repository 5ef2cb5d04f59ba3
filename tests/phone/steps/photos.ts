import { isGone, press, pressText } from '../user'

export default async function photos() {
  await press('Scenes')
  await pressText('EXT HARBOUR')
  await press('GALLERY', 'tab')
  await press('Add Photo')
  await press('Take photo')
  await press('NEXT')
  await press('COSTUMES')
  await press('Save')
  await isGone('Draw on the photo')
  await press(/^Photo 1 of/)
  await press('Back')
}
