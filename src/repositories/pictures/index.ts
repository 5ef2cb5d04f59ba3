export {
  getFileExtension,
  getFilePathNoWatermarking,
  getPictureFileNamesForUserId,
  getWatermarkingFileName,
  isPlainName,
  isWatermarked,
  movePicture,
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
export { getFittingResearchDbValue, type PictureFilter, PictureRepository } from './pictureRepository'
export { pictures } from './services'
export { getUntaggedPicturesCount } from './untaggedPictures'
export { linkPictures, unlinkPictures } from './pictureLinks'
export { type PictureTag } from './readTags'
export * from './tagging'
