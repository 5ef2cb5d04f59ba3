export { AddTags } from './AddTags'
export { AddMultiplePicturesScreen } from './review'
