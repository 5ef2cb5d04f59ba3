export { inventoryFormDefaultValues } from './defaultValues'
export { useCreateVendor } from './useCreateVendor'
