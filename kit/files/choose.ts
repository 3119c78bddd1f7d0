import { storeTypedTexts } from '../forms/typed-texts'
import { chooseOne } from '../messages/choose-one'
import { toast } from '../messages/feedback'
import { noteLeaving } from '../pages/pages'

const sources = [{ name: '拍照', source: 'camera' }, { name: '从相册选择', source: 'album' }] as const

/**
 * Lets the user take or select pictures. Returns [] if they cancel.
 * `count`: the maximum number of pictures to return; unlimited by default. The user is told if they have selected more.
 */
export async function choosePictures({ count = Infinity } = {}) {
  let source: 'camera' | 'album' | undefined
  // On Android, let the user choose between camera and album first: the file picker there offers only the album.
  if (/Android/.test(navigator.userAgent)) {
    source = (await chooseOne([...sources]))?.source
    if (!source)
      return []
  }
  const chosen = await pick({ accept: 'image/*', multiple: count > 1, capture: source === 'camera' })
  if (chosen.length > count)
    toast(`最多还能添加 ${count} 张图片，后面的 ${chosen.length - count} 张没有添加`, { duration: 4000 })
  return chosen.slice(0, count)
}

/** Lets the user select one file. `accept` is as in `<input accept="video/*">`. Returns undefined if they cancel. */
export async function chooseFile(accept = '') {
  const [file] = await pick({ accept })
  return file as File | undefined
}

/** Returns [] if the user cancels, or opens another page before the phone hands over the files. */
function pick({ accept = '', multiple = false, capture = false }) {
  const hasLeft = noteLeaving()
  const removeTypedTexts = storeTypedTexts()
  return new Promise<File[]>((resolve) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple, hidden: true })
    input.toggleAttribute('capture', capture)

    function finish() {
      removeEventListener('pointerdown', finishSoon, true)
      input.remove()
      removeTypedTexts()
      resolve(hasLeft() ? [] : [...input.files ?? []])
    }
    // Old phones fire no event when the picker is cancelled, so the next touch of the page ends the wait. But an iPhone
    // may hand over the files only some seconds after its album has closed: leave it time.
    function finishSoon() {
      setTimeout(finish, 30_000)
    }
    setTimeout(() => input.isConnected && addEventListener('pointerdown', finishSoon, true), 1000)

    input.addEventListener('change', finish)
    input.addEventListener('cancel', finish)
    // Add the input to the document: otherwise some phones lose the selected files.
    document.body.append(input)
    input.click()
  })
}
