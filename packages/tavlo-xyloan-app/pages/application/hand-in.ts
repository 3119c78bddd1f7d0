import { showResult } from '@kit/messages'

export const question = { title: '提交申请信息', message: '放款结果以最终审批为准' }

/** Shows a popup that tells the user where to follow the review. Returns true if they tap "返回首页". */
export function tellHandedIn(path: string, cancelText?: string) {
  return showResult({
    title: '信息已提交',
    message: `申请审核中，请通过“${path}”了解审核进度。`,
    marked: path,
    confirmText: '返回首页',
    cancelText,
  })
}
