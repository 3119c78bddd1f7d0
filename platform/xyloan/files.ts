import type { XyFiles } from '@proto/xyloan/application'
import type { User } from '../users'
import type { Id, Item } from './records'
import { itemFiles } from './records'

/**
 * A record with files, such as an asset or a review: its `id`, the loan application (`item`) that it belongs to, and
 * the `user` who adds the files.
 */
interface Owner { item: Item, id: Id, user: User }

interface File { fileCategory: string, fileUrl: string }

/** Compares files without their ids, because some forms send stored files again without ids. */
const isSame = (a: File, b: File) => a.fileCategory === b.fileCategory && a.fileUrl === b.fileUrl

/** Returns the files of a record as an `XyFiles` message: those of the given categories, or all if none is given. */
export function filesOf(id: Id, ...kinds: { category: string }[]) {
  const own = id?.value ? itemFiles.where({ fileTableId: id }).all : []
  return { listList: own.filter(file => !kinds.length || kinds.some(kind => kind.category === file.fileCategory)) }
}

/** Adds files to a record. Skips those that it already has. */
export function addFiles({ item, id, user }: Owner, files?: XyFiles.AsObject) {
  for (const { fileCategory, fileUrl, fileName } of files?.listList ?? []) {
    if (fileUrl && !filesOf(id).listList.some(stored => isSame(stored, { fileCategory, fileUrl }))) {
      itemFiles.add({
        fileCategory,
        fileUrl,
        fileName,
        fileTableId: id,
        itemId: item.itemId,
        userId: { value: user.userId },
        userName: user.realName,
      })
    }
  }
}

/** Replaces the files of a record by the given ones. Given files that are already stored keep their ids. */
export function replaceFiles(owner: Owner, files?: XyFiles.AsObject) {
  const gone = filesOf(owner.id).listList.filter(stored => !files?.listList.some(file => isSame(file, stored)))
  itemFiles.delete(gone.map(file => file.fileId))
  addFiles(owner, files)
}

export const deleteFilesOf = (id: Id) => itemFiles.delete(filesOf(id).listList.map(file => file.fileId))
