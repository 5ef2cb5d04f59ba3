export {
  findLargeFile,
  getFileExtension,
  getFilePathNoWatermarking,
  getNewPhotosPath,
  getPictureFileNamesForUserId,
  getWatermarkingFileName,
  isPng,
  isWatermarked,
  movePicture,
  onPictureFileChange,
  pictureExists,
  PICTURES_FILE_PATH,
  type PictureSize,
  resizePictureAndMove,
  savePictureToApp,
  unLinkCachedPictures,
  unlinkPicture,
  unlinkPicturesFolder,
  unlinkSmallCopies,
} from './pictureFiles'
export { type Draw, type DrawResult, drawOnNewPicture, drawOnPicture, replacePicture } from './drawing'
export { isPlainName } from './fileNames'
export { GalleryRepository } from './galleryRepository'
export { ThumbnailRepository } from './thumbnailRepository'
export * from './services'
export { getFittingResearchDbValue, type PictureFilter, visibleKinds } from './pictureFilter'
export { isAwaited, mainPhotoFirst, PHOTO_FIELDS, type PhotoRecord, withoutDoubles } from './photoQueries'
export { pictures } from './transfers'
export * from './untaggedPictures'
export { linkPictures, unlinkPictures } from './pictureLinks'
export { type PictureTag } from './readTags'
export { hasMainPhoto, TAG_KINDS } from './tagKinds'
export { type CreatedPictures, TaggingRepository, tagsAreEqual } from './taggingRepository'
