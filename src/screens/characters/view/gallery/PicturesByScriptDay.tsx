import { useTranslation } from 'react-i18next'
import { Gallery, type GalleryCard } from '../../../../cards/galleries'
import { characterTagOf, sceneTagOf } from '../../../../cards/pictureTags'
import { ZelHeader } from '../../../../kit'
import { useAppSelector, useSelectedDepartmentsWithResearchPerms, useSortScenes } from '../../../../store/accessors'
import { makeScriptDay, type ScriptDay } from '../../../../text/sceneTexts'
import type { CharacterPicturesProps } from './CharacterViewGallery'
import { useCharacterPhotos } from './useCharacterPhotos'

/** A card for each day of the story. A photo that is taken there goes to the day's last scene. */
export function PicturesByScriptDay({ character, filter, ...props }: CharacterPicturesProps) {
  const { t } = useTranslation()
  const departments = useSelectedDepartmentsWithResearchPerms(filter.filterBy)
  const sort = useSortScenes()
  const sortOrder = useAppSelector((state) => state.characterGallery.sortOrder)
  const { answer, hasFailed } = useCharacterPhotos(character.api_id, filter.filterBy, 'script_date')
  const { photos, scenes } = answer ?? { photos: [], scenes: [] }
  const tags = [characterTagOf({ ...character, episodic_character_id: character.api_id })]

  // A map keeps the order in which the days came; an object would put "5" before "D3".
  const days = new Map(sort(scenes, 'script_date', sortOrder).map((scene) => [makeScriptDay(scene), scene]))
  days.delete('')
  const dayOf = (photo: ScriptDay) => (photo.shoot_time && photo.script_day ? makeScriptDay(photo) : null)
  const unspecified: GalleryCard = {
    key: 'unspecified',
    title: <Title>{t('screens.characterView.gallery.noScriptDay')}</Title>,
    addPhoto: { tags },
    pictures: photos.filter((photo) => dayOf(photo) === null),
  }
  const ofDays = [...days].map(([day, scene]) => ({
    key: day,
    title: <Title>{day}</Title>,
    addPhoto: { tags: [...tags, sceneTagOf(scene)] },
    pictures: photos.filter((photo) => dayOf(photo) === day),
  }))
  const cards = answer || hasFailed ? [unspecified, ...ofDays] : undefined
  return <Gallery {...props} filter={filter} departments={departments} cards={cards} />
}

const Title = ({ children }: { children: string }) => (
  <ZelHeader role="heading" aria-level={2}>
    {children}
  </ZelHeader>
)
