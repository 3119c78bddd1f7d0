// No page uses this file yet. It is for packages that are added later.
type Callback = (error?: Error) => void

/* Validators for form rules with a callback. The callback gets an error if the value is invalid. */

export function validateUnit(_rule: unknown, value: string, callback: Callback) {
  ['斤', '个', '袋'].includes(value) ? callback() : callback(new Error('请输入正确的单位'))
}

export function validateNum(_rule: unknown, value: string | number, callback: Callback) {
  Number(value) >= 0 ? callback() : callback(new Error('请输入不小于0的数字'))
}
