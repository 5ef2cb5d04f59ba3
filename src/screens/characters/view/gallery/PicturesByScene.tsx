import { PicturesBySceneSectionList } from '../../../../cards/galleries'
import { characterTagOf } from '../../../../cards/pictureTags'
import { groupOf } from '../../../../repositories/views/groupOf'
import { useAppSelector, useSelectedDepartmentsWithResearchPerms, useSortScenes } from '../../../../store/accessors'
import type { CharacterPicturesProps } from './CharacterViewGallery'
import { useCharacterPhotos } from './useCharacterPhotos'

/** A card for each scene of the character, and one for all other photos. */
export function PicturesByScene({ character, filter, sort }: CharacterPicturesProps) {
  const departments = useSelectedDepartmentsWithResearchPerms(filter.filterBy)
  const sortScenes = useSortScenes()
  const sortOrder = useAppSelector((state) => state.characterGallery.sortOrder)
  const { answer, hasFailed } = useCharacterPhotos(character.api_id, filter.filterBy, 'scene')
  const { photos, scenes } = answer ?? { photos: [], scenes: [] }
  const sceneIds = new Set<number | null>(scenes.map(({ api_id }) => api_id))
  const photosOf = groupOf(
    photos.map((photo) => [sceneIds.has(photo.scene_api_id) ? photo.scene_api_id : 'others', photo]),
  )
  return (
    <PicturesBySceneSectionList
      sort={sort}
      filter={filter}
      departments={departments}
      tags={[characterTagOf(character)]}
      isLoading={!answer && !hasFailed}
      // `photos` has a row for each scene of a photo. The card for all other photos shows each photo only once.
      untagged={[...new Map(photosOf.get('others')?.map((photo) => [photo.id, photo])).values()]}
      scenes={sortScenes(scenes, 'name', sortOrder).map((scene) => ({
        ...scene,
        int_ext: scene.intExt,
        pictures: photosOf.get(scene.api_id) ?? [],
      }))}
    />
  )
}
