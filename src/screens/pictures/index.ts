export { AddTags } from './AddTags'
