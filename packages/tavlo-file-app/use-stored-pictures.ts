import type { Ref } from 'vue'
import { choosePictures } from '@kit/files'
import { computed } from 'vue'
import { splitIds, withId } from './id-list'
import { readPictures, storePictures } from './store-pictures'

/** The pictures of a field whose value is file ids joined by ",". `add` and `replace` let the user choose a picture. */
export function useStoredPictures(
  value: Ref<string | undefined>,
  emit: (event: 'update', value: string) => void,
  count = Infinity,
) {
  const ids = computed(() => splitIds(value.value))

  function report(list: string[]) {
    const text = list.join(',')
    if (text === ids.value.join(','))
      return
    value.value = text
    emit('update', text)
  }

  /** Adds uploaded pictures to the field. Reads its value only now: the form may have reloaded it during the upload. */
  const keep = (stored: string[]) => report(stored.reduce((list, id) => withId(list, id, count), ids.value))

  /** Lets the user choose a picture and uploads it. Returns its id; "" if none was stored. */
  async function store() {
    const [id = ''] = await storePictures(readPictures(await choosePictures({ count: 1 })), { named: true })
    return id
  }

  async function add() {
    const id = await store()
    if (id)
      keep([id])
    return id
  }

  // The user can tap the portrait again before the phone hands over the first picture. Both then arrive in any order.
  let taps = 0
  let openChoices = 0
  /** The pictures to show once the choice has ended, and the number of the tap that led to the last one. */
  let kept: string[] = []
  let keptTap = 0

  /** Replaces the last picture: removes it while the user chooses another, and restores it if no new one is stored. */
  async function replace() {
    const tap = ++taps
    if (!openChoices++)
      kept = ids.value
    // Call this first: browsers open the file chooser only directly after a tap.
    const upload = store()
    report(kept.slice(0, -1))
    const id = await upload.finally(() => openChoices--)
    if (id && tap > keptTap) {
      kept = withId(kept.slice(0, -1), id, count)
      keptTap = tap
    }
    report(kept)
  }

  function remove(id: string) {
    report(ids.value.filter(other => other !== id))
  }

  return { ids, keep, add, replace, remove }
}
