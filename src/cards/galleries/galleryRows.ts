import type { ReactNode } from 'react'
import type { AddPhotoButtonProps } from './AddPhotoButton'
import { type GalleryPhoto, photoKey } from './useSelectedPictures'

/** Photos that belong together. */
export interface GalleryCard {
  key: string
  /** A text becomes the heading. */
  title: ReactNode
  /** Opens what the title names. */
  onPressTitle?: () => void
  /** For those who may take photos, the card begins with a tile that opens the camera. */
  addPhoto?: Omit<AddPhotoButtonProps, 'filterBy'>
  pictures: readonly GalleryPhoto[]
}

export type GalleryRow = { key: string; card: GalleryCard } & (
  { kind: 'title' } | { kind: 'tiles'; tiles: readonly (GalleryPhoto | 'add')[] } | { kind: 'end' }
)

export const COLUMNS = 3

/** A card is drawn by its rows, so that of a long one only those near the screen are there. */
export function rowsOf(card: GalleryCard, canAddPhoto: boolean): GalleryRow[] {
  const tiles = canAddPhoto ? (['add', ...card.pictures] as const) : card.pictures
  const rows: GalleryRow[] = [{ kind: 'title', key: `title ${card.key}`, card }]
  for (let start = 0; start < tiles.length; start += COLUMNS) {
    const row = tiles.slice(start, start + COLUMNS)
    rows.push({ kind: 'tiles', key: `${card.key} ${start}`, card, tiles: row })
  }
  return [...rows, { kind: 'end', key: `end ${card.key}`, card }]
}

export const tileKey = (tile: GalleryPhoto | 'add') => (tile === 'add' ? tile : photoKey(tile))
