export { OWN_PRODUCTION } from './charSceneRepository'
export * from './services'
