export * from './departments'
export * from './inventoryFields'
export * from './types'
