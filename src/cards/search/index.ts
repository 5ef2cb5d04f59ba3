export { establishingTag, Pill, pillConfig, type PillTag, researchTag } from './Pill'
export { type ChipCategory, SearchCategoryButton } from './SearchCategoryButton'
