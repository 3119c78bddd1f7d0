import { openOverlay } from '@kit/messages'
import ImageCropper from './components/ImageCropper.vue'

export interface CropFrame {
  /** The width and height of the crop frame on the screen, in px. */
  rectW: number
  rectH: number
  /** The maximum width and height of the cropped picture, in px. The picture keeps the proportions of the frame. */
  destW: number
  destH: number
  fileT?: 'png' | 'jpg'
}

/** Lets the user crop a picture. Returns undefined if they cancel. */
export function cropPicture(picture: File, frame: CropFrame, title = '') {
  return openOverlay<File>(ImageCropper, { picture, title, ...frame })
}

/** Lets the user crop several pictures, one after the other, until they cancel. */
export async function* cropPictures(pictures: File[], frame: CropFrame) {
  for (const [at, picture] of pictures.entries()) {
    const cut = await cropPicture(picture, frame, pictures.length > 1 ? `第 ${at + 1} 张，共 ${pictures.length} 张` : '')
    if (!cut)
      return
    yield cut
  }
}
