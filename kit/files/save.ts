import { platform } from '../device/platform'
import { offer } from './offer'
import { download } from './transfer'

/** Saves a picture in the phone's album. A browser saves it as a download. */
export async function saveToAlbum(url: string) {
  const file = await download(url)
  if (!file.url)
    throw new Error('图片下载失败')
  await saveDownloaded(file)
}

/** Like `saveToAlbum`, for a picture that `download` has already loaded. */
export async function saveDownloaded(file: { url: string, blob: Blob }) {
  if (platform() === 'web')
    return offer(file.url, `${Date.now()}.${file.blob.type.split('/')[1] ?? 'jpg'}`)
  URL.revokeObjectURL(file.url)
  await (await import('./in-package')).savePhoto(file.blob)
}
