import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { LandDetailMessReq } from '@proto/zara'

/** All that the register holds about a parcel. */
export const findParcel = (landId: string) => zaraPromiseClient.findLandDetailMess(LandDetailMessReq.from({ landId }))
