import { XyFiles } from '@proto/xyloan/application'

/** A picture of a document: one from the services has a `fileId`, one uploaded on this visit an `id`. */
export interface LoanFile {
  fileCategory: string
  fileUrl: string
  fileName: string
  fileId?: { value: string }
  id?: string
}

/** An entry of `loanFile`. */
export interface FileKind {
  category: string
  text: string
}

export const idOfFile = (file: LoanFile) => file.id || file.fileId?.value || file.fileUrl

let lastId = 0

/** The record of a picture that has just been stored under this path. */
export function uploadedFile(fileCategory: string, fileUrl: string): LoanFile {
  // Two uploads may end in the same millisecond.
  lastId = Math.max(Date.now(), lastId + 1)
  return { fileCategory, fileUrl, fileName: fileUrl.split('/').pop()!.slice(0, -4), id: String(lastId) }
}

/** For a request: a new upload goes with an empty id. */
export function toXyFiles(files: LoanFile[]) {
  return XyFiles.from({ listList: files.map(({ fileId, fileUrl, fileCategory, fileName }) => ({ fileId: fileId?.value ?? '', fileUrl, fileCategory, fileName })) })
}

/** Whether all the pictures that were sent are stored. */
export function holdsFiles(stored: Pick<LoanFile, 'fileCategory' | 'fileUrl'>[] = [], sent: LoanFile[] = []) {
  return sent.every(({ fileCategory, fileUrl }) => stored.some(file => file.fileUrl === fileUrl && file.fileCategory === fileCategory))
}

/** For the pages that only add to what is stored. */
export const newUploads = (files: LoanFile[]) => files.filter(file => file.id && !file.fileId?.value)
