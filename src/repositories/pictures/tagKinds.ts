import type { DepartmentAbbrev } from '../../entities/departments/departmentList'
import { EpisodicItem, EpisodicProp, SetPiece } from '../../entities/departments/inventory'
import { Change, HaChange, MuChange } from '../../entities/departments/looks'
import {
  CmChangePicture,
  CmEpisodicItemPicture,
  HaLookPicture,
  MuLookPicture,
  PrEpisodicPropPicture,
  SetPicture,
  SetPiecePicture,
} from '../../entities/departments/pictureLinks'
import { Set } from '../../entities/departments/sets'
import { EpisodicActor } from '../../entities/people'
import { EpisodicActorPicture, EpisodicCharacterPicture, PictureScene } from '../../entities/pictures'
import { EpisodicCharacter, Scene } from '../../entities/scenesAndCharacters'

/** What a photo can be tagged with: a kind of thing, and the table whose rows tie photos to it. */
interface TagKind {
  readonly Thing: { readonly table: string }
  readonly Link: { readonly table: string; readonly columns: object }
  /** names the thing in the link */
  readonly column: string
  /** has tags of this kind to itself */
  readonly department?: DepartmentAbbrev
  /** The thing has a main photo in each department, and not one in all. */
  readonly hasMainPhotos?: true
}

/** In the order in which the tags of a photo are listed. */
export const TAG_KINDS = {
  actor: { Thing: EpisodicActor, Link: EpisodicActorPicture, column: 'episodic_actor_id' },
  scene: { Thing: Scene, Link: PictureScene, column: 'scene_id', hasMainPhotos: true },
  change: { Thing: Change, Link: CmChangePicture, column: 'change_id', department: 'CM' },
  hair: { Thing: HaChange, Link: HaLookPicture, column: 'change_id', department: 'HA' },
  makeup: { Thing: MuChange, Link: MuLookPicture, column: 'change_id', department: 'MU' },
  character: {
    Thing: EpisodicCharacter,
    Link: EpisodicCharacterPicture,
    column: 'episodic_character_id',
    hasMainPhotos: true,
  },
  set: { Thing: Set, Link: SetPicture, column: 'set_id', department: 'SET' },
  episodic_prop: {
    Thing: EpisodicProp,
    Link: PrEpisodicPropPicture,
    column: 'episodic_prop_id',
    department: 'PR',
  },
  episodic_item: {
    Thing: EpisodicItem,
    Link: CmEpisodicItemPicture,
    column: 'episodic_item_id',
    department: 'CM',
  },
  set_piece: { Thing: SetPiece, Link: SetPiecePicture, column: 'set_piece_id', department: 'SET' },
} as const satisfies Record<string, TagKind>

export type TagType = keyof typeof TAG_KINDS

export const TAG_TYPES = Object.keys(TAG_KINDS) as TagType[]

/** Actors have none. */
export const hasMainPhoto = (type: TagType) => 'main_photo' in TAG_KINDS[type].Link.columns

/** The link tables differ in the column that names the thing. The compiler takes each for that of the costume changes. */
export const linkOf = (type: TagType) =>
  TAG_KINDS[type] as unknown as Pick<(typeof TAG_KINDS)['change'], 'Link' | 'column' | 'Thing'>
