import type * as phones from './PhotoDetail'

/** Browsers show all of an image by themselves. */
export const PhotoDetail: typeof phones.PhotoDetail = () => null
