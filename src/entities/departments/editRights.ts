import { type DepartmentAbbrev, DEPARTMENTS } from './departmentList'

// Who may change what. The screens offer it by these rules, and the server takes it by them.

/** Whether the user has a right, by department. */
export type Rights = Readonly<Record<DepartmentAbbrev, boolean>>

export const rightsOf = (hasRight: (department: DepartmentAbbrev) => unknown) =>
  Object.fromEntries(DEPARTMENTS.map(({ abbrev }) => [abbrev, Boolean(hasRight(abbrev))])) as Rights

type Permissions = { readonly [D in DepartmentAbbrev]?: { readonly edit_data?: unknown } | null }

/** In a show that is closed for changes nobody edits the data of a department. */
export const getEditRights = (permissions: Permissions, isClosed: unknown) =>
  rightsOf((department) => !isClosed && permissions[department]?.edit_data)

/** They have things, and buy them from the same vendors. */
export const INVENTORY_DEPARTMENTS: readonly DepartmentAbbrev[] = ['CM', 'PR', 'SET']
/** They work with the actors. Photos without a department show these. */
export const ACTOR_DEPARTMENTS: readonly DepartmentAbbrev[] = ['CM', 'HA', 'MU', 'PR']
