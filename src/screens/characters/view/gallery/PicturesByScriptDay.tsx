import { useTranslation } from 'react-i18next'
import { Gallery, type GalleryCard } from '../../../../cards/galleries'
import { characterTagOf, sceneTagOf } from '../../../../cards/pictureTags'
import { groupOf } from '../../../../repositories/views/groupOf'
import { useAppSelector, useSelectedDepartmentsWithResearchPerms, useSortScenes } from '../../../../store/accessors'
import { makeScriptDay } from '../../../../text/sceneTexts'
import type { CharacterPicturesProps } from './CharacterViewGallery'
import { useCharacterPhotos } from './useCharacterPhotos'

/** A card for each day of the story. A photo that is taken there goes to the day's last scene. */
export function PicturesByScriptDay({ character, filter, sort }: CharacterPicturesProps) {
  const { t } = useTranslation()
  const departments = useSelectedDepartmentsWithResearchPerms(filter.filterBy)
  const sortScenes = useSortScenes()
  const sortOrder = useAppSelector((state) => state.characterGallery.sortOrder)
  const { answer, hasFailed } = useCharacterPhotos(character.api_id, filter.filterBy, 'script_date')
  const { photos, scenes } = answer ?? { photos: [], scenes: [] }
  const tags = [characterTagOf(character)]

  // A map keeps the order in which the days came; an object would put "5" before "D3".
  const days = new Map(sortScenes(scenes, 'script_date', sortOrder).map((scene) => [makeScriptDay(scene), scene]))
  days.delete('')
  const photosOf = groupOf(
    photos.map((photo) => [photo.shoot_time && photo.script_day ? makeScriptDay(photo) : null, photo]),
  )
  const unspecified: GalleryCard = {
    key: 'unspecified',
    title: t('screens.characterView.gallery.noScriptDay'),
    addPhoto: { tags },
    pictures: photosOf.get(null) ?? [],
  }
  const ofDays = [...days].map(([day, scene]) => ({
    key: day,
    title: day,
    addPhoto: { tags: [...tags, sceneTagOf(scene)] },
    pictures: photosOf.get(day) ?? [],
  }))
  const cards = answer || hasFailed ? [unspecified, ...ofDays] : undefined
  return <Gallery sort={sort} filter={filter} departments={departments} cards={cards} />
}
