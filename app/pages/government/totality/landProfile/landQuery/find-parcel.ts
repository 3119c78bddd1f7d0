/*
 * Requests the details of one parcel, without converting the reply.
 */
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { LandDetailMessReq } from '@proto/zara'

export const findParcel = (landId: string) => zaraPromiseClient.findLandDetailMess(LandDetailMessReq.from({ landId }))
