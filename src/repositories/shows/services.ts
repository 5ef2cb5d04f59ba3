import { type Department, DEPARTMENTS } from '../../entities/departments/departmentList'
import { Episodic, type Production } from '../../entities/shows'
import { getCustomRepository, getManager } from '../../database'
import { EpisodicRepository } from './episodicRepository'
import { type DepartmentPermissions, PermissionRepository } from './permissionRepository'
import { ProductionRepository } from './productionRepository'

export const episodics = {
  async getById(episodicId: number): Promise<Episodic | null> {
    return (await getManager()).findOne(Episodic, episodicId)
  },
  async listByUserId(userId: number): Promise<Episodic[]> {
    return (await getCustomRepository(EpisodicRepository)).listByUserId(userId)
  },
}

export const productions = {
  async listByEpisodicIdAndUserId(episodicId: number, userId: number): Promise<Production[]> {
    return (await getCustomRepository(ProductionRepository)).listByEpisodicIdAndUserId(episodicId, userId)
  },
  async listByUserId(userId: number): Promise<Production[]> {
    return (await getCustomRepository(ProductionRepository)).listByUserId(userId)
  },
  async getProdsBySceneIds(sceneIds: readonly number[]): Promise<Production[]> {
    return (await getCustomRepository(ProductionRepository)).getProdsBySceneIds(sceneIds)
  },
}

export const departments = {
  async getDepartmentPermissions(episodicId: number, userId: number): Promise<DepartmentPermissions | null> {
    return (await getCustomRepository(PermissionRepository)).getDepartmentPermissions(episodicId, userId)
  },
  /** The departments in which the user has rights in the show. */
  async listByEpisodicIdAndUserId(episodicId: number, userId: number): Promise<readonly Department[]> {
    const permissions = await departments.getDepartmentPermissions(episodicId, userId)
    return permissions ? DEPARTMENTS.filter(({ abbrev }) => permissions[abbrev]) : []
  },
}
