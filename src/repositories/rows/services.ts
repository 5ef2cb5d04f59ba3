import { getCustomRepository, type RepositoryClass, startTransaction } from '../../database'

type Work = (...values: never[]) => Promise<unknown>

/** The reading method of the repository as a service: the same arguments, the same answer. */
export function read<R extends Record<M, Work>, M extends string>(Repository: RepositoryClass<R>, method: M): R[M] {
  const run = async (...values: never[]) => (await getCustomRepository(Repository))[method](...values)
  return run as R[M]
}

/** The same for a method that writes: each call is a transaction of its own. */
export function write<R extends Record<M, Work>, M extends string>(Repository: RepositoryClass<R>, method: M): R[M] {
  const run = (...values: never[]) => startTransaction((manager) => new Repository(manager)[method](...values))
  return run as R[M]
}
