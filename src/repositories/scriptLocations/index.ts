export { findOrAddLocation, scriptLocationService } from './services'
