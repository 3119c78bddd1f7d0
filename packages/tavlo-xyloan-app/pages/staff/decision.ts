// The common parts of the forms for staff tasks.
import type { Field } from '../../fields'
import type { LoanFile } from '../../files'
import { check, optionsOf } from '@kit/forms'
import { pages } from '@kit/pages'
import { appRoute } from '@packages/tavlo-core-app/app-route'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { toXyFiles } from '../../files'

/** The field "审核结果". `labels` are its options by code: `{ agree: '同意' }`. */
export function resultField<Name extends string>(name: Name, labels: Record<string, string>): Field<Name> {
  return { name, label: '审核结果', kind: 'radio', required: true, options: optionsOf(labels) }
}

export function commentField<Name extends string>(name: Name): Field<Name> {
  return { name, label: '审核意见', kind: 'longText', required: true }
}

/** A rule for the last day of a period that begins on the day `start`. */
export const endsAfter = (start = '') => check(end => end > start, '结束日期必须晚于开始日期')

/** Converts files for a request, but leaves out their ids: some services expect this even for stored files. */
export const asNewFiles = (files: LoanFile[]) => toXyFiles(files.map(file => ({ ...file, fileId: undefined })))

/** Shown instead of the form if the record to decide on was not found. */
export const nothingToDecide = '未找到相关记录，请返回列表重新进入'

/**
 * Whether the signed-in user has done a step in the processing of a loan, such as a review, since the time `since`.
 * `date`, `name` and `id` tell when the step was done and by whom. Without an `id`, the names are compared.
 */
export function isOwn(since: number, date?: { seconds: number }, name?: string, id?: { value: string }) {
  const { user } = useUserStore()
  return Number(date?.seconds) >= since && (id?.value ? id.value === user?.userId : !!name && name === user?.realName)
}

export const toStaffHome = () => pages.finish(appRoute('tavlo-xyloan-app/pages/index/other'))
