import type { PhotoRecord } from '../../repositories/pictures'
import type { GalleryFilter } from './useGalleryFilter'

/** Those of sets say whether they are establishing. */
export type GalleryPhoto = PhotoRecord & { establishing?: number | null }

export const photoKey = ({ id, api_id }: GalleryPhoto) => String(id ?? api_id)

/**
 * The photos that the user has selected, in that order. They are of one department, and all of them are shown: what another
 * order, another department or a sync takes away doesn't count.
 */
export function useSelectedPictures({ selected, select }: GalleryFilter, shown: readonly GalleryPhoto[]) {
  const keys = new Set(shown.map(photoKey))
  return {
    selected: selected.filter((photo) => keys.has(photoKey(photo))),
    toggle: (photo: GalleryPhoto) => select((former) => toggled(former, photo)),
    clear: () => select([]),
  }
}

function toggled(selected: readonly GalleryPhoto[], photo: GalleryPhoto): GalleryPhoto[] {
  if (selected[0]?.department !== photo.department) return [photo]
  const others = selected.filter((other) => photoKey(other) !== photoKey(photo))
  return others.length < selected.length ? others : [...selected, photo]
}
