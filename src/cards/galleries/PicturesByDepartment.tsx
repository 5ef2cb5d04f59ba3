import { useTranslation } from 'react-i18next'
import { type DepartmentAbbrev, getDepartmentId } from '../../entities/departments/departmentList'
import { ZelHeader } from '../../kit'
import { Gallery } from './Gallery'
import type { GalleryFilter } from './useGalleryFilter'
import type { GalleryPhoto } from './useSelectedPictures'

interface PicturesByDepartmentProps {
  filter: GalleryFilter
  departments: readonly DepartmentAbbrev[]
  /** Undefined until they have been read. */
  pictures: readonly GalleryPhoto[] | undefined
  /** Stands in place of the department when there is only one. */
  title?: string
  isReadOnly?: boolean
  isLoading?: boolean
  onEndReached?: () => void
}

/** A gallery with a card for each department. Photos that are taken here show nothing in particular. */
export function PicturesByDepartment({ departments, pictures, title, ...props }: PicturesByDepartmentProps) {
  const { t } = useTranslation()
  const cards = departments.map((department) => {
    const name = title && departments.length === 1 ? title : t(`departments.${department}`)
    const id = getDepartmentId(department)
    return {
      key: department,
      title: (
        <ZelHeader role="heading" aria-level={2}>
          {name.toUpperCase()}
        </ZelHeader>
      ),
      addPhoto: { tags: [], department },
      pictures: (pictures ?? []).filter((picture) => picture.department === id),
    }
  })
  return <Gallery {...props} cards={pictures && cards} departments={departments} />
}
