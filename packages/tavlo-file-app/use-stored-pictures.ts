import type { Ref } from 'vue'
import { choosePictures } from '@kit/files'
import { computed } from 'vue'
import { splitIds, withId } from './id-list'
import { readPictures, storePictures } from './store-pictures'

/** The pictures of a field that holds their stored file ids joined by ",". `add` and `replace` let the user choose one. */
export function useStoredPictures(value: Ref<string | undefined>, emit: (event: 'update', value: string) => void, count = Infinity) {
  const ids = computed(() => splitIds(value.value))

  function report(list: string[]) {
    const text = list.join(',')
    if (text === (value.value ?? ''))
      return
    value.value = text
    emit('update', text)
  }

  /** Adds an uploaded picture to those that the field holds by now: the form may have loaded again during the upload. */
  const keep = (id: string) => report(withId(ids.value, id, count))

  /** Lets the user choose a picture; answers its id once it is stored. */
  async function store() {
    let stored = ''
    await storePictures(readPictures(await choosePictures({ count: 1 })), id => stored = id, { named: true })
    return stored
  }

  async function add() {
    const id = await store()
    if (id)
      keep(id)
    return id
  }

  /** The last picture gives way while its successor is chosen, and comes back when there is none in the end. */
  async function replace() {
    const former = ids.value
    const others = former.slice(0, -1)
    // The phone opens its chooser only in the tap itself, so it comes first.
    const storing = store()
    report(others)
    const id = await storing
    report(id ? withId(others, id, count) : former)
  }

  function remove(id: string) {
    report(ids.value.filter(other => other !== id))
  }

  return { ids, keep, add, replace, remove }
}
