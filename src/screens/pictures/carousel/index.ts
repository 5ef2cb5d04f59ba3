export { CarouselScreen } from './CarouselScreen'
export { PhotoArea } from './PhotoArea'
