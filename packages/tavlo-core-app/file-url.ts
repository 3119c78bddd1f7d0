import { config } from './config'

/** The URL of a stored file or, with a width, of its thumbnail. A full URL is returned unchanged. */
export function fileUrl(id: string | undefined, width?: number): string {
  if (!id)
    return ''
  return /^(?:https?|blob|data):/.test(id) ? id : `${config.uploadFileBaseUrl}${id}${width ? `?width=${width}` : ''}`
}

/** The URL of a picture stored under a path instead of an id, as for villages, village news and travel sites. */
export function previewUrl(path: string | undefined, width?: number): string {
  if (!path)
    return ''
  return `${config.fileBaseUrl}/private/preview/${path.replace(/^\/+/, '')}${width ? `?width=${width}` : ''}`
}

/** The URLs of the files in a field that contains ids joined by ",". */
export function fileUrls(ids: string | undefined, width?: number): string[] {
  return (ids ?? '').split(',').filter(Boolean).map(id => fileUrl(id, width))
}

/** The URL of the first file in a field that contains ids joined by ","; "" if the field is empty. */
export const coverUrl = (ids: string | undefined, width?: number) => fileUrls(ids, width)[0] ?? ''

/** Like `coverUrl`, with the resize parameters that the market and the shop use. */
export function thumbUrl(ids: string | undefined, width: number, height?: number): string {
  const url = coverUrl(ids, width)
  return url.endsWith(`?width=${width}`) ? `${url}${height ? `&height=${height}` : ''}&thumbType=resize` : url
}
