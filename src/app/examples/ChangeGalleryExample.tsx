import { useRoute } from '@react-navigation/native'
import { PicturesBySceneSectionList, useChangeLookGalleryData, useGalleryFilter } from '../../cards/galleries'
import { characterTagOf, lookTagOf } from '../../cards/pictureTags'
import { ScreenWithHeaderNoScroll } from '../../kit'
import { changeService } from '../../repositories/looks'
import { useReading } from '../../store/useReading'

/** The photos of a costume change by scene. The galleries of looks and sets are written like this one. */
export function ChangeGalleryExample() {
  const { changeId } = useRoute().params as { changeId: string }
  const { answer: change } = useReading(() => changeService.getChangeForViewScreen(changeId), [changeId])
  const filter = useGalleryFilter('CM')
  const pictures = useChangeLookGalleryData('CM', filter.filterBy, changeId)
  return (
    <ScreenWithHeaderNoScroll title="Gallery of a change" maxWidth="100%">
      {change && (
        <PicturesBySceneSectionList
          {...pictures}
          filter={filter}
          tags={[characterTagOf(change), lookTagOf('CM', change)]}
        />
      )}
    </ScreenWithHeaderNoScroll>
  )
}
