import { type Department, DEPARTMENTS } from '../../entities/departments/departmentList'
import { Episodic } from '../../entities/shows'
import { getManager } from '../../database'
import { read } from '../rows'
import { EpisodicRepository } from './episodicRepository'
import { PermissionRepository } from './permissionRepository'
import { ProductionRepository } from './productionRepository'

export const episodics = {
  async getById(episodicId: number): Promise<Episodic | null> {
    return (await getManager()).findOne(Episodic, episodicId)
  },
  listByUserId: read(EpisodicRepository, 'listByUserId'),
}

export const productions = {
  listByEpisodicIdAndUserId: read(ProductionRepository, 'listByEpisodicIdAndUserId'),
  listByUserId: read(ProductionRepository, 'listByUserId'),
  getProdsBySceneIds: read(ProductionRepository, 'getProdsBySceneIds'),
}

export const departments = {
  getDepartmentPermissions: read(PermissionRepository, 'getDepartmentPermissions'),
  /** The departments in which the user has rights in the show. */
  async listByEpisodicIdAndUserId(episodicId: number, userId: number): Promise<readonly Department[]> {
    const permissions = await departments.getDepartmentPermissions(episodicId, userId)
    return permissions ? DEPARTMENTS.filter(({ abbrev }) => permissions[abbrev]) : []
  },
}
