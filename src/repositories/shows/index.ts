export type { DepartmentPermissions } from './permissionRepository'
export { departments, episodics, productions } from './services'
