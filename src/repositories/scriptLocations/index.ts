export { scriptLocationService } from './services'
