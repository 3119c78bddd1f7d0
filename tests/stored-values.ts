import type { Service } from '@proto/runtime'
import { identityNumber } from '@platform/identity-number'
import { expect, fill, it, platform, press, signIn, top } from './app'

/**
 * Values for the records that these tests open in a form. Another client of the services may have stored data that the app's own forms
 * would not send, such as very long texts.
 */
export const id = '00000000-0000-4000-8000-000000000001'
export const uuid = { value: id }
export const long = '苹果和花椒。'.repeat(300)
export const idCard = identityNumber('990121', '19850312', 123)

export interface StoredCase {
  as: string
  /** The route and query of the form, or of the page on which the button `edit` opens the form. */
  route: string
  service: Service
  /** The method that loads the record, and its reply in the test. */
  read: [method: string, reply: object]
  /** The button that opens the form, if `route` shows the record first. */
  edit?: string
  /** The button that saves, the method that it calls, and the service of that method if it differs from `service`. */
  save: [button: string, method: string, service?: Service]
  /** The labels of the text fields that may be empty. */
  optional?: string[]
  /** The expected request of `save`, if its fields differ from those of the reply in `read`. */
  sent?: object
}

/** Counts the values in a request that are not empty. */
function countValues(request: unknown): number {
  return request && typeof request === 'object' ? Object.values(request).reduce((sum, value) => sum + countValues(value), 0) : Number(!!request)
}

/**
 * Tests that each form sends unusual stored values back unchanged if the user saves it without an edit, and that it does not send the
 * texts that the user removes from the fields `optional`: `testStored({ 'a job': { as, route, service, read, save } })`.
 */
export function testStored(forms: Record<string, StoredCase>) {
  for (const [name, { as, route, service, read: [find, stored], edit, save: [button, method, saver = service], optional, sent = stored }] of Object.entries(forms)) {
    it(`the form for ${name} sends stored values back unchanged if the user edits nothing`, async ({ page, allowedErrors }) => {
      // The platform does not have this record, so saving it and loading its pictures fail.
      allowedErrors.push(/Failed to load resource|RpcError/)
      platform.answer(service, { [find]: () => stored })
      async function open() {
        await signIn(page, as, route)
        if (edit)
          await top(page).getByRole('button', { name: edit }).first().click()
      }
      await open()
      await press(page, button)
      await expect.poll(() => platform.lastRequest(saver, method)).toMatchObject(sent)
      if (!optional)
        return

      const count = countValues(platform.lastRequest(saver, method))
      await open()
      await fill(page, Object.fromEntries(optional.map(label => [label, ''])))
      await press(page, button)
      await expect.poll(() => countValues(platform.lastRequest(saver, method))).toBe(count - optional.length)
    })
  }
}
