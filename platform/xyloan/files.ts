import type { XyFiles } from '@proto/xyloan/application'
import type { User } from '../users'
import type { Id, Item } from './records'
import { itemFiles } from './records'

/** The record of an item that files belong to: the item itself, an asset, a review, a drawdown … */
interface Owner { item: Item, id: Id, user: User }

interface File { fileCategory: string, fileUrl: string }

/** Forms send stored files again without their ids. */
const isSame = (a: File, b: File) => a.fileCategory === b.fileCategory && a.fileUrl === b.fileUrl

/** The files of a record, as an XyFiles; of these categories only, if any are named. */
export function filesOf(id: Id, ...kinds: { category: string }[]) {
  const own = id?.value ? itemFiles.where({ fileTableId: id }).all : []
  return { listList: own.filter(file => !kinds.length || kinds.some(kind => kind.category === file.fileCategory)) }
}

/** Gives a record those of the files that it does not have yet. */
export function addFiles({ item, id, user }: Owner, files?: XyFiles.AsObject) {
  for (const { fileCategory, fileUrl, fileName } of files?.listList ?? []) {
    if (fileUrl && !filesOf(id).listList.some(stored => isSame(stored, { fileCategory, fileUrl })))
      itemFiles.add({ fileCategory, fileUrl, fileName, fileTableId: id, itemId: item.itemId, userId: { value: user.userId }, userName: user.realName })
  }
}

/** Leaves a record exactly these files; those that it had keep their ids. */
export function replaceFiles(owner: Owner, files?: XyFiles.AsObject) {
  const gone = filesOf(owner.id).listList.filter(stored => !files?.listList.some(file => isSame(file, stored)))
  itemFiles.delete(gone.map(file => file.fileId))
  addFiles(owner, files)
}

export const deleteFilesOf = (id: Id) => itemFiles.delete(filesOf(id).listList.map(file => file.fileId))
