/*
 * Requests the SMS through the client of `tavlo-nb-app`, not this package's.
 */
import { appPromiseClient } from '@packages/tavlo-nb-app/clients'
import { SendPhoneSmsReq } from '@proto/nbapp'

export const sendCode = (phone: string) => appPromiseClient.sendPhoneSms(SendPhoneSmsReq.from({ phone }))
