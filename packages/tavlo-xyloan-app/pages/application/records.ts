// Where the sections of an application are stored: four pairs of calls behind one face.
import type { Entry, Row } from '../../fields'
import { replyOf } from '@kit/data'
import { XySubjectAssetFileList, XySubjectManageFileList } from '@proto/xyloan/application'
import { XySubjectManage, XySubjectManageReq } from '@proto/xyloan/operating-data'
import { XySubjectAsset, XySubjectAssetReq } from '@proto/xyloan/subject-asset'
import { xyloanClient, xyloanExtraClient } from '../../clients'
import { toEntry, toRecord } from '../../fields'
import { toXyFiles } from '../../files'

/**
 * Sends the entries of a form. Where the reply was lost, those that were new may be stored by now, and are changed then.
 * `find` answers all that are stored.
 */
export function storeEntries<One extends Entry, Reply>(entries: One[], write: (entries: One[]) => Promise<Reply>, find: () => Promise<{ id: string }[]>) {
  // He may go on typing meanwhile.
  const sent: One[] = JSON.parse(JSON.stringify(entries))
  return replyOf(write(sent), async () => {
    const added = (await find()).filter(({ id }) => !sent.some(entry => entry.id === id))
    const known = sent.map(entry => entry.id ? entry : { ...entry, id: added.shift()?.id ?? '' })
    return known.every(({ id }) => id) ? write(known) : undefined
  })
}

export interface Records {
  rows: Row[]
  read: (subjectId: string) => Promise<Entry[]>
  write: (subjectId: string, entries: Entry[]) => Promise<unknown>
}

export type AssetRow = Row<keyof XySubjectAsset.AsObject>
type ManageRow = Row<keyof XySubjectManage.AsObject>

export function assetsWithFiles(assetType: string, rows: AssetRow[]): Records {
  return {
    rows,
    async read(subjectId) {
      const { listList } = (await xyloanExtraClient.findSubjectAssetFileList(XySubjectAssetReq.from({ subjectId, assetType }))).toObject()
      return listList.map(({ xysubjectasset, files }) => toEntry(rows, xysubjectasset, xysubjectasset?.assetId, files))
    },
    write: (subjectId, entries) => xyloanExtraClient.saveSubjectAsset(XySubjectAssetFileList.from({
      listList: entries.map(({ id, values, files, stored }) => ({ xysubjectasset: { ...toRecord(rows, values, stored), subjectId, assetId: id, assetType }, files: toXyFiles(files) })),
    })),
  }
}

export function plainAsset(assetType: string, rows: AssetRow[]): Records {
  return {
    rows,
    async read(subjectId) {
      const { resultsList } = (await xyloanClient.findXySubjectAssetList(XySubjectAssetReq.from({ subjectId, assetType }))).toObject()
      return resultsList.map(stored => toEntry(rows, stored, stored.assetId))
    },
    write: (subjectId, [{ id, values, stored }]) => xyloanClient.saveXySubjectAsset(XySubjectAsset.from({ ...toRecord(rows, values, stored), subjectId, assetId: id, assetType })),
  }
}

export function operatingDataWithFiles(manageType: string, rows: ManageRow[]): Records {
  return {
    rows,
    async read(subjectId) {
      const { listList } = (await xyloanExtraClient.findSubjectManageFileList(XySubjectManageReq.from({ subjectId, manageType }))).toObject()
      return listList.map(({ xysubjectmanage, files }) => toEntry(rows, xysubjectmanage, xysubjectmanage?.manageId, files))
    },
    write: (subjectId, [{ id, values, files, stored }]) => xyloanExtraClient.saveSubjectManageFileList(XySubjectManageFileList.from({
      listList: [{ xysubjectmanage: { ...toRecord(rows, values, stored), subjectId, manageId: id, manageType }, files: toXyFiles(files) }],
    })),
  }
}

export function operatingData(manageType: string, rows: ManageRow[]): Records {
  return {
    rows,
    async read(subjectId) {
      const { resultsList } = (await xyloanClient.findXySubjectManageList(XySubjectManageReq.from({ subjectId, manageType }))).toObject()
      return resultsList.map(stored => toEntry(rows, stored, stored.manageId))
    },
    write: (subjectId, [{ id, values, stored }]) => xyloanClient.saveXySubjectManage(XySubjectManage.from({ ...toRecord(rows, values, stored), subjectId, manageId: id, manageType })),
  }
}
