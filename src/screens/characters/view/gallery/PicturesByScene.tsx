import { PicturesBySceneSectionList } from '../../../../cards/galleries'
import { characterTagOf } from '../../../../cards/pictureTags'
import { useAppSelector, useSelectedDepartmentsWithResearchPerms, useSortScenes } from '../../../../store/accessors'
import type { CharacterPicturesProps } from './CharacterViewGallery'
import { useCharacterPhotos } from './useCharacterPhotos'

/** A card for each scene of the character, and one for all other photos. */
export function PicturesByScene({ character, filter, ...props }: CharacterPicturesProps) {
  const departments = useSelectedDepartmentsWithResearchPerms(filter.filterBy)
  const sort = useSortScenes()
  const sortOrder = useAppSelector((state) => state.characterGallery.sortOrder)
  const { answer, hasFailed } = useCharacterPhotos(character.api_id, filter.filterBy, 'scene')
  const { photos, scenes } = answer ?? { photos: [], scenes: [] }
  const sceneIds = scenes.map(({ api_id }) => api_id)
  const others = photos.filter(({ scene_api_id }) => !sceneIds.includes(scene_api_id!))
  return (
    <PicturesBySceneSectionList
      {...props}
      filter={filter}
      departments={departments}
      tags={[characterTagOf({ ...character, episodic_character_id: character.api_id })]}
      isLoading={!answer && !hasFailed}
      untagged={[...new Map(others.map((photo) => [photo.id, photo])).values()]}
      scenes={sort(scenes, 'name', sortOrder).map((scene) => ({
        ...scene,
        int_ext: scene.intExt,
        pictures: photos.filter(({ scene_api_id }) => scene_api_id === scene.api_id),
      }))}
    />
  )
}
