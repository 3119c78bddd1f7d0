// Phones with little memory end the app while the camera is open. The app then starts anew, with empty forms. So the texts of the
// page are stored while the user takes a photo. After a restart, the fields of this page get them back.
import { inject, onBeforeUnmount, onMounted } from 'vue'
import { pageKey } from '../pages/page-hooks'
import { stack } from '../pages/pages'
import { storage } from '../storage'

interface TypedText { url: string, field: string, text: string }

const key = 'typedTexts'
const lifetime = 10 * 60_000

/** Return what the user has typed into each mounted field. */
const fields = new Set<() => TypedText>()

/** The texts from before the restart that no field has got back yet. */
const lost: { until: number, texts: TypedText[] } = storage.get(key) || { until: 0, texts: [] }
storage.remove(key)

const isPrivate = (text: string) => /(?:\d[ -]?){15}/.test(text)
let storeCount = 0

/** Stores the texts of the top page. Call the returned function when the app has survived. */
export function storeTypedTexts() {
  const page = stack.top.value?.url
  const texts = Array.from(fields, typed => typed())
    // Don't store identity and card numbers.
    .filter(({ url, field, text }) => url === page && text && !isPrivate(field) && !isPrivate(text))
  storage.set(key, { until: Date.now() + lifetime, texts })
  const count = ++storeCount
  // If the user is taking another photo by now, the texts are still needed.
  return () => count === storeCount && storage.remove(key)
}

/**
 * Called by each text field. `name` returns what tells the field from the others of its page. `typed` returns the user's text, "" if
 * the field has only a stored value; `type` enters a text again.
 */
export function surviveRestart(name: () => string, typed: () => string, type: (text: string) => void) {
  const url = inject(pageKey, undefined)?.url
  if (!url)
    return
  const own = () => ({ url, field: name(), text: typed() })
  fields.add(own)
  onBeforeUnmount(() => fields.delete(own))
  onMounted(() => {
    const at = lost.texts.findIndex(text => text.url === url && text.field === name())
    if (at >= 0 && Date.now() < lost.until)
      type(lost.texts.splice(at, 1)[0]!.text)
  })
}
