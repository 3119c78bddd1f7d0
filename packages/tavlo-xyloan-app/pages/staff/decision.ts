// What the forms of all tasks share.
import type { Field } from '../../fields'
import type { LoanFile } from '../../files'
import { optionsOf } from '@kit/forms'
import { pages } from '@kit/pages'
import { appRoute } from '@packages/tavlo-core-app/app-route'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { toXyFiles } from '../../files'

/** "审核结果", with the labels of the codes that a step offers. */
export function resultField<Name extends string>(name: Name, labels: Record<string, string>): Field<Name> {
  return { name, label: '审核结果', kind: 'radio', required: true, options: optionsOf(labels) }
}

export const commentField = <Name extends string>(name: Name): Field<Name> => ({ name, label: '审核意见', kind: 'longText', required: true })

/** Stored files go without their ids too, as if they were new. */
export const asNewFiles = (files: LoanFile[]) => toXyFiles(files.map(file => ({ ...file, fileId: undefined })))

/** In place of a form that has nothing to decide on. */
export const nothingToDecide = '未找到相关记录，请返回列表重新进入'

/** Whether the user has done this himself, since then. Not all records tell his id. */
export function isOwn(since: number, date?: { seconds: number }, name?: string, id?: { value: string }) {
  const { user } = useUserStore()
  return Number(date?.seconds) >= since && (id?.value ? id.value === user?.userId : !!name && name === user?.realName)
}

export const toStaffHome = () => pages.finish(appRoute('tavlo-xyloan-app/pages/index/other'))
