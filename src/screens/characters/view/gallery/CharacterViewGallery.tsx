import { t } from '../../../../text/i18n'
import { type GalleryFilter, type GallerySort, useGalleryFilter } from '../../../../cards/galleries'
import { LOOK_SCREENS, type LookKind } from '../../../../cards/looks/lookScreens'
import { useAppSelector, useSelectedDepartments } from '../../../../store/accessors'
import type { CharacterPageProps } from '../CharacterViewScreen'
import { PicturesByChange } from './PicturesByChange'
import { PicturesByScene } from './PicturesByScene'
import { PicturesByScriptDay } from './PicturesByScriptDay'

export interface CharacterPicturesProps extends CharacterPageProps {
  filter: GalleryFilter
  sort: GallerySort
}

/**
 * The photos of a character, grouped by scene or script day. If costume, hair or makeup is the only selected
 * department, the user can also group them by change or look.
 */
export function CharacterViewGallery({ character }: CharacterPageProps) {
  const filter = useGalleryFilter()
  const [department, ...others] = useSelectedDepartments()
  const kind: LookKind | undefined = others.length === 0 ? LOOK_SCREENS[department as 'CM'] : undefined
  const options = [
    ...(kind ? [{ value: 'change_num', label: t('screens.characterView.gallery.sort.changeLook') }] : []),
    { value: 'script_date', label: t('screens.characterView.gallery.sort.scriptDay') },
    { value: 'scene', label: t('screens.characterView.gallery.sort.scene') },
  ]
  const stored = useAppSelector((state) => state.characterGallery.sortBy)
  const value = options.some((option) => option.value === stored) ? stored : 'scene'
  const props = { character, filter, sort: { options, value } }
  if (value === 'change_num') return <PicturesByChange kind={kind!} {...props} />
  if (value === 'script_date') return <PicturesByScriptDay {...props} />
  return <PicturesByScene {...props} />
}
