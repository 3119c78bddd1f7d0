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
  URL.revokeObjectURL(file.url)
  // An error page, sent with status 200.
  if (/html|json/.test(file.blob.type))
    throw new Error('图片下载失败')
  // Albums recognise a picture by its type, but some file stores send none, or "application/octet-stream".
  const type = file.blob.type.startsWith('image/') ? file.blob.type : 'image/jpeg'
  const picture = new Blob([file.blob], { type })
  if (platform() === 'web')
    return offer(URL.createObjectURL(picture), `${Date.now()}.${type.split(/\W/)[1]}`)
  await (await import('./in-package')).savePhoto(picture)
}
