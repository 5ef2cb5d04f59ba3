export { CarouselScreen } from './CarouselScreen'
export { PhotoArea } from './PhotoArea'
export { PictureViewer } from './PictureViewer'
