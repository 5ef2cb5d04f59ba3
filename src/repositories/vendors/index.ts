export { vendorService } from './services'
