import { offer } from './offer'
import { download } from './transfer'

/** Saves a picture; in a browser it lands among the downloads. */
export async function saveToAlbum(url: string) {
  const file = await download(url)
  if (!file.url)
    throw new Error('图片下载失败')
  offer(file.url, `${Date.now()}.${file.blob.type.split('/')[1] ?? 'jpg'}`)
}
