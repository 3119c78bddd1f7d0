import { openOverlay } from '@kit/messages'
import ImageCropper from './components/ImageCropper.vue'

export interface CropFrame {
  /** The frame on the screen, in px. */
  rectW: number
  rectH: number
  /** What the picture that comes out fits into, in pixels. It keeps the frame's proportions. */
  destW: number
  destH: number
  fileT?: 'png' | 'jpg'
}

/** Lets the user cut a picture to a fixed frame; undefined when he leaves it. */
export function cropPicture(picture: File, frame: CropFrame, title = '') {
  return openOverlay<File>(ImageCropper, { picture, title, ...frame })
}

/** One after the other, until the user leaves one. */
export async function* cropPictures(pictures: File[], frame: CropFrame) {
  for (const [at, picture] of pictures.entries()) {
    const cut = await cropPicture(picture, frame, pictures.length > 1 ? `第 ${at + 1} 张，共 ${pictures.length} 张` : '')
    if (!cut)
      return
    yield cut
  }
}
