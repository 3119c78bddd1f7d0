import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { LandDetailMessReq } from '@proto/zara'

/** Loads the details of a parcel. */
export const findParcel = (landId: string) => zaraPromiseClient.findLandDetailMess(LandDetailMessReq.from({ landId }))
