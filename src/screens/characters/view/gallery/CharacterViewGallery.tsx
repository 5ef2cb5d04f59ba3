import { useTranslation } from 'react-i18next'
import { type GalleryFilter, useGalleryFilter } from '../../../../cards/galleries'
import { LOOK_SCREENS, type LookKind } from '../../../../cards/looks/lookKinds'
import type { RadioOption } from '../../../../kit'
import { useAppSelector, useSelectedDepartments } from '../../../../store/accessors'
import type { CharacterPageProps } from '../CharacterViewScreen'
import { PicturesByChange } from './PicturesByChange'
import { PicturesByScene } from './PicturesByScene'
import { PicturesByScriptDay } from './PicturesByScriptDay'

export interface CharacterPicturesProps extends CharacterPageProps {
  filter: GalleryFilter
  sortOptions: readonly RadioOption<string>[]
}

/** The photos of a character by scene, by script day or, for one department, by what is worn. */
export function CharacterViewGallery({ character }: CharacterPageProps) {
  const { t } = useTranslation()
  const filter = useGalleryFilter()
  const [department, ...others] = useSelectedDepartments()
  const kind: LookKind | undefined = others.length === 0 ? LOOK_SCREENS[department as 'CM'] : undefined
  const sortOptions = [
    ...(kind ? [{ value: 'change_num', label: t('screens.characterView.gallery.sort.changeLook') }] : []),
    { value: 'script_date', label: t('screens.characterView.gallery.sort.scriptDay') },
    { value: 'scene', label: t('screens.characterView.gallery.sort.scene') },
  ]
  const sortBy = useAppSelector((state) => state.characterGallery.sortBy)
  const props = { character, filter, sortOptions }
  if (sortBy === 'change_num' && kind) return <PicturesByChange kind={kind} {...props} />
  if (sortBy === 'script_date') return <PicturesByScriptDay {...props} />
  return <PicturesByScene {...props} />
}
