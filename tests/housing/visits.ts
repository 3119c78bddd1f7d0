/*
 * Supplies the IDs that four house pages take from their query. They are read from the stored rows
 * at the time of the visit; `recordEdit` gets a wish in state `1`.
 */
import type { Visits } from '../visits'
import { leases, offers, wishes } from '@platform/fls/housing'

export default {
  '/pages/houseManage/leaseDetail': { query: () => ({ id: offers.all.at(-1)!.homeSupplyId }) },
  '/pages/houseManage/rentDetail': { query: () => ({ id: wishes.all.at(-1)!.homeDemandId }) },
  '/pages/houseManage/leaseEdit': { query: () => ({ id: leases.all[0]!.relationId, recordId: leases.all[0]!.recordId }) },
  '/pages/houseManage/recordEdit': { query: () => ({ id: wishes.where({ roomState: '1' }).all[0]!.homeDemandId }) },
} satisfies Visits
