import { Vendor } from '../../entities/people'
import { startTransaction } from '../../database'
import { listForEpisodic } from '../lists'
import { addRow } from '../rows'

type VendorFields = Pick<Vendor, 'name' | 'cm' | 'pr' | 'set'>

export const vendorService = {
  getVendorsForEpisodic: (episodicId: number) => listForEpisodic(Vendor, episodicId),

  create: (userId: number, fields: Partial<VendorFields>, episodicId: number) =>
    startTransaction((manager) => addRow(manager, Vendor, { ...fields, episodic_id: episodicId }, userId)),
}
