// Loads and saves the sections of a loan application. The services have four pairs of methods for them, which get a
// common interface here (`Records`).
import type { Entry, Row } from '../../fields'
import { findIfLost, resendIfLost } from '@kit/data'
import { Empty, XySubjectAssetFileList, XySubjectManageFileList } from '@proto/xyloan/application'
import { XySubjectManage, XySubjectManageReq } from '@proto/xyloan/operating-data'
import { XySubjectAsset, XySubjectAssetReq } from '@proto/xyloan/subject-asset'
import { xyloanClient, xyloanExtraClient } from '../../clients'
import { holdsEntry, toEntry, toRecord } from '../../fields'
import { toXyFiles } from '../../files'

/**
 * Sends the entries of a form. If the reply is lost and all entries have an id, sends them again. If some are
 * new, sending them again could store them twice: loads the stored entries by `find` instead, and checks
 * whether all were saved.
 */
export function storeEntries<One extends Entry>(
  entries: One[],
  rowsOf: (entry: One) => Row[],
  write: (entries: One[]) => Promise<unknown>,
  find: () => Promise<Entry[]>,
) {
  // With ids, a second sending addresses the same records, so it cannot add new ones.
  if (entries.every(({ id }) => id))
    return resendIfLost(write(entries))
  return findIfLost(write(entries), async () => {
    const left = await find()
    // Looks for a stored counterpart of one sent entry among those not yet matched.
    const isStored = (entry: One) => {
      // An entry with an id must be found under that id. A new one may match only a record whose
      // id was not sent: if A and a new entry were sent and A and B are stored, the new one is
      // compared with B alone, even if it has the same content as A.
      const at = left.findIndex(({ id, stored, files }) =>
        (entry.id ? id === entry.id : entries.every(other => other.id !== id))
        && holdsEntry(rowsOf(entry), entry, stored, files),
      )
      // The match is taken out of `left`, so two identical new entries need two stored records.
      // `splice` returns an array, which counts as true.
      return at >= 0 && left.splice(at, 1)
    }
    // The empty message stands in for the lost reply. `undefined` reports that at least one entry
    // was not found.
    return entries.every(isStored) ? new Empty() : undefined
  })
}

/**
 * `write` accepts a list for all sections, but only `assetsWithFiles` sends the whole list. The
 * other three send just the first entry and need it to exist.
 */
export interface Records {
  rows: Row[]
  read: (subjectId: string) => Promise<Entry[]>
  write: (subjectId: string, entries: Entry[]) => Promise<unknown>
}

export type AssetRow = Row<keyof XySubjectAsset.AsObject>
type ManageRow = Row<keyof XySubjectManage.AsObject>

/**
 * For sections that can hold several assets, each with its own pictures.
 */
export function assetsWithFiles(assetType: string, rows: AssetRow[]): Records {
  return {
    rows,
    async read(subjectId) {
      const reply = await xyloanExtraClient.findSubjectAssetFileList(XySubjectAssetReq.from({ subjectId, assetType }))
      const { listList } = reply.toObject()
      // The asset's id becomes the entry's id, which `write` sends back, so that an edited asset
      // keeps its identity.
      return listList.map(({ xysubjectasset, files }) => toEntry(rows, xysubjectasset, xysubjectasset?.assetId, files))
    },
    // All entries go out in one call. The ids and the type come after the form's values, so they
    // win over anything with the same name in the stored record.
    write: (subjectId, entries) => xyloanExtraClient.saveSubjectAsset(XySubjectAssetFileList.from({
      listList: entries.map(({ id, values, files, stored }) => ({
        xysubjectasset: { ...toRecord(rows, values, stored), subjectId, assetId: id, assetType },
        files: toXyFiles(files),
      })),
    })),
  }
}

/**
 * For a section with one asset and no pictures. `read` can return several entries, but `write`
 * takes the first and fails on an empty list. Files attached to the entry are not sent.
 */
export function plainAsset(assetType: string, rows: AssetRow[]): Records {
  return {
    rows,
    async read(subjectId) {
      const reply = await xyloanClient.findXySubjectAssetList(XySubjectAssetReq.from({ subjectId, assetType }))
      const { resultsList } = reply.toObject()
      return resultsList.map(stored => toEntry(rows, stored, stored.assetId))
    },
    write: (subjectId, [entry]) =>
      xyloanClient.saveXySubjectAsset(XySubjectAsset.from({
        ...toRecord(rows, entry!.values, entry!.stored),
        subjectId,
        assetId: entry!.id,
        assetType,
      })),
  }
}

/**
 * For a section with one record and its pictures.
 */
export function operatingDataWithFiles(manageType: string, rows: ManageRow[]): Records {
  return {
    rows,
    async read(subjectId) {
      const reply = await xyloanExtraClient.findSubjectManageFileList(
        XySubjectManageReq.from({ subjectId, manageType }),
      )
      const { listList } = reply.toObject()
      return listList.map(({ xysubjectmanage, files }) =>
        toEntry(rows, xysubjectmanage, xysubjectmanage?.manageId, files),
      )
    },
    // The service expects a list, so the single entry is wrapped in one. `manageId` carries the id
    // that `read` put on the entry.
    write(subjectId, [entry]) {
      const record = { ...toRecord(rows, entry!.values, entry!.stored), subjectId, manageId: entry!.id, manageType }
      return xyloanExtraClient.saveSubjectManageFileList(XySubjectManageFileList.from({
        listList: [{ xysubjectmanage: record, files: toXyFiles(entry!.files) }],
      }))
    },
  }
}

/**
 * The counterpart of `plainAsset` for operating data: it reads and writes without pictures, and
 * sends only the first entry.
 */
export function operatingData(manageType: string, rows: ManageRow[]): Records {
  return {
    rows,
    async read(subjectId) {
      const reply = await xyloanClient.findXySubjectManageList(XySubjectManageReq.from({ subjectId, manageType }))
      const { resultsList } = reply.toObject()
      return resultsList.map(stored => toEntry(rows, stored, stored.manageId))
    },
    write: (subjectId, [entry]) =>
      xyloanClient.saveXySubjectManage(XySubjectManage.from({
        ...toRecord(rows, entry!.values, entry!.stored),
        subjectId,
        manageId: entry!.id,
        manageType,
      })),
  }
}
