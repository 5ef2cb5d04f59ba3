export { inventoryFormDefaultValues } from './defaultValues'
export { useCreateVendor } from './useCreateVendor'
export { FormGallery, FormGalleryNoRedux } from './FormGallery'
export { ZelInventorySelect } from './ZelInventorySelect'
