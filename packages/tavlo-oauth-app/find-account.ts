import { logError } from '@kit/log'
import { StringValue } from '@proto/types'
import { oauthClient } from './clients'

/** Whether a number has an account; undefined when the service cannot say. */
export async function findAccount(phone: string): Promise<boolean | undefined> {
  try {
    return (await oauthClient.findPhoneIsExist(StringValue.of(phone))).getValue()
  }
  catch (e) {
    logError(e)
  }
}
