import { Vendor } from '../../entities/people'
import { startTransaction } from '../../database'
import { listForEpisodic } from '../lists'
import { createdBy } from '../../entities/stamps'

type VendorFields = Pick<Vendor, 'name' | 'cm' | 'pr' | 'set'>

export const vendorService = {
  getVendorsForEpisodic: (episodicId: number) => listForEpisodic(Vendor, episodicId),

  /** Adds a vendor to the show. */
  create: (userId: number, fields: Partial<VendorFields>, episodicId: number) =>
    startTransaction((manager) =>
      manager.save(new Vendor({ ...fields, episodic_id: episodicId, ...createdBy(userId) })),
    ),
}
