// The sections that an applicant fills in after the application itself: assets, operating data and counter-guarantees.
import type { XySubjectAssetDto } from '@proto/xyloan/subject-asset'
import type { User } from '../users'
import type { Id, Item } from './records'
import { asset, counterGuarantee, section } from '@codes/xyloan'
import { XySubjectCounterGuaranteeDto } from '@proto/xyloan/counter-guarantee'
import { XySubjectManageDto } from '@proto/xyloan/operating-data'
import { xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import { allowIf, Failure } from '../failure'
import { freshId } from '../ids'
import { serve } from '../serve'
import { editableItem, readableItem } from './access'
import { deleteFilesOf, filesOf, replaceFiles } from './files'
import { numberIn } from './money'
import { items, LoanTable, subjects, tableOf } from './records'
import { holdsTaskOn, key } from './workflow'

type Asset = XySubjectAssetDto.AsObject

/**
 * The id of an asset is `assetId`. No message type is given, because the table would use the type's first field,
 * `subjectId`, as the id.
 */
export const assets = new LoanTable<Asset>('loanAssets', undefined, [])
export const operatingData = tableOf('loanOperatingData', XySubjectManageDto)
export const counterGuarantees = tableOf('loanCounterGuarantees', XySubjectCounterGuaranteeDto)

const itemIdOf = (subjectId: Id) => subjects.get(subjectId).itemId

/** Returns a filter for the records of an applicant. Refuses the call if the user may not read the application. */
function readable(user: User, { subjectId }: { subjectId?: Id }) {
  readableItem(user, itemIdOf(subjectId))
  return { subjectId }
}

/** Refuses records of an unknown type and invalid numbers. Only `annualProfits` may be negative. */
function checkRecord(record: object, type: string, types: Record<string, string>) {
  if (!Object.values(types).includes(type))
    throw new Failure(3, '资料类型错误')
  for (const [name, field] of Object.entries(record)) {
    if (field?.value && !name.endsWith('Id'))
      numberIn(name === 'annualProfits' ? { value: field.value.replace(/^-/, '') } : field, '数字', 12)
  }
}

/** Refuses the call if the id in the request belongs to another applicant's record. */
function checkOwner(stored: { subjectId?: Id } | undefined, { subjectId }: { subjectId?: Id }) {
  allowIf(!stored || stored.subjectId?.value === subjectId?.value)
}

/** Lists all fields of a record for `save`, which then also stores the empty ones. */
const everyField = <Row extends object>(record: Row) => Object.keys(record) as (keyof Row)[]

function checkAsset(user: User, record: Asset) {
  const item = editableItem(user, itemIdOf(record.subjectId))
  checkRecord(record, record.assetType, asset)
  checkOwner(assets.peek(record.assetId), record)
  return item
}

function saveAsset({ assetId, ...record }: Asset) {
  const { subjectId, assetType } = record
  const isSingle = assetType === asset.farm || assetType === asset.collective
  const stored = isSingle ? assets.where({ subjectId, assetType }).all[0] : assets.peek(assetId)
  return stored ? Object.assign(stored, record) : assets.add({ assetId: { value: freshId() }, ...record })
}

function saveOperatingData(user: User, record: XySubjectManageDto.AsObject) {
  const { subjectId, manageType } = record
  const item = editableItem(user, itemIdOf(subjectId))
  checkRecord(record, manageType, section)
  const [stored] = operatingData.where({ subjectId, manageType }).all
  return { item, id: operatingData.save({ ...record, manageId: stored?.manageId }, everyField(record)).manageId, user }
}

/**
 * Returns the loan application if the user may change its counter-guarantees, otherwise refuses the call. Applicants
 * may change them before they submit the application or after it has been sent back, reviewers during one of the
 * three tasks below.
 */
function needRightToCounterGuarantees(user: User, subjectId: Id): Item {
  const item = items.get(itemIdOf(subjectId))
  return holdsTaskOn(user, item, [key.bankFirst, key.guaranteeFirst, key.guaranteeApproval])
    ? item
    : editableItem(user, item.itemId)
}

serve(xyloanService, {
  findXySubjectAssetList: (req, { user }) => assets.where(readable(user, req)).page(req, { assetType: 'equal' }),
  saveXySubjectAsset(req, { user }) {
    checkAsset(user, req)
    saveAsset(req)
  },

  findXySubjectManageList: (req, { user }) =>
    operatingData.where(readable(user, req)).page(req, { manageType: 'equal' }),
  saveXySubjectManage: (req, { user }) => void saveOperatingData(user, req),

  findXySubjectCounterGuaranteeList: (req, { user }) =>
    counterGuarantees.where(readable(user, req)).page(req, { counterType: 'equal' }),
  deleteXySubjectCounterGuarantee({ value }, { user }) {
    needRightToCounterGuarantees(user, counterGuarantees.get(value).subjectId)
    counterGuarantees.delete(value)
  },
})

serve(xyloanExtraService, {
  findSubjectAssetFileList: (req, { user }) => ({
    listList: assets
      .where(readable(user, req))
      .find(req, { assetType: 'equal' })
      .map(one => ({ xysubjectasset: one, files: filesOf(one.assetId) })),
  }),

  saveSubjectAsset({ listList }, { user }) {
    const entries = listList.flatMap(({ xysubjectasset: record, files }) =>
      record ? { record, files, item: checkAsset(user, record) } : [],
    )
    // The form sends all of the applicant's assets of one type. Delete the stored ones that are missing in the request,
    // because the applicant has removed them. But if the request contains only new assets, delete nothing: the form had
    // not loaded the stored ones.
    const known = entries.flatMap(({ record }) => assets.peek(record.assetId) ?? [])
    const gone = assets.all.filter(one =>
      !known.includes(one)
      && known.some(kept => kept.assetType === one.assetType && kept.subjectId!.value === one.subjectId!.value),
    )
    for (const { assetId } of gone) {
      deleteFilesOf(assetId)
      assets.delete(assetId)
    }
    for (const { record, files, item } of entries)
      replaceFiles({ item, id: saveAsset(record).assetId, user }, files)
  },

  findSubjectManageFileList: (req, { user }) => ({
    listList: operatingData
      .where(readable(user, req))
      .find(req, { manageType: 'equal' })
      .map(one => ({ xysubjectmanage: one, files: filesOf(one.manageId) })),
  }),

  saveSubjectManageFileList({ listList }, { user }) {
    for (const { xysubjectmanage, files } of listList) {
      if (xysubjectmanage)
        replaceFiles(saveOperatingData(user, xysubjectmanage), files)
    }
  },

  saveSubjectCounterGuaranteeList({ listList }, { user }) {
    for (const record of listList) {
      needRightToCounterGuarantees(user, record.subjectId)
      checkRecord(record, record.counterType, counterGuarantee)
      checkOwner(counterGuarantees.peek(record.counterId), record)
    }
    for (const record of listList) {
      counterGuarantees.save(
        { ...record, counterId: counterGuarantees.peek(record.counterId)?.counterId },
        everyField(record),
      )
    }
  },
})
