export { authApi, type AuthTokens, type LoginResult, type ServerUser } from './authApi'
export { downloadPictureToFile, uploadPicture } from './pictureTransfer'
export { getPerms, sync, type SyncResponse } from './syncApi'
