import { config } from './config'

/** The address of a stored file, or of its thumbnail of a width; a full address stays as it is. */
export function fileUrl(id: string | undefined, width?: number): string {
  if (!id)
    return ''
  return /^(?:https?|blob|data):/.test(id) ? id : `${config.uploadFileBaseUrl}${id}${width ? `?width=${width}` : ''}`
}

/** The address of a picture stored under a path by the content and village services. */
export function previewUrl(path: string | undefined, width?: number): string {
  if (!path)
    return ''
  return `${config.fileBaseUrl}/private/preview/${path.replace(/^\/+/, '')}${width ? `?width=${width}` : ''}`
}

/** The addresses of a field that holds file ids joined by ",". */
export function fileUrls(ids: string | undefined, width?: number): string[] {
  return (ids ?? '').split(',').filter(Boolean).map(id => fileUrl(id, width))
}

/** The address of such a field's first picture, "" without one. */
export const coverUrl = (ids: string | undefined, width?: number) => fileUrls(ids, width)[0] ?? ''

/** The same, resized in the way that market and shop ask for. */
export function thumbUrl(ids: string | undefined, width: number, height?: number): string {
  const url = coverUrl(ids, width)
  return url.endsWith(`?width=${width}`) ? `${url}${height ? `&height=${height}` : ''}&thumbType=resize` : url
}
