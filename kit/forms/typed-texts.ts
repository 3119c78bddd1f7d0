// Phones with little memory end the app while the camera is open. The app then starts anew, with empty forms. So the
// texts of the page are stored while the user takes a photo. After a restart, the fields of this page get them back.
// Browsers and iPhones reload the page by themselves, but Android's package starts at its home page, which then
// calls `reopenForm`.
// Choices, dates, pictures and long numbers are not stored: a message tells the user to check them.
import { inject, onBeforeUnmount, onMounted, watch } from 'vue'
import { toast } from '../messages/feedback'
import { pageKey } from '../pages/page-hooks'
import { stack } from '../pages/pages'
import { storage } from '../storage'

/** `text` is undefined if the user has typed nothing. */
interface FieldText { url: string, field: string, text?: string }

const key = 'typedTexts'
const lifetime = 10 * 60_000

/** Return the text of each mounted field. */
const fields = new Set<() => FieldText>()

/** From before the restart: the URLs of the page below the form and of the form, and texts not yet back in a field. */
const beforeRestart: { until: number, pages: string[], texts: FieldText[] } = storage.get(key) || {
  until: 0,
  pages: [],
  texts: [],
}
// Keep the stored texts until a page has opened. Without a connection the first page fails to open, and the user's next
// try reloads the app.
watch(stack.top, page => page?.component && storage.remove(key))

/** Whether the message about the restart was shown: the first field of the form shows it. */
let isUserTold = false

/** Removes identity and card numbers, which are not stored. */
const withoutNumbers = (text: string) => text.replace(/(?:\d[ -]?){15,}/g, '')
let storeCount = 0

/** Stores the texts of the top page. Call the returned function when the app has survived. */
export function storeTypedTexts() {
  const page = stack.top.value?.url
  const texts = Array.from(fields, textOf => textOf())
    .filter(({ url }) => url === page)
    // An empty text makes the user enter the number again. Without it, the field would keep somebody else's number.
    .map(({ text, ...field }) => ({ ...field, text: text && withoutNumbers(text) !== text ? '' : text }))
  storage.set(key, { until: Date.now() + lifetime, pages: stack.topUrls(), texts })
  const count = ++storeCount
  // If the user is taking another photo by now, the texts are still needed.
  return () => count === storeCount && storage.remove(key)
}

/** Returns to the form on which the phone ended the app, or to the page below if the form needs private parameters. */
export async function reopenForm() {
  if (Date.now() < beforeRestart.until)
    await stack.reopen(beforeRestart.pages.splice(0))
}

/**
 * Called by each text field. `name` returns what tells the field from the others of its page. Fields with the same
 * name, as of two cars of the same value, are told apart by their order. `typed` returns the user's text, or undefined
 * if they have typed nothing. `type` enters a text again.
 */
export function surviveRestart(name: () => string, typed: () => string | undefined, type: (text: string) => void) {
  const url = inject(pageKey, undefined)?.url
  if (!url)
    return
  const field = () => withoutNumbers(name())
  const own = () => ({ url, field: field(), text: typed() })
  fields.add(own)
  onBeforeUnmount(() => fields.delete(own))

  function restore() {
    const { until, texts } = beforeRestart
    const at = texts.findIndex(stored => stored.url === url && stored.field === field())
    const [stored] = at >= 0 && Date.now() < until ? texts.splice(at, 1) : []
    if (stored && !isUserTold) {
      isUserTold = true
      toast('手机在选择图片时关闭了本应用，请重新核对证件号码、选项、日期和图片', { duration: 6000 })
    }
    if (stored?.text !== undefined)
      type(stored.text)
  }
  onMounted(restore)
  // The stored value, which is part of the name, may arrive only later.
  watch(field, restore, { flush: 'post' })
}
