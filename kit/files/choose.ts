import { chooseOne } from '../messages/choose-one'
import { toast } from '../messages/feedback'
import { shrink } from './shrink'

interface PictureOptions {
  /** The most pictures that are answered: any number without it. The user is told when he has chosen more. */
  count?: number
  source?: 'camera' | 'album'
  /** Longest side in pixels: larger pictures are turned upright, scaled down and become JPEG. */
  maxSide?: number
}

const sources = [{ name: '拍照', source: 'camera' }, { name: '从相册选择', source: 'album' }] as const

/** Pictures from the camera or the album; [] when the user chose none. */
export async function choosePictures({ count = Infinity, source, maxSide }: PictureOptions = {}) {
  // Android opens only the album where others offer both.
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
    // One after the other: a cheap phone has no room for several large pictures at once.
    for (const [index, picture] of pictures.entries())
      pictures[index] = await shrink(picture, maxSide)
  }
  return pictures
}

/** One file, of any kind or of the MIME types and extensions in `accept`; undefined when the user chose none. */
export async function chooseFile(accept = '') {
  const [file] = await pick({ accept })
  return file as File | undefined
}

let dropOpenChoice = () => {}

function pick({ accept = '', multiple = false, capture = false }) {
  dropOpenChoice()
  return new Promise<File[]>((resolve) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple, hidden: true })
    input.toggleAttribute('capture', capture)

    function finish() {
      removeEventListener('pointerdown', finishSoon, true)
      input.remove()
      resolve([...input.files ?? []])
    }
    // Old phones do not tell that the picker was closed without a choice, but the next touch of the page does.
    function finishSoon() {
      setTimeout(finish, 1000)
    }
    setTimeout(() => input.isConnected && addEventListener('pointerdown', finishSoon, true), 1000)

    input.addEventListener('change', finish)
    input.addEventListener('cancel', finish)
    dropOpenChoice = finish
    // Some phones lose the choice when the input is not in the page.
    document.body.append(input)
    input.click()
  })
}
