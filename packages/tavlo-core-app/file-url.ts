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
