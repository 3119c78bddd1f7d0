import { logError } from '@kit/log'
import { StringValue } from '@proto/types'
import { oauthClient } from './clients'

/** Whether a phone number has an account. Undefined if the request fails. */
export async function findAccount(phone: string): Promise<boolean | undefined> {
  try {
    return (await oauthClient.findPhoneIsExist(StringValue.of(phone))).getValue()
  }
  catch (e) {
    logError(e)
  }
}
