/** What the commands of the sync need of the local database. */
export { departments, episodics, productions } from '../repositories/shows'
export { forgetUnanswered, getUpdatedData, getUpdatedDataCounts } from './upload/changeSet'
export { episodicLastSync, permsLastSync, refLastSync } from './lastSync'
export { remoteWipe } from './user/remoteWipe'
export { loadEpisodic, savePerms, saveServerIds } from './syncService'
export { createUserFromLogin, getUser } from './user/users'
