import type { ChosenTags } from '../../kit/routes'
import { getPictureTags, updatePictureTags } from '../../repositories/pictures'
import { useUserId } from '../../store/accessors'
import type { GalleryPhoto } from './useSelectedPictures'

/** Gives the function that adds what the user has chosen in the tag editor to the selected photos. No tag is removed. */
export function useSavePictureTags(selected: readonly GalleryPhoto[], clear: () => void) {
  const userId = useUserId()!
  return async ({ tags, fitting_research, establishing }: ChosenTags) => {
    for (const picture of selected) {
      // The photos may be establishing ones of sets that they are tagged with already.
      const sets = establishing === undefined ? [] : await readSetTags(picture)
      const update = { tags: [...tags, ...sets], formerTags: [], fitting_research, establishing }
      await updatePictureTags({ userId, picture, ...update })
    }
    clear()
  }
}

async function readSetTags({ id, api_id }: GalleryPhoto) {
  const tags = await getPictureTags((id ?? api_id)!)
  return tags.filter(({ type }) => type === 'set').map((tag) => ({ ...tag, main_photo: undefined }))
}
