import type { Service } from '@proto/runtime'
import { identityNumber } from '@platform/identity-number'
import { expect, it, platform, press, signIn, top } from './app'

/* Values as another client may have written them. */
export const id = '00000000-0000-4000-8000-000000000001'
export const uuid = { value: id }
export const long = '苹果和花椒。'.repeat(300)
export const idCard = identityNumber('990121', '19850312', 123)

export interface StoredCase {
  as: string
  /** The form, with the query. */
  route: string
  service: Service
  /** The method that reads the record, and its reply: values as another client may have written them. */
  read: [method: string, reply: object]
  /** Leads from the shown record to its form. */
  edit?: string
  /** The button that saves, and the method behind it, of another service where one is named. */
  save: [button: string, method: string, service?: Service]
  /** What comes back, where the request has it under other names than the reply. */
  sent?: object
}

/** Opens each form over awkward stored values and saves it untouched: `testStored({ 'a job': { as, route, service, read, save } })`. */
export function testStored(forms: Record<string, StoredCase>) {
  for (const [name, { as, route, service, read: [find, stored], edit, save: [button, method, saver = service], sent = stored }] of Object.entries(forms)) {
    it(`${name}: what nobody has touched goes back as it came`, async ({ page, allowedErrors }) => {
      // The platform has neither the record nor its pictures.
      allowedErrors.push(/Failed to load resource|RpcError/)
      platform.answer(service, { [find]: () => stored })
      await signIn(page, as, route)
      if (edit)
        await top(page).getByRole('button', { name: edit }).first().click()
      await press(page, button)
      await expect.poll(() => platform.lastRequest(saver, method)).toMatchObject(sent)
    })
  }
}
