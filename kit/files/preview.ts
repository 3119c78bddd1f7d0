import { ImagePreview } from 'vant/es/image-preview'
import { openOverlay } from '../messages/overlay'
import 'vant/es/image-preview/style'

/** Shows the pictures full screen, starting with the one at `index`. */
export async function previewPictures(urls: string[], index = 0) {
  await openOverlay(ImagePreview, { images: urls, startPosition: index, closeable: true })
}
