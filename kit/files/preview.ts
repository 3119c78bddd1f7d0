import { openOverlay } from '../overlay'

/** Shows the pictures full screen, beginning with the one at `index`. */
export async function previewPictures(urls: string[], index = 0) {
  const [{ ImagePreview }] = await Promise.all([import('vant/es/image-preview'), import('vant/es/image-preview/style')])
  await openOverlay(ImagePreview, { images: urls, startPosition: index, closeable: true })
}
