// What the forms of all tasks share.
import type { Field } from '../../fields'
import type { LoanFile } from '../../files'
import { optionsOf } from '@kit/forms'
import { pages } from '@kit/pages'
import { appRoute } from '@packages/tavlo-core-app/app-route'
import { doneOnce, isTaskDone } from '../../done-once'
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

/** For the write that completes a task. */
export const decideOnce = (taskId?: string) => doneOnce(() => isTaskDone(taskId))

export const toStaffHome = () => pages.finish(appRoute('tavlo-xyloan-app/pages/index/other'))
