export { AddMultiplePicturesScreen } from './AddMultiplePicturesScreen'
