import { getManager } from '../../database'
import type { DepartmentAbbrev } from '../../entities/departments/departmentList'
import { Picture } from '../../entities/pictures'
import { findRow, read, write } from '../rows'
import type { LookDepartment } from '../sql/lookTables'
import { GalleryRepository } from './galleryRepository'
import type { PictureFilter } from './pictureFilter'
import { TaggingRepository } from './taggingRepository'
import { ThumbnailRepository } from './thumbnailRepository'

const getByThings = read(ThumbnailRepository, 'getByThings')
const getMainPhotos = read(ThumbnailRepository, 'getMainPhotos')
const getRelated = read(ThumbnailRepository, 'getRelated')
const getThumbnails = read(ThumbnailRepository, 'getThumbnails')

type Ids = readonly string[]

export const getPicture = async (pictureId: string) => findRow(await getManager(), Picture, pictureId)

export const addPictureTags = write(TaggingRepository, 'addTags')
export const createPicturesWithTags = write(TaggingRepository, 'createPicturesWithTags')
export const destroyPictureRecordInDb = write(TaggingRepository, 'destroyPicture')
export const getPictureTags = read(TaggingRepository, 'getPictureTags')
export const removeEstablishing = write(TaggingRepository, 'removeEstablishing')
export const removeTag = write(TaggingRepository, 'removeTag')
export const updatePicture = write(TaggingRepository, 'updatePicture')
export const updatePictureTags = write(TaggingRepository, 'updatePictureTags')

export const getPicturesByEpPropIds = (ids: Ids) => getByThings('episodic_prop', ids)
export const getPicturesForEpItemIds = (ids: Ids) => getByThings('episodic_item', ids)
export const getPicturesForSetPieceIds = (ids: Ids) => getByThings('set_piece', ids)

export const getThumbnailsByChangeIds = (ids: Ids) => getThumbnails('change', ids)
export const getThumbnailsByHaChangeIds = (ids: Ids) => getThumbnails('hair', ids)
export const getThumbnailsByMuChangeIds = (ids: Ids) => getThumbnails('makeup', ids)

type Related = [changeId: string, epCharId: number, sceneId: number]
export const getPicturesRelatedToChangeOrCharacterAndScene = (...query: Related) => getRelated('change', ...query)
export const getPicturesRelatedToHaChangeOrCharacterAndScene = (...query: Related) => getRelated('hair', ...query)
export const getPicturesRelatedToMuChangeOrCharacterAndScene = (...query: Related) => getRelated('makeup', ...query)

export const getDepartmentPicturesForCharacter = read(ThumbnailRepository, 'getForCharacter')
export const getDepartmentPicturesForScene = (
  sceneId: number,
  departments: readonly DepartmentAbbrev[],
  withResearch = departments,
) => getMainPhotos('scene', sceneId, departments, withResearch)
export const getMainSetPicture = read(ThumbnailRepository, 'getMainSetPicture')
export const getPicturesByChangeLookIds = read(ThumbnailRepository, 'getByChangeLookIds')
export const getPicturesForEpChar = read(GalleryRepository, 'getForEpChar')
export const getPicturesForSceneNotTaggedToSet = read(ThumbnailRepository, 'getForSceneNotTaggedToSet')
export const getSceneGalleryPictures = read(GalleryRepository, 'getSceneGalleryPictures')
export const getSetPicturesBySceneId = read(ThumbnailRepository, 'getSetPicturesBySceneId')
export const getUntaggedPicturesByEpCharId = read(ThumbnailRepository, 'getUntaggedByEpCharId')

const readLookGallery = async (changeId: string, filter: PictureFilter, department: LookDepartment) =>
  new GalleryRepository(await getManager()).changeGallery(changeId, filter, department).execute()

export const getPicturesByHaChangeIdForGallery = (id: string, filter: PictureFilter) =>
  readLookGallery(id, filter, 'HA')
export const getPicturesByMuChangeIdForGallery = (id: string, filter: PictureFilter) =>
  readLookGallery(id, filter, 'MU')
export const getPicturesBySetIdForGallery = async (setId: number, filter: PictureFilter) =>
  new GalleryRepository(await getManager()).setGallery(setId, filter).execute()
