import { XyFiles } from '@proto/xyloan/application'

/** A picture of a document. A stored one has a `fileId`, a new upload has an `id`. */
export interface LoanFile {
  fileCategory: string
  fileUrl: string
  fileName: string
  fileId?: { value: string }
  id?: string
}

/** A kind of document, such as the business licence (营业执照): its code, and the name that the app shows. */
export interface FileKind {
  category: string
  text: string
}

export const idOfFile = (file: LoanFile) => file.id || file.fileId?.value || file.fileUrl

let lastId = 0

/** The record for a picture that was just uploaded to `fileUrl`. */
export function uploadedFile(fileCategory: string, fileUrl: string): LoanFile {
  // Two uploads may end in the same millisecond: give them different ids.
  lastId = Math.max(Date.now(), lastId + 1)
  return { fileCategory, fileUrl, fileName: fileUrl.split('/').pop()!.slice(0, -4), id: String(lastId) }
}

/** Converts files for a request. A new upload is sent with an empty id. */
export function toXyFiles(files: LoanFile[]) {
  return XyFiles.from({
    listList: files.map(({ fileId, fileUrl, fileCategory, fileName }) => ({
      fileId: fileId?.value ?? '',
      fileUrl,
      fileCategory,
      fileName,
    })),
  })
}

/** Whether all the pictures that were sent are stored. */
export function holdsFiles(stored: Pick<LoanFile, 'fileCategory' | 'fileUrl'>[] = [], sent: LoanFile[] = []) {
  return sent.every(({ fileCategory, fileUrl }) =>
    stored.some(file => file.fileUrl === fileUrl && file.fileCategory === fileCategory),
  )
}

/** The files that are not stored yet, for pages that send only those. */
export const newUploads = (files: LoanFile[]) => files.filter(file => file.id && !file.fileId?.value)

/**
 * The question before a proof is sent without a picture. The user may have forgotten the picture, or the second tap of
 * a double tap on the page below may have hit "提交".
 */
export const askIfNoPicture = (files: LoanFile[]) => files.length ? undefined : '没有添加图片，仍要提交吗？'
