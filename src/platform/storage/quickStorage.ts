/** For texts that must be safe before anything else happens: what is being typed. */
export { keyValueStorage as quickStorage } from './keyValueStorage'
