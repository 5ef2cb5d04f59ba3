export { inventoryFormDefaultValues } from './defaultValues'
