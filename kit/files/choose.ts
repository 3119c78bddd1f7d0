import { chooseOne } from '../messages/choose-one'
import { toast } from '../messages/feedback'
import { shrink } from './shrink'

interface PictureOptions {
  /** The maximum number of pictures to return; unlimited by default. The user is told if they have selected more. */
  count?: number
  source?: 'camera' | 'album'
  /** The longest side in px. Larger pictures are scaled down; all are turned upright and converted to JPEG. */
  maxSide?: number
}

const sources = [{ name: '拍照', source: 'camera' }, { name: '从相册选择', source: 'album' }] as const

/** Pictures from the camera or the album; [] if the user cancels. */
export async function choosePictures({ count = Infinity, source, maxSide }: PictureOptions = {}) {
  // The file picker of Android offers only the album, others also the camera: ask the user first.
  if (!source && /Android/.test(navigator.userAgent)) {
    source = (await chooseOne([...sources]))?.source
    if (!source)
      return []
  }
  const chosen = await pick({ accept: 'image/*', multiple: count > 1, capture: source === 'camera' })
  const pictures = chosen.slice(0, count)
  if (chosen.length > count)
    toast(`最多还能添加 ${count} 张图片，后面的 ${chosen.length - count} 张没有添加`, { duration: 4000 })
  if (maxSide) {
    // Convert one picture after the other: a cheap phone has no memory for several large ones at once.
    for (const [index, picture] of pictures.entries())
      pictures[index] = await shrink(picture, maxSide)
  }
  return pictures
}

/** Lets the user select one file, of any type or of the MIME types and extensions in `accept`; undefined if they cancel. */
export async function chooseFile(accept = '') {
  const [file] = await pick({ accept })
  return file as File | undefined
}

let cancelOpenPicker = () => {}

function pick({ accept = '', multiple = false, capture = false }) {
  cancelOpenPicker()
  return new Promise<File[]>((resolve) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple, hidden: true })
    input.toggleAttribute('capture', capture)

    function finish() {
      removeEventListener('pointerdown', finishSoon, true)
      input.remove()
      resolve([...input.files ?? []])
    }
    // Old phones fire no event when the picker is cancelled, so the next touch of the page ends the wait.
    function finishSoon() {
      setTimeout(finish, 1000)
    }
    setTimeout(() => input.isConnected && addEventListener('pointerdown', finishSoon, true), 1000)

    input.addEventListener('change', finish)
    input.addEventListener('cancel', finish)
    cancelOpenPicker = finish
    // Some phones lose the selected files if the input is not in the document.
    document.body.append(input)
    input.click()
  })
}
